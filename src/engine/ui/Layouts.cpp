/*
 * Measures and places interface areas one axis at a time. Wish reports how large an area would
 * like to be, and Arrange sets sizes and places from the room there is at that moment. Layouts
 * work on the children that Placed returns, while fitters resize their own area, some of them by
 * looking at the parent. Places count from the left and bottom edges, so what runs from the top
 * down is turned round on the Y axis. Each setter defined here reports its change through
 * LayoutChanged.
 */
#include "engine/ui/Layouts.h"

#include "engine/ui/Label.h"

namespace Purrfold {

void Layout::SetPadding(Padding padding) {
    _padding = padding;
    OwnArea().LayoutChanged();
}
void Layout::SetAlign(Vec2 align) {
    _align = align;
    OwnArea().LayoutChanged();
}

// Wish and Arrange both start from this list and so agree on who is counted. A child that is left
// out uses up neither room nor spacing.
std::vector<Area*> Layout::Placed() const {
    std::vector<Area*> placed;
    for (const Object* child : Owner().Children()) {
        if (!child->IsSelfActive()) continue;
        const auto* element = child->Find<LayoutElement>();
        if (element && element->IsIgnored()) continue;
        if (Area* area = child->Find<Area>()) placed.push_back(area);
    }
    return placed;
}

// Own means the present size, unless a fitter on the child decides it: then the fitted size is
// taken, so that siblings don't stand by an outdated one. A negative preferred size means that
// nothing was wished, and the present size is used.
float Layout::SizeOf(const Area& child, Axis axis, ChildSize how) {
    if (axis == Axis::X && how == ChildSize::Own)
        if (const auto* text = child.Owner().Find<TextFitter>()) return text->Width();
    const auto* fitter = child.Owner().Find<ContentFitter>();
    if (how == ChildSize::Own && !(fitter && fitter->Fits(axis))) return Along(child.Size(), axis);
    const float preferred = child.WishOf(axis).preferred;
    return preferred >= 0 ? preferred : Along(child.Size(), axis);
}

// LineLayout

void LineLayout::SetSpacing(float spacing) {
    _spacing = spacing;
    OwnArea().LayoutChanged();
}
void LineLayout::SetChildWidth(ChildSize how) {
    _childWidth = how;
    OwnArea().LayoutChanged();
}
void LineLayout::SetChildHeight(ChildSize how) {
    _childHeight = how;
    OwnArea().LayoutChanged();
}
void LineLayout::SetReversed(bool reversed) {
    _isReversed = reversed;
    OwnArea().LayoutChanged();
}

// Three children of 50 in the line's direction, with spacing 10 and padding 5 at both ends, wish
// for 150 + 20 + 10 = 180. Across the line the largest child counts. A larger wish that is already
// there stays.
void LineLayout::Wish(Axis axis, SizeWish& wish) const {
    float whole = 0;
    const auto children = Placed();
    for (const Area* child : children) {
        const float size = SizeOf(*child, axis, How(axis));
        whole = axis == _line ? whole + size : std::max(whole, size);
    }
    if (axis == _line && !children.empty()) whole += _spacing * float(children.size() - 1);
    wish.preferred = std::max(wish.preferred, whole + _padding.Both(axis));
}

void LineLayout::Arrange(Axis axis) {
    auto children = Placed();
    // A column starts at the top, while places count from the bottom.
    if ((axis == Axis::Y) != _isReversed) std::reverse(children.begin(), children.end());
    const float room = Along(OwnArea().Size(), axis) - _padding.Both(axis);
    const float align = Along(_align, axis);
    const ChildSize how = How(axis);
    if (axis != _line) {
        for (Area* child : children) {
            const float size = how == ChildSize::Fill ? room : SizeOf(*child, axis, how);
            child->PlaceInParent(axis, _padding.Before(axis) + (room - size) * align, size);
        }
        return;
    }

    std::vector<float> sizes, shares;
    float taken = children.empty() ? 0 : _spacing * float(children.size() - 1), allShares = 0;
    for (const Area* child : children) {
        sizes.push_back(SizeOf(*child, axis, how == ChildSize::Fill ? ChildSize::Wish : how));
        // Those that don't tell how much they want to grow grow alike.
        const float flexible = child->WishOf(axis).flexible;
        shares.push_back(how != ChildSize::Fill ? 0 : flexible >= 0 ? flexible : 1);
        taken += sizes.back();
        allShares += shares.back();
    }
    float place = _padding.Before(axis);
    // With room 300, spacing 10, wished sizes 100 and 50 and shares 1 and 3, 160 is taken and 140
    // left, so the children get 135 and 155. When too much is taken, left is negative and the same
    // shares shrink them, down to zero at most.
    const float left = room - taken;
    // Alignment counts only while nobody takes a share; otherwise the line begins right at the
    // padding.
    if (allShares <= 0) place += left * align;
    for (std::size_t i = 0; i < children.size(); ++i) {
        const float size = std::max(0.f, sizes[i] + (allShares > 0 ? left * shares[i] / allShares : 0));
        children[i]->PlaceInParent(axis, place, size);
        place += size + _spacing;
    }
}

// GridLayout

void GridLayout::SetCell(Vec2 size) {
    _cell = size;
    OwnArea().LayoutChanged();
}
void GridLayout::SetSpacing(Vec2 spacing) {
    _spacing = spacing;
    OwnArea().LayoutChanged();
}
void GridLayout::SetColumns(int columns) {
    _columns = columns;
    OwnArea().LayoutChanged();
}
void GridLayout::SetRows(int rows) {
    _rows = rows;
    OwnArea().LayoutChanged();
}

void GridLayout::SetCorner(Vec2 corner) {
    _corner = corner;
    OwnArea().LayoutChanged();
}

// A set column count wins over a row count: seven children in 3 rows need (7 + 2) / 3 = 3 columns.
// The result is at least 1, because Wish and Arrange divide by it.
int GridLayout::ColumnsFor(int children) const {
    if (_columns > 0) return _columns;
    if (_rows > 0) return std::max(1, (children + _rows - 1) / _rows);
    // One spacing is added because n cells have n - 1 gaps: a room of 320 holds three cells of 100
    // with gaps of 10, as 330 / 110 = 3.
    const float room = OwnArea().Size().x - _padding.Both(Axis::X) + _spacing.x;
    return std::max(1, int((room + 0.01f) / std::max(1.f, _cell.x + _spacing.x)));
}

void GridLayout::Wish(Axis axis, SizeWish& wish) const {
    const int children = int(Placed().size());
    int count = std::min(children, ColumnsFor(children));
    if (axis == Axis::Y && count > 0) count = (children + ColumnsFor(children) - 1) / ColumnsFor(children);
    const float whole =
        count == 0 ? 0 : float(count) * (Along(_cell, axis) + Along(_spacing, axis)) - Along(_spacing, axis);
    wish.preferred = std::max(wish.preferred, whole + _padding.Both(axis));
}

void GridLayout::Arrange(Axis axis) {
    const auto children = Placed();
    const int count = int(children.size()), columns = ColumnsFor(count),
              rows = (count + columns - 1) / columns;
    const float step = Along(_cell, axis) + Along(_spacing, axis);
    const int cells = axis == Axis::X ? std::min(count, columns) : rows;
    const float room = Along(OwnArea().Size(), axis) - _padding.Both(axis);
    // The block of cells is aligned as a whole. Three columns of 100 with gaps of 10 in a room of
    // 350 leave 30, so align 0.5 starts 15 after the padding.
    const float start =
        _padding.Before(axis) + (room - (float(cells) * step - Along(_spacing, axis))) * Along(_align, axis);
    for (int i = 0; i < count; ++i) {
        int cell = axis == Axis::X ? i % columns : i / columns;
        // Cell 0 is at the left or bottom, so a corner on the other side mirrors the number: of 3
        // rows from the top, the first becomes cell 2.
        if (Along(_corner, axis) > 0.5f) cell = cells - 1 - cell;
        children[std::size_t(i)]->PlaceInParent(axis, start + float(cell) * step, Along(_cell, axis));
    }
}

// LayoutElement and the fitters

void LayoutElement::SetPreferred(Vec2 size) {
    _preferred = size;
    OwnArea().LayoutChanged();
}
void LayoutElement::SetFlexible(Vec2 share) {
    _flexible = share;
    OwnArea().LayoutChanged();
}
void LayoutElement::SetIgnored(bool ignored) {
    _isIgnored = ignored;
    OwnArea().LayoutChanged();
}
// Replaces the wish where layouts only raise it, so it can make it smaller too. Zero is a real
// size here.
void LayoutElement::Wish(Axis axis, SizeWish& wish) const {
    if (Along(_preferred, axis) >= 0) wish.preferred = Along(_preferred, axis);
    if (Along(_flexible, axis) >= 0) wish.flexible = Along(_flexible, axis);
}

void ContentFitter::SetWidth(bool fits) {
    _width = fits;
    OwnArea().LayoutChanged();
}
void ContentFitter::SetHeight(bool fits) {
    _height = fits;
    OwnArea().LayoutChanged();
}
void ContentFitter::Arrange(Axis axis) {
    if (!Fits(axis)) return;
    const float preferred = OwnArea().WishOf(axis).preferred;
    if (preferred >= 0) OwnArea().SetSize(axis, preferred);
}

// What its siblings in a row leave for it.
float TextFitter::Room() const {
    const Object* parent = Owner().Parent();
    const Area* around = parent ? parent->Find<Area>() : nullptr;
    if (!around) return OwnArea().Size().x * _most;
    const auto isShown = [](const Object* child) { return child->IsSelfActive(); };
    const bool isRow = parent->Find<RowLayout>();
    const auto sharers = isRow ? std::ranges::count_if(parent->Children(), isShown) : 1;
    // A title stands between the corners of its window, where a cross may be.
    const float gap = isRow ? 24 : 110;
    // In a row 600 wide with three shown children this gives 600 / 3 - 24 = 176. The count is kept
    // at 1 or more, since this object may be hidden itself.
    return around->Size().x / float(std::max<std::ptrdiff_t>(1, sharers)) - gap;
}

// With an own width of 100 and _most at 1.6, a text that needs 140 gets 140 and one that needs 220
// gets 160, if Room allows. The own width is the floor even when Room is smaller.
float TextFitter::Width() const {
    const Area& area = OwnArea();
    const float now = area.Size().x;
    // The first call comes here too, as _fitted begins at -1. A fitted width must not pass for the
    // own one, or the area could widen further each time.
    if (now != _fitted) _own = _fitted = now; // somebody gave it another size
    const Object* child = Owner().Child("Text");
    const Label* label = child ? child->Find<Label>() : nullptr;
    if (!label || area.AnchorMin().x != area.AnchorMax().x) return now;
    constexpr float tolerance = 4;
    const float beside = now - Area::Of(*Owner().Child("Text")).Size().x;
    const float wanted = label->WidthOf(label->Text()) + beside + tolerance;
    return _fitted = std::max(_own, std::min({wanted, _own * _most, Room()}));
}

void TextFitter::Arrange(Axis axis) {
    if (axis == Axis::X) OwnArea().SetSize(Axis::X, Width());
}

void AspectFitter::SetRatio(float widthToHeight) {
    _ratio = std::max(0.001f, widthToHeight);
    OwnArea().LayoutChanged();
}
void AspectFitter::SetRule(AspectRule rule) {
    _rule = rule;
    OwnArea().LayoutChanged();
}
void AspectFitter::Arrange(Axis axis) {
    Area& area = OwnArea();
    const Vec2 size = area.Size();
    switch (_rule) {
    case AspectRule::HeightFromWidth:
        if (axis == Axis::Y) area.SetSize(Axis::Y, size.x / _ratio);
        return;
    case AspectRule::WidthFromHeight:
        area.SetSize(Axis::X, size.y * _ratio);
        return;
    default:
        break;
    }
    const Object* parent = Owner().Parent();
    const Area* around = parent ? parent->Find<Area>() : nullptr;
    if (!around) return;
    const Vec2 room = around->Size();
    // A parent of 400 x 300 is too narrow for ratio 2, as 400 < 600. Inside it the width decides
    // and gives 400 x 200; around it the height decides and gives 600 x 300.
    const bool isBoundByWidth = (room.x < room.y * _ratio) == (_rule == AspectRule::InsideParent);
    area.SetSize(isBoundByWidth ? Vec2{room.x, room.x / _ratio} : Vec2{room.y * _ratio, room.y});
}

// The parameter only chooses the overload. The table is built at the first call and kept, so the
// reference stays valid.
const std::vector<std::pair<std::string_view, ChildSize>>& WordsOf(ChildSize) {
    static const std::vector<std::pair<std::string_view, ChildSize>> words{
        {"own", ChildSize::Own}, {"wish", ChildSize::Wish}, {"fill", ChildSize::Fill}};
    return words;
}
const std::vector<std::pair<std::string_view, AspectRule>>& WordsOf(AspectRule) {
    static const std::vector<std::pair<std::string_view, AspectRule>> words{
        {"height-from-width", AspectRule::HeightFromWidth},
        {"width-from-height", AspectRule::WidthFromHeight},
        {"inside-parent", AspectRule::InsideParent},
        {"around-parent", AspectRule::AroundParent}};
    return words;
}

} // namespace Purrfold
