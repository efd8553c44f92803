/*
 * Chooses the offers a showcase can display and fills the card of each. GetOffers pairs an offer
 * with its showcase, so that a card can ask for both the preset and the purchases made so far.
 * Show sets what stays the same, then calls ValidateData for the texts, which the window calls
 * again after a change of state. Rewards are sorted by destination, and that decides between the
 * single and the double view.
 */
#include "shop/offers/OffersShowcaseWindowItem.h"

#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardCompiler.h"
#include "engine/draw/Sprites.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shop/offers/OffersShowcaseWindowItemView.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

namespace {

// An empty text hides the whole place, so callers pass "" for whatever the card lacks.
void WriteOnCard(Object& card, std::string_view child, const std::string& text) {
    Object& place = card.NeedChild(child);
    place.SetActive(!text.empty());
    Component::SetText(place, "Text", text);
}

// Goods are kept even when StuffViewer doesn't count them as printable; anything else must be
// printable.
StuffList Printable(const StuffList& stuffs) {
    StuffList shown;
    std::ranges::copy_if(stuffs, std::back_inserter(shown), [](const StuffPointer& stuff) {
        return StuffViewer::IsPrintable(stuff) || As<StuffGood>(stuff);
    });
    return shown;
}

} // namespace

int OffersShowcaseItemData::PurchaseLimit() const {
    return Preset().Limit;
}

// Offers without a preset are left out, which is what lets OffersShowcaseItemData::Preset()
// dereference its pointer unchecked.
std::vector<OffersShowcaseItemData> GetOffers(const OffersShowcaseState& showcase) {
    std::vector<OffersShowcaseItemData> items;
    for (const SpecialOfferData* offer : showcase.Offers())
        if (offer->Preset()) items.push_back({offer, &showcase});
    return items;
}

void OffersShowcaseWindowItem::Show(const OffersShowcaseItemData& data) {
    _data = data;
    Owner().name = data.OfferData->Name;
    const std::string& background = data.ShowcaseState->Proto()->ViewBgItemSpriteName;
    // Without a background name, or when no such sprite is found, the card keeps the image it
    // already has.
    if (const Sprite* sprite = background.empty() ? nullptr : Service<Sprites>().Find(background))
        Need<Image>().SetSprite(sprite);
    SetText("Name", Translate(data.OfferData->Label));
    Owner().NeedChild("Foot/Buy").Need<PurchaseButton>().Sell(data.Preset().StoreID);
    ShowRewards();
    ValidateData();
}

void OffersShowcaseWindowItem::ValidateData() {
    const PresetData& preset = _data.Preset();
    // In the tables both an empty field and "-" mean that there is no tape or sticker.
    const bool hasTape = !preset.Tape.empty() && preset.Tape != "-";
    const bool hasSticker = !preset.StickerMultiplier.empty() && preset.StickerMultiplier != "-";
    WriteOnCard(Owner(), "Tape", hasTape ? Translate(preset.Tape) : "");
    WriteOnCard(Owner(), "Sticker", hasSticker ? Translate(preset.StickerMultiplier) : "");
    // What is left of this offer's own limit: 3 allowed and 1 bought gives 2. It stops at 0 if
    // more were bought than allowed. Without a limit the place is hidden.
    const int limit = _data.PurchaseLimit(), left = std::max(0, limit - _data.PurchaseCount());
    WriteOnCard(Owner(), "Limit", limit > 0 ? Labelled(Translate("limit"), std::to_string(left)) : "");
}

// The money goes with what comes home.
void OffersShowcaseWindowItem::ShowRewards() {
    // The preset's money opens the camp list, so an offer of money alone still has something to
    // show. Rewards with a method other than CAMP or EVENT_LEVEL appear in neither list.
    StuffList camp = Printable(ToStuffList(_data.Preset().Money)), eventLevel;
    for (const RewardData* reward : _data.Preset().Rewards()) {
        const StuffList stuffs = Printable(RewardCompiler::CompileRewardStuff(*reward));
        if (reward->Method == RewardMethod::CAMP) camp.insert(camp.end(), stuffs.begin(), stuffs.end());
        if (reward->Method == RewardMethod::EVENT_LEVEL)
            eventLevel.insert(eventLevel.end(), stuffs.begin(), stuffs.end());
    }
    auto& single = Owner().NeedChild("Single").Need<OffersShowcaseWindowItemViewSingle>();
    auto& both = Owner().NeedChild("Double").Need<OffersShowcaseWindowItemViewDouble>();
    // Camp and event level together take the double view, one of them alone the single view. With
    // neither, both views are switched off before the error is logged.
    const bool hasBoth = !camp.empty() && !eventLevel.empty();
    both.Owner().SetActive(hasBoth);
    single.Owner().SetActive(!hasBoth && (!camp.empty() || !eventLevel.empty()));
    if (camp.empty() && eventLevel.empty())
        return LogError("There is no rewards for Camp or EventLevel in the Offer.");
    // The cast gives both branches the common base type, which the conditional needs to yield one
    // reference.
    OffersShowcaseWindowItemView& view = hasBoth ? static_cast<OffersShowcaseWindowItemView&>(both) : single;
    if (!camp.empty()) view.SetCampRewards(camp);
    if (!eventLevel.empty()) view.SetEventLevelRewards(eventLevel);
}

} // namespace Purrfold
