/*
 * Checks how things to win or buy are shown as text, tiles, cards, rows and goods, and what
 * happens when they are tapped. The tests build the views straight onto a canvas above a played
 * board, then read labels and states or tap the parts. Payment goes through the real wallet and
 * windows, while Doors is filled with callbacks that note where a tap would lead.
 */
#include "ui/UiPlay.h"

#include "data/catalogue/ItemData.h"
#include "data/formats/StuffKinds.h"
#include "ui/Doors.h"
#include "ui/stuff/Good.h"
#include "ui/stuff/StuffCard.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffRow.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

namespace {

template <class Kind, class... Args> StuffPointer Of(Args&&... args) {
    return std::make_shared<Kind>(std::forward<Args>(args)...);
}
// Tests pick from this list by index, with the coins at 0 and the yarn at 1, so new kinds belong
// at the end. Its length also decides the counts that are expected of tiles and row entries.
const StuffList mixed{Of<StuffMoney>(MoneyName::COINS, 250), Of<StuffItem>("yarn_3", IntRange{1, 3}),
                      Of<StuffCat>("tabby_2"), Of<StuffBooster>("boost_power"), Of<StuffStar>(2)};

} // namespace

TEST(MoneyText, NamesEachCurrencyThatTextsHaveAPictureFor) {
    const MoneyList price{StuffMoney(MoneyName::COINS, 10), StuffMoney(MoneyName::STARS, 5),
                          StuffMoney(MoneyName::GEMS, IntRange{3, 5})};
    // The stars are left out, as they have no picture for texts, and the gap leaves no extra
    // space. A range prints as both its ends, and a prefix stands between picture and number.
    EXPECT_EQ(StuffViewer::PrintMoney(price), "<sprite=0>10 <sprite=1>3-5");
    EXPECT_EQ(StuffViewer::PrintMoney(StuffMoney(MoneyName::STONES, 4), "+"), "<sprite=2>+4");
    EXPECT_EQ(StuffViewer::PrintMoney(MoneyList{}), "");
}

TEST(StuffOnScreen, RowsTilesAndCardsShowWhatTheyCan) {
    UiPlay play;
    Object& canvas = play.OpenCanvas(200);
    Object& back = Service<Templates>().Instantiate("Common/PanelPlain", &canvas);
    Area::Of(back).SetSize({1180, 660});
    const auto at = [](Object& object, float y) { object.SetPosition({0, y}); };

    Object& tiles = StuffViewer::PrintStuffImage(mixed, canvas);
    at(tiles, 260);
    // Five things give only four tiles, so an index into the tiles need not match the list beyond
    // the first two, which are tapped in another test.
    EXPECT_EQ(tiles.Children().size(), 4u);
    at(StuffViewer::PrintStuffLarge(mixed, canvas), 130);
    PrintStuffOptions options;
    // Free and selected at once: such cards start as taken, and their button switches Selected off
    // and on without a price.
    options.isFree = options.isSelected = true;
    Object& cards = StuffViewer::PrintStuffAsCards(mixed, canvas, options);
    at(cards, -110);
    auto& row = Service<Templates>().Make<StuffRow>("Stuff/Row", &canvas);
    row.SetStuff(StuffViewer::PrintStuff(mixed, StuffRowItemTypes::Image));
    at(row.Owner(), -292);
    EXPECT_EQ(row.StuffRowItems().size(), 7u) << "the booster is one entry";
    play.Play(0.3);
    play.SavePicture("stuff");

    // A free card can be put back and taken again.
    auto& card = cards.Children()[1]->Need<StuffCard>();
    EXPECT_TRUE(card.State().Selected);
    play.Tap(card.Owner().NeedChild("Foot/Button"));
    EXPECT_FALSE(card.State().Selected);
    play.Tap(card.Owner().NeedChild("Foot/Button"));
    EXPECT_TRUE(card.State().Selected);
}

