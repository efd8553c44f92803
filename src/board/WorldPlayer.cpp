/*
 * Keeps the budget of merge points for the level being played, from spending them to failing and
 * buying more. The number lives in the level state, where -1 stands for no limit. Running out
 * leads through FailLevel to the single offer of BuyMergePoints; its points go through
 * AddMergePoints, which also sets a failed level going again.
 */
#include "board/WorldPlayer.h"

#include "board/World.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/LevelData.h"
#include "state/money/Sale.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

bool WorldPlayer::CheckMergePoints() const {
    return _world.levelState.MergePoints() != 0;
}

void WorldPlayer::TakeMergePoints(int points) {
    LevelJState& state = _world.levelState;
    // All or nothing: with 3 points left, taking 5 leaves the 3 and reports nothing.
    if (state.MergePoints() == -1 || state.MergePoints() < points) return;
    state.SetMergePoints(state.MergePoints() - points);
    LogInfo("Player now have " + std::to_string(state.MergePoints()) + " merge points");
}

void WorldPlayer::AddMergePoints(int points) {
    LevelJState& state = _world.levelState;
    if (state.MergePoints() == -1) return; // no limit, and it stays so
    state.SetMergePoints(state.MergePoints() + points);
    LogInfo("Player now have " + std::to_string(state.MergePoints()) + " merge points");
    // Bought or earned, they let him play on; but they bring no time back.
    if (!state.IsFailed || state.IsFinished || state.Timeout() < 0 || state.MergePoints() <= 0) return;
    // A level that failed at 0 and gains 5 gets here. Without a current level in the player's
    // progress there is only the flag to clear.
    if (const auto progress = Player().CurrentLevel())
        state.SetActive(*progress);
    else
        state.IsFailed = false;
}

// Its prize only waits to be taken.
bool WorldPlayer::HasWon() const {
    return std::ranges::any_of(_world.levelState.Quests, [](const auto& quest) {
        return quest->Status == QuestStatus::FINISHED && quest->Proto && quest->Proto->IsMain;
    });
}

void WorldPlayer::FailLevel() {
    if (HasWon()) return;
    LogInfo("Can't merge, not enough merge points");
    if (const auto progress = Player().CurrentLevel())
        _world.levelState.SetFailed(*progress);
    else
        _world.levelState.IsFailed = true;
    _world.Refuse(Refusal::NoMergePoints);
}

namespace {
const ConstantsData& Constants() {
    return ConstantsLoader::Instance().Get();
}
} // namespace

// -1 in the level hands over to the constants. 0 is an answer of its own and turns the offer off.
int WorldPlayer::GetMergePointsBuyCount() const {
    const int ofLevel = _world.levelData.MergePointsBuyCount;
    return ofLevel == -1 ? Constants().MergePointsBuyCount : ofLevel;
}
const MoneyList& WorldPlayer::GetMergePointsBuyCost() const {
    // Chosen by the count, not by the cost, so that amount and price come from the same place.
    const LevelData& level = _world.levelData;
    return level.MergePointsBuyCount == -1 ? Constants().MergePointsBuyCost : level.MergePointsBuyCost;
}

bool WorldPlayer::AreMergePointsOffered() const {
    const LevelJState& state = _world.levelState;
    return state.IsFailed && !state.IsFinished && state.MergePoints() <= 0 &&
           state.MergePointsBoughtCount <= 0 && GetMergePointsBuyCount() > 0;
}
bool WorldPlayer::CanBuyMergePoints() const {
    return AreMergePointsOffered() && Player().Money->HasMoney(GetMergePointsBuyCost());
}

bool WorldPlayer::BuyMergePoints() {
    // Checks the offer again at the moment of the sale. Once the bought count is raised,
    // AreMergePointsOffered says no, so a second purchase on this level fails.
    const auto goOn = [this] {
        if (!AreMergePointsOffered()) return false;
        ++_world.levelState.MergePointsBoughtCount;
        AddMergePoints(GetMergePointsBuyCount());
        return true;
    };
    return Sell({FixPrice(GetMergePointsBuyCost()), "level_moves", goOn}) == SaleAnswer::Sold;
}

int WorldPlayer::GetMergeAutoRewardCount() const {
    const int ofLevel = _world.levelData.MergeAutoRewardCount;
    return ofLevel == -1 ? Constants().MergeAutoRewardCount : ofLevel;
}
const RewardChooserData* WorldPlayer::GetMergeAutoRewardChooser() const {
    // Goes by the count too: a level with its own count and no chooser gives null, not the common
    // chooser.
    const LevelData& level = _world.levelData;
    return level.MergeAutoRewardCount == -1 ? Constants().MergeAutoRewardChooser
                                            : level.MergeAutoRewardChooser;
}

} // namespace Purrfold
