// The reward engine: hands out everything that the game gives, onto the board, into bubbles or to the player.
//
// One serves the whole game. What belongs on a board goes to the one in play.
#pragma once

#include "board/BoardEvents.h"
#include "data/formats/RewardData.h"
#include "state/outside/Rewards.h"

#include <map>

namespace Purrfold {

class World;
class GameContext;
struct ItemState;

enum class Camera { Stays, Follows };

// What a tapped item is about to give, drawn once.
struct DropReward {
    RewardList Rewards; // to be given by their own method
    StuffList Stuff;    // to be given at once
    RewardOptions Options;
    Refusal Why = Refusal::None;
};

class WorldRewards final : public Rewards {
public:
    static WorldRewards& Instance();

    // ---- Rewards of the tables, by their method
    Task<RewardCheckResult> Give(const RewardData& reward, RewardSource source, std::shared_ptr<ItemState> sourceItem = {},
                                 RewardOptions options = {});
    Task<RewardCheckResult> Give(RewardList rewards, RewardSource source, std::shared_ptr<ItemState> sourceItem = {},
                                 RewardOptions options = {});
    RewardCheckResult Check(const StuffList& stuffs, const ItemState* sourceItem = nullptr) const;

    // ---- Stuff
    // All items in one bubble, everything else where it belongs.
    RewardCheckResult GiveAtOnce(const StuffList& stuffs, RewardSource source, const ItemState* sourceItem = nullptr,
                                 const RewardOptions& options = {});
    // Items onto the board; what finds no room goes into a bubble.
    RewardCheckResult GiveStuffsNoBubble(const StuffList& stuffs, RewardSource source,
                                         const ItemState* sourceItem = nullptr, const RewardOptions& options = {},
                                         Camera camera = Camera::Stays);
    RewardCheckResult GiveStuff(const StuffPointer& stuff, RewardSource source, const ItemState* sourceItem = nullptr,
                                const RewardOptions& options = {});
    DropReward CompileDropReward(const std::vector<std::string>& rewardNames, const ItemState* sourceItem,
                                 std::optional<CellCoords> cell) const;

    // ---- What others ask for
    Task<RewardCheckResult> SendToCampAsync(StuffList stuff, RewardSource source, RewardOptions options = {}) override;
    Task<RewardCheckResult> GiveStuffs(StuffList stuff, RewardSource source, RewardOptions options = {}) override;
};

// The composition root's call: rewards and board conditions work from then on.
void BindWorld(GameContext& context);

} // namespace Purrfold
