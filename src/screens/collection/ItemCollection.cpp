/*
 * Shows the tabs of all types and, below them, the cards of the open one. Both grids hold pointers
 * into _book as keys, so a change in the player's waiting cards needs a new count and a refresh,
 * not new lists.
 */
#include "screens/collection/ItemCollection.h"

#include "data/catalogue/ItemLoader.h"
#include "engine/ui/LazyGrid.h"
#include "screens/collection/CollectionCard.h"
#include "screens/collection/CollectionTab.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

void ItemCollection::SetArgs(const Args& args) {
    _types = &Owner().NeedChild("Book/Tabs/Content").Need<LazyGrid>();
    _cards = &Owner().NeedChild("Book/Cards/Content").Need<LazyGrid>();
    OnClick("Book/Close", [this] { Close(); });
    // Count first: the refreshed tabs read their numbers from the pages.
    Life() += Player().ItemsAndCatsReadyForTap.ChangeEvent.Connect([this](const auto&) {
        _book.Count();
        _types->Refresh();
    });

    const auto pages = _book.Sorted();
    _types->Show({pages.begin(), pages.end()}, [this](Object& tab, LazyGrid::Key key) {
        const auto& page = *static_cast<const CollectionPage*>(key);
        const auto open = [this, &page] {
            if (!page.IsUnknown()) OpenType(page);
        };
        // The fill compares with _open at the time it runs, so a plain refresh is enough to move
        // the highlight.
        tab.Need<CollectionTab>().Show(page, open, &page == _open);
    });
    const CollectionPage* page = args.item ? _book.PageOf(args.item->Type) : _book.FirstWaiting();
    // With no page for the item, or no waiting card, the first tab in sorted order opens, even if
    // nothing of it is known.
    if (!page && !pages.empty()) page = pages.front();
    if (!page) return;
    OpenType(*page);
    _types->CenterTo(page);
    if (args.item) _cards->CenterTo(args.item);
}

void ItemCollection::OpenType(const CollectionPage& page) {
    // Set before the refresh, which marks the open tab by it.
    _open = &page;
    _types->Refresh();
    SetText("Book/Totals/Types", CountText("ic_open_in_tab", page.known, int(page.models.size())));
    SetText("Book/Totals/Finds", CountText("ic_open_total", _book.KnownModels(), _book.AllModels()));
    _cards->Show({page.models.begin(), page.models.end()}, [](Object& card, LazyGrid::Key key) {
        card.Need<CollectionCard>().Show(*static_cast<const ICollectionItemData*>(key));
    });
}

} // namespace Purrfold
