// A button that shows what it costs: green, blue where it takes gems, and grey while it can't be used.
#pragma once

#include "data/formats/MoneyName.h"
#include "engine/scene/Component.h"

namespace Purrfold {

class Button;

class CommonButton final : public Component {
public:
    Purrfold::Button& Button() const;
    void SetMoneyName(MoneyName name);
    void SetDisabled(bool disabled);
    void SetText(const std::string& text);

private:
    void UpdateView();
    MoneyName _moneyName{};
    bool _isDisabled = false;
};

} // namespace Purrfold
