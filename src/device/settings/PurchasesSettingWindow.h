// Whether real money can be spent, and the little gate in front of the switch: digits written out as words.
#pragma once

#include "framework/windows/Popup.h"

#include <string>

namespace Purrfold {

class PurchasesSettingWindow final : public Popup<PurchasesSettingWindow> {
public:
    static constexpr const char* Id = "PurchasesSettingWindow";
    using Args = NoArgs;
    void SetArgs(const Args&);
};

class PurchasesChangeSettingWindow final : public Popup<PurchasesChangeSettingWindow> {
public:
    static constexpr const char* Id = "PurchasesChangeSettingWindow";
    static constexpr int DigitCount = 4;
    using Args = NoArgs;
    void SetArgs(const Args&);

    const std::string& Digits() const { return _digits; } // what has to be typed

private:
    void Apply();

    std::string _digits;
};

} // namespace Purrfold
