// On whatever a moving hand may point at: gives it the name that quests' marks know it by.
//
//     <QuestHelper name="play"/>                                        a quest's mark can ask for it
//     <QuestHelper name="shelf" auto-show="yes" tap-counter="shelf_1"/>  until the player has tapped it once
//     <QuestHelper hand-rotation="90"/>                                  the hand comes from the right
#pragma once

#include "engine/input/Touch.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

namespace Purrfold {

// How a hand stands on what it points at, in canvas units.
struct HandPlacement {
    Vec2 position; // of its fingertip, from the middle
    float rotation = 0, scale = 1;
    float interval = 1; // how far the finger moves
    bool isTextEnabled = true;
    Vec2 textPosition;
};

class QuestHelper final : public Component, public IPointerClick {
public:
    std::string name; // empty: its object's own
    std::string tapCounter;
    bool autoShow = false, infinite = false, doubleTap = false;
    HandPlacement hand;

    void SetHandPosition(Vec2 position) { hand.position = position; }
    void SetHandRotation(float degrees) { hand.rotation = degrees; }
    void SetHandScale(float scale) { hand.scale = scale; }
    void SetInterval(float multiplier) { hand.interval = multiplier; }
    void SetTextEnabled(bool isEnabled) { hand.isTextEnabled = isEnabled; }
    void SetTextPosition(Vec2 position) { hand.textPosition = position; }

    // Whether the hand points here without being asked.
    bool ShowsItself() const;
    // An open window hides the rest of the interface.
    bool IsInWindow() const;
    Vec2 Middle() const; // in the frame

    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPointerClick(const Touch& touch) override;

private:
    double _lastClick = -1; // game seconds
};

// While it can be seen, no hand points at what has one of its names.
//
//     <QHHider names="next_island camp"/>
class QHHider final : public Component {
public:
    std::string names;
    bool Hides(std::string_view name) const;

    void OnEnabled() override;
    void OnDisabled() override;
};

// Those that can be seen now, in the order in which they came.
struct QuestHelpers {
    std::vector<Ref<QuestHelper>> shown;
    std::vector<Ref<QHHider>> hiders;

    // The first of this name that can be touched; of those in windows the last: newer ones lie on top.
    QuestHelper* Find(std::string_view name, bool isWindowOpen) const;
};

} // namespace Purrfold
