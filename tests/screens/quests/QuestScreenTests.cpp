/*
 * Plays the quest screens in real levels and in the camp, and checks what the player sees and can
 * press. A test builds a QuestPlay, which opens the scene, the quests, the HUD and the hint hands,
 * and then taps, drags or sets quest state directly. Windows and hands answer over simulated time,
 * so a stretch of Play usually stands between an action and the look at its result. Quests, player
 * and windows are reached through shared services, so a test and the screens work on the same
 * state.
 */
#include "board/view/BoardSpace.h"
#include "board/view/BubbleView.h"
#include "board/view/GiftView.h"
#include "board/view/WorldZoomDrag.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/catalogue/QuestAims.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/ui/Image.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "online/OnlineService.h"
#include "quests/AimCounting.h"
#include "quests/CalendarRewardManager.h"
#include "quests/DailyQuestManager.h"
#include "quests/QuestEnding.h"
#include "quests/WorldQuests.h"
#include "screens/quests/DailyFinishPopup.h"
#include "screens/quests/DailyWindow.h"
#include "screens/quests/HintHands.h"
#include "screens/quests/QuestInfoWindow.h"
#include "screens/quests/QuestScreens.h"
#include "screens/quests/QuestWindow.h"
#include "state/settings/SettingsPreset.h"
#include "ui/UiPlay.h"
#include "ui/widgets/QuestHelper.h"
#include "ui/windows/InfoWindows.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

// Keeps the way out of quest dialogs, in the order they report it, so that a test can compare the
// whole list.
struct DialogReports final : IGameLogging {
    std::vector<std::string> exits;
    void OnAnyEvent(std::string_view name, const LogValues& values) override {
        // The name is tested before the values are touched, so events of other names need not
        // carry an exit.
        if (name.starts_with("dlg_quest")) exits.push_back(std::get<std::string>(values.at("exit")));
    }
};

// A played level with quests and their windows bound. The tests use it for finding quests,
// finishing them by force and asking where a hand points.
struct QuestPlay : UiPlay {
    DialogReports reports;

    // The member reports is destroyed before the UiPlay base, so the context must let go of it
    // here or it would hold a dangling logger during the rest of the teardown.
    ~QuestPlay() { context.Lend<IGameLogging>(nullptr); } // windows that are still open report as they go

    explicit QuestPlay(const std::string& level, int catPower = 0)
        : UiPlay(level) {
        context.Lend<IGameLogging>(&reports);
        auto& bus = Service<SignalBus>();
        bus.Declare<DailyQuestsGenerated>();
        bus.Declare<CalendarRewardReceived>();
        bus.Declare<CatPowerChangedSignal>();
        BindQuests(context);
        RegisterQuestWindows(dynamic_cast<WindowManager&>(Service<IWindowManager>()));
        BindQuestScreens(context);
        // Power and camp are set before the scene is opened, so it starts with them and does not
        // see them change.
        Player().SetCatPower(catPower);
        Player().IsCampEnabled = true;
        // Nobody awaits the opening. The four frames after it let the scene come up before quests,
        // HUD and hints are put on it.
        Spawn(OpenBoardScene(level)).Release();
        Frames(4);
        WorldQuests::Instance().OpenPlayerQuests();
        OpenHud();
        ShowHints(CurrentScene());
        Play(1);
    }
    // Gives null once a quest has left the list, which is how a test sees that a claimed quest is
    // gone.
    QuestPointer Find(std::string_view name) const {
        for (const QuestPointer& quest : WorldQuests::Instance().Quests())
            if (quest->Name == name) return quest;
        return nullptr;
    }
    // Lets 0.6 seconds pass and gives the first hand that points at something. Asking therefore
    // moves the game on, and an empty answer means that no hand points now, though hands may
    // exist.
    std::optional<PointedPlace> WatchHand() {
        Play(0.6);
        for (const HintHand* hand : CurrentScene().AllComponents<HintHand>())
            if (const auto pointed = hand->Pointed()) return pointed;
        return std::nullopt;
    }
    // The card fills a 1280 by 720 canvas and is not taken away again, so whatever follows in the
    // test happens beneath it.
    void CoverTheBoard() { // as the cards of a lighthouse do
        Object& card = OpenCanvas().AddChild("Card");
        Area::Of(card).SetSizeDelta({1280, 720});
        card.Add<Image>();
    }
    // Brings a quest to its end without playing: counts are filled up to their goals, statuses
    // set, and only then is the ending told. It does not claim the quest; tests that need the
    // claim make it themselves.
    void ReachAll(const QuestPointer& quest) {
        for (const auto& aim : quest->Aims) {
            aim->Count = aim->Proto->Count;
            aim->Status = QuestAimStatus::FINISHED;
        }
        QuestEnding::Finish(quest);
    }
};

} // namespace

