/*
 * Ticks once per game second to count the time played, and takes from the board's Timeout where
 * the play has a limit. The clock is created paused and needs Resume to start. A window that
 * covers the board pauses it and the closing of the last one resumes it, while loss of focus only
 * cuts the tick. When time is up, the offer of more decides between a new count and a failed
 * level. After Stop it cannot run again.
 */
#include "level/WorldTimeout.h"

#include "board/World.h"
#include "data/catalogue/LevelData.h"
#include "engine/time/Scheduler.h"
#include "framework/windows/PassingWindow.h"
#include "framework/windows/WindowManager.h"
#include "level/LevelScreens.h"
#include "state/board/LevelJState.h"
#include "state/player/LevelProgressState.h"

namespace Purrfold {

WorldTimeout* WorldTimeout::Find() {
    return GameContext::Current().Find<WorldTimeout>();
}

WorldTimeout::WorldTimeout(LevelJState& board, std::shared_ptr<LevelProgressState> progress,
                           const SpeedLevelData* play)
    : _board(board)
    , _progress(std::move(progress))
    , _play(play) {
    GameContext::Current().Lend<WorldTimeout>(this);
    if (!_play) return;
    _progress->ResetTimeOnLevel(_progress->Count());
    _progress->IncreaseTimeOnLevelByAttempts(_progress->Count(), _board.Time); // of a race taken up again
    // Zero stands for a time not yet set, so a race taken up again keeps the seconds it had left.
    if (_board.Timeout() == 0) _board.SetTimeout(_play->Timeout);
}
WorldTimeout::~WorldTimeout() {
    // A newer clock may have taken the place already, and must not be withdrawn with this one.
    if (Find() == this) GameContext::Current().Lend<WorldTimeout>(nullptr);
}

void WorldTimeout::OnStarted() {
    auto& windows = Service<IWindowManager>();
    Life() += windows.WindowOpenedStream().Subscribe([this](Window* window) {
        if (CoversBoard(window)) Pause();
    });
    Life() += windows.WindowClosedStream().Subscribe([this, &windows](const std::string&) {
        if (std::ranges::none_of(windows.GetWindows(), &CoversBoard)) Resume();
    });
}

void WorldTimeout::OnFocus(bool hasFocus) {
    if (_isPaused) return;
    if (hasFocus)
        Run();
    else
        _ticking.Disconnect();
}

void WorldTimeout::Pause() {
    _isPaused = true;
    _ticking.Disconnect();
}

void WorldTimeout::Resume() {
    if (!_isPaused || _isOver) return;
    _isPaused = false;
    Run();
}

void WorldTimeout::Stop() {
    _isOver = true;
    Pause();
}

// A play that offers no extra time has no end.
bool WorldTimeout::HasLimit() const {
    return _play && _play->OvertimeAmount > 0 && _play->Timeout != 0;
}

void WorldTimeout::Run() {
    if (_isOver) return;
    _ticking = Service<Scheduler>().Every(GameSeconds{1}, [this] { CountSecond(); });
}

void WorldTimeout::CountSecond() {
    if (HasLimit()) {
        // What was dropped in time merges on by itself, and may win.
        const World* world = World::Find();
        if (_board.Timeout() == 1 && world && world->merging.IsResting()) return;
        _board.SetTimeout(_board.Timeout() - 1);
        // The tick that ends the time returns before Time grows: from a Timeout of 3, two ticks
        // are counted and the third expires.
        if (_board.Timeout() <= 0) return Component::Run(HandleExpired());
    }
    ++_board.Time;
    if (_play) _progress->IncreaseTimeOnLevelByAttempts(_progress->Count(), 1);
}

Task<> WorldTimeout::HandleExpired() {
    // Not 0, which the constructor would take for unset and replace with the full time.
    _board.SetTimeout(-1);
    Pause();
    const bool isBought = !_wasDeclined && co_await Service<LevelScreens>().OfferOvertime(*_play, *_progress);
    if (_isOver) co_return; // won with the very last merge
    if (!isBought) {
        HandleFailed();
        co_return;
    }
    // Set before the clock runs again, since a tick at -1 would expire at once.
    _board.SetTimeout(int(_play->OvertimeAmount));
    Resume();
}

void WorldTimeout::GiveSuggestOvertimeWindow() {
    if (_play) Component::Run(OfferMore());
}

Task<> WorldTimeout::OfferMore() {
    // Time left is kept: 20 seconds and an offer of 30 make 50, while an expired -1 counts as 0
    // and makes 30.
    if (co_await Service<LevelScreens>().OfferOvertime(*_play, *_progress) && !_isOver)
        _board.SetTimeout(std::max(0, _board.Timeout()) + int(_play->OvertimeAmount));
}

void WorldTimeout::HandleFailed() {
    _wasDeclined = true;
    LogInfo("Level failed");
    _board.SetFailed(*_progress);
    Service<LevelScreens>().ShowFailed();
}

} // namespace Purrfold
