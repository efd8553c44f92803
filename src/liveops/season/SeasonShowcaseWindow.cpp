/*
 * Sells the season's passes: one window shows gold and platinum next to each other, the other
 * lists what a single pass contains. Both take a SeasonState in SetArgs and redraw from it when
 * its SubscribedEvent fires. What they show depends on a view type worked out from the pass owned
 * and the pass sold, which selects the preview rows and the texts. Offers and grand prizes go
 * through shared helpers, so both windows treat them alike.
 */
#include "liveops/season/SeasonShowcaseWindow.h"

#include "data/formats/CatalogueLookups.h"
#include "data/settings/IAPSettingsProvider.h"
#include "engine/templates/ComponentRegistry.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "framework/windows/WindowManager.h"
#include "liveops/season/SeasonReports.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/time/CloseAt.h"

namespace Purrfold {

using enum SeasonSubscriptionType;
using Preview = SeasonRewardPreviewSettings;
using Kind = SeasonShowcaseViewType;

namespace {

constexpr const char* seasonWindow = "SeasonWindow";

// An owned pass has no price. A tape needs a discount to tell.
void ShowOffer(Object& place, const SeasonState& season, SeasonSubscriptionType sold) {
    // Without a preset the place shows Owned and hides Buy; the button is given a product only
    // when there is one to sell.
    const IAPSettings* preset = SeasonPass::GetCurrentPreset(season, sold);
    place.NeedChild("Owned").SetActive(!preset);
    Object& buy = place.NeedChild("Buy");
    buy.SetActive(preset);
    if (preset) buy.Need<PurchaseButton>().Sell(preset->ProductId);
    const int percent = SeasonPass::DiscountOn(sold, *season.Proto());
    // The conditions must hold together: a discount of 20 percent with the Tape "-" shows no tape,
    // and neither does a filled Tape at 0 percent.
    const bool hasTape = preset && percent > 0 && !preset->Tape.empty() && preset->Tape != "-";
    Object& tape = place.NeedChild("Tape");
    tape.SetActive(hasTape);
    if (hasTape) Component::SetText(tape, "Text", SeasonPass::Discount(percent));
}

// A purchase that came to nothing leads back to the game.
void LeaveSeason(PurchaseStatus status) {
    using enum PurchaseStatus;
    // Success is not listed, so after a completed purchase this closes nothing.
    if (status == Failed || status == Canceled || status == NotConnected)
        Service<IWindowManager>().CloseAll({seasonWindow});
}

// The season's picture, and in front of it the cat that waits at the end of the road.
void ShowGrandPrize(Object& place, const SeasonState& season, SeasonSubscriptionType sold,
                    const SpriteHolder& scenery) {
    // An empty holder clears the sprite, so a redraw does not leave an earlier picture behind.
    place.NeedChild("Scenery").Need<Image>().SetSprite(scenery ? scenery.GetSprite() : nullptr);
    const StuffPointer prize = SeasonPass::GrandPrize(season, sold);
    // The prize may be missing, or there may be no description of it; in both cases Prize is
    // hidden.
    const auto display = prize ? Describe(prize) : std::nullopt;
    place.NeedChild("Prize").SetActive(bool(display));
    if (display) ShowPicture(place.NeedChild("Prize"), *display);
}

} // namespace

// ---- Both passes

void SeasonShowcaseWindow::SetArgs(const Args& args) {
    if (!args.season) throw std::invalid_argument("SeasonShowcaseWindow was opened without a season");
    // Ties the window to the season's EndDate, so the offer does not stay open past it.
    CloseAt(*this, args.season->Proto()->EndDate);
    SetText("Window/Title/Text",
            Translate("season_window_label") + " " + SeasonPass::TitleOf(*args.season->Proto()));
    SetText("Window/Body/Description", Translate("season_sub_showcase_bottom_description"));
    Life() += args.season->SubscribedEvent.Connect([this](SeasonSubscriptionType type) { UpdateView(type); });
    UpdateView(args.season->SeasonSubsType());
    for (const auto& [path, sold] : {std::pair("Window/Body/Gold", GOLD), {"Window/Body/Platinum", PLATINUM}})
        Owner().NeedChild(path).Need<SeasonShowcaseWindowItem>().Init(args.season, sold);
    SeasonReports::ShowcaseSeen(args.season->Name, args.season->SeasonSubsType());
}

// With GOLD there is still platinum to offer, so the description goes only once PLATINUM is owned.
void SeasonShowcaseWindow::UpdateView(SeasonSubscriptionType current) {
    Owner().NeedChild("Window/Body/Description").SetActive(current != PLATINUM);
}

// The season and the pass on sale are stored before anything else, because the handlers and
// ValidateData read them from the members.
void SeasonShowcaseWindowItem::Init(std::shared_ptr<SeasonState> season, SeasonSubscriptionType sold) {
    _season = std::move(season);
    _sold = sold;
    Life() += _season->SubscribedEvent.Connect([this](SeasonSubscriptionType) { ValidateData(); });
    Life() += Owner().NeedChild("Buy").Need<PurchaseButton>().ended.Connect(&LeaveSeason);
    Life() += Owner().NeedChild("Info").Need<Button>().clicked.Connect([this] {
        auto& windows = Service<IWindowManager>();
        // A second tap while the buy window is up finds it by its Id and opens no other.
        if (!windows.GetWindow(SeasonBuyWindow::Id)) windows.Show<SeasonBuyWindow>({_season, _sold});
    });
    ValidateData();
}

// Runs from Init and again on each SubscribedEvent, since the same item can change to another
// view, with other rows and another title, when the owned pass changes.
void SeasonShowcaseWindowItem::ValidateData() {
    const SeasonSubsViewType view = SeasonPass::GetViewTypeBySubsType(_season->SeasonSubsType(), _sold);
    const auto rows = SeasonPass::Previews(*_season, view);
    // Indexed by SeasonSubsViewType, so the order has to follow that enum: a view of value 2 picks
    // "season_sub_upgrade".
    constexpr const char* titles[] = {"season_sub_gold_pass_label", "season_sub_platinum_pass_label",
                                      "season_sub_upgrade"};
    SetText("Title", Translate(titles[int(view)]));
    // Without a SHOWCASE row the picture and both main texts keep what they had.
    if (const Preview* main = SeasonPass::LastOf(rows, Kind::SHOWCASE)) {
        ShowGrandPrize(Owner().NeedChild("Picture"), *_season, _sold, main->ShowcaseImage);
        SetText("MainTitle", Translate(main->Title));
        SetText("MainDescription", Translate(main->ShowcaseDescription));
    }
    for (const auto& [name, kind] :
         {std::pair("Left", Kind::STONE), {"Centre", Kind::COIN}, {"Right", Kind::BOOSTER}}) {
        // Every kind has its fixed place. One without a row hides its place, and the loop goes on
        // to fill the others.
        const Preview* row = SeasonPass::LastOf(rows, kind);
        Object& place = Owner().NeedChild("Bottom").NeedChild(name);
        place.SetActive(row);
        if (!row) continue;
        place.NeedChild("Icon").Need<Image>().SetSprite(row->ShowcaseImage.GetSprite());
        SetText(place, "Text", Translate(row->ShowcaseDescription) + " " + Translate(row->Title));
    }
    ShowOffer(Owner(), *_season, _sold);
}

// ---- All of one pass

void SeasonBuyWindow::SetArgs(const Args& args) {
    if (!args.season || args.sold == NONE)
        throw std::invalid_argument("SeasonBuyWindow was opened without a season or a pass");
    // Kept before anything is connected, as ValidateData reads the season and the pass from here
    // on later redraws too. The copy also shares ownership of the season while the window lives.
    _args = args;
    CloseAt(*this, args.season->Proto()->EndDate);
    Life() += _args.season->SubscribedEvent.Connect([this](SeasonSubscriptionType) { ValidateData(); });
    Life() += Owner()
                  .NeedChild("Window/Body/Offer/Buy")
                  .Need<PurchaseButton>()
                  .ended.Connect([this](PurchaseStatus status) {
                      // On Success LeaveSeason does nothing and just this window closes; on Failed
                      // or Canceled both steps run.
                      LeaveSeason(status);
                      using enum PurchaseStatus;
                      if (status == Success || status == Failed || status == Canceled) Close();
                  });
    ValidateData();
    SeasonReports::PassSeen(_args.season->Name, _args.season->SeasonSubsType());
}

void SeasonBuyWindow::ValidateData() {
    const SeasonState& season = *_args.season;
    const SeasonSubsViewType view = SeasonPass::GetViewTypeBySubsType(season.SeasonSubsType(), _args.sold);
    // An upgrade is not gold and so shares title, card and tint with platinum, while the bottom
    // description, picked by view, has a text of its own for it.
    const bool isGold = view == SeasonSubsViewType::GOLD;
    constexpr const char* descriptions[] = {"season_sub_gold_pass_info_bottom_description",
                                            "season_sub_platinum_pass_info_bottom_description",
                                            "season_sub_platinum_pass_upgarde_info_bottom_description"};
    SetText("Window/Title/Text",
            Translate(isGold ? "season_sub_gold_pass_info_title" : "season_sub_platinum_pass_info_title"));
    SetText("Window/Body/Top", Translate(season.Name + "_buy_desc_top"));
    SetText("Window/Body/Description", Translate(descriptions[int(view)]));
    constexpr Color gold = Color::FromBytes(255, 232, 165), platinum = Color::FromBytes(226, 217, 255);
    const char* card = isGold ? "ui_card_legendary" : "ui_card_epic";
    Owner().NeedChild("Window/Body/Main").Need<Image>().SetSprite(card);

    const auto rows = SeasonPass::Previews(season, view);
    Object& grid = Owner().NeedChild("Window/Body/Rewards");
    // ValidateData can run more than once for a window; without this the rewards would pile up
    // with each redraw.
    grid.DestroyChildren();
    // At most one COIN and one STONE row lead the list, wherever they stand in rows; the NONE and
    // BOOSTER rows follow in their own order. So BOOSTER, STONE, NONE, COIN becomes COIN, STONE,
    // BOOSTER, NONE. SHOWCASE and INFO rows are left out; the INFO row fills the main card further
    // down.
    std::vector<const Preview*> listed{SeasonPass::LastOf(rows, Kind::COIN),
                                       SeasonPass::LastOf(rows, Kind::STONE)};
    std::ranges::copy_if(rows, std::back_inserter(listed), [](const Preview* row) {
        return row->SeasonShowcaseViewType == Kind::NONE || row->SeasonShowcaseViewType == Kind::BOOSTER;
    });
    for (const Preview* row : listed) {
        // The two leading entries are null when the pass has no such row.
        if (!row) continue;
        Object& reward = Service<Templates>().Instantiate("Season/BuyReward", &grid);
        reward.Need<Image>().SetTint(isGold ? gold : platinum);
        reward.NeedChild("Icon").Need<Image>().SetSprite(row->InfoImage ? row->InfoImage.GetSprite()
                                                                        : nullptr);
        SetText(reward, "Title", Translate(row->Title));
        SetText(reward, "Text", Translate(row->InfoDescription));
    }
    // The showcase item draws its picture from the SHOWCASE row; here the INFO row and its Info
    // fields are used, so the same prize can stand before another scenery and text.
    if (const Preview* main = SeasonPass::LastOf(rows, Kind::INFO)) {
        ShowGrandPrize(Owner().NeedChild("Window/Body/Main/Picture"), season, _args.sold, main->InfoImage);
        SetText("Window/Body/Main/Title", Translate(main->Title));
        SetText("Window/Body/Main/Text", Translate(main->InfoDescription));
    }
    ShowOffer(Owner().NeedChild("Window/Body/Offer"), season, _args.sold);
}

void AddSeasonShowcase(ComponentRegistry& registry) {
    registry.Add<SeasonShowcaseWindowItem>("SeasonShowcaseWindowItem");
}

} // namespace Purrfold
