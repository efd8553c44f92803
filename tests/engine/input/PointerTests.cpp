/*
 * Plays touches, wheel turns and keys into a running scene and checks who hears of them. The small
 * components below write what they hear into one string, which Told returns and empties, so each
 * check sees only what is new and in which order it came. Panels are placed from the middle of the
 * canvas, which is the touch point (640, 360). Touch hands in a single event and Frame lets the
 * game react, while Tap, Drag and Type do whole actions. A board stands in for the world behind
 * the interface.
 */
#include "engine/input/Pointers.h"
#include "engine/testing/PlayTest.h"
#include "engine/ui/Button.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"

using namespace Purrfold;

namespace {

struct Ears : Component {
    // The string belongs to the test and is shared by its listeners, so their order can be read
    // from it.
    Ears(std::string* t, std::string n)
        : told(t)
        , name(std::move(n)) {}
    std::string* told;
    std::string name;
    void Tell(const char* what) { *told += name + " " + what + ", "; }
};
struct Clicks : Ears, IPointerClick {
    using Ears::Ears;
    void OnPointerClick(const Touch&) override { Tell("click"); }
};
struct Drags : Ears, IBeginDrag, IDrag, IEndDrag {
    using Ears::Ears;
    // Sums up the moves, to be compared with the whole way of the finger.
    Vec2 way;
    void OnBeginDrag(const Touch&) override { Tell("begin"); }
    void OnDrag(const Touch& touch) override { way += touch.moved; }
    void OnEndDrag(const Touch& touch) override { Tell(touch.isCancelled ? "cancelled" : "end"); }
};
// Hears only the end of a drag, without having asked for its beginning.
struct Ends : Ears, IEndDrag {
    using Ears::Ears;
    void OnEndDrag(const Touch&) override { Tell("end"); }
};
struct Catches : Ears, IDrop {
    using Ears::Ears;
    void OnDrop(const Touch& touch) override {
        Tell(touch.dragged ? touch.dragged->name.c_str() : "nothing");
    }
};
// Destroys its own object in the middle of a click, while other handlers on that object are still
// waiting for their turn.
struct Breaks : Ears, IPointerClick {
    using Ears::Ears;
    void OnPointerClick(const Touch&) override {
        Tell("breaks");
        Owner().Destroy();
    }
};

struct PointerTest : testing::Test {
    PlayTest play;
    Object& canvas = play.OpenCanvas();
    std::string told;

