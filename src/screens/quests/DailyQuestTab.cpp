#include "data/catalogue/QuestData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/texts/TranslateManager.h"
#include "engine/templates/Templates.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "quests/DailyQuestManager.h"
#include "quests/WorldQuests.h"
#include "screens/quests/DailyQuestLine.h"
#include "screens/quests/DailyWindow.h"
#include "state/ServerDay.h"
#include "ui/time/CountDown.h"

namespace Purrfold {

namespace {

// The fewer there are, the larger they stand.
const char* GetQuestLine(std::size_t count) {
    switch (count) {
    case 3:
        return "Quests/DailyLineLarge";
    case 4:
        return "Quests/DailyLineMedium";
    case 5:
        break;
    default:
        LogError("[DailyQuestTab] Quest count " + std::to_string(count) + " is not allowed!");
    }
    return "Quests/DailyLine";
}

} // namespace

void DailyQuestTab::OnStarted() {
    Life() += Service<SignalBus>().Subscribe<DailyQuestsGenerated>([this](const auto&) { Draw(); });
    Life() += WorldQuests::Instance().completed.Connect([this](const auto&) { ShowTotal(); });
    Draw();
}

void DailyQuestTab::Draw() {
    const auto& manager = Service<DailyQuestManager>();
    Object& list = Owner().NeedChild("Lines");
    list.DestroyChildren();
    const auto& quests = manager.GetCurrentQuests();
    for (const QuestData* quest : quests)
        Service<Templates>()
            .Instantiate(GetQuestLine(quests.size()), &list)
            .Add<DailyQuestLine>()
            .Show(*quest, manager.GetQuestState(*quest));
    ShowTotal();
    Owner().NeedChild("Timer/Text").Need<CountDown>().StartCount(NextMidnight());
}

void DailyQuestTab::ShowTotal() {
    const int done = Service<DailyQuestManager>().GetFinishedQuestsCount();
    SetText("Total", Labelled(Translate("daily_quests_total_completed"), std::to_string(done)));
}

} // namespace Purrfold
