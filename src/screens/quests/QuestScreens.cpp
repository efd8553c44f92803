/*
 * Hangs the quest windows, their template components and their HUD entries into the game, and
 * brings up the daily windows when a signal calls for them. Registering and binding mostly store
 * names, callbacks and subscriptions; a window is made later, when a door, a button or a signal
 * asks for it. The doors, the HUD button and the calendar news share OpenDaily, so a second
 * request finds the window that is there. The subscriptions of DailyNews last as long as that
 * object, those of the HUD button as long as the button.
 */
#include "screens/quests/QuestScreens.h"

#include "board/World.h"
#include "engine/platform/Screen.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "framework/windows/WindowManager.h"
#include "quests/CalendarRewardManager.h"
#include "quests/DailyQuestManager.h"
#include "quests/WorldQuests.h"
#include "screens/quests/DailyFinishPopup.h"
#include "screens/quests/DailyWindow.h"
#include "screens/quests/DissolvingPicture.h"
#include "screens/quests/HintHands.h"
#include "screens/quests/QuestInfoWindow.h"
#include "screens/quests/QuestListView.h"
#include "screens/quests/QuestWindow.h"
#include "state/outside/GameScene.h"
#include "ui/Doors.h"
#include "ui/News.h"
#include "ui/hud/HudButtons.h"
#include "ui/widgets/QuestHelper.h"

namespace Purrfold {

namespace {

// When the window is open already, the arguments are dropped: it keeps the tab it is on and is not
// made a second time.
Window* OpenDaily(DailyQuestCalendarRewardWindow::Args args) {
    auto& windows = Service<IWindowManager>();
    Window* open = windows.GetWindow(DailyQuestCalendarRewardWindow::Id);
    return open ? open : windows.Show<DailyQuestCalendarRewardWindow>(args);
}

// What opens by itself when something of the day is done or has come.
struct DailyNews {
    Lifetime life;

    DailyNews() {
        // The signal comes for quests of other sources too, so the source is checked before the
        // popup is shown.
        life += WorldQuests::Instance().finished.Connect([](const QuestPointer& quest) {
            if (quest->Proto->Source == QuestSource::DAILY)
                Service<IWindowManager>().Show<DailyQuestFinishPopupWindow>(
                    {quest->Proto}, {.isUnique = true, .overlap = {}, .group = "DailyFinish"});
        });
        // An open calendar window is told to update itself. Otherwise the reward becomes news,
        // which may be shown later than it came.
        life += Service<CalendarRewardManager>().received.Connect([] {
            if (Service<IWindowManager>().GetWindow(DailyQuestCalendarRewardWindow::Id))
                Service<SignalBus>().Fire(CalendarRewardReceived{.NeedUpdate = true});
            else
                Service<News>().Tell("calendar", News::Rank::Day, [] {
                    // OpenDaily looks for the window again, because the player may have opened it
                    // between the telling and the showing.
                    return OpenDaily({TabType::CalendarRewards, true});
                });
        });
        // This runs on each arrival, so ShowHints has to bear being called again for a scene that
        // has its hands.
        life += Service<GameScene>().arrived.Connect([] {
            ShowHints(Service<Stage>().Current());
            Service<CalendarRewardManager>().Init();
        });
    }
};

void FollowDaily(HudButton& button) {
    // It comes in the middle of the game: a hand shows it until it was opened once.
    auto& helper = button.Need<QuestHelper>();
    helper.autoShow = true;
    helper.tapCounter = "daily_button";
    // The button is held by reference. The subscriptions below therefore go into the button's own
    // Life, so that none of them can call this after the button is gone.
    const auto show = [&button] {
        const auto& manager = Service<DailyQuestManager>();
        button.SetShown(manager.IsUnlocked());
        // The badge counts what is still to do: 3 quests with 1 finished give 2. The size is cast
        // to int first, since an unsigned subtraction could wrap round.
        button.SetBadge(int(manager.GetCurrentQuests().size()) - manager.GetFinishedQuestsCount());
    };
    button.Life() += Service<SignalBus>().Subscribe<CatPowerChangedSignal>([show](const auto&) { show(); });
    button.Life() += Service<SignalBus>().Subscribe<DailyQuestsGenerated>([show](const auto&) { show(); });
    button.Life() += WorldQuests::Instance().completed.Connect([show](const auto&) { show(); });
    // The signals tell only of changes, so the first state has to be drawn by hand.
    show();
}

void AddQuestComponents(ComponentRegistry& registry) {
    registry.Add<QuestListView>("QuestListView");
    registry.Add<DissolvingPicture>("DissolvingPicture");
    registry.Add<DailyQuestTab>("DailyQuestTab");
    registry.Add<CalendarRewardTab>("CalendarRewardTab");
}

} // namespace

void RegisterQuestWindows(WindowManager& windows) {
    windows.Register<QuestInfoWindow>("Quests/QuestInfoWindow");
    windows.Register<QuestWindow>("Quests/QuestWindow");
    windows.Register<DailyQuestCalendarRewardWindow>("Quests/DailyWindow");
    windows.Register<DailyQuestFinishPopupWindow>("Quests/DailyFinish");
}

void BindQuestScreens(GameContext& context) {
    AddQuestComponents(context.Get<ComponentRegistry>());
    context.Get<DailyNews>();
    Service<Doors>().calendar = [] { OpenDaily({TabType::DailyQuests}); };
    Service<Doors>().quests = [] { OpenDaily({TabType::DailyQuests}); };
    AddHudPart(HudPlace::Quests, 50,
               [](Object& place) { Service<Templates>().Instantiate("Quests/List", &place); });
    AddHudButton({.name = "Daily",
                  .place = HudPlace::Quests,
                  .order = 40,
                  .picture = "hud_calendar",
                  .text = "daily_quests_button",
                  .open = [] { OpenDaily({TabType::DailyQuests}); },
                  .follow = FollowDaily});
}

// Takes the first main quest and looks no further. Without one, or when no window comes, the task
// ends at once, so whoever waits for it is not held up.
Task<> ShowMainQuest(const World& world) {
    for (const QuestPointer& quest : world.levelState.Quests) {
        if (!quest->Proto || !quest->Proto->IsMain) continue;
        const Vec2 frame = Service<Screen>().size;
        // The second argument is a point on the screen's left edge at two thirds of its height:
        // 1200 high gives 800.
        auto* window = Service<IWindowManager>().Show<QuestInfoWindow>({quest, {0, frame.y / 1.5f}});
        if (window) co_await window->Closed();
        co_return;
    }
}

void ShowHints(Scene& scene) {
    // The component itself is the mark that a scene has its hands, so no flag has to be kept or
    // reset when scenes change.
    if (scene.FindComponent<HintHands>()) return;
    Object& hands = Service<Templates>().Instantiate("Quests/Hands");
    hands.Add<HintHands>();
}

} // namespace Purrfold
