// Items on the board are looked at, sold, upgraded and opened, as a player does it.
#include "ui/UiPlay.h"

#include "board/CellSearch.h"
#include "board/view/BubbleView.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/catalogue/ShopData.h"
#include "data/catalogue/ShopLoader.h"
#include "data/rewards/RewardLoader.h"
#include "screens/items/ChoiceChestWindow.h"
#include "screens/items/CloudWindows.h"
#include "screens/items/GiveBubbleReward.h"
#include "screens/items/ItemScreens.h"
#include "state/outside/Ads.h"
#include "state/settings/SettingsPreset.h"
#include "ui/purchases/PurchaseButton.h"

namespace Purrfold {

namespace {

// A level with the item screens over it and a wallet filled beforehand. Put and TapCell do the
// steps nearly every test begins with: set an item in sight and tap it.
struct ItemScreenPlay : UiPlay {
    explicit ItemScreenPlay(const std::string& level = "Camp")
        : UiPlay(level) {
        BindItemScreens(context);
        AddPurchaseComponents(context.Get<ComponentRegistry>());
        ShowBoardScreens();
        Player().SetItemInfoOpened(true);
        // The cap is ignored so that the full 1000 coins arrive, whatever limit the wallet has at
        // this point.
        Player().Money->AddMoneyValue(MoneyName::COINS, 1000, nullptr, MoneyCap::Ignored);
        Player().Money->AddMoneyValue(MoneyName::GEMS, 100);
        Play(1);
    }
    // On a free cell in the middle of the screen.
    CellCoords Put(const std::string& name) {
        Board& board = GetWorld().board;
        // The point of the screen is turned into a place in the world and then into a cell. The
        // search takes the item's width and height into account, so a large item gets a free area
        // and not just one free cell; at(0) throws if none is found.
        const Vec2 middle = Service<WorldView>().MainCamera()->ScreenToWorld({640, 400});
        const ItemData& data = *ItemLoader::Instance().Get(name);
        const CellCoords cell =
            CollectNearestEmptyCells(board, CellAt(middle), 1, {data.Width, data.Height}).at(0);
        const ItemId item = board.Place(Board::NewItem(data), cell);
        // The message goes out after the item stands on its cell, so whoever hears it can find the
        // item there.
        board.Tell(ItemAppeared{item, name, cell, ItemEntry::Placed, {}});
        Play(0.3);
        return cell;
    }
    // Hides the TapCell of UiPlay, so calls on an ItemScreenPlay first move the bubbles out of the
    // way and then tap.
    void TapCell(CellCoords cell) {
        // A bubble above it would catch the tap.
        for (BubbleView* bubble : CurrentScene().AllComponents<BubbleView>())
            bubble->Owner().SetPosition({-100, -100});
        UiPlay::TapCell(cell);
    }
    // Counts the named items on the board and inside bubbles alike, so one that waits in a bubble
    // is not taken for lost.
    int Count(std::string_view name) {
        int count = GetWorld().board.Indexes.ItemsByName.GetCount(name);
        for (const auto& [id, bubble] : GetWorld().bubbles.All())
            count += int(std::ranges::count(bubble->Items, name, &BubbleItemData::Name));
        return count;
    }
};

TEST(ItemScreens, AnItemIsReadAboutAndSold) {
    ItemScreenPlay play;
    SettingsPreset::GameSettings().sellConfirm = true;
    play.TapCell(play.Put("flower_5"));
    play.Play(0.5);
    EXPECT_EQ(play.TextAt("Inside/TextBlock/Title"), "Daisy");
    play.SavePicture("item_info");
    play.Tap("Inside/Details");
    play.Play(1);
    ASSERT_TRUE(play.Open("ItemWindow"));
    play.SavePicture("item_window");
    play.Tap("ItemWindow/Window/Close");
    play.Play(1);
    // Both numbers are taken right before the sale, so whatever came earlier does not disturb the
    // comparison.
    const int coins = play.Wallet().GetMoneyValue(MoneyName::COINS), flowers = play.Count("flower_5");
    play.Tap("Inside/SellButton");
    play.Play(1);
    // The sale may pass through the question or not; in both cases one flower must be gone and the
    // coins must have grown.
    if (play.Open("SellConfirmWindow")) {
        play.SavePicture("item_sell");
        play.Tap("SellConfirmWindow/Window/Buttons/Sell");
        play.Play(1);
    }
    EXPECT_EQ(play.Count("flower_5"), flowers - 1);
    EXPECT_GT(play.Wallet().GetMoneyValue(MoneyName::COINS), coins);
    // The panel has to hide, as the item it told about no longer exists.
    EXPECT_FALSE(play.Need("Container/Inside").IsActive());
}

TEST(ItemScreens, ARuinIsUpgradedOnlyWhenItIsPaid) {
    ItemScreenPlay play;
    const CellCoords cell = play.Put("ruin");
    // Empties the wallet of coins, whatever it holds, so the first tap on Upgrade cannot be paid.
    // The empty result says that nothing was missing from the sum.
    ASSERT_TRUE(play.Wallet()
                    .TakeMoney({StuffMoney(MoneyName::COINS, play.Wallet().GetMoneyValue(MoneyName::COINS))})
                    .empty());
    play.TapCell(cell);
    play.Play(1);
    ASSERT_TRUE(play.Open("UpgradeWindow"));
    play.SavePicture("item_upgrade");
    play.Tap("UpgradeWindow/Window/Buttons/Upgrade");
    play.Play(1);
    EXPECT_TRUE(play.Open("UpgradeWindow")) << "it waits for the money";
    EXPECT_EQ(play.NameAt(cell), "ruin");
    // The notice about the missing money is closed, leaving the upgrade window free for the second
    // try.
    Service<IWindowManager>().CloseAll({"NoMoneyWindow"});
    play.Play(1);
    play.Wallet().AddMoneyValue(MoneyName::COINS, 500, nullptr, MoneyCap::Ignored);
    play.Tap("UpgradeWindow/Window/Buttons/Upgrade");
    play.Play(1);
    EXPECT_FALSE(play.Open("UpgradeWindow"));
    EXPECT_EQ(play.NameAt(cell), "house_3");
    // The upgrade costs 400: of the 500 coins just added, 100 remain.
    EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::COINS), 100);
}

