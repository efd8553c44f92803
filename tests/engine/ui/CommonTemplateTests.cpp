/*
 * Instantiates the shared "Common" templates on a canvas, uses some as a player would and paints
 * galleries of them. The fixture listens to the log from the start, and ExpectNoFault at the end
 * of a test turns what it gathered into failures. Put is the way in for single templates: it
 * creates one, places it and fills in its text. The pictures are not compared with anything here,
 * so apart from missing parts it is the log that decides.
 */
#include "engine/draw/Sprites.h"
#include "engine/platform/Screen.h"
#include "engine/templates/Templates.h"
#include "engine/testing/PlayTest.h"
#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/Effect.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"

using namespace Purrfold;

namespace {

struct CommonTemplateTest : testing::Test {
    PlayTest play;
    Object& canvas = play.OpenCanvas();
    std::vector<std::string> errors;
    // Takes warnings as well as errors. It comes after play and errors, so that it is disconnected
    // before they are destroyed.
    Connection log = Service<LogHub>().Listen([this](const LogLine& line) {
        if (line.type != LogType::Log) errors.push_back(line.message);
    });

    // The position counts only without a parent; inside a given parent the object stays where its
    // template or a layout puts it. The text is dropped quietly if the template has no child
    // "Text", and an empty one leaves the template's own text.
    Object& Put(std::string_view name, Vec2 position, const std::string& text = {},
                Object* parent = nullptr) {
        Object& object =
            Service<Templates>().Instantiate("Common/" + std::string(name), parent ? parent : &canvas);
        if (!parent) object.SetPosition(position);
        if (Object* label = object.Child("Text"); label && !text.empty()) label->Need<Label>().SetText(text);
        return object;
    }
    // Reports each message as its own failure and goes on, so one run shows the whole list.
    void ExpectNoFault() const {
        for (const auto& error : errors)
            ADD_FAILURE() << error;
    }
};

TEST_F(CommonTemplateTest, EverySharedShapeIsWithoutFault) {
    // NamesIn already gives names that Instantiate understands, so unlike in Put no "Common/" goes
    // in front.
    for (const std::string& name : TemplateFiles().NamesIn("Common"))
        Service<Templates>().Instantiate(name, &canvas);
    // Keeps the test from passing on an empty or half-read folder, where the loop would find
    // nothing to complain about.
    EXPECT_GT(canvas.Children().size(), 30u);
    play.Frame();
    // Painted before the check, so that faults logged during the frame or the painting count too.
    play.TakePicture();
    ExpectNoFault();
}

TEST_F(CommonTemplateTest, ControlsShowWhatTheyAreSetTo) {
    Object& slider = Put("Slider", {0, 0});
    slider.Need<Slider>().SetRange(0, 10);
    slider.Need<Slider>().SetStep(1);
    std::vector<float> told;
    // Connected after the range and the step are set, so told holds what the tap alone causes.
    auto heard = slider.Need<Slider>().changed.Connect([&](float value) { told.push_back(value); });
    play.Tap(play.PlaceOf(slider) + Vec2{57, 0}); // 197 of 280
    // 197 / 280 of the range 0 to 10 is 7.04, which the step of 1 rounds to 7.
    EXPECT_EQ(told, std::vector<float>{7});
    // The knob follows the rounded value and not the finger: -140 + 0.7 * 280 = 56, though the tap
    // was at 57.
    EXPECT_NEAR(slider.Child("Knob")->Position().x, 56, 0.01f);
    EXPECT_NEAR(slider.Child("Fill")->Need<Area>().Size().x, 274 * 0.7f, 0.01f);

    Object& choice = Put("DropDown", {0, 200});
    auto& dropDown = choice.Need<DropDown>();
    dropDown.SetOptions({{"English", nullptr}, {"Deutsch", nullptr}, {"한국어", nullptr}});
    int chosen = -1;
    auto choosing = dropDown.chosen.Connect([&](int index) { chosen = index; });
    play.Tap(choice);
    ASSERT_TRUE(dropDown.IsOpen());
    // The entries are children in the order of the options, so the third one must report index 2.
    play.Tap(*choice.Child("List/Options")->Children()[2]);
    EXPECT_EQ(chosen, 2);
    EXPECT_FALSE(dropDown.IsOpen());
    EXPECT_EQ(choice.Child("Text")->Need<Label>().Text(), "한국어");
    play.Tap(choice);
    play.Tap({10, 10});
    EXPECT_FALSE(dropDown.IsOpen()) << "a touch elsewhere closes the list";
    ExpectNoFault();
}

// For the eye: run it and look at pictures/*.png.
TEST_F(CommonTemplateTest, TheGalleryShowsThemAll) {
    const char* colors[] = {"Button", "ButtonBlue", "ButtonOrange", "ButtonRed", "ButtonGrey", "ButtonCream"};
    // Three to a row: i = 4 gives column 1 and row 1, that is (-275, 215). The third button tries
    // a sprite inside its text.
    for (int i = 0; i < 6; ++i)
        Put(colors[i], {-500 + float(i % 3) * 225, 300 - float(i / 3) * 85},
            i == 2 ? "<sprite=1> 250" : "Play on");
    Put("Button", {-500, 130}, "Not yet").Need<Button>().SetInteractable(false);
    Put("RoundButton", {-360, 130});
    Put("CloseButton", {-280, 130});
    Put("Toggle", {-190, 130}).Need<Toggle>().SetOn(true);
    Put("Toggle", {-100, 130});
    Put("Badge", {-30, 130}, "7");
    Put("Tape", {40, 130 - 60}, "-50%");
    Put("Amount", {230, 310}, "12 500");
    Put("Amount", {440, 310}, "85").Child("Icon")->Need<Image>().SetSprite("currency_gems");
    Put("ProgressBar", {260, 250}, "3/8").Need<ProgressBar>().SetValue(0.4f);
    Put("ProgressBarBlue", {500, 250}).Need<ProgressBar>().SetValue(1);
    Put("Slider", {260, 205}).Need<Slider>().SetAmount(0.6f);
    Put("TextField", {470, -320}).Child("Placeholder")->Need<Label>().SetText("Name of your cat");
    Object& choice = Put("DropDown", {480, 120});
    choice.Need<DropDown>().SetOptions({{"Coins", &Service<Sprites>().Get("currency_coins")},
                                        {"Gems", &Service<Sprites>().Get("currency_gems")},
                                        {"Stars", &Service<Sprites>().Get("currency_stars")}});
    // Left open so that the list is in the picture too.
    choice.Need<DropDown>().Open();
    Put("Tab", {180, 130}, "Cats").Need<Toggle>().SetOn(true);
    Put("Tab", {180, 60}, "Items");
    const char* cards[] = {"CardWithPrice", "CardUncommon",  "CardRare",
                           "CardEpic",      "CardLegendary", "CardMythical"};
    // Six cards, 190 apart, from -540 to 410.
    for (int i = 0; i < 6; ++i) {
        Object& card = Put(cards[i], {-540 + float(i) * 190, -110});
        // One name in Cyrillic shows whether the font has those letters and how they fit.
        card.Child("Name")->Need<Label>().SetText(i == 1 ? "Клубок шерсти" : "Ball of yarn");
        card.Child("Picture")->Need<Image>().SetSprite("cat_ginger_head");
        card.Child("Count")->Need<Label>().SetText("x3");
        // Not each kind of card has to have a price button, so its absence is no fault here.
        if (Object* buy = card.Child("Foot/Buy")) buy->Child("Text")->Need<Label>().SetText("<sprite=0> 120");
    }
    Put("PanelWood", {-420, -300});
    Put("PanelInset", {-20, -300}).Need<Area>().SetSize({320, 90});
    Put("SpeechBubble", {180, -350}, "Meow! Shall we merge these?");
    play.Play(0.1);
    play.SavePicture("gallery");

    // Hung under an object of its own in the scene, not under the canvas of the gallery. The empty
    // position is ignored because a parent is given.
    Object& popup = Put("Message", {}, {}, &play.CurrentScene().AddObject("Windows"));
    popup.Child("Window/Title/Text")->Need<Label>().SetText("A new friend");
    popup.Child("Window/Body/Text")
        ->Need<Label>()
        .SetText("Whiskers would like to live in your camp.\n<color=#3E9B4F><b>Feed her</b></color> and she "
                 "will help you.");
    // Must be found: with a null parent Put would place the two buttons on the canvas instead.
    Object* buttons = popup.Child("Window/Buttons");
    Put("ButtonCream", {}, "Later", buttons);
    Put("Button", {}, "Welcome!", buttons);
    Object& cat = popup.Child("Window")->AddChild("Cat");
    cat.Add<Area>().SetSizeDelta({150, 150});
    cat.SetPosition({-330, -120});
    cat.Add<Figure>().SetSkeleton("cat/ginger");
    cat.AddChild("Joy").Add<Effect>().SetEffect("hearts");
    // A whole second, so that the figure and the effect are under way when the picture is taken.
    play.Play(1);
    play.SavePicture("popup");
    // The popup stays open while the screen changes, so the second picture shows how it arranges
    // itself anew at 4 to 3.
    Service<Screen>().Set({1024, 768}, 2); // a tablet
    play.Play(0.1);
    play.SavePicture("popup-tablet");
    ExpectNoFault();
}

} // namespace
