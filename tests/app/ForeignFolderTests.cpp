// A data folder that somebody else has made.
#include "app/RoadGame.h"
#include "app/content/ContentDelivery.h"
#include "device/support/BugReport.h"
#include "engine/files/FileLogger.h"
#include "engine/files/SafeFile.h"
#include "state/save/Saves.h"

namespace Purrfold {
namespace {

namespace fs = std::filesystem;

// Maps the path of whatever lies below the folder to its text. A directory is listed with an empty
// text, so a new or lost one makes two such maps differ as well.
std::map<std::string, std::string> Everything(const fs::path& folder) {
    std::map<std::string, std::string> files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        files[entry.path().string()] = entry.is_directory() ? "" : *SafeFile(entry.path()).Read();
    return files;
}

TEST(ForeignFolderTest, ItsLinksChangeNothingOutside) {
    RoadGame game;
    const TestFolder home;
    for (int i = 0; i < 15; ++i)
        ASSERT_TRUE(SafeFile(home / ("Letters " + std::to_string(i) + "/level_Camp.json")).Write("dear Mia"));
    ASSERT_TRUE(SafeFile(home / "log.txt").Write("mine"));
    const auto before = Everything(home.path);
    GameContext::Current().Bind<DataFolder>(std::make_unique<DataFolder>(game.folder.path));
    const auto link = [&](const char* name) {
        // What the game made there has to go first, for create_directory_symlink fails where the
        // name is taken. If a link stands there, remove_all removes the link and not what it
        // points to.
        fs::remove_all(game.folder / name);
        fs::create_directory_symlink(home.path, game.folder / name);
    };
    for (const char* name : {"Save", "Reports", "Content", "Logs", "Store", "data"})
        link(name);

    Service<Saves>().Open();
    game.Start("Camp");
    game.Save();
    const FileLogger log;
    Task<Result<Done>> report = SendBugReport({.email = "mia@island.example", .message = "Hello"});
    for (int i = 0; i < 100 && !report.IsFinished(); ++i)
        game.Frame();
    EXPECT_TRUE(report.IsFinished() && report.Result());
    const auto serving = Service<HttpClient>().Serve(
        "https://content.test", [](const HttpRequest&) { return HttpAnswer{.text = R"({"files":[]})"}; });
    // The answer lists no files, so the search has nothing to fetch. The frames drive the task, a
    // hundred at most, so that a stuck one fails instead of hanging.
    const auto look = [&] {
        const ContentDelivery delivery("https://content.test", Service<DataFolder>() / "Content");
        auto missing = delivery.FindMissing();
        for (int i = 0; i < 100 && !missing.IsFinished(); ++i)
            game.Frame();
        EXPECT_TRUE(missing.IsFinished() && missing.Result());
    };
    look();
    fs::create_directories(game.folder / "Content");
    link("Content/art"); // further down
    look();
    EXPECT_FALSE(fs::is_symlink(game.folder / "Content/art"));
    EXPECT_EQ(Everything(home.path), before);
    // Together with the unchanged home this shows that the save was really written, and not
    // through the link.
    EXPECT_TRUE(SafeFile(game.folder / "Save/player.json").Exists());
}

} // namespace
} // namespace Purrfold
