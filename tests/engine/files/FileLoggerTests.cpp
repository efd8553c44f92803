/*
 * Starts a FileLogger in a temporary data folder, logs a line and reads the files back. The
 * GameContext has to come before the TestFolder, which binds the data folder into it, and both
 * before the logger. The last test needs none of them and only calls WithoutSecrets.
 */
#include "TestFolder.h"
#include "engine/files/FileLogger.h"
#include "engine/files/SafeFile.h"

using namespace Purrfold;

namespace {

TEST(FileLoggerTest, KeepsThisRunAndTheOneBefore) {
    GameContext context;
    const TestFolder folder;
    Service<LogHub>().SetConsole(false);
    for (const char* run : {"one", "two", "three"}) {
        // Each logger ends with its round of the loop. A new one moves the last log aside, so
        // after three runs "two" is the previous one and "one" is gone.
        const FileLogger logger;
        LogWarning(std::string("run ") + run);
    }
    const std::string now = *SafeFile(folder / "Logs/log.txt").Read();
    EXPECT_EQ(now.substr(12), " <Warning> run three\n"); // after 13:05:09.042
    EXPECT_NE(SafeFile(folder / "Logs/log-previous.txt").Read()->find("run two"), std::string::npos);
}

TEST(FileLoggerTest, TheGameGoesOnWithoutAFile) {
    GameContext context;
    const TestFolder folder;
    Service<LogHub>().SetConsole(false);
    // A plain file named Logs stands where the folder should be, so no log can be opened there.
    // Getting to the end of the test is the whole check.
    ASSERT_TRUE(SafeFile(folder / "Logs").Write("in the way"));
    const FileLogger logger;
    LogInfo("still here");
}

TEST(FileLoggerTest, ALinkLeadsItNowhere) {
    GameContext context;
    const TestFolder folder;
    Service<LogHub>().SetConsole(false);
    ASSERT_TRUE(SafeFile(folder / "mine.txt").Write("mine"));
    // This makes log-previous.txt a folder with something in it, so the old log cannot be moved
    // there and the link stays at log.txt when the logger opens it.
    ASSERT_TRUE(SafeFile(folder / "Logs/log-previous.txt/in the way").Write(""));
    std::filesystem::create_symlink(folder / "mine.txt", folder / "Logs/log.txt");
    const FileLogger logger;
    LogWarning("theirs");
    EXPECT_EQ(*SafeFile(folder / "mine.txt").Read(), "mine");
}

TEST(FileLoggerTest, SecretsAreNotWrittenDown) {
    for (const auto& [line, safe] : {
             std::pair("mail mia.cat+1@example.org now", "mail *** now"),
             {R"({"access_token":"abc","id":"7"})", R"({"access_token":"***","id":"7"})"},
             {"Authorization: Bearer abc.def", "Authorization: Bearer ***"},
             {"url?token=abc next", "url?token=*** next"},
             {"receipt 4f1c9a0be27d4f1c9a0be27d4f1c9a0be27d done", "receipt *** done"},
             {"the token was refused at level_12", "the token was refused at level_12"},
             {"/home/mia/.local/share/purrfold/Save/level_12.json",
              "/home/mia/.local/share/purrfold/Save/level_12.json"},
         })
        EXPECT_EQ(WithoutSecrets(line), safe);
}

} // namespace