TEST(ItemScreens, AChestStaysUntilItIsOpenedAndPaid) {
    ItemScreenPlay play;
    const CellCoords cell = play.Put("chest_gem");
    play.TapCell(cell);
    play.Play(1);
    ASSERT_TRUE(play.Open("GemChestWindow"));
    play.SavePicture("chest");
    play.Tap("GemChestWindow/Window/Close");
    play.Play(1);
    // Closing the window is not opening the chest: it stays on its cell and can be tapped again.
    EXPECT_EQ(play.NameAt(cell), "chest_gem");
    const int gems = play.Wallet().GetMoneyValue(MoneyName::GEMS);
    play.TapCell(cell);
    play.Play(1);
    play.Tap("GemChestWindow/Window/Buttons/Open");
    play.Tap("GemChestWindow/Window/Buttons/Open"); // an impatient finger
    play.Play(1);
    EXPECT_NE(play.NameAt(cell), "chest_gem");
    // Two taps on Open, but the 15 gems are taken once.
    EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::GEMS), gems - 15);
    // What was in the chest comes out in a single bubble, so a second one would mean it had been
    // opened twice.
    EXPECT_EQ(play.GetWorld().bubbles.All().size(), 1u);
}

TEST(ItemScreens, EveryKindOfChestOpensOnce) {
    ItemScreenPlay play;
    auto films = std::make_unique<EndlessFilms>();
    // The reference is taken before the pointer is moved away; the context then keeps the object,
    // so its counter can still be read at the end.
    const EndlessFilms& cinema = *films;
    play.context.Bind<IADManager>(std::move(films));
    for (const char* chest : {"chest_1", "chest_2", "chest_3", "chest_4", "chest_video", "lamp_wish"}) {
        const CellCoords cell = play.Put(chest);
        play.TapCell(cell);
        play.Play(1);
        ASSERT_TRUE(play.Open("ChestWindow")) << chest;
        play.SavePicture(std::string("open_") + chest);
        // Counted anew for every chest, since bubbles of the earlier ones may still be there.
        const auto before = play.GetWorld().bubbles.All().size();
        play.Tap("ChestWindow/Window/Buttons/Open");
        play.Tap("ChestWindow/Window/Buttons/Open");
        play.Play(1);
        EXPECT_EQ(play.NameAt(cell), "") << chest;
        // At most one more, not exactly one: the check is against a second opening by the second
        // tap and does not demand that a chest yields a bubble.
        EXPECT_LE(play.GetWorld().bubbles.All().size(), before + 1) << chest;
        play.SavePicture(std::string("opened_") + chest);
        // Opening a chest may also bring the reward window of the collection, which would cover
        // the next chest.
        Service<IWindowManager>().CloseAll({"ChestWindow", "ItemCollectionRewardWindow"});
        play.Play(1);
    }
    // Of the six kinds, two films are shown in all, so the second tap must not start another.
    EXPECT_EQ(cinema.shown, 2);
}

