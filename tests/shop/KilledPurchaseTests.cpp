// The game is killed at every write between "buy" and "confirmed", and started again: whatever was paid for
// is there once, whatever was not paid for isn't.
#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/SeasonsLoader.h"
#include "shop/ShopGame.h"
#include "state/events/EventStateList.h"
#include "state/events/SeasonStateList.h"
#include "state/offers/SpecialOfferStateList.h"

#include <sys/wait.h>
#include <unistd.h>

namespace {
int writesToLive = 0; // 0: for ever
// Differs from the 0 of a child that reached its end, so the parent can tell the two apart.
constexpr int killed = 77;
} // namespace

// Everything that has to last is flushed, so this is where it matters. Nothing here needs a real disk.
extern "C" int fsync(int) {
    // With 1 the first flush is the last thing that happens; with 3 two flushes return and the
    // third doesn't. _exit runs no destructors, so nothing gets saved or tidied on the way out,
    // just as in a kill.
    if (writesToLive > 0 && --writesToLive == 0) _exit(killed);
    return 0;
}

using namespace Purrfold;

namespace {

struct SoldThing {
    const char* name;
    const char* productId;
    // What one purchase of it changes, as one number.
    int (*has)(ShopGame& game);
};
void PrintTo(const SoldThing& thing, std::ostream* out) {
    *out << thing.name;
}

int CampItems(ShopGame& game) {
    int count = 0;
    for (const auto& [name, number] : game.CountItems())
        count += number;
    return count;
}

// Where two things change, both are packed into one number: with gems * 100 + items, 270 gems and
// one more item raise it by 27001. Goods that come twice, or only in part, then give another
// number than goods that came once.
const SoldThing soldThings[] = {
    {"ShopPreset", "purrfold.gems.2", [](ShopGame& game) { return game.Gems() * 100 + CampItems(game); }},
    {"Subscription", "purrfold.daily.gems",
     [](ShopGame&) {
         const auto held = Player().GetSubscription("purrfold.daily.gems");
         return held ? held->SubscriptionDuration : 0;
     }},
    {"SpecialOffer", "purrfold.welcome.1",
     [](ShopGame& game) { return game.Gems() * 100 + CampItems(game); }},
    {"GoldCloud", "isle_orchard",
     [](ShopGame& game) {
         return int(game.world->board.At({5, 2}).IsRevealed());
     }},
    {"SeasonPass", "purrfold.season.gold.2026.12",
     [](ShopGame& game) {
         return game.Gems() * 10 + int(Player().SeasonStates->Items().front()->Subscribed());
     }},
    {"EventPass", "purrfold.festival.2026.26",
     [](ShopGame&) { return int(Player().EventStates->FindByName("lanterns_2026_26")->Subscribed()); }},
    {"Chest", "isle_lagoon",
     [](ShopGame& game) {
         return Player().PresetCounters.GetCounterValue("isle_lagoon") * 10 + game.CountItems()["chest_gem"];
     }},
};

struct KilledPurchaseTest : testing::TestWithParam<SoldThing> {
    TestFolder data;

