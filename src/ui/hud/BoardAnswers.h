// What the interface says to the board: it explains thorny land, speaks for the cats, celebrates a new
// wonder, and keeps popups away while a cloud opens.
#pragma once

#include "board/BoardEvents.h"
#include "engine/scene/Component.h"

#include <set>

namespace Purrfold {

class BoardView;

class BoardAnswers final : public Component {
public:
    void OnStarted() override;

private:
    static void KeepPopupsAway();
    void RemindOfMerging(const BoardEvents& events);
    void LookForWonders(CellCoords cell);
    void Celebrate(const BoardItem& wonder);

    BoardView* _view = nullptr;
    double _remindedUntil = 0;
    std::set<std::int64_t> _wonders; // saved items that the player knows, also from a bubble
};

} // namespace Purrfold
