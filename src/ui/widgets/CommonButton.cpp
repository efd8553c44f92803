/*
 * Keeps the currency and the disabled state of a button and derives its color from both; each of
 * those setters redraws through UpdateView.
 */
#include "ui/widgets/CommonButton.h"

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace Purrfold {

Button& CommonButton::Button() const {
    return Need<Purrfold::Button>();
}
void CommonButton::SetMoneyName(MoneyName name) {
    _moneyName = name;
    UpdateView();
}
void CommonButton::SetDisabled(bool disabled) {
    _isDisabled = disabled;
    UpdateView();
}
// Needs a Label below this object, as the result isn't checked.
void CommonButton::SetText(const std::string& text) {
    FindInChildren<Label>()->SetText(text);
}
void CommonButton::UpdateView() {
    // Grey wins over the currency, which is remembered, so a gem button turns blue again once
    // enabled.
    Need<Image>().SetSprite(_isDisabled                     ? "ui_button_grey"
                            : _moneyName == MoneyName::GEMS ? "ui_button_blue"
                                                            : "ui_button_green");
    Button().SetInteractable(!_isDisabled);
}

} // namespace Purrfold
