#include "ui/windows/ReceivedWindow.h"

#include "data/formats/CatalogueLookups.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

namespace {
constexpr int shownAtOnce = 3;
}

void ReceivedWindow::SetArgs(const Args& args) {
    SetText("Window/Title/Text", args.title);
    SetText("Window/Body/Text", args.text);
    if (args.text.empty()) Area::Of(Owner().NeedChild("Window/Body/Goods")).SetMargins(0, 0, 0, 0);
    const bool scrolls = int(args.goods.size()) > shownAtOnce;
    SetText("Window/Buttons/Ok/Text", Translate("win_great"));
    OnClick("Window/Buttons/Ok", [this] { Close(); });
    _scroll = &Owner().NeedChild("Window/Body/Goods/Cards").Need<ScrollView>();
    Object& row = scrolls ? *_scroll->Content() : Owner().NeedChild("Window/Body/Goods/Few");
    for (const StuffPointer& stuff : args.goods)
        if (Object* card = StuffViewer::PrintStuffLarge(stuff, row)) _cards.push_back(card);
    Object& picture = Owner().NeedChild("Window/Body/Goods/Picture");
    picture.SetActive(_cards.empty() && args.picture);
    picture.Need<Image>().SetSprite(args.picture);

    _scroll->Owner().SetActive(scrolls);
    for (const auto& [path, delta] :
         {std::pair("Window/Body/Goods/Left", -1), std::pair("Window/Body/Goods/Right", 1)}) {
        Owner().NeedChild(path).SetActive(scrolls);
        OnClick(path, [this, delta] { ChangeScrollRectHorPosition(delta); });
    }
    if (!scrolls) return;
    Life() += _scroll->scrolled.Connect([this](Vec2) { UpdateArrowsView(); });
}

void ReceivedWindow::OnStarted() {
    Popup::OnStarted();
    if (_scroll->Owner().IsActive()) _scroll->SetNormalizedPosition({0, 0});
}

void ReceivedWindow::ChangeScrollRectHorPosition(int delta) {
    constexpr float sliding = 0.5f;
    const int last = int(_cards.size()) - shownAtOnce;
    const float position = std::clamp(_scroll->NormalizedPosition().x, 0.f, 1.f);
    const int current = int(std::nearbyint(position * float(last)));
    const int next = std::clamp(current + (delta > 0 ? 1 : -1), 0, last);
    // The middle one of those that will be seen.
    _scroll->CenterToItem(*_cards.at(std::size_t(next + shownAtOnce / 2)), sliding);
}

void ReceivedWindow::UpdateArrowsView() {
    const float position = _scroll->NormalizedPosition().x;
    Owner().NeedChild("Window/Body/Goods/Left").Need<Button>().SetInteractable(position > 0.1f);
    Owner().NeedChild("Window/Body/Goods/Right").Need<Button>().SetInteractable(position < 0.9f);
}

} // namespace Purrfold