TEST(QuestScreens, TheBoardShowsWhatItWants) {
    QuestPlay play("level_2");
    play.SavePicture("quest_list");
    EXPECT_EQ(play.TextAt("List/Entry/Plate/Count"), "0/1");
    play.Tap("List/Entry");
    play.Play(1);
    ASSERT_TRUE(play.Open(QuestInfoWindow::Id));
    play.SavePicture("quest_info");

    play.Tap(Vec2{20, 20}); // beside the window
    play.Play(1);
    EXPECT_FALSE(play.Open(QuestInfoWindow::Id));
    // The whole list is compared, so a window that reported its closing twice would fail here as
    // well.
    EXPECT_EQ(play.reports.exits, std::vector<std::string>{"Outside"});
}

TEST(QuestScreens, TheWindowComesBackToItsPlaceFromBehindAnother) {
    QuestPlay play("level_2");
    play.Tap("List/Entry");
    play.Play(1);
    // The panel is held by reference while the other window comes and goes, so this relies on the
    // quest window being kept and not built anew.
    const Object& panel = play.Need("QuestInfoWindow/Window");
    const Vec2 place = play.PlaceOf(panel);
    ShowOptions above;
    above.overlap = true;
    Window* other = Service<IWindowManager>().Show<MessageWindow>({}, above);
    play.Play(2);
    other->Close();
    play.Play(2);
    EXPECT_NEAR(Distance(play.PlaceOf(panel), place), 0, 1);
}

TEST(QuestScreens, AFinishedQuestIsClaimedInItsWindow) {
    QuestPlay play("level_3");
    const QuestPointer side = play.Find("level_3_2");
    play.ReachAll(side);
    play.Play(2);
    play.SavePicture("quest_finished");
    Service<IWindowManager>().Show<QuestInfoWindow>({side, {100, 400}});
    play.Play(1.5);
    play.SavePicture("quest_claim");
    EXPECT_TRUE(play.Open(QuestInfoWindow::Id)->Owner().Child("Window/Check")) << "its goods came already";
    // Asked afresh at each call, because the answer changes when another window lies above.
    const auto isPointedAt = [] { return Service<QuestHelpers>().Find("level_3_2", true) != nullptr; };
    EXPECT_TRUE(isPointedAt());
    ShowInfo("CannotSpendGemsInfoWindow");
    play.Play(1);
    EXPECT_FALSE(isPointedAt()) << "the hand would press something in the window above";
    // Escape must close the upper window alone; the tap on Action below needs the quest window
    // still open.
    play.Press(Key::Escape);
    play.Play(1);
    play.Tap("Window/Buttons/Action");
    play.Play(1.5);
    EXPECT_EQ(play.Find("level_3_2"), nullptr);
    // Only one exit is expected: the info window closed by Escape must leave no quest report
    // behind.
    EXPECT_EQ(play.reports.exits, std::vector<std::string>{"Complete"});
    EXPECT_FALSE(play.Open(QuestInfoWindow::Id));
}

