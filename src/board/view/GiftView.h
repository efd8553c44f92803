// A gift on its way over the board. It can be carried along for a while, and a tap catches it.
#pragma once

#include "board/BoardEvents.h"
#include "engine/draw/SpriteView.h"
#include "engine/input/Touch.h"

#include <string>

namespace Purrfold {

class World;

class GiftView final : public Component,
                       public IPointerClick,
                       public IBeginDrag,
                       public IDrag,
                       public IEndDrag {
public:
    static constexpr float Radius = 0.55f;

    void Show(World& world, GiftId gift);
    GiftId Gift() const { return _gift; }
    void Vanish(); // it was caught
    // Counts the taps on gifts of this kind: who has tapped one needs no hand that shows how.
    const std::string& TapCounter() const { return _tapCounter; }

    void OnUpdate() override;
    void OnPointerClick(const Touch& touch) override;
    void OnBeginDrag(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnEndDrag(const Touch& touch) override;

private:
    World* _world = nullptr;
    GiftId _gift = GiftId::None;
    std::string _tapCounter;
    Vec2 _goal, _grip;
    float _speed = 0, _time = 0;
    bool _wiggles = true, _isHeld = false;
    Object* _picture = nullptr;
    Ref<Object> _frame; // while it is held
};

} // namespace Purrfold
