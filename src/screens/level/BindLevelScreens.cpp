/*
 * Gives the level code its windows and registers them. GameLevelScreens implements the
 * LevelScreens interface: methods that return a Task let a level wait until the player has read or
 * answered, the others show something and return at once. RegisterLevelWindows names the template
 * of each window, and BindLevelScreens puts the implementation into the context and fills the
 * doors for power and the map. The windows must be registered before a level asks for one.
 */
#include "screens/level/BindLevelScreens.h"

#include "board/World.h"
#include "board/view/WorldZoomDrag.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "engine/scene/Stage.h"
#include "engine/templates/ComponentRegistry.h"
#include "framework/windows/ScreenLocker.h"
#include "framework/windows/WindowManager.h"
#include "level/LevelFinish.h"
#include "level/LevelScreens.h"
#include "screens/level/ExitWindows.h"
#include "screens/level/LevelHud.h"
#include "screens/level/LevelResultWindow.h"
#include "screens/level/OvertimeWindow.h"
#include "screens/level/PowerWindow.h"
#include "screens/level/ScoreResult.h"
#include "screens/level/SpeedResultWindow.h"
#include "screens/level/StartLevelWindow.h"
#include "screens/quests/QuestScreens.h"
#include "state/outside/GameScene.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"
#include "ui/UIManager.h"
#include "ui/windows/HintWindow.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

class GameLevelScreens final : public LevelScreens {
    Task<> ShowSpeedLevelStart(World& world, const SpeedLevelData& play) override {
        // The window gets the addresses of the level's data and of play, so both must live until
        // it closes.
        auto* window = Service<IWindowManager>().Show<StartLevelWindow>({&world.levelData, &play});
        if (window) co_await window->Closed();
    }
    Task<> ShowHint(std::shared_ptr<const StuffHint> pages) override {
        // Without pages nothing would ever complete the source below, and the level would wait for
        // ever.
        if (!pages) co_return;
        const TaskSource<> read;
        // The lambda holds a copy of the source, and completing the copy wakes the wait below. The
        // namespace must be written out: inside the class the plain name would find this method
        // instead.
        Purrfold::ShowHint(pages->Hints, [read] { read.Complete(); });
        co_await read;
    }
    Task<> ShowMainQuest(World& world) override { return Purrfold::ShowMainQuest(world); }
    Task<bool> OfferOvertime(const SpeedLevelData& play, LevelProgressState& progress) override {
        auto* window = Service<IWindowManager>().Show<SuggestOvertimeWindow>({&play, &progress});
        // Anything but Yes counts as no, and so does a window that couldn't be shown.
        co_return window&& co_await window->Closed() == DialogButtonType::Yes;
    }
    void ShowFailed() override { Service<IWindowManager>().Show<LevelFailedWindow>(); }
    void ShowAlert(std::string_view text) override {
        if (auto* front = UIManager::Find()) front->ShowAlert(std::string(text));
    }
    Task<> ShowPlaceName(std::string place) override {
        // ShowAlert drops its text when there is no UIManager, so the name waits, frame by frame,
        // until there is one and the screen is unlocked.
        while (!UIManager::Find() || Service<IScreenLockerManager>().IsLocked())
            co_await NextFrame();
        // "Meadow" becomes "meadow". The letter is taken as unsigned char because std::tolower is
        // undefined for negative values.
        std::ranges::transform(place, place.begin(),
                               [](unsigned char letter) { return std::tolower(letter); });
        ShowAlert(place); // the texts know it by its small letters
    }
    Task<> ShowBloom() override {
        constexpr GameSeconds daylight{3}; // the waves of green take one of them
        // A scene without this camera just skips the move; the wait below is the same either way.
        if (auto* camera = Service<Stage>().Current().FindComponent<WorldZoomDrag>()) camera->ShowAll();
        co_await Wait(daylight);
    }
    Task<> ShowScore() override { return ShowScoreResult(Player().LevelResult); }
    void ShowResult() override {
        // The kind of level is read from the stored result, not from the location, so the result
        // must be written before this is called.
        if (Player().LevelResult.IsSpeedLevel)
            Service<IWindowManager>().Show<LevelResultDuplicateEffectWindow>();
        else
            ShowLevelResultWindow();
    }
};

// The empty no leaves the message with a single answer.
void TellThatPowerIsFull() {
    const MessageWindow::Args message{.title = Translate("power_full_title"),
                                      .text = Translate("power_full_text"),
                                      .yes = Translate("got_it"),
                                      .no = {},
                                      .figure = "cat/ginger"};
    Service<IWindowManager>().Show<MessageWindow>(message);
}

} // namespace

void RegisterLevelWindows(WindowManager& windows) {
    // The effect and the window share one template, but each needs its own entry, since windows
    // are shown by class.
    windows.Register<ScoreResultEffect>("Level/Score");
    windows.Register<ScoreResultWindow>("Level/Score");
    // One class under two ids, so both names open the same screen.
    for (const char* id : {LevelResultDuplicateEffectWindow::Id, "LevelResultDuplicateWindow"})
        windows.Register<LevelResultDuplicateEffectWindow>("Level/SpeedResult", id);
    windows.Register<StartLevelWindow>("Level/SpeedStart");
    windows.Register<ExitLevelWindow>("Level/Exit");
    windows.Register<ExitSpeedLevelWindow>("Level/ExitSpeed");
    windows.Register<LevelFailedWindow>("Level/Failed");
    windows.Register<SuggestIncreasePowerToMaxWindow>("Level/Power");
    windows.Register<SuggestOvertimeWindow>("Level/Overtime");
    windows.Register<MessageWindow>("Windows/Message", "LevelLockedWindow");
}

void BindLevelScreens(GameContext& context) {
    // From here on Service<LevelScreens> leads to this object; the board's screens call ShowFailed
    // on it when merge points run out.
    context.Bind<LevelScreens>(std::make_unique<GameLevelScreens>());
    context.Get<Doors>().power = [] {
        // The offer appears only below the limit. With a limit of 100, a power of 99 opens the
        // offer, while 100 or more brings the message.
        if (Player().Power() < ConstantsLoader::Instance().Get().PowerMax)
            Service<IWindowManager>().Show<SuggestIncreasePowerToMaxWindow>();
        else
            TellThatPowerIsFull();
    };
    context.Get<Doors>().map = [] { Service<GameScene>().LoadMap(); };
    AddLevelHud(context.Get<ComponentRegistry>());
}

} // namespace Purrfold
