// Every popup of this floor, in languages with long and with short words, on windows of three shapes. The
// pictures are for the eye; the test itself looks whether every text and button keeps inside its window.
#include "ui/UiPlay.h"

#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "engine/ui/Button.h"
#include "ui/money/MoneyInfoWindow.h"
#include "ui/money/Paying.h"
#include "ui/windows/ErrorWindow.h"
#include "ui/windows/GemChestWindow.h"
#include "ui/windows/HintWindow.h"
#include "ui/windows/InfoWindows.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

void OpenGemChest() {
    const std::vector<TextImage>* contents = ShowcaseTagsLoader::Instance().Get("Offer_Chests");
    Service<IWindowManager>().Show<GemChestWindow>(
        {ItemLoader::Instance().Get("chest_gem"), contents ? *contents : std::vector<TextImage>{}});
}

const std::vector<std::pair<const char*, std::function<void()>>> popups{
    {"NoMoneyWindow", [] { ShowNoMoney(MoneyName::STONES); }},
    {"CannotPurchaseInfoWindow", [] { ShowInfo("CannotPurchaseInfoWindow"); }},
    {"CannotSpendGemsInfoWindow", [] { ShowInfo("CannotSpendGemsInfoWindow"); }},
    {"PurchaseInProcessWindow", [] { ShowInfo("PurchaseInProcessWindow"); }},
    {"ProductsReceiveProblemWindow", [] { ShowInfo("ProductsReceiveProblemWindow"); }},
    {"PurchasesDisabledInfoWindow", [] { ShowInfo("PurchasesDisabledInfoWindow"); }},
    {"PurchasesEnabledInfoWindow", [] { ShowInfo("PurchasesEnabledInfoWindow"); }},
    {"ConnectionErrorWindow", [] { ShowInfo("ConnectionErrorWindow"); }},
    {"SuperDeadWindow", [] { ShowInfo("SuperDeadWindow"); }},
    {"NoCampHintWindow", [] { ShowInfo("NoCampHintWindow"); }},
    {"ErrorWindow", [] { ShowError("E-404, timeout after 30 s"); }},
    {"CoinsInfoWindow", [] { ShowMoneyInfo(MoneyName::COINS); }},
    {"GemChestWindow", OpenGemChest},
    {"HintWindow",
     [] { ShowHint({{.text = "ui_thorny_land_text", .image = &Service<Sprites>().Get("yarn_3")}}); }},
};

// Outside of the frame, in frame points.
bool LeavesFrame(const Area& area) {
    const Rect place = area.Outer();
    const Vec2 frame = Service<Screen>().size;
    return place.x < -1 || place.y < -1 || place.Right() > frame.x + 1 || place.Top() > frame.y + 1;
}

void ExpectInFrame(const Object& window) {
    std::vector<Label*> texts;
    window.CollectInChildren(texts);
    std::vector<Button*> buttons;
    window.CollectInChildren(buttons);
    for (const Label* text : texts)
        EXPECT_FALSE(text->IsActive() && LeavesFrame(text->OwnArea())) << text->Text();
    for (const Button* button : buttons)
        EXPECT_FALSE(button->IsActive() && button->Owner().name != "Shade" && LeavesFrame(button->OwnArea()))
            << button->Owner().name;
}

} // namespace

TEST(WindowGallery, EveryPopupFitsInEveryLanguageAndShape) {
    UiPlay play;
    for (const char* language : {"German", "Russian", "Korean", "English"}) {
        play.Speak(language);
        for (const Vec2 size : {Vec2{1280, 720}, Vec2{1920, 1080}, Vec2{1024, 768}}) {
            play.Resize(size);
            for (const auto& [id, open] : popups) {
                open();
                play.Play(3.2);
                Window* window = play.Open(id);
                ASSERT_TRUE(window) << id;
                ExpectInFrame(window->Owner());
                play.SavePicture(std::string(id) + "-" + language + "-" + std::to_string(int(size.x)));
                Service<IWindowManager>().CloseAll({id});
                play.Play(1);
            }
        }
    }
}

} // namespace Purrfold
