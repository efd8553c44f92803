// Edits the cells of the level editor's board, where its tables are made.
#pragma once

#include "data/RewardOptions.h"
#include "framework/windows/Popup.h"

#include <filesystem>

namespace Purrfold {

class LevelEditor final : public Popup<LevelEditor> {
public:
    static constexpr const char* Id = "LevelEditor";
    struct Args {
        std::string level;
        CellCoords cell;
    };
    void SetArgs(const Args& args);

    // The words of one cell; empty beside the board.
    static std::string Copy(const std::string& level, CellCoords cell);
    // Into the board's source and its table. Nothing is written unless the game understands the words.
    static Purrfold::Result<Done> Save(const std::string& level, CellCoords cell, const std::string& words);
    static Purrfold::Result<Done> Save(const std::string& level, CellCoords cell, const std::string& words,
                                       const std::filesystem::path& sources);

private:
    std::string Written() const;
    Args _args;
};

// In its scene a click on a cell opens the window; anywhere else this does nothing.
void EditCellsOfLevelEditor();

} // namespace Purrfold
