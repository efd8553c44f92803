/*
 * Puts up a scene with a camera, an empty board object and a list of level buttons. A button hands
 * its level's name to the grid of the current scene and hides the list. The grid then throws away
 * what it showed, builds a board on a state of its own, and places items and clouds from it once,
 * so that a change in the level's data needs another Load.
 */
#include "level/editor/LevelEditorBoard.h"

#include "board/view/BoardSpace.h"
#include "board/view/GroundView.h"
#include "board/view/ItemView.h"
#include "board/view/WorldZoomDrag.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelLoader.h"
#include "engine/draw/SpriteView.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Layouts.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

EditorTileGrid* EditorTileGrid::Find() {
    return Service<Stage>().Current().FindComponent<EditorTileGrid>();
}

void EditorTileGrid::Load(const std::string& levelName) {
    const LevelData* level = LevelLoader::Instance().Get(levelName);
    if (!level) return LogError("[EditorTileGrid] there is no level " + levelName);
    // From here on the old level is given up; an unknown name has returned above and leaves it on
    // show.
    currentLevel = levelName;
    Owner().DestroyChildren();
    // The board was built on the old state, so it goes before the next line replaces that state.
    _board.reset();
    _state = std::make_unique<LevelJState>();
    // Items take their numbers from a player. He goes at once, so that no save can take him for the real one.
    auto& player = PlayerPersistence::Instance();
    player.SetState(std::make_unique<PlayerJState>(PlayerLoader::Instance().Get()));
    _board = std::make_unique<Board>(levelName, *_state); // it never begins: nobody hears of its items
    player.SetState(nullptr);
    Owner().AddChild("Ground").Add<GroundView>().Show(*_board);
    ShowItems();
    // Load needs a WorldZoomDrag in its scene; OpenLevelEditor adds one before any button can
    // call.
    auto& camera = *OwnScene().FindComponent<WorldZoomDrag>();
    camera.Init(*_board, *level);
}

void EditorTileGrid::ShowItems() {
    Object& items = Owner().AddChild("Items");
    const auto show = [&](const ItemData& data, CellCoords cell, float alpha) {
        Object& object = items.AddChild(data.Name);
        object.SetPosition(PlaceOf(cell, data.Width, data.Height));
        auto& view = object.Add<ItemView>();
        view.SetItem(data);
        view.pose.alpha = alpha;
        view.SetSorting(SortingLayer("ItemsClouds"), ItemOrder(cell));
    };
    for (const BoardItem* item : _board->Items())
        show(*item->Data, item->Cell, 1);
    for (const CellCoords cell : _board->Cells()) {
        const FieldState& ground = _board->At(cell);
        // Key items are half transparent, unlike the items that lie on the board, and come ahead
        // of the check below, so that revealed cells show theirs too.
        if (const ItemData* key = ItemLoader::Instance().Get(ground.KeyItem())) show(*key, cell, 0.5f);
        if (ground.IsRevealed()) continue;
        Object& cloud = items.AddChild("Cloud"); // thin, so that one sees below it
        cloud.SetPosition(PlaceOf(cell));
        auto& view = cloud.Add<SpriteView>("white");
        view.SetTint({1, 1, 1, 0.45f});
        cloud.SetScale(ScaleToFit(*view.Shown(), 1));
        view.SetSorting(SortingLayer("ItemsDrag"), 0);
    }
}

void EditorLevelLoader::OnStarted() {
    AdjustGridLayout();
    const auto& levels = LevelLoader::Instance().GetAllLevels();
    for (const std::string& level : levels) {
        Object& button =
            Service<Templates>().Instantiate("Workshop/LevelButton", &Owner().NeedChild("Panel"));
        SetText(button, "Text", std::to_string(LevelLoader::Instance().GetLevelIndex(level) + 1));
        // The handler holds its own copy of the name, as it runs long after this loop.
        Life() += button.Need<Button>().clicked.Connect([this, level] {
            EditorTileGrid::Find()->Load(level);
            Owner().SetActive(false);
        });
    }
}

void EditorLevelLoader::AdjustGridLayout() {
    const float width = Area::Of(Owner()).Size().x;
    // The division is cut to whole columns: a width of 1000 gives (1000 - 78 + 12) / 137 = 6.8, so
    // 6.
    Owner().NeedChild("Panel").Need<GridLayout>().SetColumns(int((width - 0.078f * width + 12) / 137));
}

void OpenLevelEditor() {
    Service<Stage>().ChangeScene("LevelEditor", [](Scene& scene) {
        Object& eye = scene.AddObject("Camera");
        eye.Add<WorldCamera>();
        eye.Add<WorldZoomDrag>();
        scene.AddObject("Board").Add<EditorTileGrid>();
        Service<Templates>().Instantiate("Workshop/Levels").Add<EditorLevelLoader>();
    });
}

} // namespace Purrfold
