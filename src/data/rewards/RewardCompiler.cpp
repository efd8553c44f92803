/*
 * Turns a reward or a pool into the list of things given this time. A reward's own stuff and the
 * pools that it refers to are filtered by conditions, drawn by class (guaranteed, chance,
 * weighted) and merged by `TrimStuff`. Each pool is expanded by a `PoolDraw`, which makes further
 * ones for the pools inside it and limits how many kinds come out. Draws are random, so a second
 * call with the same reward can give another list.
 */
#include "data/rewards/RewardCompiler.h"

#include "data/formats/Draw.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/ChoicesLoader.h"
#include "data/rewards/RewardLoader.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <set>

namespace Purrfold::RewardCompiler {

namespace {

// Keeps the order, and the result shares the things with the input list instead of copying them.
StuffList Conditional(const StuffList& stuffs, const RewardOptions& options) {
    StuffList holding;
    for (const auto& stuff : stuffs)
        if (stuff->Check(&options)) holding.push_back(stuff);
    return holding;
}

// One expansion of a pool: what came out, and of how many kinds. A pool that lies in itself is left out
// there.
class PoolDraw {
public:
    // `outer` is the expansion that this one runs inside, null at the top. Pool, options and outer
    // are kept by reference or pointer, so they must outlive this object.
    PoolDraw(const MultiStuffData& pool, const RewardOptions& options, const PoolDraw* outer)
        : _pool(pool)
        , _options(options)
        , _outer(outer) {}

    // The order decides who gets the room: own stuff claims kinds first, then nested pools, and
    // the defaults only fill what is left.
    StuffList Run() {
        const int iterations = Service<Random>().Range(_pool.Min, _pool.Max + 1);
        DrawStuff(iterations);
        // References are drawn anew in each round, so 3 iterations can bring 3 different nested
        // pools.
        for (int i = 0; i < iterations && !_pool.MultiStuff.empty(); ++i)
            DrawPools(_pool.MultiStuff);
        // Room is asked for again before the default stuff, because the default pools may just
        // have used it up.
        if (HasRoom()) DrawPools(_pool.DefaultMultiStuff);
        if (HasRoom())
            for (const auto& stuff : CollectStuffs(_pool.DefaultStuff, _options))
                Add(stuff);
        if (_result.empty()) LogInfo("multi_stuff " + _pool.Name + " returns no stuff");
        return TrimStuff(_result);
    }

private:
    // With a `TypesCount` of 0 there is no room from the start, and the pool yields nothing.
    bool HasRoom() const { return int(_kinds.size()) < _pool.TypesCount; }
    // False when it would be one kind too many.
    bool Admit(const StuffBase& stuff) {
        // The limit is on kinds, not on things. With a `TypesCount` of 2 and "coin" and "gem"
        // already in, another "coin" passes and "key" is refused.
        std::string name = stuff.GetUniqueName();
        if (_kinds.contains(name)) return true;
        if (!HasRoom()) return false;
        _kinds.insert(std::move(name));
        return true;
    }
    void Add(const StuffPointer& stuff) {
        if (Admit(*stuff)) _result.push_back(stuff);
    }

    void DrawStuff(int iterations) {
        // Conditions are checked once for all rounds; only the rolls below are repeated.
        const DrawClasses classes(Conditional(_pool.Stuff, _options));
        // Guaranteed stuff needs no roll, so one multiplied entry stands for all rounds: 5 coins
        // over 3 iterations go in once, as 15.
        for (const auto& stuff : TrimStuff(classes.guaranteed))
            if (Admit(*stuff)) _result.push_back(stuff->Multiply(iterations));
        // All chance rounds come before the first weighted one, so chance stuff is earlier in line
        // for the free kinds.
        for (int i = 0; i < iterations; ++i)
            for (const auto& stuff : classes.chance)
                if (stuff->Roll()) Add(stuff);
        for (int i = 0; i < iterations; ++i)
            DrawWeighted(classes.weighted);
    }
    // Once the pool is full, only what came out already takes part.
    void DrawWeighted(const StuffList& weighted) {
        // A copy, since the shared list must stay whole for the next round. Without the filter a
        // full pool could pick a new kind, which `Add` would refuse, and the round would be lost.
        // If only "coin" is in, "gem" is struck out and cannot be picked.
        StuffList candidates = weighted;
        if (!HasRoom())
            std::erase_if(candidates,
                          [&](const auto& stuff) { return !_kinds.contains(stuff->GetUniqueName()); });
        if (candidates.empty()) return;
        const StuffPointer* picked = PickByWeight(candidates);
        // Being picked is not enough: the thing's own chance is rolled as well.
        if (picked && (*picked)->Roll()) Add(*picked);
    }
    void DrawPools(const MultiStuffList& references) {
        for (const auto* pool : CollectMultiStuffs(references)) {
            // Stops endless recursion. If A holds B and B holds A, the inner A is skipped with a
            // log line, while the rest of B is still drawn.
            if (IsWithin(*pool)) {
                LogError("[RewardCompiler] multi_stuff " + pool->Name + " lies in itself");
                continue;
            }
            // The nested pool counts kinds against its own `TypesCount`; what it returns is then
            // admitted again under this pool's limit, so part of it may be dropped here.
            for (const auto& stuff : PoolDraw(*pool, _options, this).Run())
                Add(stuff);
        }
    }
    // Walks outwards through `_outer` and compares addresses, not names.
    bool IsWithin(const MultiStuffData& pool) const {
        return &pool == &_pool || (_outer && _outer->IsWithin(pool));
    }

