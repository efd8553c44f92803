// Jointed figures in windows are alive, whatever their layout says and whoever puts them there.
#include "ScreenPlay.h"
#include "engine/base/Log.h"
#include "engine/files/Resources.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Figure.h"
#include "level/view/BoardScene.h"

#include <set>

namespace Purrfold {

TEST(FigureTest, EachFigureOfEachLayoutMoves) {
    const TestFolder folder;
    ScreenPlay play(folder.path);
    KnowBoardComponents();
    // A set, because every file adds the name of its folder and several roots may have the same
    // one: each folder is asked for its layouts once.
    std::set<std::string> folders;
    for (const auto& root : Service<Resources>().Roots()) {
        // With an error code a root that has no Prefabs gives an empty walk instead of an
        // exception.
        std::error_code missing;
        for (const auto& file : std::filesystem::recursive_directory_iterator(root / "Prefabs", missing))
            folders.insert(std::filesystem::relative(file.path().parent_path(), root / "Prefabs").string());
    }
    Object& canvas = play.OpenCanvas();
    int figures = 0;
    for (const std::string& name : folders)
        for (const std::string& layout : Service<Templates>().NamesIn(name)) {
            Object& object = Service<Templates>().Instantiate(layout, &canvas, Active::No);
            std::vector<Figure*> all;
            object.CollectInChildren(all);
            for (Figure* figure : all) {
                figure->SetSkeleton("cat/tuxedo"); // as the window does
                // An empty name means that nothing plays, so a figure has to start moving from its
                // skeleton alone, although its layout was made inactive.
                EXPECT_NE(figure->player.Playing(), "") << layout << ": " << figure->Owner().name;
                ++figures;
            }
            object.Destroy();
        }
    // Had the walk found no layouts, the loops would pass without checking a single figure.
    EXPECT_GT(figures, 15);
}

} // namespace Purrfold
