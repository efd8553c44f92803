/*
 * Answers questions about an item kind that its plain fields cannot: how long a wait lasts, and
 * which reward a stored name means. Waits that start at a known moment are drawn from that moment,
 * the others from the shared source of chance.
 */
#include "data/catalogue/ItemData.h"

#include "data/rewards/RewardLoader.h"
#include "engine/base/Random.h"

namespace Purrfold {

namespace {
float Draw(FloatRange range) {
    return Service<Random>().Range(range.Min, range.Max);
}
// The moment is the seed, so the same moment and range give the same wait without anything being
// saved. The cast keeps only the low bits of the moment.
float Draw(FloatRange range, std::int64_t moment) {
    if (range.Min == range.Max) return range.Min; // most have none, and a source of chance takes time to make
    return Random(unsigned(moment)).Range(range.Min, range.Max);
}
// Looked up by name on each call; the item itself holds no pointer to a reward.
const RewardData* FindReward(const std::string& name) {
    return RewardLoader::Instance().Get(name);
}
} // namespace

float ItemData::GetCooldown(std::int64_t since) const {
    return Draw(DropRewardCooldown, since);
}
float ItemData::GetFadeTime(std::int64_t since) const {
    return Draw(FadeTime, since);
}
float ItemData::GetDurabilityRestoreCooldown() const {
    return Draw(DurabilityRestore);
}
float ItemData::GetCollectCooldown() const {
    return Draw(CollectCooldown);
}

const RewardData* ItemData::GetInternalSpawnReward() const {
    return FindReward(InternalSpawnReward);
}
const RewardData* ItemData::GetExternalSpawnReward() const {
    return FindReward(ExternalSpawnReward);
}
const RewardData* ItemData::GetUpgradeReward() const {
    return FindReward(UpgradeReward);
}
const RewardData* ItemData::GetCreateReward() const {
    return FindReward(CreateReward);
}
const RewardData* ItemData::GetFirstDropReward() const {
    return FindReward(FirstDropReward);
}
const RewardData* ItemData::GetBreakReward() const {
    return FindReward(BreakIntoReward);
}

} // namespace Purrfold
