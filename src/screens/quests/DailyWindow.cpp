#include "screens/quests/DailyWindow.h"

#include "data/texts/TranslateManager.h"
#include "engine/scene/Object.h"
#include "ui/widgets/TabBar.h"

namespace Purrfold {

namespace {
constexpr const char* contents[] = {"Window/Body/Quests", "Window/Body/Calendar"}; // in the order of the tabs
}

void DailyQuestCalendarRewardWindow::SetArgs(const Args& args) {
    SetText("Window/Title/Text", Service<ITranslateManager>().Get("daily_quests_window_title"));
    // Only the tab that opens first has news to show.
    Owner().FindInChildren<CalendarRewardTab>()->isNew = args.isNew && args.tab == TabType::CalendarRewards;
    auto& tabs = Owner().NeedChild("Window/Tabs").Need<TabBar>();
    // A tab that is shown for the first time draws itself then.
    Life() += tabs.chosen.Connect([this](int chosen) {
        for (int tab = 0; tab < int(std::size(contents)); ++tab)
            Owner().NeedChild(contents[tab]).SetActive(tab == chosen);
    });
    tabs.Choose(args.tab == TabType::DailyQuests ? 0 : 1);
}

} // namespace Purrfold
