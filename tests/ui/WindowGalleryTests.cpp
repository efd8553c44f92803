// Every popup of this floor, in languages with long and with short words, on windows of three shapes. The
// pictures, made where PURRFOLD_GALLERY is set, are for the eye; the test itself looks whether every text and
// button keeps inside the frame, and whether anything lies over a text.
#include "data/formats/StuffKinds.h"
#include "ui/InFrame.h"
#include "ui/UiPlay.h"

#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/ui/Button.h"
#include "ui/Doors.h"
#include "ui/money/MoneyInfoWindow.h"
#include "ui/money/Paying.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/windows/BoosterWindow.h"
#include "ui/windows/ErrorWindow.h"
#include "ui/windows/GemChestWindow.h"
#include "ui/windows/HintWindow.h"
#include "ui/windows/InfoWindows.h"
#include "ui/windows/ItemCollectionRewardWindow.h"
#include "ui/windows/MessageWindow.h"
#include "ui/windows/ReceivedWindow.h"
#include "ui/windows/WonderCreatedEffect.h"

#include <cstdlib>

namespace Purrfold {

namespace {

void OpenGemChest() {
    // Null when the catalogue has no such entry; the window then gets an empty list.
    const std::vector<TextImage>* contents = ShowcaseTagsLoader::Instance().Get("Offer_Chests");
    Service<IWindowManager>().Show<GemChestWindow>({ItemLoader::Instance().Get("chest_gem"),
                                                    {StuffMoney(MoneyName::GEMS, 12)},
                                                    contents ? *contents : std::vector<TextImage>{}});
}

void OpenPresent() {
    ItemCollectionRewardWindow::Args args;
    // Only points at the picture, which stays with Sprites.
    args.picture = &Service<Sprites>().Get("yarn_3");
    args.title = Translate("new_reward_wnd_video_title");
    args.description = Translate("new_reward_wnd_description");
    args.source = ItemCollectionRewardWindow::Source::InBubble;
    Service<IWindowManager>().Show<ItemCollectionRewardWindow>(std::move(args));
}

void OpenReceived() {
    ReceivedWindow::Args args;
    args.title = Translate("purchase_thanks");
    args.text = Translate("purchase_arrived");
    // One amount of money and one counted item, so that both ways of showing a number are tried.
    args.goods = {std::make_shared<StuffMoney>(MoneyName::GEMS, 270),
                  std::make_shared<StuffItem>("yarn_3", 2)};
    Service<IWindowManager>().Show<ReceivedWindow>(std::move(args));
}

// The last counter beside the power.
Object& Orbs() {
    // Relies on the orbs being the last child of Play; a counter added after them would be the one
    // returned.
    return *Service<Stage>().Current().FindByName("Hud")->NeedChild("Play").Children().back();
}

// One popup to look at. The id must be the one under which the window really opens, because the
// test finds and closes it by that; the variant only tells the pictures apart.
struct GalleryPicture {
    const char* id;
    std::function<void()> open;
    const char* variant = "";
    double after = 2; // seconds: it stands, and has not gone again
};
// NoMoneyWindow comes five times, once for each currency, and needs its variants, or each picture
// would overwrite the one before. An entry may give its own waiting time, as HintWindow does with
// 3.2 seconds.
const std::vector<GalleryPicture> popups{
    {"NoMoneyWindow", [] { ShowNoMoney(MoneyName::STONES); }, "stones"},
    {"NoMoneyWindow", [] { ShowNoMoney(MoneyName::COINS); }, "coins"},
    {"NoMoneyWindow", [] { ShowNoMoney(MoneyName::GEMS); }, "gems"},
    {"NoMoneyWindow", [] { ShowNoMoney(MoneyName::STARS); }, "stars"},
    {"NoMoneyWindow", [] { ShowNoMoney(MoneyName::CARROTS); }, "carrots"},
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
    {"GemsInfoWindow", [] { ShowMoneyInfo(MoneyName::GEMS); }},
    {"StarsInfoWindow", [] { ShowMoneyInfo(MoneyName::STARS); }},
    {"StonesInfoWindow", [] { ShowMoneyInfo(MoneyName::STONES); }},
    {"EventCurrencyCommonInfoWindow", [] { ShowEventCurrencyInfo("lanterns_2026_2"); }},
    {"OrbsInfoWindow", [] { Orbs().Need<Button>().clicked(); }},
    {"BoosterWindow", [] { ShowBooster(std::make_shared<StuffBooster>("boost_power")); }},
    {"PurchaseCanceledWindow", [] { ShowPurchaseResult(PurchaseStatus::Canceled); }},
    {"ItemCollectionRewardWindow", OpenPresent},
    {"ReceivedWindow", OpenReceived},
    {"WonderCreatedEffect", [] { Service<IWindowManager>().Show<WonderCreatedEffect>(); }},
    {"GemChestWindow", OpenGemChest},
    {"HintWindow",
     [] { ShowHint({{.text = "ui_thorny_land_text", .image = &Service<Sprites>().Get("yarn_3")}}); }, "",
     3.2},
};

} // namespace

TEST(WindowGallery, EveryPopupFitsInEveryLanguageAndShape) {
    // Any value will do, even an empty one, as only the presence of the variable counts.
    const bool isForTheEye = std::getenv("PURRFOLD_GALLERY");
    UiPlay play;
    // The orbs are set first and the HUD is built again after them, so that it starts with their
    // counter, whose button opens OrbsInfoWindow.
    Player().SetOrbCount(12);
    play.Need("Hud").Destroy();
    OpenHud();
    Service<Doors>().bugReport = [](const std::string&) {}; // its buttons show
    // Not among the windows that UiPlay registers. The cast to a reference throws if the service
    // is another kind of manager, so a wrong setup ends the test here.
    RegisterBoosterWindow(dynamic_cast<WindowManager&>(Service<IWindowManager>()));
    // Four languages, three sizes and 28 entries make 336 openings, each followed by its own wait
    // and a second for closing, all in game time.
    for (const char* language : {"German", "Russian", "Korean", "English"}) {
        play.Speak(language);
        for (const Vec2 size : {Vec2{1280, 720}, Vec2{1920, 1080}, Vec2{1024, 768}}) {
            // Language and size change only while no popup is open, so each window is built for
            // the setting it is checked in.
            play.Resize(size);
            for (const auto& [id, open, variant, after] : popups) {
                open();
                play.Play(after);
                Window* window = play.Open(id);
                // Must stop the test, as the lines below use the window. It fails when a popup did
                // not open, opened under another id, or was gone again before the wait was over.
                ASSERT_TRUE(window) << id;
                ExpectInFrame(window->Owner());
                // Takes the parts in the order of painting and compares each with the texts before
                // it, so it finds what lies over a text, not what lies beneath one.
                ExpectUncovered(window->Owner());
                if (isForTheEye)
                    play.SavePicture(std::string(id) + variant + "-" + language + "-" +
                                     std::to_string(int(size.x)));
                // The popup has to be gone before the next one opens. Several entries share an id,
                // and a window left over would be found in place of the new one and checked twice.
                Service<IWindowManager>().CloseAll({id});
                play.Play(1);
            }
        }
    }
}

} // namespace Purrfold
