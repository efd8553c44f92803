// Items on the board are looked at, sold, upgraded and opened, as a player does it.
#include "ui/UiPlay.h"

#include "board/CellSearch.h"
#include "data/catalogue/ItemLoader.h"
#include "screens/items/ItemScreens.h"
#include "state/settings/SettingsPreset.h"

namespace Purrfold {

namespace {

struct ItemScreenPlay : UiPlay {
    explicit ItemScreenPlay(const std::string& level = "Camp")
        : UiPlay(level) {
        BindItemScreens(context);
        ShowBoardScreens();
        Player().SetItemInfoOpened(true);
        Player().Money->AddMoneyValue(MoneyName::COINS, 1000, nullptr, MoneyCap::Ignored);
        Player().Money->AddMoneyValue(MoneyName::GEMS, 100);
        Play(1);
    }
    // On a free cell in the middle of the screen.
    CellCoords Put(const std::string& name) {
        Board& board = GetWorld().board;
        const Vec2 middle = Service<WorldView>().MainCamera()->ScreenToWorld({640, 400});
        const ItemData& data = *ItemLoader::Instance().Get(name);
        const CellCoords cell =
            CollectNearestEmptyCells(board, CellAt(middle), 1, {data.Width, data.Height}).at(0);
        const ItemId item = board.Place(Board::NewItem(data), cell);
        board.Tell(ItemAppeared{item, name, cell, ItemEntry::Placed, {}});
        Play(0.3);
        return cell;
    }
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
    const int coins = play.Wallet().GetMoneyValue(MoneyName::COINS), flowers = play.Count("flower_5");
    play.Tap("Inside/SellButton");
    play.Play(1);
    if (play.Open("SellConfirmWindow")) {
        play.SavePicture("item_sell");
        play.Tap("SellConfirmWindow/Window/Buttons/Sell");
        play.Play(1);
    }
    EXPECT_EQ(play.Count("flower_5"), flowers - 1);
    EXPECT_GT(play.Wallet().GetMoneyValue(MoneyName::COINS), coins);
    EXPECT_FALSE(play.Need("Container/Inside").IsActive());
}

TEST(ItemScreens, ARuinIsUpgradedOnlyWhenItIsPaid) {
    ItemScreenPlay play;
    const CellCoords cell = play.Put("ruin");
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
    Service<IWindowManager>().CloseAll({"NoMoneyWindow"});
    play.Play(1);
    play.Wallet().AddMoneyValue(MoneyName::COINS, 500, nullptr, MoneyCap::Ignored);
    play.Tap("UpgradeWindow/Window/Buttons/Upgrade");
    play.Play(1);
    EXPECT_FALSE(play.Open("UpgradeWindow"));
    EXPECT_EQ(play.NameAt(cell), "house_3");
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
    EXPECT_EQ(play.NameAt(cell), "chest_gem");
    const int gems = play.Wallet().GetMoneyValue(MoneyName::GEMS);
    play.TapCell(cell);
    play.Play(1);
    play.Tap("GemChestWindow/Window/Buttons/Open");
    play.Tap("GemChestWindow/Window/Buttons/Open"); // an impatient finger
    play.Play(1);
    EXPECT_NE(play.NameAt(cell), "chest_gem");
    EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::GEMS), gems - 15);
    EXPECT_EQ(play.GetWorld().bubbles.All().size(), 1u);
}

TEST(ItemScreens, OfAChoiceChestThePlayerKeepsTwo) {
    ItemScreenPlay play;
    const CellCoords cell = play.Put("chest_choice");
    play.TapCell(cell);
    play.Play(1.5);
    ASSERT_TRUE(play.Open("ChoiceChestWindow"));
    play.Tap("ChoiceChestWindow/Window/Close");
    play.Play(1);
    EXPECT_EQ(play.NameAt(cell), "chest_choice") << "nothing was chosen";
    play.TapCell(cell);
    play.Play(1.5);
    const auto& cards = play.Need("ChoiceChestWindow/Window/Body/Cards").Children();
    ASSERT_EQ(cards.size(), 4u);
    for (const int card : {0, 2, 3, 2, 3}) // the third one only after another is put back
        play.Tap(*cards[std::size_t(card)]);
    play.Play(0.5);
    play.SavePicture("chest_choice");
    play.Tap("ChoiceChestWindow/Window/Buttons/Confirm");
    play.Play(1);
    EXPECT_EQ(play.NameAt(cell), "");
    ASSERT_EQ(play.GetWorld().bubbles.All().size(), 1u);
    EXPECT_EQ(play.GetWorld().bubbles.All().begin()->second->Items.size(), 2u);
}

} // namespace

} // namespace Purrfold
