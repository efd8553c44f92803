/*
 * Checks how windows open, wait, cover each other and close, and how screen lockers block touches
 * meanwhile. Windows are opened through the manager, time is played forward for their appearing
 * and vanishing, and Shown tells which questions are visible. Closings, answers and locker
 * callbacks are appended to one string, told, so their order is tested along with their number.
 * Most steps depend on the time played before them, since a window that still appears reacts
 * differently from one that stands.
 */
#include "engine/templates/Templates.h"
#include "engine/testing/PlayTest.h"
#include "framework/Components.h"
#include "framework/windows/Popup.h"
#include "framework/windows/ScreenLocker.h"
#include "framework/windows/TouchHelper.h"
#include "framework/windows/WindowManager.h"

using namespace Purrfold;

namespace {

// A window whose question serves as its mark in the tests. An empty question makes it close from
// within SetArgs, before it was ever shown.
struct AskWindow : Popup<AskWindow> {
    static constexpr const char* Id = "AskWindow";
    struct Args {
        std::string question;
    };
    std::string question;
    void SetArgs(const Args& args) {
        question = args.question;
        if (question.empty()) Close();
    }
    void Answer(DialogButtonType answer) { CloseWith(answer); }
};

struct WindowTest : testing::Test {
    PlayTest play;
    WindowManager windows;
    std::string told;
    Lifetime life;

