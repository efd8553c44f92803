// What a building can still become: a card for each stage that it lacks. The next one is bought by a tap, or
// by dragging its card onto the building.
#pragma once

#include "board/BoardItem.h"
#include "data/formats/StuffMoney.h"
#include "engine/input/Touch.h"

namespace Purrfold {

class ScrollView;
struct AviaryStateData;

class AviaryPanel final : public Component {
public:
    void ShowAviary(ItemId item);
    void Hide();
    void OnCreated() override;
    void OnUpdate() override;

private:
    void FitTo(std::size_t cards);
    void StandAboveInfo();

    ItemId _item = ItemId::None;
    Connection _choosing;
};

class AviaryCard final : public Component,
                         public IPointerClick,
                         public IBeginDrag,
                         public IDrag,
                         public IEndDrag {
public:
    void SetState(AviaryPanel& panel, const AviaryStateData& state, ItemId item);

    void OnPointerClick(const Touch& touch) override;
    void OnBeginDrag(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnEndDrag(const Touch& touch) override;
    void OnDisabled() override;

private:
    void DropPulled();
    Task<> Buy();
    void TellMissingStars();

    AviaryPanel* _panel = nullptr;
    const AviaryStateData* _state = nullptr;
    ItemId _item = ItemId::None;
    MoneyList _price;
    bool _isNext = false; // it can be bought now
    Ref<Object> _pulled;  // the copy under the finger
    Ref<ScrollView> _row; // it is the row that moves
};

} // namespace Purrfold
