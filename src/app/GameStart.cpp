#include "app/GameStart.h"

#include "app/RunReports.h"
#include "cloud/save/CloudSaves.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/rewards/BoostersLoader.h"
#include "engine/time/Scheduler.h"
#include "level/BoardInPlay.h"
#include "level/LevelFinish.h"
#include "shop/BindShop.h"
#include "state/Clock.h"
#include "state/debts/Debts.h"
#include "state/events/EventStateList.h"
#include "state/money/BoughtCloudRegions.h"
#include "state/money/MaxMoney.h"
#include "state/outside/GameScene.h"
#include "state/outside/Location.h"
#include "state/outside/ProgressSaver.h"
#include "state/outside/QuestReports.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"
#include "state/save/Saves.h"

#include <algorithm>

namespace Purrfold {

namespace {

// Reading a save asks these. With a broken one each save would seem to be broken, and a new game begin.
void NeedTablesOfSaves() {
    BoostersLoader::Instance();
    TimedChestLoader::Instance();
}

// What stands in the camp lets the player hold more; known before any money is given.
Task<std::shared_ptr<LevelPersistence>> CountOnTheCamp() {
    MaxMoney::Instance().InitBaseValues();
    if (!LevelPersistence::IsSaveExists("Camp")) co_return nullptr;
    const auto camp = co_await LevelPersistence::GetInstanceAsync("Camp");
    MaxMoney::Instance().InitLevelValues(camp->State());
    BoughtCloudRegions::Instance().InitLevelValues(camp->State());
    co_return camp;
}

bool AddOnce(std::vector<std::string>& days, const std::string& day) {
    if (std::ranges::find(days, day) != days.end()) return false;
    days.push_back(day);
    return true;
}

// Once for each of the server's days on which the game is played.
void CountDay(PlayerJState& player) {
    const std::string today = DayKey(Now());
    if (player.GetCreateDateKey() != today && AddOnce(player.ActiveDays, today))
        player.SetRetentionDays(int((NowSeconds() - player.RegisterTimeStamp()) / 86400));
    if (!AddOnce(player.ActiveDaysWithoutIAP, today)) return;
    player.SetDaysAsPayer(player.DaysAsPayer() + 1);
    player.SetDaysAsNonPayer(player.DaysAsNonPayer() + 1);
    player.SetActiveDaysAll(player.ActiveDaysAll() + 1);
    player.SetActiveDaysAfterPayment(std::max(0, int(player.ActiveDaysWithoutIAP.size()) - 1));
    player.UpdateUserPriorityGroup();
}

// Where rewards wait; a level that was left in the middle; else home, or the last level as long as there is
// none.
Arrival EnterFirstPlace(const PlayerJState& player) {
    auto& scenes = Service<GameScene>();
    if (player.LevelResult.IsWaiting()) {
        scenes.LoadLevel(player.LevelResult.Level);
        return Arrival::GoesOn;
    }
    const std::string last = player.LastLocation;
    const bool isLevel = SceneKindOf(last) == SceneKind::Level && !player.EventStates->FindByLevelName(last);
    const auto progress = isLevel ? player.GetLevelByName(last) : nullptr;
    if (LevelPersistence::IsPaused(progress.get())) {
        scenes.LoadLevel(last);
        return Arrival::GoesOn;
    }
    if (progress && progress->Status == LevelProgressStatus::FAILED && !player.IsCampEnabled)
        scenes.LoadMap(); // playing a lost level again has its price
    else
        scenes.LoadCamp();
    return Arrival::Begins;
}

void EnterNamed(const std::string& board) {
    auto& scenes = Service<GameScene>();
    switch (SceneKindOf(board)) {
    case SceneKind::Camp:
        Player().IsCampEnabled = true;
        scenes.LoadCamp();
        break;
    case SceneKind::Nursery:
        scenes.LoadNursery();
        break;
    default:
        if (board == "Map")
            scenes.LoadMap();
        else
            scenes.LoadLevel(board);
    }
}

} // namespace

Task<> StartGame(std::string board) {
    NeedTablesOfSaves();
    // After a start that failed the camp, too, is what the disk has: else what is owed to it comes twice.
    if (PlayerPersistence::Instance().IsLoaded()) Service<Saves>().Open();
    // Held until the first place stands, which mostly is the camp: it is read once.
    auto camp = co_await CountOnTheCamp();
    const TaskSource<> there;
    const auto arriving = Service<GameScene>().arrived.Connect([there] { there.Complete(); });
    co_await PlayerPersistence::Instance().LoadAsync();
    if (co_await Service<CloudSaves>().SyncAtStart()) { // played on with another copy of this folder
        camp = co_await CountOnTheCamp();
        co_await PlayerPersistence::Instance().LoadAsync();
    }
    PlayerJState& player = Player();
    player.Init();
    CountDay(player);
    SettleDebts();
    Service<QuestReports>().OpenPlayerQuests();
    ReportSession();
    StartShop();
    auto arrival = Arrival::Begins;
    if (board.empty())
        arrival = EnterFirstPlace(player);
    else
        EnterNamed(board);
    co_await there;
    ReportWelcome(Service<Location>().Level(), arrival);
}

} // namespace Purrfold