TEST(QuestScreens, TheStepToTakeIsShownAndAtTheEndTheFirst) {
    QuestPlay play("level_7");
    const QuestPointer quest = play.Find("level_7_main");
    // Each round reads the shown step and then finishes the first open one. The pictures go key_1,
    // key_2, stone_3, and when the three are finished the first comes back, so the fourth round
    // shows key_1 again.
    for (const char* picture : {"key_1", "key_2", "stone_3", "key_1"}) {
        EXPECT_EQ(AimCounting::ShownAim(*quest).Proto->Image.Name(), picture);
        for (const auto& aim : quest->Aims)
            if (aim->Status != QuestAimStatus::FINISHED) {
                aim->Status = QuestAimStatus::FINISHED;
                break;
            }
    }
}

// A finished main quest is not pointed at while claiming it would leave a star behind. Once the
// side quest is claimed too, the hand goes to the main quest's entry.
TEST(QuestScreens, TheHandCostsNoStar) {
    QuestPlay play("level_4");
    const QuestPointer main = play.Find("level_4_main"), side = play.Find("level_4_2");
    play.ReachAll(main);
    play.Play(2);
    const auto isAtClaim = [&] {
        // The hand is watched first, as that lets time pass; the entry's middle is then read at
        // the same moment as the hand's place.
        const auto pointed = play.WatchHand();
        // The result is used without a check, so this holds only while the main quest is still
        // unclaimed and its entry stands in the list.
        const Vec2 entry = Service<QuestHelpers>().Find("level_4_main", false)->Middle();
        return pointed && Distance(pointed->from, entry) < 5;
    };
    EXPECT_FALSE(isAtClaim()) << "there is land to wake, and a star for it";
    Service<IWindowManager>().Show<QuestInfoWindow>({main, {100, 400}});
    play.Play(1.5);
    play.SavePicture("quest_leaves_star");
    EXPECT_EQ(play.TextAt("Window/Body/Words/Story"), Translate("quest_leaves_star"));
    play.Press(Key::Escape);
    play.Play(1);
    play.ReachAll(side);
    EXPECT_TRUE(QuestEnding::Claim(side).Result());
    play.Play(1);
    EXPECT_TRUE(isAtClaim());
}

TEST(QuestScreens, AQuestOfSeveralStepsNamesThemAll) {
    QuestPlay play("level_9");
    play.Tap("List/Entry");
    play.Play(1.2);
    play.SavePicture("quest_steps");
    // Counts the direct children of Steps, so a heading or spacer added to that node would change
    // the number.
    EXPECT_EQ(play.Need("Window/Body/Words/Steps").Children().size(), 3u);
}

TEST(QuestScreens, AStepIsTickedThoughAnotherIsShown) {
    QuestPlay play("level_4");
    const auto reached = [&] {
        // A reached step is recognised by the name of its dot alone; renaming that object in the
        // layout would make the count stay at 0.
        return std::ranges::count(play.Need("List/Entry/Plate/Steps").Children(), "DotReached",
                                  &Object::name);
    };
    EXPECT_EQ(reached(), 0);
    // Two bushes are reported and exactly one dot may change, whichever step the plate is showing.
    for (int times = 0; times < 2; ++times)
        WorldQuests::Instance().ProgressAim("collect", {"bush"});
    play.Play(0.5);
    EXPECT_EQ(reached(), 1);
}

TEST(QuestScreens, OpeningAQuestIsCounted) {
    QuestPlay play("level_2");
    // A container of the test's own, so the extra quest stays apart from those of the player.
    struct Errands final : IQuestStateContainer {
    } errands;
    QuestData curious;
    curious.Name = "curious";
    curious.IsAutoGive = true;
    auto aim = std::make_shared<QuestAimQuestInfo>();
    aim->Code = "quest_info";
    aim->Quest = "level_2_main";
    curious.Aims = {aim};
    // Registration takes the address of a local quest, and errands is local as well. Both die
    // before play does, hence the Remove at the end.
    WorldQuests::Instance().Register(errands, {&curious});
    play.Tap("List/Entry");
    // The status is read with no Play after the tap: opening the window has to count at once.
    EXPECT_EQ(errands.Quests.front()->Status, QuestStatus::FINISHED);
    WorldQuests::Instance().Remove(errands);
}

