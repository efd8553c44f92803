/*
 * Reads the rewards and the pools that they draw from, one table row to one record. Each `Read`
 * takes the cells by position, so the column order in the tables has to match the indices here.
 * The two differ on bad input: a reward with an unknown method is reported and left out, while an
 * error in a pool row is logged with the pool's name and thrown on.
 */
#include "data/rewards/RewardLoader.h"

#include "data/formats/CellParsers.h"
#include "data/formats/StuffParser.h"

namespace Purrfold {

namespace {

// How a reward is given, as tables write it. The other methods are for rewards that code makes.
std::optional<RewardMethod> ParseMethod(std::string_view word) {
    // The match is exact, so "Instant" is unknown.
    if (word == "instant") return RewardMethod::INSTANT;
    if (word == "bubble") return RewardMethod::BUBBLE;
    if (word == "serial") return RewardMethod::SERIAL;
    if (word == "chest") return RewardMethod::CHEST;
    if (word == "camp") return RewardMethod::CAMP;
    if (word == "nursery") return RewardMethod::NURSERY;
    if (word == "event_level") return RewardMethod::EVENT_LEVEL;
    return std::nullopt;
}

} // namespace

RewardLoader::RewardLoader()
    : RawTableLoader("Data\\rewards", "", "Empty reward name") {}

std::optional<RewardData> RewardLoader::Read(const std::string& name, const TableRow& row) const {
    // A missing cell is taken as an empty word, which no method matches; every reward must
    // therefore name its method.
    const auto method = ParseMethod(row[1].value_or(""));
    if (!method) {
        ReportFault("Unknown method name " + row.Text(1) + " for reward " + name);
        return std::nullopt;
    }
    RewardData reward;
    reward.Name = name;
    reward.Method = *method;
    reward.Stuff = StuffParser::ParseArray(row[2]);
    reward.MultiStuff = MultiStuffParser::ParseArray(row[3]);
    reward.Cost = StuffParser::ParseMoney(row[4]);
    reward.PresetId = IntegerParser::Parse(row[5], 0);
    // 0 is the fallback and means no preset, so only positive ids are expected to exist.
    if (reward.PresetId > 0) ExpectName(NameKind::Preset, std::to_string(reward.PresetId));
    reward.IsMoveCamera = BoolParser::Parse(row[6], false);
    reward.VideoPlacementName = VideoPlacementParser::Parse(row[7], "");
    reward.AmplitudeLog = BoolParser::Parse(row[8], false);
    return reward;
}

MultiStuffLoader::MultiStuffLoader()
    : RawTableLoader("Data\\multi_stuff", "Rewards", "Empty multi_stuff name") {}

// The `try` spans the whole body. Its handler can still use `name`, which is a parameter, but not
// `pool`, which is gone by then.
std::optional<MultiStuffData> MultiStuffLoader::Read(const std::string& name, const TableRow& row) const try {
    MultiStuffData pool;
    pool.Name = name;
    pool.Stuff = StuffParser::ParseArray(row[1]);
    pool.MultiStuff = MultiStuffParser::ParseArray(row[2]);
    // The fallback of 0 for `TypesCount` matters most: `PoolDraw` then has no room for any kind,
    // and the pool gives nothing.
    pool.Min = IntegerParser::Parse(row[3], 0);
    pool.Max = IntegerParser::Parse(row[4], 0);
    pool.TypesCount = IntegerParser::Parse(row[5], 0);
    pool.DefaultMultiStuff = MultiStuffParser::ParseArray(row[6]);
    pool.DefaultStuff = StuffParser::ParseArray(row[7]);
    return pool;
} catch (const std::exception& error) {
    LogError("Error in parsing multi_stuff " + name + " : " + error.what());
    throw;
}

// The log line does not replace the check: callers still get null for an unknown name.
const RewardData* RewardNamed(const std::string& name) {
    const RewardData* reward = RewardLoader::Instance().Get(name);
    if (!reward) LogError("Missing rewardData: " + name);
    return reward;
}

} // namespace Purrfold
