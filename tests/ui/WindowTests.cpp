/*
 * Plays scene windows through the real interface and checks which are up, in what order they came
 * and what they reported. The fixture's helpers write letters into one shared string, told, as
 * windows are made or callbacks run, so a single comparison proves both that something happened
 * and when. Changes take effect while frames are played, so the tests act, play some seconds and
 * then look. Later tests use the same fixture for hints, alerts, countdowns and bars, where the
 * length of each played stretch decides what is proved.
 */
#include "ui/UiPlay.h"

#include "board/view/BoardView.h"
#include "data/formats/StuffKinds.h"
#include "ui/Doors.h"
#include "ui/UIManager.h"
#include "ui/time/CountDown.h"
#include "ui/widgets/CommonProgressBar.h"
#include "ui/windows/CommonWindow.h"
#include "ui/windows/EmptyPlaceholderWindow.h"
#include "ui/windows/HintWindow.h"
#include "ui/windows/MessageWindow.h"
#include "ui/windows/WonderCreatedEffect.h"

namespace Purrfold {

namespace {

struct SceneWindows : testing::Test {
    // Stands before ui because members are built in this order and Find() is dereferenced at once:
    // a manager must exist by then.
    UiPlay play;
    UIManager& ui = *UIManager::Find();
    std::string told;

