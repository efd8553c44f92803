// Layouts place the children of their area; fitters size the area itself.
#pragma once

#include "engine/ui/UiPart.h"

namespace Purrfold {

// Distances from the edges.
struct Padding {
    float left = 0, bottom = 0, right = 0, top = 0;
    float Before(Axis axis) const { return axis == Axis::X ? left : bottom; }
    float Both(Axis axis) const { return axis == Axis::X ? left + right : bottom + top; }
};

// How a layout sizes a child: as it is, as its content wishes, or filling the room that is left.
enum class ChildSize { Own, Wish, Fill };

class Layout : public UiPart {
public:
    void SetPadding(Padding padding);
    // Where children stand in the room that they don't need: 0 is left or bottom, 1 right or top.
    void SetAlign(Vec2 align);
    Role LayoutRole() const override { return Role::Layout; }

protected:
    std::vector<Area*> Placed() const; // the children that take part
    static float SizeOf(const Area& child, Axis axis, ChildSize how);

    Padding _padding;
    Vec2 _align{0, 1};
};

// Children in a row, or in a column from the top down.
class LineLayout : public Layout {
public:
    explicit LineLayout(Axis line)
        : _line(line) {}
    void SetSpacing(float spacing);
    void SetChildWidth(ChildSize how);
    void SetChildHeight(ChildSize how);
    void SetReversed(bool reversed);

    void Wish(Axis axis, SizeWish& wish) const override;
    void Arrange(Axis axis) override;

private:
    ChildSize How(Axis axis) const { return axis == Axis::X ? _childWidth : _childHeight; }

    const Axis _line;
    float _spacing = 0;
    ChildSize _childWidth = ChildSize::Own, _childHeight = ChildSize::Own;
    bool _isReversed = false;
};
struct RowLayout final : LineLayout {
    RowLayout()
        : LineLayout(Axis::X) {}
};
struct ColumnLayout final : LineLayout {
    ColumnLayout()
        : LineLayout(Axis::Y) {}
};

// Cells of one size, row by row from a corner.
class GridLayout final : public Layout {
public:
    void SetCell(Vec2 size);
    void SetSpacing(Vec2 spacing);
    void SetColumns(int columns); // 0: as many as fit
    void SetRows(int rows);       // 0: as many as needed; else it grows to the right
    void SetCorner(Vec2 corner);  // where the first one stands: "0 1" is the top left

    void Wish(Axis axis, SizeWish& wish) const override;
    void Arrange(Axis axis) override;

private:
    int ColumnsFor(int children) const;

    Vec2 _cell{100, 100}, _spacing, _corner{0, 1};
    int _columns = 0, _rows = 0;
};

// What a layout is told about this child instead of what its content wishes.
class LayoutElement final : public UiPart {
public:
    void SetPreferred(Vec2 size); // negative: as the content wishes
    void SetFlexible(Vec2 share);
    void SetIgnored(bool ignored); // stays where it is
    bool IsIgnored() const { return _isIgnored; }

    Role LayoutRole() const override { return Role::SizeOverride; }
    void Wish(Axis axis, SizeWish& wish) const override;

private:
    Vec2 _preferred{-1, -1}, _flexible{-1, -1};
    bool _isIgnored = false;
};

// Makes the area as wide or high as its content wishes.
class ContentFitter final : public UiPart {
public:
    void SetWidth(bool fits);
    void SetHeight(bool fits);
    bool Fits(Axis axis) const { return axis == Axis::X ? _width : _height; }

    Role LayoutRole() const override { return Role::Fitter; }
    void Arrange(Axis axis) override;

private:
    bool _width = false, _height = false;
};

// Widens the area for a text in its child "Text" that is long, as far as there is room beside it. An area
// that is stretched by its anchors stays as it is.
class TextFitter final : public UiPart {
public:
    void SetMost(float most) { _most = most; } // times its own width
    float Width() const;

    Role LayoutRole() const override { return Role::Fitter; }
    void Arrange(Axis axis) override;

private:
    float Room() const;

    float _most = 1.6f;
    mutable float _own = -1, _fitted = -1; // as it was made, and what that became
};

enum class AspectRule { HeightFromWidth, WidthFromHeight, InsideParent, AroundParent };

// Keeps the area's width a fixed multiple of its height.
class AspectFitter final : public UiPart {
public:
    void SetRatio(float widthToHeight);
    void SetRule(AspectRule rule);

    Role LayoutRole() const override { return Role::Fitter; }
    void Arrange(Axis axis) override;

private:
    float _ratio = 1;
    AspectRule _rule = AspectRule::HeightFromWidth;
};

const std::vector<std::pair<std::string_view, ChildSize>>& WordsOf(ChildSize);
const std::vector<std::pair<std::string_view, AspectRule>>& WordsOf(AspectRule);

} // namespace Purrfold
