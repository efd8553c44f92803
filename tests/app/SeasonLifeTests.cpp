// A whole season on a moved clock: played, skipped, claimed and bought, with the game killed after each step.
#include "SeasonGame.h"
#include "agents/WorldCats.h"
#include "data/formats/StuffKinds.h"
#include "liveops/season/SeasonQuest.h"
#include "quests/QuestEnding.h"

namespace Purrfold {
namespace {

using Day = SeasonGame::Day;

struct Holdings {
    int coins = 0, gems = 0, chests = 0, flowers = 0;
    bool operator==(const Holdings&) const = default;
};
std::ostream& operator<<(std::ostream& out, const Holdings& h) {
    return out << h.coins << " coins, " << h.gems << " gems, " << h.chests << " chests, " << h.flowers
               << " flowers";
}

// The season's things, wherever they are: owed, in a bubble, or on the board.
int CountThings(std::string_view name) {
    int count = 0;
    for (const StuffPointer& owed : Player().OwedToCamp)
        if (const auto item = As<StuffItem>(owed); item && item->Name == name) count += item->GetCount();
    const World* world = World::Find();
    if (!world) return count;
    for (const BoardItem* item : world->board.Items())
        count += item->Name() == name;
    for (const auto& bubble : world->levelState.Bubbles)
        for (const BubbleItemData& item : bubble->Items)
            if (item.Name == name) count += std::max(1, item.Amount);
    return count;
}
Holdings Count() {
    return {SeasonGame::Coins(), SeasonGame::Gems(), CountThings("chest_2"), CountThings("flower_4")};
}

class SeasonLife : public testing::Test {
protected:
    // Another start, and the game is killed after it.
    void Live(Day day, const std::function<void(SeasonGame&)>& step) {
        SeasonGame game(day, _hasBegun ? _folder.path : std::filesystem::path());
        game.CloseWindows();
        if (has) EXPECT_EQ(Count(), *has) << "after the start";
        _hasBegun = true;
        step(game);
        game.Play(1);
        if (has) EXPECT_EQ(Count(), *has);
        game.Save();
        game.LeaveIn(_folder.path);
    }
    static void Open(SeasonGame& game) {
        OpenSeason();
        game.Play(2);
    }
    // No other quest hears of it.
    static void Finish(SeasonGame& game) {
        QuestEnding::Finish(SeasonGame::Season().Quests.at(0));
        game.Play(0.5);
    }
    static void ClaimTwice(SeasonGame& game, int quest, const char* track) {
        Object& claim = game.Step(quest).NeedChild(track).NeedChild("Claim");
        game.Tap(claim);
        game.Tap(claim);
    }

    std::optional<Holdings> has; // none yet: presents of the first days still arrive

private:
    TestFolder _folder;
    bool _hasBegun = false;
};

TEST_F(SeasonLife, GivesEachRewardOnceAndTakesEachPriceOnce) {
    Live(Day::Second, [](SeasonGame&) { // cats at work may finish another quest meanwhile
        WorldCats& cats = *WorldCats::Find();
        while (!cats.All().empty())
            cats.RemoveCat(*cats.All().back()->state);
        Player().SetCatPower(40); // each of them had some, and the calendar asks for it
    });
    Live(Day::Second, [&](SeasonGame& game) {
        Player().Money->SetMoneyValue(MoneyName::COINS, 0);
        has = Count();
        Finish(game);
        EXPECT_EQ(SeasonGame::Winter().Quests.front()->Status, QuestStatus::FINISHED);
    });
    Live(Day::Second, [&](SeasonGame& game) {
        Open(game); // that completes it
        EXPECT_TRUE(SeasonGame::Winter().FinishedQuests.Contains("winter_2026_1"));
        EXPECT_TRUE(SeasonGame::Winter().Quests.empty()); // the next one has its day
    });
    Live(Day::Second, [&](SeasonGame& game) {
        Open(game);
        ClaimTwice(game, 1, "Free");
        has->coins += 100;
    });
    Live(Day::Tenth, [&](SeasonGame& game) {
        Open(game);
        game.Tap("SeasonWindow/Window/Body/Left/Quest/Skip");
        game.Play(1);
        game.Tap("MessageWindow/Window/Buttons/Yes");
        game.Tap("MessageWindow/Window/Buttons/Yes");
        game.Play(1);
        has->gems -= 14;
    });
    Live(Day::Tenth, [&](SeasonGame& game) {
        Open(game);
        game.Tap("SeasonWindow/Window/Body/Left/Pass");
        game.Play(1.5);
        game.Tap("SeasonShowcaseWindow/Window/Body/Gold/Buy");
        game.Tap("SeasonShowcaseWindow/Window/Body/Gold/Buy");
        game.Play(1);
        game.Tap("PretendPaymentWindow/Window/Buttons/Pay");
        game.Play(3);
        has->gems += 100;
        has->coins += 2500;
    });
    Live(Day::Tenth, [&](SeasonGame& game) {
        EXPECT_EQ(SeasonGame::Winter().SeasonSubsType(), SeasonSubscriptionType::GOLD);
        Open(game);
        ClaimTwice(game, 1, "Gold");
        ClaimTwice(game, 2, "Gold");
        has->gems += 10;
        has->chests += 1;
    });
    // A clock that is set back: autumn runs again, and winter waits.
    Live(Day::Before, [&](SeasonGame&) { EXPECT_EQ(SeasonGame::Season().Name, "autumn_2026"); });
    has->flowers += 1; // the third day of the calendar
    Live(Day::Twentieth, [&](SeasonGame& game) {
        EXPECT_EQ(&SeasonGame::Season(), &SeasonGame::Winter());
        Finish(game);
        Open(game);
        EXPECT_TRUE(SeasonGame::Winter().FinishedQuests.Contains("winter_2026_3"));
    });
    // Nothing was claimed of the third quest, nor the flower of the second. That comes home by itself.
    constexpr int fourthDayOfCalendar = 2;
    has->gems += 3 + fourthDayOfCalendar;
    has->coins += 500;
    has->flowers += 1;
    Live(Day::After, [](SeasonGame&) {}); // he quits before he is told
    Live(Day::After, [](SeasonGame& game) { EXPECT_TRUE(game.WaitForNews("SeasonEndWindow")); });
    Live(Day::After, [](SeasonGame&) { EXPECT_FALSE(SeasonGame::Winter().IsEndToTell); });
    Live(Day::Twentieth, [&](SeasonGame& game) { // back once more
        Open(game);
        ClaimTwice(game, 3, "Free");
        ClaimTwice(game, 2, "Free");
    });
    has->chests += 1; // the fifth day of the calendar
    Live(Day::After, [](SeasonGame&) { EXPECT_EQ(SeasonGame::Season().Name, "spring_2027"); });
}

} // namespace
} // namespace Purrfold
