// The kinds of quest aims that hold more than a count, and the table of all 44 codes.
#pragma once

#include "data/catalogue/QuestData.h"

namespace Purrfold {

class RecordReader;

// Counts what happens to one item, cat ("cat_" before its name) or enemy ("enemy_").
struct QuestAimItemBase final : QuestAim {
    std::string Item;
    bool IsAnyGreater = false; // also any of its type that has at least its level
};
// Counts what happens to anything that carries a tag; the "have" kinds count what lies on the board.
struct QuestAimItemTagBase final : QuestAim {
    std::string Tag;
};
struct QuestAimCatPower final : QuestAim {
    int CatPower = 0;
};
struct QuestAimDaysWithoutPayments final : QuestAim {
    int DayCount = 0;
};
struct QuestAimEventPoints final : QuestAim {
    std::string EventName; // empty or "-": any
};
struct QuestAimKeyCloudReveal final : QuestAim {
    int CloudGroup = -1; // 0 or less: any
};
struct QuestAimLevel final : QuestAim {
    std::string Level; // empty or "-": any
};
struct QuestAimMoneyCap final : QuestAim {
    Purrfold::MoneyName MoneyName{};
};
struct QuestAimQuestInfo final : QuestAim {
    std::string Quest; // empty: any
};
struct QuestAimQuestsComplete final : QuestAim {
    std::string LevelName; // empty or "-": any
    QuestSource Source = QuestSource::ANY;
};
struct QuestAimResourceCount final : QuestAim {
    Purrfold::MoneyName MoneyName{};
    int Sign = 0; // 1: above, 2: below, 3: equal to the value
    int MoneyValue = 0;
};
struct QuestAimReveal final : QuestAim {
    int Power = 0; // 0: any
};

// The aim that a row of "quest_aims" describes; none when no kind has its code.
std::shared_ptr<const QuestAim> LoadQuestAim(const RecordReader& row, const QuestMarks& marks);

} // namespace Purrfold
