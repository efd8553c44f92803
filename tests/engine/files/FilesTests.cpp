/*
 * Puts SafeFile, Preferences, DataFolder and the digests to work on real files in a temporary
 * folder. Preferences has no path passed in: it finds its file through the data folder that
 * TestFolder binds, so a second Preferences object reads what the first one wrote. Several tests
 * damage or block files on purpose, then check what is still readable.
 */
#include "engine/base/Log.h"
#include "engine/files/Digests.h"
#include "engine/files/Preferences.h"
#include "engine/files/SafeFile.h"
#include "engine/files/TestFolder.h"

#include <csignal>
#include <fstream>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace Purrfold;

namespace {

struct FilesTest : testing::Test {
    // Must stand before the folder, because TestFolder binds itself to the current context while
    // it is built.
    GameContext context;
    TestFolder folder;
    FilesTest() { Service<LogHub>().SetConsole(false); }
    static void Put(const std::filesystem::path& path, std::string_view text) { std::ofstream(path) << text; }
};

TEST_F(FilesTest, AWriterKilledAtAnyMomentLeavesAWholeFileAndAWholePrevious) {
    const auto write = [&](char letter) {
        return SafeFile(folder / "save")
            .KeepPreviousAs(folder / "reserve")
            .Write(std::string(300'000, letter));
    };
    // Two writes before the first kill, so that both the file and its reserve exist from the first
    // round on.
    ASSERT_TRUE(write('a'));
    ASSERT_TRUE(write('b'));
    for (int round = 0; round < 40; ++round) {
        const pid_t writer = ::fork();
        // The child writes without end and never returns into the test; only the kill stops it.
        if (writer == 0)
            for (char letter = 'a';; letter = letter == 'z' ? 'a' : char(letter + 1))
                (void)write(letter);
        ::usleep(unsigned(500 + round * 137));
        ::kill(writer, SIGKILL);
        ::waitpid(writer, nullptr, 0);
        for (const char* name : {"save", "reserve"}) {
            const auto text = SafeFile(folder / name).Read();
            ASSERT_TRUE(text) << text.Reason();
            // A whole file is 300,000 times one letter. A shorter one was cut off, and a second
            // letter would mean that two writes were mixed.
            ASSERT_EQ(*text, std::string(300'000, text->at(0))) << name;
        }
    }
}

TEST_F(FilesTest, AFailedWriteTellsWhyAndSparesTheOldFile) {
    std::filesystem::create_directory(folder / "taken");
    // With something in it the folder cannot be replaced by a file, so the write must fail and
    // leave the content alone.
    Put(folder / "taken/inside", "x");
    const auto result = SafeFile(folder / "taken").Write("new");
    EXPECT_FALSE(result);
    EXPECT_NE(result.Reason().find("taken"), std::string::npos);
    EXPECT_TRUE(SafeFile(folder / "taken/inside").Exists());
}

TEST_F(FilesTest, PreferencesComeBackWithTheirKinds) {
    {
        Preferences preferences;
        preferences.Set("first_start", false);
        preferences.Set("last_seen", std::int64_t(1) << 60);
        preferences.Set("name", "Мурка 고양이");
        preferences.Set("ratio", 2.0);
        preferences.Set("gone", 1);
        ASSERT_TRUE(preferences.Flush());
        // Removed after the Flush, so only the write at the end of this scope can take it out of
        // the file.
        preferences.Remove("gone");
    }
    const Preferences preferences;
    EXPECT_FALSE(preferences.GetFlag("first_start", true));
    EXPECT_EQ(preferences.GetInt("last_seen"), std::int64_t(1) << 60);
    EXPECT_EQ(preferences.GetText("name"), "Мурка 고양이");
    EXPECT_EQ(preferences.GetNumber("ratio"), 2.0);
    EXPECT_FALSE(preferences.Has("gone"));
    // A value of another kind counts as missing and gives the fallback.
    EXPECT_EQ(preferences.GetInt("name", 7), 7);
}

TEST_F(FilesTest, OlderPreferencesThatComeLateLeaveTheNewerOnes) {
    Preferences preferences;
    preferences.Set("value", 1);
    // The values are fixed here but not written until slow is called, so a fresh Preferences still
    // finds nothing.
    const auto slow = preferences.WriteLater();
    EXPECT_EQ(Preferences().GetInt("value"), 0);
    ASSERT_TRUE(preferences.Flush()) << "what another thread has yet to write counts as well";
    EXPECT_EQ(Preferences().GetInt("value"), 1);
    preferences.Set("value", 2);
    ASSERT_TRUE(preferences.Flush());
    // The late write of 1 reports success, yet must notice that 2 is already on the disk and leave
    // it there.
    EXPECT_TRUE(slow());
    EXPECT_EQ(Preferences().GetInt("value"), 2);
    EXPECT_FALSE(preferences.WriteLater()) << "nothing has changed";
}

TEST_F(FilesTest, BrokenPreferencesAreKeptAsideAndTheOnesBeforeComeBack) {
    // Each round saves as it ends: 2 is now in the file and 1 in the copy from before.
    for (const int value : {1, 2}) {
        Preferences preferences;
        preferences.Set("value", value);
    }
    // Empty, cut off, and valid json that is no object. The earlier copy must survive each
    // recovery, since all three rounds expect 1 from it.
    for (const char* garbage : {"", "{\"value\": 3", "[1]"}) {
        Put(folder / "preferences.json", garbage);
        Preferences preferences;
        EXPECT_EQ(preferences.GetInt("value"), 1) << garbage;
    }
    // Broken files are numbered and not overwritten: the second one holds the second garbage.
    EXPECT_EQ(*SafeFile(folder / "preferences.broken-2.json").Read(), "{\"value\": 3");
}

TEST_F(FilesTest, OnlyAPlainFileOfASaneSizeIsRead) {
    // Opening a named pipe for reading normally blocks until somebody writes, which would hang the
    // game at its start.
    ASSERT_EQ(::mkfifo((folder / "preferences.json").c_str(), 0600), 0);
    EXPECT_FALSE(SafeFile(folder / "preferences.json").Read()) << "and nobody waits for a writer";
    EXPECT_EQ(Preferences().GetInt("value", 3), 3);
    EXPECT_FALSE(SafeFile("/dev/zero").Read());
    EXPECT_FALSE(SafeFile(folder.path).Read());
    Put(folder / "huge", "x");
    std::filesystem::resize_file(folder / "huge", std::uintmax_t(1) << 40); // takes no room
    EXPECT_FALSE(SafeFile(folder / "huge").Read());
    Put(folder / "small", "12345");
    // The limit is inclusive: five bytes are too many for 4 and just right for 5.
    EXPECT_FALSE(SafeFile(folder / "small").Read(4));
    EXPECT_EQ(*SafeFile(folder / "small").Read(5), "12345");
    // Files in /proc report a size of 0, so the reader has to read to the end and not rely on the
    // size.
    EXPECT_TRUE(SafeFile("/proc/self/cmdline").Read()) << "tells no size";
}

TEST_F(FilesTest, ANewDataFolderIsPrivate) {
    const DataFolder data(folder / "deep/down");
    EXPECT_EQ(std::filesystem::status(data.Path()).permissions(), std::filesystem::perms::owner_all);
}

TEST(DigestsTest, AgreeWithKnownValues) {
    EXPECT_EQ(Md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(Sha256(""), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    for (const auto& [plain, text] : {std::pair("", ""), {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}}) {
        EXPECT_EQ(ToBase64(plain), text);
        EXPECT_EQ(*FromBase64(text), plain);
    }
    // Decoding is strict: wrong padding, spaces and a trailing newline are refused. In "Z===" a
    // single letter carries 6 bits, too few for a byte.
    for (const char* wrong : {"Zg=", "Zg= =", "Z===", "Zm9v\n", "Z m9"})
        EXPECT_FALSE(FromBase64(wrong)) << wrong;
}

} // namespace
