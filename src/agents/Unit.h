// One living thing on a board: where it stands and what it is seen to do.
//
// Places are in cells from the board's top left corner, fractions included, rows downwards. They are the
// saved ones: a save at any moment finds everybody where they are.
#pragma once

#include "data/RewardOptions.h"
#include "engine/base/Math.h"
#include "state/entities/CatState.h"

#include <string>

namespace Purrfold {

// The tables count speeds and distances in these.
constexpr float UNITS_PER_CELL = 100;

constexpr Vec2 MiddleOf(CellCoords cell) {
    return {float(cell.X) + 0.5f, float(cell.Y) + 0.5f};
}

class Unit : public Mortal {
public:
    explicit Unit(BoardPosition& saved)
        : _at(saved) {}
    virtual ~Unit() = default;

    Vec2 Place() const { return {_at.X, _at.Y}; }
    CellCoords Cell() const { return {int(std::floor(_at.X)), int(std::floor(_at.Y))}; }
    void SetPlace(Vec2 place) {
        _at.X = place.x;
        _at.Y = place.y;
    }
    void Face(Vec2 target);
    // One step; true when it is there.
    bool StepTowards(Vec2 target, float length);

    // ---- What is seen of it

    struct Gesture {
        std::string clip;
        bool isLooping = true;
        int count = 0; // grows with each one, so that the same clip can begin anew
    };
    const Gesture& Doing() const { return _gesture; }
    void Play(std::string clip, bool isLooping = true);

    bool looksLeft = false;
    bool isWalking = false; // took a step just now
    bool isHidden = false;  // in a house
    float progress = -1;    // of its work, from 0 to 1; below: it shows no bar

private:
    BoardPosition& _at;
    Gesture _gesture{"idle"};
};

} // namespace Purrfold
