/*
 * Plays festivals from their announcement until after their end, in a whole game whose clock the
 * tests move, and checks the windows, the player's holdings and the festival's own marks. A test
 * moves the clock first and then lets the game play, so that it can notice the new day.
 * FestivalLife carries one save folder through several games in a row, with Count taken in each to
 * show that a restart neither loses nor repeats anything. The test of kills copies the save folder
 * between disk steps, starts a game from each copy and leaves the sums to ExpectPaidAndGiven.
 */
#include "DiskSteps.h"
#include "FestivalGame.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "device/audio/MusicManager.h"
#include "engine/net/HttpClient.h"
#include "engine/ui/Label.h"
#include "liveops/events/EventAnnounceWindow.h"
#include "liveops/events/EventShopWindow.h"
#include "liveops/events/EventSpinWindow.h"
#include "liveops/events/EventWindow.h"
#include "liveops/events/WorldEvent.h"
#include "online/IOnlineService.h"
#include "shop/purchases/PretendPaymentWindow.h"
#include "state/events/EventEnding.h"
#include "state/money/MoneyState.h"
#include "state/outside/Purchases.h"
#include "state/save/Saves.h"
#include "ui/UIManager.h"

#include <atomic>
#include <fstream>
#include <mutex>

namespace Purrfold {
namespace {

using Day = FestivalGame::Day;

// Each phase as the player sees it: look at them in pictures/festival_*.
TEST(FestivalTest, EachPhaseIsSeenInThreeLanguages) {
    const std::pair<const char*, const char*> languages[]{
        {"English", "en"}, {"German", "de"}, {"Russian", "ru"}};
    // Each language gets a game of its own, begun anew on the day of the announcement. A failed
    // ASSERT leaves the whole test, so the languages after it are not played.
    for (const auto& [language, code] : languages) {
        const auto picture = [&](FestivalGame& game, const std::string& phase) {
            game.SavePicture("festival_" + phase + "_" + code);
        };
        FestivalGame game(Day::Announced);
        Service<ITranslateManager>().SetCulture(language);
        ASSERT_TRUE(game.Event());
        game.CloseAll();
        picture(game, "1_camp");
        game.Tap("Event");
        game.Play(2);
        EXPECT_TRUE(game.Open("EventAnnounceWindow"));
        picture(game, "2_announced");
        // The announcement is still open as the festival begins: the pass has to take its place
        // without a tap.
        game.MoveTo(Day::Begun);
        game.Play(3);
        EXPECT_FALSE(game.Open("EventAnnounceWindow"));
        ASSERT_TRUE(game.Open("EventBattlePassWindow"));
        picture(game, "3_pass");
        game.Tap("Book/Play");
        game.Play(2);
        game.Travel();
        ASSERT_TRUE(Service<Location>().IsEvent())
            << Service<Location>().Level() << int(Service<Location>().Scene);
        // What opens during these two seconds is closed as well, so that the picture shows the
        // bare island.
        game.CloseAll();
        game.Play(2);
        game.CloseAll();
        picture(game, "4_island");
        game.Tap("Entry");
        game.Play(2);
        EXPECT_TRUE(game.Open("EventQuestInfo"));
        picture(game, "4_quest");
        game.CloseAll();
        game.Event()->SetProgress(1500);
        game.Play(4);
        ASSERT_TRUE(game.Open("EventBattlePassWindow"));
        picture(game, "5_rewards");
        game.CloseAll();
        game.MoveTo(Day::Over);
        game.Play(3);
        game.Travel();
        EXPECT_TRUE(Service<Location>().IsCamp());
        game.PassPeace();
        EXPECT_TRUE(game.Open("EventBattlePassWindow"));
        picture(game, "6_missed");
        Player().Money->SetMoneyValue(MoneyName::GEMS, 200);
        // The prices are 10, 9 and 10. The same button is tapped each time, so the window must
        // have moved on to the next missed reward by itself.
        for (const int gems : {190, 181, 171}) { // a hut, a bag, a cat's basket: each for its own price
            game.Tap("Book/Play");
            game.Play(1);
            game.AgreeToPay();
            EXPECT_EQ(game.Gems(), gems);
        }
        game.Tap("Book/Close");
        game.Play(2);
        // Closing the pass has led on to the spin, which costs 20 of these 100 gems once the
        // player agrees.
        Player().Money->SetMoneyValue(MoneyName::GEMS, 100);
        game.Tap("Buttons/Spin");
        game.Play(1);
        EXPECT_EQ(game.Gems(), 100) << "a stray tap costs nothing";
        game.AgreeToPay();
        EXPECT_EQ(game.Gems(), 80);
        game.Play(2);
        picture(game, "7_spin");
        game.Tap("Buttons/Collect");
        game.Play(2);
        EXPECT_FALSE(game.Event());
    }
}

TEST(FestivalTest, EachFestivalHasAnIslandAndATuneOfItsOwn) {
    std::set<std::string> islands, tunes;
    for (const char* name : {"party_2026_25", "lanterns_2026_26", "snow_2027_1"}) {
        FestivalGame game(Day::Begun, {}, name);
        game.CloseAll();
        ASSERT_TRUE(Service<GameScene>().LoadEvent(game.Data().LevelName));
        game.Travel();
        game.CloseAll();
        game.SavePicture(std::string("festival_island_") + name);
        // insert() says false for a name that is there already, so two festivals that share a
        // level or a tune fail here.
        EXPECT_TRUE(islands.insert(Service<Location>().Level()).second);
        EXPECT_TRUE(tunes.insert(Service<MusicManager>().Track()).second) << Service<MusicManager>().Track();
        const Board& board = World::Find()->board;
        EXPECT_TRUE(std::ranges::any_of(board.Cells(), [&](CellCoords cell) {
            return !board.At(cell).KeyItem().empty() && board.At(cell).KeyItemGroup() == 1 &&
                   board.IsActive(cell);
        })) << "the first lesson: drop the right thing on its shadow";
        // Only the difference is checked, as the festival need not stand at zero by now.
        const int before = game.Event()->Progress();
        WorldRewards::Instance().GiveAtOnce({std::make_shared<StuffEventPoint>("here", 7)},
                                            RewardSource::MERGE);
        EXPECT_EQ(game.Event()->Progress(), before + 7);
    }
}

TEST(FestivalTest, PlainWindowsShowTheFreeTrackAlone) {
    FestivalGame game(Day::Begun);
    game.CloseAll();
    Player().SetCatPower(5);
    for (const char* id : {EventCatPowerWindow::Id, EventCatPowerWindow::BuyId}) {
        Service<IWindowManager>().ShowWindow(id, EventCatPowerWindow::Args{game.Event()}, {});
        game.Play(2);
        game.SavePicture(std::string("festival_") + id);
        game.CloseAll();
    }
    // (90 - 60) / (120 - 60) is one half, which the picture should show on the bar.
    game.Event()->SetProgress(90); // halfway from 60 to 120
    game.CloseAll();
    WorldEvent::Instance().ShowPlain(game.Event(), EventWindowState::OnRewardGiven);
    game.Play(4);
    game.SavePicture("festival_8_plain");
    UIManager::Find()->CloseWindows();
    game.Play(2);
    game.MoveTo(Day::Over);
    Player().Money->SetMoneyValue(MoneyName::GEMS, 10);
    WorldEvent::Instance().ShowPlain(game.Event(), EventWindowState::EventOver);
    game.Play(2);
    game.SavePicture("festival_9_plain_over");
    // Half of 3 gems would be 1.5, yet the balance goes from 10 to 8: what is left to pay is
    // rounded up to whole gems.
    game.Tap("Buttons/Play"); // 3 gems, half of which is earned
    game.Play(1);
    game.AgreeToPay();
    EXPECT_EQ(game.Gems(), 8);
    game.Tap("Window/Close");
    game.Play(2);
    EXPECT_TRUE(EventSpinWindow::Find()) << "the same way goes on from here";
}

// A file that can't be opened reads as empty text, which the copying of saves below relies on
// while a file does not exist yet.
std::string ReadAll(const std::filesystem::path& file) {
    std::ifstream in(file);
    return {std::istreambuf_iterator<char>(in), {}};
}

// What the player has of a festival: counted in coins and gems, and in things that he owns or that wait for
// him.
struct Holdings {
    // The comparison covers all three numbers, so one EXPECT_EQ finds a loss in any of them.
    int coins = 0, gems = 0, things = 0;
    bool operator==(const Holdings&) const = default;
};
// GoogleTest prints both sides of a failed comparison with this, instead of their raw bytes.
std::ostream& operator<<(std::ostream& out, const Holdings& h) {
    return out << h.coins << " coins, " << h.gems << " gems, " << h.things << " things";
}
// The clover and the sun of the first rewards, wherever they are.
Holdings Count() {
    const auto isGift = [](std::string_view name) { return name == "flower_3" || name == "sun_3"; };
    int things = 0;
    // A gift may be owed to the camp, lie on the board or wait in a bubble. All three places are
    // added up, so moving from one to another leaves the sum as it was, while a gift that is in
    // two places at once shows as one too many.
    for (const StuffPointer& owed : Player().OwedToCamp)
        if (const auto item = As<StuffItem>(owed)) things += isGift(item->Name) ? item->GetCount() : 0;
    if (const World* world = World::Find()) {
        for (const BoardItem* item : world->board.Items())
            things += isGift(item->Name());
        // An entry with an amount of 0 still stands for one thing, hence the max.
        for (const auto& bubble : world->levelState.Bubbles)
            for (const BubbleItemData& item : bubble->Items)
                things += isGift(item.Name) ? std::max(1, item.Amount) : 0;
    }
    return {Player().Money->GetMoneyValue(MoneyName::COINS), Player().Money->GetMoneyValue(MoneyName::GEMS),
            things};
}

// The game is killed after each step, and again before the player has done anything.
struct FestivalLife {
    TestFolder folder;
    // False only for the first life. That one gets an empty path, which makes FestivalGame set up
    // the camp and its player; the later ones start from the folder and must not be set up again.
    bool hasBegun = false;

