/*
 * Carries a won level from its last quest to the player's way to the map. FinishLevel records the
 * win and spawns Finish, which lets side quests end, counts the result, saves and shows the win;
 * ResumeLevelResult spawns the same Finish for a win recorded earlier. The steps share the result
 * in the player's state, and its flags IsCounted and IsScoreShown keep a resumed run from doing a
 * step twice. The tasks look the board up again after waiting, as it may have been left meanwhile.
 */
#include "level/LevelFinish.h"

#include "board/World.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "data/formats/RewardChoosers.h"
#include "engine/base/Random.h"
#include "level/LevelResult.h"
#include "level/LevelScreens.h"
#include "level/WorldTimeout.h"
#include "state/debts/Debts.h"
#include "state/outside/GameScene.h"
#include "state/outside/GameSounds.h"
#include "state/outside/Location.h"
#include "state/outside/ProgressSaver.h"
#include "state/outside/QuestReports.h"
#include "state/outside/Rewards.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {

LevelResultState& Waiting() {
    return Player().LevelResult;
}

// The board that the waiting result belongs to, as long as it is shown.
World* BoardOfResult() {
    // Null as well when another level is on screen, or the same level in a new, unfinished play. A
    // World pointer taken before a co_await must not be used after it without asking here again.
    World* world = World::Find();
    return world && Waiting().Level == world->levelName && world->levelState.IsFinished ? world : nullptr;
}

bool HasActiveSideQuest(const LevelJState& board) {
    return std::ranges::any_of(board.Quests, [](const auto& quest) {
        return quest->Status == QuestStatus::ACTIVE && quest->Proto && !quest->Proto->IsMain;
    });
}

// Everything that must not be counted twice; one save holds all of it.
void RecordWin(World& world, StuffList chosen) {
    PlayerJState& player = Player();
    LevelProgressState& level = *player.GetLevelByName(world.levelName);
    LevelResultState result;
    result.Level = level.Name;
    // Count is taken before the increase below: a first win stores 0 here, and finds 1 afterwards,
    // which puts the level among the pending ones. The speed data are looked up with the old count
    // too, as that is the play just won.
    result.Count = level.Count();
    result.Chosen = std::move(chosen);
    // Kept now, because CountBests raises MaxPoints later and the old best would be lost.
    result.PreviousMaxPoints = level.MaxPoints;
    result.IsSpeedLevel = SpeedLevelLoader::Instance().Get(level.Name, level.Count()) != nullptr;
    Service<MapErrands>().JustFinished = level.Count() == 0;
    player.IncreaseCompleteLevelCount(level.Name);
    if (level.Count() == 1) player.PendingFinishedLevels.push_back(level.Name);
    world.levelState.SetFinished(level);
    world.levelState.FinishRewards.clear();
    if (const RewardChooserData* chooser = world.levelData.FinishRewardChooser)
        for (const RewardData* reward : chooser->Choose())
            world.levelState.FinishRewards.push_back(reward->Name);
    player.LevelResult = std::move(result);
}

void CountBests(LevelProgressState& level, const LevelJState& board, int stars) {
    PlayerJState& player = Player();
    // Only the gain over the old best goes to the player's total: with a best of 1 star and 3 now,
    // it grows by 2. A play with fewer stars changes neither number.
    level.MaxPoints = std::max(level.MaxPoints, board.Points());
    if (stars > level.MaxStarCount) {
        player.SetStarCount(player.StarCount() + stars - level.MaxStarCount);
        level.MaxStarCount = stars;
    }
    const int time = board.Time; // 0: nobody counted
    // A MinTime of 0 means that no time is kept yet, so the first measured one is taken as it is.
    if (time > 0 && (level.MinTime == 0 || time < level.MinTime)) level.MinTime = time;
}

void OpenPlaces(const LevelData& level) {
    PlayerJState& player = Player();
    // The check of IsCampEnabled makes this happen once: winning the level again neither sends the
    // player to the camp nor opens his quests a second time.
    if (level.CampCountdown == 0 && !player.IsCampEnabled) {
        player.IsCampEnabled = player.IsGoToCamp = true;
        Service<QuestReports>().OpenPlayerQuests();
    }
    if (level.NurseryCountdown == 0) player.IsNurseryEnabled = true;
}

