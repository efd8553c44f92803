// Chests opened by time, by gems and by a film, and the game killed half way: the player has the chest, or
// what he has opened it for, and never both or neither.
#include "KilledGame.h"
#include "board/CellSearch.h"
#include "board/view/BoardSpace.h"
#include "data/catalogue/ItemLoader.h"
#include "engine/draw/WorldCamera.h"
#include "engine/ui/Label.h"
#include "shop/ads/LocalAds.h"
#include "shop/chests/TimedChestsStorage.h"
#include "state/board/LevelJState.h"
#include "state/outside/Ads.h"
#include "state/outside/Location.h"

namespace Purrfold {
namespace {

// A loop over these goes on from the save that the last kill left. If the kill came before the
// saving, the chest is still there and is opened again; after the third round it must be gone.
constexpr double killedAfter[] = {0.02, 0.7, 3}; // seconds after the tap; the last time it is saved

struct ChestTest : KilledGame {
    static int Gems() { return Player().Money->GetMoneyValue(MoneyName::GEMS); }
    // Counts the things inside the bubbles, not the bubbles, since one bubble may hold several.
    static int Bubbled() {
        int count = 0;
        for (const auto& bubble : Service<Location>().LevelState->Bubbles)
            count += int(bubble->Items.size());
        return count;
    }
    // A chest that was handed out may lie on the board or still float in a bubble, so both are
    // counted and it makes no difference which it is.
    static int Count(const std::string& name) {
        int count = World::Find()->board.Indexes.ItemsByName.GetCount(name);
        for (const auto& bubble : Service<Location>().LevelState->Bubbles)
            count += int(std::ranges::count(bubble->Items, name, &BubbleItemData::Name));
        return count;
    }
    // For place 1 and "Skip/Text" this gives TimedChestsStorage/Window/Body/Slot1/Chest/Skip/Text.
    // Places count from 0.
    std::string Slot(int place, const std::string& part) const {
        return "TimedChestsStorage/Window/Body/Slot" + std::to_string(place) + "/Chest/" + part;
    }
    std::string TextOf(const std::string& path) const { return game->Need(path).Need<Label>().Text(); }
    void OpenStorage() const {
        CloseWindows();
        Service<IWindowManager>().Show<TimedChestsStorage>();
        game->Play(1);
    }
    // The game goes on for so long, and is gone.
    void KillAfter(double seconds, std::int64_t when) {
        game->Play(seconds);
        // Comparing doubles exactly is right here, because the tests pass the very value from
        // killedAfter. Only the longest wait is sure to be saved; the shorter ones are left to
        // chance on purpose, since either outcome must be whole.
        if (seconds == killedAfter[2]) game->Save(); // a busy disk may take longer
        KillAndOpen(when);
    }
    // Into the middle of the picture, where a finger finds it.
    void PutChest(const std::string& name) {
        CloseWindows();
        Board& board = World::Find()->board;
        const ItemData& data = *ItemLoader::Instance().Get(name);
        const Vec2 middle = Service<WorldView>().MainCamera()->ScreenToWorld({640, 400});
        // If the board has no empty cell, at(0) throws and the test ends here instead of going on
        // with a wrong cell.
        cell = CollectNearestEmptyCells(board, CellAt(middle), 1, {1, 1}).at(0);
        const ItemId chest = board.Place(Board::NewItem(data), cell);
        // The chest was placed directly, so its appearance is told by hand for those who listen to
        // the board, such as its picture.
        board.Tell(ItemAppeared{chest, name, cell, ItemEntry::Placed, {}});
        game->Play(0.5);
        // Without this save the first kill could take the chest itself away, and the test would
        // count it as opened.
        game->Save();
    }
    void TapChest() const {
        CloseWindows();
        // A cat may stand before it.
        for (int i = 0; i < 8 && Service<IWindowManager>().GetWindows().empty(); ++i) {
            game->TapWorld(PlaceOf(cell));
            game->Play(1);
        }
    }
    // Asks by cell and name, because after a kill the world is read anew and no pointer to the old
    // item may be used.
    bool IsThere(const std::string& name) const {
        const BoardItem* item = World::Find()->board.ItemAt(cell);
        return item && item->Name() == name;
    }
    CellCoords cell;
};

TEST_F(ChestTest, OpensWhileTheGameIsClosed) {
    KillAndOpen(May(3, 9));
    // Points into the player of the running game, so it has to be taken again after KillAndOpen.
    TimedChest* chests = &Player().TimedChest;
    ASSERT_TRUE(chests->AddChest("chest_2") && chests->AddChest("chest_3"));
    game->Save();
    OpenStorage();
    game->Tap(Slot(0, "Open"));
    game->Play(3);
    game->Save();                // a busy disk takes longer than the game's two seconds
    // From 9:00 to 10:31 are 91 of 180 minutes, so 1:29 and the few seconds before the tap are
    // left.
    KillAndOpen(May(3, 10, 31)); // half of its three hours
    chests = &Player().TimedChest;
    ASSERT_EQ(chests->GetChestState(0), ChestState::Opening);
    OpenStorage();
    EXPECT_NE(TextOf(Slot(0, "Skip/Text")).find("<sprite=1>2"), std::string::npos) << "half of the price";
    EXPECT_NE(TextOf(Slot(1, "Skip/Text")).find("<sprite=1>12"), std::string::npos) << "all of it";
    EXPECT_TRUE(TextOf(Slot(0, "Bar/Text")).starts_with("01:29:")) << TextOf(Slot(0, "Bar/Text"));
    // An hour passes on the wall clock but only 0.2 seconds are played, so the bar can fall from
    // 1:29 to 0:29 only by the clock. The locked chest keeps its full price.
    game->MoveWallClock(3600); // the device slept
    game->Play(0.2);
    EXPECT_TRUE(TextOf(Slot(0, "Bar/Text")).starts_with("00:29:")) << TextOf(Slot(0, "Bar/Text"));
    EXPECT_NE(TextOf(Slot(1, "Skip/Text")).find("<sprite=1>12"), std::string::npos);

    const int before = Count("chest_2");
    // The chest is due at about 12:00, so at 13:00 it is ready. Each round uses two hours, one for
    // opening the game and one for the kill.
    int hour = 13;
    for (const double seconds : killedAfter) {
        KillAndOpen(May(3, hour++));
        if (Player().TimedChest.ContainChest(0)) {
            ASSERT_EQ(Player().TimedChest.GetChestState(0), ChestState::Ready);
            OpenStorage();
            game->Tap(Slot(0, "Get"));
            // A single frame, so that the window is seen even in the round where the game is
            // killed 0.02 seconds later.
            game->Frame();
            EXPECT_TRUE(game->Find("ReceivedWindow")) << "it is shown what came";
        }
        KillAfter(seconds, May(3, hour++));
        // ContainChest counts as 1 or 0. The chest is either still in its slot or handed out, so
        // the sum is before + 1 in both cases; 2 more would be a double, 0 more a loss.
        EXPECT_EQ(Count("chest_2") + Player().TimedChest.ContainChest(0), before + 1) << seconds;
    }
    EXPECT_EQ(Count("chest_2"), before + 1);
    EXPECT_EQ(Player().TimedChest.GetChestState(1), ChestState::Locked);
}

TEST_F(ChestTest, IsPaidInGemsOnce) {
    KillAndOpen(May(3, 9));
    Player().Money->AddMoneyValue(MoneyName::GEMS, 100);
    ASSERT_TRUE(Player().TimedChest.AddChest("chest_2") && Player().TimedChest.AddChest("chest_3"));
    // The first slot is being opened, so the second stays locked and costs its full price of 12
    // gems.
    ASSERT_TRUE(Player().TimedChest.OpenChest(0));
    game->Save();
    const int gems = Gems(), before = Count("chest_3");
    constexpr int price = 12;
    int minute = 0;
    for (const double seconds : killedAfter) {
        // Once the chest is paid for and saved, the later rounds only kill and open the game, and
        // nothing may change any more.
        if (Player().TimedChest.ContainChest(1)) {
            OpenStorage();
            game->Tap(Slot(1, "Skip"));
            game->Play(1);
            game->Tap("MessageWindow/Window/Buttons/Yes");
        }
        KillAfter(seconds, May(3, 9, ++minute));
        const int waits = Player().TimedChest.ContainChest(1);
        EXPECT_EQ(Count("chest_3"), before + 1 - waits) << seconds;
        // Both sides move together: while the chest waits, no gem is gone and none was handed out;
        // once it is gone, 12 gems are gone too.
        EXPECT_EQ(Gems(), gems - price * (1 - waits)) << seconds;
    }
    EXPECT_EQ(Gems(), gems - price);
    EXPECT_EQ(Player().TimedChest.GetChestState(0), ChestState::Opening) << "the other one goes on";
}

TEST_F(ChestTest, OnTheBoardIsPaidInGemsOnce) {
    KillAndOpen(May(3, 9));
    Player().Money->AddMoneyValue(MoneyName::GEMS, 100);
    PutChest("chest_gem");
    // Taken after the chest was put down, so any difference later comes from opening it.
    const int gems = Gems(), bubbled = Bubbled();
    int minute = 0;
    for (const double seconds : killedAfter) {
        if (IsThere("chest_gem")) {
            TapChest();
            game->Tap("GemChestWindow/Window/Buttons/Open");
        }
        KillAfter(seconds, May(3, 9, ++minute));
        const bool isOpened = !IsThere("chest_gem");
        EXPECT_EQ(Gems(), gems - (isOpened ? 15 : 0)) << seconds;
        // The contents come in bubbles, so there must be more in them exactly when the chest has
        // left its cell.
        EXPECT_EQ(Bubbled() > bubbled, isOpened) << seconds;
    }
    EXPECT_EQ(Gems(), gems - 15);
}

TEST_F(ChestTest, OpensAfterAFilmThatWasWatched) {
    KillAndOpen(May(3, 9));
    PutChest("chest_video");
    const int bubbled = Bubbled();
    int minute = 0;
    // Starts the film and stays for the given seconds. The ads are initialized in here because
    // after a kill the game and its services are new.
    const auto watch = [&](double seconds) {
        Service<IADManager>().Initialize();
        TapChest();
        game->Tap("ChestWindow/Window/Buttons/Open");
        game->Play(seconds);
    };
    watch(2);
    game->Tap("PretendVideo/Close"); // early
    game->Play(3);
    EXPECT_FALSE(game->Find("ChestWindow"));
    EXPECT_TRUE(IsThere("chest_video"));
    // A film that was closed early gives nothing, but the same chest must offer it again.
    watch(3); // nothing is locked
    // Makes sure that the kill below really falls into the middle of the film.
    EXPECT_TRUE(game->Find("PretendVideo"));
    KillAndOpen(May(3, 9, ++minute));
    EXPECT_TRUE(IsThere("chest_video")) << "killed in the middle of the film";
    EXPECT_EQ(Bubbled(), bubbled);
    for (const double seconds : killedAfter) {
        if (IsThere("chest_video")) {
            watch(1);
            game->Press(Key::Escape); // impatient, but he stays to the end
            // With the second from watch this reaches the end of the film, so the times in
            // killedAfter are counted from there.
            game->Play(PretendVideo::Length - 1);
        }
        KillAfter(seconds, May(3, 9, ++minute));
        EXPECT_EQ(Bubbled() > bubbled, !IsThere("chest_video")) << seconds;
    }
    EXPECT_FALSE(IsThere("chest_video"));
}

} // namespace
} // namespace Purrfold
