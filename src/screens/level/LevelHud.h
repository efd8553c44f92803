// What only levels show around their board: the way out, and the clock of a speed level.
#pragma once

#include "engine/scene/Component.h"

namespace Purrfold {

class ComponentRegistry;

void AddLevelHud(ComponentRegistry& registry); // once, for every board to come

// "Level 3", by the level's place in the list.
class LevelName final : public Component {
public:
    void OnStarted() override;
};

// The points of the board in play.
class Score final : public Component {
public:
    void OnStarted() override;

private:
    void UpdateCount();
};

// "2:05", as long as there is time left.
class LevelTimer final : public Component {
public:
    static LevelTimer* Find(); // none on boards without a clock
    ~LevelTimer() override;
    void SetHeldBack(bool isHeldBack); // another clock is still on its way here

    void OnCreated() override;
    void OnStarted() override;

private:
    void UpdateCount();
    bool _isHeldBack = false;
};

std::string TimerText(int seconds);

} // namespace Purrfold