// Without a world, what its land would have given is missing.
void CountResult(const LevelData& data, const LevelJState& board, const World* world) {
    // Must run once for a result, which the callers ensure by looking at IsCounted: a second run
    // would move the cycle on and draw other cards.
    LevelResultState& result = Waiting();
    LevelProgressState& level = *Player().GetLevelByName(result.Level);
    result.Points = board.Points();
    result.Stars = board.StarCount() + data.StarCount;
    CountBests(level, board, result.Stars);
    OpenPlaces(data);
    // A speed level leaves the cycle where it is. Otherwise the gift is owed at once and apart
    // from the cards, so it does not depend on what the player chooses later.
    if (!result.IsSpeedLevel) {
        const StuffList cycle = AdvanceCycle(level);
        Owe(cycle);
        if (!cycle.empty()) Player().CycleReward = cycle;
    }
    DrawResultCards(result, board, world);
    result.IsCounted = true;
    Service<IGameLogging>().LevelFinish(level, result.IsSpeedLevel, board.Time, result.Points);
}

// The grey rest of the land wakes up, here and there. Its points count for the best result, too: else the
// same play would be a new record each time.
void HealRest(World& world, LevelProgressState& level) {
    const Board::Act act(world.board);
    // A copy of the cells: one is removed in each turn, whatever healing does to the index, so the
    // loop ends after as many turns as there were dead fields.
    std::vector<CellCoords> dead = world.board.Indexes.DeadFields.Cells();
    while (!dead.empty()) {
        const auto picked = dead.begin() + Service<Random>().Range(0, int(dead.size()));
        world.deadLand.HealFull(*picked, RewardSource::COMPLETE_HEAL); // thorny land, too
        dead.erase(picked);
    }
    // Replaces the points that CountResult took before the healing. The stars stay as they were
    // counted.
    Waiting().Points = world.levelState.Points();
    level.MaxPoints = std::max(level.MaxPoints, Waiting().Points);
}

// Petals grow wherever nothing lies.
Task<> SowSeeds() {
    constexpr float duration = 2; // seconds, for all of them
    World* world = BoardOfResult();
    if (!world) co_return;
    // A level's own list replaces the common one as a whole. An empty list, or one that begins
    // with "-", sows nothing.
    const std::vector<std::string> seeds =
        world->levelData.FinishSeed.value_or(ConstantsLoader::Instance().Get().FinishLevelSeed);
    if (seeds.empty() || seeds.front() == "-") co_return;
    // Fixed once from the fields that are empty at the start: 40 of them give 0.05 seconds for
    // each seed. The lower bound of 1 avoids a division by zero on a full board.
    const GameSeconds pause(duration / float(std::max(1, world->board.Indexes.EmptyFields.Count())));
    Random& random = Service<Random>();
    while ((world = BoardOfResult())) {
        std::vector<CellCoords> empty = world->board.Indexes.EmptyFields.Cells();
        std::erase_if(empty,
                      [&](CellCoords cell) { return !world->board.IsEmpty(cell); }); // a cat's on its way
        if (empty.empty()) co_return;
        const CellCoords cell = empty[std::size_t(random.Range(0, int(empty.size())))];
        const std::string& name = seeds[std::size_t(random.Range(0, int(seeds.size())))];
        const ItemData* seed = ItemLoader::Instance().Get(name);
        if (!seed) {
            LogError("Unknown seed item " + name);
            co_return;
        }
        // Only the picked cell is known to be empty, so a larger seed is not placed and the turn
        // passes with the pause alone.
        if (seed->Width * seed->Height == 1) {
            const Board::Act act(world->board);
            const ItemId item = world->board.Place(Board::NewItem(*seed), cell);
            world->board.Tell(ItemAppeared{item, name, cell, ItemEntry::Placed, {}});
        }
        co_await Wait(pause);
    }
}

Task<> ShowWin() {
    constexpr GameSeconds lastMerge{0.9}; // the player sees what won it
    auto& screens = Service<LevelScreens>();
    // The flag is set after the score has been seen. When the game ends before that, the show
    // starts over, but without the hint if that was already switched off.
    if (World* world = BoardOfResult(); world && !Waiting().IsScoreShown) {
        const auto progress = Player().GetLevelByName(world->levelName);
        if (progress->LevelHintsEnabled) co_await screens.ShowHint(world->levelData.FinishHint);
        progress->LevelHintsEnabled = false;
        co_await Wait(lastMerge);
        if (!(world = BoardOfResult())) co_return;
        HealRest(*world, *progress);
        screens.ShowAlert("level_done");
        Service<GameSounds>().TransitionToMapSceneMusic(1);
        Service<GameSounds>().Play(GameSound::LevelComplete);
        // Not awaited, so the petals grow behind the windows. It ends by itself once the board is
        // full or gone.
        Spawn(SowSeeds()).Release();
        co_await screens.ShowBloom();
        co_await screens.ShowScore();
        Waiting().IsScoreShown = true;
    }
    if (BoardOfResult()) ShowLevelResult(); // else the map shows it
}

