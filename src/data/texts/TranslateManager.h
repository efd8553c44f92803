// The language that the game speaks, and every text in it.
#pragma once

#include "data/texts/Culture.h"
#include "engine/base/Signal.h"

#include <string>
#include <string_view>

namespace Purrfold {

// Raised by the player's settings when the texts are to be shown in another language.
struct LanguageSignal : Signal<> {};

class ITranslateManager {
public:
    virtual ~ITranslateManager() = default;
    virtual std::string Get(std::string_view key) = 0;
    // By English name, such as "Russian"; a language that nobody knows changes nothing.
    virtual void SetCulture(std::string_view newLanguage) = 0;
    virtual const Culture& GetCurrentCulture() = 0;
    virtual std::string GetRandomTip() = 0;
};

class TranslateManager final : public ITranslateManager {
public:
    static constexpr std::string_view DefaultLanguageCode = "en";

    std::string Get(std::string_view key) override;
    void SetCulture(std::string_view newLanguage) override;
    const Culture& GetCurrentCulture() override;
    std::string GetRandomTip() override;

private:
    static const Culture& ChooseCulture();

    const Culture* _currentCulture = nullptr;
};

} // namespace Purrfold
