// The cats of the board: they idle where they are put. A finger can carry them anywhere.
#pragma once

#include "engine/input/Touch.h"
#include "state/entities/CatState.h"

#include <map>
#include <memory>

namespace Purrfold {

class World;

class CatView final : public Component,
                      public IPointerClick,
                      public IBeginDrag,
                      public IDrag,
                      public IEndDrag {
public:
    // Only stores the size; SetState and Appear apply it, so it has to be set before them.
    void SetSize(float size) { _size = size; }
    void SetState(std::shared_ptr<CatState> state);
    void Appear();
    bool IsAt(Vec2 place) const;

    void OnPointerClick(const Touch& touch) override;
    void OnBeginDrag(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnEndDrag(const Touch& touch) override;

private:
    void Stand();
    void Purr();

    // Shared with the model, which sees a drop at once.
    std::shared_ptr<CatState> _state;
    float _size = 1;
    // From the finger to the cat in world units, taken when a drag begins.
    Vec2 _grip;
};

class CatsView final : public Component {
public:
    void Show(World& world);
    Object* At(Vec2 place) const;

private:
    CatView* Add(const std::shared_ptr<CatState>& state);

    // By ID. The pointers own nothing: the remove event destroys the object and then erases its
    // entry.
    std::map<std::int64_t, CatView*> _cats;
};

} // namespace Purrfold
