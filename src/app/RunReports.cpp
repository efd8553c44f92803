#include "app/RunReports.h"

#include "board/rewards/StuffGivers.h"
#include "engine/scene/Stage.h"
#include "engine/time/Scheduler.h"
#include "framework/windows/TouchHelper.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {

// While touches are locked nobody can do anything: that counts as idle, too.
void CountInactivity() {
    auto& times = Service<RunTimes>();
    if (!times.ApplicationFirstImageShownTime)
        times.ApplicationFirstImageShownTime = Service<Clocks>().Wall().UnixSeconds();
    if (Service<TouchHelper>().GetTouch(0))
        times.TimeOfInactivity = 0;
    else
        times.TimeOfInactivity += Service<Clocks>().RealDelta();
}

// The first levels are the lesson; from then on the last one that was won tells how far he is.
void ReportLevels(const LevelProgressStateList& levels) {
    constexpr int lessons = 7;
    for (std::size_t i = levels.Count(); i-- > 0;)
        if (levels[i]->Status == LevelProgressStatus::FINISHED)
            return SetUserProperty("last_completed_level", LogValue(levels[i]->Name));
    if (const int count = int(levels.Count()); count <= lessons)
        Service<IGameLogging>().OnTutorialStepCompleted(count, lessons);
}

struct RunWatch {
    Lifetime life;
    Connection levels; // of the player as he is now

    RunWatch() {
        Service<RunTimes>().ApplicationStartTime = Service<Clocks>().Wall().UnixSeconds();
        life += Service<Stage>().everyFrame.Connect([] { CountInactivity(); });
        life += Service<LogHub>().Listen([&scheduler = Service<Scheduler>()](const LogLine& line) {
            if (line.type != LogType::Exception) return;
            // Any thread writes to the log.
            scheduler.Post(
                [line] { Service<IGameLogging>().OnUnhandledException(line.message, line.stackTrace); });
        });
        life += PlayerPersistence::Instance().stateReplaced.Connect([this] {
            levels = {};
            if (PlayerJState* player = PlayerPersistence::Instance().Find())
                levels = player->Levels.ChangeEvent.Connect(
                    [player](const auto&) { ReportLevels(player->Levels); });
        });
    }
};

} // namespace

void WatchRun() {
    Service<RunWatch>();
}

void ReportSession() {
    const PlayerJState& player = Player();
    auto& reports = Service<IGameLogging>();
    if (player.IsRegistration) return reports.OnRegistred(player.RegisterTimeStamp());
    reports.SessionStart();
}

void ReportWelcome(const std::string& destination, Arrival arrival) {
    auto& reports = Service<IGameLogging>();
    reports.DlgWelcome(destination);
    if (arrival == Arrival::Begins) reports.FirstStart();
}

} // namespace Purrfold
