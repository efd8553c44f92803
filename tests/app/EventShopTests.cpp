// The little shop on a festival's island.
#include "FestivalGame.h"
#include "engine/ui/ScrollView.h"
#include "liveops/events/EventShopWindow.h"
#include "state/outside/Reporting.h"

namespace Purrfold {
namespace {

// Stands in for the game's logging and keeps two kinds of event as text, in the order they come. A
// value that is missing or of another type makes at() or get() throw, so a malformed report can't
// pass unnoticed.
struct HeardInTheShop final : IGameLogging {
    std::vector<std::string> lines;
    void OnAnyEvent(std::string_view name, const LogValues& values) override {
        if (name == "[event] premium_item")
            lines.push_back(std::get<std::string>(values.at("textid")) + " for " +
                            std::to_string(std::get<std::int64_t>(values.at("gems_spent"))));
        if (name == "balance_spend")
            lines.push_back("spent " + std::get<std::string>(values.at("resource_spent")));
    }
};

TEST(EventShopTest, FreeGoodsAreNotGemsSpentAndAPurchaseIsReportedOnce) {
    // Declared before the game and so destroyed after it, even when an ASSERT leaves the test
    // early.
    HeardInTheShop heard;
    FestivalGame game(FestivalGame::Day::Begun, {}, "snow_2027_1");
    game.CloseAll();
    ASSERT_TRUE(Service<GameScene>().LoadEvent(game.Data().LevelName));
    game.Travel();
    game.CloseAll();
    EXPECT_TRUE(game.Event()->IsFreeItemAvailable()) << "the button says so before anything was bought";
    Player().Money->SetMoneyValue(MoneyName::GEMS, 60);
    game.context.Lend<IGameLogging>(&heard);
    enum class End { Left, Right };
    // Scrolls to one end so that the item can be tapped, then taps twice: the second tap must
    // neither buy nor report again.
    const auto buy = [&](std::size_t index, End end) {
        OpenEventShop();
        game.Play(1.5);
        Object& list = game.Need("EventShopWindow/Window/Body/List");
        list.Need<ScrollView>().SetNormalizedPosition({end == End::Right ? 1.f : 0.f, 0});
        game.Play(0.5);
        game.SavePicture("event_shop_" + std::to_string(index));
        Object& button = list.NeedChild("Content").Children()[index]->NeedChild("Foot/Buy");
        game.Tap(button);
        game.Tap(button);
        game.Play(1.5);
    };
    buy(0, End::Left); // free today
    // The whole list is compared, so a "spent" line for the free item would fail here too.
    EXPECT_EQ(heard.lines, (std::vector<std::string>{"snow_1 for 0"}));
    heard.lines.clear();
    buy(7, End::Right);
    EXPECT_EQ(game.Gems(), 60) << "a stray tap costs nothing";
    game.AgreeToPay();
    EXPECT_EQ(game.Gems(), 35);
    // The payment comes first, the purchase second: 60 - 25 = 35.
    ASSERT_EQ(heard.lines.size(), 2u);
    EXPECT_EQ(heard.lines[1], "snow_5 for 25");
    game.context.Lend<IGameLogging>(nullptr);
}

} // namespace
} // namespace Purrfold
