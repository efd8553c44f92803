#include "ui/widgets/CommonButton.h"

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace Purrfold {

Button& CommonButton::Button() const {
    return Need<Purrfold::Button>();
}
void CommonButton::SetMoneyName(MoneyName name) {
    Need<Image>().SetSprite(name == MoneyName::GEMS ? "ui_button_blue" : "ui_button_green");
}
void CommonButton::SetDisabled(bool disabled) {
    Button().SetInteractable(!disabled);
}
void CommonButton::SetText(const std::string& text) {
    FindInChildren<Label>()->SetText(text);
}

} // namespace Purrfold
