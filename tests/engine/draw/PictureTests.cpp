/*
 * Paints small scenes into memory and compares single pixels with the colours they must have. The
 * first tests draw through the window's painter and capture the result, some look at the batches
 * and corners of a frame without painting it, and those on WorldTest go through the scene, its
 * camera and the world view. Begin opens a new frame in each case, and Capture comes after the
 * last drawing. Points are given from the bottom left, so a larger y lies higher.
 */
#include "engine/base/Random.h"
#include "engine/draw/DrawFixture.h"
#include "engine/draw/FrameChanges.h"
#include "engine/draw/SoftwareCanvas.h"
#include "engine/draw/SpriteView.h"
#include "engine/files/TestFolder.h"

using namespace Purrfold;

namespace {

TEST_F(DrawTest, ASpriteStandsWithItsPivotAtItsPlaceAndUpright) {
    Painter& painter = window->Begin({0, 0, 0, 1});
    // At 20 points a unit and 20 pixels a unit, one pixel of the sprite is one point. The whole
    // picture of 40 x 20 then covers x from 80 to 120 and y from 30 to 50, and the flag x from 100
    // up, with red above y = 40. The point at 97 lies inside the whole picture but left of the
    // flag, and so stays black.
    painter.Draw(Service<Sprites>().Get("flag"), At({100, 30}, 20));
    const Picture picture = window->Capture();
    // The pivot is the middle of the lower edge of the whole picture; the flag fills its right half.
    EXPECT_EQ(ColorAt(picture, 102, 48), Red);
    EXPECT_EQ(ColorAt(picture, 117, 32), Blue);
    EXPECT_EQ(ColorAt(picture, 97, 40), Black);
    EXPECT_EQ(ColorAt(picture, 122, 40), Black);
    EXPECT_EQ(ColorAt(picture, 110, 52), Black);
    EXPECT_EQ(ColorAt(picture, 110, 28), Black);
}

TEST_F(DrawTest, ADenseWindowShowsTheSamePlacesInMorePixels) {
    window = std::make_unique<AppWindow>(
        AppWindow::Options{.size = Vec2{200, 100}, .pixelsPerPoint = 2, .isHidden = true});
    Painter& painter = window->Begin({0, 0, 0, 1});
    painter.Draw(Service<Sprites>().Get("flag"), At({100, 30}, 20));
    const Picture picture = window->Capture();
    EXPECT_EQ(picture.width, 400);
    // The same point is found at twice the coordinates: (110, 45) in points is (220, 90) in
    // pixels.
    EXPECT_EQ(ColorAt(picture, 2 * 110, 2 * 45), Red);
    EXPECT_EQ(ColorAt(picture, 2 * 110, 2 * 35), Blue);
}

TEST_F(DrawTest, AStretchedFrameKeepsItsBorder) {
    Painter& painter = window->Begin({0, 0, 0, 1});
    // The rim of 4 pixels must stay 4 points wide. Stretched along with the rest, 20 pixels to 160
    // points, it would be 32 wide and still green at x = 25. The place ends at y = 90, so 87 lies
    // in the upper rim and 84 below it.
    painter.DrawIn(Service<Sprites>().Get("frame"), {20, 10, 160, 80}, {});
    const Picture picture = window->Capture();
    EXPECT_EQ(ColorAt(picture, 22, 50), Green);
    EXPECT_EQ(ColorAt(picture, 25, 50), Red);
    EXPECT_EQ(ColorAt(picture, 100, 87), Green);
    EXPECT_EQ(ColorAt(picture, 100, 84), Red);
}

TEST_F(DrawTest, AFilledSpriteShowsOnlyItsPart) {
    const Sprite& white = Service<Sprites>().Get("white");
    Painter& painter = window->Begin({0, 0, 0, 1});
    // Half of a width of 80 ends at x = 40. The vertical one fills from below, and a quarter of 40
    // above y = 50 ends at 60.
    painter.DrawFilled(white, {0, 0, 80, 40}, {}, {1, 0, 0, 1}, FillMethod::Horizontal, 0.5f);
    painter.DrawFilled(white, {0, 50, 40, 40}, {}, {1, 0, 0, 1}, FillMethod::Vertical, 0.25f);
    // The middle of this square is (140, 40), so a quarter turn covers what lies right of and
    // above that point.
    painter.DrawFilled(white, {100, 0, 80, 80}, {}, {1, 0, 0, 1}, FillMethod::Radial, 0.25f);
    const Picture picture = window->Capture();
    EXPECT_EQ(ColorAt(picture, 38, 20), Red);
    EXPECT_EQ(ColorAt(picture, 42, 20), Black);
    EXPECT_EQ(ColorAt(picture, 20, 58), Red);
    EXPECT_EQ(ColorAt(picture, 20, 62), Black);
    EXPECT_EQ(ColorAt(picture, 150, 50), Red); // the first quarter clockwise from the top
    EXPECT_EQ(ColorAt(picture, 130, 50), Black);
    EXPECT_EQ(ColorAt(picture, 150, 30), Black);
}

TEST_F(DrawTest, NestedClipsNarrowEachOther) {
    Painter& painter = window->Begin({0, 0, 0, 1});
    painter.PushClip({0, 0, 100, 100});
    painter.PushClip({50, 50, 100, 100});
    // What remains is the part common to both clips, from 50 to 100 in each direction. Each of the
    // three black points below lies inside one clip and outside the other.
    painter.DrawIn(Service<Sprites>().Get("white"), {0, 0, 200, 100}, {}, {1, 0, 0, 1});
    painter.PopClip();
    painter.PopClip();
    const Picture picture = window->Capture();
    EXPECT_EQ(ColorAt(picture, 75, 75), Red);
    EXPECT_EQ(ColorAt(picture, 25, 75), Black);
    EXPECT_EQ(ColorAt(picture, 125, 75), Black);
    EXPECT_EQ(ColorAt(picture, 75, 25), Black);
}

TEST_F(DrawTest, NeighboursThatShareAnEdgeLeaveNoGapAndDontOverlap) {
    const Sprite& white = Service<Sprites>().Get("white");
    for (int zoom = 0; zoom < 50; ++zoom) {
        Painter& painter = window->Begin({0, 0, 0, 1});
        // An edge in the middle of a pixel: there the last digits decide.
        const float unit = 10.37f + float(zoom) * 0.0731f;
        // Square i reaches from i to i + 1, so this offset puts the edge between squares 1 and 2
        // exactly at x = 3.5 at each zoom. The row begins left of the window and ends beyond x =
        // 107, so the 95 points checked below lie inside it.
        const Transform camera = Transform::Make({3.5f - 2 * unit, 3.3f}, 0, {unit, unit});
        for (int i = 0; i < 12; ++i)
            painter.Draw(white, camera * At({float(i) + 0.5f, 0.5f}, 1), {1, 1, 1, 0.5f});
        const Picture picture = window->Capture();
        // The squares are half transparent, so a gap would show darker than this colour and an
        // overlap brighter.
        const std::uint32_t half = ColorAt(picture, 10, 10);
        EXPECT_NE(half, Black);
        for (int x = 0; x < 95; ++x)
            EXPECT_EQ(ColorAt(picture, x, 10), half) << "at " << x << ", zoom " << zoom;
    }
}

TEST_F(DrawTest, ThingsOfMixedSizesShareOneDrawCall) {
    FramePainter painter{Service<Pages>()};
    const Sprite& flag = Service<Sprites>().Get("flag");
    // The flag has 20 pixels a unit, so it is shrunk to 0.65 and 0.52 of its size in the first
    // round and to 0.325 and 0.26 in the second. Sizes that alternate within a round must not
    // split the batch.
    for (const float pixelsPerUnit : {13.f, 6.5f}) {
        painter.Begin({200, 100}, 1, {});
        for (int i = 0; i < 10; ++i)
            painter.Draw(flag, At({100, 50}, pixelsPerUnit * (i % 2 ? 1 : 0.8f)), {}, Ink::Plain);
        EXPECT_EQ(painter.Frame().batches.size(), 2) << pixelsPerUnit; // the first is the background
    }
}

TEST_F(DrawTest, BehindAnOpaquePageNothingIsPainted) {
    const Sprite &white = Service<Sprites>().Get("white"), &flag = Service<Sprites>().Get("flag");
    FramePainter painter{Service<Pages>()};
    // Draws a flag and a rectangle over it and returns how many corners remain, four for each of
    // the two.
    const auto countCorners = [&](Color tint, float width) {
        painter.Begin({200, 100}, 1, {0, 0, 0, 1});
        painter.Draw(flag, At({100, 30}, 20), {}, Ink::Plain);
        painter.DrawIn(white, {-4, -4, width, 108}, {}, tint, Ink::Plain);
        return painter.Frame().corners.size();
    };
    // From -4 to 204 the rectangle covers the whole window and is opaque, so the flag behind it is
    // dropped, and the rectangle itself becomes the background colour. With a width of 190 it ends
    // at x = 186, and both have to be painted.
    EXPECT_EQ(countCorners({1, 0, 0, 1}, 208), 0u);
    EXPECT_TRUE(painter.Frame().background == Color({1, 0, 0, 1}));
    EXPECT_EQ(countCorners({1, 0, 0, 0.9f}, 208), 8u) << "it shines through";
    EXPECT_EQ(countCorners({1, 0, 0, 1}, 190), 8u) << "it ends before the window does";
}

TEST_F(DrawTest, AMissingSpriteIsAVisiblePlaceholder) {
    Painter& painter = window->Begin({0, 0, 0, 1});
    painter.DrawIn(Service<Sprites>().Get("yarn_99"), {0, 0, 200, 100}, {});
    const Picture picture = window->Capture();
    EXPECT_NE(ColorAt(picture, 20, 90), Black);
    // Two places differ in colour, so the placeholder has a pattern and is no plain area.
    EXPECT_NE(ColorAt(picture, 20, 90), ColorAt(picture, 70, 90));
}

struct WorldTest : DrawTest {
    Scene& scene = Service<Stage>().Current();
    // The orthographic size is half the height: 10 units fill the 100 points of the window.
    WorldTest() { scene.AddObject("Camera").Add<WorldCamera>().SetOrthographicSize(5); } // 10 points a unit

