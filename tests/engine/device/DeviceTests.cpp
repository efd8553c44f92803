/*
 * Checks what the device layer does with the system around it: opening addresses and folders,
 * keeping an id for the data folder, naming the language and starting the program again. Small
 * shell scripts called xdg-open are put at the front of PATH and take the place of the real one.
 * Since they run as processes of their own, the tests look for their result again and again for a
 * limited time.
 */
#include "engine/device/Device.h"
#include "engine/files/SafeFile.h"
#include "engine/files/TestFolder.h"

#include <sys/wait.h>
#include <unistd.h>

using namespace Purrfold;

namespace {

struct DeviceTest : testing::Test {
    GameContext context;
    TestFolder folder;
    // Both variables are kept here and put back by the destructor, so a changed environment does
    // not reach the next test.
    const std::string path = std::getenv("PATH");
    const std::string data = std::getenv("PURRFOLD_DATA") ? std::getenv("PURRFOLD_DATA") : "";
    ~DeviceTest() override {
        ::setenv("PATH", path.c_str(), 1);
        ::setenv("PURRFOLD_DATA", data.c_str(), 1);
    }
};

TEST_F(DeviceTest, AnAddressIsOpenedAsOneArgumentAndNeverByAShell) {
    const auto opened = folder / "opened";
    // The script writes each argument followed by a bar, so one bar at the end means one argument.
    // It writes to a second file and renames it when done, so the waiting loop never finds a
    // half-written one.
    ASSERT_TRUE(SafeFile(folder / "xdg-open")
                    .Write("#!/bin/sh\nprintf '%s|' \"$@\" >" + opened.string() + ".part\nmv " +
                           opened.string() + ".part " + opened.string() + "\n"));
    std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
    ::setenv("PATH", (folder.path.string() + ":" + path).c_str(), 1);
    const Device device;
    // A shell would split this at & and ; and would run what stands in $(). It has to arrive
    // letter for letter.
    const std::string url = "https://cats.test/?a=1&b=$(id);'x'";
    ASSERT_TRUE(device.OpenUrl(url));
    // Waits up to 500 times 10 milliseconds, five seconds in all.
    for (int i = 0; i < 500 && !SafeFile(opened).Exists(); ++i)
        ::usleep(10'000);
    EXPECT_EQ(*SafeFile(opened).Read(), url + "|");
    for (const char* wrong :
         {"", "file:///etc/passwd", "--help", "/bin/sh", "javascript:alert(1)", "https://a b"})
        EXPECT_FALSE(device.OpenUrl(wrong)) << wrong;

    // The earlier result has to go first, or the loop below would end at once and read the address
    // again.
    std::filesystem::remove(opened);
    std::filesystem::create_directory(folder / "my saves");
    ASSERT_TRUE(device.OpenFolder(folder / "my saves"));
    for (int i = 0; i < 500 && !SafeFile(opened).Exists(); ++i)
        ::usleep(10'000);
    // The folder is handed over as its canonical path, without links or dots.
    EXPECT_EQ(*SafeFile(opened).Read(), canonical(folder / "my saves").string() + "|");
    for (const char* wrong : {"", "--help", "/bin/sh", "https://cats.test/"})
        EXPECT_FALSE(device.OpenFolder(wrong)) << wrong;

    ::setenv("PATH", "/nowhere", 1);
    // With no xdg-open to be found, the failure is known at once and needs no waiting.
    EXPECT_FALSE(device.OpenUrl(url));
}

TEST_F(DeviceTest, TellsWhenThereIsNoBrowserAfterAll) {
    ASSERT_TRUE(SafeFile(folder / "xdg-open").Write("#!/bin/sh\nexit 3\n"));
    std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
    ::setenv("PATH", (folder.path.string() + ":" + path).c_str(), 1);
    // The result has two layers. That it holds something says the script was started; the flag
    // inside turns true later, when the script has ended with an error.
    const auto opened = Device().OpenUrl("https://cats.test/");
    ASSERT_TRUE(opened);
    for (int i = 0; i < 500 && !**opened; ++i)
        ::usleep(10'000);
    EXPECT_TRUE(**opened);
}

TEST_F(DeviceTest, KnowsItselfAgain) {
    const DeviceInfo first = Device().Info(), second = Device().Info();
    EXPECT_EQ(first.id.size(), 32u);
    EXPECT_EQ(first.id, second.id);
    for (const auto& text : {first.model, first.system, first.appVersion})
        EXPECT_FALSE(text.empty());
}

std::string IdAt(const std::filesystem::path& place) {
    // Binds another data folder in place of the current one, and a new Device then takes its id
    // from there.
    GameContext::Current().Bind(std::make_unique<DataFolder>(place));
    return Device().Info().id;
}

TEST_F(DeviceTest, OneFolderIsOneDeviceHoweverItWasStartedAndItsCopyAnother) {
    const auto usual = folder / "usual", copy = folder / "copy";
    ::unsetenv("PURRFOLD_DATA");
    const std::string id = IdAt(usual);
    // The copy holds the same files, yet gets a different id, so the id depends on the place of
    // the folder as well as on what is in it.
    std::filesystem::copy(usual, copy);
    EXPECT_NE(IdAt(copy), id) << "the usual folder of somebody else";

    ::setenv("PURRFOLD_DATA", usual.c_str(), 1); // as the timer of the notices does it
    std::filesystem::create_directory_symlink(usual, folder / "link");
    // A slash at the end, a way through .. and a symbolic link lead to the same folder, so they
    // must give the same id.
    for (const auto& named : {usual, usual / "", copy / "../usual", folder / "link"})
        EXPECT_EQ(IdAt(named), id) << named;
    std::filesystem::copy(usual, folder / "named");
    EXPECT_NE(IdAt(folder / "named"), id);
}

TEST_F(DeviceTest, WhatIsNoIdOfItsOwnIsNotRead) {
    const std::string secret = "0123456789abcdef0123456789abcdef";
    const SafeFile elsewhere(folder / "secret"), kept(folder / "device-id");
    ASSERT_TRUE(elsewhere.Write(secret));
    // The id file is a link to a file elsewhere whose text looks like a valid id. That text must
    // not be taken over, and the file behind the link must not be written to; the new id is then
    // kept as usual.
    std::filesystem::create_symlink(folder / "secret", folder / "device-id");
    const std::string id = Device().Info().id;
    EXPECT_NE(*kept.Read(), secret);
    EXPECT_EQ(*elsewhere.Read(), secret);
    EXPECT_EQ(Device().Info().id, id);
    // One character too many, one too few, and the right length with wrong characters: each is
    // replaced by a new id.
    for (const std::string& text : {secret + "0", secret.substr(1), std::string(32, '"')}) {
        ASSERT_TRUE(kept.Write(text));
        EXPECT_EQ(Device().Info().id.size(), 32u);
        EXPECT_NE(*kept.Read(), text);
    }
}

TEST(LanguageTest, HasItsEnglishName) {
    EXPECT_EQ(LanguageOfLocale("ko_KR.UTF-8"), "Korean");
    EXPECT_EQ(LanguageOfLocale("pt-BR"), "Portuguese");
    EXPECT_EQ(LanguageOfLocale("C.UTF-8"), "English");
    EXPECT_EQ(LanguageOfLocale("tlh"), "Unknown");
}

TEST(RestartTest, TheProgramStartsAgainWithItsArguments) {
    // Three lives: this test, a program with known arguments, and that program started again.
    const char* life = std::getenv("PURRFOLD_LIFE");
    // Reaches 42 only if the filter given to the second life has come through the restart. Of the
    // other exit codes, 1 means that it was lost, 2 that RestartProgram returned and 3 that the
    // program could not be started at all.
    if (life && *life == '3') std::exit(GTEST_FLAG_GET(filter) == "RestartTest.*" ? 42 : 1);
    if (life) {
        ::setenv("PURRFOLD_LIFE", "3", 1);
        RestartProgram();
        std::exit(2);
    }
    // The restart happens in a child process, so the test program itself lives on and can read the
    // exit code.
    const pid_t second = ::fork();
    if (second == 0) {
        ::setenv("PURRFOLD_LIFE", "2", 1);
        ::execl("/proc/self/exe", "purrfold", "--gtest_filter=RestartTest.*", nullptr);
        ::_exit(3);
    }
    int state = 0;
    ::waitpid(second, &state, 0);
    EXPECT_EQ(WEXITSTATUS(state), 42);
}

} // namespace
