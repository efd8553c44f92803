// What some items are besides things to merge: a store that makes goods, a house for cats.
//
// The table `item_parts` names the part and its settings, each as "Name=value"; what it leaves out keeps the
// value written here.
#pragma once

#include "data/tables/CatalogueLoader.h"
#include "data/tables/NameMap.h"

#include <set>
#include <string>

namespace Purrfold {

struct ItemStoreSettings {
    int InitialCount = 0;           // goods in a new one
    int MinSpace = 0, MaxSpace = 0; // drawn once for each
    // It refills itself. Seconds from one to the next; the upper bound is excluded unless both are equal.
    bool InternalSpawn = false;
    int MinInternalSpawnTime = 10, MaxInternalSpawnTime = 10;
    bool InternalSpawnTimerVisible = false;
    bool OfflineSpawn = false;   // also while the game is closed
    int InternalGenerations = 0; // so often in its life; 0: for ever
    // It throws goods onto the board.
    bool ExternalSpawn = false;
    int MinExternalSpawnTime = 0, MaxExternalSpawnTime = 0;
    bool SpawnTimerVisible = false;
    int AutoSpawnRange = 20;
    bool ConnectInternal = false; // they come out of its stock
    int ExternalGenerations = 0;

    bool CollectByCat = false, TapSpawn = false;
    bool RemoveOnEmpty = false;
    bool UseBubblesOnSpawn = false; // for what finds no room
};

struct CatHouseSettings {
    int Spots = 0;
    int SleepDuration = 900; // seconds
};

class ItemPartsLoader final : public CatalogueLoader<ItemPartsLoader> {
public:
    ItemPartsLoader();
    // None for an item that is no such thing.
    const ItemStoreSettings* Store(std::string_view item) const { return _stores.Find(item); }
    const CatHouseSettings* CatHouse(std::string_view item) const { return _houses.Find(item); }
    bool IsAutomergerHouse(std::string_view item) const { return _automergerHouses.contains(item); }

private:
    NameMap<ItemStoreSettings> _stores;
    NameMap<CatHouseSettings> _houses;
    std::set<std::string, std::less<>> _automergerHouses;
};

} // namespace Purrfold
