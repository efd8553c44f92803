// Now and then a thing on the board glitters: the finer it is, the more often.
#pragma once

#include "board/view/BoardEffects.h"
#include "engine/base/Random.h"

namespace Purrfold {

class Board;

class Glints final : public Component {
public:
    Glints(const Board& board, BoardEffects& effects)
        : _board(board)
        , _effects(effects) {}
    void OnCreated() override;

private:
    void GlitterSomewhere();

    const Board& _board;
    BoardEffects& _effects;
    Random _random;
};

} // namespace Purrfold
