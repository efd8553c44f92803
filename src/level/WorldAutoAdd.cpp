#include "level/WorldAutoAdd.h"

#include "board/rewards/WorldRewards.h"
#include "data/catalogue/LevelData.h"
#include "engine/base/Random.h"

#include <cmath>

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

} // namespace

void WorldAutoAdd::StartAutoAdd(const std::vector<AutoAddData>& autoAdds) {
    for (const AutoAddData& autoAdd : autoAdds)
        if (autoAdd.Reward) Run(ProcessAutoAdd(autoAdd));
}

Task<> WorldAutoAdd::ProcessAutoAdd(const AutoAddData& autoAdd) {
    co_await Wait(GameSeconds(autoAdd.SpawnDelay));
    while (true) {
        const int count = Draw(autoAdd.MinCount, autoAdd.MaxCount);
        const int pause = Draw(autoAdd.MinInterval, autoAdd.MaxInterval);
        const float between = std::nearbyint(
            Service<Random>().Range(autoAdd.MinDelayWithinOneWave, autoAdd.MaxDelayWithinOneWave));
        for (int i = 0; i < count; ++i) {
            AddItem(autoAdd);
            co_await Wait(GameSeconds(between));
        }
        co_await Wait(GameSeconds(pause));
    }
}

} // namespace Purrfold
