// Tells that a purchase has failed or was cancelled, and leads to a report. Its other layout also has a
// button to a page of instructions.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

class PurchaseCanceledWindow final : public Popup<PurchaseCanceledWindow> {
public:
    static constexpr const char* Id = "PurchaseCanceledWindow";
    static constexpr const char* IosId = "PurchaseCanceledWindowIos";
    using Args = NoArgs;
    void SetArgs(const Args&);
};

} // namespace Purrfold
