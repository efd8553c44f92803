/*
 * Shows whether purchases are on and lets the player switch them after copying digits that are
 * spelled out. PurchasesSettingWindow only leads on to PurchasesChangeSettingWindow, which draws
 * the digits in SetArgs and compares them in Apply. A right answer flips the shared setting, saves
 * it and announces it.
 */
#include "device/settings/PurchasesSettingWindow.h"

#include "data/formats/CatalogueLookups.h"
#include "engine/base/Random.h"
#include "engine/ui/TextField.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "framework/windows/WindowManager.h"
#include "state/settings/SettingsPreset.h"
#include "ui/money/Paying.h"
#include "ui/windows/InfoWindows.h"

namespace Purrfold {

namespace {

constexpr const char* numberWords[] = {"zero", "one", "two",   "three", "four",
                                       "five", "six", "seven", "eight", "nine"};

} // namespace

void PurchasesSettingWindow::SetArgs(const Args&) {
    SetText("Window/Body/Setting", Translate(ArePurchasesOn() ? "settings_on" : "settings_off"));
    SetText("Window/Buttons/Change/Text", Translate(ArePurchasesOn() ? "disable" : "enable"));
    OnClick("Window/Buttons/Change", [this] {
        Service<IWindowManager>().Show<PurchasesChangeSettingWindow>();
        Close();
    });
}

void PurchasesChangeSettingWindow::SetArgs(const Args&) {
    // Names what the change would do, not the present state: with purchases on, the title key is
    // purchases_disable_setting_wnd_title.
    const std::string way = ArePurchasesOn() ? "disable" : "enable";
    SetText("Window/Title/Text", Translate("purchases_" + way + "_setting_wnd_title"));
    SetText("Window/Body/Description", Translate("purchases_" + way + "_setting_wnd_description"));
    std::string words;
    for (int i = 0; i < DigitCount; ++i) {
        const int digit = Service<Random>().Range(0, 9);
        // Drawing 4, 0, 7, 1 gives \"4071\" here and the words for four, zero, seven and one on
        // screen. The digits are appended, so a second SetArgs on the same window would ask for
        // eight.
        _digits += char('0' + digit);
        words += Translate(numberWords[digit]) + " ";
    }
    SetText("Window/Body/Digits", words);
    OnClick("Window/Buttons/Apply", [this] { Apply(); });
}

void PurchasesChangeSettingWindow::Apply() {
    // Compared as text, so leading zeros count and \"471\" doesn't match \"0471\".
    if (Owner().NeedChild("Window/Body/Input").Need<TextField>().Text() == _digits) {
        SettingsPreset& settings = SettingsPreset::GameSettings();
        settings.purchases = !settings.purchases;
        settings.Save();
        // Fired after the flip and the save, so listeners such as the open SettingsWindow redraw
        // from the new value.
        Service<SignalBus>().Fire(PurchasesSettingChanged{settings});
        ShowInfo(settings.purchases ? "PurchasesEnabledInfoWindow" : "PurchasesDisabledInfoWindow");
    } else {
        SetText("Window/Body/Description", Translate("purchases_change_setting_wnd_second_try_description"));
        LogInfo("Incorrect purchases setting change");
    }
    Close();
}

} // namespace Purrfold
