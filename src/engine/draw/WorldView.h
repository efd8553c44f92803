// Paints what stands in the scenes, back to front: by sorting layer, then by order, then first come first
// painted.
#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace Purrfold {

class DrawGroup;
class Painter;
class WorldCamera;
class WorldView;

// Layers from back to front: "Default", "TileBorders", "ItemsClouds", "LowerDrag", "ItemsDrag", "Bubbles".
// An unknown name is logged and means "Default".
int SortingLayer(std::string_view name);
std::string_view SortingLayerName(int layer);

// The upright rectangle around an area that was turned, scaled and moved.
Rect BoundsOf(const Rect& area, const Transform& transform);

// Base of every component that shows something in the world.
class Drawable : public Component {
public:
    void SetSorting(int layer, int order);
    void SetSortingLayer(int layer) { SetSorting(layer, _order); }
    void SetSortingOrder(int order) { SetSorting(_layer, order); }
    int Layer() const { return _layer; }
    int Order() const { return _order; }

    // A subclass that needs these hooks calls them here as well.
    void OnEnabled() override;
    void OnDisabled() override;

protected:
    friend class WorldView;
    // `alpha` is that of the groups it stands in.
    virtual void Paint(Painter& painter, const Transform& toFrame, float alpha) = 0;

private:
    std::uint64_t SortingKey() const;

    int _layer = 0, _order = 0;
    std::uint32_t _coming = 0; // who came later is painted later
    // The nearest group above, as long as nothing moved or regrouped.
    DrawGroup* _group = nullptr;
    unsigned _groupPlace = ~0u, _groupChange = ~0u;
};

// Fades everything below its object together.
class DrawGroup : public Component {
public:
    void SetAlpha(float alpha) { _alpha = alpha; }
    float Alpha() const { return _alpha; }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class WorldView;
    float _alpha = 1;
};

// The service that knows all drawables.
class WorldView {
public:
    // Through the main camera; nothing shows without one.
    void Paint(Painter& painter);
    WorldCamera* MainCamera() const { return _camera.Get(); }

private:
    friend class Drawable;
    friend class DrawGroup;
    friend class WorldCamera;
    struct Entry {
        std::uint64_t key;
        Drawable* drawable;
    };
    void Add(Drawable& drawable);
    void Remove(Drawable& drawable);
    void SortIn();
    void PaintOne(Painter& painter, Drawable& drawable, const Transform& toFrame);

    // In order up to `_sorted`, newcomers behind; those that left are holes. A frame puts it in order.
    std::vector<Entry> _entries;
    std::size_t _sorted = 0;
    bool _hasHoles = false;
    std::uint32_t _comings = 0;
    int _groups = 0;
    unsigned _groupChanges = 0;
    Ref<WorldCamera> _camera;
};

} // namespace Purrfold
