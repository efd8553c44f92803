/*
 * Plays the item book and the cats' book through taps over a running Camp scene. BookPlay binds
 * what the windows need, opens the scene and the HUD, and offers helpers that teach cards, add
 * cats and open a book. The tests reach cards through a LazyGrid, whose keys list all entries
 * while a cell exists just for those in view. After a tap, frames are played before animated
 * results are checked on the wallet, the board and the grid.
 */
#include "agents/WorldAgents.h"
#include "agents/WorldCats.h"
#include "agents/view/UnitsView.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "engine/ui/LazyGrid.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "screens/collection/BindCollection.h"
#include "screens/collection/CatsCollection.h"
#include "screens/collection/ItemCollection.h"
#include "screens/collection/ItemCollectionGridWindow.h"
#include "shop/window/BindShopWindow.h"
#include "shop/window/ShopSlots.h"
#include "state/settings/SettingsPreset.h"
#include "ui/UiPlay.h"

using namespace Purrfold;

namespace {

struct BookPlay : UiPlay {
    BookPlay()
        : UiPlay("Camp") {
        // The signal is declared before the agents, the collection and the shop are bound and
        // before a book is opened.
        Service<SignalBus>().Declare<PreferCatFiveMergesSettingChanged>();
        BindAgents(context);
        BindAgentsView(context);
        BindCollection(context.Get<ComponentRegistry>());
        BindShopWindow(context);
        // The cast holds because the window manager bound by UiPlay is a WindowManager; with
        // another kind behind the interface it would be undefined.
        RegisterCollectionWindows(static_cast<WindowManager&>(Service<IWindowManager>()));
        // Opening the scene is started and let go, not waited for. The frames after it carry it on
        // before the HUD is opened.
        Spawn(OpenBoardScene("Camp")).Release();
        Frames(4);
        OpenHud();
        Frames(2);
    }
    // Plays on after showing the window, so it has come in before a test taps its cards.
    template <class W> W& OpenBook(typename W::Args args = {}) {
        W& window = *Service<IWindowManager>().Show<W>(std::move(args));
        Play(0.8);
        return window;
    }
    // The path starts at the window's own object, not at the root, and differs between the books:
    // the large one has a View between Cards and Content, the short one and the cats' book do not.
    LazyGrid& Cards(const Component& window, const char* path) {
        return window.Owner().NeedChild(path).Need<LazyGrid>();
    }
    // Teaches the items and cats up to the given levels. Learn(100, 0) fills the items and leaves
    // out cats of level 1 and above.
    void Learn(int highestItem, int highestCat) {
        for (const auto* type : ItemLoader::Instance().GetCollectionTypes())
            for (const ItemData* item : ItemLoader::Instance().GetCollectionItems(*type))
                if (item->Level <= highestItem) Player().ItemAddedToCollection(item->Name);
        for (const CatData* cat : CatLoader::Instance().GetAll())
            if (cat->Level <= highestCat) Player().ItemAddedToCollection(cat->Name);
    }
    // Sets the cats side by side in row 12: three of them stand at x = 14, 15 and 16. Another call
    // starts at 14 again. The frames afterwards let an open book take them in.
    void AddCats(const std::string& name, int count) {
        for (int i = 0; i < count; ++i)
            WorldCats::Find()->AddCatAtCell(*CatLoader::Instance().Get(name), {14 + i, 12});
        Frames(3);
    }
    int CatsNamed(const std::string& name) { return WorldCats::Find()->GetCountByName(name); }
};

// Opens as many cards as the first present needs, tapping each one twice. The present must show up
// after the last of them and not earlier, and the progress then starts again from zero.
TEST(CollectionWindow, TapsOpenCardsAndReachThePresents) {
    BookPlay play;
    const int first = Service<ICollectionRewardSettingsProvider>().Settings()[0].KnownItemsCount;
    for (const char* name : {"yarn_2", "yarn_3", "yarn_4"})
        Player().ItemAddedToCollection(name);
    auto& window = play.OpenBook<ItemCollectionGridWindow>();
    play.SavePicture("book_young");
    play.Press(Key::Escape);
    EXPECT_TRUE(window.IsClosed());
    play.Play(0.5);
    auto& opened = play.OpenBook<ItemCollectionGridWindow>({ItemLoader::Instance().Get("yarn_1")});
    LazyGrid& cards = play.Cards(opened, "Book/Cards/View/Content");
    const int coins = play.Wallet().GetMoneyValue(MoneyName::COINS);
    for (int i = 0; i < first; ++i) {
        // Checked before each card, so a present that came too early stops the test instead of
        // covering the cards to be tapped.
        ASSERT_FALSE(play.Open("ItemCollectionRewardWindow")) << i;
        Object& card = *cards.CellOf(cards.Keys()[std::size_t(i)]);
        play.Tap(card);
        // The second tap on the same card must open and pay nothing; the count below equals the
        // number of cards, not of taps.
        play.Tap(card);
    }
    EXPECT_EQ(OpenedCards(), first);
    EXPECT_GT(play.Wallet().GetMoneyValue(MoneyName::COINS), coins);
    play.Play(0.3);
    EXPECT_TRUE(play.Open("ItemCollectionRewardWindow"));
    play.Play(2);
    play.SavePicture("book_present");
    EXPECT_EQ(play.TextAt("ItemCollectionRewardWindow/Window/Body/Description"), "Gems: +3");
    play.Tap("ItemCollectionRewardWindow/Window/Buttons/Ok");
    play.Play(2);
    play.SavePicture("book_cards");
    play.Tap("ItemCollectionGridWindow/Book/Cards/Back");
    play.Play(0.3);
    // The bar begins anew after a present, so it shows 0 done; the length of the next stretch is
    // left open.
    EXPECT_EQ(play.TextAt("ItemCollectionGridWindow/Book/Progress/Text").substr(0, 2), "0/");
}

TEST(CollectionWindow, ACatAmongThePresentsIsSeenAndComes) {
    BookPlay play;
    play.Learn(100, 0);
    const auto& rows = Service<ICollectionRewardSettingsProvider>().Settings();
    const auto row = std::ranges::find(rows, "campcat_siamese_3", &CollectionRewardSettings::RewardName);
    // The row is read through this iterator below, which must not be done at the end.
    ASSERT_NE(row, rows.end());
    ASSERT_GE(int(Player().KnownItemsAndCats.size()), row->KnownItemsCount);
    // The known cards are cut to the exact count of the row and one of them is left waiting. If
    // the row asked for 40, 39 would be opened and the single tap below would reach 40.
    Player().KnownItemsAndCats.resize(std::size_t(row->KnownItemsCount));
    Player().ItemsAndCatsReadyForTap.Silent().assign(1, "yarn_1");
    auto& window = play.OpenBook<ItemCollectionGridWindow>({ItemLoader::Instance().Get("yarn_1")});
    EXPECT_TRUE(window.Owner().NeedChild("Book/Progress/Prize/Figure").IsActive());
    LazyGrid& cards = play.Cards(window, "Book/Cards/View/Content");
    play.Tap(*cards.CellOf(cards.Keys()[0]));
    play.Play(2);
    EXPECT_TRUE(
        play.Open("ItemCollectionRewardWindow")->Owner().NeedChild("Window/Body/Picture/Figure").IsActive());
    // The present is more than a picture: the cat has to stand on the board after the tap.
    EXPECT_EQ(play.CatsNamed("siamese_3"), 1);
}

TEST(CollectionWindow, AFullBookHasOnlyTheCardsInView) {
    BookPlay play;
    play.Learn(100, 5);
    // The one waiting card belongs to the last tab, so the book has to open scrolled to it. The
    // last tab then has a cell, while the first is out of view and CellOf gives null for it.
    Player().ItemsAndCatsReadyForTap.Silent().assign(1, "wonder_castle");
    auto& window = play.OpenBook<ItemCollectionGridWindow>();
    play.SavePicture("book_full");
    const LazyGrid& tabs = play.Cards(window, "Book/Types/View/Content");
    EXPECT_TRUE(tabs.CellOf(tabs.Keys().back())) << "a card waits there";
    EXPECT_FALSE(tabs.CellOf(tabs.Keys().front()));
}

TEST(CollectionWindow, TheShortFormShowsTypesAndCardsTogether) {
    BookPlay play;
    auto& window = play.OpenBook<ItemCollection>({ItemLoader::Instance().Get("yarn_1")});
    play.SavePicture("book_short");
    LazyGrid& cards = play.Cards(window, "Book/Cards/Content");
    // Keys are compared as pointers, so this has to be the very ItemData object that the loader
    // holds.
    EXPECT_EQ(cards.Keys()[0], ItemLoader::Instance().Get("yarn_1"));
    play.Tap(*cards.CellOf(cards.Keys()[0]));
    EXPECT_EQ(OpenedCards(), 1);
}

TEST(CatsBookWindow, LikeCatsMergeByThreeAndFive) {
    // The number of cats set out, how many stay as they were, and how many new ones one merge
    // brings.
    struct Case {
        int cats, left, results;
        bool prefersFive;
    };
    // Three give one. Of four, three merge and one stays, but with fives preferred four do
    // nothing. Five give two. Of seven, five give two and 2 stay, even though fives are not
    // preferred.
    for (const Case& c :
         {Case{3, 0, 1, false}, {4, 1, 1, false}, {4, 4, 0, true}, {5, 0, 2, true}, {7, 2, 2, false}}) {
        BookPlay play;
        // The choice is set before the cats come and the book opens, so the Merge buttons are
        // shown by it from the start.
        SettingsPreset::GameSettings().preferCatFiveMerges = c.prefersFive;
        play.AddCats("siamese_1", c.cats);
        auto& window = play.OpenBook<CatsCollection>();
        const auto* type = CatLoader::Instance().Get("siamese_1")->Type;
        LazyGrid& tabs = play.Cards(window, "Book/Tabs/Content");
        play.Tap(*tabs.CellOf(type));
        LazyGrid& cards = play.Cards(window, "Book/Cards/Content");
        ASSERT_EQ(int(cards.Keys().size()), c.cats);
        // The third card is there in every case, as the smallest one has three cats.
        Object& button = cards.CellOf(cards.Keys()[2])->NeedChild("Merge");
        EXPECT_EQ(button.IsActive(), c.results > 0);
        if (c.results > 0) {
            if (c.cats == 7) play.SavePicture("cats_before");
            play.Tap(button);
            play.Tap(button); // a second tap merges nothing more
            // While the merge runs, a single card stands for the result: seven cats leave 2 + 1 =
            // 3 cards. Once it is done there are 2 + 2 = 4, which the last check of the loop
            // counts.
            EXPECT_EQ(int(cards.Keys().size()), c.left + 1) << "the row closes up";
            play.Play(2);
            if (c.cats == 7) play.SavePicture("cats_after");
        }
        EXPECT_EQ(play.CatsNamed("siamese_1"), c.left) << c.cats;
        EXPECT_EQ(play.CatsNamed("siamese_2"), c.results) << c.cats;
        EXPECT_EQ(int(cards.Keys().size()), c.left + c.results);
    }
}

TEST(CatsBookWindow, TheShopsCatStandsFirstAndJoinsTheOthersWhenBought) {
    BookPlay play;
    play.AddCats("tabby_1", 1);
    play.Wallet().SetMoneyValue(MoneyName::COINS, 2000);
    auto& window = play.OpenBook<CatsCollection>();
    const auto* type = CatLoader::Instance().Get("tabby_1")->Type;
    play.Tap(*play.Cards(window, "Book/Tabs/Content").CellOf(type));
    play.SavePicture("cats_offer");
    LazyGrid& cards = play.Cards(window, "Book/Cards/Content");
    const auto offer = OfferOf(type);
    ASSERT_TRUE(offer);
    // The grid mixes cats with the shop's offer, and its keys are plain addresses, so the offer is
    // found by its pointer. It is held in a local for the rest of the test.
    ASSERT_EQ(cards.Keys().front(), offer.get());
    const std::size_t before = cards.Keys().size();
    // The price is read before buying, as the purchase may change the offer.
    const int price = PriceOf(*offer).front().GetCount();
    play.Tap(cards.CellOf(offer.get())->NeedChild("Item/Foot/Button"));
    play.Play(3);
    EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::COINS), 2000 - price);
    // One card more, with the offer still in front: the bought cat joins the row and does not take
    // the offer's place.
    EXPECT_EQ(cards.Keys().size(), before + 1);
    EXPECT_EQ(cards.Keys().front(), offer.get());
}

