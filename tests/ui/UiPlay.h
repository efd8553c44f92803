// A board in play with everything around it: counters, buttons, windows.
#pragma once

#include "data/catalogue/OfferLoaders.h"
#include "data/texts/Components.h"
#include "data/texts/TranslateManager.h"
#include "engine/platform/Screen.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Label.h"
#include "framework/Components.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "framework/windows/WindowManager.h"
#include "level/BoardScenePlay.h"
#include "state/outside/Ads.h"
#include "ui/BindUi.h"
#include "ui/hud/Hud.h"
#include "ui/windows/GeneralWindows.h"

namespace Purrfold {

// Always has a film to offer and ends it at once with default settings; shown counts how many were
// asked for.
struct EndlessFilms final : IADManager {
    bool ContentHasAvailable(std::string_view) const override { return true; }
    Task<ADSettings> Show(std::string) override {
        ++shown;
        co_return ADSettings();
    }
    int shown = 0;
};

// Adds windows, texts and the HUD to a played board, and turns errors logged during its life into
// test failures.
struct UiPlay : BoardScenePlay {
    std::vector<std::string> errors;
    // Stands after errors, since members are built in order and the listener writes into that
    // list. What the base logs while it is being built comes too early to be caught.
    Connection log = Service<LogHub>().Listen([this](const LogLine& line) {
        if (line.type != LogType::Log && line.type != LogType::Warning) errors.push_back(line.message);
    });

    explicit UiPlay(const std::string& level = "level_5", const std::function<void(GameContext&)>& bind = {})
        : BoardScenePlay(level, -1, bind) {
        AddFrameworkComponents(context.Get<ComponentRegistry>());
        AddTextComponents(context.Get<ComponentRegistry>());
        auto windows = std::make_unique<WindowManager>();
        // Registered before the move, while the manager is still at hand under its own type.
        RegisterGeneralWindows(*windows);
        context.Get<SignalBus>().Declare<PurchasesSettingChanged>();
        context.Bind<IWindowManager>(std::move(windows));
        BindUi(context);
        Speak("English");
        OpenHud();
        Frames(2);
    }
    ~UiPlay() {
        // Runs before members and base are torn down, so errors logged later than this are not
        // reported.
        for (const std::string& error : errors)
            ADD_FAILURE() << error;
    }
    // Clears the cached showcase texts too, or they would stay in the language they were first
    // read in.
    void Speak(std::string_view language) {
        Service<ITranslateManager>().SetCulture(language);
        ShowcaseTagsLoader::Instance().ClearCache();
    }
    void Resize(Vec2 size) {
        Service<Screen>().Set(size, 1);
        Play(0.1);
    }
    // Null when no such window is open.
    Window* Open(std::string_view id) { return Service<IWindowManager>().GetWindow(id); }
    std::string TextAt(std::string_view path) { return Need(path).template Need<Label>().Text(); }
    MoneyState& Wallet() { return *Player().Money; }
};

} // namespace Purrfold
