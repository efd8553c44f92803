// The level editor as its user sees it.
#include "BoardScenePlay.h"

#include "data/catalogue/LevelLoader.h"
#include "level/editor/LevelEditorBoard.h"

using namespace Purrfold;

namespace {

TEST(LevelEditor, OpensOneLevelAfterAnother) {
    BoardScenePlay play("level_2");
    OpenLevelEditor();
    play.Frames(4);
    play.SavePicture("editor_levels");
    // The same index picks the child here and the expected level below, so the panel's children
    // and GetAllLevels have to keep one order.
    play.Tap(*play.Need("Panel").Children().at(2));
    play.Play(0.5);
    play.SavePicture("editor_level");
    EXPECT_EQ(EditorTileGrid::Find()->currentLevel, LevelLoader::Instance().GetAllLevels().at(2));
    // Load changes the level straight from code, with no tap.
    EditorTileGrid::Find()->Load("Camp");
    play.Play(0.5);
    play.SavePicture("editor_camp");
    EXPECT_EQ(EditorTileGrid::Find()->currentLevel, "Camp");
}

} // namespace
