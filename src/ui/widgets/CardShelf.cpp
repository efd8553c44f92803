/*
 * Chooses between a still row and a scrolling one, and moves the latter card by card. OnCreated
 * finds the scroll view and connects the arrows, so it must run before PlaceFor. Call PlaceFor
 * before the object starts, since OnStarted returns to the first card only if scrolling was
 * already chosen.
 */
#include "ui/widgets/CardShelf.h"

#include "engine/scene/Object.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <cmath>

namespace Purrfold {

void CardShelf::OnCreated() {
    _scroll = &Owner().NeedChild("Cards").Need<ScrollView>();
    Life() += _scroll->scrolled.Connect([this](Vec2) { UpdateArrowsView(); });
    for (const auto& [arrow, delta] : {std::pair("Left", -1), std::pair("Right", 1)})
        Life() += Owner().NeedChild(arrow).Need<Button>().clicked.Connect([this, delta] { Step(delta); });
}

void CardShelf::OnStarted() {
    if (_scrolls) _scroll->SetNormalizedPosition({0, 0});
}

Object& CardShelf::PlaceFor(std::size_t cards, std::size_t stillUpTo) {
    _scrolls = cards > stillUpTo;
    for (const char* part : {"Cards", "Left", "Right"})
        Owner().NeedChild(part).SetActive(_scrolls);
    return _scrolls ? *_scroll->Content() : Owner().NeedChild("Few");
}

// Only the sign of delta counts. With 7 cards, the leftmost seen can be 0 to 4; at position 0.5 it
// is 2, so a step right makes it 3 and centers card 4, showing 3, 4 and 5.
void CardShelf::Step(int delta) {
    constexpr float sliding = 0.5f;
    const auto& cards = _scroll->Content()->Children();
    const int last = std::max(0, int(cards.size()) - SeenAtOnce);
    const float position = std::clamp(_scroll->NormalizedPosition().x, 0.f, 1.f);
    const int current = int(std::nearbyint(position * float(last)));
    const int next = std::clamp(current + (delta > 0 ? 1 : -1), 0, last);
    // The middle one of those that will be seen.
    _scroll->CenterToItem(*cards.at(std::size_t(next + SeenAtOnce / 2)), sliding);
}

void CardShelf::UpdateArrowsView() {
    // The margins of 0.1 let an arrow switch off even when scrolling stops slightly short of the
    // end.
    const float position = _scroll->NormalizedPosition().x;
    Owner().NeedChild("Left").Need<Button>().SetInteractable(position > 0.1f);
    Owner().NeedChild("Right").Need<Button>().SetInteractable(position < 0.9f);
}

} // namespace Purrfold