    // Adds a white square, coloured by its tint, that is 4 units or 40 points wide. With the
    // camera at the origin, a square at (0, 0) lies around the point (100, 50).
    SpriteView& AddSquare(Vec2 place, Color color) {
        Object& object = scene.AddObject("Square");
        object.SetPosition(place);
        object.SetScale(4);
        auto& view = object.Add<SpriteView>("white");
        view.SetTint(color);
        return view;
    }
    Picture Paint() {
        Service<WorldView>().Paint(window->Begin({0, 0, 0, 1}));
        return window->Capture();
    }
};

TEST_F(WorldTest, LayersThenOrdersDecideWhatLiesOnTop) {
    SpriteView& red = AddSquare({0, 0}, {1, 0, 0, 1});
    SpriteView& blue = AddSquare({0, 0}, {0, 0, 1, 1});
    // With equal layer and order, what was added later lies on top.
    EXPECT_EQ(ColorAt(Paint(), 100, 50), Blue); // it came later
    red.SetSortingOrder(1);
    EXPECT_EQ(ColorAt(Paint(), 100, 50), Red);
    // The layer counts before the order: even with -32000, blue lies above red with its 1.
    blue.SetSorting(SortingLayer("ItemsDrag"), -32000);
    EXPECT_EQ(ColorAt(Paint(), 100, 50), Blue);
    // Hiding and destroying show in the very next picture, without a frame of the stage between.
    blue.Owner().SetActive(false);
    EXPECT_EQ(ColorAt(Paint(), 100, 50), Red);
    red.Owner().Destroy();
    EXPECT_EQ(ColorAt(Paint(), 100, 50), Black);
}

TEST_F(WorldTest, AGroupFadesWhatStandsInIt) {
    Object& group = scene.AddObject("Group");
    group.SetPosition({2, 0});
    DrawGroup& look = group.Add<DrawGroup>();
    // The square is placed first and gets its parent afterwards, which keeps its place in the
    // world. It still covers x from 80 to 120, although the group stands at 2.
    AddSquare({0, 0}, {1, 0, 0, 1}).Owner().SetParent(&group);
    look.SetAlpha(0.5f);
    // Shifts the red part down and cuts it out: half of 255 is 127.5, rounded to 128.
    EXPECT_EQ(ColorAt(Paint(), 105, 50) >> 16 & 255, 128u);
    look.SetAlpha(0);
    EXPECT_EQ(ColorAt(Paint(), 105, 50), Black);
}

TEST_F(WorldTest, TheCameraTurnsScreenPlacesIntoWorldPlacesAndBack) {
    WorldCamera& camera = *Service<WorldView>().MainCamera();
    // The window shows 20 x 10 units. Around (3, -2) that makes -7 to 13 across and -7 to 3
    // upwards, from which the numbers below follow. In the viewport both directions run from 0 to
    // 1, so the upper left corner is (0, 1).
    camera.Owner().SetPosition({3, -2});
    EXPECT_EQ(camera.ScreenToWorld({100, 50}), Vec2(3, -2));
    EXPECT_EQ(camera.ScreenToWorld({0, 0}), Vec2(-7, -7));
    EXPECT_EQ(camera.WorldToScreen({13, 3}), Vec2(200, 100));
    EXPECT_EQ(camera.WorldToViewport({-7, 3}), Vec2(0, 1));
    EXPECT_EQ(camera.VisibleArea(), Rect(-7, -7, 20, 10));
}

// Things that come, go, move, fade and are cut off, among others that rest.
TEST_F(DrawTest, PaintingWhatChangedGivesTheSamePictureAsPaintingAll) {
    // A fixed seed gives the same things in each run, so a frame that fails can be looked at
    // again.
    Random random(7);
    Pages& pages = Service<Pages>();
    const Sprite& flag = Service<Sprites>().Get("flag");
    struct Thing {
        Vec2 place;
        float alpha;
        bool isCut;
    };
    std::vector<Thing> things;
    const auto invent = [&] {
        return Thing{{random.Range(-20.f, 420.f), random.Range(-20.f, 320.f)},
                     random.Range(0.1f, 1.f),
                     random.Range(0, 3) == 0};
    };
    for (int i = 0; i < 60; ++i)
        things.push_back(invent());
    FramePainter painter(pages);
    FrameChanges changes;
    Picture kept;
    for (int frame = 0; frame < 50; ++frame) {
        // The upper end is not included, so up to three things change in a frame and the index
        // below stays within the list.
        for (int changed = random.Range(0, 4); changed > 0; --changed)
            things[std::size_t(random.Range(0, int(things.size())))] = invent();
        // Twenty things vanish at once here, and at frame 30 the window gets narrower, so both
        // kinds of change are met on the way.
        if (frame == 20) things.resize(40);
        painter.Begin(frame < 30 ? Vec2{400, 300} : Vec2{320, 300}, 1, {0, 0, 0.5f, 1});
        for (const Thing& thing : things) {
            if (thing.isCut) painter.PushClip({thing.place.x, thing.place.y, 9, 9});
            painter.Draw(flag, At(thing.place, 20), Color{}.WithAlpha(thing.alpha), Ink::Plain);
            if (thing.isCut) painter.PopClip();
        }
        Picture whole;
        FillPicture(painter.Frame(), pages, whole);
        // The kept picture is never cleared: it carries the pixels of earlier frames, and just
        // what Since gives is painted over them. A change that Since overlooked would leave old
        // pixels behind and make the two pictures differ.
        FillPicture(changes.Since(painter.Frame(), pages), pages, kept);
        ASSERT_EQ(kept.pixels, whole.pixels) << "frame " << frame;
    }
}

// As an update brings it: without what has not changed.
TEST_F(DrawTest, ALaterAtlasStandsBesideTheFirst) {
    const TestFolder later;
    std::filesystem::create_directories(later / "art");
    Picture page{32, 32, std::vector<std::uint32_t>(32 * 32, Green)};
    page.Save((later / "art/new.png").string());
    Service<Resources>().AddFirst(later.path);
    // Writes one sprite entry of the atlas. The number is the place of its page in that atlas's
    // own list, so the flag with number 1 needs the list that has page.png as its second page.
    const auto sprite = [](const char* name, int number, int x) {
        return "\"" + std::string(name) + R"(": {"page": )" + std::to_string(number) + R"(, "x": )" +
               std::to_string(x) + R"(, "y": 4, "w": 20, "h": 20, "sourceW": 20, "sourceH": 20, "offsetX": 0,
               "offsetY": 0, "pivotX": 0.5, "pivotY": 0.5, "border": [0, 0, 0, 0], "pixelsPerUnit": 20})";
    };
    const std::string leaf = sprite("leaf", 0, 4), flag = sprite("flag", 1, 4);
    // In the first round the later atlas has no flag, and the one of the fixture is used: its
    // pivot is below, so (95, 55) lies in its lower, blue half. In the second round the new entry
    // has its pivot in the middle, which puts the same point in the upper, red half. Its page.png
    // is not in the later folder and comes from the first one.
    for (const auto& [atlas, flagColor] :
         {std::pair(R"({"pages": ["new.png"], "sprites": {)" + leaf, Blue),
          std::pair(R"({"pages": ["new.png", "page.png"], "sprites": {)" + leaf + ", " + flag, Red)}) {
        // The stream is a temporary that ends with this statement, so the file is written out
        // before Load reads it.
        std::ofstream(later / "art/atlas.json") << atlas << "}}";
        ASSERT_TRUE(Service<Sprites>().Load());
        EXPECT_FALSE(Service<Pages>().FindFault());
        Painter& painter = window->Begin({0, 0, 0, 1});
        painter.Draw(Service<Sprites>().Get("leaf"), At({30, 50}, 20));
        painter.Draw(Service<Sprites>().Get("flag"), At({90, 50}, 20));
        // The later atlas never names the frame, so this one still comes from the first.
        painter.Draw(Service<Sprites>().Get("frame"), At({150, 50}, 100));
        const Picture picture = window->Capture();
        EXPECT_EQ(ColorAt(picture, 30, 50), Green);
        EXPECT_EQ(ColorAt(picture, 95, 55), flagColor);
        EXPECT_EQ(ColorAt(picture, 150, 50), Red);
    }
}

} // namespace
