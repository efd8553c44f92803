// Plays a whole board scene with fingers and pictures, on the real tables.
//
//     BoardScenePlay play("level_1");
//     play.DragCell({7, 6}, {6, 4});
#pragma once

#include "../engine/files/TestFolder.h"
#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "board/view/BoardSpace.h"
#include "board/view/BoardView.h"
#include "board/view/WorldZoomDrag.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/settings/AllSettings.h"
#include "data/settings/Settings.h"
#include "engine/files/Resources.h"
#include "engine/testing/PlayTest.h"
#include "level/view/BoardScene.h"
#include "state/Clock.h"
#include "state/money/MaxMoney.h"
#include "state/player/PlayerJState.h"
#include "state/player/SavedPlayerFigures.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

// Sets up a complete game context and opens one level in it, so that a test can touch cells and
// compare the picture with the model.
struct BoardScenePlay : PlayTest {
    TestFolder folder;

    explicit BoardScenePlay(const std::string& level, int catPower = -1,
                            const std::function<void(GameContext&)>& bind = {}) {
        context.Bind<ServerClock>(std::make_unique<SyncedClock>());
        BindSettings(context);
        for (ISettings* settings : AllSettings(context))
            settings->Initialize();
        BindSavedState(context);
        BindWorld(context);
        MaxMoney::Instance().InitBaseValues();
        PlayerPersistence::Instance().SetState(
            std::make_unique<PlayerJState>(PlayerLoader::Instance().Get()));
        // The player's state was put in place just above, so its values can be changed only from
        // here on. A negative catPower keeps the loaded one.
        if (catPower >= 0) Player().SetCatPower(catPower);
        // Runs last before the scene opens, so a test can still replace what was bound above.
        if (bind) bind(context);
        // The opening runs as a task of its own, and the four frames give it time to finish before
        // the test asks for the world or the view.
        Spawn(OpenBoardScene(level)).Release();
        Frames(4);
    }

    World& GetWorld() { return *World::Find(); }
    BoardView& View() { return *CurrentScene().FindComponent<BoardView>(); }
    // An empty cell gives an empty name, so tests can join several names and compare them with ""
    // at once.
    std::string NameAt(CellCoords cell) {
        const BoardItem* item = GetWorld().board.ItemAt(cell);
        return item ? item->Name() : "";
    }
    // The namespace is spelled out because PlayTest has a PlaceOf of its own, which would hide the
    // one for cells.
    void TapCell(CellCoords cell) { TapWorld(Purrfold::PlaceOf(cell)); }
    void DragCell(CellCoords from, CellCoords to) {
        DragWorld(Purrfold::PlaceOf(from), Purrfold::PlaceOf(to), 10);
    }
    // Down and over there, but not let go.
    void HoldOver(CellCoords from, CellCoords to, int frames = 20) {
        const Vec2 start = ToFrame(Purrfold::PlaceOf(from)), end = ToFrame(Purrfold::PlaceOf(to));
        Touch(PointerPhase::Down, start);
        Frame();
        for (int i = 1; i <= frames; ++i) {
            // The finger arrives after eight frames, being halfway in the fourth, and rests at the
            // goal for the others. With the usual 20 frames that is a rest of 12.
            Touch(PointerPhase::Move, Lerp(start, end, std::min(1.f, float(i) / 8)));
            Frame();
        }
    }
    void LetGo(CellCoords over) {
        Touch(PointerPhase::Up, ToFrame(Purrfold::PlaceOf(over)));
        Frame();
    }
};

} // namespace Purrfold
