// What the buttons of screens ask for: enter a level at its price, play it anew, go home. Checks whether the
// player may, takes the price, and lets the navigator move him.
#pragma once

#include <string>

namespace Purrfold {

struct LevelData;

class SceneInterface {
public:
    std::string LevelName; // empty: the next level to play, or the one in play where that is meant

    void LoadCamp() const;
    void LoadNursery() const;
    void FailAndLoadNursery() const; // gives the level up, which costs its power once more
    void LoadMap() const;
    void ExitToMap() const; // and reports how the level went

    enum class Continuing { Costs, IsFree };
    void LoadLevel(Continuing continuing = Continuing::Costs) const;
    void ResetLevel() const; // from the beginning, for the full price

    // A level lost for want of merge points: buys some once, else gives it up.
    void TryContinueFailed() const;

    static int ContinuePrice(const LevelData& level); // of a level that was left in the middle
};

} // namespace Purrfold
