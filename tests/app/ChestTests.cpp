// Chests opened by time, by gems and by a film, and the game killed half way: the player has the chest, or
// what he has opened it for, and never both or neither.
#include "KilledGame.h"
#include "board/CellSearch.h"
#include "board/view/BoardSpace.h"
#include "data/catalogue/ItemLoader.h"
#include "engine/ui/Label.h"
#include "shop/ads/LocalAds.h"
#include "shop/chests/TimedChestsStorage.h"
#include "state/board/LevelJState.h"
#include "state/outside/Ads.h"
#include "state/outside/Location.h"

namespace Purrfold {
namespace {

constexpr double killedAfter[] = {0.02, 0.7, 3}; // seconds after the tap

struct ChestTest : KilledGame {
    static int Gems() { return Player().Money->GetMoneyValue(MoneyName::GEMS); }
    static int Bubbled() {
        int count = 0;
        for (const auto& bubble : Service<Location>().LevelState->Bubbles)
            count += int(bubble->Items.size());
        return count;
    }
    static int Count(const std::string& name) {
        int count = World::Find()->board.Indexes.ItemsByName.GetCount(name);
        for (const auto& bubble : Service<Location>().LevelState->Bubbles)
            count += int(std::ranges::count(bubble->Items, name, &BubbleItemData::Name));
        return count;
    }
    std::string Slot(int place, const std::string& part) const {
        return "TimedChestsStorage/Window/Body/Slot" + std::to_string(place) + "/Chest/" + part;
    }
    std::string TextOf(const std::string& path) const { return game->Need(path).Need<Label>().Text(); }
    void OpenStorage() const {
        CloseWindows();
        Service<IWindowManager>().Show<TimedChestsStorage>();
        game->Play(1);
    }
    // Into the middle of the picture, where a finger finds it.
    void PutChest(const std::string& name) const {
        CloseWindows();
        Board& board = World::Find()->board;
        const ItemData& data = *ItemLoader::Instance().Get(name);
        const Vec2 middle = Service<WorldView>().MainCamera()->ScreenToWorld({640, 400});
        board.Place(Board::NewItem(data), CollectNearestEmptyCells(board, CellAt(middle), 1, {1, 1}).at(0));
        game->Play(0.5);
        game->Save();
    }
    void TapChest(const std::string& name) const {
        CloseWindows();
        for (const BoardItem* item : World::Find()->board.Items())
            if (item->Name() == name) return game->TapWorld(PlaceOf(item->Cell));
        ADD_FAILURE() << name << " is not there";
    }
};

TEST_F(ChestTest, OpensWhileTheGameIsClosed) {
    KillAndOpen(May(3, 9));
    TimedChest* chests = &Player().TimedChest;
    ASSERT_TRUE(chests->AddChest("chest_2") && chests->AddChest("chest_3"));
    game->Save();
    OpenStorage();
    game->Tap(Slot(0, "Open"));
    game->Play(3);
    KillAndOpen(May(3, 10, 30)); // half of its three hours
    chests = &Player().TimedChest;
    ASSERT_EQ(chests->GetChestState(0), ChestState::Opening);
    OpenStorage();
    EXPECT_NE(TextOf(Slot(0, "Skip/Text")).find("<sprite=1>2"), std::string::npos) << "half of the price";
    EXPECT_NE(TextOf(Slot(1, "Skip/Text")).find("<sprite=1>12"), std::string::npos) << "all of it";
    EXPECT_TRUE(TextOf(Slot(0, "Bar/Text")).starts_with("01:29:")) << TextOf(Slot(0, "Bar/Text"));
    game->MoveWallClock(3600); // the device slept
    game->Play(0.2);
    EXPECT_TRUE(TextOf(Slot(0, "Bar/Text")).starts_with("00:29:")) << TextOf(Slot(0, "Bar/Text"));
    EXPECT_NE(TextOf(Slot(1, "Skip/Text")).find("<sprite=1>12"), std::string::npos);

    const int before = Count("chest_2");
    int hour = 13;
    for (const double seconds : killedAfter) {
        KillAndOpen(May(3, hour++));
        if (Player().TimedChest.ContainChest(0)) {
            ASSERT_EQ(Player().TimedChest.GetChestState(0), ChestState::Ready);
            OpenStorage();
            game->Tap(Slot(0, "Get"));
            game->Play(seconds);
        }
        KillAndOpen(May(3, hour++));
        EXPECT_EQ(Count("chest_2") + Player().TimedChest.ContainChest(0), before + 1) << seconds;
    }
    EXPECT_EQ(Count("chest_2"), before + 1);
    EXPECT_EQ(Player().TimedChest.GetChestState(1), ChestState::Locked);
}

TEST_F(ChestTest, IsPaidInGemsOnce) {
    KillAndOpen(May(3, 9));
    Player().Money->AddMoneyValue(MoneyName::GEMS, 100);
    ASSERT_TRUE(Player().TimedChest.AddChest("chest_2") && Player().TimedChest.AddChest("chest_3"));
    ASSERT_TRUE(Player().TimedChest.OpenChest(0));
    game->Save();
    const int gems = Gems(), before = Count("chest_3");
    constexpr int price = 12;
    int hour = 9;
    for (const double seconds : killedAfter) {
        if (Player().TimedChest.ContainChest(1)) {
            OpenStorage();
            game->Tap(Slot(1, "Skip"));
            game->Play(seconds);
        }
        KillAndOpen(May(3, 9, ++hour));
        const int waits = Player().TimedChest.ContainChest(1);
        EXPECT_EQ(Count("chest_3"), before + 1 - waits) << seconds;
        EXPECT_EQ(Gems(), gems - price * (1 - waits)) << seconds;
    }
    EXPECT_EQ(Gems(), gems - price);
    EXPECT_EQ(Player().TimedChest.GetChestState(0), ChestState::Opening) << "the other one goes on";
}

TEST_F(ChestTest, OnTheBoardIsPaidInGemsOnce) {
    KillAndOpen(May(3, 9));
    Player().Money->AddMoneyValue(MoneyName::GEMS, 100);
    PutChest("chest_gem");
    const int gems = Gems(), bubbled = Bubbled(), chests = Count("chest_gem");
    int minute = 0;
    for (const double seconds : killedAfter) {
        if (Count("chest_gem") == chests) {
            TapChest("chest_gem");
            game->Play(1);
            game->Tap("GemChestWindow/Window/Buttons/Open");
            game->Play(seconds);
        }
        KillAndOpen(May(3, 9, ++minute));
        const bool isOpened = Count("chest_gem") < chests;
        EXPECT_EQ(Gems(), gems - (isOpened ? 15 : 0)) << seconds;
        EXPECT_EQ(Bubbled() > bubbled, isOpened) << seconds;
    }
    EXPECT_EQ(Gems(), gems - 15);
}

TEST_F(ChestTest, OpensAfterAFilmThatWasWatched) {
    KillAndOpen(May(3, 9));
    PutChest("chest_video");
    const int bubbled = Bubbled();
    int minute = 0;
    const auto watch = [&](double seconds) {
        Service<IADManager>().Initialize();
        TapChest("chest_video");
        game->Play(1);
        game->Tap("ChestWindow/Window/Buttons/Open");
        game->Play(seconds);
    };
    watch(2);
    game->Tap("PretendVideo/Close"); // early
    game->Play(3);
    EXPECT_FALSE(game->Find("ChestWindow"));
    EXPECT_EQ(Count("chest_video"), 1);
    watch(3); // nothing is locked
    EXPECT_TRUE(game->Find("PretendVideo"));
    KillAndOpen(May(3, 9, ++minute));
    EXPECT_EQ(Count("chest_video"), 1) << "killed in the middle of the film";
    EXPECT_EQ(Bubbled(), bubbled);
    for (const double seconds : killedAfter) {
        if (Count("chest_video") == 1) {
            watch(1);
            game->Press(Key::Escape); // impatient, but he stays to the end
            game->Play(PretendVideo::Length - 1 + seconds);
        }
        KillAndOpen(May(3, 9, ++minute));
        EXPECT_EQ(Bubbled() > bubbled, Count("chest_video") == 0) << seconds;
    }
    EXPECT_EQ(Count("chest_video"), 0);
}

} // namespace
} // namespace Purrfold