TEST(CollectionWindow, IsOfferedOnceTheFirstLevelIsWon) {
    BookPlay play;
    // Opens the HUD anew at every call, so the button is looked for as the player's levels stand
    // at that moment.
    const auto button = [&] {
        OpenHud();
        play.Frames(2);
        return Service<Stage>().Current().FindByName("ItemCollection");
    };
    EXPECT_FALSE(button());
    auto level = std::make_shared<LevelProgressState>("level_1");
    // A count of 1 makes the level a won one, which is what brings the button.
    level->SetCount(1);
    Player().Levels.Add(level);
    EXPECT_TRUE(button());
}

TEST(CatsBookWindow, TheFirstCatComesIntoTheOpenBook) {
    BookPlay play;
    auto& window = play.OpenBook<CatsCollection>();
    play.SavePicture("cats_none");
    EXPECT_TRUE(window.Owner().NeedChild("Book/Empty").IsActive());
    // The cat arrives while the book is open, so the tab, its card and the hidden Empty sign must
    // come without reopening it.
    play.AddCats("siamese_1", 1);
    const auto* type = CatLoader::Instance().Get("siamese_1")->Type;
    EXPECT_TRUE(play.Cards(window, "Book/Tabs/Content").CellOf(type));
    EXPECT_EQ(play.Cards(window, "Book/Cards/Content").Keys().size(), 1u);
    EXPECT_FALSE(window.Owner().NeedChild("Book/Empty").IsActive());
}