TEST(ItemScreens, OfAChoiceChestThePlayerKeepsTwo) {
    ItemScreenPlay play;
    const CellCoords cell = play.Put("chest_choice");
    play.TapCell(cell);
    play.Play(1.5);
    ASSERT_TRUE(play.Open("ChoiceChestWindow"));
    // Reads the names from the window that is open at the moment of the call, so the lists before
    // and after reopening can be compared.
    const auto names = [&] {
        std::vector<std::string> texts;
        for (const Object* card : play.Need("ChoiceChestWindow/Window/Body/Cards").Children())
            texts.push_back(card->NeedChild("Name").Need<Label>().Text());
        return texts;
    };
    const auto laidOut = names();
    play.Tap("ChoiceChestWindow/Window/Close");
    play.Play(1);
    EXPECT_EQ(play.NameAt(cell), "chest_choice") << "nothing was chosen";
    play.TapCell(cell);
    play.Play(1.5);
    EXPECT_EQ(names(), laidOut) << "other things have their price";
    const auto& cards = play.Need("ChoiceChestWindow/Window/Body/Cards").Children();
    // The taps below go up to index 3, so four cards are needed.
    ASSERT_EQ(cards.size(), 4u);
    // Cards 0 and 2 are chosen, and 3 is refused because two is the limit. Tapping 2 again puts it
    // back, after which 3 is accepted: 0 and 3 remain.
    for (const int card : {0, 2, 3, 2, 3}) // the third one only after another is put back
        play.Tap(*cards[std::size_t(card)]);
    play.Play(0.5);
    play.SavePicture("chest_choice");
    play.Tap("ChoiceChestWindow/Window/Buttons/Confirm");
    play.Play(1);
    EXPECT_EQ(play.NameAt(cell), "");
    ASSERT_EQ(play.GetWorld().bubbles.All().size(), 1u);
    // Both chosen things share one bubble.
    EXPECT_EQ(play.GetWorld().bubbles.All().begin()->second->Items.size(), 2u);
}

