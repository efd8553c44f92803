/*
 * Makes the toggles among an object's children a choice of one: a toggle that changes chooses its
 * own place, and all are then set again to match.
 */
#include "ui/widgets/TabBar.h"

#include "engine/ui/Button.h"

namespace Purrfold {

void TabBar::OnCreated() {
    for (int i = 0; i < int(Owner().Children().size()); ++i)
        if (auto* tab = Owner().Children()[std::size_t(i)]->Find<Toggle>())
            Life() += tab->changed.Connect([this, i](bool) {
                if (!_isShowing) Choose(i);
            });
}

void TabBar::Choose(int tab) {
    const bool isNew = std::exchange(_chosen, tab) != tab;
    ShowChoice(); // also when the one that is on was pressed: it stays on
    if (isNew) chosen(tab);
}

void TabBar::ShowChoice() {
    // A change that SetOn brings about must not be taken for a press, or it would lead back into
    // Choose.
    _isShowing = true;
    for (int i = 0; i < int(Owner().Children().size()); ++i)
        if (auto* tab = Owner().Children()[std::size_t(i)]->Find<Toggle>()) tab->SetOn(i == _chosen);
    _isShowing = false;
}

} // namespace Purrfold