Task<> Finish() {
    if (World* world = BoardOfResult(); world && HasActiveSideQuest(world->levelState))
        co_await Wait(RealSeconds{1}); // the last merge may still complete it
    if (BoardOfResult()) co_await Service<QuestReports>().EndBoardQuests();
    // Counted after the wait, so that what the last merge still completes is in the points. If the
    // board was left during the wait and counted then, this does nothing.
    CountLevelResult();
    // Saved before the show: the cards are drawn by chance, and a restart has to find the same
    // ones.
    co_await Service<ProgressSaver>().SaveAsync("Level finished", -1, true);
    co_await ShowWin();
}

// What the player chose and does not have yet.
StuffList Unpaid(const LevelResultState& result) {
    StuffList stuffs;
    for (const ResultCard& card : result.Cards)
        if (card.Selected && !card.Recieved && !card.IsTimedChest) stuffs.push_back(card.Stuff);
    if (result.IsDoubled) {
        // The copy is needed since a vector cannot insert its own range into itself. Cards A and
        // B, doubled, give A, B, A, B.
        const StuffList once = stuffs;
        stuffs.insert(stuffs.end(), once.begin(), once.end());
    }
    return stuffs;
}

// From the waiting result to what is owed to the camp: nothing is in both, and nothing in neither.
void CloseResult() {
    // Emptied before anything is owed, so a further call finds no result and cannot pay twice.
    const LevelResultState result = std::exchange(Waiting(), {});
    PlayerJState& player = Player();
    const int giftsOnTheirWay = player.OrbCount();
    Owe(Unpaid(result));
    // Whatever Owe has added to the orbs for a speed level is taken back here, which is why the
    // count is read before it.
    if (result.IsSpeedLevel) player.SetOrbCount(giftsOnTheirWay); // its cat needs no unpacking
    player.UpdateLastLevel();
    Service<MapErrands>().JustFinished = result.Count == 0; // also when the game ended in between
}

} // namespace

void FinishLevel(StuffList chosen) {
    const auto& location = Service<Location>();
    // Set before the checks below, so it follows the location even when nothing is finished.
    Player().SelectedLevel = location.Level();
    World* world = World::Find();
    if (!world || !location.IsLevel()) return;
    if (world->levelState.IsFinished || world->levelState.IsFailed) return;
    if (auto* timeout = WorldTimeout::Find()) timeout->Stop();
    // There is room for one waiting result: the old one has to be paid out before RecordWin
    // overwrites it.
    if (Waiting().IsWaiting()) CloseResult(); // of another level, never taken
    RecordWin(*world, std::move(chosen));
    Spawn(Finish()).Release();
}

bool ResumeLevelResult(const World& world) {
    // Only the very board on screen with its own result passes. Finish can simply run again, as it
    // skips what the flags mark as done.
    if (BoardOfResult() != &world) return false;
    Spawn(Finish()).Release();
    return true;
}

void CountLevelResult() {
    if (const World* world = BoardOfResult(); world && !Waiting().IsCounted)
        CountResult(world->levelData, world->levelState, world);
}

Task<> ShowResultOnMap() {
    if (!Waiting().IsWaiting()) co_return;
    if (!Waiting().IsCounted) { // its board could not be opened any more
        const std::string level = Waiting().Level;
        if (LevelLoader::Instance().GetLevelIndex(level) < 0) {
            LogError("The level that was won is gone: " + level);
            // Dropped for good, else the map would meet the same lost level at each visit.
            Waiting() = {};
            co_return;
        }
        const auto board = co_await LevelPersistence::GetInstanceAsync(level);
        // The points and stars come from the saved board. With no world the cards lack its chests,
        // cats and items.
        CountResult(*LevelLoader::Instance().Get(level), board->State(), nullptr);
    }
    ShowLevelResult();
}

void ShowLevelResult() {
    // With no cards there is nothing to choose, so the result is taken without a screen.
    if (Waiting().Cards.empty())
        TakeLevelResult();
    else
        Service<LevelScreens>().ShowResult();
}

void TakeLevelResult() {
    if (!Waiting().IsWaiting()) return;
    // Closed before the map loads, so the map finds no result waiting and does not show it again.
    CloseResult();
    Service<GameScene>().LoadMap();
}

void LevelScreens::ShowResult() {
    // What a game without result windows does: the cards are taken as they were selected when
    // drawn.
    TakeLevelResult();
}

} // namespace Purrfold