TEST(QuestScreens, OneHandTeachesToCatchGiftsUntilOneIsTapped) {
    QuestPlay play("level_3");
    World& world = play.GetWorld();
    RewardOptions options;
    options.Coords = world.levelData.Center;
    // Sends off a butterfly, lets it fly for a second and gives its place in the world. It looks
    // for any gift view in the scene, so the earlier gift has to be gone by the second launch.
    const auto launch = [&] {
        world.gifts.Launch(*ItemLoader::Instance().Get("butterfly"), options);
        play.Play(1);
        return play.CurrentScene().FindComponent<GiftView>()->Owner().WorldPosition();
    };
    // How far the only hand is from the gift.
    const auto distance = [&](Vec2 gift) {
        std::vector<Vec2> pointed;
        for (const HintHand* hand : play.CurrentScene().AllComponents<HintHand>())
            if (const auto place = hand->Pointed()) pointed.push_back(place->from);
        EXPECT_EQ(pointed.size(), 1u);
        // An EXPECT does not stop the test, so at(0) is used to throw when no hand points, where
        // an index would read past an empty list. The gift's place is brought to the screen, since
        // hands point in screen units.
        return Distance(pointed.at(0), Service<WorldView>().MainCamera()->WorldToScreen(gift));
    };
    const Vec2 first = launch();
    play.SavePicture("gift_hand");
    EXPECT_LT(distance(first), 5);
    play.TapWorld(first);
    play.Play(1);
    // One hand must still point, as distance checks, but no longer at the gift: the lesson ended
    // with the first tap.
    EXPECT_GT(distance(launch()), 5);
}

TEST(QuestScreens, ABubbleFloatsAsideForTheHand) {
    QuestPlay play("level_1");
    const auto pointed = play.WatchHand();
    ASSERT_TRUE(pointed);
    World& world = play.GetWorld();
    const BubbleId bubble = world.bubbles.Create({0, 0}, {{"wood_1"}});
    // Worked out at each call, because the hand's point is fixed on the screen and its place on
    // the board depends on the camera.
    const auto place = [&] {
        return ToSaved(Service<WorldView>().MainCamera()->ScreenToWorld(pointed->from));
    };
    world.bubbles.Drag(bubble, place().x, place().y);
    play.Play(2);
    const BubbleState& state = *world.bubbles.Find(bubble);
    // More than its own radius away, with 0.3 to spare, the bubble no longer covers the point that
    // the hand wants pressed.
    EXPECT_GT(Distance({state.X, state.Y}, place()), BubbleView::Radius + 0.3f);
}

TEST(QuestScreens, BelowAPanelTheHandAndTheViewWait) {
    QuestPlay play("level_1");
    // Makes sure that a hand was there at first; otherwise its absence under the panel would prove
    // nothing.
    ASSERT_TRUE(play.WatchHand());
    const auto place = [] { return Service<WorldView>().MainCamera()->Owner().WorldPosition(); };
    const Vec2 before = place();
    play.CoverTheBoard();
    EXPECT_FALSE(play.WatchHand()) << "a tap there would press the panel";
    play.Play(15);
    EXPECT_EQ(place(), before);
}

TEST(QuestScreens, AHandStandsOnACloudThatCanBeBoughtWhenNothingElseIsToDo) {
    QuestPlay play("Camp");
    World& world = play.GetWorld();
    CloudRegion& region = world.levelState.CloudRegions->front();
    // The region is remade before the look, so the test does not depend on the conditions that the
    // camp's data gives it.
    region.Power = region.KeyGroup = 0;
    region.PresetID = 1;
    // Without the player's quests no errand competes for the hand.
    WorldQuests::Instance().Remove(Player());
    const SignPlace sign = world.clouds.SignOf(0);
    // The sign's Y runs against the world's, so it is negated here and for the screen place below.
    // That place is taken only after the camera has had three seconds to arrive.
    play.CurrentScene().FindComponent<WorldZoomDrag>()->MoveCamera(Vec2{sign.X, -sign.Y});
    play.Play(3);
    play.SavePicture("gold_cloud_hand");
    const Vec2 place = Service<WorldView>().MainCamera()->WorldToScreen({sign.X, -sign.Y});
    const auto isPointedAt = [&] {
        return std::ranges::any_of(play.CurrentScene().AllComponents<HintHand>(), [&](const HintHand* hand) {
            return hand->Pointed() && Distance(hand->Pointed()->from, place) < 5;
        });
    };
    EXPECT_TRUE(isPointedAt());
    play.CoverTheBoard();
    play.Play(1);
    EXPECT_FALSE(isPointedAt()) << "a tap there would buy what the card sells";
}

