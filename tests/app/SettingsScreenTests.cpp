// The settings as the player meets them: opened, switched, closed, and opened again after a restart.
#include "RoadGame.h"
#include "ScreenPlay.h"
#include "board/World.h"
#include "data/ConditionSources.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/texts/TranslateManager.h"
#include "device/consent/GDPRService.h"
#include "device/settings/PurchasesSettingWindow.h"
#include "device/settings/SettingsWindow.h"
#include "engine/draw/WorldCamera.h"
#include "engine/net/HttpClient.h"
#include "engine/sound/Sounds.h"
#include "engine/ui/TextField.h"
#include "state/money/MaxMoney.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"

using namespace Purrfold;

namespace {

// Opens the settings, gives them 0.3 seconds and looks the window up by its id. It takes the
// common base of the test games, so ScreenPlay and RoadGame can both be passed. The reference is
// to the window that stands now; tests that change something big fetch it again.
SettingsWindow& Open(PlayTest& play) {
    OpenSettings();
    play.Play(0.3);
    return *dynamic_cast<SettingsWindow*>(Service<IWindowManager>().GetWindow(SettingsWindow::Id));
}

// Each switch is tapped once in a first run and its flag checked right after the tap. A second run
// on the same folder then has to find the same values without touching anything.
TEST(SettingsScreenTest, EachSwitchCountsAtOnceAndIsKept) {
    const TestFolder data;
    // Each row joins the path of a switch to the preset's member that it should change, so one
    // loop can tap them and another can check them after the restart.
    constexpr std::pair<const char*, bool SettingsPreset::*> rows[] = {
        {"General/Sound", &SettingsPreset::sound},
        {"General/Music", &SettingsPreset::music},
        {"General/Notifications", &SettingsPreset::notifications},
        {"Gameplay/Tutorial", &SettingsPreset::tutorial},
        {"Gameplay/SellConfirm", &SettingsPreset::sellConfirm},
        {"Gameplay/TapConfirm", &SettingsPreset::tapConfirm},
        {"Gameplay/PreferFive", &SettingsPreset::preferCatFiveMerges},
        {"Gameplay/ChainReactions", &SettingsPreset::allowChainReactions},
        {"Gameplay/OnlyOverlap", &SettingsPreset::onlyOverlapMerge}};
    std::map<std::string, bool> expected;
    {
        // The inner block ends this game before the second one is started on the same folder.
        ScreenPlay play(data.path);
        SettingsWindow& window = Open(play);
        for (const auto& [row, flag] : rows) {
            window.ActivateTab(std::string(row).starts_with("General") ? 0 : 1);
            play.Frames(2);
            // The opposite of what the flag says now, read before the tap. The test therefore
            // doesn't depend on the values that a new player begins with.
            expected[row] = !(SettingsPreset::GameSettings().*flag);
            play.Tap("SettingsWindow/Window/Body/" + std::string(row) + "/Toggle");
            EXPECT_EQ(SettingsPreset::GameSettings().*flag, expected[row]) << row;
        }
        // The music was among the switches flipped above, and that has to reach the sounds
        // themselves, not just the preset. The same is asked again after the restart.
        EXPECT_EQ(Service<Sounds>().Volumes().Parameter("MusicVolume"), -80);
        window.ActivateTab(0);
        play.Frames(2);
        play.Tap("SettingsWindow/Window/Body/General/Graphics/Next");
        EXPECT_EQ(SettingsPreset::GameSettings().graphics, Graphics::High);
    }
    ScreenPlay play(data.path);
    expected["Gameplay/Tutorial"] = true; // for that run only
    for (const auto& [row, flag] : rows)
        EXPECT_EQ(SettingsPreset::GameSettings().*flag, expected[row]) << row;
    EXPECT_EQ(SettingsPreset::GameSettings().graphics, Graphics::High);
    EXPECT_EQ(Service<Sounds>().Volumes().Parameter("MusicVolume"), -80);
}

TEST(SettingsScreenTest, SpeaksTheChosenLanguageAtOnce) {
    const TestFolder data;
    {
        ScreenPlay play(data.path);
        Open(play).ActivateTab(2);
        play.Frames(2);
        // Russian comes last, which is why the restarted game below must speak "ru".
        for (const auto& [language, title] :
             {std::pair("German", "Sprache"), std::pair("Korean", "언어"), std::pair("Russian", "Язык")}) {
            play.Tap("SettingsWindow/Window/Body/Language/" + std::string(language));
            play.Frames(2);
            EXPECT_EQ(play.TextOf("SettingsWindow/Window/Title/Text"), title);
            play.SavePicture("settings_language_" + std::string(language));
            // Looked up anew for each language instead of being kept from Open, so that no
            // reference from before the change is used.
            auto& window =
                *dynamic_cast<SettingsWindow*>(Service<IWindowManager>().GetWindow("SettingsWindow"));
            // The language page comes last in this round, because the next language is tapped
            // there.
            for (const int tab : {0, 1, 3, 4, 2}) {
                window.ActivateTab(tab);
                play.Frames(3);
                play.SavePicture("settings_" + std::string(language) + std::to_string(tab));
            }
        }
    }
    ScreenPlay play(data.path);
    EXPECT_EQ(Service<ITranslateManager>().GetCurrentCulture().Code, "ru");
}

TEST(SettingsScreenTest, PurchasesAreSwitchedBehindTheirGate) {
    const TestFolder data;
    ScreenPlay play(data.path);
    Open(play);
    // The wrong digits go first and must leave purchases on; the right ones then switch them off.
    // Hence the flag is expected to be the opposite of isRight.
    for (const bool isRight : {false, true}) {
        play.Tap("SettingsWindow/Window/Body/General/Purchases/Change");
        play.Play(1);
        play.SavePicture("purchases_setting");
        play.Tap("PurchasesSettingWindow/Window/Buttons/Change");
        play.Play(1.6);
        auto& gate = *dynamic_cast<PurchasesChangeSettingWindow*>(
            Service<IWindowManager>().GetWindow(PurchasesChangeSettingWindow::Id));
        play.Tap("PurchasesChangeSettingWindow/Window/Body/Input");
        // The wrong entry is the right one with its first character replaced by a space, 1234
        // becoming " 234". It has the same length, so only its content can give it away.
        play.Type(isRight ? gate.Digits() : " " + gate.Digits().substr(1));
        play.Frames(2);
        play.SavePicture("purchases_gate");
        play.Tap("PurchasesChangeSettingWindow/Window/Buttons/Apply");
        play.Play(1.6);
        EXPECT_EQ(SettingsPreset::GameSettings().purchases, !isRight);
    }
    EXPECT_TRUE(play.Find("PurchasesDisabledInfoWindow"));
}

// The language is changed while the settings are open, and the report is asked for right away.
// Both events write into one string, so the final comparison checks the order as well as that each
// came once.
TEST(SettingsScreenTest, AReportIsOpenedBehindThePlaceThatSpeaksAnotherLanguage) {
    RoadGame game;
    game.Start("Camp");
    std::string happened;
    const Connection arriving = Service<GameScene>().arrived.Connect([&] { happened += "arrived "; });
    Service<Doors>().bugReport = [&](const std::string&) { happened += "reported"; };
    SettingsWindow& settings = Open(game);
    SettingsPreset::GameSettings().SetLocalization("German");
    settings.ActivateTab(3);
    game.Frames(2);
    game.Tap("SettingsWindow/Window/Body/Help/Buttons/BugReport");
    game.Settle();
    EXPECT_EQ(happened, "arrived reported");
}

TEST(SettingsScreenTest, InAnotherLanguageTheBoardStandsWhereItStood) {
    RoadGame game;
    game.Start("Camp");
    Clouds& clouds = World::Find()->clouds;
    // What can be opened already is opened beforehand, so that the only thing left to draw the
    // camera away later is the added cat power.
    for (int region = 0; region < int(clouds.Regions().size()); ++region)
        if (clouds.CanOpen(region)) clouds.Open(region); // the camera would stay with it
    game.Play(14);                                       // his first look is over
    const auto place = [] { return Service<WorldView>().MainCamera()->Owner().WorldPosition(); };
    const Vec2 home = place();
    Player().IncreaseCatPower(25); // more clouds can be opened: the camera shows them
    game.Play(2.5);
    // The camera must really have gone off to the clouds. Had it stayed, finding it at home later
    // would tell nothing.
    ASSERT_GT(Distance(place(), home), 1);
    for (const char* language : {"German", "Korean"}) {
        Open(game);
        SettingsPreset::GameSettings().SetLocalization(language);
        game.Tap("SettingsWindow/Window/Close");
        game.Settle();
        // Looked at five times, a second apart, because the camera could arrive in the right place
        // and wander off afterwards.
        for (int second = 0; second < 5; ++second) {
            EXPECT_LT(Distance(place(), home), 0.3f) << language << ", second " << second;
            game.Play(1);
        }
    }
}

TEST(SettingsScreenTest, APromoCodeGivesItsRewardOnce) {
    const TestFolder data;
    ScreenPlay play(data.path);
    MaxMoney::Instance().InitBaseValues();
    PlayerPersistence::Instance().SetState(std::make_unique<PlayerJState>(PlayerLoader::Instance().Get()));
    Service<HttpClient>().PretendReach(NetworkReach::LocalNetwork);
    // The clock stands still at one moment, so the result doesn't depend on the day on which the
    // test is run.
    struct SummerClock final : ServerClock {
        ServerTime Now() const override { return ServerTime::FromUnixSeconds(1'783'000'000); }
    };
    play.context.Bind<ServerClock>(std::make_unique<SummerClock>());
    Open(play).ActivateTab(4);
    const std::string page = "SettingsWindow/Window/Body/Promo/";
    // Leaves the page and comes back before typing, so that each code starts on a page just
    // entered. The answer is the status text after 2.5 seconds, time enough for the request to
    // come back.
    const auto submit = [&](const std::string& code) {
        Open(play).ActivateTab(0);
        Open(play).ActivateTab(4);
        play.Frames(2);
        play.Tap(page + "Code");
        play.Type(code);
        play.Frames(2);
        play.Tap(page + "Submit");
        play.Play(2.5);
        return play.TextOf(page + "Status");
    };
    auto& texts = Service<ITranslateManager>();
    const int before = Player().Money->GetMoneyValue(MoneyName::COINS);
    // Near misses of the right code: one letter short at the end, one too many, one missing at the
    // front. Comparing just the beginning or a part would let some of them pass.
    for (const char* wrong : {"nonsense", "MEO", "MEOWS", "EOW"})
        EXPECT_EQ(submit(wrong), texts.Get("ui_promo_wrong")) << wrong;
    play.SavePicture("settings_promo_wrong");
    submit("meow");
    play.Play(1);
    play.SavePicture("promo_reward");
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::COINS), before + 100);
    play.Tap("PromoRewardWindow/Window/Buttons/Ok");
    play.Play(1);
    // Typed in capitals this time, after small letters were accepted above: both must count as the
    // same code, and the purse must stay at 100 more than before.
    EXPECT_EQ(submit("MEOW"), texts.Get("ui_promo_used"));
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::COINS), before + 100);
}

// The window is first closed without its button, and the consent must not be given by that. The
// tap that follows needs the window to have come back by itself. A second run on the same folder
// is then ready at once, without a tap.
TEST(ConsentTest, OnlyTheButtonIsConsent) {
    const TestFolder data;
    {
        ScreenPlay play(data.path);
        auto& consent = Service<IGDPRService>();
        consent.Initialize();
        play.Play(2);
        play.SavePicture("consent");
        Service<IWindowManager>().GetWindow(GDPRWindow::Id)->Close(); // by whatever else
        play.Play(2);
        EXPECT_FALSE(consent.IsReady());
        play.Tap("GDPRWindow/Window/Buttons/Accept");
        play.Play(2);
        EXPECT_TRUE(consent.IsReady());
    }
    ScreenPlay play(data.path);
    Service<IGDPRService>().Initialize();
    EXPECT_TRUE(Service<IGDPRService>().IsReady());
}

} // namespace