TEST(CatsBookWindow, AnotherFamilyOpensWhenTheLastOfOneLeaves) {
    BookPlay play;
    play.AddCats("calico_1", 1);
    play.AddCats("siamese_1", 1);
    auto& window = play.OpenBook<CatsCollection>();
    const auto* type = CatLoader::Instance().Get("siamese_1")->Type;
    play.Tap(*play.Cards(window, "Book/Tabs/Content").CellOf(type));
    // The siamese was added last, so it is at the back of the list, and it is the one whose tab is
    // open. Its tab has to go and the calico's cards take its place.
    WorldCats::Find()->RemoveCat(*WorldCats::Find()->All().back()->state);
    play.Frames(3);
    EXPECT_FALSE(play.Cards(window, "Book/Tabs/Content").CellOf(type));
    EXPECT_FALSE(play.Cards(window, "Book/Cards/Content").Keys().empty());
}

TEST(CatsBookWindow, ATapOnACardFindsTheCatOnTheBoard) {
    BookPlay play;
    play.AddCats("siamese_1", 1);
    auto& window = play.OpenBook<CatsCollection>();
    LazyGrid& cards = play.Cards(window, "Book/Cards/Content");
    play.Tap(*cards.CellOf(cards.Keys().back()));
    play.Play(2.5);
    EXPECT_FALSE(play.Open("CatsCollection"));
    const auto& cat = *WorldCats::Find()->All().back();
    const Rect seen = Service<WorldView>().MainCamera()->VisibleArea();
    // The cat's place is kept in saved coordinates and has to be turned into those of the world
    // before it is compared with what the camera sees.
    EXPECT_TRUE(seen.Contains(FromSaved(cat.Place().x, cat.Place().y)));
}

