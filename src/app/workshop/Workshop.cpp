/*
 * Builds the workshop scene in code: a camera, a meadow of sprites, a cat and the panel. Cells are
 * one unit wide and centred on the origin. Sorting orders decide what covers what: the ground lies
 * in fixed layers from -9000 up to the shadows at -4000, while plants and the cat are sorted by
 * height around zero, so the cat can pass before or behind a plant.
 */
#include "app/workshop/Workshop.h"

#include "app/workshop/MeadowCat.h"
#include "app/workshop/WorkshopPanel.h"
#include "engine/base/Random.h"
#include "engine/draw/ParticleView.h"
#include "engine/draw/SpriteView.h"
#include "engine/draw/WorldCamera.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"

namespace Purrfold {

namespace {

constexpr int Columns = 8, Rows = 5;

SpriteView& AddSprite(Object& parent, const std::string& sprite, Vec2 place, int order) {
    Object& object = parent.AddChild(sprite);
    object.SetPosition(place);
    auto& view = object.Add<SpriteView>();
    view.SetSprite(&Service<Sprites>().Get(sprite));
    view.SetSortingOrder(order);
    return view;
}

// An island of grass in the sea, its lower edge hanging over the water.
void AddGround(Object& meadow) {
    // The centre of the lowest left cell: with 8 by 5 cells it is (-3.5, -2), which puts the
    // middle of the island at the origin.
    const Vec2 corner{-Columns / 2.f + 0.5f, -Rows / 2.f + 0.5f};
    // One water sprite for each four by four cells; 1.5 is the middle of cells 0 to 3.
    for (int x = -12; x < Columns + 16; x += 4)
        for (int y = -8; y < Rows + 12; y += 4)
            AddSprite(meadow, "water", corner + Vec2{x + 1.5f, y + 1.5f}, -9000);
    for (int x = 0; x < Columns; ++x) {
        for (int y = 0; y < Rows; ++y) {
            const Vec2 place = corner + Vec2{float(x), float(y)};
            AddSprite(meadow, "water_shallows", place, -8000);
            AddSprite(meadow, (x + y) % 2 ? "grass_PlaneOdd" : "grass_PlaneEven", place, -5000);
            if (y == 0)
                AddSprite(meadow, "grass_Wall", place, -7000),
                    AddSprite(meadow, "grass_Bottom", place, -6000);
            if (y == Rows - 1) AddSprite(meadow, "grass_Top", place, -6000);
            if (x == 0) AddSprite(meadow, "grass_Left", place, -6000);
            if (x == Columns - 1) AddSprite(meadow, "grass_Right", place, -6000);
        }
    }
}

// Scattered, but each in a cell of its own, and the middle left to the cat.
void AddPlants(Object& meadow) {
    Random random(11); // every day the same meadow
    const char* plants[] = {"flower_1", "flower_3", "flower_4", "flower_5", "flower_6", "flower_7"};
    for (int x = 0; x < Columns; ++x) {
        for (int y = 0; y < Rows; ++y) {
            const Vec2 cell{x - (Columns - 1) / 2.f, y - (Rows - 1) / 2.f};
            // The cell at (0.5, 1) is about 1.12 from the middle and stays bare; (1.5, 0) is just
            // far enough out.
            if (random.Range(0, 100) < 55 || cell.Length() < 1.5f) continue;
            const Vec2 place = cell + Vec2{random.Range(-0.15f, 0.15f), random.Range(-0.1f, 0.15f)};
            AddSprite(meadow, "shadow", place - Vec2{0, 0.3f}, -4000).Owner().SetScale(0.7f);
            // Lower is nearer: at y -2 the order is 200, at 2 it is -200.
            AddSprite(meadow, plants[random.Range(0, 6)], place, int(-place.y * 100)).Owner().SetScale(0.85f);
        }
    }
}

void Build(Scene& scene) {
    Object& camera = scene.AddObject("Camera");
    camera.Add<WorldCamera>();
    camera.SetPosition({1.7f, -0.2f}); // beside the panel
    Object& meadow = scene.AddObject("Meadow");
    AddGround(meadow);
    AddPlants(meadow);
    Object& cat = meadow.AddChild("Cat");
    // The view goes on before MeadowCat, which looks it up on starting; 1000 holds until the cat's
    // first update.
    cat.Add<SkeletonView>("cat/ginger").SetSortingOrder(1000);
    meadow.Add<MeadowGround>().SetCat(cat.Add<MeadowCat>());
    Service<Templates>().Instantiate("Workshop/Panel").NeedChild("Panel").Add<WorkshopPanel>();
}

} // namespace

void OpenWorkshop() {
    Service<Stage>().ChangeScene("Workshop", Build);
}

} // namespace Purrfold
