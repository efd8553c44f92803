// The clock of an island: counts the seconds played, and stands still while a window is open or the player
// looks away. On a speed level it counts down, too, offers more time at the end, and then fails the level.
#pragma once

#include "engine/scene/Component.h"

namespace Purrfold {

class LevelJState;
struct LevelProgressState;
struct SpeedLevelData;

class WorldTimeout final : public Component {
public:
    static WorldTimeout* Find(); // none at home and on festivals' islands

    WorldTimeout(LevelJState& board, std::shared_ptr<LevelProgressState> progress,
                 const SpeedLevelData* play); // none: an ordinary level
    ~WorldTimeout() override;

    void Pause();
    void Resume();
    void Stop(); // the level is over
    bool IsPaused() const { return _isPaused; }
    // More time before the end, when the player asks for it.
    void GiveSuggestOvertimeWindow();

    void OnStarted() override;
    void OnFocus(bool hasFocus) override;

private:
    bool HasLimit() const;
    void Run();
    void CountSecond();
    Task<> HandleExpired();
    Task<> OfferMore();
    void HandleFailed();

    LevelJState& _board;
    std::shared_ptr<LevelProgressState> _progress;
    const SpeedLevelData* _play;
    Connection _ticking;
    bool _isPaused = true, _isOver = false;
    bool _wasDeclined = false; // from then on the end of time is the end
};

} // namespace Purrfold
