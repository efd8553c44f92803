// A saved board in small: its land, what stands on it, and the clouds around. It only looks at the save.
#pragma once

#include "engine/ui/UiPart.h"

namespace Purrfold {

class LevelJState;

class IslandPicture final : public UiPart {
public:
    void Show(const std::string& boardName, const LevelJState& board);
    void ShowFirstShore(); // of somebody who has no board yet
    void Paint(Brush& brush, const Transform& toFrame) override;

private:
    struct Piece {
        const Sprite* sprite;
        Vec2 place;
        float scale = 1;
        Color tint{};
    };
    void AddLand(const LevelJState& board, const std::string& boardName);
    void AddThings(const LevelJState& board);

    std::vector<Piece> _pieces; // back to front
    Rect _shown;                // the living land, in cells
};

} // namespace Purrfold
