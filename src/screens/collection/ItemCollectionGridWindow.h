// The collection book: a page of types, and a page of cards for each. Opening cards fills the bar towards the
// next present.
#pragma once

#include "screens/collection/BookWindow.h"
#include "screens/collection/CollectionBook.h"
#include "screens/collection/CollectionProgress.h"

namespace Purrfold {

class AgileProgressBar;
class LazyGrid;
struct ItemData;

class ItemCollectionGridWindow final : public BookWindow<ItemCollectionGridWindow> {
public:
    static constexpr const char* Id = "ItemCollectionGridWindow";
    struct Args {
        const ItemData* item = nullptr; // opens at its card
    };
    void SetArgs(const Args& args);

private:
    enum class Scroll { Stays, ToWaiting };
    void ShowTypes(Scroll scroll);
    void ShowCards(const CollectionPage& page);
    void OnTabTapped(const CollectionPage& page);
    void TellUndiscovered();
    void OnCardOpened();
    void ShowTotals();

    // The bar
    void ShowSegment();
    void Celebrate(const CollectionRewardSettings& reached);
    AgileProgressBar& Bar() const;

    CollectionBook _book;
    const CollectionPage* _page = nullptr; // whose cards are shown
    LazyGrid* _types = nullptr;
    LazyGrid* _cards = nullptr;
    int _opened = 0;
    Connection _nextSegment;
};

} // namespace Purrfold
