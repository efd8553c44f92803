/*
 * Shows how strong a booster is at the moment, as a small tile and as a popup with a description.
 * Both read the percentage from BoosterSums and draw again on its ChangeEvent, so a booster that
 * starts or runs out while they are open is seen at once. A tap on the tile goes through
 * ShowBoosterInfo, which needs a current season because the popup's strip does.
 */
#include "liveops/season/SeasonBoosters.h"

#include "data/catalogue/GameConfig.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/templates/ComponentRegistry.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"
#include "liveops/season/SeasonPass.h"
#include "state/events/SeasonStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/widgets/CommonProgressBar.h"

namespace Purrfold {

namespace {

// "cat_speed"
std::string KeyOf(BoosterName name) {
    std::string key(ToString(name));
    std::ranges::transform(key, key.begin(), [](char c) { return char(std::tolower(c)); });
    return key;
}
const Sprite* IconOf(BoosterName name) {
    const auto& views = GameConfig::Instance().BoosterViews;
    // A booster without a view gets no sprite, which is not treated as an error.
    const auto view = views.find(name);
    return view == views.end() ? nullptr : view->second.Icon.GetSprite();
}
int PercentOf(BoosterName name) {
    return Service<BoosterSums>().GetPercent(name);
}

} // namespace

void SeasonWindowBooster::OnStarted() {
    // Has to come first: the icon, the tap and UpdateValue all read _name.
    _name = EnumParser::Require<BoosterName>(booster);
    Owner().NeedChild("Icon").Need<Image>().SetSprite(IconOf(_name));
    Life() += Service<BoosterSums>().ChangeEvent.Connect([this] { UpdateValue(); });
    Life() += Need<Button>().clicked.Connect([this] { ShowBoosterInfo(_name); });
    UpdateValue();
}

void SeasonWindowBooster::UpdateValue() {
    constexpr Color active = Color::FromBytes(190, 255, 150);
    const int percent = PercentOf(_name);
    Owner().NeedChild("Fill").SetActive(percent != 0);
    auto& value = Owner().NeedChild("Text").Need<Label>();
    value.SetText(percent ? std::to_string(percent) + "%" : Translate("inactive"));
    value.SetColor(percent ? active : Color{});
}

void BoosterInfoWindow::SetArgs(const Args& args) {
    // Checked before anything is stored or drawn, since the season is dereferenced for the strip
    // below.
    if (!args.season) throw std::invalid_argument("BoosterInfoWindow was opened without a season");
    _args = args;
    // The key begins both texts: CAT_SPEED gives "cat_speed_name" and "cat_speed_description".
    const std::string key = KeyOf(args.booster);
    SetText("Window/Title/Text", Translate(key + "_name"));
    SetText("Window/Body/Description", Translate(key + "_description"));
    Owner().NeedChild("Window/Body/Icon").Need<Image>().SetSprite(IconOf(args.booster));
    Owner().FindInChildren<SeasonBottom>()->Init(args.season,
                                                 SeasonPass::PassWith(args.booster, *args.season->Proto()));
    Life() += Service<BoosterSums>().ChangeEvent.Connect([this] { UpdateView(); });
    UpdateView();
}

void BoosterInfoWindow::UpdateView() {
    const int percent = PercentOf(_args.booster);
    const bool isActive = percent > 0; // with a pass, or bought for an hour
    auto& bar = Owner().NeedChild("Window/Body/Progress").Need<CommonProgressBar>();
    // The bar is either full or empty: at 25 percent it stands at 25 of 25, and when inactive at 0
    // of 1. The total of 1 keeps its range from being zero.
    bar.SetTotalValue(isActive ? percent : 1);
    bar.SetCurrentValue(isActive ? percent : 0);
    bar.SetText(isActive ? "+" + std::to_string(percent) + "%" : Translate("inactive"));
}

void ShowBoosterInfo(BoosterName booster) {
    if (const auto season = Player().SeasonStates->GetCurrent())
        Service<IWindowManager>().Show<BoosterInfoWindow>({booster, season});
}

void AddSeasonBoosters(ComponentRegistry& registry) {
    // The attribute is bound to the public field, which must hold its text before OnStarted parses
    // it.
    registry.Add<SeasonWindowBooster>("SeasonWindowBooster", {{"booster", &SeasonWindowBooster::booster}});
}

} // namespace Purrfold
