/*
 * Tests how texts reach the player: spans of time in words, labels that follow key and language,
 * the shifted date and the addresses of pages. The fixture runs on the context of its PlayTest,
 * puts its own folder first among the resources and writes a few words in English and German. It
 * does not read them, so a test calls ReadTexts when it wants them to arrive. Speak then switches
 * the language and tells everyone who listens.
 */
#include "data/DataTest.h"

#include "data/settings/AllSettings.h"
#include "data/texts/Components.h"
#include "data/texts/Localization.h"
#include "data/texts/TimeUtil.h"
#include "data/texts/TranslateManager.h"
#include "data/texts/TranslateSettingsProvider.h"
#include "data/texts/UrlManager.h"
#include "engine/files/Preferences.h"
#include "engine/templates/Templates.h"
#include "engine/testing/PlayTest.h"
#include "engine/ui/Label.h"

namespace Purrfold {

namespace {

struct TextOnScreen : DataTest {
    PlayTest play;

    TextOnScreen() {
        Service<Resources>().AddFirst(folder);
        Service<LogHub>().SetConsole(false);
        // Gathers the messages that are more than plain log lines, so that a test can demand at
        // its end that there were none.
        listening = Service<LogHub>().Listen([this](const LogLine& line) {
            if (line.type != LogType::Log) errors += line.message + "\n";
        });
        BindSettings(play.context);
        AddTextComponents(Service<ComponentRegistry>());
        Table("Translates/loading_tips", "key,en,de\n");
        Table("Translates/general", "key,en,de\n"
                                    "hello,Hello,Hallo\n"
                                    "bye,Bye,Tschüss\n"
                                    "plural_days,\"day,days,days\",\"Tag,Tage,Tage\"\n"
                                    "short_days,d,T\n"
                                    "short_hours,h,Std.\n"
                                    "short_minutes,m,'m\\\n"
                                    "short_seconds,sec,s\n");
        Speak("English");
    }
    // The language is set before the signal goes out, so that whoever answers the signal already
    // finds the new one.
    void Speak(std::string_view language) {
        Service<ITranslateManager>().SetCulture(language);
        Service<LanguageSignal>()();
    }
    void ReadTexts() { Service<ITranslateSettingsProvider>().Initialize(); }
};

} // namespace

// The sign is dropped: -75 reads 01:15, and in that clock form even in the styles that use words
// for +75. From one day on the plain style leaves out the seconds: the 184 seconds behind the 2
// hours show as 03. The single style keeps only the largest unit.
TEST_F(TextOnScreen, SpansOfTimeInFourStyles) {
    ReadTexts();
    const double hour = 3600, day = 86400;
    const struct {
        double seconds;
        const char *plain, *brief, *text, *single;
    } cases[] = {
        {0.4, "00:00", "00:00", "00:00", "00:00"},
        {-75, "01:15", "01:15", "01:15", "01:15"},
        {45, "00:45", "00:45", "0m 45sec", "45sec"},
        {75, "01:15", "01:15", "1m 15sec", "1m"},
        {hour - 0.0001, "00:00", "00:00", "0m 0sec", "0m"},
        {hour, "01:00:00", "01:00", "1h 0m", "1h"},
        {day + 2 * hour + 184, "1 day 02:03", "1d 2h", "1d 2h", "1d"},
        {100 * day, "100 days 00:00", "100d 0h", "100d 0h", "100d"},
    };
    using enum TimeUtil::TimeUtilFormat;
    for (const auto& [seconds, plain, brief, text, single] : cases) {
        EXPECT_EQ(TimeUtil::Format(seconds), plain);
        EXPECT_EQ(TimeUtil::Format(seconds, SHORT), brief);
        EXPECT_EQ(TimeUtil::Format(seconds, SHORT_TEXT), text);
        EXPECT_EQ(TimeUtil::Format(seconds, SINGLE), single);
    }
    Speak("German"); // whose words hold all that patterns choke on
    // 3720 seconds are 1 hour and 2 minutes. The quote and the backslash in the German words have
    // to come out unchanged.
    EXPECT_EQ(TimeUtil::Format(hour + 120, SHORT_TEXT), "1Std. 2'm\\");
    EXPECT_THROW(TimeUtil::Format(NAN), std::invalid_argument);
}

// The times are given in milliseconds and the offset in whole seconds. The shift of -86,400,400 ms
// is -86,400.4 s, and the fraction is lost.
TEST_F(TextOnScreen, TheDevelopersDateSurvivesARestart) {
    const auto file = folder / "preferences.json";
    play.context.Bind(std::make_unique<Preferences>(file));
    Service<Clocks>().SetWall({1'000'000});
    EXPECT_EQ(TimeUtil::PresentTimeOffset(), 0);
    TimeUtil::SetPresentTime({1'000'000 - 86'400'400});
    EXPECT_EQ(TimeUtil::PresentTimeOffset(), -86'400);

    // A second context with its own Preferences on the same file plays the restart. The first one
    // is still alive, so the offset must have been written when it was set and not at the end.
    GameContext restarted;
    restarted.Bind(std::make_unique<Preferences>(file));
    EXPECT_EQ(TimeUtil::PresentTimeOffset(), -86'400);
}

TEST_F(TextOnScreen, ALabelFollowsItsKeyAndTheLanguage) {
    std::filesystem::create_directories(folder / "Prefabs" / "Test");
    std::ofstream(folder / "Prefabs" / "Test" / "Greeting.xml")
        << R"(<object name="Greeting"><Label text="..."/><Localized key="hello"/>
              <LocalizationKeySubstitute pool="hello bye"/></object>)";
    Object& greeting = Service<Templates>().Instantiate("Test/Greeting", &play.OpenCanvas());
    // A reference to the label's own text, so each later check sees its present state.
    const std::string& shown = greeting.Need<Label>().Text();
    int applied = 0;
    // Counts how often a text is really applied. Three is the sum of Hello, Hallo and Tschüss;
    // anything that leaves the text alone must not add to it.
    const Connection counting = greeting.Need<Localization>().OnApplyText.Connect([&] { ++applied; });
    play.Frame();
    EXPECT_EQ(shown, "...");
    ReadTexts();
    EXPECT_EQ(shown, "Hello");
    Speak("German");
    EXPECT_EQ(shown, "Hallo");
    // The pool has two keys, at 0 and 1. The first 1 changes the text, the second changes nothing,
    // and 2 and -1 lie outside the pool and are ignored.
    for (const int index : {1, 1, 2, -1})
        greeting.Need<SubstituteBase>().Set(index);
    EXPECT_EQ(shown, "Tschüss");
    // An unknown key leaves the old text on the label and raises no error.
    greeting.Need<Localization>().SetKey("unheard_of");
    EXPECT_EQ(shown, "Tschüss");
    EXPECT_EQ(applied, 3);
    EXPECT_EQ(errors, "");
}

// Only a call with true looks for the variant of the current language, and it falls back to the
// plain key where there is none, as in English. Without it German gets the plain page, too.
TEST_F(TextOnScreen, PagesHaveVariantsByLanguage) {
    Table("urls", "key,address\nnews,https://a.test\nnews[de],https://b.test\nbad,file:///etc/passwd\n");
    const UrlManager& urls = Service<UrlManager>();
    EXPECT_EQ(urls.GetUrl("news", true), "https://a.test");
    Speak("German");
    EXPECT_EQ(urls.GetUrl("news", true), "https://b.test");
    EXPECT_EQ(urls.GetUrl("news"), "https://a.test");
    auto& opener = play.CurrentScene().AddObject("Link").Add<UrlOpener>();
    opener.manualKey = "bad";
    opener.OpenURL();
    // Both the address with the file scheme and the unknown key end in a log message, not in an
    // exception.
    EXPECT_TRUE(Logged("\"file:///etc/passwd\" is no address"));
    opener.Initialize("nowhere", true);
    opener.OpenURL();
    EXPECT_TRUE(Logged("Can't find URL for the key nowhere."));
}

} // namespace Purrfold
