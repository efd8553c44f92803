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
    const std::string path = std::getenv("PATH");
    ~DeviceTest() override { ::setenv("PATH", path.c_str(), 1); }
};

TEST_F(DeviceTest, AnAddressIsOpenedAsOneArgumentAndNeverByAShell) {
    const auto opened = folder / "opened";
    ASSERT_TRUE(SafeFile(folder / "xdg-open")
                    .Write("#!/bin/sh\nprintf '%s|' \"$@\" >" + opened.string() + ".part\nmv " +
                           opened.string() + ".part " + opened.string() + "\n"));
    std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
    ::setenv("PATH", (folder.path.string() + ":" + path).c_str(), 1);
    const Device device;
    const std::string url = "https://cats.test/?a=1&b=$(id);'x'";
    ASSERT_TRUE(device.OpenUrl(url));
    for (int i = 0; i < 500 && !SafeFile(opened).Exists(); ++i)
        ::usleep(10'000);
    EXPECT_EQ(*SafeFile(opened).Read(), url + "|");
    for (const char* wrong :
         {"", "file:///etc/passwd", "--help", "/bin/sh", "javascript:alert(1)", "https://a b"})
        EXPECT_FALSE(device.OpenUrl(wrong)) << wrong;
    ::setenv("PATH", "/nowhere", 1);
    EXPECT_FALSE(device.OpenUrl(url));
}

TEST_F(DeviceTest, TellsWhenThereIsNoBrowserAfterAll) {
    ASSERT_TRUE(SafeFile(folder / "xdg-open").Write("#!/bin/sh\nexit 3\n"));
    std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
    ::setenv("PATH", (folder.path.string() + ":" + path).c_str(), 1);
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

TEST(LanguageTest, HasItsEnglishName) {
    EXPECT_EQ(LanguageOfLocale("ko_KR.UTF-8"), "Korean");
    EXPECT_EQ(LanguageOfLocale("pt-BR"), "Portuguese");
    EXPECT_EQ(LanguageOfLocale("C.UTF-8"), "English");
    EXPECT_EQ(LanguageOfLocale("tlh"), "Unknown");
}

TEST(RestartTest, TheProgramStartsAgainWithItsArguments) {
    // Three lives: this test, a program with known arguments, and that program started again.
    const char* life = std::getenv("PURRFOLD_LIFE");
    if (life && *life == '3') std::exit(GTEST_FLAG_GET(filter) == "RestartTest.*" ? 42 : 1);
    if (life) {
        ::setenv("PURRFOLD_LIFE", "3", 1);
        RestartProgram();
        std::exit(2);
    }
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
