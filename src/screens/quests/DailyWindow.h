// The day's two tabs: errands for today, and the calendar of daily presents.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

enum class TabType { DailyQuests = 1, CalendarRewards = 2 };

class DailyQuestCalendarRewardWindow final : public Popup<DailyQuestCalendarRewardWindow> {
public:
    static constexpr const char* Id = "DailyQuestCalendarRewardWindow";
    struct Args {
        TabType tab = TabType::CalendarRewards;
        bool isNew = false; // today's present has just come
    };
    void SetArgs(const Args& args);
};

// The errands of today, and the time until they change.
class DailyQuestTab final : public Component {
public:
    void OnStarted() override;

private:
    void Draw();
    void ShowTotal();
};

// The week with its presents, and the month's four large ones.
class CalendarRewardTab final : public Component {
public:
    void OnStarted() override;
    bool isNew = false;

private:
    void Draw();
    void ShowMonth(int days);
    void DrawDay(int day, Object& place, const char* cardTemplate, int received);
};

} // namespace Purrfold
