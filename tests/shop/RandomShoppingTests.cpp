// A restless player: buys this and that, changes his mind, loses the connection, sets his clock, and quits
// without a word. In the end everything that was paid for is there, once.
#include "shop/ShopGame.h"

#include <random>

using namespace Purrfold;

namespace {

struct RestlessPlayer {
    ShopGame& game;
    std::mt19937& random;

    // Gives 0 to count - 1, so count must be above zero. The plain remainder makes a seed play out
    // the same everywhere, which the standard distributions don't promise.
    int Draw(int count) { return int(random() % unsigned(count)); }
    void DoSomething() {
        constexpr const char* products[] = {"purrfold.gems.1", "purrfold.gems.2", "purrfold.coins.1"};
        constexpr PretendAnswer answers[] = {PretendAnswer::Pay,      PretendAnswer::Pay,
                                             PretendAnswer::Cancel,   PretendAnswer::Decline,
                                             PretendAnswer::PayLater, PretendAnswer::PayAndLoseContact};
        // Four of the eight draws fall to default, so about half of what he does is buying.
        switch (Draw(8)) {
        case 0:
            return game.online.SetOnline(!game.online.isOnline);
        case 1:
            game.store->delay = {Draw(5) * 0.1};
            return;
        case 2:
            // From 200 back to 399 forward, so the clock also runs backwards.
            return game.Wait(Draw(600) - 200);
        case 3:
            game.thinking = {Draw(3) * 100.0};
            return;
        default:
            game.answer = answers[Draw(6)];
            game.StartBuying(products[Draw(3)]);
        }
    }
    void Live() {
        Service<Clocks>().SetWall({1'800'000'000'000});
        for (int deeds = 5 + Draw(20); deeds > 0; --deeds) {
            DoSomething();
            // Up to 59 frames. One time in four they last five seconds each, up to 295 in all, so
            // purchases also run out of patience.
            for (int frames = Draw(60), slow = Draw(4) == 0; frames > 0; --frames)
                Service<Stage>().Frame({slow ? 5 : 0.05});
        }
    }
};

TEST(RandomShoppingTest, EverythingPaidForIsThereOnce) {
    int bought = 0;
    for (unsigned seed = 1; seed <= 12; ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        std::mt19937 random(seed);
        const TestFolder data;
        int gems = 0;
        // The lives alternate between the camp and a level, and each ends wherever its purchases
        // happen to be, without a save.
        for (int lives = 0; lives < 4; ++lives) {
            ShopGame game(data.path, lives % 2 == 0 ? "Camp" : "level_2");
            game.Begin();
            if (lives == 0) {
                gems = game.Gems();
                Service<ProgressSaver>().SaveAsync("begin").Result();
            }
            RestlessPlayer{game, random}.Live();
        }
        ShopGame game(data.path);
        Service<Clocks>().SetWall({1'800'100'000'000});
        game.Begin();
        game.Frames(40);
        bought += game.Paid();
        std::map<std::string, int> paid;
        // Counted from the store's own list, which the game's state can then be held against.
        for (const LocalStore::Payment& payment : game.store->Payments())
            ++paid[payment.ProductId];
        EXPECT_EQ(game.Confirmed(), game.Paid());
        for (const auto& [product, times] : paid)
            EXPECT_EQ(Player().PresetCounters.GetCounterValue(product), times) << product;
        // A product that was never paid for counts as 0. Two of the first and one of the second
        // make 2 * 50 + 270 = 370 gems.
        EXPECT_EQ(game.Gems(), gems + paid["purrfold.gems.1"] * 50 + paid["purrfold.gems.2"] * 270);
    }
    // Without enough payments over the twelve seeds, the checks above would hold for nothing.
    EXPECT_GT(bought, 12);
}

} // namespace