    WindowTest() {
        Service<LogHub>().SetConsole(false);
        windows.Register<AskWindow>("Common/Popup");
        // The subscription is kept in life and so ends with the fixture. It writes "closed " when
        // the manager reports a closing, which comes earlier than the answer from Closed.
        life += windows.WindowClosedStream().Subscribe([this](const std::string&) { told += "closed "; });
    }
    AskWindow& Open(const std::string& question, const ShowOptions& options = {}) {
        return *windows.Show<AskWindow>({question}, options);
    }
    // Joins the questions of the visible or appearing windows in the manager's order, so "ab"
    // means both are there and a comes first. The cast holds because AskWindow is the one type
    // registered here.
    std::string Shown() const {
        std::string shown;
        for (Window* window : windows.GetWindows())
            if (window->IsShownOrAppearing()) shown += static_cast<AskWindow*>(window)->question;
        return shown;
    }
    // Waits until the window has closed and then writes the answer as its number. The caller has
    // to keep the task alive until then.
    Task<> Tell(AskWindow& window) {
        told += "answer " + std::to_string(int(co_await window.Closed())) + " ";
    }
};

TEST_F(WindowTest, AnswersOnceAndIsGoneWhenItHasVanished) {
    AskWindow& window = Open("a");
    const Ref<Window> ref = window;
    life += Spawn(Tell(window));
    play.Play(0.9);
    EXPECT_EQ(window.State(), ActivatableState::Active);
    EXPECT_EQ(window.OwnCanvas().SortingOrder(), 1000);
    window.Answer(DialogButtonType::Yes);
    // The first answer counts. A later Close is refused and adds no second "closed ".
    EXPECT_FALSE(window.Close());
    EXPECT_EQ(told, "closed ");
    play.Play(0.4);
    // Three stages follow each other: the closing is told at once, the answer within 0.4 seconds,
    // and the object itself is gone only after 0.6 more.
    EXPECT_EQ(told, "closed answer 4 ");
    EXPECT_TRUE(ref);
    play.Play(0.6);
    EXPECT_FALSE(ref);
}

TEST_F(WindowTest, AWindowGoesWhateverItsOpenerMakesOfTheAnswer) {
    AskWindow& window = Open("a");
    const Ref<Window> ref = window;
    // A listener that throws must not keep the window from vanishing.
    life += window.CloseWindowStream().Subscribe([](const WindowResult&) { throw std::runtime_error("oh"); });
    play.Play(1);
    window.Close();
    play.Play(1);
    EXPECT_FALSE(ref);
}

TEST_F(WindowTest, ClosedWhileItAppearsItFirstStands) {
    AskWindow& window = Open("a");
    play.Play(0.2);
    // Closing is accepted while the window still appears, even twice, but it is put off until the
    // window stands. It is then told once.
    EXPECT_TRUE(window.Close());
    EXPECT_TRUE(window.Close());
    EXPECT_EQ(told, "");
    play.Play(0.7);
    EXPECT_EQ(told, "closed ");
}

TEST_F(WindowTest, ATouchBesideOrEscapeClosesTheOneInFront) {
    Open("a");
    Open("b");
    play.Press(Key::Escape);
    EXPECT_EQ(Shown(), "ab") << "who still taps the board doesn't close what has just come";
    play.Play(1);
    play.Press(Key::Escape);
    EXPECT_EQ(Shown(), "a");
    play.Play(1);
    // The middle of the screen lies on the window, so this tap closes nothing. The one near the
    // corner falls beside it and does.
    play.Tap({640, 360});
    EXPECT_EQ(Shown(), "a");
    play.Tap({40, 40});
    EXPECT_EQ(Shown(), "");
    play.Play(1);

    AskWindow& mustAnswer = Open("c");
    // Without its cross a window demands an answer, so neither Escape nor a touch beside it may
    // close it.
    mustAnswer.Owner().NeedChild("Window/Close").SetActive(false);
    play.Play(1);
    play.Press(Key::Escape);
    play.Tap({40, 40});
    EXPECT_EQ(Shown(), "c");
}

TEST_F(WindowTest, ADoubleTapOnTheCrossClosesOnlyTheWindowInFront) {
    Open("a");
    const Object& cross = Open("b").Owner().NeedChild("Window/Close");
    play.Play(1);
    // Both windows come from the same template, so their crosses lie at the same place. Once b
    // closes, the second tap would hit the cross of a, which is why that one is deaf for a moment.
    const Vec2 place = play.PlaceOf(cross);
    play.Tap(place);
    play.Play(0.1);
    play.Tap(place);
    EXPECT_EQ(Shown(), "a");
    play.Play(0.15);
    play.Tap(place);
    EXPECT_EQ(Shown(), "") << "it is dead only for a moment";
}

TEST_F(WindowTest, OneThatGaveUpWaitingIsNotOpenAnyMore) {
    // The options are, in order: unique, overlapping and the name of the group. Here a is unique,
    // so b has to wait behind it.
    Open("a", {true, {}, {}});
    AskWindow& waits = Open("b");
    play.Play(1);
    EXPECT_EQ(windows.GetWindows("AskWindow").size(), 2u);
    waits.Close();
    // A window that was never shown has nothing to fade out, so it leaves the list at once.
    EXPECT_EQ(windows.GetWindows("AskWindow").size(), 1u);
}

TEST_F(WindowTest, OthersWaitBehindAUniqueOne) {
    const ShowOptions unique{true, {}, {}};
    AskWindow& a = Open("a");
    AskWindow& b = Open("b", unique); // waits for an empty group
    AskWindow& c = Open("c");
    // b waits, but it doesn't hold up c, because a, which stands now, isn't unique.
    EXPECT_EQ(Shown(), "ac");
    play.Play(1);
    a.Close();
    EXPECT_EQ(Shown(), "c");
    c.Close();
    EXPECT_EQ(Shown(), "b");
    Open("d");
    Open("e", unique);
    Open("f");
    // d, e and f queue up behind b, while o belongs to another group and appears at once.
    Open("o", {{}, {}, "other group"});
    EXPECT_EQ(Shown(), "bo");
    play.Play(1);
    b.Close();
    EXPECT_EQ(Shown(), "oe"); // unique ones come first
    play.Play(1);
    // d and f still wait at this point. They have to go too, instead of coming up when e makes
    // room.
    windows.CloseAll({"AskWindow"});
    play.Play(2);
    EXPECT_TRUE(windows.GetWindows().empty());
}

TEST_F(WindowTest, AnOverlappingOneHidesTheOneBelowUntilItCloses) {
    AskWindow& a = Open("a");
    play.Play(1);
    // An overlapping window hides the one below but doesn't close it, so a comes back by itself as
    // soon as b is gone.
    AskWindow& b = Open("b", {{}, true, {}});
    play.Play(1);
    EXPECT_EQ(Shown(), "b");
    EXPECT_TRUE(a.IsHidden());
    b.Close();
    play.Play(1);
    EXPECT_EQ(Shown(), "a");
    EXPECT_TRUE(a.IsShown());
}

TEST_F(WindowTest, WrongArgumentsLeaveNoOrphan) {
    const auto before = play.CurrentScene().Roots().size();
    // The number 5 isn't the Args that AskWindow expects. Both this and an unknown name give null,
    // and the count of root objects shows that no half-made window is left in the scene.
    EXPECT_EQ(windows.ShowWindow("AskWindow", std::any(5), {}), nullptr);
    EXPECT_EQ(windows.ShowWindow("NoSuchWindow", {}, {}), nullptr);
    EXPECT_EQ(play.CurrentScene().Roots().size(), before);
    EXPECT_TRUE(windows.GetWindows().empty());
}

TEST_F(WindowTest, OneWithNothingToShowNeverStandsThere) {
    // SetArgs closes the window at once, so the caller gets null, not a pointer to something about
    // to vanish. It leaves no entry that would hold up the next one.
    EXPECT_EQ(windows.Show<AskWindow>({""}), nullptr);
    Open("a");
    play.Play(1);
    EXPECT_EQ(windows.GetWindows().size(), 1u);
}

TEST_F(WindowTest, AChangeOfSceneWakesNobodyUp) {
    // b waits behind the unique a. The change of scene removes both without telling of a closing
    // and without letting b appear in a's place. The sorting order then starts at 1000 again.
    Open("a", {true, {}, {}});
    Open("b");
    Service<Stage>().ChangeScene("Next", [](Scene&) {});
    play.Frames(2);
    EXPECT_EQ(told, "");
    EXPECT_TRUE(windows.GetWindows().empty());
    EXPECT_EQ(Open("c").OwnCanvas().SortingOrder(), 1000);
}

struct LockerTest : WindowTest {
    LockerTest() { AddFrameworkComponents(Service<ComponentRegistry>()); }
    ScreenLockerManager lockers;
    // Lockers are looked for among the lasting objects, because they have to outlive a change of
    // scene.
    int Count() { return int(Service<Stage>().Lasting().AllComponents<ScreenLocker>().size()); }
};

TEST_F(LockerTest, TouchesAreLockedFromTheFirstToTheLastOverlay) {
    lockers.Lock(LockerType::GameLoader, [this] { told += "game "; });
    lockers.Lock(LockerType::SceneLoader, [this] { told += "scene "; });
    // The first overlay reports itself shown within the call, the second one only after it has had
    // time to appear.
    EXPECT_EQ(told, "game ");
    EXPECT_TRUE(Service<TouchHelper>().IsLocked());
    play.Play(1.1);
    EXPECT_EQ(told, "game scene ");
    Service<Stage>().ChangeScene("Next", [](Scene&) {});
    lockers.Unlock(LockerType::GameLoader);
    play.Play(1.1);
    EXPECT_EQ(Count(), 1);
    EXPECT_TRUE(Service<TouchHelper>().IsLocked());
    // Without a type the unlocking applies to whatever is still up, here the scene loader. Its
    // callback gets the type that ended.
    lockers.Unlock([this](LockerType type) { told += std::string("-") + NameOf(type); }, {});
    play.Play(1.1);
    EXPECT_EQ(told, "game scene -SceneLoader");
    EXPECT_FALSE(Service<TouchHelper>().IsLocked());
    EXPECT_EQ(Count(), 0);
}

TEST_F(LockerTest, TouchesCanBeLookedAtUnlessTheyAreLocked) {
    const auto& touches = Service<TouchHelper>();
    // Plays one frame before looking, so each call sees the next phase. No visible touch counts as
    // -1.
    const auto phase = [&] {
        play.Frame();
        const auto touch = touches.GetTouch(0);
        return touch ? int(touch->phase) : -1;
    };
    play.Touch(PointerPhase::Down, {10, 10});
    EXPECT_EQ(phase(), int(TouchPhase::Began));
    EXPECT_EQ(phase(), int(TouchPhase::Moved)) << "the mouse is held";
    lockers.Lock(LockerType::GameLoader);
    EXPECT_EQ(phase(), -1);
    // A locked touch is hidden from ordinary askers but can still be seen by those who ignore the
    // lock. Index 1 stays empty, as there is one pointer.
    EXPECT_TRUE(touches.GetTouch(0, TouchHelper::Lockers::Ignore));
    EXPECT_FALSE(touches.GetTouch(1, TouchHelper::Lockers::Ignore));
}

TEST_F(LockerTest, AnOverlayPutUpByTheEndOfAnotherStays) {
    lockers.Lock(LockerType::BusyWait);
    play.Play(1.1);
    // The end of the first overlay puts up a new one of the same type. The second Unlock forces
    // that end early, and it must not take the new overlay down with the old one.
    lockers.Unlock([this](LockerType) { lockers.Lock(LockerType::BusyWait); }, LockerType::BusyWait);
    lockers.Unlock([this](LockerType) { told += "second "; },
                   LockerType::BusyWait); // forces the first one's end
    EXPECT_EQ(told, "second ");
    play.Play(1.1);
    EXPECT_EQ(Count(), 1);
    EXPECT_TRUE(lockers.IsLocked());
}

TEST_F(LockerTest, WithoutATemplateTheCallerStillHears) {
    // With no templates there is nothing to put up. The callback still runs at once, so a caller
    // that waits for it isn't stuck, and touches stay free.
    ScreenLockerManager bare{std::map<LockerType, ScreenLockerManager::Template>{}};
    bare.Lock(LockerType::BusyWait, [this] { told += "shown "; });
    EXPECT_EQ(told, "shown ");
    EXPECT_FALSE(bare.IsLocked());
}

} // namespace
