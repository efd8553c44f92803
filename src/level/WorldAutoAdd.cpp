#include "level/WorldAutoAdd.h"

#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/LevelData.h"
#include "engine/base/Random.h"
#include "state/Clock.h"
#include "state/outside/Location.h"

#include <cmath>
#include <map>

namespace Purrfold {

namespace {

int Draw(int min, int max) {
    return min < max ? Service<Random>().Range(min, max) : min;
}

void AddItem(const AutoAddData& autoAdd) {
    RewardOptions options;
    options.DoNotUseBubble = true;
    options.AutoAdd = &autoAdd;
    LogInfo("AutoAdd: " + autoAdd.Reward->Name);
    WorldRewards::Instance().GiveAndForget({autoAdd.Reward}, RewardSource::AUTO_ADD, {}, options);
}

// What the cats clear away at home leaves something behind: left open for a night, it would fill the land.
bool HasRoomToPlay() {
    const World* world = World::Find();
    if (!world || !Service<Location>().IsCamp()) return true;
    return world->board.Indexes.EmptyFields.Count() * 4 >= world->board.CountLand();
}

// When each wave of this run last came.
struct LastWaves {
    std::map<const AutoAddData*, std::int64_t> seconds; // of the server's time
};

// Who is back from an island after a minute is not visited anew.
GameSeconds UntilFirstWave(const AutoAddData& autoAdd) {
    const auto& seconds = Service<LastWaves>().seconds;
    const auto last = seconds.find(&autoAdd);
    if (last == seconds.end()) return GameSeconds(autoAdd.SpawnDelay);
    const std::int64_t passed = std::max<std::int64_t>(0, NowSeconds() - last->second);
    return GameSeconds(double(std::max<std::int64_t>(autoAdd.SpawnDelay, autoAdd.MinInterval - passed)));
}

} // namespace

void WorldAutoAdd::StartAutoAdd(const std::vector<AutoAddData>& autoAdds) {
    for (const AutoAddData& autoAdd : autoAdds)
        if (autoAdd.Reward) Run(ProcessAutoAdd(autoAdd));
}

Task<> WorldAutoAdd::ProcessAutoAdd(const AutoAddData& autoAdd) {
    co_await Wait(UntilFirstWave(autoAdd));
    while (true) {
        Service<LastWaves>().seconds[&autoAdd] = NowSeconds();
        const int count = Draw(autoAdd.MinCount, autoAdd.MaxCount);
        const int pause = Draw(autoAdd.MinInterval, autoAdd.MaxInterval);
        const float between = std::nearbyint(
            Service<Random>().Range(autoAdd.MinDelayWithinOneWave, autoAdd.MaxDelayWithinOneWave));
        for (int i = 0; i < count; ++i) {
            if (HasRoomToPlay()) AddItem(autoAdd);
            co_await Wait(GameSeconds(between));
        }
        co_await Wait(GameSeconds(pause));
    }
}

} // namespace Purrfold
