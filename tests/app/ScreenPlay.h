// The whole game's screens without a board: every service is bound, and the player's folder may outlive it.
#pragma once

#include "app/Bindings.h"
#include "data/settings/AllSettings.h"
#include "data/settings/Settings.h"
#include "engine/files/TestFolder.h"
#include "engine/testing/PlayTest.h"
#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"
#include "state/settings/SettingsPreset.h"

namespace Purrfold {

struct ScreenPlay : PlayTest {
    explicit ScreenPlay(const std::filesystem::path& data) {
        Service<LogHub>().SetConsole(false);
        context.Bind(std::make_unique<DataFolder>(data));
        BindServices(context);
        for (ISettings* settings : AllSettings(context))
            settings->Initialize();
        SettingsPreset::GameSettings().Initialize();
    }
    std::string TextOf(std::string_view path) { return Need(path).Need<Label>().Text(); }
};

} // namespace Purrfold
