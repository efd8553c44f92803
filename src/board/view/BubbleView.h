// A bubble that floats over the board with what found no room there. It can be dragged, and pops when tapped.
#pragma once

#include "board/WorldBubbles.h"
#include "engine/draw/ParticleView.h"
#include "engine/input/Touch.h"
#include "engine/motion/Tween.h"

#include <vector>

namespace Purrfold {

class World;
struct Sprite;

class BubbleView final : public Drawable,
                         public IPointerClick,
                         public IQuickTaps,
                         public IBeginDrag,
                         public IDrag,
                         public IEndDrag {
public:
    static constexpr float Radius = 0.58f;

    void Show(World& world, BubbleId bubble);
    void RefreshItems(); // some of them have left
    void FloatFrom(Vec2 place);
    void Pop(); // it is gone in the model
    void Refuse();
    // Floats aside when it hides one of these places, or the way between them.
    void KeepOff(Vec2 from, Vec2 to);

    void OnPointerClick(const Touch& touch) override;
    void OnBeginDrag(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnEndDrag(const Touch& touch) override;

protected:
    void Paint(Painter& painter, const Transform& toFrame, float alpha) override;

private:
    struct Picture {
        const Sprite* sprite;
        float scale;
    };
    void ShowTrail();

    World* _world = nullptr;
    BubbleId _bubble = BubbleId::None;
    std::vector<Picture> _pictures; // each kind once; they take turns
    Color _tint;
    Vec2 _grip; // from the finger to the middle
    bool _isHeld = false;
    Tween _refusal;                 // it shakes
    ParticleView* _trail = nullptr; // of soap bubbles, since it was first dragged
    float _start = 0;
};

} // namespace Purrfold
