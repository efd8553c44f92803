/*
 * Reads the two tables of level rewards and draws what one finish gives. Each loader's Read turns
 * a row into a record. CompileStuff then makes one result of a LevelRewardData: GetItem rolls for
 * the item, and RewardCompiler collects each stuff list under the same options. The rolls use the
 * shared random service, so two calls on the same record may differ.
 */
#include "data/rewards/LevelRewards.h"

#include "data/ConditionSources.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/CellParsers.h"
#include "data/formats/StuffKinds.h"
#include "data/formats/StuffParser.h"
#include "data/rewards/RewardCompiler.h"
#include "engine/base/Random.h"

namespace Purrfold {

CompiledLevelReward LevelRewardData::CompileStuff(const RewardOptions& options) const {
    CompiledLevelReward compiled;
    // The item is drawn once and both fields are taken from that draw, so Free belongs to this
    // very item.
    const ItemDraw draw = GetItem();
    compiled.Item = draw.Item;
    compiled.Free = draw.Free;
    compiled.TimedChest = TimedChest;
    compiled.TimedChestPreview = TimedChestPreview;
    compiled.Stuff = RewardCompiler::CollectStuffs(Stuff, options);
    compiled.StuffPaidGift = RewardCompiler::CollectStuffs(StuffPaidGift, options);
    compiled.StuffLevelCount = RewardCompiler::CollectStuffs(LevelCountMultiStuff, options);
    compiled.StuffPremium = RewardCompiler::CollectStuffs(StuffPremium, options);
    compiled.StuffElite = RewardCompiler::CollectStuffs(StuffElite, options);
    compiled.StuffSuperElite = RewardCompiler::CollectStuffs(StuffSuperElite, options);
    return compiled;
}

LevelRewardData::ItemDraw LevelRewardData::GetItem() const {
    const auto levelItem = Item.empty() ? std::nullopt : FindLevelItem(Item);
    // Without a level item nothing is rolled, and the empty draw is marked as free.
    if (!levelItem) return {nullptr, true};
    const bool isFree = Chance(ChanceFree);
    // The paid roll is made only after the free one fails. With ChanceFree 20 and ChancePaid 50,
    // the item is free in 20 percent of draws, paid in 40 and absent in 40.
    if (!isFree && !Chance(ChancePaid)) return {nullptr, false};

    const std::string* name = &levelItem->Item;
    // A chest can replace the item only when the level item's cat power is at least the player's.
    // The vault is rolled inside that case: with ChanceChest 50 and ChanceVault 10, 5 percent get
    // the vault and 45 the chest.
    if (levelItem->CatPower >= Service<PlayerFigures>().CatPower() && Chance(ChanceChest))
        name = Chance(ChanceVault) ? &levelItem->Vault : &levelItem->Chest;
    if (FindItem(*name)) return {std::make_shared<StuffItem>(*name), isFree};
    // A name that is no item is logged and gives an empty draw, so callers must be ready for a
    // null item even after the rolls succeed.
    LogError("[LevelReward] level item " + Item + " gives \"" + *name + "\", which is no item");
    return {nullptr, isFree};
}

bool LevelRewardData::Chance(float chance) {
    // The chance is in percent, not a fraction: 100 passes for every roll up to 100.
    return chance >= Service<Random>().Range(0.f, 100.f);
}

int LevelRewardData::GetDynamicItemsCount() const {
    // The added 1 lets Max itself be drawn: a range of 1 to 3 gives 1, 2 or 3.
    return Service<Random>().Range(DynamicItemsRange.Min, DynamicItemsRange.Max + 1);
}

LevelRewardLoader::LevelRewardLoader()
    : RawTableLoader("Data\\level_rewards", "Level Rewards", "Empty level reward name") {}

// The name comes in as an argument, so the cells are read from column 1 on. The column numbers
// must follow the order of the table.
std::optional<LevelRewardData> LevelRewardLoader::Read(const std::string& name, const TableRow& row) const {
    LevelRewardData reward;
    reward.LevelName = name;
    reward.Stuff = StuffParser::ParseArray(row[1]);
    reward.TimedChest = StringParser::Parse(row[2]);
    ExpectName(NameKind::Reward, reward.TimedChest, "timed chest reward");
    reward.TimedChestPreview = StringParser::Parse(row[3]);
    // The preview has to be known twice, as a timed chest and as an item, so it is checked against
    // both.
    ExpectName(NameKind::TimedChest, reward.TimedChestPreview);
    ExpectName(NameKind::Item, reward.TimedChestPreview);
    reward.Item = StringParser::Parse(row[4]);
    ExpectName(NameKind::LevelItem, reward.Item);
    reward.ChanceFree = FloatParser::Parse(row[5], 0);
    reward.ChancePaid = FloatParser::Parse(row[6], 0);
    reward.ChanceChest = FloatParser::Parse(row[7], 0);
    reward.ChanceVault = FloatParser::Parse(row[8], 0);
    reward.StuffPaidGift = StuffParser::ParseArray(row[9]);
    reward.LevelCountMultiStuff = StuffParser::ParseArray(row[10]);
    reward.StuffPremium = StuffParser::ParseArray(row[11]);
    reward.StuffElite = StuffParser::ParseArray(row[12]);
    reward.StuffSuperElite = StuffParser::ParseArray(row[13]);
    reward.CycleRewards = StringParser::ParseArray(row[14]);
    reward.CatChances = FloatParser::ParseArray(row[15]);
    reward.DynamicItemChance = FloatParser::Parse(row[16], 0);
    reward.DynamicItemsRange = IntegerParser::ParseRange(row[17], 0);
    return reward;
}

LevelCycleRewardLoader::LevelCycleRewardLoader()
    : RawTableLoader("Data\\level_cycle_rewards", "Level Cycle Rewards", "Empty level cycle reward name") {}

std::optional<LevelCycleRewardData> LevelCycleRewardLoader::Read(const std::string& name,
                                                                 const TableRow& row) const {
    LevelCycleRewardData reward;
    reward.Name = name;
    // The fallback for both step numbers is 0.
    reward.Steps = IntegerParser::Parse(row[1], 0);
    reward.StepsIncrease = IntegerParser::Parse(row[2], 0);
    reward.Stuff = StuffParser::ParseArray(row[3]);
    return reward;
}

} // namespace Purrfold
