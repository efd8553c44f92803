// The board of the level editor: a level as its table has it, with no play around it, and a list of all
// levels to choose from. `purrfold --editor`
#pragma once

#include "board/Board.h"
#include "engine/scene/Component.h"

#include <memory>

namespace Purrfold {

void OpenLevelEditor();

// Shows one level at a time. Whoever changes the grid table reloads it here.
class EditorTileGrid final : public Component {
public:
    static EditorTileGrid* Find(); // of the present scene

    void Load(const std::string& levelName); // the board that was there goes
    void ReloadLevel() { Load(std::string(currentLevel)); }

    std::string currentLevel; // the one loaded last

private:
    void ShowItems();

    std::unique_ptr<LevelJState> _state; // of its own: nothing here is saved
    std::unique_ptr<Board> _board;
};

// A button for every level, by its place in the list.
class EditorLevelLoader final : public Component {
public:
    void OnStarted() override;

private:
    void AdjustGridLayout();
};

} // namespace Purrfold
