// Shows one currency of the wallet. What the board pays flies here in a few tokens, and the number counts up
// with each that lands.
#pragma once

#include "data/formats/MoneyName.h"
#include "engine/scene/Component.h"
#include "ui/Doors.h"

namespace Purrfold {

class Counter;
class TokenFlight;

class MoneyCounter final : public Component {
public:
    enum class Shown { Always, WhenItChanges };
    MoneyCounter(MoneyName currency, Shown shown = Shown::Always)
        : _currency(currency)
        , _isHidden(shown == Shown::WhenItChanges) {}
    // With a plus that opens the shop on these tabs.
    void SetPlus();

    void OnStarted() override;

private:
    void Change(int by);
    void UpdateMoney(int by = 0);
    void ShowFor(float seconds);

    const MoneyName _currency;
    const bool _isHidden;
    Counter* _counter = nullptr;
    TokenFlight* _tokens = nullptr;
    Connection _hiding;
};

} // namespace Purrfold
