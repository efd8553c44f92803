// The content of a ScrollView that may be very long: only the cells in view exist. They are made from one
// template and used again for others when they leave the view.
//
//     grid.Show({cats.begin(), cats.end()}, [](Object& cell, const void* key) { ... });
//     grid.Change(fewer); // those that stay glide to their new places
//
// Cells stand in rows and columns and fill the direction that doesn't scroll first.
#pragma once

#include "engine/ui/ScrollView.h"

#include <functional>
#include <map>

namespace Purrfold {

class LazyGrid final : public Component {
public:
    // What a cell shows; never the same one twice in a grid.
    using Key = const void*;
    using Fill = std::function<void(Object& cell, Key key)>;

    // Settings of the template
    void SetCellTemplate(std::string name) { _template = std::move(name); }
    void SetCell(Vec2 size) { _cell = size; }
    void SetSpacing(Vec2 spacing) { _spacing = spacing; }
    void SetPadding(Vec2 padding) { _padding = padding; }

    void Show(std::vector<Key> keys, Fill fill); // anew, from the start
    void Change(std::vector<Key> keys);
    void Refresh(); // fills the cells in view once more

    const std::vector<Key>& Keys() const { return _keys; }
    Object* CellOf(Key key) const; // none out of view
    void CenterTo(Key key);
    // These leave the list and glide onto another one's place, where they are seen until the next change.
    void Gather(const std::vector<Key>& keys, Key onto);

    void OnStarted() override { Update(0); }
    void OnLateUpdate() override;

private:
    struct Cell {
        Object* object;
        Vec2 place;
    };

    ScrollView& View() const;
    bool IsRow() const; // grows to the right
    int Lines() const;  // cells side by side across the way of scrolling
    Vec2 PlaceOf(std::size_t index) const;
    static void Glide(Cell& cell, Vec2 target, float seconds);
    void FitContent();
    void Update(float seconds);
    void Recycle(std::map<Key, Cell>::iterator cell);

    std::string _template;
    Vec2 _cell{100, 100}, _spacing, _padding;
    Fill _fill;
    std::vector<Key> _keys;
    std::map<Key, Cell> _cells;
    std::vector<Object*> _spare;
    std::vector<Key> _gathered;
    Key _gatheredOnto = nullptr;
};

} // namespace Purrfold