TEST(CatsBookWindow, ACatThatLeavesMeanwhileKeepsTheOthersFromMerging) {
    BookPlay play;
    SettingsPreset::GameSettings().preferCatFiveMerges = false;
    play.AddCats("siamese_1", 3);
    auto& window = play.OpenBook<CatsCollection>();
    play.Tap(*play.Cards(window, "Book/Tabs/Content").CellOf(CatLoader::Instance().Get("siamese_1")->Type));
    LazyGrid& cards = play.Cards(window, "Book/Cards/Content");
    // The tap only starts the merge. One of its three cats is taken away before time goes on, so 3
    // - 1 = 2 are left, too few for a merge, and both must stay in the game and in the row.
    play.Tap(cards.CellOf(cards.Keys()[0])->NeedChild("Merge"));
    for (const auto& cat : WorldCats::Find()->All())
        if (cat->state->Name == "siamese_1") {
            WorldCats::Find()->RemoveCat(*cat->state);
            // Removing a cat changes the list being walked, so the loop must not go on after it.
            break;
        }
    play.Play(2);
    EXPECT_EQ(play.CatsNamed("siamese_1"), 2);
    EXPECT_EQ(play.CatsNamed("siamese_2"), 0);
    EXPECT_EQ(cards.Keys().size(), 2u);
}

} // namespace