TEST(QuestScreens, TheCameraFliesToACloudOnlyWhileThePlayerRests) {
    QuestPlay play("Camp");
    play.Play(8); // it has shown what can be opened already
    const auto place = [] { return Service<WorldView>().MainCamera()->Owner().WorldPosition(); };
    const Vec2 home = place();
    auto& camera = *play.CurrentScene().FindComponent<WorldZoomDrag>();
    camera.MoveCamera(home); // no first look any more
    play.Play(3);
    Player().IncreaseCatPower(50);
    // Twelve moves of half a second are six seconds in which the player is never left at rest, so
    // the camera must stay.
    for (int move = 0; move < 12; ++move) {
        play.Tap({640, 10});
        camera.BeginPan(); // he looks around, too
        play.Play(0.5);
        camera.EndPan();
        ASSERT_LT(Distance(place(), home), 0.1f) << move;
    }
    // Eight seconds after the last pan are still too short, while after 8 + 6 = 14 the camera must
    // have left. The rest it waits for lies between the two.
    play.Play(8);
    EXPECT_LT(Distance(place(), home), 0.1f) << "he thinks";
    play.Play(6);
    EXPECT_GT(Distance(place(), home), 1);
}

TEST(QuestScreens, TheCameraStaysWithACloudThatCanBeOpened) {
    QuestPlay play("Camp");
    play.Play(8);
    World& world = play.GetWorld();
    auto& camera = *play.CurrentScene().FindComponent<WorldZoomDrag>();
    const auto& regions = world.clouds.Regions();
    // Finds the cheapest region that asks for power. Those without a price count as 1,000,000, so
    // they lose to the others: powers 0, 40 and 15 become 1,000,000, 40 and 15, and the last is
    // taken.
    const auto first = std::ranges::min_element(
        regions, {}, [](const CloudRegion& region) { return region.Power > 0 ? region.Power : 1'000'000; });
    // The distance from the start of the list is the index that SignOf expects.
    const SignPlace sign = world.clouds.SignOf(int(first - regions.begin()));
    camera.MoveCamera(Vec2{sign.X, -sign.Y});
    play.Play(3);
    Player().IncreaseCatPower(500); // this one opens, and others far away
    const Vec2 place = camera.Owner().Position();
    // Longer than the 14 seconds after which the test above sees the camera fly, so staying is not
    // just waiting.
    play.Play(20);
    EXPECT_LT(Distance(camera.Owner().Position(), place), 0.1f);
}

TEST(QuestScreens, AHandAtTheLowerEdgeCanBeSeen) {
    QuestPlay play("Camp", 1000);
    Object& button = Service<Templates>().Instantiate("Hud/Button", &play.Need("Hud/Menu"));
    play.Need("Quests/Daily").Need<QuestHelper>().autoShow = false; // one hand at a time
    button.Need<QuestHelper>().autoShow = true;
    play.Play(2);
    play.SavePicture("menu_hand");
    const auto hands = play.CurrentScene().AllComponents<HintHand>();
    const Vec2 place = button.Need<QuestHelper>().Middle();
    // The places are compared exactly: the hand must point at the very middle that the helper
    // gives, not somewhere near it.
    const auto hand = std::ranges::find_if(
        hands, [&](const HintHand* one) { return one->Pointed() && one->Pointed()->from == place; });
    ASSERT_NE(hand, hands.end());
    EXPECT_GT(Area::Of((*hand)->Owner().NeedChild("Finger")).Outer().y, 0);
}

