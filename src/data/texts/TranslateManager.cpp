/*
 * Joins the current language with the table of texts: each request passes the culture's code on to
 * the settings provider. The culture is chosen at the first need, unless SetCulture came before,
 * and then kept.
 */
#include "data/texts/TranslateManager.h"

#include "data/catalogue/ConstantsLoader.h"
#include "data/texts/TranslateSettingsProvider.h"
#include "engine/base/Log.h"

namespace Purrfold {

namespace {
const ITranslateSettingsProvider& Texts() {
    return Service<ITranslateSettingsProvider>();
}
} // namespace

std::string TranslateManager::Get(std::string_view key) {
    return Texts().GetString(GetCurrentCulture().Code, key);
}
std::string TranslateManager::GetRandomTip() {
    return Texts().GetRandomTip(GetCurrentCulture().Code);
}

void TranslateManager::SetCulture(std::string_view newLanguage) {
    // Whether there are texts in the language is not asked here. LanguageSignal isn't raised
    // either, so labels already shown stay as they are until somebody raises it.
    if (const Culture* culture = FindCultureByName(newLanguage)) {
        _currentCulture = culture;
    } else {
        LogInfo("language " + std::string(newLanguage) + " was not found");
    }
}

const Culture& TranslateManager::GetCurrentCulture() {
    // Put off until now because the choice asks the texts and the constants.
    if (!_currentCulture) _currentCulture = &ChooseCulture();
    return *_currentCulture;
}

// The device's language, then the constants' one, as far as there are texts in it.
const Culture& TranslateManager::ChooseCulture() {
    if (const Culture* device = FindDeviceCulture(); device && Texts().CheckLanguageCode(device->Code))
        return *device;
    if (const auto& code = ConstantsLoader::Instance().Constants.DefaultLanguageCode;
        code && Texts().CheckLanguageCode(*code))
        if (const Culture* culture = FindCultureByCode(*code)) return *culture;
    // Can be dereferenced unchecked because the culture table has "en"; it must stay there.
    return *FindCultureByCode(DefaultLanguageCode);
}

} // namespace Purrfold
