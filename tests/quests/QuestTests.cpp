/*
 * Follows quests through their whole life: being offered, counting, finishing, paying, being
 * claimed and giving way to the next. Tests write tables, open a board with Play and then act on
 * it or report progress directly. Many set a status or a value by hand and call KillAndReload, to
 * show that the opening makes up for what was cut off, and does so once. A table of cases at the
 * end pairs kinds of aims with the act that reaches them.
 */
#include "quests/QuestTest.h"

#include "data/catalogue/QuestAims.h"
#include "data/formats/StuffKinds.h"
#include "engine/files/Preferences.h"
#include "quests/QuestTimes.h"
#include "state/events/EventStateList.h"

namespace Purrfold {

namespace {

struct Quests : QuestTest {};

// Moving the yarn at column 3 to column 2 puts three side by side, which merge into a yarn_2. Most
// tests use this drag as their one step.
const Rows ThreeYarns = {"yarn_1 yarn_1 . yarn_1 . .", ". . . . . ."};

} // namespace

TEST_F(Quests, AChainSurvivesAKillBetweenAnyTwoSteps) {
    Quest("first", "merge,yarn_1,false,1", {.group = "chain", .rewards = "coins_10"});
    // Both are in one group, so this one waits until the first has been claimed.
    Quest("second", "have,yarn_2,1", {.group = "chain", .rewards = "coins_25", .autoComplete = "true"});
    Play(ThreeYarns);
    const int before = Coins();
    KillAndReload();
    EXPECT_EQ(Running(), "first");
    ASSERT_EQ(Drag({3, 0}, {2, 0}), Refusal::None);
    // Without autoComplete the quest stays in the list as FINISHED until the claim, but its reward
    // is paid already.
    EXPECT_EQ(Find("first")->Status, QuestStatus::FINISHED);
    EXPECT_EQ(Coins(), before + 10);

    KillAndReload(); // it waits to be claimed, and has paid
    EXPECT_EQ(Coins(), before + 10);
    ASSERT_EQ(Find("first")->Status, QuestStatus::FINISHED);
    const QuestPointer first = Find("first");
    EXPECT_TRUE(QuestEnding::Claim(first).Result());
    // The quest is closed by now, so a second claim on the same pointer is refused and pays
    // nothing.
    EXPECT_FALSE(QuestEnding::Claim(first).Result());
    // What the second asks for lay there already.
    EXPECT_EQ(completed, (std::vector<std::string>{"second", "first"}));
    // 10 from the first and 25 from the second, which was finished, paid and completed within the
    // claim of the first; that is why its name comes before the other.
    EXPECT_EQ(Coins(), before + 35);

    KillAndReload();
    EXPECT_EQ(Running(), "");
    EXPECT_EQ(Coins(), before + 35);
}

TEST_F(Quests, AnAimThatANewTableWidensToATagKeepsItsCount) {
    Quest("wider", "merge,yarn_1,false,2");
    Play(ThreeYarns);
    ASSERT_EQ(Drag({3, 0}, {2, 0}), Refusal::None);
    // A copy, so that the change of the aims doesn't reach the quest that is running.
    QuestData wider = *Find("wider")->Proto;
    auto aim = std::make_shared<QuestAimItemTagBase>();
    aim->Code = "merge_tag";
    aim->Count = 2;
    wider.Aims = {aim};
    QuestState saved = *Find("wider");
    // Copying the state copies pointers to the same aims. A new aim state is made, or Bind would
    // change the aim of the running quest as well.
    saved.Aims = {std::make_shared<QuestAimState>(*saved.Aims[0])};
    AimCounting::Bind(saved, wider);
    EXPECT_EQ(saved.Aims[0]->TypeCode, "merge_tag");
    // The one merge from before still counts under the new code: 1 of 2.
    EXPECT_EQ(AimCounting::GetCount(*saved.Aims[0]), 1);
}

TEST_F(Quests, ARewardThatWasCutOffIsPaidLater) {
    Quest("waits", "merge,yarn_1,false,1", {.rewards = "coins_10"});
    Quest("ends", "merge,yarn_1,false,1", {.rewards = "coins_25", .autoComplete = "true"});
    Play(ThreeYarns);
    for (const QuestPointer& quest : save->State().Quests)
        quest->Status = QuestStatus::FINISHED; // the game died before it paid
    const int before = Coins();
    KillAndReload();
    // Both rewards are made up for at the opening, 10 and 25. The one with autoComplete then
    // leaves the list, the other stays for its claim.
    EXPECT_EQ(Coins(), before + 35);
    EXPECT_EQ(Running(), "waits");
    // A second start finds the reward marked as paid and adds nothing.
    KillAndReload();
    EXPECT_EQ(Coins(), before + 35);
}

TEST_F(Quests, TheMainQuestWinsTheLevel) {
    Quest("main", "merge,yarn_1,false,1", {.autoComplete = "true", .main = "true"});
    Play(ThreeYarns);
    ASSERT_EQ(Drag({3, 0}, {2, 0}), Refusal::None);
    // No claim is needed here: autoComplete closes the quest at the merge, and with it the level.
    EXPECT_TRUE(save->State().IsFinished);
}

TEST_F(Quests, AreOfferedByTheirRules) {
    // Two quests may run at a time, and hidden ones don't take up a place, as the next check
    // shows.
    Table("Levels/" + level + "/level", "key,value,value_2\ncenter,1,1\nmax_quests,2,-\n");
    Quest("a", "merge,yarn_1");
    Quest("g1", "merge,yarn_1", {.group = "g"});
    Quest("b", "merge,yarn_1");
    Quest("g2", "merge,yarn_1", {.group = "g", .autoGive = "false"});
    Quest("secret", "merge,yarn_1", {.hidden = "true"});
    Quest("stars", "merge,yarn_1", {.hidden = "true", .stars = "10"});
    Play(ThreeYarns);
    // a and g1 fill the two places and b has to wait. The secret one comes on top of them; the one
    // for stars still lacks its 10.
    EXPECT_EQ(Running(), "a g1 secret");
    const auto finish = [&](const char* name) {
        // Sets the status by hand, since this test is about what follows a claim and not about
        // reaching the aim.
        Find(name)->Status = QuestStatus::FINISHED;
        EXPECT_TRUE(QuestEnding::Claim(Find(name)).Result()) << name;
    };
    finish("g1"); // the next of its group takes its place
    // g2 goes before b, though b stands earlier in the table and g2 has autoGive off: a place won
    // by a group stays with it.
    EXPECT_EQ(Running(), "a secret g2");
    Player().SetStarCount(10);
    finish("g2"); // and the last one leaves it to others
    // The group has nothing left, so b gets the place. The quest for stars appears too, because
    // the 10 stars were there before the claim.
    EXPECT_EQ(Running(), "a secret b stars");
}

TEST_F(Quests, SkippingIsPaidOnce) {
    Quest("long", "merge,yarn_1,false,9", {.rewards = "coins_10", .skip = "gems:5"});
    Play(ThreeYarns);
    MoneyState& wallet = *Player().Money;
    const QuestPointer quest = Find("long");
    EXPECT_EQ(QuestEnding::SkipQuest(quest).Result(), QuestEnding::Skip::NotEnoughMoney);
    wallet.SetMoneyValue(MoneyName::GEMS, 20);
    // The gems are there by now, so this refusal comes from the setting and not from the price.
    SettingsPreset::GameSettings().purchases = false;
    EXPECT_EQ(QuestEnding::SkipQuest(quest).Result(), QuestEnding::Skip::SpendingIsOff);
    SettingsPreset::GameSettings().purchases = true;
    save->State().SetTimeout(-1);
    EXPECT_EQ(QuestEnding::SkipQuest(quest).Result(), QuestEnding::Skip::TooLate);
    // Takes back the -1 of the step before, which stands for a level whose time has run out.
    save->State().SetTimeout(0);
    // Three refusals, and none of them has cost a gem.
    EXPECT_EQ(wallet.GetMoneyValue(MoneyName::GEMS), 20);

    EXPECT_EQ(QuestEnding::SkipQuest(quest).Result(), QuestEnding::Skip::Skipped);
    EXPECT_EQ(QuestEnding::SkipQuest(quest).Result(), QuestEnding::Skip::TooLate);
    // Paid once, 20 - 5 = 15: the second call finds the quest closed and is refused before it
    // takes anything.
    EXPECT_EQ(wallet.GetMoneyValue(MoneyName::GEMS), 15);
    EXPECT_EQ(completed, std::vector<std::string>{"long"});
}

// Cats work on while the player thinks about more time.
TEST_F(Quests, WhatWasReachedAfterTheTimeCountsWithMoreTime) {
    Quest("late", "merge,yarn_1", {.rewards = "coins_10", .autoComplete = "true"});
    Play(ThreeYarns);
    save->State().SetTimeout(-1);
    WorldQuests::Instance().ProgressAim("merge", {std::string("yarn_1")});
    EXPECT_EQ(finished, std::vector<std::string>{"late"});
    // Out of time, the quest is finished but isn't completed, even with autoComplete.
    EXPECT_TRUE(completed.empty());
    save->State().SetTimeout(30);
    // More time is enough to complete it, without another report; finished isn't told a second
    // time.
    EXPECT_EQ(completed, std::vector<std::string>{"late"});
    EXPECT_EQ(finished.size(), 1u);
}

// Its key is used up: nobody could do it again.
TEST_F(Quests, AGateThatWasOpenedTooEarlyCounts) {
    Quest("first", "quest_info,-", {.group = "g", .autoComplete = "true"});
    // Second in its group, so it has not begun when the drag below opens the gate.
    Quest("gate", "unlock_key_clouds,2,1", {.group = "g", .autoComplete = "true"});
    Play({"key_1 . ak2:key_1 l2:yarn_1"});
    ASSERT_EQ(Drag({0, 0}, {2, 0}), Refusal::None);
    EXPECT_TRUE(completed.empty());
    WorldQuests::Instance().ProgressAim("quest_info", {std::string("first")});
    // The report completes the first quest, the gate begins in its place, finds the clouds open
    // already and completes as well.
    EXPECT_EQ(completed.size(), 2u);
}

TEST_F(Quests, WhatIsReachedAlreadyCountsAtOnce) {
    Quest("land", "heal_all", {.autoComplete = "true"});
    Quest("strength", "cat_power,50", {.autoComplete = "true"});
    // One below the goal of 50, so that nothing is reached at the start.
    Player().SetCatPower(49);
    Play({"yarn_1 d1"});
    EXPECT_TRUE(completed.empty());
    // This alone completes nothing: land comes first in the list below, so the strength was
    // counted at the reload.
    Player().SetCatPower(50);
    // Writes the healed cell straight into the state, past the code that heals and reports, so
    // that just the opening can notice it.
    save->State().FieldMatrix.At(1, 0).SetDeadCount(0);
    save->State().FieldMatrix.At(1, 0).AddFlag(FieldStatus::ALIVE); // as it was saved before its quest began
    KillAndReload();
    EXPECT_EQ(completed, (std::vector<std::string>{"land", "strength"}));
}

TEST_F(Quests, RememberWhenTheyBegan) {
    Service<Preferences>().Set("quest_time_map", "q1:100;broken;q2:250");
    auto& times = Service<QuestTimes>();
    EXPECT_EQ(times.Get("q1"), 100);
    EXPECT_EQ(times.Get("q2"), 250);
    // An entry without a colon is passed over, and the entries after it are still read.
    EXPECT_EQ(times.Get("broken"), -1);
    times.Remove("q1");
    // The text is written anew from the entries that were understood, so the broken one is gone
    // too.
    EXPECT_EQ(Service<Preferences>().GetText("quest_time_map"), "q2:250");
    EXPECT_EQ(times.TakeDuration("q2"), NowSeconds() - 250);
    // Taking the duration also removes the entry, and with the last entry the whole preference
    // goes.
    EXPECT_FALSE(Service<Preferences>().Has("quest_time_map"));
    Wait(7);
    EXPECT_EQ(times.TakeDuration("q2"), 7); // since the game began
}

TEST_F(Quests, AGroupWaitsForTheConditionOfItsNext) {
    Quest("first", "merge,yarn_1", {.group = "g", .autoComplete = "true"});
    Quest("later", "merge,yarn_2", {.group = "g", .autoGive = "false", .condition = "user.cat_power>500"});
    Quest("other", "tap,yarn_2");
    Play(ThreeYarns);
    ASSERT_EQ(Drag({3, 0}, {2, 0}), Refusal::None);
    // The condition asks for more than 500, so the group gives nothing for now, and the quest
    // outside it runs alone.
    EXPECT_EQ(Running(), "other");
    Player().SetCatPower(600);
    KillAndReload();
    // With 600 the condition holds when the level opens again, and the quest comes in behind the
    // one that was running.
    EXPECT_EQ(Running(), "other later");
}

TEST_F(Quests, WhatCannotBeGivenItsOwnWayComesAnother) {
    // The quotes keep the line break inside one cell, which makes two rewards of it.
    Quest("q", "merge,yarn_1", {.rewards = "\"coins_10\nopen_chest_1\""}); // there is no chest to open
    Play(ThreeYarns);
    const int before = Coins();
    ASSERT_EQ(Drag({3, 0}, {2, 0}), Refusal::None);
    const int after = Coins();
    // The 10 coins and at least 5 more in place of the chest; the bound leaves the exact amount
    // open.
    EXPECT_GE(after, before + 10 + 5);
    // The mark that goes into the save: with it the reload below pays nothing again.
    EXPECT_TRUE(Find("q")->RewardCharged);
    KillAndReload();
    EXPECT_EQ(Coins(), after);
}

TEST_F(Quests, AFinishThatWasCutOffIsToldAndCountedOnce) {
    Quest("q", "merge,yarn_1", {.rewards = "coins_10"});
    Play(ThreeYarns);
    Find("q")->Status = QuestStatus::FINISHED; // the game died before anybody heard of it
    // The first start makes up for the lost signal and the counter; the second one has to leave
    // both as they are.
    for (int start = 0; start < 2; ++start) {
        KillAndReload();
        EXPECT_EQ(finished, std::vector<std::string>{"q"});
        EXPECT_EQ(Player().Counters.GetCounterValue("q"), 1);
    }
}

TEST_F(Quests, AWonLevelCountsWhenTheCampOpens) {
    level = "Camp";
    // Set before the board opens, since the opening of the camp is what counts the waiting levels.
    Player().PendingFinishedLevels = {"level_1", "level_2"};
    Quest("one", "level,level_2,1", {.autoComplete = "true"});
    // With "-" both waiting levels count, which makes the 2; the quest above takes level_2 alone.
    Quest("any", "level,-,2", {.autoComplete = "true"});
    Play(ThreeYarns);
    EXPECT_EQ(completed, (std::vector<std::string>{"one", "any"}));
}

TEST_F(Quests, ALevelIsWonWhileTheCampThatAsksForItIsClosed) {
    level = "Camp";
    Quest("win", "level,level_2,1", {.autoComplete = "true"});
    Play(ThreeYarns);
    Player().PendingFinishedLevels = {"level_2"};
    // The camp was open before the level was won, so the win has to come through the player's save
    // and count at this opening.
    KillAndReload();
    EXPECT_EQ(completed, std::vector<std::string>{"win"});
}

TEST_F(Quests, WhatThePlayerIsToHaveCountsAtHomeOnly) {
    // The player's own quests lie in tables outside Levels/, which is why Quest() and its level
    // path aren't used here.
    Table("quests", "own,-,t,t,yarn_1,-,own,-,-,true\n");
    Table("quest_aims", "own,have,t,yarn_1,,,,yarn_2,1\n");
    Table("quest_marks", "");
    StartSettings();
    WorldQuests::Instance().OpenPlayerQuests();
    Play(ThreeYarns);
    ASSERT_EQ(Drag({3, 0}, {2, 0}), Refusal::None);
    EXPECT_EQ(CountItems()["yarn_2"], 1);
    // The yarn_2 does lie on the board, but this is level_2 and not the camp.
    EXPECT_EQ(CountOf("own"), 0);
    Close();
    level = "Camp";
    // In the camp an item that lies there at the opening is enough; no merge is needed.
    Play({"yarn_2 ."});
    EXPECT_EQ(finished, std::vector<std::string>{"own"});
}

TEST_F(Quests, ASoldWonderCostsNoCoinsAndIsMadeAnew) {
    Table("quests", "own,-,t,t,yarn_1,-,own,-,-,true\n");
    // Asks for 2 while the board never has more than one wonder, so the quest stays open and its
    // count can be seen to fall and rise.
    Table("quest_aims", "own,have_tag,t,yarn_1,,,,Wonders,2\n");
    Table("quest_marks", "");
    level = "Camp";
    StartSettings();
    WorldQuests::Instance().OpenPlayerQuests();
    Play({"a:wonder_ship . . .", ". . . .", "flower_9 flower_9 flower_9 ."});
    // The purse is set up after Play, because its size comes from what stands on the board.
    MaxMoney::Instance().InitLevelValues(save->State());
    MaxMoney::Instance().Listen(save->State());
    player.Money->SetMoneyValue(MoneyName::COINS, 4000); // which only the wonder's purse can hold
    ASSERT_EQ(CountOf("own"), 1);
    EXPECT_EQ(world->items.Sell(ItemAt({0, 0})), Refusal::None);
    // The sale brings 1000 on top of the 4000. If the purse shrank first, part of the sum would be
    // cut off.
    EXPECT_EQ(Coins(), 5000) << "paid before the purse shrinks, and kept";
    EXPECT_EQ(CountOf("own"), 0);
    // The three lie side by side from the start, but it takes a drag to merge them.
    ASSERT_EQ(Drag({0, 2}, {1, 2}), Refusal::None);
    world->merging.FinishAll();
    EXPECT_EQ(CountOf("own"), 1);
}

TEST_F(Quests, QuestsCountQuests) {
    Quest("small", "merge,yarn_1", {.autoComplete = "true"});
    Quest("secret", "merge,yarn_1", {.autoComplete = "true", .hidden = "true"});
    // One merge completes both quests above. The goal of 2 keeps this one open, so that its count
    // can still be read.
    Quest("great", "quests_complete,-,2,LEVEL");
    Play(ThreeYarns);
    ASSERT_EQ(Drag({3, 0}, {2, 0}), Refusal::None);
    EXPECT_EQ(CountOf("great"), 1); // the hidden one is none
}

// ---- Aims

TEST_F(Quests, ASavedAimIsFoundByItsKind) {
    // Two aims in one quoted cell, with a line break between them, tap before merge.
    quests = "q,-,t,t,yarn_1,-,\"tap\nmerge\",-,-,true\n";
    aims = "tap,tap,t,yarn_1,,,,yarn_1,false,5\nmerge,merge,t,yarn_1,,,,yarn_1,false,5\n";
    WriteQuests();
    Play(ThreeYarns);
    WorldQuests::Instance().ProgressAim("merge", {"yarn_1"});
    auto& saved =
        Find("q")->Aims; // as an older game had it: in another order, and with an aim that is no more
    // The list on the right is built in full before it is assigned, so saved[1] is still the merge
    // aim with its count of 1.
    saved = {saved[1], std::make_shared<QuestAimState>()};
    saved[1]->TypeCode = "heal";
    KillAndReload();
    // Taken anew, since the reload replaced the quest. The aims are back in the order of the
    // table: tap at 0, merge with its 1, and the heal that the table doesn't know is dropped.
    const auto& now = Find("q")->Aims;
    ASSERT_EQ(now.size(), 2u);
    EXPECT_EQ(now[0]->Count, 0);
    EXPECT_EQ(now[1]->Count, 1);
}

TEST_F(Quests, CountersCountAlongAndBefore) {
    quests = "q,-,t,t,yarn_1,-,q,-,-,true\n";
    // The sixth cell names a counter that goes up with the aim, the seventh one whose value the
    // aim begins with.
    aims = "q,tap,t,yarn_1,-,user.taps,user.seen,yarn_1,false,5\n";
    WriteQuests();
    Player().Counters.SetValue("seen", 2);
    Play(ThreeYarns);
    // Begins at the 2 that the counter held when the quest was given.
    EXPECT_EQ(CountOf("q"), 2);
    WorldQuests::Instance().ProgressAim("tap", {"yarn_1"});
    Player().Counters.SetValue("seen", 9); // too late: it has begun
    KillAndReload();
    EXPECT_EQ(CountOf("q"), 3);
    WorldQuests::Instance().ProgressAim("tap", {"yarn_1"});
    WorldQuests::Instance().ProgressAim("tap", {"yarn_1"});
    WorldQuests::Instance().ProgressAim("tap", {"yarn_1"});
    EXPECT_EQ(finished, std::vector<std::string>{"q"});
    // 2 from the start and 3 taps make the 5. The fourth report comes after the finish and raises
    // neither the aim nor the counter.
    EXPECT_EQ(Player().Counters.GetCounterValue("taps"), 3);
}

namespace {

struct AimCase {
    const char* aim; // code and its own columns
    Rows board;
    // Empty if the aim has to be reached by the opening alone.
    std::function<void(Quests&)> act;
};
// GoogleTest finds this by its name and prints the aim in its messages, instead of the bytes of
// the struct.
void PrintTo(const AimCase& one, std::ostream* out) {
    *out << one.aim;
}
// Tells the quests directly, for acts that this board has no part for.
void Report(const std::string& code, const AimParameters& parameters = {}) {
    Service<QuestReports>().ProgressAim(code, parameters);
}
void MergeThree(Quests& t) {
    EXPECT_EQ(t.Drag({3, 0}, {2, 0}), Refusal::None);
}
// Fills the gap at column 4, so that five yarns lie in a row and merge at once.
void MergeFive(Quests& t) {
    EXPECT_EQ(t.Drag({5, 0}, {4, 0}), Refusal::None);
}
void DefeatSlime(Quests&) {
    EnemyState::Create("slime_green", EnemyStatus::ATTACK_TARGET, {}, 1)->ProceedRemove();
}
const Rows aroundABush = {"a:bush . . . .", ". . . . .", ". . . . ."};
void CollectBerries(Quests& t) {
    t.Bring("tabby_1", {4, 2});
    // Nobody sends the cat: it finds the bush by itself, and time runs until the quest is
    // completed.
    EXPECT_TRUE(t.LiveUntil([&] { return !t.completed.empty(); }));
}
void CarryACatOntoTheBush(Quests& t) {
    Cat& cat = t.Bring("tabby_1", {4, 2});
    // The cat has to be standing before it is lifted, or its walk would mix with the drag.
    t.Live(2.5); // it has arrived
    cat.held = MiddleOf({0, 0});
    cat.behavior.Send("Drag");
    t.Live(1);
    // Letting go is what drops the cat on the bush; the second after it gives the behavior time to
    // notice.
    cat.held.reset();
    t.Live(1);
}
void WinFestivalPoints(Quests&) {
    Player().SetStarCount(100);
    Player().SetCatPower(100);
    // Stars and cat power are set before Init, after which an event has to be there; the check
    // below guards the reading of the first one.
    Player().Init();
    ASSERT_FALSE(Player().EventStates->IsEmpty());
    const auto event = *Player().EventStates->begin();
    WorldRewards::Instance().GiveStuff(std::make_shared<StuffEventPoint>(event->Name, 5), RewardSource::TAP);
}
const Rows five = {"yarn_1 yarn_1 yarn_1 yarn_1 . yarn_1", ". . . . . ."};
// The dead cell lies right below the yarns, so that the merge beside it heals it.
const Rows dead = {"yarn_1 yarn_1 . yarn_1", "d1 . . ."};

// The real act of each kind, where the board has one; else the report of the part that has.
const AimCase aimCases[] = {
    {"merge,yarn_1", ThreeYarns, MergeThree},
    {"merge_tag,yarn", ThreeYarns, MergeThree},
    {"merge5,yarn_1", five, MergeFive},
    {"merge5_tag,yarn", five, MergeFive},
    {"item,yarn_2", ThreeYarns, MergeThree},
    {"item_tag,yarn", ThreeYarns, MergeThree},
    {"have,yarn_2", ThreeYarns, MergeThree},
    {"have_tag,yarn,4",
     {"yarn_1 yarn_1 yarn_1 ."},
     [](auto& t) {
         // Three yarns count from the opening, and this fourth one fills the last free cell and
         // reaches the goal.
         WorldRewards::Instance().GiveItemNow("yarn_1", nullptr, {});
         EXPECT_EQ(t.CountOf("q"), -1); // it has completed
     }},
    {"have_type,yarn,1", ThreeYarns, {}},
    {"no_room", {"yarn_1 ."}, [](auto&) { WorldRewards::Instance().GiveItemNow("wood_1", nullptr, {}); }},
    {"tap,yarn_1", ThreeYarns,
     [](auto& t) {
         t.world->items.Tap(t.ItemAt({0, 0}));
     }},
    {"tap_tag,yarn", ThreeYarns,
     [](auto& t) {
         t.world->items.Tap(t.ItemAt({0, 0}));
     }},
    {"double_tap,yarn_1", ThreeYarns, [](auto&) { Report("double_tap", {"yarn_1"}); }},
    {"heal,1", dead,
     [](auto& t) {
         t.world->deadLand.HealAround({0, 1}, 5, RewardSource::TAP);
     }},
    {"heal_all", dead,
     [](auto& t) {
         t.world->deadLand.HealAround({0, 1}, 5, RewardSource::TAP);
     }},
    {"heal_field,1", dead, MergeThree},
    {"heal_field_by_merge,1", dead, MergeThree},
    {"points,5", ThreeYarns,
     [](auto&) { WorldRewards::Instance().GiveStuff(std::make_shared<StuffPoint>(5), RewardSource::TAP); }},
    {"die_collect,yarn_1", ThreeYarns,
     [](auto& t) {
         t.world->board.Remove(t.ItemAt({0, 0}), ItemRemoveSource::COLLECT);
     }},
    {"die_collect_tag,yarn", ThreeYarns,
     [](auto& t) {
         // Another source than in the case above: an item that a cat destroys counts as collected
         // too.
         t.world->board.Remove(t.ItemAt({0, 0}), ItemRemoveSource::DESTROYBYCAT);
     }},
    {"die_timeout,yarn_1", ThreeYarns,
     [](auto& t) {
         t.world->board.Remove(t.ItemAt({0, 0}), ItemRemoveSource::TIMEOUT);
     }},
    {"die_timeout_tag,yarn", ThreeYarns,
     [](auto& t) {
         t.world->board.Remove(t.ItemAt({0, 0}), ItemRemoveSource::TIMEOUT);
     }},
    {"die_dead_merge,yarn_1", ThreeYarns,
     [](auto& t) {
         t.world->board.Remove(t.ItemAt({0, 0}), ItemRemoveSource::DEADMERGE);
     }},
    {"die_dead_merge_tag,yarn", ThreeYarns,
     [](auto& t) {
         t.world->board.Remove(t.ItemAt({0, 0}), ItemRemoveSource::DEADMERGE);
     }},
    {"reveal,0,1",
     {"yarn_1 c1"},
     [](auto& t) {
         // The power has to be there before the tap, or the cloud would stay closed.
         Player().SetCatPower(1000);
         t.world->clouds.Tap(t.world->clouds.RegionAt({1, 0}));
     }},
    {"cat_power,50", ThreeYarns, [](auto&) { Player().IncreaseCatPower(60); }},
    {"money_cap,coins,1", ThreeYarns,
     [](auto&) { Player().Money->SetMoneyValue(MoneyName::COINS, 1'000'000); }},
    {"resource_count,coins,2,10", ThreeYarns,
     [](auto&) { Player().Money->SetMoneyValue(MoneyName::COINS, 3); }},
    {"resource_count,coins,3,0", ThreeYarns,
     [](auto& t) {
         EXPECT_EQ(t.CountOf("q"), 0); // not at its beginning
         Player().Money->SetMoneyValue(MoneyName::COINS, 0);
     }},
    {"level,level_1,1", ThreeYarns, [](auto&) { Report("level", {"level_1"}); }},
    {"quests_complete,-,1,ANY", ThreeYarns, [](auto&) { Report("quests_complete", {QuestSource::DAILY}); }},
    {"quests_complete,-,1,PLAYER", ThreeYarns,
     [](auto& t) {
         // The source decides: a daily quest counts for ANY in the case above, but not for PLAYER.
         Report("quests_complete", {QuestSource::DAILY});
         EXPECT_EQ(t.CountOf("q"), 0);
         Report("quests_complete", {QuestSource::PLAYER});
     }},
    {"collect,bush", aroundABush, CollectBerries},
    {"collect_tag,Sources", aroundABush, CollectBerries},
    {"cat_drag_on,bush", aroundABush, CarryACatOntoTheBush},
    {"cat_drag_on_tag,Sources", aroundABush, CarryACatOntoTheBush},
    {"cat_sleep,1",
     {"house_2 . .", ". . ."},
     [](auto& t) {
         // Without stamina the cat goes to sleep in the house by itself.
         t.Bring("tabby_1", {2, 1}).state->SetStamina(0);
         EXPECT_TRUE(t.LiveUntil([&] { return !t.completed.empty(); }));
     }},
    {"item,cat_tabby_1", ThreeYarns,
     [](auto& t) {
         t.Bring("tabby_1", {2, 1});
     }},
    {"buy,tabby_1", ThreeYarns, [](auto&) { Report("buy", {"cat_tabby_1"}); }},
    {"buy_tag,a", ThreeYarns, [](auto&) { Report("buy_tag", {std::vector<std::string>{"a"}}); }},
    {"kill_enemies,slime_green", ThreeYarns, DefeatSlime},
    {"kill_enemies_tag,slime", ThreeYarns, DefeatSlime},
    {"dq_complete,1", ThreeYarns, [](auto&) { Report("dq_complete"); }},
    {"event_points,-,5", ThreeYarns, WinFestivalPoints},
    {"quest_info,-", ThreeYarns, [](auto&) { Report("quest_info", {"q"}); }},
    {"unlock_key_clouds,2,1",
     {"key_1 . ak2:key_1 l2:yarn_1"},
     [](auto& t) {
         EXPECT_EQ(t.Drag({0, 0}, {2, 0}), Refusal::None);
     }},
    {"days_without_payments,0", ThreeYarns, {}},
};

} // namespace

struct EachAim : Quests, testing::WithParamInterface<AimCase> {};

// Opens the board, checks that the aim isn't reached too early, then does the act and expects
// exactly one completed quest.
TEST_P(EachAim, IsReachedByItsAct) {
    Quest("q", GetParam().aim, {.autoComplete = "true"});
    Play(GetParam().board);
    // An empty std::function converts to false, which marks the aims that need no act.
    const bool isReachedAtOnce = !GetParam().act;
    // 1 or 0 from the flag. Without this check an aim that was reached by the opening would pass
    // as reached by its act.
    EXPECT_EQ(completed.size(), std::size_t(isReachedAtOnce));
    if (!isReachedAtOnce) GetParam().act(*this);
    EXPECT_EQ(completed, std::vector<std::string>{"q"});
}
INSTANTIATE_TEST_SUITE_P(Aims, EachAim, testing::ValuesIn(aimCases), [](const auto& one) {
    std::string name = one.param.aim;
    // GoogleTest takes letters, digits and underscores in these names, so "merge_tag,yarn" becomes
    // "merge_tag_yarn". Names have to differ, so two cases must not be alike but for their
    // punctuation.
    std::ranges::replace_if(
        name, [](char c) { return !std::isalnum(c); }, '_');
    return name;
});

TEST_F(Quests, AnyGreaterCountsTheSameKindFromItsLevelOn) {
    // The third column, true, lets higher levels count as well. The goal of 9 is out of reach, so
    // both quests stay open to be read.
    Quest("q", "merge,yarn_3,true,9");
    Quest("cat", "item,cat_tabby_2,true,9");
    Play(ThreeYarns);
    for (const char* name : {"yarn_2", "yarn_3", "yarn_5", "wood_5"})
        Report("merge", {name});
    for (const char* name : {"cat_tabby_1", "cat_tabby_2", "cat_tabby_3", "tabby_2"})
        Report("item", {name});
    // yarn_3 and yarn_5 count. yarn_2 is below the level asked for, and wood_5 is of another kind.
    EXPECT_EQ(CountOf("q"), 2);
    EXPECT_EQ(CountOf("cat"), 3); // with its prefix or without
}

} // namespace Purrfold
