// A level on the map: an island under mist until it is open, with a sign that says how far the player got.
#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <memory>
#include <string>

namespace Purrfold {

struct LevelProgressState;

class MapPoint final : public Component {
public:
    int Level = 0;

    // None: the level is locked.
    void SetLevelProgressState(std::shared_ptr<LevelProgressState> state);
    bool Opened() const;
    const std::string& GetLevelName() const; // of an open one
    bool CallsTheCat() const;                // until it is won
    Vec2 Stand() const;                      // where the cat stops, in the world

    // Why an island lies in mist; a quick second tap has nothing to add.
    static void TellLocked(std::string text);

    void OnClick();
    void OnStarted() override;

private:
    void UpdateState();
    void ShowLocked(bool isLocked);
    bool IsSpeedLevelNext() const; // and the sign shows how often it was passed
    void ShowSign();
    void ShowStars(int count);

    std::shared_ptr<LevelProgressState> _state;
};

} // namespace Purrfold
