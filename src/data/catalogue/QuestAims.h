// The kinds of quest aims: what each reads from its row and which reports count for it.
//
// All 44 codes stand in one table in `QuestAims.cpp`; saved aims are read by the same one.
#pragma once

#include "data/catalogue/QuestData.h"

namespace Purrfold {

class RecordReader;

// Counts what happens to one item, cat ("cat_" before its name) or enemy ("enemy_").
struct QuestAimItemBase final : QuestAim {
    std::string Item;
    bool IsAnyGreater = false; // also any of its type that has at least its level
    std::optional<int> StepFor(const AimParameters& report) const override;
    std::string Details() const override;
};
// Counts what happens to anything that carries a tag.
struct QuestAimItemTagBase final : QuestAim {
    std::string Tag;
    std::optional<int> StepFor(const AimParameters& report) const override;
    std::string Details() const override;
};
// Counts what is on the board now: items and cats of a name, tag or collection type; or whether it is full.
struct QuestAimBoardCount final : QuestAim {
    std::string Tag;
    std::string ToString() const override;
    std::string Details() const override;
};
// Counts an amount, such as points.
struct QuestAimAmount final : QuestAim {
    std::optional<int> StepFor(const AimParameters& report) const override;
};
struct QuestAimCatPower final : QuestAim {
    int CatPower = 0;
    std::optional<int> StepFor(const AimParameters& report) const override;
    std::string Details() const override;
};
// Nobody reports it: it looks at the player's days whenever its quest begins or is loaded.
struct QuestAimDaysWithoutPayments final : QuestAim {
    int DayCount = 0;
    std::string ToString() const override { return "QuestAimDaysWithoutPayments"; }
};
struct QuestAimEventPoints final : QuestAim {
    std::string EventName; // empty or "-": any
    std::optional<int> StepFor(const AimParameters& report) const override;
    std::string Details() const override;
};
struct QuestAimKeyCloudReveal final : QuestAim {
    int CloudGroup = -1; // 0 or less: any
    std::optional<int> StepFor(const AimParameters& report) const override;
    std::string Details() const override;
};
struct QuestAimLevel final : QuestAim {
    std::string Level; // empty or "-": any
    std::optional<int> StepFor(const AimParameters& report) const override;
    std::string Details() const override;
};
struct QuestAimMoneyCap final : QuestAim {
    Purrfold::MoneyName MoneyName{};
    std::optional<int> StepFor(const AimParameters& report) const override;
    std::string Details() const override;
};
struct QuestAimQuestInfo final : QuestAim {
    std::string Quest; // empty: any
    std::optional<int> StepFor(const AimParameters& report) const override;
    std::string Details() const override;
};
struct QuestAimQuestsComplete final : QuestAim {
    std::string LevelName; // empty or "-": any
    QuestSource Source = QuestSource::ANY;
    std::optional<int> StepFor(const AimParameters& report) const override;
    std::string Details() const override;
};
struct QuestAimResourceCount final : QuestAim {
    Purrfold::MoneyName MoneyName{};
    int Sign = 0; // 1: above, 2: below, 3: equal to the value
    int MoneyValue = 0;
    std::optional<int> StepFor(const AimParameters& report) const override;
    std::string ToString() const override { return "QuestAimResourceCount"; }
};
struct QuestAimReveal final : QuestAim {
    int Power = 0; // 0: any
    std::optional<int> StepFor(const AimParameters& report) const override;
    std::string Details() const override;
};

// The aim that a row of "quest_aims" describes; none when no kind has its code.
std::shared_ptr<const QuestAim> LoadQuestAim(const RecordReader& row, const QuestMarks& marks);

} // namespace Purrfold
