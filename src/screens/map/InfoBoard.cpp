/*
 * Puts boards on the map, one at a time, and takes them away again. Put closes the current board,
 * builds the next from a template under the map and remembers it in the shared OpenBoard. Close
 * forgets the board at once but destroys its object only after the fade. TurnAway serves the close
 * button and Escape, and calls OnClosedByPlayer first, so that derived boards can tell the
 * player's closing from the program's.
 */
#include "screens/map/InfoBoard.h"

#include "engine/motion/Tween.h"
#include "engine/platform/Input.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"
#include "screens/map/WorldMap.h"

namespace Purrfold {

namespace {
struct OpenBoard {
    Ref<InfoBoard> board;
};
constexpr float moving = 0.3f; // seconds
} // namespace

InfoBoard* InfoBoard::Shown() {
    return Service<OpenBoard>().board.Get();
}

InfoBoard& InfoBoard::Put(const std::string& templateName, InfoBoard& (*add)(Object&)) {
    // Comes before the new reference is stored, since it finds the old board through it. The old
    // one may still be fading while the new one slides in.
    CloseCurrent();
    Object& object = Service<Templates>().Instantiate(templateName, &WorldMap::Find()->Owner());
    InfoBoard& board = add(object);
    Service<OpenBoard>().board = board;
    board.OnClick("Close", &TurnAway);
    board.Appear();
    return board;
}

void InfoBoard::OnUpdate() {
    // While a window is open, Escape leaves the board alone.
    if (Service<Input>().WasPressed(Key::Escape) && Service<IWindowManager>().GetWindows().empty())
        TurnAway();
}

void InfoBoard::Appear() {
    Owner().SetActive(true);
    Area& area = Area::Of(Owner());
    // Read before the shift, as the place to come back to. The board starts 40% of its width
    // further right: 120 for a width of 300.
    const Vec2 home = area.AnchoredPosition();
    area.SetAnchoredPosition(home + Vec2{area.Size().x * 0.4f, 0});
    auto& group = Need<AlphaGroup>();
    group.SetAlpha(0);
    Tween::MoveAnchored(area, home, moving).With(Ease::OutBack);
    Tween::Fade(group, 1, moving);
}

void InfoBoard::Close() {
    // A board that is no longer the current one must not wipe out the reference to its successor.
    if (Shown() == this) Service<OpenBoard>().board = nullptr;
    auto& group = Need<AlphaGroup>();
    group.SetInteractable(false);
    group.SetBlocksTouches(false);
    Object& object = Owner();
    Tween::Fade(group, 0, moving / 2).OnComplete([&object] { object.Destroy(); });
}
void InfoBoard::TurnAway() {
    InfoBoard* shown = Shown();
    if (!shown) return;
    shown->OnClosedByPlayer();
    shown->Close();
}
void InfoBoard::CloseCurrent() {
    if (InfoBoard* shown = Shown()) shown->Close();
}

Label& InfoBoard::Text(std::string_view path) const {
    return Owner().NeedChild(path).Need<Label>();
}
void InfoBoard::SetPicture(std::string_view path, const std::string& sprite) const {
    Owner().NeedChild(path).Need<Image>().SetSprite(sprite);
}
// Call it when the column is filled, as only active parts count, each with 10 of spacing. Parts of
// 100 and 200 give 186 + 110 + 210 = 506, which is more than 500, so the board shrinks to about
// 0.99.
void InfoBoard::FitHeight() {
    constexpr float around = 116 + 56 + 14, spacing = 10;
    float height = around;
    for (Object* part : Owner().NeedChild("Content/Column").Children())
        if (part->IsSelfActive()) height += Area::Of(*part).Size().y + spacing;
    Area::Of(Owner()).SetSize(Axis::Y, height);
    constexpr float room = 500; // between the counters and the buttons
    Owner().SetScale(std::min(1.f, room / height));
}
void InfoBoard::ShowPrice(const std::string& button, int fish) {
    Owner().NeedChild(button + "/Price").SetActive(fish > 0);
    SetText(button + "/Price/Text", std::to_string(fish));
    // The margins are only set, not put back: a button once shown without a price keeps them.
    if (fish == 0) Area::Of(Owner().NeedChild(button + "/Text")).SetMargins(16, 12, 16, 8);
}
void InfoBoard::OnClick(std::string_view path, std::function<void()> action) {
    Life() += Owner().NeedChild(path).Need<Button>().clicked.Connect(std::move(action));
}

} // namespace Purrfold
