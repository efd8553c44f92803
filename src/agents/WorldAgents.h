// Everything that lives on the board in play: cats and their houses, enemies, automergers. Start here.
//
// It is all model: what they decide and do changes the saved board at once, and time passes only in `Update`.
// `view/` shows it. From one seed comes one and the same play.
#pragma once

#include "agents/AutomergerManager.h"
#include "agents/CatHouses.h"
#include "agents/WorldCats.h"
#include "agents/WorldEnemies.h"
#include "engine/base/Random.h"

namespace Purrfold {

class World;

class WorldAgents {
public:
    explicit WorldAgents(World& board);
    static WorldAgents* Find(); // none while no board is shown

    World& world;
    const bool isKnownBoard; // it was played before
    mutable Random random;

    WorldEnemies enemies;
    WorldCats cats;
    CatHouses houses;
    AutomergerManager automergers;

    void Update(float seconds);

    float CatSpeed() const { return _catSpeed; } // what boosters make of it: 1 is the usual one
    template <class T> std::optional<T> Draw(const std::vector<T>& some) const {
        if (some.empty()) return std::nullopt;
        return some[std::size_t(random.Range(0, int(some.size())))];
    }
    Vec2 PlaceOf(const SpawnData& spawn) const;

private:
    float _catSpeed = 1;
    float _untilHousekeeping = 0;

    // What `Find` gives; taken back also when moving in fails.
    struct Announcement {
        explicit Announcement(WorldAgents& agents);
        ~Announcement();
        WorldAgents& agents;
    } _announcement{*this};
};

class GameContext;
void BindAgents(GameContext& context); // every board scene that opens from now on is inhabited

} // namespace Purrfold