    // A player who could buy any of it.
    void BeginLife() const {
        ShopGame game(data.path);
        game.Begin();
        Player().SpecialOffers->Add(std::make_shared<SpecialOfferState>("offer_starter"));
        // The start may have added this season already, so it is added only if there is none.
        if (Player().SeasonStates->IsEmpty())
            Player().SeasonStates->Add(std::make_shared<SeasonState>("winter_2026"));
        if (!Player().EventStates->Contains("lanterns_2026_26"))
            Player().EventStates->Add(std::make_shared<EventState>("lanterns_2026_26"));
        // Waits for the save, because the test copies the Save folder as soon as this game is
        // gone.
        Service<ProgressSaver>().SaveAsync("begin").Result();
    }
    // Whether it lived through the purchase.
    bool BuyAndDie(int atWrite) const {
        // The purchase runs in a child process, so the kill takes only the child's memory. The
        // parent has no ShopGame at this moment and learns the outcome from the exit code and the
        // data folder.
        const pid_t child = fork();
        if (child == 0) {
            ::setenv("TMPDIR", data.path.c_str(), 1); // who is killed doesn't clear up
            ShopGame game(data.path);
            game.Begin();
            // Set after Begin, so the writes of the start aren't counted.
            writesToLive = atWrite;
            game.Buy(GetParam().productId);
            game.Frames(20);
            // Leaves at once; a plain return would let the child run on through the parent's test.
            _exit(0);
        }
        int status = 0;
        waitpid(child, &status, 0);
        EXPECT_TRUE(WIFEXITED(status)) << "it fell by itself";
        return WEXITSTATUS(status) != killed;
    }
};

TEST_P(KilledPurchaseTest, ArrivesOnceWhenItWasPaid) {
    BeginLife();
    const std::vector<const char*> files = {"Save", "Store", "preferences.json", "preferences-previous.json"};
    std::filesystem::copy(data / "Save", data / "beginning", std::filesystem::copy_options::recursive);
    // Store and the preferences have to go as well as Save, or a payment from the last round would
    // turn up in the next.
    const auto startAgain = [&] {
        for (const char* file : files)
            std::filesystem::remove_all(data / file);
        std::filesystem::copy(data / "beginning", data / "Save", std::filesystem::copy_options::recursive);
    };
    // Starts the game like a player coming back, expects every payment to be confirmed, and
    // measures. It saves at the end, so a second call begins with what the first one left.
    const auto has = [&](int timesPaid) {
        ShopGame game(data.path);
        game.Begin();
        game.Frames(20);
        EXPECT_EQ(game.Paid(), timesPaid);
        EXPECT_EQ(game.Confirmed(), timesPaid);
        EXPECT_FALSE(Service<Purchases>().MayStillCome(GetParam().productId));
        const int result = GetParam().has(game);
        Service<ProgressSaver>().SaveAsync("end").Result();
        return result;
    };
    const int before = has(0);
    startAgain();
    ASSERT_TRUE(BuyAndDie(0));
    const int after = has(1);
    // If the purchase changed nothing in the measured number, the comparisons below could not
    // fail.
    ASSERT_NE(before, after);

    int lastUnpaid = 0, write = 0;
    // Moves the kill one write further each round, until the purchase has no more writes and the
    // child survives. The limit of 200 stops a purchase that would never end.
    for (bool isAlive = false; !isAlive;) {
        ASSERT_LT(++write, 200);
        SCOPED_TRACE("killed at write " + std::to_string(write));
        startAgain();
        isAlive = BuyAndDie(write);
        // startAgain removed the Store folder, so this file can only come from the child of this
        // round.
        const bool isPaid = std::filesystem::exists(data / "Store/payments.json");
        if (!isPaid) lastUnpaid = write;
        EXPECT_EQ(has(isPaid), isPaid ? after : before);
        EXPECT_EQ(has(isPaid), isPaid ? after : before) << "at the start after that";
    }
    EXPECT_GT(lastUnpaid, 0);
    // Makes sure that the dangerous stretch was really tried. With lastUnpaid at 2, write must
    // reach 6: the kills at 3, 4 and 5 then came after the payment.
    EXPECT_GT(write, lastUnpaid + 3) << "it was never killed with the money gone";
}

INSTANTIATE_TEST_SUITE_P(Sold, KilledPurchaseTest, testing::ValuesIn(soldThings),
                         [](const auto& info) { return std::string(info.param.name); });

TEST(PurchaseAwayFromHomeTest, ThingsForTheCampWaitForIt) {
    const TestFolder data;
    int gems = 0;
    {
        ShopGame game(data.path, "level_2");
        game.Begin();
        gems = game.Gems();
        EXPECT_EQ(game.Buy("purrfold.gems.2"), PurchaseStatus::Success);
        EXPECT_EQ(game.Gems(), gems + 270);
        EXPECT_EQ(game.Buy("purrfold.welcome.1"), PurchaseStatus::Success);
        EXPECT_EQ(game.Gems(), gems + 270) << "offers are handed out at home";
        EXPECT_EQ(game.Confirmed(), 1);
        // The offer from before is paid but still waits, so this joins it and Paid stays at 2.
        EXPECT_EQ(game.Buy("purrfold.welcome.1"), PurchaseStatus::Success) << "it is paid already";
        EXPECT_EQ(game.Paid(), 2);
        game.answer = PretendAnswer::Cancel;
        EXPECT_EQ(game.Buy("purrfold.gems.1"), PurchaseStatus::Canceled) << "nothing holds up the next one";
    }
    ShopGame game(data.path);
    game.Begin();
    game.Frames(10);
    // The 270 came with the preset while away; the 50 are those of the offer, handed out only now.
    EXPECT_EQ(game.Gems(), gems + 270 + 50);
    EXPECT_EQ(game.Confirmed(), 2);
    EXPECT_GT(CampItems(game), 1);
}

} // namespace