TEST(StuffOnScreen, ACardThatCostsGemsIsPaidOnceAndStaysBought) {
    UiPlay play;
    StuffCard& chest =
        PrintTimedChestCard(std::make_shared<StuffItem>("chest_2"), false, play.OpenCanvas(200));
    Object& button = chest.Owner().NeedChild("Foot/Button");
    const auto gems = [&] { return play.Wallet().GetMoneyValue(MoneyName::GEMS); };
    // One gem is too little for the chest, so the tap must open the window about missing money and
    // leave the gem alone.
    play.Wallet().SetMoneyValue(MoneyName::GEMS, 1);
    play.Play(0.1);
    play.Tap(button);
    EXPECT_TRUE(play.Open("NoMoneyWindow"));
    EXPECT_EQ(gems(), 1);
    Service<IWindowManager>().CloseAll({"NoMoneyWindow"});
    play.Play(2);
    play.Wallet().SetMoneyValue(MoneyName::GEMS, 500);
    // Taps twice before the window has had time to settle, then makes sure that nothing is paid
    // until the question is answered.
    const auto answer = [&](const char* with) {
        play.Tap(button);
        play.Tap(button);
        play.Play(1);
        EXPECT_EQ(gems(), 500) << "a tap alone pays nothing";
        play.SavePicture("card_question");
        play.Tap(std::string("MessageWindow/Window/Buttons/") + with);
        play.Play(1);
    };
    answer("No");
    EXPECT_EQ(gems(), 500);
    // Only the Yes takes gems. The price comes from the data, so the test asks just for less than
    // 500; afterwards the button is gone and the card cannot be paid again.
    answer("Yes");
    EXPECT_LT(gems(), 500);
    EXPECT_FALSE(button.IsActive());
    EXPECT_TRUE(chest.State().Recieved);
}

TEST(StuffOnScreen, GoodsSayWhatOneNeedsToKnow) {
    UiPlay play;
    Object& canvas = play.OpenCanvas(200);
    Object& back = Service<Templates>().Instantiate("Common/PanelPlain", &canvas);
    Area::Of(back).SetSize({1180, 300});
    // A null description is not compared, while an empty one must really be shown as empty.
    const struct {
        StuffPointer stuff;
        const char *amount, *description;
    } cases[] = {{Of<StuffMoney>(MoneyName::COINS, 3), "+3", ""},
                 {Of<StuffItem>("yarn_3"), "", ""},
                 {Of<StuffItem>("yarn_3", 4), "x4", ""},
                 {Of<StuffCat>("tabby_2"), "", "<sprite=0> 11"},
                 {Of<StuffGood>("coins_heap"), "+2500", nullptr}};
    float place = -440;
    for (const auto& [stuff, amount, description] : cases) {
        auto& good = Service<Templates>().Make<Good>("Stuff/Good", &canvas);
        // Takes the old place and moves on by 220, so the five goods stand at -440, -220, 0, 220
        // and 440, centred on the canvas.
        good.Owner().SetPosition({std::exchange(place, place + 220), 0});
        good.UpdateView(stuff);
        EXPECT_EQ(good.Owner().NeedChild("Amount").Need<Label>().Text(), amount);
        if (description) EXPECT_EQ(good.Owner().NeedChild("Description").Need<Label>().Text(), description);
    }
    play.Play(0.1);
    play.SavePicture("goods");
}

TEST(StuffOnScreen, ATapTellsWhatItIs) {
    UiPlay play;
    std::string told;
    // Coins go through the money door and yarn through the item door, so told holds both names in
    // the order of the taps.
    Service<Doors>().item = [&](const ItemData& item) { told += item.Name; };
    Service<Doors>().money = [&](MoneyName name) { told += ToString(name); };
    Object& tiles = StuffViewer::PrintStuffImage(mixed, play.OpenCanvas(200));
    play.Frame();
    play.Tap(*tiles.Children()[0]);
    play.Tap(*tiles.Children()[1]);
    EXPECT_EQ(told, "COINSyarn_3");
}

} // namespace Purrfold
