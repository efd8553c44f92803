// How cats, items and enemies look in the collection.
#include "data/catalogue/CollectionItems.h"
#include "data/catalogue/EnemiesLoader.h"
#include "data/catalogue/ItemData.h"
#include "state/entities/EnemyState.h"

namespace Purrfold {

namespace {

// Without catalogue data the entry carries the name alone and its other fields keep their
// defaults.
CatCollectionItemData EntryOf(const std::string& name, const CatItemData* proto) {
    CatCollectionItemData entry;
    entry.Name = name;
    if (!proto) return entry;
    entry.Label = proto->Label;
    entry.Level = proto->Level;
    entry.Power = proto->CatPower;
    entry.MergeResult = proto->MergeResult;
    entry.Type = proto->Type;
    return entry;
}

} // namespace

// Built at the first request through the virtual maker and then kept, so a later change of nick or
// name does not rebuild it. The virtual call lets cats and items add their own picture and back
// reference.
const std::shared_ptr<CatCollectionItemData>& CatItemState::GetCatCollectionItem() {
    if (!_collectionItem) _collectionItem = std::make_shared<CatCollectionItemData>(MakeCatCollectionItem());
    return _collectionItem;
}

CatCollectionItemData CatState::MakeCatCollectionItem() {
    CatCollectionItemData entry = EntryOf(Name, GetProto());
    // The cat's own nick replaces the catalogue label that EntryOf filled in, even when the nick
    // is empty.
    entry.Label = Nick;
    if (GetProto()) entry.SkeletonData = GetProto()->Skeleton;
    // Points back at the cat without owning it: the cat owns the entry, and the entry must not be
    // used to reach a cat that is gone.
    entry.CatState = this;
    return entry;
}

CatCollectionItemData ItemState::MakeCatCollectionItem() {
    CatCollectionItemData entry = EntryOf(Name, GetProto());
    if (GetProto()) entry.Image = GetProto()->Image;
    entry.ItemState = this;
    return entry;
}

// Enemies do not share the cats' and items' base, so they cache their entry themselves. What
// defeating the enemy yields is shown in the merge result field.
const std::shared_ptr<EnemyCollectionItemData>& EnemyState::GetEnemyCollectionItem() {
    if (_collectionItem) return _collectionItem;
    _collectionItem = std::make_shared<EnemyCollectionItemData>();
    _collectionItem->Name = Name;
    _collectionItem->EnemyState = this;
    if (const EnemyData* proto = GetProto()) {
        _collectionItem->Description = proto->Description;
        _collectionItem->Level = proto->Level;
        _collectionItem->HealthPower = proto->HealthPower;
        _collectionItem->Damage = proto->Damage;
        _collectionItem->MergeResult = proto->DefeatedReward;
    }
    return _collectionItem;
}

} // namespace Purrfold
