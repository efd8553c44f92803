// Where the player is: the place's name, the kind of scene that shows it, and the board that is played on.
// Whoever moves the player sets it; everybody may ask.
#pragma once

#include "data/ConditionSources.h"

#include <string>

namespace Purrfold {

class LevelJState;

enum class SceneKind { None, Camp, Nursery, Map, Level, Event };

class Location final : public CurrentLocation {
public:
    // "Camp", "Nursery", or the name of a level or of an event's level. While the map is shown it stays
    // "Camp".
    const std::string& Level() const { return _level; }
    void SetLevel(std::string name); // the player's state remembers it for the next start

    SceneKind Scene = SceneKind::None;
    // The board in play; links between saved things are looked up in it. None before the first one is
    // entered.
    LevelJState* LevelState = nullptr;

    std::string_view Name() const override { return _level; }
    bool IsMap() const { return Scene == SceneKind::Map; }
    bool IsEvent() const override { return Scene == SceneKind::Event; }
    bool IsCamp() const override { return _level == "Camp" && !IsMap(); }
    bool IsNursery() const { return _level == "Nursery" && !IsMap(); }
    bool IsSpecialLevel() const { return IsCamp() || IsNursery(); }
    bool IsLevel() const override { return !IsMap() && !IsSpecialLevel() && !IsEvent(); }
    bool IsSpeedLevel() const; // its next play runs against the clock

private:
    std::string _level = "Camp";
};

} // namespace Purrfold
