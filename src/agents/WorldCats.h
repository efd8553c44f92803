// The cats of the board in play: makes them, finds them, sends them to work, and keeps no more of them awake
// than the board allows.
#pragma once

#include "agents/Cat.h"
#include "agents/UnitIndex.h"
#include "data/catalogue/CollectionItems.h"

#include <functional>

namespace Purrfold {

struct LevelProgressState;

enum class WithEffect { No, Yes };

class WorldCats final : public ISubscription {
public:
    // Told with the state that came or went: a cat's, or that of an item in the cats' collection.
    static constexpr PropertyName AddProperty{"add"}, RemoveProperty{"remove"};

    explicit WorldCats(WorldAgents& agents)
        : _agents(agents) {}
    static WorldCats* Find(); // of the board in play; may be none
    void Init();
    void Update(float seconds);

    // ---- Coming and going

    std::shared_ptr<CatState> AddCat(const CatData& data, CatStatus status, Vec2 place,
                                     WithEffect effect = WithEffect::No, const std::string& nick = {});
    std::shared_ptr<CatState> AddCatAtCell(const CatData& data, CellCoords cell,
                                           WithEffect effect = WithEffect::No, const std::string& nick = {});
    std::shared_ptr<CatState> AddCatAtRandomPosition(const CatData& data);
    std::shared_ptr<CatState> AddInheritedCat(const CatData& data, const CatState& old);
    void RemoveCat(CatState& cat);
    void SellCat(CatState& cat);

    // ---- Who is there

    const std::vector<std::unique_ptr<Cat>>& All() const { return _cats; }
    Cat* Find(std::int64_t id) const;
    int GetCountByName(std::string_view name) const { return _indexes.byName.GetCount(name); }
    int GetCountByTag(std::string_view tag) const { return _indexes.byTag.GetCount(tag); }
    int GetCountBytype(std::string_view type) const { return _indexes.byType.GetCount(type); }
    // Cats first, then the board's items of their collection types.
    std::vector<std::shared_ptr<CatCollectionItemData>>
    GetCollectionItems(const std::vector<std::string>& excludeTags = {}) const;

    Vec2 GetCellPosition(CellCoords cell, float jitter = 0) const; // up to so many units beside its middle
    Vec2 GetRandomPosition() const;
    void PlaceCatAtItemPosition(const CatState& cat, ItemId item);
    void PlaceCatAtCell(const CatState& cat, CellCoords cell);

    // ---- What the player asks for

    void RequestCollect(std::optional<CellCoords> cell);
    void RequestBuild(std::optional<CellCoords> cell);
    void RequestGoFaster(std::int64_t cat);
    void Remember(ItemId wish); // the next cat that has time collects there first
    void SendEventToCat(std::int64_t cat, std::string_view event, BlackboardValue value = {});

    // ---- Awake and asleep

    int NotSleepingCatsCount() const;
    bool AllCatsSleep() const { return _allCatsSleep; }
    bool CanQuitHouseIdle() const { return NotSleepingCatsCount() < _catActionsCap; }
    void OnCatWakeUp(const CatState& cat); // out of its house
    void Recount() { _isCountStale = true; }
    void TrySendSomeCatsInHouse(int count);
    void TrySendSomeCatsOutOfHouse(int count);

    // For the view.
    Signal<Cat&, WithEffect> CatAdded;
    Signal<Cat&> CatRemoved; // still whole
    Signal<const std::string& /*text, or its key*/> Alert;
    std::vector<std::string> CatsToShowPortalEffect; // bought ones, whose arrival was not shown yet

private:
    Cat& Register(std::shared_ptr<CatState> state);
    void Welcome(CatState& cat, const CatData& data);
    void AddInitialCats();
    void Relay(const BoardItem& item, PropertyName property);
    Cat* GetCatToRequest() const;
    void Request(std::string_view event, std::optional<CellCoords> cell);
    void Refuse(const std::string& key);
    void CalcSleepingCats();

    WorldAgents& _agents;
    int _catActionsCap = 0;
    std::vector<std::unique_ptr<Cat>> _cats;
    std::vector<std::unique_ptr<Cat>> _gone; // until the present update is over
    UnitIndexes<CatState> _indexes;
    bool _allCatsSleep = false;
    bool _isCountStale = true;
    float _untilStart = 2; // seconds in which saved cats take a look around
    Lifetime _life;
};

} // namespace Purrfold
