/*
 * Shows a long list of keys through a small set of cell objects. Show and Change store the keys,
 * and Update, run by them and again each frame, works out which indexes are in view, puts the
 * other cells aside and fills objects for keys that have none. Places are computed from the index
 * alone, so a changed order just gives cells new targets to glide to. Sizes come from the
 * ScrollView's window, which has to be arranged before they are read.
 */
#include "engine/ui/LazyGrid.h"

#include "engine/templates/Templates.h"
#include "engine/time/Clocks.h"
#include "engine/ui/Interface.h"

namespace Purrfold {

ScrollView& LazyGrid::View() const {
    if (auto* view = Owner().Parent()->Find<ScrollView>()) return *view;
    throw std::logic_error("[LazyGrid] " + Owner().name + " is not the content of a ScrollView");
}
bool LazyGrid::IsRow() const {
    return View().IsHorizontal();
}

// One spacing is added as the last cell has none after it: a window of 350 with padding 10, cells
// of 100 and spacing 10 holds (330 + 10) / 110 = 3.
int LazyGrid::Lines() const {
    const Axis across = IsRow() ? Axis::Y : Axis::X;
    const float room = Along(Area::Of(View().Owner()).Size(), across) - 2 * Along(_padding, across);
    const float step = Along(_cell, across) + Along(_spacing, across);
    return std::max(1, int((room + Along(_spacing, across)) / step));
}

// From the upper left corner; y counts downwards.
Vec2 LazyGrid::PlaceOf(std::size_t index) const {
    const int lines = Lines(), line = int(index) % lines, step = int(index) / lines;
    const Vec2 at = IsRow() ? Vec2{float(step), float(line)} : Vec2{float(line), float(step)};
    Vec2 start = _padding;
    // In the middle of the room across.
    const Axis across = IsRow() ? Axis::Y : Axis::X;
    const float used =
        float(lines) * (Along(_cell, across) + Along(_spacing, across)) - Along(_spacing, across);
    Along(start, across) = std::max(0.f, (Along(Area::Of(View().Owner()).Size(), across) - used) / 2);
    return start + _cell * 0.5f + at * (_cell + _spacing);
}

void LazyGrid::FitContent() {
    const std::size_t steps = (_keys.size() + std::size_t(Lines()) - 1) / std::size_t(Lines());
    const Axis along = IsRow() ? Axis::X : Axis::Y;
    // Seven keys in three lines make 3 steps: with cells of 100, spacing 10 and padding 10 that is
    // 330 - 10 + 20 = 340.
    const float length = float(steps) * (Along(_cell, along) + Along(_spacing, along)) -
                         (steps > 0 ? Along(_spacing, along) : 0) + 2 * Along(_padding, along);
    Area& area = Area::Of(Owner());
    if (Along(area.Size(), along) != length) area.SetSize(along, length);
}

void LazyGrid::Show(std::vector<Key> keys, Fill fill) {
    // Cells are filled only when they are given to a key, so setting them all aside makes the new
    // fill reach keys that were shown before as well.
    while (!_cells.empty())
        Recycle(_cells.begin());
    _fill = std::move(fill);
    _gathered.clear();
    _keys = std::move(keys);
    Service<Interface>().ArrangeChanged();
    FitContent();
    View().SetNormalizedPosition({0, 1});
    Update(0);
}

// Cells whose keys stay in view are not filled again; Refresh does that. Clearing the gathered
// keys lets their cells be recycled.
void LazyGrid::Change(std::vector<Key> keys) {
    _gathered.clear();
    _keys = std::move(keys);
    Update(0);
}

void LazyGrid::Refresh() {
    for (const auto& [key, cell] : _cells)
        _fill(*cell.object, key);
}

Object* LazyGrid::CellOf(Key key) const {
    const auto found = _cells.find(key);
    return found == _cells.end() ? nullptr : found->second.object;
}

void LazyGrid::CenterTo(Key key) {
    const auto found = std::ranges::find(_keys, key);
    if (found == _keys.end()) return;
    Service<Interface>().ArrangeChanged();
    FitContent();
    const Axis along = IsRow() ? Axis::X : Axis::Y;
    const float seen = Along(Area::Of(View().Owner()).Size(), along);
    const float hidden = Along(Area::Of(Owner()).Size(), along) - seen;
    if (hidden <= 0) return;
    const float middle = Along(PlaceOf(std::size_t(found - _keys.begin())), along);
    // With a window of 300 and content of 1000, a cell whose middle is at 500 gives (500 - 150) /
    // 700 = 0.5. Cells near the ends can't reach the middle, hence the clamp.
    const float part = std::clamp((middle - seen / 2) / hidden, 0.f, 1.f);
    View().SetNormalizedPosition(IsRow() ? Vec2{part, 1} : Vec2{0, 1 - part});
    Update(0);
}

void LazyGrid::Gather(const std::vector<Key>& keys, Key onto) {
    _gathered = keys;
    std::erase(_gathered, onto);
    std::erase_if(_keys, [this](Key key) { return std::ranges::count(_gathered, key) > 0; });
    _gatheredOnto = onto;
}

// Erasing makes the iterator invalid, so a caller that walks through _cells takes the next one
// first.
void LazyGrid::Recycle(std::map<Key, Cell>::iterator cell) {
    cell->second.object->SetActive(false);
    _spare.push_back(cell->second.object);
    _cells.erase(cell);
}

void LazyGrid::Glide(Cell& cell, Vec2 target, float seconds) {
    constexpr float haste = 9;
    Vec2& place = cell.place;
    // The exponent makes the glide independent of the frame rate: two frames of 0.05 seconds go as
    // far as one of 0.1, about 59 % of the way. With 0 seconds the cell stays where it is.
    place = Distance(place, target) < 0.5f ? target : Lerp(place, target, 1 - std::exp(-seconds * haste));
    Area::Of(*cell.object).SetAnchoredPosition({place.x, -place.y});
}

void LazyGrid::OnLateUpdate() {
    Update(Service<Clocks>().RealDelta());
}

void LazyGrid::Update(float seconds) {
    if (!_fill) return;
    FitContent();
    const Axis along = IsRow() ? Axis::X : Axis::Y;
    const Area& content = Area::Of(Owner());
    const float length = Along(content.Size(), along), seen = Along(Area::Of(View().Owner()).Size(), along);
    const Vec2 scrolled = View().NormalizedPosition();
    const float hidden = std::max(0.f, length - seen);
    const float start = hidden * (IsRow() ? scrolled.x : 1 - scrolled.y);
    const auto isInView = [&](Vec2 place) {
        // Places are middles, so three quarters of a cell keeps cells until a quarter beyond the
        // window's edge.
        const float reach = Along(_cell, along) * 0.75f;
        return Along(place, along) > start - reach && Along(place, along) < start + seen + reach;
    };

    std::map<Key, std::size_t> wanted;
    const int lines = Lines();
    const float step = Along(_cell, along) + Along(_spacing, along);
    // Begins one step early, for the cell that is partly scrolled out. Places along the way never
    // go back as the index grows, so the loop can stop at the first one past the view.
    const auto first =
        std::size_t(std::max(0.f, (start - Along(_padding, along)) / step - 1)) * std::size_t(lines);
    for (std::size_t i = first; i < _keys.size(); ++i) {
        if (isInView(PlaceOf(i)))
            wanted[_keys[i]] = i;
        else if (!wanted.empty())
            break;
    }
    for (auto cell = _cells.begin(); cell != _cells.end();) {
        const auto next = std::next(cell);
        if (!wanted.contains(cell->first) && !std::ranges::count(_gathered, cell->first)) Recycle(cell);
        cell = next;
    }
    for (const auto& [key, index] : wanted) {
        const Vec2 target = PlaceOf(index);
        auto found = _cells.find(key);
        if (found == _cells.end()) {
            Object* object = nullptr;
            if (_spare.empty()) {
                object = &Service<Templates>().Instantiate(_template, &Owner());
                Area::Of(*object).SetAnchor({0, 1});
            } else {
                object = _spare.back();
                _spare.pop_back();
                object->SetActive(true);
            }
            // A new cell starts at its target; only those that already exist glide.
            found = _cells.emplace(key, Cell{object, target}).first;
            _fill(*object, key);
        }
        Glide(found->second, target, seconds);
    }
    if (_gathered.empty()) return;
    const Vec2 meeting = PlaceOf(std::size_t(std::ranges::find(_keys, _gatheredOnto) - _keys.begin()));
    // Gathered keys have left _keys, so the loop above didn't move their cells. Those that were
    // out of view have none.
    for (const Key key : _gathered)
        if (const auto cell = _cells.find(key); cell != _cells.end()) Glide(cell->second, meeting, seconds);
}

} // namespace Purrfold