    const MultiStuffData& _pool;
    const RewardOptions& _options;
    const PoolDraw* const _outer;
    // The unique names admitted so far. It only grows, so a pool once full stays full.
    std::set<std::string> _kinds;
    StuffList _result;
};

} // namespace

// There is no limit on kinds across the whole reward. The last trim is needed because the reward's
// own stuff and several pools may bring the same thing.
StuffList CompileRewardStuff(const RewardData& reward, const RewardOptions& options) {
    StuffList list = CollectStuffs(reward.Stuff, options);
    for (const auto* pool : CollectMultiStuffs(reward.MultiStuff)) {
        const StuffList drawn = CompileMultiStuff(*pool, options);
        list.insert(list.end(), drawn.begin(), drawn.end());
    }
    return TrimStuff(list);
}

StuffList CollectStuffs(const StuffList& stuffs, const RewardOptions& options) {
    return TrimStuff(DrawClasses(Conditional(stuffs, options)).Draw());
}

std::vector<const MultiStuffData*> CollectMultiStuffs(const MultiStuffList& references) {
    // References have no odd ones out: every one is weighted, chance or guaranteed.
    struct Reference {
        float Weight, Chance;
        const MultiStuffData* pool;
    };
    std::vector<Reference> known;
    // A reference whose conditions fail or whose pool is not found takes no part. Odd numbers are
    // clamped: a weight of -5 counts as 0, a chance of 150 as 100.
    for (const auto& reference : references)
        if (const auto* pool = Holds(reference.Conditions) ? reference.Get() : nullptr)
            known.push_back({std::max(reference.Weight, 0.f), std::min(reference.Chance, 100.f), pool});
    // Pointers are taken only once `known` is complete, since a later `push_back` could move its
    // elements and leave them dangling.
    std::vector<const Reference*> entries;
    for (const Reference& reference : known)
        entries.push_back(&reference);

    std::vector<const MultiStuffData*> pools;
    for (const Reference* drawn : DrawClasses(entries).Draw())
        pools.push_back(drawn->pool);
    return pools;
}

StuffList CompileMultiStuff(const MultiStuffData& pool, const RewardOptions& options) {
    return PoolDraw(pool, options, nullptr).Run();
}

std::optional<Choice> CompileChoiceStuff(const RewardData& reward, const RewardOptions& options) {
    // The reward is compiled in full, but only the first choice in it counts; everything else that
    // came out is dropped.
    const auto choices = SplitStuff<StuffChoice>(CompileRewardStuff(reward, options)).Found;
    const ChoiceData* data = choices.empty() ? nullptr : ChoicesLoader::Instance().Get(choices[0]->Name);
    if (!data) {
        LogError("[RewardCompiler] " + reward.Name + " has no known choice");
        return std::nullopt;
    }
    // The items start out empty and stay so if the choice's references yield no pool; a `Choice`
    // is returned even then.
    Choice choice{{}, data->ChoiceCount, data->RerollCost};
    for (const auto* pool : CollectMultiStuffs(data->MultiStuff))
        choice.Items = CompileMultiStuff(*pool, options); // the last one counts
    return choice;
}

// A name without a reward is passed over without a line from here.
void TestReward(std::string_view name) {
    if (const RewardData* reward = RewardLoader::Instance().Get(name))
        LogInfo("Reward Compiled: " + StuffBase::ToString(CompileRewardStuff(*reward)));
}

} // namespace Purrfold::RewardCompiler
