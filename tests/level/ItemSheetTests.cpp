// One sheet for each ground with everything that can stand on it, awake and asleep: for looking at.
#include "board/view/ItemView.h"
#include "data/catalogue/ItemLoader.h"
#include "engine/draw/SpriteView.h"
#include "engine/draw/Sprites.h"
#include "engine/platform/Screen.h"
#include "level/BoardScenePlay.h"

using namespace Purrfold;

namespace {

constexpr int columns = 20;

struct Sheet : BoardScenePlay {
    Object& page = CurrentScene().AddObject("Sheet");
    // Number of the next free cell, counted along the rows: 45 is column 5 of row 2, both from 0.
    int place = 0;

    Sheet()
        : BoardScenePlay("level_1") {
        Service<Screen>().Set({2000, 2000}, 1);
    }
    void AddAll(const std::string& ground, bool isAsleep) {
        for (const ItemData* item : ItemLoader::Instance().GetAll())
            Add(*item, ground, isAsleep);
        // Goes on to the start of a new row: 45 becomes 60. A row that has just been filled leaves
        // an empty one behind it, as 40 becomes 60 too.
        place += columns - place % columns;
    }
    void Add(const ItemData& item, const std::string& ground, bool isAsleep) {
        Object& cell = page.AddChild(item.Name);
        cell.SetPosition(Purrfold::PlaceOf(CellCoords{place % columns, place / columns}));
        const bool isOdd = (place % columns + place / columns) % 2 == 1;
        auto& plane = cell.AddChild("Ground").Add<SpriteView>(ground + (isAsleep ? "_dead" : "") +
                                                              (isOdd ? "_PlaneOdd" : "_PlaneEven"));
        plane.SetSorting(SortingLayer("Bubbles"), 0);
        auto& view = cell.Add<ItemView>();
        view.SetItem(item);
        if (isAsleep) view.SetDeadLook({0.82f, 0.82f, 0.9f, 1});
        // The ground lies at 0 and every item one higher than the item before it, so overlaps have
        // a fixed order.
        view.SetSorting(SortingLayer("Bubbles"), 1 + place);
        // Large ones are shown in one cell as well.
        view.pose.size = 1 / float(std::max(item.Width, item.Height));
        // Tall items go up by nearly half a cell for each cell of height above the first: 0.46 for
        // a height of 2.
        view.pose.shift.y = 0.46f * float(item.Height - 1);
        ++place;
    }
    void Save(const std::string& name) {
        WorldCamera& camera = *Service<WorldView>().MainCamera();
        // The middle of the filled cells: with 120 places taken, 9.5 across and 2.5 down. It
        // counts on AddAll having rounded place up to whole rows.
        camera.Owner().SetPosition({float(columns - 1) / 2, -float(place / columns - 1) / 2});
        camera.SetOrthographicSize(float(columns) / 2);
        SavePicture(name);
    }
};

TEST(ItemSheet, EverythingHasAPictureThatFitsItsCell) {
    for (const char* ground : {"grass", "stone", "sand"}) {
        Sheet sheet;
        sheet.AddAll(ground, false);
        sheet.AddAll(ground, true);
        sheet.Save(std::string("items_on_") + ground);
    }
    const Sheet sheet;
    for (const ItemData* item : ItemLoader::Instance().GetAll()) {
        // An item's own image goes before the picture that bears the item's name.
        const Sprite* picture = Service<Sprites>().Find(item->Image ? item->Image.Name() : item->Name);
        ASSERT_TRUE(picture) << item->Name;
        EXPECT_LE(picture->trimmed.width, float(item->Width)) << item->Name;
        EXPECT_LE(picture->trimmed.height, float(item->Height)) << item->Name;
    }
}

} // namespace
