// A button that shows what it costs: green, or blue where it takes gems.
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
};

} // namespace Purrfold
