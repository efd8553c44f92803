/*
 * Checks where areas end up, by comparing their outer rectangles with numbers worked out by hand.
 * The screen is 1280 x 720 at first, with its origin at the bottom left and y growing upward, so
 * an area added without anchors is centred on (640, 360). Setters change the description of an
 * area, and layouts follow on ArrangeNow or when the interface is next asked. The last test does
 * the same with a canvas that stands in the world and counts in world units.
 */
#include "engine/platform/Screen.h"
#include "engine/testing/PlayTest.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/ScrollView.h"

using namespace Purrfold;

namespace {

struct AreaTest : testing::Test {
    PlayTest play;
    Object& canvas = play.OpenCanvas();
    // The size delta equals the size only while both anchors lie on one point, as they do until a
    // test changes them.
    static Area& Add(Object& parent, std::string name, Vec2 size) {
        Area& area = parent.AddChild(std::move(name)).Add<Area>();
        area.SetSizeDelta(size);
        return area;
    }
    static void ExpectRect(const Rect& actual, Rect expected) {
        EXPECT_NEAR(actual.x, expected.x, 0.01f);
        EXPECT_NEAR(actual.y, expected.y, 0.01f);
        EXPECT_NEAR(actual.width, expected.width, 0.01f);
        EXPECT_NEAR(actual.height, expected.height, 0.01f);
    }
};

TEST_F(AreaTest, ANestedPanelStandsWhereItsAnchorsSay) {
    // A panel along the right edge, in it a close button at the top right corner, turned by nothing.
    Area& panel = Add(canvas, "Panel", {300, 0});
    // Both anchors are at x = 1, so 300 is the width; in y they span the parent, so -40 gives 720
    // - 40 = 680. The pivot on the right edge stands at 1280 - 20 = 1260, and the left edge at
    // 960.
    panel.SetAnchors({1, 0}, {1, 1});
    panel.SetPivot({1, 0.5f});
    panel.SetSizeDelta({300, -40});
    panel.SetAnchoredPosition({-20, 0});
    Area& close = Add(panel.Owner(), "Close", {50, 50});
    // The panel's corner is (1260, 700); 30 inward is the centre (1230, 670), and half of 50
    // further lies the rectangle's corner (1205, 645).
    close.SetAnchor({1, 1});
    close.SetAnchoredPosition({-30, -30});
    Area& text = Add(panel.Owner(), "Text", {});
    text.SetAnchors({0, 0}, {1, 1});
    // In the order left, bottom, right, top: the width is 300 - 10 - 30 = 260 and the height 680 -
    // 20 - 40 = 620.
    text.SetMargins(10, 20, 30, 40);
    ExpectRect(panel.Outer(), {960, 20, 300, 680});
    ExpectRect(close.Outer(), {1205, 645, 50, 50});
    ExpectRect(text.Outer(), {970, 40, 260, 620});

    // A window twice as wide and 1.5 times as high: the canvas scales by 1.5 and gains width.
    Service<Screen>().Set({2560, 1080}, 1);
    ExpectRect(panel.Outer(), {2560 - 480, 30, 450, 1020});
    ExpectRect(close.Outer(), {2560 - 82.5f - 30 + 0, 1080 - 112.5f, 75, 75});
}

TEST_F(AreaTest, ObjectsMovedByHandKeepTheirDistanceWhenTheParentGrows) {
    Area& panel = Add(canvas, "Panel", {200, 100});
    Area& badge = Add(panel.Owner(), "Badge", {10, 10});
    badge.SetAnchor({1, 1});
    // The panel's top right corner is (740, 410), hence (-40, -10) for the badge. Grown to 400 x
    // 300 the corner moves to (840, 510) and takes the badge's centre to (800, 500).
    badge.Owner().SetWorldPosition({700, 400});
    EXPECT_EQ(badge.AnchoredPosition(), Vec2(-40, -10));
    panel.SetSize({400, 300});
    ExpectRect(badge.Outer(), {795, 495, 10, 10});
    // Another parent: the place on the screen stays.
    badge.Owner().SetParent(&canvas, KeepPlace::World);
    ExpectRect(badge.Outer(), {795, 495, 10, 10});
    // The anchor (1, 1) now means the corner of the canvas: 800 - 1280 = -480 and 500 - 720 =
    // -220.
    EXPECT_EQ(badge.AnchoredPosition(), Vec2(-480, -220));
}

TEST_F(AreaTest, LayoutsPlaceWhatIsThereAndFitAroundIt) {
    Area& list = Add(canvas, "List", {500, 0});
    auto& column = list.Owner().Add<ColumnLayout>();
    column.SetPadding({10, 20, 10, 20});
    column.SetSpacing(5);
    column.SetChildWidth(ChildSize::Fill);
    list.Owner().Add<ContentFitter>().SetHeight(true);
    Area& first = Add(list.Owner(), "First", {0, 100});
    Area& hidden = Add(list.Owner(), "Hidden", {0, 1000});
    hidden.Owner().SetActive(false);

    Area& row = Add(list.Owner(), "Row", {0, 60});
    row.Owner().Add<RowLayout>().SetChildWidth(ChildSize::Fill);
    Area& left = Add(row.Owner(), "Left", {0, 60});
    Area& right = Add(row.Owner(), "Right", {0, 60});
    right.Owner().Add<LayoutElement>().SetFlexible({3, -1});
    list.ArrangeNow();
    // First 100, Row 60, one gap of 5 and twice 20 of padding make 205. Hidden is inactive and
    // takes neither height nor a gap.
    EXPECT_EQ(list.Size(), Vec2(500, 205));
    ExpectRect(first.Outer(), {400, 360 + 102.5f - 20 - 100, 480, 100});
    // The row is 500 - 2 * 10 = 480 wide and shared 1 to 3, so Left gets 120 and Right 360.
    ExpectRect(left.Outer(), {400, 360 - 102.5f + 20, 120, 60});
    ExpectRect(right.Outer(), {520, 360 - 102.5f + 20, 360, 60});

    // Without a call the next painting or touch sees the change.
    first.Owner().Destroy();
    Service<Interface>().At({0, 0});
    // One child is left, so no gap remains: 60 + 40. With Hidden back it is 60 + 5 + 1000 + 40 =
    // 1105.
    EXPECT_EQ(list.Size().y, 100);
    row.Owner().SetSiblingIndex(0);
    hidden.Owner().SetActive(true);
    Service<Interface>().At({0, 0});
    EXPECT_EQ(list.Size().y, 1105);
    EXPECT_GT(row.Outer().y, hidden.Outer().y);
}

TEST_F(AreaTest, AGridFillsRowsFromTheTopLeft) {
    Area& grid = Add(canvas, "Grid", {330, 220});
    auto& layout = grid.Owner().Add<GridLayout>();
    // Three cells and two gaps need 320 of the 330; a fourth would need 430 and so begins the next
    // row.
    layout.SetCell({100, 100});
    layout.SetSpacing({10, 10});
    std::vector<Area*> cells;
    for (int i = 0; i < 4; ++i)
        cells.push_back(&Add(grid.Owner(), "Cell", {}));
    grid.ArrangeNow();
    const float left = 640 - 165, top = 360 + 110;
    ExpectRect(cells[0]->Outer(), {left, top - 100, 100, 100});
    ExpectRect(cells[2]->Outer(), {left + 220, top - 100, 100, 100});
    ExpectRect(cells[3]->Outer(), {left, top - 210, 100, 100});
}

TEST_F(AreaTest, AScrollViewKeepsItsContentWithinReach) {
    Area& window = Add(canvas, "Window", {200, 100});
    auto& scroll = window.Owner().Add<ScrollView>();
    scroll.SetHorizontal(true);
    scroll.SetVertical(false);
    Area& content = Add(window.Owner(), "Content", {1000, 100});
    Area& item = Add(content.Owner(), "Item", {50, 50});
    item.SetAnchor({0, 0.5f});
    item.SetAnchoredPosition({600, 0});

    scroll.SetNormalizedPosition({0, 0});
    // The window spans 540 to 740, and the content can travel 1000 - 200 = 800.
    EXPECT_NEAR(content.Outer().x, 540, 0.01f);
    scroll.SetNormalizedPosition({1, 0});
    EXPECT_NEAR(content.Outer().Right(), 740, 0.01f);
    // The item's centre is 600 into the content and must come to 100 into the window, so the
    // content moves by 500 of its 800.
    scroll.CenterToItem(item.Owner());
    EXPECT_NEAR(item.Outer().Center().x, 640, 0.01f);
    EXPECT_NEAR(scroll.NormalizedPosition().x, 500.f / 800, 1e-3);
    // Dragged beyond its end it comes back.
    scroll.SetNormalizedPosition({0, 0});
    play.Drag({600, 360}, {735, 360});
    EXPECT_GT(content.Outer().x, 550);
    play.Play(2);
    EXPECT_NEAR(content.Outer().x, 540, 0.01f);
}

TEST_F(AreaTest, ACanvasInTheWorldStandsAmongTheSprites) {
    play.OpenCamera().SetPosition({5, 0});
    Object& timer = play.CurrentScene().AddObject("Timer");
    timer.Add<WorldCanvas>();
    timer.SetPosition({6, 1});
    Area& bar = Add(timer, "Bar", {50, 20});
    // A hundred canvas units make one world unit: 50 x 20 becomes 0.5 x 0.2, centred on (6, 1).
    ExpectRect(bar.Outer(), {5.75f, 0.9f, 0.5f, 0.2f});
    // The camera at (5, 0) shows a world unit as 100 pixels, so (6, 1) lies 100 right of and 100
    // above the middle of the screen.
    EXPECT_EQ(play.PlaceOf(bar.Owner()), Vec2(740, 460));
}

} // namespace
