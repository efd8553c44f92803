/*
 * Fills one cell of the cats' book, either with a cat or thing or with the shop's own card laid
 * over it. A cell can change between the two, so Show and ShowOffer both begin with ShowParts,
 * which clears away an earlier offer and switches the card's own parts. Clicks are connected once,
 * when the cell is created, and go to whatever onMerge and onTap hold at that moment.
 */
#include "screens/collection/CatCard.h"

#include "data/catalogue/CatCoats.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "screens/collection/CatsBook.h"
#include "screens/collection/CollectionCard.h"
#include "shop/window/ShopItem.h"
#include "ui/stuff/StuffDisplay.h"

namespace Purrfold {

void CatCard::OnCreated() {
    // The handlers are called without asking whether they are set, so whoever fills a card must
    // set both.
    Life() += Owner().NeedChild("Merge").Need<Button>().clicked.Connect([this] { onMerge(); });
    Life() += Need<Button>().clicked.Connect([this] { onTap(); });
}

// An empty onTap is passed over, as the tabs of unmet families have none.
void CatTab::OnCreated() {
    Life() += Need<Button>().clicked.Connect([this] {
        // It fills the tabs anew, and with them this very action.
        if (const auto act = onTap) act();
    });
}

// The exchange clears _offer as it is destroyed, so a second call finds nothing to destroy.
void CatCard::ShowParts(bool shown) {
    if (_offer) std::exchange(_offer, nullptr)->Destroy();
    for (Object* part : Owner().Children())
        part->SetActive(shown);
    // The frame is drawn by the card itself and not by a child, so it has to be hidden through its
    // alpha.
    Need<Image>().SetAlpha(shown ? 1 : 0);
}

// The parts are hidden before the offer is made, for the offer becomes a child too and would be
// hidden with them. Its sale handler is tied to the offer's own life and goes with it.
void CatCard::ShowOffer(std::shared_ptr<ShopSlotState> slot, std::function<void()> onBought) {
    ShowParts(false);
    auto& offer = Service<Templates>().Make<ShopItem>("Shop/Item", &Owner());
    _offer = &offer.Owner();
    Area::Of(*_offer).SetSize(Area::Of(Owner()).Size());
    offer.SetSlot(std::move(slot));
    offer.Life() += offer.bought.Connect(std::move(onBought));
    onTap = onMerge = [] {};
}

void CatCard::Show(const CatEntry& entry, int mergeSize) {
    ShowParts(true);
    const CatItemData* record = entry.bubbled;
    StuffDisplay display;
    // A bubbled entry has no data and takes the second branch, as things on the board do. Should
    // the catalogue know no record, the card shows level 0, no rarity and no picture.
    if (const CatData* cat =
            entry.data && !entry.data->IsItem() ? CatLoader::Instance().Get(entry.Name()) : nullptr) {
        record = cat;
        display.figure = CoatOf(*cat, entry.id);
    } else {
        const ItemData* item = entry.bubbled ? entry.bubbled : ItemLoader::Instance().Get(entry.Name());
        record = item;
        display.picture = item ? item->Image.GetSprite() : nullptr;
    }
    SetText("Name", Translate(entry.data ? entry.data->Label : entry.bubbled->Label));
    SetText("Level", LevelText(record ? record->Level : 0));
    SetText("Power", entry.Power() > 0 ? std::to_string(entry.Power()) : "");
    Owner().NeedChild("Paw").SetActive(entry.Power() > 0);
    const Rarity rarity = record ? record->Rarity : Rarity::NONE;
    ShowRarity(Owner().NeedChild("Rarity"), rarity);
    Need<Image>().SetSprite(FrameOf(rarity));
    ShowPicture(Owner().NeedChild("Picture"), display);
    Owner().NeedChild("Bubble").SetActive(entry.bubbled != nullptr);
    // Show takes the mark away, so Welcome has to come after the card was filled.
    Owner().NeedChild("New").SetActive(false);
    Object& button = Owner().NeedChild("Merge");
    button.SetActive(mergeSize > 0);
    if (mergeSize > 0)
        SetText(button, "Text", Translate("cat_merge_button") + " " + std::to_string(mergeSize) + "!");
}

void CatCard::Welcome() {
    Owner().NeedChild("New").SetActive(true);
    Celebrate(Owner().NeedChild("Picture"));
}

} // namespace Purrfold