    // Makes a child that touches can hit. The position is the middle of the panel, measured from
    // the middle of the parent: {300, 0} on the canvas lies at touch point (940, 360).
    Object& Panel(Object& parent, std::string name, Vec2 position, Vec2 size = {100, 100}) {
        Object& panel = parent.AddChild(std::move(name));
        panel.Add<Area>().SetSizeDelta(size);
        panel.SetPosition(position);
        panel.Add<Image>();
        return panel;
    }
    std::string Told() { return std::exchange(told, {}); }
};

TEST_F(PointerTest, AClickReachesEveryHandlerOfTheNearestObjectThatHasOne) {
    Object& item = Panel(canvas, "Item", {0, 0});
    item.Add<Clicks>(&told, "item");
    item.Add<Clicks>(&told, "heal");
    Object& picture = Panel(item, "Picture", {0, 0}, {20, 20});
    canvas.Add<Clicks>(&told, "canvas");
    // The picture has no handler, so the click climbs to the item. Both handlers there hear it,
    // and the canvas further up does not.
    play.Tap(picture);
    EXPECT_EQ(Told(), "item click, heal click, ");
    item.SetActive(false);
    play.Tap({640, 360});
    EXPECT_EQ(Told(), "") << "an empty canvas catches nothing";
}

TEST_F(PointerTest, WhatIsPaintedOnTopIsTouchedFirst) {
    Panel(canvas, "Below", {0, 0}).Add<Clicks>(&told, "below");
    Object& above = Panel(canvas, "Above", {50, 0});
    above.Add<Clicks>(&told, "above");
    // Below covers 590 to 690 and Above covers 640 to 740, so 660 lies on both.
    play.Tap({660, 360});
    EXPECT_EQ(Told(), "above click, ");
    // First among its siblings means painted first, so it now lies under the other panel.
    above.SetSiblingIndex(0);
    play.Play(1); // else it would be a double tap on the first one
    play.Tap({660, 360});
    EXPECT_EQ(Told(), "below click, ");
    Panel(play.OpenCanvas(10), "Window", {0, 0}, {500, 500});
    play.Tap({660, 360});
    EXPECT_EQ(Told(), "") << "a window without ears still covers what lies behind it";
    // The group lets touches through its whole window, so the panels behind can be reached again.
    play.Need("Window").Add<AlphaGroup>().SetBlocksTouches(false);
    play.Play(1);
    play.Tap({660, 360});
    EXPECT_EQ(Told(), "below click, ");
}

TEST_F(PointerTest, WhatOpensUnderTheFingerKeepsItsClickFromWhatLiesBehind) {
    Panel(canvas, "Item", {0, 0}).Add<Clicks>(&told, "item");
    play.Touch(PointerPhase::Down, {640, 360});
    play.Frame();
    // The window opens between Down and Up. The item gets no click because it is covered by then,
    // and the window gets none because the press did not begin on it.
    Panel(play.OpenCanvas(10), "Window", {0, 0}, {500, 500}).Add<Clicks>(&told, "window");
    play.Frame();
    play.Touch(PointerPhase::Up, {640, 360});
    play.Frame();
    EXPECT_EQ(Told(), "");
}

TEST_F(PointerTest, ADragIsNoClickAndReachesAllThatHearOfIt) {
    Object& item = Panel(canvas, "Item", {0, 0});
    item.Add<Clicks>(&told, "item");
    auto& drags = item.Add<Drags>(&told, "item");
    item.Add<Ends>(&told, "timers");
    Panel(canvas, "Cell", {300, 0}).Add<Catches>(&told, "cell gets");
    // Four units are below the distance at which a drag begins.
    play.Drag({640, 360}, {644, 360});
    EXPECT_EQ(Told(), "item click, ") << "a finger that trembles still clicks";
    play.Drag({640, 360}, {940, 370});
    // The drop is told before the end, so a cell can take the item while the drag still counts.
    // The end reaches both handlers on the item.
    EXPECT_EQ(Told(), "item begin, cell gets Item, item end, timers end, ");
    EXPECT_EQ(drags.way, Vec2(300, 10)) << "the way before the drag began counts too";
}

TEST_F(PointerTest, AScrollViewTakesTheDragFromTheButtonsInIt) {
    Object& view = Panel(canvas, "View", {0, 0}, {300, 300});
    view.Add<ScrollView>();
    Object& content = Panel(view, "Content", {0, 0}, {300, 900});
    Object& button = Panel(content, "Button", {0, 0});
    int clicks = 0;
    auto heard = button.Add<Button>().clicked.Connect([&] { ++clicks; });
    const float before = content.Position().y;
    play.Drag({640, 360}, {640, 400});
    EXPECT_EQ(clicks, 0);
    // At least the 40 units of the finger; the view may glide on after it is let go.
    EXPECT_GE(content.Position().y, before + 40);
    play.Play(1);
    // A button whose press was taken over by the scroll view must return to its normal size.
    EXPECT_EQ(button.Scale(), Vec2(1, 1));
    view.Need<ScrollView>().CenterToItem(button);
    play.Tap(button);
    EXPECT_EQ(clicks, 1);
    play.Drag({640, 360}, {660, 400}); // nobody's finger goes straight
    // Long enough for the glide to run out, as a tap on a moving view is no click.
    play.Play(5);
    play.Tap(button);
    EXPECT_EQ(clicks, 2) << "it has long stopped";
    view.Need<ScrollView>().SetNormalizedPosition({0, 1});
    // At the top the view shows 150 to 450 of a content that reaches from -450 to 450, so 300 is
    // the middle of what is seen.
    button.SetPosition({0, 300});
    // Pulls the content 160 down, past its upper end, so it has to spring back.
    play.Drag({640, 360}, {640, 200});
    play.Play(0.1);
    play.Tap(button);
    EXPECT_EQ(clicks, 2) << "it still springs back from beyond its end";
    play.Play(1);
    play.Tap(button);
    EXPECT_EQ(clicks, 3);
}

TEST_F(PointerTest, LockedTouchesAreNotHeardAndADragUnderWayIsCancelled) {
    Object& item = Panel(canvas, "Item", {0, 0});
    item.Add<Clicks>(&told, "item");
    item.Add<Drags>(&told, "item");
    play.Touch(PointerPhase::Down, {640, 360});
    play.Touch(PointerPhase::Move, {700, 360});
    play.Frame();
    // The drag has begun already; the next frame must end it as cancelled, or the item would wait
    // for an end that never comes.
    Service<Pointers>().SetLocked(true);
    play.Frame();
    EXPECT_EQ(Told(), "item begin, item cancelled, ");
    // The finger is lifted while touches are locked, so nothing of the old drag is left when they
    // are unlocked.
    play.Touch(PointerPhase::Up, {640, 360});
    play.Tap(item);
    EXPECT_EQ(Told(), "");
    Service<Pointers>().SetLocked(false);
    play.Tap(item);
    EXPECT_EQ(Told(), "item click, ");
}

TEST_F(PointerTest, NothingIsToldToWhatIsGone) {
    Object& item = Panel(canvas, "Item", {0, 0});
    item.Add<Breaks>(&told, "item");
    item.Add<Clicks>(&told, "second");
    // The first handler destroys the item, so the second one on it must not be called any more.
    play.Tap(item);
    EXPECT_EQ(Told(), "item breaks, ");
    Object& dragged = Panel(canvas, "Dragged", {0, 0});
    dragged.Add<Drags>(&told, "dragged");
    play.Touch(PointerPhase::Down, {640, 360});
    play.Touch(PointerPhase::Move, {700, 360});
    play.Frame();
    // The dragged object goes while the finger is still down, so the Up that follows has nobody
    // left to tell.
    dragged.Destroy();
    play.Touch(PointerPhase::Up, {700, 360});
    play.Frame();
    EXPECT_EQ(Told(), "dragged begin, ");
}

// Gives the same answer for every place; null means that nothing is there.
struct Board : WorldPicker {
    Object* found = nullptr;
    Object* PickObject(Vec2) override { return found; }
};
// A board that is one thing everywhere, to be tapped and dragged.
struct TouchedBoard : Board {
    // Registered before the constructor's body sets found, which is null until then. As a member
    // of the derived type it also ends before the Board it refers to.
    Connection picker = Service<Pointers>().AddPicker(*this);
    TouchedBoard(PlayTest& play, std::string& told, const char* name) {
        found = &play.CurrentScene().AddObject(name);
        found->Add<Clicks>(&told, name);
        found->Add<Drags>(&told, name);
    }
};

TEST_F(PointerTest, TheWorldIsTouchedWhereNoInterfaceIsAndTwoFingersZoomIt) {
    TouchedBoard board(play, told, "cell");
    Panel(canvas, "Panel", {0, 0});
    float zoom = 1;
    auto heard = Service<Pointers>().gesture.Connect([&](const Gesture& g) { zoom *= g.zoom; });
    // The panel has no handler, but it covers the board, so the tap goes nowhere. The wheel over
    // it is kept from the world in the same way.
    play.Tap({640, 360});
    EXPECT_EQ(Told(), "");
    play.Tap({100, 100});
    EXPECT_EQ(Told(), "cell click, ");
    play.Wheel({640, 360}, {0, 1});
    EXPECT_EQ(zoom, 1);
    play.Wheel({100, 100}, {0, 1});
    EXPECT_GT(zoom, 1);

    zoom = 1;
    // The first finger moves 40 and begins a drag, which the second finger cancels. The fingers
    // are then 100 apart and end 200 apart, so the zoom is 2.
    play.Touch(PointerPhase::Down, {100, 100}, 1);
    play.Touch(PointerPhase::Move, {140, 100}, 1);
    play.Touch(PointerPhase::Down, {240, 100}, 2);
    play.Touch(PointerPhase::Move, {340, 100}, 2);
    play.Frame();
    EXPECT_EQ(Service<Pointers>().Touches().size(), 2u);
    play.Touch(PointerPhase::Up, {340, 100}, 2);
    play.Touch(PointerPhase::Up, {140, 100}, 1);
    play.Frame();
    EXPECT_NEAR(zoom, 2, 1e-4);
    EXPECT_EQ(Told(), "cell begin, cell cancelled, ");
}

TEST_F(PointerTest, NeitherFingerOfAPinchClicks) {
    Board board;
    Object& cell = play.CurrentScene().AddObject("Cell");
    cell.Add<Clicks>(&told, "cell");
    board.found = &cell;
    auto picker = Service<Pointers>().AddPicker(board);
    play.Touch(PointerPhase::Down, {100, 100}, 1);
    play.Touch(PointerPhase::Down, {240, 100}, 2);
    play.Frame();
    // The second finger is alone after this, but it took part in the pinch, so its Up is no click
    // either.
    play.Touch(PointerPhase::Up, {100, 100}, 1);
    play.Frame();
    play.Touch(PointerPhase::Up, {240, 100}, 2);
    play.Frame();
    EXPECT_EQ(Told(), "");
}

TEST_F(PointerTest, WhatBeganWithTwoFingersMovesOnlyTheWorldUntilBothAreGone) {
    TouchedBoard board(play, told, "item");
    Vec2 moved;
    float zoom = 1;
    auto heard = Service<Pointers>().gesture.Connect([&](const Gesture& gesture) {
        moved += gesture.moved;
        zoom *= gesture.zoom;
    });
    // One frame for each event, so every step is handled by itself.
    const auto touch = [&](PointerPhase phase, Vec2 place, int finger) {
        play.Touch(phase, place, finger);
        play.Frame();
    };
    touch(PointerPhase::Down, {100, 100}, 1);
    touch(PointerPhase::Down, {240, 100}, 2);
    touch(PointerPhase::Up, {240, 100}, 2);
    // The finger that stays moves the world by its own way, from (100, 100) to (140, 160), and
    // does not start to drag the item.
    touch(PointerPhase::Move, {140, 160}, 1);
    EXPECT_EQ(moved, (Vec2{40, 60})) << "the finger that stays";
    EXPECT_EQ(zoom, 1);
    // The new finger lands 100 away from the first and moves to 200 away, which doubles the zoom.
    touch(PointerPhase::Down, {240, 160}, 2);
    touch(PointerPhase::Move, {340, 160}, 2);
    EXPECT_NEAR(zoom, 2, 1e-4) << "with a new one";
    touch(PointerPhase::Down, {600, 300}, 3);
    touch(PointerPhase::Move, {700, 300}, 3);
    touch(PointerPhase::Up, {700, 300}, 3);
    EXPECT_NEAR(zoom, 2, 1e-4) << "a third one does nothing";
    touch(PointerPhase::Up, {140, 160}, 1);
    // The last finger of the gesture still belongs to the world: the item hears nothing until all
    // fingers have been lifted.
    touch(PointerPhase::Move, {400, 160}, 2);
    touch(PointerPhase::Up, {400, 160}, 2);
    EXPECT_EQ(Told(), "");
    play.Drag({100, 100}, {200, 100});
    EXPECT_EQ(Told(), "item begin, item end, ");
}

TEST_F(PointerTest, ADragEndsWhenThePlayerLooksAway) {
    Object& item = Panel(canvas, "Item", {0, 0});
    item.Add<Drags>(&told, "item");
    play.Touch(PointerPhase::Down, {640, 360});
    play.Touch(PointerPhase::Move, {700, 360});
    play.Frame();
    // Losing the focus may mean that the Up never arrives, so the drag is cancelled and the touch
    // is forgotten.
    Service<Input>().events = {FocusEvent{false}};
    play.Frame();
    EXPECT_EQ(Told(), "item begin, item cancelled, ");
    play.Frame();
    EXPECT_TRUE(Service<Pointers>().Touches().empty());
}

TEST_F(PointerTest, AButtonThatCannotBeUsedKeepsStill) {
    Object& object = Panel(canvas, "Button", {0, 0});
    auto& button = object.Add<Button>();
    int clicks = 0;
    auto heard = button.clicked.Connect([&] { ++clicks; });
    button.SetInteractable(false);
    play.Tap(object);
    button.SetInteractable(true);
    auto& group = canvas.Add<AlphaGroup>();
    // A button can be switched off by itself or by a group above it; either is enough to keep it
    // from clicking.
    group.SetInteractable(false);
    play.Tap(object);
    EXPECT_EQ(clicks, 0);
    group.SetInteractable(true);
    play.Tap("Canvas/Button");
    EXPECT_EQ(clicks, 1);
}

TEST_F(PointerTest, ATextFieldTakesLettersOfAllLanguages) {
    Object& object = Panel(canvas, "Name", {0, 0}, {300, 50});
    auto& field = object.Add<TextField>();
    // The limit counts letters and not bytes: 3 Cyrillic and 3 Korean ones fit, although they take
    // 15 bytes.
    field.SetLongest(6);
    const auto& shown = Panel(object, "Text", {0, 0}, {300, 50}).Add<Label>();
    play.Type("lost");
    EXPECT_EQ(field.Text(), "") << "only the field in focus hears";
    play.Tap(object);
    play.Type("Мур");
    play.Type("고양이들");
    EXPECT_EQ(field.Text(), "Мур고양이");
    play.Press(Key::Backspace);
    play.Press(Key::Home);
    play.Press(Key::Delete);
    EXPECT_EQ(field.Text(), "ур고양");
    // Selects everything, so what is typed next replaces it.
    play.Press(Key::A, true);
    play.Type("<b>");
    EXPECT_EQ(field.Text(), "<b>");
    play.Press(Key::A, true);
    // Text still being put together replaces the selection in the label only; the field itself
    // stays empty until the syllable is finished.
    Service<Input>().events = {TextEvent{"고", true}};
    play.Frame();
    EXPECT_EQ(shown.Text(), "고") << "a syllable is seen while it is put together";
    EXPECT_EQ(field.Text(), "");
    play.Type("공");
    EXPECT_EQ(field.Text(), "공");
    EXPECT_EQ(shown.Text(), "공");
    play.Tap({10, 10});
    EXPECT_FALSE(field.HasFocus());
}

TEST_F(PointerTest, ATextFieldMayHaveManyLines) {
    Object& object = Panel(canvas, "Letter", {0, 0}, {200, 100});
    auto& field = object.Add<TextField>();
    field.SetManyLines(true);
    auto& shown = Panel(object, "Text", {0, 0}, {200, 100}).Add<Label>();
    // The field breaks the lines itself and puts the breaks into the label, so the label must not
    // wrap them again. Its own text keeps only the breaks that were typed.
    shown.SetWraps(false);
    shown.SetVertical(TextVertical::Top);
    play.Tap(object);
    play.Type("The cat sleeps on the sofa");
    play.Press(Key::Enter);
    play.Type("Wow");
    EXPECT_EQ(field.Text(), "The cat sleeps on the sofa\nWow");
    EXPECT_EQ(shown.Text(), "The cat sleeps on \nthe sofa\nWow");
    // Up looks for the nearest place by width and not by count: three letters of "Wow" reach as
    // far as five of "the sofa".
    play.Press(Key::Up);
    play.Type("!");
    // Home and End go to the ends of the line as it is shown, not of the whole paragraph.
    play.Press(Key::Home);
    play.Type("*");
    play.Press(Key::End);
    play.Type("?");
    EXPECT_EQ(field.Text(), "The cat sleeps on *the s!ofa?\nWow");
    play.Press(Key::A, true);
    play.Type("Supercalifragilisticexpialidocious");
    EXPECT_EQ(std::ranges::count(shown.Text(), '\n'), 1)
        << "a word that is too long is cut: " << shown.Text();
    // The long word takes two lines and the digits four more, which is too many for the field. The
    // lines at the top drop out of the label, and at most four are left.
    for (const char* line : {"1", "2", "3", "4"}) {
        play.Press(Key::Enter);
        play.Type(line);
    }
    EXPECT_TRUE(shown.Text().ends_with("2\n3\n4")) << "it follows the caret: " << shown.Text();
    EXPECT_LE(std::ranges::count(shown.Text(), '\n'), 3);
}

} // namespace