// Apart from the claim's success nothing is checked by itself here. The pictures, taken about 1.2,
// 3 and 5 seconds after the claim, are there to be looked at.
TEST(QuestScreens, TheNextQuestOfAGroupDissolvesIn) {
    QuestPlay play("Camp");
    const QuestPointer first = play.Find("camp_1");
    play.ReachAll(first);
    EXPECT_TRUE(QuestEnding::Claim(first).Result());
    play.Play(1.2);
    play.SavePicture("quest_dissolves");
    play.Play(1.8);
    play.SavePicture("quest_appears");
    play.Play(2);
    play.SavePicture("quest_changed");
}

TEST(QuestScreens, APointedButtonCountsItsTaps) {
    QuestPlay play("Camp");
    Object& button = play.OpenCanvas().AddChild("shelf");
    button.Add<Image>().SetSprite("white");
    auto& helper = button.Add<QuestHelper>();
    // The counter is named with the prefix "user." here but read from the player's counters as
    // plain "shelf".
    helper.tapCounter = "user.shelf";
    helper.autoShow = true;
    EXPECT_TRUE(helper.ShowsItself());
    const auto tapTwice = [&] {
        play.Tap(button);
        play.Tap(button);
        play.Play(1);
        return Player().Counters.GetCounterValue("shelf");
    };
    // The first tap adds 1 and the quick second adds 2, which makes 3. With doubleTap set, the
    // next pair adds only 1 in all, hence 4 below.
    EXPECT_EQ(tapTwice(), 3); // the quick second one counts twice
    EXPECT_FALSE(helper.ShowsItself());
    helper.doubleTap = true;
    EXPECT_EQ(tapTwice(), 4);
}

TEST(QuestScreens, SkippingTakesGemsOnceAndTellsWhatIsMissing) {
    QuestPlay play("Camp");
    const QuestPointer quest = play.Find("camp_1");
    // The price is put on a copy, so the quest definition shared through Proto keeps its own cost.
    auto priced = std::make_shared<QuestData>(*quest->Proto);
    priced->SkipCost = {StuffMoney(MoneyName::GEMS, 30)};
    quest->Proto = priced.get();
    play.Wallet().SetMoneyValue(MoneyName::GEMS, 10);
    Service<IWindowManager>().Show<QuestWindow>({quest, {100, 400}});
    play.Play(1.5);
    play.SavePicture("quest_skip");
    play.Tap("Window/Buttons/Action");
    play.Play(1);
    EXPECT_TRUE(play.Open("NoMoneyWindow"));
    EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::GEMS), 10);
    EXPECT_EQ(quest->Status, QuestStatus::ACTIVE);
    // The quest window has to remain, since the answers below press its button.
    Service<IWindowManager>().CloseAll({"NoMoneyWindow"});
    play.Play(2);
    play.Wallet().SetMoneyValue(MoneyName::GEMS, 100);
    // Presses the skip button, makes sure that nothing is paid before the question is answered,
    // and answers it. It expects 100 gems each time, which also proves that "No" took none.
    const auto answer = [&](const char* with) {
        play.Tap("Window/Buttons/Action");
        play.Play(1);
        EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::GEMS), 100) << "a tap alone pays nothing";
        play.SavePicture("quest_skip_question");
        play.Tap(std::string("MessageWindow/Window/Buttons/") + with);
        play.Play(1);
    };
    answer("No");
    EXPECT_EQ(quest->Status, QuestStatus::ACTIVE);
    answer("Yes");
    // 100 gems less the price of 30, taken once.
    EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::GEMS), 70);
    EXPECT_NE(quest->Status, QuestStatus::ACTIVE);
}