TEST(ItemScreens, AChoiceThatCannotBePaidStaysOpen) {
    ItemScreenPlay play;
    const auto chest = Board::NewItem(*ItemLoader::Instance().Get("chest_choice"));
    // The window is shown directly with a price of 5 gems; the chest is made for it but not placed
    // on the board.
    Service<IWindowManager>().Show<ChoiceChestWindow>(
        {RewardLoader::Instance().Get("open_chest_choice"), chest, {StuffMoney(MoneyName::GEMS, 5)}});
    play.Play(1.5);
    const auto& cards = play.Need("ChoiceChestWindow/Window/Body/Cards").Children();
    play.Tap(*cards.at(0));
    play.Tap(*cards.at(1));
    play.Play(0.5);
    // Confirms a choice that cannot be paid, expects the named window, closes it and checks that
    // the choice is still open. The cards are not tapped again between the tries, so the final
    // payment relies on the choice having been kept.
    const auto confirm = [&](const char* told) {
        play.Tap("ChoiceChestWindow/Window/Buttons/Confirm");
        play.Play(1);
        EXPECT_TRUE(play.Open(told)) << told;
        Service<IWindowManager>().CloseAll({told});
        play.Play(1);
        EXPECT_TRUE(play.Open("ChoiceChestWindow")) << "with what was chosen";
    };
    // With purchases switched off, a different window explains the refusal than when gems are
    // short.
    SettingsPreset::GameSettings().purchases = false;
    confirm("CannotSpendGemsInfoWindow");
    SettingsPreset::GameSettings().purchases = true;
    // One gem less than the price of 5; the 5 set afterwards are just enough.
    play.Wallet().SetMoneyValue(MoneyName::GEMS, 4);
    confirm("NoMoneyWindow");
    play.Wallet().SetMoneyValue(MoneyName::GEMS, 5);
    play.Tap("ChoiceChestWindow/Window/Buttons/Confirm");
    play.Play(1);
    EXPECT_FALSE(play.Open("ChoiceChestWindow"));
}

TEST(ItemScreens, AControlHandsOutOneBubbleForEachPresent) {
    ItemScreenPlay play;
    const std::size_t before = play.GetWorld().bubbles.All().size();
    auto& control = play.CurrentScene().AddObject("Presents").Add<GiveBubbleReward>();
    // The number after the colon says how many, and without one it is a single present: 2 + 0 + 1
    // = 3 bubbles.
    control.SetItems("yarn_3:2 wood_1:0 sun_1");
    control.GiveReward();
    EXPECT_EQ(play.GetWorld().bubbles.All().size(), before + 3);
}

TEST(ItemScreens, AnAviaryGrowsByATapOnItsNextCard) {
    ItemScreenPlay play;
    Player().SetStarCount(0);
    const CellCoords cell = play.Put("lighthouse_1");
    play.TapCell(cell);
    play.Play(1);
    ASSERT_TRUE(play.Need("Aviary").IsActive());
    // Finds the card anew at every call, so it is right even after the panel was opened again.
    const auto card = [&](std::size_t i) -> const Object& {
        return *play.Need("Aviary/ScrollView/Content").Children().at(i);
    };
    play.Tap(card(0));
    play.Play(0.5);
    play.SavePicture("aviary_without_stars");
    // Without stars the building must not grow, although the wallet has coins enough for the 500
    // this stage costs.
    EXPECT_EQ(play.NameAt(cell), "lighthouse_1");
    Player().SetStarCount(12);
    play.Play(1);
    // The cell is tapped again after the stars have come, so the panel is opened with the new
    // number of stars.
    play.TapCell(cell);
    play.Play(1);
    play.SavePicture("aviary");
    play.Tap(card(1)); // the last stage has to wait
    play.Play(0.5);
    EXPECT_EQ(play.NameAt(cell), "lighthouse_1");
    const int coins = play.Wallet().GetMoneyValue(MoneyName::COINS);
    play.Tap(card(0));
    play.Play(1);
    EXPECT_EQ(play.NameAt(cell), "lighthouse_2");
    // The refused taps cost nothing; just the growth to lighthouse_2 takes its 500 coins.
    EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::COINS), coins - 500);
}

