// The card of one slot: what it offers now, for how much, or what is missing for it.
#pragma once

#include "data/formats/StuffMoney.h"
#include "engine/base/Signal.h"
#include "engine/scene/Component.h"
#include "engine/time/Task.h"

namespace Purrfold {

class ShopSlotState;

class ShopItem final : public Component {
public:
    Signal<> bought;

    void SetSlot(std::shared_ptr<ShopSlotState> slot);
    void Buy();

private:
    void UpdateView();
    void ShowAvailable();
    void ShowStarLock();
    void ShowWaiting();
    void ShowReturn();
    std::string WhatComesNext() const;
    void ShowButton(const std::string& text, bool canBePressed);
    void ShowNote(const std::string& text);
    void OpenByTap();
    bool TakesGems() const;
    Task<> AskAndBuy(); // gems are not spent by one stray tap

    std::shared_ptr<ShopSlotState> _slot;
    MoneyList _price; // as it is shown
};

} // namespace Purrfold
