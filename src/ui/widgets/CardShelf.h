// Cards side by side: a few stand still in the middle, many scroll, with an arrow at either end.
//
//     auto& shelf = Owner().NeedChild("Window/Body/Goods").Need<CardShelf>();
//     Object& row = shelf.PlaceFor(goods.size());
//     for (const StuffPointer& stuff : goods) StuffViewer::PrintStuffLarge(stuff, row);
#pragma once

#include "engine/scene/Component.h"

namespace Purrfold {

class Object;
class ScrollView;

class CardShelf final : public Component {
public:
    static constexpr int SeenAtOnce = 3; // while it scrolls

    Object& PlaceFor(std::size_t cards, std::size_t stillUpTo = SeenAtOnce);
    bool Scrolls() const { return _scrolls; }
    void Step(int delta); // to the next card on that side

    void OnCreated() override;
    void OnStarted() override;

private:
    void UpdateArrowsView();

    ScrollView* _scroll = nullptr;
    bool _scrolls = false;
};

} // namespace Purrfold
