/*
 * Tests the texts themselves, without a screen: choosing the language, filling in names and
 * numbers, picking the plural form and what comes back when a text is missing. The fixture writes
 * the tables, reads them once and keeps a pointer to the manager. Tests then switch the culture on
 * that manager, and both lookups and plural forms follow it without reading again.
 */
#include "data/DataTest.h"

#include "data/formats/TextTemplate.h"
#include "data/settings/AllSettings.h"
#include "data/texts/TranslateManager.h"
#include "data/texts/TranslateSettingsProvider.h"

namespace Purrfold {

namespace {

struct Texts : DataTest {
    ITranslateManager* texts = nullptr;

    Texts() {
        BindSettings(context);
        // The manager can only be fetched once the settings are bound, which is why the pointer
        // starts out null.
        texts = &context.Get<ITranslateManager>();
        Table("constants", "key,value\n");
        Table("Translates/loading_tips", "key,en,ru\ntip,Pet the cat.,Погладьте кота.\n");
        // The third column has no language and the last row no key. Reading must get past both,
        // and Russian must still be taken from the fourth cell.
        Table("Translates/general",
              "key,en,,ru\n"
              "found,\"{name} found {count} {balls}, well done\",unread,{name}: {count} {balls}\n"
              "plural_balls,\"ball,balls,balls\",-,\"клубок,клубка,клубков\"\n"
              ",keyless,-,-\n");
        context.Get<ITranslateSettingsProvider>().Initialize();
    }
    // The plural form is chosen first and then goes into the template as an ordinary value, next
    // to the name and the number.
    std::string Found(const std::string& cat, int count) {
        return TextTemplate::Tpl(texts->Get("found"),
                                 {{"name", cat},
                                  {"count", std::to_string(count)},
                                  {"balls", TextTemplate::Plural(count, texts->Get("plural_balls"))}});
    }
};

} // namespace

TEST_F(Texts, SpeakTwoLanguagesWithNumbersAndNames) {
    texts->SetCulture("English");
    EXPECT_EQ(Found("Mia", 1), "Mia found 1 ball, well done");
    EXPECT_EQ(Found("Mia", 5), "Mia found 5 balls, well done");
    texts->SetCulture("Russian");
    EXPECT_EQ(Found("Мия", 21), "Мия: 21 клубок");
    EXPECT_EQ(Found("Мия", 3), "Мия: 3 клубка");
    EXPECT_EQ(Found("Мия", 12), "Мия: 12 клубков");
    // There is only one tip, so the random choice has a certain result.
    EXPECT_EQ(texts->GetRandomTip(), "Погладьте кота.");
}

// In Russian the last digit decides, except for 11 to 14: 21 and 101 take the first form, 22 and
// 104 the second, 12 and 111 the third. The sign does not matter. French treats 0 like 1, English
// does not, and Korean has a single form for all numbers.
TEST_F(Texts, CountByTheRuleOfTheirLanguage) {
    struct Case {
        const char *language, *forms, *form;
        std::vector<int> numbers;
    };
    const Case cases[] = {{"Russian", "день,дня,дней", "день", {1, 21, 101, -1}},
                          {"Russian", "день,дня,дней", "дня", {2, 3, 4, 22, 104, -2}},
                          {"Russian", "день,дня,дней", "дней", {0, 5, 11, 12, 14, 25, 111}},
                          {"English", "day,days,days", "day", {1, -1}},
                          {"English", "day,days,days", "days", {0, 2, 21, 101}},
                          {"German", "Tag,Tage,Tage", "Tage", {0, 2, 21, 31}},
                          {"French", "jour,jours,jours", "jour", {0, 1}},
                          {"French", "jour,jours,jours", "jours", {2, 21}},
                          {"Korean", "일", "일", {1, 2}}};
    for (const Case& one : cases) {
        texts->SetCulture(one.language);
        for (const int number : one.numbers)
            EXPECT_EQ(TextTemplate::Plural(number, one.forms), one.form) << one.language << " " << number;
    }
}

// A known key without a Korean text gives a message, while an unknown key comes back as it is. An
// unknown language changes nothing, so Korean stays.
TEST_F(Texts, SayWhenTheyAreMissing) {
    texts->SetCulture("Korean");
    EXPECT_EQ(texts->Get("found"), "language not supported for key:found");
    EXPECT_EQ(texts->Get("no_such_key"), "no_such_key");
    texts->SetCulture("Klingon");
    EXPECT_EQ(texts->GetCurrentCulture().Code, "ko");
}

TEST_F(Texts, FollowTheDeviceOrElseTheConstants) {
    Table("constants", "key,value\ndefault_language,ru\n");
    // These variables take precedence over LANG, so a value from the machine that runs the test
    // would otherwise decide the language.
    for (const char* overruling : {"LANGUAGE", "LC_ALL", "LC_MESSAGES"})
        unsetenv(overruling);
    // One language without texts, and one that nobody here knows.
    for (const char* device : {"ja_JP.UTF-8", "xx_XX.UTF-8"}) {
        setenv("LANG", device, 1);
        // A new manager for each device language, so that no earlier choice is carried over.
        TranslateManager manager;
        EXPECT_EQ(manager.GetCurrentCulture().Code, "ru") << device;
    }
    // The environment belongs to the whole process, so tests that run later find LANG set to C.
    setenv("LANG", "C", 1);
}

} // namespace Purrfold
