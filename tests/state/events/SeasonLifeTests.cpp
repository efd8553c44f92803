// A whole season, with the game killed after any of its steps: saved, or not saved, so that the player does
// the step again. Each reward is owed once and each price is paid once.
#include "LiveTest.h"
#include "data/catalogue/SeasonsLoader.h"
#include "data/formats/StuffKinds.h"
#include "state/debts/Debts.h"

using namespace Purrfold;

namespace {

struct SeasonLifeTest : LiveTest {
    using Step = std::function<void()>;

    // Nobody can pay: what is owed stays in the book, and that is in the save.
    SeasonLifeTest() { context.Bind<Rewards>(std::make_unique<Rewards>()); }

    // Also serves as a reset between runs: it turns the clock back to March and replaces the
    // player. The save at the end gives a game killed in its first step something to load.
    void Begin() {
        MoveTo(Date(1, 3));
        NewPlayer().SetStarCount(10);
        Player().SetCatPower(25);
        Player().Init();
        Save();
    }
    // Searches by name instead of asking for the current season, because some steps act on spring
    // after its end. The season must be held, as the result is used unchecked.
    static SeasonState& Spring() {
        return **Player().SeasonStates->Find(
            [](const auto& season) { return season->Name == "spring_2026"; });
    }
    static void Finish(const char* quest) { Spring().FinishedQuests.Set(quest, true); }
    // Claims on each track even before the pass is bought. A claim refused for lack of a pass must
    // leave no mark, or the same claim after buying it would pay nothing.
    static void ClaimAll(const char* quest) {
        for (const SeasonTrack track : SeasonTracks) {
            Spring().Claim(track, quest);
            Spring().Claim(track, quest); // a second tap
        }
    }
    void Save() { Wait(PlayerPersistence::Instance().SaveAsync()); }
    // Unlike Reload this does not save first, so everything since the last save is lost. The clock
    // is not part of the save and stays where it was.
    void Load() {
        Wait(PlayerPersistence::Instance().LoadAsync());
        Player().Init();
        Frames();
    }
    // Each step may run twice in a row, so it has to be repeatable. The first quest is claimed
    // with no pass, with gold and with platinum, each time adding one side. The season ends, comes
    // back through a corrected clock and ends again, and the second end must pay only for the
    // third quest, finished in between.
    const std::vector<Step> steps{
        [] { Finish("spring_2026_1"); },
        [] { ClaimAll("spring_2026_1"); },
        [] { Spring().ChangeSubscription(true, SeasonSubscriptionType::GOLD); },
        [] { ClaimAll("spring_2026_1"); },
        [] { Finish("spring_2026_2"); },
        [this] { MoveTo(Date(20, 5)); },
        [] { Spring().ChangeSubscription(true, SeasonSubscriptionType::PLATINUM); },
        [] { ClaimAll("spring_2026_1"); },
        [this] { MoveTo(Date(1, 6)); },  // it ends
        [this] { MoveTo(Date(30, 5)); }, // the clock was wrong
        [] { ClaimAll("spring_2026_2"); },
        [] { Finish("spring_2026_3"); },
        [this] { MoveTo(Date(2, 6)); },
    };
    // What the player has of it in the end.
    static std::string Owed() {
        std::vector<std::string> goods;
        for (const StuffPointer& stuff : Player().OwedToCamp)
            goods.push_back(StuffBase::ToString({stuff}));
        // Sorted because a kill can change the order in which debts arise, and only their content
        // is compared.
        std::ranges::sort(goods);
        std::string all;
        for (const std::string& one : goods)
            all += one;
        return all;
    }
};

TEST_F(SeasonLifeTest, PaysEachRewardOnceWhereverItIsKilled) {
    Begin();
    // The run without any kill sets the standard that the others are measured against.
    for (const Step& step : steps)
        step();
    Save();
    Load();
    const std::string all = Owed();
    for (const char* reward : {"money:COINS:100", "money:GEMS:10", "item:sun_3", "item:flower_4",
                               "item:chest_2", "money:GEMS:3", "money:COINS:500", "item:carrot_3"})
        EXPECT_NE(all.find(reward), std::string::npos) << reward;
    EXPECT_TRUE(Spring().Subscribed());

    enum class Killed { AfterSaving, BeforeSaving };
    // Thirteen steps and two ways of being killed make 26 runs, each from a new player.
    for (const Killed killed : {Killed::AfterSaving, Killed::BeforeSaving})
        for (std::size_t at = 0; at < steps.size(); ++at) {
            SCOPED_TRACE("killed at step " + std::to_string(at) +
                         (killed == Killed::AfterSaving ? "" : ", unsaved"));
            Begin();
            for (std::size_t i = 0; i < steps.size(); ++i) {
                steps[i]();
                if (i == at && killed == Killed::BeforeSaving) {
                    // The load returns to the save made after the previous step, and the step is
                    // then done again. A reward from the lost attempt must not appear twice.
                    Load();
                    steps[i]();
                }
                Save();
                if (i == at) Load();
            }
            Load(); // the next day
            EXPECT_EQ(Owed(), all);
        }
}

TEST_F(SeasonLifeTest, APassThatArrivesAfterTheEndStillPays) {
    Begin();
    Finish("spring_2026_1");
    ClaimAll("spring_2026_1");
    MoveTo(Date(1, 6));
    // The free side was claimed in time, so the end adds nothing. Platinum then brings the gold
    // and the platinum side at once, and the gold pass that arrives later neither lowers the type
    // nor pays again.
    EXPECT_EQ(Owed(), "money:COINS:100 | ");
    Spring().ChangeSubscription(true, SeasonSubscriptionType::PLATINUM);
    Spring().ChangeSubscription(true, SeasonSubscriptionType::GOLD); // bought first, delivered last
    EXPECT_EQ(Spring().SeasonSubsType(), SeasonSubscriptionType::PLATINUM);
    EXPECT_EQ(Owed(), "item:sun_3 x 1 | money:COINS:100 | money:GEMS:10 | ");
}

TEST_F(SeasonLifeTest, ABoosterLastsAsLongAsItsSeasonWhateverTheClockShowsInBetween) {
    // While isTold is false, a booster past its season counts as 0 percent but is kept, since the
    // clock may yet be put right. It is removed only when the time is certain.
    struct DeviceClock final : ServerClock {
        bool isTold = false;
        bool IsTold() const override { return isTold; }
    };
    auto& clock = static_cast<DeviceClock&>(context.Bind<ServerClock>(std::make_unique<DeviceClock>()));
    Begin();
    Player().BoosterStates.Add(StuffBooster("boost_power"));
    const auto percentAt = [this](ServerTime moment) {
        // Loading before saving lets a newly started game judge the moment; the save then carries
        // its verdict into the next reading, so a wrong removal would show there.
        MoveTo(moment);
        Load();
        Save();
        return Service<BoosterSums>().GetPercent(BoosterName::PLAYER_POWER);
    };
    Save();
    EXPECT_EQ(percentAt(ServerTime::FromUnixSeconds(60)), 50) << "a flat battery";
    EXPECT_EQ(percentAt(Date(28, 2)), 50) << "in the season before";
    EXPECT_EQ(percentAt(Date(1, 4, 0, 2027)), 0) << "a year ahead";
    EXPECT_EQ(percentAt(Date(31, 5)), 50);
    EXPECT_EQ(percentAt(Date(1, 6, 1)), 0);
    EXPECT_EQ(Player().BoosterStates.Count(), 1u);
    clock.isTold = true;
    EXPECT_EQ(percentAt(Date(1, 6, 1)), 0);
    EXPECT_TRUE(Player().BoosterStates.IsEmpty()) << "now it is certain";
}

TEST_F(SeasonLifeTest, ThereIsASeasonOnEveryDayOfTenYears) {
    Begin();
    for (ServerTime day = Date(25, 12); day < Date(26, 12, 0, 2036); day = day.PlusDays(1)) {
        int running = 0;
        for (const SeasonData* season : SeasonsLoader::Instance().GetAll())
            running += season->StartDate <= day && day < season->EndDate;
        ASSERT_EQ(running, 1) << day.unixMilliseconds;
    }
}

} // namespace
