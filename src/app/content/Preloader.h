// What the player sees while content is downloaded: a bar, tips, and questions.
#pragma once

#include "engine/scene/Component.h"
#include "engine/time/Task.h"

#include <string>

namespace Purrfold {

class Preloader final : public Component {
public:
    Task<bool> AskForDownload(std::string size);
    enum class Sizes { Shown, Hidden };
    void ShowProgress(double received, double total, Sizes sizes);
    // Ends when the player wants to try again; he may also write to us, or stop.
    Task<> ShowConnectionLost(std::string message);
    Task<> Quit(); // never ends: the program does

    void OnCreated() override;
    void OnStarted() override;

private:
    Task<> ChangeTips();
    Task<std::string> Ask(std::string panel, std::vector<std::string> answers);
};

} // namespace Purrfold
