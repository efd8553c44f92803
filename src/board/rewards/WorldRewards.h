// The reward engine: hands out everything that the game gives, onto the board, into bubbles or to the player.
//
// One serves the whole game. What belongs on a board goes to the one in play; without one it waits for the
// camp.
#pragma once

#include "board/BoardEvents.h"
#include "board/rewards/RewardWindows.h"
#include "data/formats/RewardData.h"
#include "state/outside/Rewards.h"

namespace Purrfold {

class GameContext;

inline RewardOptions NearCell(CellCoords cell) {
    RewardOptions options;
    options.Coords = cell;
    return options;
}

// What a tapped item is about to give, drawn once.
struct DropReward {
    RewardList Rewards; // each by its own method
    StuffList Stuff;    // at once
    RewardOptions Options;
    Refusal Why = Refusal::None;
};

class WorldRewards final : public Rewards {
public:
    static WorldRewards& Instance();

    // ---- Rewards of the tables, by their method. `sourceItem` is the item that they come from, if any.
    Task<RewardCheckResult> Give(const RewardData& reward, RewardSource source,
                                 ItemStatePointer sourceItem = {}, RewardOptions options = {});
    Task<RewardCheckResult> Give(RewardList rewards, RewardSource source, ItemStatePointer sourceItem = {},
                                 RewardOptions options = {});
    // When nobody waits for the answer.
    void GiveAndForget(RewardList rewards, RewardSource source, ItemStatePointer sourceItem = {},
                       RewardOptions options = {});

    // Whether its method could give it now; changes nothing.
    RewardCheckResult Check(const RewardData& reward, const ItemState* sourceItem = nullptr) const;

    // ---- Stuff that was drawn already
    // Whether all of it could be given; changes nothing.
    RewardCheckResult Check(const StuffList& stuffs, const ItemState* sourceItem = nullptr) const;
    // All items in one bubble, the rest where it belongs. What cannot be given now stays with the board for
    // later.
    RewardCheckResult GiveAtOnce(const StuffList& stuffs, RewardSource source,
                                 const ItemState* sourceItem = nullptr, const RewardOptions& options = {});
    // Items onto the board; those without room into a bubble, unless the options say no.
    RewardCheckResult GiveStuffsNoBubble(const StuffList& stuffs, RewardSource source,
                                         const ItemState* sourceItem = nullptr,
                                         const RewardOptions& options = {}, Camera camera = Camera::Stays);
    RewardCheckResult GiveStuff(const StuffPointer& stuff, RewardSource source,
                                const ItemState* sourceItem = nullptr, const RewardOptions& options = {});
    // One item onto a cell.
    RewardCheckResult GiveItemNow(const std::string& name, const ItemState* sourceItem,
                                  const RewardOptions& options, int amount = 0,
                                  Camera camera = Camera::Stays);

    DropReward CompileDropReward(const std::vector<std::string>& rewardNames, const ItemState* sourceItem,
                                 std::optional<CellCoords> cell) const;

    // For the debt book
    StuffList Pay(const StuffList& goods, PaidTo place, RewardSource why,
                  const RewardOptions& options) override;

private:
    Task<RewardCheckResult> GiveByMethod(const RewardData& reward, RewardSource source,
                                         ItemStatePointer sourceItem, RewardOptions options);
    RewardCheckResult GiveSerial(RewardSource source, ItemState& sourceItem, const RewardOptions& options,
                                 Camera camera);
    Task<RewardCheckResult> GiveChest(const RewardData& reward, RewardSource source,
                                      ItemStatePointer sourceItem, RewardOptions options);
    RewardCheckResult GiveStuffNoBubble(const StuffPointer& stuff, RewardSource source,
                                        const ItemState* sourceItem, const RewardOptions& options,
                                        Camera camera);
    Task<RewardCheckResult> GiveChoice(const RewardData& reward, ItemStatePointer chest,
                                       RewardOptions options);
    StuffList GiveTogether(const StuffList& stuffs, RewardSource source, const ItemState* sourceItem,
                           const RewardOptions& options);
    Task<RewardCheckResult> OweToNursery(StuffList stuff, RewardSource source, RewardOptions options);
};

// The composition root's call: rewards and the conditions' board figures work from then on.
void BindWorld(GameContext& context);

} // namespace Purrfold
