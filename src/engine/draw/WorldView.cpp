/*
 * Keeps one list of drawables ordered by a packed key and paints it through the main camera.
 * Switching a drawable on appends an entry, switching it off leaves a hole, and the next Paint
 * sorts the newcomers in and drops the holes before it walks the list. Draw groups stay out of the
 * list: they only raise counters, by which a drawable can tell that the group it remembers may be
 * out of date.
 */
#include "engine/draw/WorldView.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/base/TypeName.h"
#include "engine/draw/Painter.h"
#include "engine/draw/WorldCamera.h"
#include "engine/scene/Object.h"

#include <array>

namespace Purrfold {

namespace {
constexpr std::array<std::string_view, 6> layers{"Default",   "TileBorders", "ItemsClouds",
                                                 "LowerDrag", "ItemsDrag",   "Bubbles"};
}

int SortingLayer(std::string_view name) {
    // The place in the array is the layer's number, so "ItemsClouds" gives 2. Reordering the names
    // changes the painting order.
    const auto found = std::find(layers.begin(), layers.end(), name);
    if (found != layers.end()) return int(found - layers.begin());
    LogWarning("[WorldView] no sorting layer is called \"" + std::string(name) + "\"");
    return 0;
}
std::string_view SortingLayerName(int layer) {
    return layers[std::size_t(std::clamp(layer, 0, int(layers.size()) - 1))];
}

Rect BoundsOf(const Rect& area, const Transform& t) {
    const Vec2 start = t.Apply(area.Min());
    // The two sides are turned as vectors, without the shift, and their negative parts pull the
    // corner back. A 4 by 2 area at the origin, turned by a quarter (a 0, b 1, c -1, d 0), has
    // across (0, 4) and up (-2, 0): the result starts at (-2, 0) and is 2 by 4.
    const Vec2 across{t.a * area.width, t.b * area.width}, up{t.c * area.height, t.d * area.height};
    return {start.x + std::min(across.x, 0.f) + std::min(up.x, 0.f),
            start.y + std::min(across.y, 0.f) + std::min(up.y, 0.f), std::abs(across.x) + std::abs(up.x),
            std::abs(across.y) + std::abs(up.y)};
}

// Drawable

void Drawable::SetSorting(int layer, int order) {
    if (layer == _layer && order == _order) return;
    WorldView* view = IsActive() ? &Service<WorldView>() : nullptr;
    // Remove searches by the key, so it must run before layer and order change. An inactive
    // drawable only stores them; OnEnabled adds it with the new key.
    if (view) view->Remove(*this);
    _layer = layer;
    _order = order;
    if (view) view->Add(*this);
}
std::uint64_t Drawable::SortingKey() const {
    // The order takes the 27 bits between the layer and the coming number. Shifting it by 2^26
    // keeps negative orders below positive ones: -1 becomes 67108863 and 0 becomes 67108864. The
    // clamp keeps a huge order from spilling into the layer's bits.
    constexpr int middle = 1 << 26;
    const auto order = std::uint64_t(std::clamp(_order, -middle, middle - 1) + middle);
    return std::uint64_t(_layer) << 59 | order << 32 | _coming;
}
void Drawable::OnEnabled() {
    WorldView& view = Service<WorldView>();
    _coming = ++view._comings;
    view.Add(*this);
}
void Drawable::OnDisabled() {
    if (WorldView* view = GameContext::Current().Find<WorldView>()) view->Remove(*this);
}

void DrawGroup::OnEnabled() {
    WorldView& view = Service<WorldView>();
    ++view._groups;
    // Any difference in this count makes PaintOne look up a drawable's group again.
    ++view._groupChanges;
}
void DrawGroup::OnDisabled() {
    if (WorldView* view = GameContext::Current().Find<WorldView>()) {
        --view->_groups;
        ++view->_groupChanges;
    }
}

// WorldView

void WorldView::Add(Drawable& drawable) {
    _entries.push_back({drawable.SortingKey(), &drawable});
}

void WorldView::Remove(Drawable& drawable) {
    const std::uint64_t key = drawable.SortingKey();
    const auto newcomers = _entries.begin() + std::ptrdiff_t(_sorted);
    // Holes keep their key, so the sorted part can still be searched by halves. A drawable not
    // found there can only be among the newcomers, which are searched one by one.
    auto found = std::lower_bound(_entries.begin(), newcomers, key,
                                  [](const Entry& e, std::uint64_t k) { return e.key < k; });
    if (found == newcomers || found->drawable != &drawable)
        found =
            std::find_if(newcomers, _entries.end(), [&](const Entry& e) { return e.drawable == &drawable; });
    if (found == _entries.end()) return;
    // Emptying the entry instead of erasing it keeps the indexes steady for a Paint that is under
    // way.
    found->drawable = nullptr;
    _hasHoles = true;
}

void WorldView::SortIn() {
    const auto isBefore = [](const Entry& a, const Entry& b) { return a.key < b.key; };
    const auto newcomers = _entries.begin() + std::ptrdiff_t(_sorted);
    std::sort(newcomers, _entries.end(), isBefore);
    std::inplace_merge(_entries.begin(), newcomers, _entries.end(), isBefore);
    // The holes go after the merge, because erasing them earlier would shift the border that
    // `_sorted` marks.
    if (std::exchange(_hasHoles, false)) std::erase_if(_entries, [](const Entry& e) { return !e.drawable; });
    _sorted = _entries.size();
}

void WorldView::Paint(Painter& painter) {
    const WorldCamera* camera = MainCamera();
    if (!camera) return;
    if (_sorted < _entries.size() || _hasHoles) SortIn();
    const Transform toFrame = camera->ToFrame();
    const int firstThings = SortingLayer("ItemsClouds");
    bool isLand = true;
    // An index stays good when a drawable that is switched on during painting makes the vector
    // grow; an iterator would not.
    for (std::size_t i = 0; i < _entries.size(); ++i) {
        Drawable* drawable = _entries[i].drawable;
        if (!drawable) continue;
        // Layers only rise along the sorted list, so the land ends once, before the first drawable
        // of layer 2 or higher.
        if (isLand && drawable->Layer() >= firstThings) {
            painter.EndLand();
            isLand = false;
        }
        // A drawable that throws is logged, and the others are still painted.
        try {
            PaintOne(painter, *drawable, toFrame);
        } catch (const std::exception& error) {
            LogException(ShortTypeName(typeid(*drawable)), error);
        }
    }
}

void WorldView::PaintOne(Painter& painter, Drawable& drawable, const Transform& toFrame) {
    const Object& owner = drawable.Owner();
    // With no group switched on, the search through the parents is spared and alpha is 1.
    if (_groups == 0) return drawable.Paint(painter, toFrame * owner.WorldTransform(), 1);

    if (drawable._groupPlace != owner.PlaceVersion() || drawable._groupChange != _groupChanges) {
        drawable._groupPlace = owner.PlaceVersion();
        drawable._groupChange = _groupChanges;
        drawable._group = owner.FindInParents<DrawGroup>();
    }
    float alpha = 1;
    // Alphas multiply up the chain: 0.5 inside 0.5 gives 0.25. A group that is switched off is
    // passed over, but those above it still count. Each search starts at the parent, to get past
    // the group just counted.
    for (const DrawGroup* group = drawable._group; group;) {
        if (group->IsActive()) alpha *= group->_alpha;
        const Object* above = group->Owner().Parent();
        group = above ? above->FindInParents<DrawGroup>() : nullptr;
    }
    if (alpha > 0) drawable.Paint(painter, toFrame * owner.WorldTransform(), alpha);
}

} // namespace Purrfold