    // One life: start from what the last one left, do the step, save, and leave the files for the
    // next. A failed ASSERT inside a step ends just the step, and the save after it still happens.
    void Live(Day day, const std::function<void(FestivalGame&)>& step) {
        FestivalGame game(day, hasBegun ? folder.path : std::filesystem::path());
        hasBegun = true;
        game.Travel();
        game.CloseAll();
        step(game);
        game.Save();
        game.LeaveIn(folder.path);
    }
};

TEST(FestivalTest, AWholeLifeWithKillsBetweenAnyTwoSteps) {
    FestivalLife life;
    Holdings has;
    // Starts the game once more, does nothing and counts. It holds "has" by reference and so
    // compares with the sums of the moment at which it is called.
    const auto nothingChanged = [&](Day day) {
        life.Live(day, [&](FestivalGame&) { EXPECT_EQ(Count(), has); });
    };
    life.Live(Day::Announced, [&](FestivalGame& game) {
        EXPECT_FALSE(game.Event()->Attended);
        Player().Money->SetMoneyValue(MoneyName::GEMS, 200);
        Player().Money->SetMoneyValue(MoneyName::COINS, 0);
        has = Count();
    });
    nothingChanged(Day::Announced);
    life.Live(Day::Begun, [&](FestivalGame& game) {
        // 70 points pass the thresholds at 20 (coins) and 60 (flower) but not the one at 120
        // (sun), which is therefore what can be bought after the end.
        game.Event()->SetProgress(70); // 100 coins and a flower
        game.Play(1);
        has.coins += 100;
        has.things += 1;
        EXPECT_EQ(Count(), has);
    });
    nothingChanged(Day::Begun);
    life.Live(Day::Over, [&](FestivalGame& game) {
        EXPECT_TRUE(game.Event()->IsSpinTime());
        EventRewardState* missed = EventEnding::FindMissed(*game.Event());
        // The price is taken once and used for both attempts, so the second is refused although it
        // offers exactly what the first one paid.
        const MoneyList price = EventEnding::PriceOf(*game.Event(), *missed);
        EXPECT_EQ(EventEnding::BuyMissed(*game.Event(), *missed, price), SaleAnswer::Sold);
        EXPECT_NE(EventEnding::BuyMissed(*game.Event(), *missed, price), SaleAnswer::Sold); // a second tap
        game.Play(1);
        has.gems -= GetGemsCost(price);
        has.things += 1;
        EXPECT_EQ(Count(), has);
    });
    nothingChanged(Day::Over);
    life.Live(Day::Over, [&](FestivalGame& game) {
        EXPECT_EQ(EventEnding::Spin(*game.Event(), game.Event()->GetCostWithProgress()), SaleAnswer::Sold);
        has.gems -= 20;
        EXPECT_NE(EventEnding::Spin(*game.Event(), game.Event()->GetCostWithProgress()), SaleAnswer::Sold)
            << "all are doubled already";
        EXPECT_EQ(Count(), has);
    });
    // The spin is paid but not collected. A thousand hours after the end its doubled rewards must
    // neither have lapsed nor have come by themselves.
    nothingChanged(Day::LongOver);
    life.Live(Day::LongOver, [&](FestivalGame& game) { // all three are doubled
        // A pointer of the test's own: collecting takes the festival from the player's list, and
        // the second Collect below still needs the object.
        const auto event = game.Event();
        EventEnding::Collect(*event);
        game.Play(2);
        EXPECT_TRUE(game.Open("ReceivedWindow")) << "what came of the spin is shown";
        EventEnding::Collect(*event);
        // The same coins, flower and sun for the second time. Over all its lives the festival has
        // brought 200 coins and 4 things.
        has.coins += 100;
        has.things += 2;
        EXPECT_EQ(Count(), has);
        EXPECT_FALSE(game.Event());
    });
    nothingChanged(Day::LongOver);
    // Nor does a clock that is set back bring it again.
    life.Live(Day::Begun, [&](FestivalGame& game) {
        EXPECT_FALSE(game.Event());
        EXPECT_EQ(Count(), has);
    });
}

// What each moment of the festival must have cost and brought, as its own marks say.
void ExpectPaidAndGiven(FestivalGame& game, int thingsBefore) {
    const auto event = game.Event();
    // At 70 points a sixth of the way from 60 to 120 is done. That leaves 2.5 of the sun's 3 gems,
    // which rounded up are 3 again.
    const int sunPrice = 3, spinPrice = 20;
    // A festival that is gone must have been settled in full: 200 coins, 200 - 3 - 20 = 177 gems
    // and four things more than before.
    if (!event) {
        EXPECT_EQ(Count(), (Holdings{200, 200 - sunPrice - spinPrice, thingsBefore + 4})) << "it is over";
        return;
    }
    // The mark as 0 or 1, to be multiplied with what the reward is worth.
    const auto has = [&](int threshold) { return int(event->Rewards.at(threshold).Recieved); };
    // Doubled only once the spin's rewards are marked as collected; a spin that is merely paid for
    // has cost its gems but brought nothing yet.
    const int times = event->SpinRewardCollected() ? 2 : 1;
    // Killed between the spin and its collecting, for example: 100 * 1 * 1 = 100 coins, 200 - 3 -
    // 20 = 177 gems and 1 + 1 = 2 things more. Marks and holdings have to come from the same
    // moment, or one of the sums is off.
    const Holdings due{100 * has(20) * times, 200 - sunPrice * has(120) - event->SpinGemsSpent,
                       thingsBefore + (has(60) + has(120)) * times};
    EXPECT_EQ(Count(), due) << event->Progress() << " points, " << event->SpinCounter << " spins";
    EXPECT_EQ(event->SpinGemsSpent, event->SpinCounter * spinPrice);
}

TEST(FestivalTest, KilledAtAnyWriteNothingIsLostAndNothingComesTwice) {
    const TestFolder left;
    // The day at index i belongs to the folder named i. This holds because a folder is named after
    // the size of the list just before its day is added.
    std::vector<Day> days; // of each copy
    // The hook may run on the thread that writes files while the test's own thread copies too. The
    // lock keeps "last", "days" and the numbering in step.
    std::mutex copying;
    std::string last;
    int thingsBefore = 0;
    const auto keepCopy = [&](const std::filesystem::path& folder, Day day) {
        const std::scoped_lock one(copying);
        // Only the player and the camp's level decide whether there is something new; the copy
        // then takes the whole folder. The bar marks where one file ends and the next begins.
        std::string now;
        for (const char* file : {"Save/player.json", "Save/level_Camp.json"})
            now += ReadAll(folder / file) + "|";
        // Puts the new text in place and compares with the old one in a single step. Disk steps
        // that leave both files as they were make no further copy, and so no further game to start
        // below.
        if (std::exchange(last, now) == now) return;
        std::error_code ignored; // a file may go meanwhile
        std::filesystem::copy(folder, left / std::to_string(days.size()),
                              std::filesystem::copy_options::recursive, ignored);
        days.push_back(day);
    };
    // Files are written by a thread of their own: it finds the same function from the first write to the
    // last.
    std::atomic<bool> isWatching = false;
    // A plain path that two threads use: it is set once, before isWatching first becomes true, and
    // the hook looks at isWatching before it reads the path.
    std::filesystem::path folder;
    std::atomic<Day> day = Day::Begun;
    // Called before a step on the disk, so what it copies is what a kill at that point would leave
    // behind.
    beforeDiskStep = [&] {
        if (isWatching) keepCopy(folder, day);
    };
    {
        FestivalGame game(Day::Begun);
        folder = game.folder.path;
        game.CloseAll();
        Player().Money->SetMoneyValue(MoneyName::GEMS, 200);
        Player().Money->SetMoneyValue(MoneyName::COINS, 0);
        game.Save();
        thingsBefore = Count().things;
        // Copies are made only while a step and its two saves run. Closing the windows afterwards
        // is not watched.
        const auto act = [&](const std::function<void()>& step) {
            isWatching = true;
            step();
            game.Save(); // at once, and when what it led to is done
            game.Play(3);
            game.Save();
            isWatching = false;
            game.CloseAll();
        };
        const auto event = game.Event();
        act([&] { event->SetProgress(70); });
        // The copies made from here on have to be opened after the end, or the game would find a
        // festival that still runs.
        day = Day::Over;
        game.MoveTo(Day::Over);
        game.Play(3);
        game.CloseAll();
        act([&] {
            EventRewardState& missed = *EventEnding::FindMissed(*event);
            EXPECT_EQ(EventEnding::BuyMissed(*event, missed, EventEnding::PriceOf(*event, missed)),
                      SaleAnswer::Sold);
        });
        act([&] { EXPECT_EQ(EventEnding::Spin(*event, event->GetCostWithProgress()), SaleAnswer::Sold); });
        act([&] { EventEnding::Collect(*event); });
        Service<Saves>().WaitForDisk(); // a file that is just being written belongs to no moment
        // The hook sees the disk before each step and thus never the result of the last one, so
        // that is copied by hand.
        keepCopy(game.folder.path, day);
    }
    // The hook refers to locals of this test. It goes once the game above is gone and before the
    // games below start writing.
    beforeDiskStep = nullptr;
    // Without enough copies the loop below would pass and prove nothing.
    EXPECT_GT(days.size(), 4u);
    for (std::size_t i = 0; i < days.size(); ++i) {
        SCOPED_TRACE("copy " + std::to_string(i));
        FestivalGame game(days[i], left / std::to_string(i));
        game.Travel();
        ExpectPaidAndGiven(game, thingsBefore);
    }
}

TEST(FestivalTest, WhoWasAwayForAllOfTheEndFindsWhatIsHis) {
    FestivalLife life;
    life.Live(Day::Begun, [](FestivalGame& game) { game.Event()->SetProgress(70); });
    FestivalGame game(Day::LongOver, life.folder.path);
    ASSERT_TRUE(game.Event());
    EXPECT_TRUE(game.Event()->IsSpinTime());
    game.Tap("Event");
    game.Play(2);
    EXPECT_EQ(game.Need("Book/Title/Text").Need<Label>().Text(), Translate("lanterns_2027_3_title"))
        << "the one of these days has the button";
    game.Tap("Book/Close");
    game.PassPeace(); // the old one speaks for itself
    game.Tap("Book/Close");
    game.Play(2);
    ASSERT_TRUE(EventSpinWindow::Find());
    // Closing the window has to collect and end the festival just as the button would; afterwards
    // only the button of the present festival remains.
    game.Tap("Window/Close"); // its cross ends it as well as its button
    game.Play(2);
    EXPECT_FALSE(game.Event());
    EXPECT_TRUE(game.Find("Event"));
}

// The island of the next festival is open while the last one still holds something.
TEST(FestivalTest, TheNextOneTakesTheButtonOnItsFirstDay) {
    FestivalLife life;
    life.Live(Day::Begun, [](FestivalGame& game) { game.Event()->SetProgress(70); });
    FestivalGame game(Day::Over, life.folder.path);
    ASSERT_TRUE(game.Event()->IsSpinTime());
    const EventData& next = *EventsLoader::Instance().GetNextEvent();
    // One second past the date, so that the test does not hang on whether the very moment counts.
    Service<Clocks>().SetWall({next.AnnounceDate.unixMilliseconds + 1000});
    game.Play(1);
    EXPECT_TRUE(Player().EventStates->Contains(next.Name)) << "it is announced meanwhile";
    Service<Clocks>().SetWall({next.StartDate.unixMilliseconds + 1000});
    game.Play(1);
    game.Tap("Event");
    game.Play(2);
    ASSERT_TRUE(game.Open("EventBattlePassWindow"));
    EXPECT_EQ(game.Need("Book/Title/Text").Need<Label>().Text(), Translate(next.Name + "_title"));
    // Event() looks for the old festival by its name: it is still waiting for its spin while the
    // window shows the next one.
    EXPECT_TRUE(game.Event()->IsSpinTime());
}

// Paid at a kiosk in the last hour; the money arrives there when the player is through with the festival.
TEST(FestivalTest, APassThatIsPaidInTimeStillPays) {
    FestivalGame game(Day::Begun);
    Service<HttpClient>().PretendReach(NetworkReach::LocalNetwork);
    Service<IOnlineService>().Initialize();
    game.Event()->SetProgress(70);
    game.CloseAll();
    Service<PretendTroubles>().areOffered = true;
    const Task<PurchaseStatus> buying = Service<Purchases>().Buy(game.Data().Preset()->StoreID, 0);
    game.Play(2);
    game.Tap("Others/Later");
    game.Play(2);
    game.MoveTo(Day::Over);
    // Collecting would normally end the festival. With a payment under way it has to stay through
    // this and the update, or the pass would have nothing left to pay out.
    EventEnding::Collect(*game.Event());
    Player().EventStates->UpdateStates();
    ASSERT_TRUE(game.Event());
    // Keeps the state alive for the checks of its marks, even if the player's list lets go of it
    // meanwhile.
    const std::shared_ptr<EventState> event = game.Event();
    game.Play(5);
    EXPECT_TRUE(event->PremiumRewards.at(20).Recieved);
    EXPECT_FALSE(game.Open("EventBattlePassWindow")) << "there is nothing to play for";
    EXPECT_TRUE(game.Open("ReceivedWindow"));
    game.CloseAll();
    // Stops as soon as the festival is gone; 500 rounds are the limit, after which the check below
    // fails instead of the test hanging.
    for (int i = 0; i < 500 && game.Event(); ++i) { // the store hears of it when it is saved
        game.Travel();
        Player().EventStates->UpdateStates();
    }
    EXPECT_FALSE(game.Event());
}

TEST(FestivalTest, ItsBeginningIsToldOnce) {
    FestivalGame game(Day::Announced);
    game.CloseAll();
    game.MoveTo(Day::Begun);
    game.Play(3);
    ASSERT_TRUE(game.Open("EventBattlePassWindow"));
    game.CloseAll();
    game.PassPeace();
    EXPECT_FALSE(game.Open("EventBattlePassWindow"));
}

TEST(FestivalTest, AGiftsWindowWaitsUntilTheBoardIsSeen) {
    FestivalGame game(Day::Begun);
    Service<GameScene>().LoadEvent(game.Data().LevelName);
    game.Travel();
    game.CloseAll();
    OpenEventShop(); // as a merge may do
    game.Play(1);
    // 20 points reach the first reward while the shop covers the board. Its window must hold back
    // for these eight seconds and come within two once the shop is closed.
    game.Event()->SetProgress(20);
    game.Play(8);
    EXPECT_FALSE(game.Open("EventBattlePassWindow"));
    game.Open(EventShopWindow::Id)->Close();
    game.Play(2);
    EXPECT_TRUE(game.Open("EventBattlePassWindow"));
}

TEST(FestivalTest, AClockSetBackEndsNothing) {
    FestivalLife life;
    life.Live(Day::Begun, [](FestivalGame& game) { game.Event()->SetProgress(70); });
    // A thousand hours before the announcement: the festival, with its 70 points, must neither be
    // dropped nor be taken for one that has ended.
    life.Live(Day::LongBefore, [](FestivalGame& game) {
        ASSERT_TRUE(game.Event());
        EXPECT_FALSE(game.Event()->IsSpinTime());
    });
    life.Live(Day::Begun, [](FestivalGame& game) {
        ASSERT_TRUE(game.Event());
        EXPECT_EQ(game.Event()->Progress(), 70);
        EXPECT_TRUE(game.Event()->Rewards.at(20).Recieved);
    });
}

// On any day of the next years somebody who has just found his camp meets a festival within a week.
TEST(FestivalTest, ANewcomerMeetsOneInHisFirstWeek) {
    const FestivalGame game(Day::Begun);
    constexpr std::int64_t day = 86'400'000;
    const auto& events = EventsLoader::Instance().GetAll();
    int count = 0;
    // Goes day by day from the first start to a week before the last end, as nothing follows that
    // could be met later. The list has to be in order of time for front and back to be those two.
    for (std::int64_t now = events.front()->StartDate.unixMilliseconds;
         now < events.back()->EndDate.unixMilliseconds - 7 * day; now += day, ++count)
        EXPECT_TRUE(std::ranges::any_of(events, [&](const EventData* event) {
            // It must begin within six days and last for more than one day from now: one that ends
            // in twelve hours does not count, nor does one that begins on the seventh day.
            return event->StartDate.unixMilliseconds < now + 6 * day &&
                   event->EndDate.unixMilliseconds > now + day;
        })) << now;
    // More than 3285 days were looked at, so a catalogue that is cut short fails instead of
    // passing with a few days.
    EXPECT_GT(count, 9 * 365);
}

// Makes a data folder for the game itself: a player at home who may go to festivals. See the README of
// src/liveops/events.
TEST(FestivalFolder, DISABLED_ForLooking) {
    // Relative to the working directory and not a TestFolder, so it stays after the run.
    // GoogleTest skips names that begin with DISABLED_ unless it is told to run them as well.
    const std::filesystem::path folder = "festival_player";
    FestivalGame game(Day::LongBefore);
    Player().Money->SetMoneyValue(MoneyName::GEMS, 300);
    game.Save();
    game.LeaveIn(folder);
    std::puts(std::filesystem::absolute(folder).c_str());
}

} // namespace
} // namespace Purrfold
