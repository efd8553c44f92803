/*
 * Fills the window about one item from its catalogue data and decides whether the album can be
 * reached from it. The button to the album closes this window and opens the collection at the same
 * item.
 */
#include "screens/items/ItemWindow.h"

#include "data/catalogue/CollectionCards.h"
#include "data/catalogue/ItemData.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/ui/Image.h"
#include "framework/windows/WindowManager.h"
#include "screens/collection/ItemCollectionGridWindow.h"
#include "screens/items/ItemTexts.h"
#include "state/outside/Location.h"
#include "ui/stuff/StuffDisplay.h"

namespace Purrfold {

void ItemWindow::SetArgs(const Args& args) {
    if (!args.item) throw std::invalid_argument("[ItemWindow] opened without an item");
    const ItemData& item = *args.item;
    SetText("Window/Title/Text", Translate(item.Label));
    SetText("Window/Body/Level", LevelLine(item.Level));
    SetText("Window/Body/Quality", RarityText(item.Rarity));
    SetText("Window/Body/Description", DescribeItem(item, args.amount));
    SetText("Window/Buttons/Collection/Text", Translate("ui_collection"));
    Owner().NeedChild("Window/Body/Tile/Picture").Need<Image>().SetSprite(PictureOf(item));
    // The handler keeps a reference to the item, so its data must outlive the window.
    OnClick("Window/Buttons/Collection", [this, &item] { OpenItemsCollection(item); });

    // This one isn't counted yet.
    const bool isAlone = Service<IWindowManager>().GetWindows().empty();
    const bool isInAlbum = item.IsKnown() && HasCard(item);
    // The album is offered only for a known item with a card, off the map, and with no other
    // window open.
    Owner()
        .NeedChild("Window/Buttons/Collection")
        .SetActive(isInAlbum && isAlone && !Service<Location>().IsMap());
}

void ItemWindow::OpenItemsCollection(const ItemData& item) {
    // The item isn't part of this window, so the reference still holds after closing.
    Close(Immediately::Yes);
    Service<IWindowManager>().Show<ItemCollectionGridWindow>({&item});
}

} // namespace Purrfold
