/*
 * Asks for a rating and sends a pleased player on to the store. ShowRateUsWindow decides whether
 * to ask and hands the window to News as a wish. A tap on a star goes through Choose, which keeps
 * the rating and unlocks the button; Rate then records it, reports, closes and shows the thanks,
 * which are a MessageWindow under an id of their own.
 */
#include "device/rating/RateUs.h"

#include "data/formats/CatalogueLookups.h"
#include "data/texts/UrlManager.h"
#include "device/support/WebPage.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "framework/windows/WindowManager.h"
#include "state/outside/ProgressSaver.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/News.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

constexpr const char* thanks = "RateThanksWindow";
// Five opened areas are enough to ask, four are not. A rating of 4 or more leads to the store; a
// saved 1, 2 or 3 keeps the question from coming back.
constexpr int minOpenAreas = 5, good = 4;

struct RateUsRun {
    bool hasBeenCalled = false;
};

Task<> RateInStore() {
    const bool isOpen = co_await OpenWebPage(Service<UrlManager>().GetUrl("store"));
    if (!isOpen) Service<IGameLogging>().OnRateInStoreFail();
}

} // namespace

void ShowRateUsWindow(int openedClouds) {
    auto& run = Service<RateUsRun>();
    const PlayerJState& player = Player();
    const bool wasUnhappy = player.RateUsRating() > 0 && player.RateUsRating() < good;
    if (run.hasBeenCalled || player.IsAppRated || wasUnhappy || openedClouds < minOpenAreas) return;
    Service<News>().Tell("rating", News::Rank::Wish, [&run] {
        auto* window = Service<IWindowManager>().Show<RateUsWindow>({}, {.isUnique = true});
        // Set only when Show gives a window, so a wish that came to nothing leaves the question
        // open for a later call in the same run.
        run.hasBeenCalled = window != nullptr;
        return window;
    });
}

void RateUsWindow::SetArgs(const Args&) {
    _start = Service<Clocks>().Real();
    SetText("Window/Title/Text", Translate("ui_rate_title"));
    SetText("Window/Body/Text", Translate("ui_rate_text"));
    int place = 0;
    for (Object* star : Owner().NeedChild("Window/Body/Stars").Children()) {
        const int rating = ++place;
        Life() += star->Need<Button>().clicked.Connect([this, rating] { Choose(rating); });
    }
    OnClick("Window/Buttons/Go", [this] { Rate(); });
    OnClick("Window/Close", [this] { Report("close"); });
    // Places start at 1, so 0 matches no star: all of them go dark and the button stays locked
    // until one is tapped.
    Choose(0);
}

void RateUsWindow::Choose(int rating) {
    _rating = rating;
    int place = 0;
    for (Object* star : Owner().NeedChild("Window/Body/Stars").Children()) {
        // With a rating of 3 the stars 1 to 3 are lit, and only the third bounces.
        const bool isOn = ++place <= rating;
        Object& picture = star->NeedChild("On"); // the star itself shrinks below the finger
        picture.SetActive(isOn);
        if (place == rating) Tween::PunchScale(Settled(picture), {0.25f, 0.25f}, 0.5f, 4);
    }
    Owner().NeedChild("Window/Buttons/Go").Need<Button>().SetInteractable(rating > 0);
}

// Written down before anything leaves the game.
void RateUsWindow::Rate() {
    // A second tap finds the window closed, so one rating is not reported or thanked for twice.
    if (_rating == 0 || IsClosed()) return;
    Player().SetRateUsRating(_rating);
    Player().IsAppRated = true;
    Service<ProgressSaver>().Ask();
    Report("continue");
    Close();
    ShowMessage(thanks, {.title = Translate("ui_rate_thanks_title"),
                         .text = Translate("ui_rate_thanks"),
                         .yes = Translate("win_great"),
                         .no = {},
                         .figure = "cat/ginger"});
    if (_rating >= good) Spawn(RateInStore()).Release();
}

void RateUsWindow::Report(std::string_view exit) const {
    // The real clock, cut to whole seconds: 12.9 is reported as 12.
    const double seconds = Service<Clocks>().Real().value - _start.value;
    Service<IGameLogging>().DlgRateUs(_rating, exit, std::int64_t(seconds));
}

void RegisterRateUs(WindowManager& windows) {
    windows.Register<RateUsWindow>("Windows/RateUs");
    windows.Register<MessageWindow>("Windows/Message", thanks);
}

} // namespace Purrfold
