// The short form of the collection book: the tabs of all types above the cards of one.
#pragma once

#include "screens/collection/BookWindow.h"
#include "screens/collection/CollectionBook.h"

namespace Purrfold {

class LazyGrid;
struct ItemData;

class ItemCollection final : public BookWindow<ItemCollection> {
public:
    static constexpr const char* Id = "ItemCollectionWindow";
    struct Args {
        const ItemData* item = nullptr; // opens at its card; without one, at the first that waits
    };
    void SetArgs(const Args& args);

private:
    void OpenType(const CollectionPage& page);

    CollectionBook _book{Helpers::LeftOut};
    const CollectionPage* _open = nullptr;
    LazyGrid* _types = nullptr;
    LazyGrid* _cards = nullptr;
};

} // namespace Purrfold
