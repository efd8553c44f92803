/*
 * Reads the active store products and makes them findable by store id and by number. The records
 * live in _byStoreId, and the other two containers only point to them. A preset keeps the names of
 * its rewards, not the rewards, so gifts and islands are looked up when somebody asks, as are
 * price and limit.
 */
#include "data/catalogue/PresetsLoader.h"

#include "data/ConditionSources.h"
#include "data/catalogue/RecordReader.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "data/settings/StoreProducts.h"

namespace Purrfold {

namespace {

// The columns of "Data\presets"; the settings provider reads the product type, the tenth.
enum PresetCell {
    NAME,
    STORE_ID,
    DESCRIPTION,
    VIEW,
    PRICE,
    CURRENCY,
    MONEY,
    REWARDS,
    TAPE,
    STICKER_MULTIPLIER,
    // Not read here, but it holds the place of its column: without it SUBSCRIPTION_DURATION would
    // slip from 11 to 10, and all below it likewise.
    TYPE,
    SUBSCRIPTION_DURATION,
    IN_SHOP,
    IS_ACTIVE,
    LIMIT,
    IOS_STORE_ID,
};

PresetData ReadPreset(const RecordReader& row) {
    PresetData preset;
    preset.NumID = row.Number(NAME);
    preset.StoreID = row.String(STORE_ID);
    preset.Description = row.OptionalTextKey(DESCRIPTION);
    preset.View = row.Image(VIEW).Name();
    preset.Price = row.Decimal(PRICE);
    preset.Currency = row.String(CURRENCY);
    preset.Money = row.Money(MONEY);
    preset.RewardIds = row.Names(REWARDS, NameKind::Reward);
    preset.Tape = row.String(TAPE);
    preset.StickerMultiplier = row.String(STICKER_MULTIPLIER);
    preset.SubscriptionDuration = row.Int(SUBSCRIPTION_DURATION);
    preset.InShop = row.Bool(IN_SHOP);
    preset.Limit = row.Int(LIMIT);
    preset.IosStoreID = row.String(IOS_STORE_ID);
    return preset;
}

} // namespace

PresetsLoader::PresetsLoader() {
    ReadTable("presets", [this](const RecordReader& row) {
        if (row.Text(NAME).empty()) {
            ReportFault("Empty shop preset name");
            return;
        }
        // Skipped before the other cells are read, so an inactive row may share its number with an
        // active one.
        if (!row.Bool(IS_ACTIVE)) return;
        PresetData preset = ReadPreset(row);
        const PresetData& added = _byStoreId.Set(preset.StoreID, preset);
        // The exchange enters the new record and returns the old one, which is null for a new
        // number. On a repeat the later row wins and the earlier leaves _all. Erasing before the
        // push keeps a single entry even if both are the same record.
        if (const PresetData* earlier = std::exchange(_byId[added.NumID], &added)) {
            NoteFault("preset " + std::to_string(added.NumID) + " stands here twice");
            std::erase(_all, earlier);
        }
        _all.push_back(&added);
    });
}

const PresetData* PresetsLoader::Get(int numId) const {
    const auto preset = _byId.find(numId);
    return preset == _byId.end() ? nullptr : preset->second;
}

bool PresetData::InLimit() const {
    // A limit of 0 or less means none. With a limit of 3 the counts 0 to 2 pass and 3 does not.
    return Limit <= 0 || Service<PlayerFigures>().PresetCounter(StoreID) < Limit;
}

std::string PresetData::GetPrice() const {
    return GetStorePrice(StoreID, Price, Currency);
}

// Unknown ids are left out, so places can differ from RewardIds: of a, x, b with x unknown, b has
// index 1. Gift counts in this shorter list.
RewardList PresetData::Rewards() const {
    RewardList rewards;
    for (const auto& id : RewardIds)
        if (const RewardData* reward = RewardLoader::Instance().Get(id)) rewards.push_back(reward);
    return rewards;
}

std::vector<std::string> PresetData::Islands() const {
    const RewardList rewards = Rewards();
    // Only the first stuff of the first reward is looked at. Both tests for emptiness must come
    // before front().
    const auto island = rewards.empty() || rewards.front()->Stuff.empty()
                            ? nullptr
                            : As<StuffIsland>(rewards.front()->Stuff.front());
    return island ? island->StoreIDs : std::vector<std::string>();
}

StuffList PresetData::Gift(int index) const {
    const RewardList rewards = Rewards();
    const bool isThere = index >= 0 && index < int(rewards.size());
    return isThere ? RewardCompiler::CompileRewardStuff(*rewards[std::size_t(index)]) : StuffList();
}

} // namespace Purrfold