    // Logs the name when the window is made, not when it is seen, so told shows the moment at
    // which a queue ran its opener.
    CommonWindow* Show(const std::string& name, CommonWindowType type = CommonWindowType::WINDOWS) {
        told += name;
        Object& object = Service<Templates>().Instantiate("Common/Popup");
        object.name = name;
        auto& window = object.Add<CommonWindow>();
        window.WindowType = type;
        return &window;
    }
    // The name is captured by copy, since a queued opener runs long after the caller's string has
    // gone.
    UIManager::Opener Opens(const std::string& name) {
        return [this, name] { return Show(name); };
    }
    // Joins the names without a separator, which is why the tests use single letters; "wb" checks
    // the order as well as the set.
    std::string Open() {
        std::string names;
        for (const CommonWindow* window : CommonWindow::Open())
            names += window->Owner().name;
        return names;
    }
    // The second played afterwards lets the closing finish and gives the queue time to bring up
    // its next window.
    void Close(const std::string& name) {
        play.Need(name).Need<CommonWindow>().CloseMe();
        play.Play(1);
    }
};

} // namespace

TEST_F(SceneWindows, StartWindowsFollowOneAnother) {
    constexpr auto type = CommonWindowType::WINDOWS;
    ui.QueueWindow(type, Opens("a"), "only once");
    // Shares its last argument with the window before, so it is dropped: no x turns up in told,
    // not even after a has gone.
    ui.QueueWindow(type, Opens("x"), "only once");
    // The comma operator logs first and then yields nullptr, so the dash proves that this opener
    // was asked and had no window.
    ui.QueueWindow(type, [this]() -> CommonWindow* { return told += "-", nullptr; });
    ui.QueueWindow(type, Opens("b"));
    play.Play(1);
    EXPECT_EQ(told, "a");
    // Not awaited, so that the frames played below can carry a away and bring d, ahead of the two
    // openers still queued.
    Spawn(ui.OpenWindow(type, Opens("d"))).Release();
    play.Play(2);
    EXPECT_EQ(Open(), "d") << "what is on screen makes room";
    Close("d");
    EXPECT_EQ(told, "ad-b") << "one that has nothing to show holds up nobody";
    Close("b");
    EXPECT_EQ(Open(), "");
}

TEST_F(SceneWindows, ANewOneSendsThoseOfItsTypeAway) {
    Show("a");
    Show("w", CommonWindowType::WARNINGS);
    play.Play(1);
    CommonWindow* stays = Show("b");
    stays->closeAction = CloseAction::INDESTRUCTABLE;
    play.Play(1);
    EXPECT_EQ(Open(), "wb");
    // The task must come back finished already; a caller awaiting a window that refuses to close
    // would otherwise hang.
    const TaskSource<> closing = stays->CloseMe();
    EXPECT_TRUE(closing.IsFinished()) << "nobody waits for one that never closes";
    // Closes w, while b, being indestructible, outlasts this as well.
    ui.CloseWindows();
    play.Play(1);
    EXPECT_EQ(Open(), "b");
}

TEST_F(SceneWindows, OneThatIsShownAgainWhileItGoesCanBeClosedAnew) {
    CommonWindow& window = *Show("a");
    window.closeAction = CloseAction::CLOSE;
    play.Play(1);
    const TaskSource<> first = window.CloseMe();
    play.Play(0.2);
    // Switching the window off in the middle of its closing ends that task early. The full second
    // played below shows that no remainder of it takes the window away later.
    window.Owner().SetActive(false);
    window.Owner().SetActive(true);
    EXPECT_TRUE(first.IsFinished());
    play.Play(1);
    EXPECT_EQ(Open(), "a");
    play.Press(Key::Escape);
    play.Play(1);
    EXPECT_EQ(Open(), "");
}

TEST_F(SceneWindows, AMessageOfTheSceneIsConfirmedOnce) {
    constexpr auto type = CommonWindowType::WINDOWS;
    // Unlike Show, this logs upon confirmation and not when the window is made, so told counts
    // presses of Yes.
    const auto say = [this](const std::string& title) {
        return [this, title] {
            const Message message{.title = title, .text = "text", .yes = "Yes", .no = "No"};
            return &SceneMessage::Show(message, [this, title] { told += title; });
        };
    };
    ui.QueueWindow(type, say("a"));
    ui.QueueWindow(type, say("b"));
    play.Play(1);
    play.Tap("Message/Window/Buttons/Yes");
    // At the end told is "a": the extra tap neither runs the callback again ("aa") nor confirms
    // the message that follows ("ab").
    play.Tap("Message/Window/Buttons/Yes");
    play.Play(2);
    EXPECT_EQ(play.TextAt("Message/Window/Title/Text"), "b");
    play.Tap("Message/Window/Buttons/No");
    play.Play(1);
    EXPECT_EQ(Open(), "");
    EXPECT_EQ(told, "a");
}

TEST_F(SceneWindows, AWonderIsPraisedForAMoment) {
    auto& windows = Service<IWindowManager>();
    // Nobody closes it: 1 + 3.2 seconds later it must have gone by itself.
    windows.Show<WonderCreatedEffect>();
    play.Play(1);
    play.SavePicture("wonder");
    play.Play(3.2);
    EXPECT_TRUE(windows.GetWindows().empty());
}

TEST_F(SceneWindows, AlertsGoWhenTheFirstTimeIsOver) {
    ui.ShowAlert("no_room", 1, [this] { told += "first"; });
    play.Play(0.5);
    // Takes over the text at 0.5 s but not the clock: the alert hides by 1.1 s, though this one's
    // own second lasts until 1.5 s. Its callback still runs, and is looked for at 1.6 s.
    ui.ShowAlert("Half a fish", 1, [this] { told += "second"; });
    EXPECT_EQ(play.TextAt("Hud/Alert/Text"), "Half a fish");
    play.Play(0.6);
    EXPECT_FALSE(play.Need("Hud/Alert").IsActive());
    play.Play(0.5);
    EXPECT_EQ(told, "firstsecond");
}

TEST_F(SceneWindows, HintsAreToldPageByPageAndNoPageTwice) {
    const HintData one{.text = "free"}, two{.text = "ui_map"}, three{.text = "close"};
    ShowHint({one, two}, [&] {
        told += "a";
        ShowHint({three}, [this] { told += "c"; }); // into a window of its own
    });
    // The same pages again add none to the window, yet this callback is still owed and runs along
    // with the first.
    ShowHint({one, two}, [this] { told += "b"; });
    const auto tap = [&] { play.Tap({640, 600}); };
    play.Play(1);
    tap();
    play.Play(2.5);
    // The taps at 1 s and at 3.5 s turn one page between them: "Map" belongs to the second page,
    // and told shows below that the hint had not ended before the third tap.
    tap();
    EXPECT_EQ(play.TextAt("HintWindow/Bubble/Text"), "Map");
    play.Play(3.2);
    tap();
    play.Frames(2);
    EXPECT_EQ(told, "ab");
    EXPECT_EQ(play.TextAt("HintWindow/Bubble/Text"), "Close");
    play.Play(3.2);
    tap();
    EXPECT_EQ(told, "abc");
}

TEST_F(SceneWindows, APlaceholderHoldsBackWhatWantsToBeAlone) {
    auto& windows = Service<IWindowManager>();
    windows.Show<EmptyPlaceholderWindow>();
    // Makes the message wait while the placeholder is there: still hidden at 2.9 s, shown by 3.2
    // s, without the test closing anything.
    const ShowOptions alone{true, {}, {}};
    auto* window = windows.Show<MessageWindow>({.title = "Later", .text = {}, .yes = {}, .no = {}}, alone);
    play.Play(2.9);
    EXPECT_FALSE(window->Owner().IsActive());
    play.Play(0.3);
    EXPECT_TRUE(window->Owner().IsActive());
}

TEST_F(SceneWindows, CountdownsMayStartAnewAtTheirEnd) {
    Object& object = play.OpenCanvas().AddChild("Timer");
    object.Add<Label>();
    auto& timer = object.Add<CountDown>();
    timer.key = "limit";
    int rounds = 0;
    // A named function, because it hands itself to the timer again. It is captured by reference
    // and so must live as long as the timer counts.
    std::function<void()> again = [&] {
        if (++rounds < 2) timer.StartCount(2.0, again);
    };
    timer.StartCount(70.0, again);
    play.Play(0.1);
    EXPECT_EQ(object.Need<Label>().Text(), "Left: 01:10");
    // 69.6 s have passed and the callback has already run. It started a new count from within, and
    // the hiding at zero must not undo that.
    play.Play(69.5);
    EXPECT_EQ(rounds, 1);
    EXPECT_TRUE(object.IsActive());
    play.Play(3);
    EXPECT_EQ(rounds, 2);
    EXPECT_FALSE(object.IsActive()) << "at zero it hides";
}

TEST_F(SceneWindows, BarsCountInSegments) {
    Object& canvas = play.OpenCanvas(300);
    auto& bar = Service<Templates>().Make<CommonProgressBar>("Widgets/ProgressBar", &canvas);
    // Lifts the total to 5 as well, since a value can't exceed it.
    bar.SetCurrentValue(5);
    EXPECT_EQ(bar.TotalValue(), 5);
    bar.SetTotalValue(8);
    EXPECT_EQ(bar.Owner().NeedChild("Text").Need<Label>().Text(), "5/8");
    auto& agile = Service<Templates>().Make<AgileProgressBar>("Widgets/AgileProgressBar", &canvas);
    agile.Owner().SetPosition({0, 80});
    using enum AgileProgressBar::DivLinesMode;
    agile.Init(0, 0, 0);
    // Zero segments must give zero lines, not one less than zero; five segments below are parted
    // by four.
    EXPECT_EQ(agile.Owner().NeedChild("Lines").Children().size(), 0u);
    agile.Init(5, 2.5f, 3);
    EXPECT_EQ(agile.Owner().NeedChild("Lines").Children().size(), 4u);
    EXPECT_EQ(agile.TotalValue(), 5);
    agile.UpdateValues(4, 5, 0.5f);
    play.Play(0.6);
    EXPECT_EQ(agile.Owner().NeedChild("Text").Need<Label>().Text(), "4/5");
    play.SavePicture("bars");
    agile.Init(5, 4, 4, END);
    // With END the total is 4 although the first argument is 5; without it the same 5 gave a total
    // of 5.
    EXPECT_EQ(agile.TotalValue(), 4);
}

} // namespace Purrfold
