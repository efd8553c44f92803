/*
 * Finds the cats that merge with one just put down and replaces them with what their table yields.
 * FindPartners builds a chain of neighbours of the same name and cuts it to a permitted size;
 * Merge takes the resulting ids, draws the results and only then removes the cats. Nothing is kept
 * between the two calls, so Merge looks up every id again.
 */
#include "agents/CatMerging.h"

#include "agents/SearchingSystem.h"
#include "agents/WorldAgents.h"
#include "board/Merging.h"
#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/rewards/RewardLoader.h"
#include "state/settings/SettingsPreset.h"

namespace Purrfold::CatMerging {

namespace {

SearchingSystem::ObjectData Locate(const Cat& cat) {
    // Places are in cells, while MERGE_DISTANCE is in units.
    return {cat.Id(), cat.Place() * UNITS_PER_CELL};
}

// Depth first: the order in which the cats are met decides which of too many merge.
class CatChain {
public:
    CatChain(const WorldAgents& agents, const SearchingSystem& search)
        : _agents(agents)
        , _search(search) {}

    std::vector<std::int64_t> found;

    // Takes all suitable neighbours first and then continues from each of them. With cats in a row
    // 60 units apart, the third is 120 from the first, beyond the 75 allowed, but joins through
    // the second.
    void Follow(const Cat& from) {
        std::vector<const Cat*> met;
        for (const auto id : _search.FindClosestObjects(Locate(from), MERGE_DISTANCE, _seen)) {
            if (int(found.size()) >= MAX_COUNT_TO_MERGE) return;
            const Cat* cat = _agents.cats.Find(id);
            if (!cat || cat->state->Name != from.state->Name) continue;
            Take(*cat);
            met.push_back(cat);
        }
        for (const Cat* cat : met)
            if (int(found.size()) < MAX_COUNT_TO_MERGE) Follow(*cat);
    }
    // Keeps the result and the set given to the search in step.
    void Take(const Cat& cat) {
        found.push_back(cat.Id());
        _seen.insert(cat.Id());
    }

private:
    const WorldAgents& _agents;
    const SearchingSystem& _search;
    std::set<std::int64_t> _seen;
};

} // namespace

RewardList DrawRewards(const MergeResultPointer& table) {
    RewardList rewards;
    // A null table yields an empty list, so a cat without a bonus table needs no special case.
    for (const std::string& name : table ? table->Get() : std::vector<std::string>())
        if (const RewardData* reward = RewardNamed(name)) rewards.push_back(reward);
    return rewards;
}

std::vector<std::int64_t> FindPartners(const WorldAgents& agents, const Cat& putDown) {
    if (!putDown.data.MergeResult) return {};
    std::vector<SearchingSystem::ObjectData> places;
    for (const auto& cat : agents.cats.All())
        if (!cat->isHidden) places.push_back(Locate(*cat));
    const SearchingSystem search(places);
    CatChain chain(agents, search);
    // The cat put down is taken before the search, so it comes first and counts towards the limit.
    chain.Take(putDown);
    chain.Follow(putDown);

    const bool wantsFive = SettingsPreset::GameSettings().preferCatFiveMerges;
    const int count = int(chain.found.size());
    if (count < (wantsFive ? MAX_COUNT_TO_MERGE : MIN_COUNT_TO_MERGE)) return {};
    // Four cats merge as three and the one found last stays; five merge as five. When five are
    // preferred, four have already been turned away above.
    chain.found.resize(std::size_t(count < MAX_COUNT_TO_MERGE ? MIN_COUNT_TO_MERGE : MAX_COUNT_TO_MERGE));
    return chain.found;
}

bool Merge(WorldAgents& agents, const std::vector<std::int64_t>& ids, CellCoords at) {
    std::vector<std::shared_ptr<CatState>> cats;
    for (const auto id : ids)
        if (const Cat* cat = agents.cats.Find(id)) cats.push_back(cat->state);
    // One missing cat calls off the whole merge before anything has changed.
    if (cats.empty() || cats.size() != ids.size()) return false;
    const CatData& data = *cats.front()->GetProto();
    // First what they become: a table that yields nothing must not cost the cats.
    RewardList results;
    const int made = YieldOf(int(cats.size())).next;
    // The table is drawn anew for each result, so the results can differ from one another.
    for (int i = 0; i < made; ++i)
        for (const RewardData* reward : DrawRewards(data.MergeResult))
            results.push_back(reward);
    if (results.empty()) return false;

    const Board::Act act(agents.world.board);
    for (const auto& cat : cats)
        agents.cats.RemoveCat(*cat);
    auto& rewards = WorldRewards::Instance();
    rewards.GiveAndForget(results, RewardSource::MERGE, nullptr, NearCell(at));
    // The bonus comes on top: when it yields nothing, the merge still counts as done.
    rewards.GiveAndForget(DrawRewards(data.MergeBonusResult), RewardSource::MERGE, nullptr, NearCell(at));
    CountMerge(agents.world.board, "cat_" + data.Name, data.Tags, made > 1);
    return true;
}

} // namespace Purrfold::CatMerging
