// The cats' book: the cats of the board by family. Like cats merge right here.
#pragma once

#include "screens/collection/BookWindow.h"
#include "screens/collection/CatsBook.h"

namespace Purrfold {

class LazyGrid;

class CatsCollection final : public BookWindow<CatsCollection> {
public:
    static constexpr const char* Id = "CatsCollection";
    struct Args {
        std::int64_t id = 0; // opens on the cat or item with this state
    };
    void SetArgs(const Args& args);
    void OnUpdate() override;

private:
    void ShowTabs();
    void FillTab(Object& tab, const CollectionTypeData* type);
    void OpenTab(const CollectionTypeData* type);
    std::vector<const void*> CardsOfTab() const;
    std::vector<const void*> WithOffer(std::vector<const void*> cards);
    void FillCard(Object& card, const CatEntry& entry);
    void FindOnBoard(const CatEntry& entry);
    void ShowTotals();
    void BoardChanged();

    void Merge(const CatEntry& tapped);
    void FinishMerge(const CatMerge& merge, const CatEntry& tapped);

    CatsBook _book;
    const CollectionTypeData* _type = nullptr; // of the open tab
    std::shared_ptr<ShopSlotState> _offer;     // of the shop, first in the row
    LazyGrid* _tabs = nullptr;
    LazyGrid* _cards = nullptr;
    bool _isStale = false;

    // One merge at a time.
    Connection _merging, _sorting;
    int _resultPlace = -1; // what comes of it stands here for a while
};

} // namespace Purrfold
