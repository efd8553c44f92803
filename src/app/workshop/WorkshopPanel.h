// The workshop's panel: each button shows one thing that the framework can do.
#pragma once

#include "engine/scene/Object.h"
#include "framework/windows/ScreenLocker.h"

namespace Purrfold {

class WorkshopPanel final : public Component {
public:
    void OnStarted() override;

private:
    void OnClick(std::string_view button, std::function<void()> action);
    void ShowTexts();
    void NextLanguage();
    Task<> Ask(std::string title, std::string text, bool isUnique, bool overlap);
    Task<> Cover(LockerType type);

    int _language = 1;
};

} // namespace Purrfold