TEST(ItemScreens, ABuildingsCardThatIsPulledGoesWithItsPanel) {
    ItemScreenPlay play;
    Player().SetStarCount(12);
    play.TapCell(play.Put("lighthouse_1"));
    play.Play(1);
    Object& panel = play.Need("Aviary");
    // A reference to the live list of children, not a copy, so its size follows what is added and
    // removed during the pull.
    const auto& shown = panel.Parent()->Children();
    const std::size_t before = shown.size();
    const Vec2 card = play.PlaceOf(*play.Need("Aviary/ScrollView/Content").Children().front());
    play.Touch(PointerPhase::Down, card);
    play.Touch(PointerPhase::Move, card + Vec2{0, -120});
    play.Frame();
    // Pulling the card 120 upwards puts one more object beside the panel, which has to vanish when
    // the pull ends.
    EXPECT_EQ(shown.size(), before + 1);
    // The panel is hidden in the middle of the pull. The later release of the finger must still
    // clear away the pulled card.
    panel.SetActive(false);
    play.Touch(PointerPhase::Up, card + Vec2{0, -120});
    play.Play(1);
    EXPECT_EQ(shown.size(), before);

    panel.SetActive(true); // and when all of it is left
    play.Play(1);
    play.Touch(PointerPhase::Down, card);
    play.Touch(PointerPhase::Move, card + Vec2{0, -120});
    play.Frame();
    ASSERT_EQ(shown.size(), before + 1);
    // The parent goes with the panel and its list of children, so neither panel nor shown may be
    // used from here on. The test passes if letting go of the card afterwards does no harm.
    panel.Parent()->Destroy();
    play.Touch(PointerPhase::Up, card);
    play.Play(1);
}

TEST(ItemScreens, ABuildingAsksBeforeItTakesGems) {
    ItemScreenPlay play;
    // Plenty of stars, so the gems are the one thing left to be asked about.
    Player().SetStarCount(1000);
    const CellCoords cell = play.Put("lighthouse_3");
    play.TapCell(cell);
    play.Play(1);
    play.Wallet().SetMoneyValue(MoneyName::GEMS, 200);
    play.Wallet().SetMoneyValue(MoneyName::COINS, 2000);
    play.Tap(*play.Need("Aviary/ScrollView/Content").Children().front());
    play.Play(1);
    play.SavePicture("aviary_question");
    EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::GEMS), 200);
    play.Tap("MessageWindow/Window/Buttons/Yes");
    // The 50 gems are taken right at the answer, before another step is played; the building
    // itself is looked at after one.
    EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::GEMS), 150);
    play.Play(1);
    EXPECT_EQ(play.NameAt(cell), "lighthouse_4");
}

// The windows that tell about clouds and islands, for the eye.
TEST(ItemScreens, CloudsAndIslandsSpeakEveryLanguage) {
    ItemScreenPlay play;
    const auto isle = IsleLoader::Instance().GetAll().front();
    // The preset and the isle are matched by StoreID, and the result is asserted before it is
    // used, since an isle without a preset would give the end of the list.
    const auto preset = std::ranges::find(PresetsLoader::Instance().GetAll(), isle->StoreID,
                                          [](const PresetData* one) { return one->StoreID; });
    ASSERT_NE(preset, PresetsLoader::Instance().GetAll().end());
    // Each opener is paired with the id of the window it brings; the id then serves to check it,
    // to name its picture and to close it.
    const std::vector<std::pair<const char*, std::function<void()>>> windows{
        {"CloudLockedWindow",
         [] {
             Service<IWindowManager>().Show<CloudLockedWindow>({120, 350});
         }},
        {"GoldCloudWindow", [&] { Service<IWindowManager>().Show<GoldCloudWindow>({*preset}); }},
        {"GoldCloudInfoWindow", [&] { ShowIsleInfo(*isle); }},
        {"ForceToCampWindow", [] { ShowForceToCamp(); }}};
    // Four languages with four windows make 16 pictures. The language is changed before a window
    // opens, so its texts are built in the new one.
    for (const char* language : {"German", "Russian", "Korean", "English"}) {
        play.Speak(language);
        for (const auto& [id, open] : windows) {
            open();
            play.Play(1.5);
            ASSERT_TRUE(play.Open(id)) << id;
            play.SavePicture(std::string(id) + "-" + language);
            Service<IWindowManager>().CloseAll({id});
            play.Play(1);
        }
    }
}

} // namespace

} // namespace Purrfold
