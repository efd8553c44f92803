// A board with quests that the test writes.
//
//     Quest("first", {.aims = {"merge_it"}, .rewards = "coins_5"});
//     Aim("merge_it", "merge,...,yarn_1,false,2");
#pragma once

#include "agents/AgentsTest.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "quests/AimCounting.h"
#include "quests/QuestEnding.h"
#include "quests/WorldQuests.h"

namespace Purrfold {

// Tests first write their rows, then call Play, which opens the level with them. What happens to
// the quests is read from the two lists of names or through Find, CountOf and Running.
struct QuestTest : AgentsTest {
    std::string quests, aims, marks;
    // Names in the order of the signals: finished when the aims are reached, completed when the
    // quest is closed. KillAndReload doesn't clear them, so a repeated signal shows up as a second
    // entry.
    std::vector<std::string> finished, completed;
    // Declared last and so destroyed first: the connections end before the lists they write to.
    Lifetime life;

    QuestTest() {
        level = "level_2";
        DeclareSignals(context.Get<SignalBus>());
        BindQuests(context);
        auto& all = WorldQuests::Instance();
        life += all.finished.Connect([this](const QuestPointer& q) { finished.push_back(q->Name); });
        life += all.completed.Connect([this](const QuestPointer& q) { completed.push_back(q->Name); });
    }

    // An empty cell takes the table's default. Designated initializers have to keep the order of
    // these fields.
    struct Row {
        std::string group = "-", rewards{}, autoGive = "true", autoComplete{}, main{}, hidden{}, condition{},
                    stars{}, skip{};
    };
    // The quest's one aim has its name.
    void Quest(const std::string& name, const std::string& aim, Row row) {
        quests += name + "," + row.group + ",title,text,yarn_1,auto," + name + "," + row.rewards + ",-," +
                  row.autoGive + "," + row.autoComplete + "," + row.main + "," + row.hidden + "," +
                  row.condition + "," + row.stars + "," + row.skip + "\n";
        // The text before the first comma is the aim's code, the rest its own columns:
        // "merge,yarn_1,false,2" gives the code merge and the cells yarn_1, false, 2. Without a
        // comma, as in "heal_all", the whole text is the code.
        const auto comma = aim.find(',');
        aims += name + "," + aim.substr(0, comma) + ",text,yarn_1,,,," +
                (comma == aim.npos ? "" : aim.substr(comma + 1)) + ",,\n"; // empty cells have their defaults
        WriteQuests();
    }
    // An overload, because the member initializers of Row can't be used in a default argument
    // before QuestTest is complete.
    void Quest(const std::string& name, const std::string& aim) { Quest(name, aim, {}); }
    void WriteQuests() const {
        // The path holds the level's name, so a test that changes level has to do it before its
        // first Quest.
        const std::string board = "Levels/" + level + "/";
        Table(board + "quests", quests);
        Table(board + "quest_aims", aims);
        Table(board + "quest_marks", marks);
    }

    // Cats live from now on; this is one of them.
    Cat& Bring(const char* cat, CellCoords cell) {
        if (!agents) agents = std::make_unique<WorldAgents>(*world);
        return AddCat(cat, cell);
    }

    // Looks among all open quests, the player's own included, while Running lists the level's
    // alone. Null once a quest is completed.
    QuestPointer Find(std::string_view name) const {
        for (const QuestPointer& quest : WorldQuests::Instance().Quests())
            if (quest->Name == name) return quest;
        return nullptr;
    }
    // -1 tells a quest that isn't there from one that stands at 0.
    int CountOf(std::string_view quest) const {
        const QuestPointer found = Find(quest);
        return found ? AimCounting::GetCount(*found->Aims[0]) : -1;
    }
    std::string Running() const {
        std::string names;
        for (const QuestPointer& quest : save->State().Quests)
            names += (names.empty() ? "" : " ") + quest->Name;
        return names;
    }
    int Coins() const { return Player().Money->GetMoneyValue(MoneyName::COINS); }
    // The game is killed now: what is saved is what there is, of the player, too.
    void KillAndReload() {
        // Both saves come first. The agents were made from the world, so they go before Close, and
        // the player is loaded before Open so that the level meets the saved one. Quest pointers
        // from before belong to the old state: call Find again afterwards.
        ASSERT_TRUE(PlayerPersistence::Instance().SaveAsync().Result());
        ASSERT_TRUE(save->SaveAsync().Result());
        agents.reset();
        Close();
        PlayerPersistence::Instance().LoadAsync().Result();
        Open();
    }
};

} // namespace Purrfold
