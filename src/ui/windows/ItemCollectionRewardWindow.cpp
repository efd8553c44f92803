/*
 * Fills a popup with a present, lets its parts appear one by one and, on Ok, moves the board's
 * camera to the place of the present. SetArgs keeps its arguments because later steps read them:
 * OnStarted takes the source and the number of fish, GoToPresent the cell. It therefore has to run
 * before both. The Ok button stays dead until the sequence begun in OnStarted has run to its end.
 */
#include "ui/windows/ItemCollectionRewardWindow.h"

#include "board/view/WorldZoomDrag.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Groups.h"
#include "framework/windows/WindowManager.h"
#include "ui/stuff/StuffDisplay.h"

namespace Purrfold {

ItemCollectionRewardWindow::ItemCollectionRewardWindow() {
    SetTiming({.appear = 0.75f, .disappear = 0.35f});
    SetVanishes();
}

void ItemCollectionRewardWindow::SetArgs(const Args& args) {
    _args = args;
    SetText("Window/Title/Text", args.title);
    SetText("Window/Body/Description", args.description);
    if (args.description.empty()) CloseUp();
    StuffDisplay look;
    look.picture = args.picture;
    look.figure = args.figure;
    ShowPicture(Owner().NeedChild("Window/Body/Picture"), look);
    OnClick("Window/Buttons/Ok", [this] {
        GoToPresent();
        Close();
    });
}

// Without a text below the picture.
void ItemCollectionRewardWindow::CloseUp() {
    // Works from the present sizes, so a second call would take the height off again. With a text
    // 80 high the window loses 80, the body's size delta gains 80 and its position drops by 40.
    const float height = Area::Of(Owner().NeedChild("Window/Body/Description")).Size().y;
    Area& window = Area::Of(Owner().NeedChild("Window"));
    window.SetSize(Axis::Y, window.Size().y - height);
    Area& body = Area::Of(Owner().NeedChild("Window/Body"));
    body.SetSizeDelta(body.SizeDelta() + Vec2{0, height});
    body.SetAnchoredPosition(body.AnchoredPosition() - Vec2{0, height / 2});
}

// One thing after another: the text, the present, then the button.
void ItemCollectionRewardWindow::OnStarted() {
    Popup::OnStarted();
    constexpr float pause = 0.3f, growing = 0.5f;
    Object& text = Owner().NeedChild("Window/Body/Description");
    Object& picture = Owner().NeedChild("Window/Body/Picture");
    Object& bubble = Owner().NeedChild("Window/Body/Bubble");
    auto& button = Owner().NeedChild("Window/Buttons/Ok").Need<AlphaGroup>();
    bubble.SetActive(_args.source == Source::InBubble);
    Owner().NeedChild("Window/Body/Counter").SetActive(_args.source == Source::Fish);
    SetText("Window/Body/Counter", "+" + std::to_string(_args.fish));
    for (Object* grown : {&text, &picture, &bubble})
        grown->SetScale(0);
    button.SetAlpha(0);
    button.SetInteractable(false); // a tap that was meant for something else would close it unread
    // The text grows from 0.3 s to 0.8 s, the picture and the bubble together until 1.3 s, and the
    // button fades in until 1.8 s. It takes taps from then on.
    Sequence(Owner())
        .Interval(pause)
        .Append(Tween::Scale(text, 1, growing).With(Ease::OutBack))
        .Append(Tween::Scale(picture, 1, growing).With(Ease::OutBack))
        .Join(Tween::Scale(bubble, 1, growing).With(Ease::OutBack))
        .Append(Tween::Fade(button, 1, growing))
        .Call([&button] { button.SetInteractable(true); });
}

void ItemCollectionRewardWindow::GoToPresent() {
    auto* camera = Owner().OwnScene().FindComponent<WorldZoomDrag>();
    // A present without a cell, or a scene without a board camera, leaves nothing to move to; Ok
    // then just closes the window.
    if (!_args.cell || !camera) return;
    Service<IWindowManager>().CloseAll({"ShopWindow"});
    camera->MoveCamera(*_args.cell);
}

} // namespace Purrfold
