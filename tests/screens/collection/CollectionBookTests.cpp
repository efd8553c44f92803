/*
 * Checks how the collection counts cards, pays for them and sorts its pages, without opening a
 * window. The first tests feed hand-made rows of presents to the arithmetic of progress. The
 * others play a small board, or change the player's lists directly, and then look at the wallet,
 * the count of opened cards and the pages of the book. A card has to be known before it can be
 * opened, and opening it moves the progress towards the next present.
 */
#include "board/BoardTest.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/CollectionCards.h"
#include "data/catalogue/ItemLoader.h"
#include "data/settings/AutomergerSettings.h"
#include "screens/collection/CollectionBook.h"
#include "screens/collection/CollectionProgress.h"

using namespace Purrfold;

namespace {

// Opens 15 cards one at a time and gathers the thresholds passed on the way. With {3, 7, 12} the
// step from 2 to 3 yields 3, and the whole walk must yield 3, 7, 12, without gaps or repeats.
TEST(CollectionProgress, EveryPresentIsReachedOnceHoweverLongTheStretches) {
    for (const auto& thresholds :
         std::vector<std::vector<int>>{{3, 7, 12}, {5, 8, 9}, {1, 2, 3}, {4, 5, 12, 13}}) {
        std::vector<CollectionRewardSettings> rows;
        for (const int known : thresholds)
            rows.push_back({known, "gift_" + std::to_string(known)});
        // A closing row without a reward, at 13 for {3, 7, 12}. The walk goes past it, yet it must
        // not turn up among the reached presents.
        rows.push_back({thresholds.back() + 1, ""});
        std::vector<int> reached;
        for (int opened = 0; opened < 15; ++opened)
            for (const auto* row : ReachedBetween(rows, opened, opened + 1))
                reached.push_back(row->KnownItemsCount);
        EXPECT_EQ(reached, thresholds);
        EXPECT_TRUE(ReachedBetween(rows, thresholds[1], thresholds[1]).empty()) << "looking pays nothing";
    }
}

TEST(CollectionProgress, TheBarBeginsAnewAtEachPresent) {
    const std::vector<CollectionRewardSettings> rows{{5, "a"}, {15, "b"}, {30, "c"}};
    // A segment holds its length, the part already done and the row it leads to. At 3 of 5 the
    // first present is still ahead.
    EXPECT_EQ(SegmentAt(rows, 3), (CollectionSegment{5, 3, &rows[0]}));
    // Reaching 5 starts the next stretch: 15 - 5 = 10 long with 0 done.
    EXPECT_EQ(SegmentAt(rows, 5), (CollectionSegment{10, 0, &rows[1]}));
    // 30 - 15 = 15 long with 29 - 15 = 14 done. The last row just closes the bar, so no present is
    // named although the row has one.
    EXPECT_EQ(SegmentAt(rows, 29), (CollectionSegment{15, 14, nullptr})) << "the end gives nothing";
    EXPECT_EQ(SegmentAt(rows, 30), CollectionSegment());
    EXPECT_EQ(SegmentAt({}, 3), CollectionSegment());
}

using CollectionTest = BoardTest;

TEST_F(CollectionTest, PresentsComeWhereverCardsAreOpened) {
    Play({". yarn_1"});
    const auto& first = Service<ICollectionRewardSettingsProvider>().Settings().front();
    // Pins the present to three gems, as the sum below counts on 3.
    ASSERT_EQ(first.RewardName, "gems_3");
    const int before = player.Money->GetMoneyValue(MoneyName::GEMS);
    for (int i = 1; i <= first.KnownItemsCount; ++i) {
        const std::string name = "flower_" + std::to_string(i);
        player.ItemAddedToCollection(name);
        // No window is open, so the gems have to come from opening the card itself, on the card
        // that reaches the threshold and not before.
        OpenCard(*ItemLoader::Instance().Get(name));
        EXPECT_EQ(player.Money->GetMoneyValue(MoneyName::GEMS),
                  before + (i == first.KnownItemsCount ? 3 : 0));
    }
}

TEST_F(CollectionTest, ACardPaysOnceHoweverOftenItIsTapped) {
    Play({". yarn_1"});
    const ItemData& yarn = *ItemLoader::Instance().Get("yarn_1");
    ASSERT_TRUE(IsWaiting(yarn));
    // The first reward is read by index below, so there has to be one.
    ASSERT_FALSE(yarn.UnlockReward.empty());
    const int before = player.Money->GetMoneyValue(yarn.UnlockReward[0].Name);
    const int opened = OpenedCards();
    EXPECT_TRUE(OpenCard(yarn));
    EXPECT_FALSE(OpenCard(yarn));
    EXPECT_EQ(player.Money->GetMoneyValue(yarn.UnlockReward[0].Name),
              before + yarn.UnlockReward[0].Count.Max);
    EXPECT_EQ(OpenedCards(), opened + 1);
    EXPECT_FALSE(OpenCard(*ItemLoader::Instance().Get("yarn_5"))) << "nobody has seen it yet";
}

TEST_F(CollectionTest, TypesWithSomethingLeftToFindComeFirst) {
    Play({". yarn_1"});
    CollectionBook book;
    EXPECT_EQ(book.Sorted().front()->type->Name, "yarn");
    EXPECT_EQ(book.FirstWaiting()->type->Name, "yarn");
    EXPECT_EQ(book.KnownModels(), 1);
    for (const auto* model : book.PageOf(ItemLoader::Instance().GetType("yarn"))->models)
        player.KnownItemsAndCats.push_back(model->Name);
    // All yarn is known by now while wood has one known card and more to find, so wood moves ahead
    // of yarn, and types with nothing known follow.
    player.KnownItemsAndCats.push_back("wood_1");
    // The book was counted before the player's list was changed by hand, so it has to count again.
    book.Count();
    EXPECT_EQ(book.Sorted()[0]->type->Name, "wood");
    EXPECT_EQ(book.Sorted()[1]->type->Name, "yarn");
    EXPECT_TRUE(book.Sorted()[2]->IsUnknown());
}

// A card without a page could not be reached in the book, so the names on all pages are gathered
// and compared with the items that have cards, the cats and the helpers.
TEST_F(CollectionTest, WhateverCanWaitHasATab) {
    StartSettings();
    const CollectionBook book;
    std::set<std::string> shown;
    for (const CollectionPage* page : book.Sorted())
        for (const auto* model : page->models)
            shown.insert(model->Name);
    for (const ItemData* item : ItemLoader::Instance().GetAll()) {
        if (HasCard(*item)) EXPECT_TRUE(shown.contains(item->Name)) << item->Name;
    }
    for (const CatData* cat : CatLoader::Instance().GetAll())
        EXPECT_TRUE(shown.contains(cat->Name)) << cat->Name;
    for (const auto* helper : Service<IAutomergerTypeSettingsProvider>().GetSettings())
        EXPECT_TRUE(shown.contains(helper->TypeName)) << helper->TypeName;
}

TEST_F(CollectionTest, CardsThatLeftTheBookWaitNoLonger) {
    player.KnownItemsAndCats = {"yarn_1", "flower_1", "store_oven"};
    player.ItemsAndCatsReadyForTap.Silent() = {"yarn_1", "store_oven"};
    const int opened = OpenedCards();
    player.AfterLoad();
    EXPECT_EQ(player.ItemsAndCatsReadyForTap.Silent(), std::vector<std::string>{"yarn_1"});
    // Dropping store_oven from the waiting cards must not count as opening it, or loading a game
    // would move the player towards a present.
    EXPECT_EQ(OpenedCards(), opened);
}

} // namespace
