// What the map tells of a level: its best results, what it gives, what playing costs.
#pragma once

#include "screens/map/InfoBoard.h"
#include "state/outside/Reporting.h"
#include "ui/windows/WindowStay.h"

#include <memory>

namespace Purrfold {

struct LevelData;
struct LevelProgressState;

// Of a level that the player has; one that is played against the clock next has a board of its own.
void ShowLevelInfoWindow(std::shared_ptr<LevelProgressState> progress);
void CloseLevelInfoWindow();

class AbstractMapLevelInfoWindow : public InfoBoard {
public:
    void Show(std::shared_ptr<LevelProgressState> progress);

protected:
    virtual void Fill() = 0;
    enum class Start { GoOn, Anew };
    void Play(Start start);
    void OnClosedByPlayer() override;
    void OnDestroyed() override;
    void OnFocus(bool hasFocus) override;

    std::shared_ptr<LevelProgressState> _progressData;
    const LevelData* _levelData = nullptr;

private:
    virtual bool ContinuesFree() const { return false; }
    void LogDlgLevelStart(DlgLevelStartExitType exitType);
    WindowStay _stay;
    bool _isClosedByPlayer = false;
};

class MapLevelInfoWindow final : public AbstractMapLevelInfoWindow {
    void Fill() override;
    void FillButtons();
    void FillBests();
    void FillCycle();
    void FillAlsoGet();
    void FillChest();
};

class MapSpeedLevelInfoWindow final : public AbstractMapLevelInfoWindow {
    void Fill() override;
    bool ContinuesFree() const override { return true; }
};

} // namespace Purrfold
