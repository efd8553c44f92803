#include "screens/quests/DailyWindow.h"

#include "data/texts/TranslateManager.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace Purrfold {

namespace {

struct TabView {
    TabType tab;
    const char *toggle, *content;
};
constexpr TabView tabs[] = {{TabType::DailyQuests, "Window/Tabs/Quests", "Window/Body/Quests"},
                            {TabType::CalendarRewards, "Window/Tabs/Calendar", "Window/Body/Calendar"}};

} // namespace

void DailyQuestCalendarRewardWindow::SetArgs(const Args& args) {
    SetText("Window/Title/Text", Service<ITranslateManager>().Get("daily_quests_window_title"));
    Owner().NeedChild(tabs[1].content).Need<CalendarRewardTab>().isNew = args.isNew;
    for (const TabView& view : tabs)
        Life() += Owner().NeedChild(view.toggle).Need<Toggle>().changed.Connect([this, tab = view.tab](bool) {
            Choose(tab);
        });
    Choose(args.tab);
}

// A tab that is shown for the first time draws itself then.
void DailyQuestCalendarRewardWindow::Choose(TabType tab) {
    for (const TabView& view : tabs) {
        Owner().NeedChild(view.content).SetActive(view.tab == tab);
        auto& toggle = Owner().NeedChild(view.toggle).Need<Toggle>();
        if (toggle.IsOn() != (view.tab == tab)) toggle.SetOn(view.tab == tab);
    }
}

} // namespace Purrfold
