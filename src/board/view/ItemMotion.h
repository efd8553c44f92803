// Moves an item's picture: it lifts, leans, glides, lands with a squash. Sleeps while nothing moves.
//
// Where the item belongs is the object's own place at the end of every flight; whatever comes in between, it
// gets there.
#pragma once

#include "board/view/ItemView.h"
#include "engine/scene/Object.h"
#include "framework/motion/MathExtension.h"

#include <functional>
#include <optional>

namespace Purrfold {

// A value on a spring.
struct Spring {
    float value = 0, target = 0, speed = 0;
    void Step(float seconds, float stiffness, float damping);
    bool IsAtRest() const { return FastApproximately(value, target, 0.002f) && std::abs(speed) < 0.01f; }
};

class ItemMotion final : public Component {
public:
    // Over the ground to its new place, with a leap if it has a height.
    struct Flight {
        Vec2 to;
        float seconds = 0.3f;
        float delay = 0;
        float height = 0;
        float endSize = 1;
        bool isHard = true; // it lands with a squash
        std::function<void()> onEnd = {};
    };
    void Fly(Flight flight);
    void Place(Vec2 place); // at once
    bool IsFlying() const { return bool(_flight); }

    // In the player's hand
    void Lift();
    void Follow(Vec2 place);
    void LetGo();

    void Appear(float delay);                        // from nothing, with a bounce
    void Vanish(float delay, float seconds = 0.25f); // to nothing; the object goes as well
    void Punch(float strength);
    void Hop(float height, float delay);
    void Shake(); // no!
    void Shine() {
        _shine = 1;
        Awaken();
    }

    // The preview of a drop: it makes room, or it is drawn towards what it will merge with.
    void LeanTo(Vec2 shift);
    void CallTo(Vec2 shift);
    void Calm();

    void OnCreated() override { _view = &Need<ItemView>(); }
    void OnUpdate() override;

private:
    void Awaken() { SetEnabled(true); }
    void StepFlight(float delta);

    ItemView* _view = nullptr;
    std::optional<Flight> _flight;
    Vec2 _flightStart;
    float _flightTime = 0;
    std::optional<Vec2> _followed;
    Vec2 _followSpeed;
    Spring _height, _turn, _squash, _size{1, 1, 0}, _shiftX, _shiftY;
    float _shine = 0, _shaking = 0, _calling = -1, _hopDelay = 0, _hopSpeed = 0;
    Vec2 _call;
    float _appearDelay = -1;
    float _vanishDelay = -1, _vanishing = -1, _vanishSeconds = 0.25f;
};

} // namespace Purrfold
