/*
 * Tells the player that a currency is short and offers a way to get more. ShowNoMoney fills a
 * message window with texts chosen by the currency, and a Yes leads on through LeadTo. ButtonFor
 * and LeadTo make the same distinctions, so that the label promises what the click does: change
 * them together.
 */
#include "ui/money/NoMoney.h"

#include "data/formats/CatalogueLookups.h"
#include "framework/windows/WindowManager.h"
#include "state/outside/Location.h"
#include "state/player/LevelProgressState.h"
#include "ui/Doors.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

// Quicker than the others: the player was about to do something.
class NoMoneyWindow final : public MessageWindow {
public:
    NoMoneyWindow() { SetTiming({.appear = 0.6f, .disappear = 0.4f, .shrinking = Ease::InBack}); }
};

// Nobody leaves the island that he plays for this.
bool IsOnAnIsland() {
    const auto& location = Service<Location>();
    return location.IsLevel() || location.IsEvent();
}

// On an island, coins and stones lead nowhere, and neither do stars anywhere; those are the cases
// that ButtonFor labels "got_it".
void LeadTo(MoneyName missing) {
    const Doors& doors = Service<Doors>();
    switch (missing) {
    case MoneyName::COINS:
    case MoneyName::STONES:
        if (IsOnAnIsland()) return;
        // Set before the map is opened, so that the errand is already there when the map's door is
        // called.
        Service<MapErrands>().OpenLastWindow = true;
        return doors.map();
    case MoneyName::GEMS:
        return doors.packs(missing);
    case MoneyName::CARROTS:
        return doors.shop(ShopTabType::Carrots | ShopTabType::Real);
    case MoneyName::STARS:
        return;
    }
}

// Gems and carrots fall to the default, as LeadTo sends both to a shop. A new currency would get
// that label too, so it needs its case in LeadTo.
std::string_view ButtonFor(MoneyName missing) {
    switch (missing) {
    case MoneyName::COINS:
    case MoneyName::STONES:
        return IsOnAnIsland() ? "got_it" : "button_title_to_levels";
    case MoneyName::STARS:
        return "got_it";
    default:
        return "win_show_shop";
    }
}

} // namespace

void RegisterNoMoney(WindowManager& windows) {
    // The common message layout under an id of its own, which must equal the one that ShowNoMoney
    // passes.
    windows.Register<NoMoneyWindow>("Windows/Message", "NoMoneyWindow");
}

void ShowNoMoney(MoneyName missing) {
    // A currency named "gems" uses the keys "nomoney_gems_title" and "nomoney_gems_desc".
    const std::string key = "nomoney_" + std::string(MoneyView::GetMoneyName(missing));
    MessageWindow* window = ShowMessage("NoMoneyWindow", {.title = Translate(key + "_title"),
                                                          .text = Translate(key + "_desc"),
                                                          .yes = Translate(ButtonFor(missing)),
                                                          .no = {},
                                                          .picture = PictureOf(missing)});
    // ShowMessage may give no window, and then there is nothing to listen to.
    if (!window) return;
    window->Life() += window->CloseWindowStream().Subscribe([missing](const WindowResult& result) {
        // A window closed without a choice counts as Cancel and leads nowhere.
        if (result.ValueOr(DialogButtonType::Cancel) == DialogButtonType::Yes) LeadTo(missing);
    });
}

} // namespace Purrfold
