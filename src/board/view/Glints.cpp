/*
 * Lets one item on the visible part of the board glitter from time to time, found by trying random
 * places.
 */
#include "board/view/Glints.h"

#include "board/Board.h"
#include "board/view/BoardSpace.h"
#include "data/catalogue/ItemData.h"
#include "engine/draw/WorldCamera.h"
#include "engine/time/Scheduler.h"

namespace Purrfold {

void Glints::OnCreated() {
    // Tied to the life of this component, so the timer can't call it afterwards.
    Life() += Service<Scheduler>().Every(GameSeconds{0.35}, [this] { GlitterSomewhere(); });
}

void Glints::GlitterSomewhere() {
    const WorldCamera* camera = Service<WorldView>().MainCamera();
    if (!camera || !HasRichEffects()) return;
    const Rect seen = camera->VisibleArea();
    constexpr int looks = 16;
    constexpr float finest = 9; // of levels
    // Most places may be empty, so up to 16 are tried; the first item that passes ends the search.
    for (int i = 0; i < looks; ++i) {
        const Vec2 place{_random.Range(seen.x, seen.Right()), _random.Range(seen.y, seen.Top())};
        const BoardItem* item = _board.ItemAt(CellAt(place));
        if (!item || !_board.IsAwake(*item) || item->User != ItemUser::Nobody) continue;
        // A level 5 item passes about one time in three, (5 - 2) / 9, and one of level 11 or more
        // always does.
        if (_random.Range(0.f, finest) > float(item->Data->Level) - 2) continue;
        const Vec2 middle = PlaceOf(item->Cell, item->Width(), item->Height());
        const Vec2 reach = Vec2{float(item->Width()), float(item->Height())} * 0.36f;
        _effects.Burst("glint", middle + Vec2{_random.Range(-reach.x, reach.x), _random.Range(0.f, reach.y)});
        return;
    }
}

} // namespace Purrfold
