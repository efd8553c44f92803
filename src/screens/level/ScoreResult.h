// The stars and the score of a level that was just won.
#pragma once

#include "engine/input/Touch.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

struct LevelResultState;

struct ScoreResultArgs {
    int stars = 0, points = 0, previousMaxPoints = 0;
    int starsToBeHad = 3; // so many places are shown
    bool IsRecord() const { return points > previousMaxPoints; }
};

// One thing after the other; a tap ends it when all is there.
class ScoreResultEffect final : public Popup<ScoreResultEffect>, public IPointerDown {
public:
    static constexpr const char* Id = "ScoreResultEffect";
    using Args = ScoreResultArgs;
    void SetArgs(const Args& args) { _result = args; }

    void OnStarted() override {} // it is there at once
    void Activate(Immediately immediately) override;
    void Deactivate(Immediately immediately) override;
    void OnPointerDown(const Touch& touch) override;

private:
    void Hide();
    void ShowStar(int star);
    void ShowScore(float at);

    Args _result;
};

// All at once, for slow devices.
class ScoreResultWindow final : public Popup<ScoreResultWindow>, public IPointerDown {
public:
    static constexpr const char* Id = "ScoreResultWindow";
    using Args = ScoreResultArgs;
    void SetArgs(const Args& args);
    void OnPointerDown(const Touch&) override { Close(); }
};

// Ends when the player has seen it.
Task<> ShowScoreResult(const LevelResultState& result);

} // namespace Purrfold
