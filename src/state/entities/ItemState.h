// One item on a board: a thing to merge, a generator, a building, a house for cats.
#pragma once

#include "data/formats/StuffBase.h"
#include "state/entities/CatHouseState.h"
#include "state/entities/CatItemState.h"

#include <list>
#include <optional>

namespace Purrfold {

struct AviaryData;
struct AviaryStateData;
struct ItemData;

// The stage that an aviary has reached.
struct AviaryState {
    std::string Name;
    std::vector<std::string> StateNames; // up to now

    std::string LastStateName() const { return StateNames.empty() ? std::string() : StateNames.back(); }
    const AviaryData* Proto() const;
    const AviaryStateData* LastStateProto() const;
    const AviaryStateData* NextStateProto() const; // none behind the last one

    template <class Archive> void Fields(Archive& a) {
        a("Name", Name);
        a("StateNames", StateNames);
    }
};

// The stock of a generator. Times are server seconds.
class ItemStoreState : public ISubscription {
public:
    static constexpr PropertyName ItemCountProperty{"ItemCount"};

    ItemStoreState() = default; // to be read
    ItemStoreState(int maxSpace, int internalGenerations, int externalGenerations);

    std::int64_t LastSpawnTime = 0, NextSpawnTime = 0;
    int InternalGenerations = 0; // left to refill the stock
    int ExternalGenerations = 0; // left to spawn onto the board
    Ref<Mortal> Script;          // the item's store component

    int MaxSpace() const { return _maxSpace; }
    void SetMaxSpace(int space) { _maxSpace = space; }
    int ItemCount() const { return _itemCount; }
    bool HasSpace() const { return _itemCount < _maxSpace; }
    void SetItemCount(int count); // tells "ItemCount"

    template <class Archive> void Fields(Archive& a);

private:
    int _itemCount = 0, _maxSpace = 0;
};

struct ItemState final : CatItemState {
    static constexpr PropertyName DurabilityProperty{"Durability"};

    ItemState() = default; // to be read
    // Not registered yet. An item that belongs to an aviary begins with its stages.
    ItemState(std::string name, int durability, int amount, int healthPower);

    int Amount = 0;
    std::int64_t LastRewardTime = 0; // server seconds, like all times here; 0: never tapped
    std::int64_t NextSpawnTime = 0, LastSpawnTime = 0;
    std::int64_t InitTime = 0; // from which its fading counts
    std::optional<AviaryState> Aviary;
    std::shared_ptr<ItemStoreState> ItemStore;
    bool FirstDropRewardRecieved = false;
    int CollectPriority = 0; // grows while it waits to be collected
    std::string IAPRequestID;
    int HealthPower = 0;
    // Of its several chests the player has opened some: the names of the others, for his next tap.
    std::vector<std::string> LeftInside;
    StuffList DrawnChoice; // what this chest lays out, until the player has chosen or pays for another draw

    // Rewards given one by one from its head; absent when it is used up, and after loading.
    std::optional<std::list<StuffPointer>> SerialRewards;

    int Durability() const { return _durability; }
    void SetDurability(int collectionsLeft); // tells "Durability"

    const ItemData* GetProto() const; // none when the catalogue has lost it
    std::shared_ptr<CatHouseState> GetCatHouse() const { return _catHouse.Get(); }
    std::int64_t CatHouseID() const { return _catHouse.Id(); }
    void SetCatHouse(std::shared_ptr<CatHouseState> house) { _catHouse.Set(std::move(house)); }

    // In the camp and the nursery its cat power goes with it.
    void ProceedRemove() override;

    template <class Archive> void Fields(Archive& a);

protected:
    CatCollectionItemData MakeCatCollectionItem() override;

private:
    int _durability = 0;
    StateLink<CatHouseState> _catHouse;
};

// Holds a cell for an item on its way.
struct ItemReserveState {
    std::shared_ptr<ItemState> State;
};

} // namespace Purrfold
