/*
 * Draws the calendar of daily rewards: the cards of the running week, one card for the last day of
 * each week in the running month, and the month's bar. It all follows from the number of the last
 * day received, and Draw replaces the old cards with new ones. A received reward sets isNew for
 * the redraw that follows, which stamps the new day's check and moves the bar instead of just
 * setting it.
 */
#include "data/formats/TextTemplate.h"
#include "data/rewards/RewardLoader.h"
#include "data/settings/DailySettings.h"
#include "data/texts/TranslateManager.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Label.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "quests/CalendarRewardManager.h"
#include "screens/quests/DailyWindow.h"
#include "screens/quests/ReceivedMark.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/widgets/CommonProgressBar.h"

namespace Purrfold {

namespace {

constexpr int week = 7, month = 28;

// How many days of its block of so many are over; a full block stays until the next day.
int DaysInBlock(int day, int length) {
    // With length 7, day 3 gives 3, day 7 gives 7 and day 8 gives 1.
    return day == 0 ? 0 : (day - 1) % length + 1;
}

StuffPointer PresentOf(int day) {
    const auto& days = Service<ICalendarRewardSettingsProvider>().GetSettings();
    const auto row = days.find(day);
    if (row == days.end()) return nullptr;
    // Rewards that are unknown or hold no goods are passed over; the first goods found stand for
    // the whole day.
    for (const std::string& name : row->second.RewardIds)
        if (const RewardData* reward = RewardLoader::Instance().Get(name); reward && !reward->Stuff.empty())
            return reward->Stuff.front();
    return nullptr;
}

} // namespace

void CalendarRewardTab::OnStarted() {
    auto& manager = Service<CalendarRewardManager>();
    if (!manager.IsReady()) manager.Init();
    Life() += Service<SignalBus>().Subscribe<CalendarRewardReceived>([this](const auto&) {
        isNew = true;
        Draw();
    });
    Draw();
}

void CalendarRewardTab::Draw() {
    const int received = Player().CalendarReward.LastRewardDayNumber;
    Object& days = Owner().NeedChild("Days");
    Object& weeks = Owner().NeedChild("Weeks");
    days.DestroyChildren();
    weeks.DestroyChildren();
    // Received 10 is 3 days into its week, so the cards run from 8 to 14. Both 7 and 0 give 1 to
    // 7.
    const int firstOfWeek = received - DaysInBlock(received, week) + 1;
    for (int day = firstOfWeek; day < firstOfWeek + week; ++day)
        DrawDay(day, days, day % week == 0 ? "Quests/CalendarBigDay" : "Quests/CalendarDay", received);
    // Received 30 is 2 days into a month that starts after 28, so the cards are 35, 42, 49 and 56.
    const int inMonth = DaysInBlock(received, month), monthStart = received - inMonth;
    for (int day = monthStart + week; day <= monthStart + month; day += week)
        DrawDay(day, weeks, "Quests/CalendarWeek", received);
    SetText("Description", Service<ITranslateManager>().Get("daily_quests_calendar_window_description"));

    ShowMonth(inMonth);
    // Cleared last, as DrawDay and ShowMonth both read it.
    isNew = false;
}

// Whole weeks, and paler the days of the one that runs.
void CalendarRewardTab::ShowMonth(int days) {
    constexpr int weeks = month / week;
    auto& bar = Owner().NeedChild("Month").Need<AgileProgressBar>();
    const auto show = [&](int day, float seconds, float delay) {
        // Day 10 gives 1 and about 1.43: the first division is between integers and drops the
        // running week.
        bar.UpdateValues(float(day / week), float(day) / float(week), seconds, delay);
    };
    bar.Init(weeks + 1, 0, 0, AgileProgressBar::DivLinesMode::END);
    // A new day starts from the value of the day before and then moves on; on day 29 that is from
    // 0 to 1, not from a full bar.
    show(isNew ? days - 1 : days, 0, 0);
    if (isNew) show(days, 0.5f, 0.3f);
}

void CalendarRewardTab::DrawDay(int day, Object& place, const char* cardTemplate, int received) {
    Object& card = Service<Templates>().Instantiate(cardTemplate, &place);
    Object& goods = card.NeedChild("Goods");
    if (const StuffPointer present = PresentOf(day))
        StuffViewer::PrintStuffImage(present, goods, {.hideCountIfSingle = true, .catScaleMult = 0.66f});
    // Title may be missing from a card; Goods and Check must be there.
    if (Object* title = card.Child("Title"))
        title->Need<Label>().SetText(
            TextTemplate::Tpl(Service<ITranslateManager>().Get("day"), {{"number", std::to_string(day)}}));
    Object& check = card.NeedChild("Check");
    // Day 14 has a card among the days and among the weeks, so both are stamped.
    if (isNew && day == received)
        StampCheck(check, goods);
    else
        ShowCheck(check, day <= received);
}

} // namespace Purrfold