TEST(QuestScreens, EveryDayBringsErrandsAndAPresent) {
    QuestPlay play("Camp", 1000);
    Service<CalendarRewardManager>().Init();
    play.Play(5.5);                                             // he sees his home first
    ASSERT_TRUE(play.Open(DailyQuestCalendarRewardWindow::Id)); // by itself, with the present
    play.SavePicture("daily_calendar");
    play.Tap("Window/Tabs/Quests");
    play.Play(0.5);
    play.SavePicture("daily_quests");
    EXPECT_EQ(play.Need("Window/Body/Quests/Lines").Children().size(), 5u);
    play.ReachAll(Player().DailyQuests.Quests.front());
    play.ReachAll(Player().DailyQuests.Quests.front());
    play.Play(2.5);
    // Counts the strips that wait as well as the one on view, so two finished quests give 2 at
    // first.
    const auto countStrips = [] {
        return Service<IWindowManager>().GetWindows(DailyQuestFinishPopupWindow::Id).size();
    };
    EXPECT_EQ(countStrips(), 2u);
    EXPECT_TRUE(play.Open(DailyQuestFinishPopupWindow::Id)->IsShown());
    play.SavePicture("daily_finished");
    // One strip is gone after five more seconds and the other after ten, so they are shown in turn
    // and not together.
    play.Play(5);
    EXPECT_EQ(countStrips(), 1u); // the second waited for the first
    play.Play(5);
    EXPECT_EQ(countStrips(), 0u);
}

TEST(QuestScreens, AtMidnightErrandsAndPresentAreNew) {
    QuestPlay play("Camp", 1000);
    play.context.Bind<IOnlineService>(std::make_unique<OnlineService>());
    play.Play(0.5);
    WorldQuests::Instance().OpenPlayerQuests();
    Service<CalendarRewardManager>().Init();
    const auto firstDay = Service<DailyQuestManager>().GetCurrentQuests();
    // A reference, so the day numbers read below are the current ones.
    const PlayerJState& player = Player();
    EXPECT_EQ(player.CalendarReward.LastRewardDayNumber, 1);

    // 86400 seconds are one whole day, so both day numbers must go from 1 to 2.
    play.MoveWallClock(86400);
    play.Play(1);
    EXPECT_EQ(player.DailyQuests.LastQuestDayNumber, 2);
    EXPECT_EQ(player.CalendarReward.LastRewardDayNumber, 2);
    EXPECT_NE(Service<DailyQuestManager>().GetCurrentQuests(), firstDay);
    play.Play(60);
    EXPECT_EQ(player.DailyQuests.LastQuestDayNumber, 2); // and once
}

TEST(QuestScreens, TheHandLeavesWhenThePlayerWantsNone) {
    QuestPlay play("level_1");
    EXPECT_TRUE(play.WatchHand());
    // The setting is changed in the running level, with no restart, and must work in both
    // directions.
    SettingsPreset::GameSettings().tutorial = false;
    EXPECT_FALSE(play.WatchHand());
    SettingsPreset::GameSettings().tutorial = true;
    EXPECT_TRUE(play.WatchHand());
}

// With fingers, doing nothing but what the hand shows.
TEST(QuestScreens, FollowingTheHandWinsTheFirstLevels) {
    for (const char* level : {"level_1", "level_2", "level_3"}) {
        QuestPlay play(level);
        int steps = 0;
        // At most 80 steps are taken, so a level that the hand cannot win ends in the check below
        // and not in an endless loop.
        while (!play.GetWorld().levelState.IsFinished && steps++ < 80) {
            const auto pointed = play.WatchHand();
            // ASSERT leaves the whole test, so the levels after a silent one are not tried.
            ASSERT_TRUE(pointed) << level << " shows nothing after " << steps << " steps";
            // A hand that travels more than 10 units shows a drag, a shorter way means a tap: ends
            // 60 apart are dragged, equal ends are tapped.
            if (Distance(pointed->from, pointed->to) > 10)
                play.Drag(pointed->from, pointed->to, 10);
            else
                play.Tap(pointed->from);
            play.Play(1.5);
        }
        EXPECT_TRUE(play.GetWorld().levelState.IsFinished) << level;
    }
}

} // namespace Purrfold
