// Entries of the cats' collection screen: a cat, an item or an enemy that lives on a board, as the player
// sees it. The saved states make and keep them.
#pragma once

#include "data/catalogue/CatalogueEntry.h"

namespace Purrfold {

struct CatState;
struct EnemyState;
struct ItemState;
struct RewardData;

// Exactly one of the two states is set.
struct CatCollectionItemData {
    std::string Name;
    std::string Label;        // a cat's nickname, an item's translation key
    SpriteHolder Image;       // of items
    std::string SkeletonData; // of cats
    int Level = 0, Power = 0;
    MergeResultPointer MergeResult;
    const CollectionTypeData* Type = nullptr;
    Purrfold::CatState* CatState = nullptr;
    Purrfold::ItemState* ItemState = nullptr;

    bool IsCat() const { return CatState != nullptr; }
    bool IsItem() const { return ItemState != nullptr; }
};

struct EnemyCollectionItemData {
    std::string Name, Description;
    int Level = 0, HealthPower = 0, Damage = 0;
    const RewardData* MergeResult = nullptr; // what defeating it gives
    Purrfold::EnemyState* EnemyState = nullptr;
    Purrfold::ItemState* ItemState = nullptr;

    bool IsEnemy() const { return EnemyState != nullptr; }
    bool IsItem() const { return ItemState != nullptr; }
};

} // namespace Purrfold
