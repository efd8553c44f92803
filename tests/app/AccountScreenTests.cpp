// The player's account as he meets it in the settings.
#include "ScreenPlay.h"
#include "cloud/login/SocialLogin.h"
#include "cloud/standin/StandInServers.h"
#include "data/texts/TranslateManager.h"
#include "device/settings/SettingsWindow.h"
#include "state/outside/Account.h"

namespace Purrfold {
namespace {

// The path ends with a slash, so a child's name can be added as it is.
constexpr const char* row = "SettingsWindow/Window/Body/General/Account/";

// Plays the settings and the sign-in window by their paths. The helpers only act and wait; what
// came of it is for the test to check.
struct AccountPlay : ScreenPlay {
    using ScreenPlay::ScreenPlay;
    void OpenThem() {
        OpenSettings();
        Play(1);
    }
    std::string Status() { return TextOf(std::string(row) + "Text"); }
    // The old text is selected before typing, so a second try replaces what stands in the field
    // instead of adding to it.
    void Enter(const char* field, const char* text) {
        Tap("SignInWindow/Window/Body/" + std::string(field));
        Press(Key::A, true);
        Type(text);
        Frames(2);
    }
    // Needs the sign-in window to be open already. The wait at the end gives the answer time to
    // come and the window time to close or to show its problem.
    void SignIn(const char* name, const char* password) {
        Enter("Name", name);
        Enter("Password", password);
        Tap("SignInWindow/Window/Buttons/SignIn");
        Play(1.5);
    }
};

// Expected words are looked up by the key the screen should use, so the tests hold when a text is
// reworded.
std::string Text(std::string_view key) {
    return Service<ITranslateManager>().Get(key);
}

TEST(AccountScreenTest, WithoutServersTheSettingsSayThatTheIslandIsHereOnly) {
    const TestFolder data;
    AccountPlay play(data.path);
    // No servers are set up before this, and that alone must lead to the text for this device only
    // and hide the button for changing the account.
    Service<SocialLogin>().Initialize();
    play.OpenThem();
    play.SavePicture("account_this_device_only");
    EXPECT_EQ(play.Status(), Text("account_this_device_only"));
    EXPECT_FALSE(play.Need(std::string(row) + "Change").IsActive());
}

TEST(AccountScreenTest, APlayerSignsInAfterAllThatCanGoWrong) {
    const TestFolder data;
    // Declared outside the block, as data is: both runs of the game meet the same servers and the
    // same saved files.
    StandInServers servers;
    {
        AccountPlay play(data.path);
        // The servers have to answer before SocialLogin is initialized, and the handle is kept to
        // the end of the block.
        const auto serving = servers.ServeInside("https://cats.test");
        Service<SocialLogin>().Initialize();
        play.OpenThem();
        play.SavePicture("account_signed_out");
        play.Tap(std::string(row) + "Change");
        play.Play(1.5);
        play.SavePicture("account_sign_in");
        // A status of 0 stands for no answer at all, which the window must tell apart from a
        // refusal.
        servers.Fail("/accounts", 0);
        play.SignIn("mia", "tuna");
        EXPECT_EQ(play.TextOf("SignInWindow/Window/Body/Problem"), Text("sign_in_no_connection"));
        play.SavePicture("account_no_connection");
        servers.Mend();
        play.Tap("SignInWindow/Window/Buttons/SignIn"); // nothing has to be typed again
        play.Play(1.5);
        EXPECT_FALSE(play.Find("SignInWindow"));
        EXPECT_TRUE(Service<ISocialLogin>().IsLoggedIn());
        play.OpenThem();
        play.SavePicture("account_signed_in");
        EXPECT_EQ(play.Status(), Text("account_signed_in"));
        play.Tap(std::string(row) + "Change"); // out
        play.Tap(std::string(row) + "Change"); // and in
        play.Play(1.5);
        // mia has just been signed in with tuna, so the name is known and only the password is
        // wrong.
        play.SignIn("mia", "milk");
        EXPECT_EQ(play.TextOf("SignInWindow/Window/Body/Problem"), Text("sign_in_wrong_password"));
        play.SavePicture("account_wrong_password");
        play.Tap("SignInWindow/Window/Close");
        play.Play(1.5);
        EXPECT_FALSE(Service<ISocialLogin>().IsLoggedIn());
        play.Tap(std::string(row) + "Change");
        play.Play(1.5);
        play.SignIn("mia", "tuna");
        EXPECT_TRUE(Service<ISocialLogin>().IsLoggedIn());
        servers.Fail("/accounts", 401);
        // The lambda captures nothing, since the closure is gone after this statement while the
        // coroutine may still run. The half second after it lets the refusal arrive before the
        // game ends.
        Spawn([]() -> Task<> { co_await Service<ISocialLogin>().Renew(); }()).Release();
        play.Play(0.5);
    }
    // The servers work again before the second run, so the lost account it shows must come from
    // what the first run kept, not from a new refusal.
    servers.Mend();
    AccountPlay play(data.path);
    const auto serving = servers.ServeInside("https://cats.test");
    Service<SocialLogin>().Initialize();
    play.OpenThem();
    play.SavePicture("account_lost");
    EXPECT_EQ(play.Status(), Text("account_lost"));
}

} // namespace
} // namespace Purrfold
