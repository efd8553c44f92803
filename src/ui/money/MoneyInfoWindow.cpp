/*
 * Explains a currency in a window, with the amount held and, where there is a cap, a progress bar.
 * The currencies share one window class and one layout, registered under an id for each, and
 * showing and registering both build that id with IdOf. While open, the window reads its figures
 * again when the wallet or a cap reports a change of its currency. The currency of an event gets a
 * plain message window instead.
 */
#include "ui/money/MoneyInfoWindow.h"

#include "data/catalogue/GoodsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "engine/ui/Image.h"
#include "framework/windows/WindowManager.h"
#include "state/money/MaxMoney.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/widgets/CommonProgressBar.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

// One id for the currencies of all events, so a second one is not opened while the first still
// shows.
constexpr const char* eventCurrency = "EventCurrencyCommonInfoWindow";

// Turns a name such as "coins" into "CoinsInfoWindow". Just the first letter changes, and the name
// must not be empty.
std::string IdOf(MoneyName money) {
    std::string name(MoneyView::GetMoneyName(money));
    name[0] = char(std::toupper(name[0]));
    return name + "InfoWindow";
}

} // namespace

void MoneyInfoWindow::SetArgs(const Args& args) {
    // Stored first, because Update and the handler below go by it.
    _money = args.money;
    const std::string key(MoneyView::GetMoneyName(_money));
    SetText("Window/Title/Text", Translate(key));
    SetText("Window/Buttons/Ok/Text", Translate("got_it"));
    Owner().NeedChild("Window/Body/Picture").Need<Image>().SetSprite(PictureOf(_money));
    OnClick("Window/Buttons/Ok", [this] { Close(); });
    // The number that comes with the signal is ignored: Update reads amount and cap itself, so one
    // handler serves both signals.
    const auto update = [this](MoneyName money, int) {
        if (money == _money) Update();
    };
    Life() += Player().Money->OnMoneyChanged.Connect(update);
    Life() += MaxMoney::Instance().OnMaxMoneyChanged.Connect(update);
    Update();
}

void MoneyInfoWindow::Update() {
    // Stars are counted beside the wallet.
    const int amount =
        _money == MoneyName::STARS ? Player().StarCount() : Player().Money->GetMoneyValue(_money);
    const int cap = MaxMoney::Instance().Get(_money);
    // In the translation, placeholder 0 stands for the amount and 1 for the cap. The cap is passed
    // for uncapped currencies, too.
    SetText("Window/Body/Text",
            TextTemplate::Tpl(Translate("ui_about_" + std::string(MoneyView::GetMoneyName(_money))),
                              {{"0", std::to_string(amount)}, {"1", std::to_string(cap)}}));
    // Switched both ways before the early return, so an uncapped currency shows no bar. An amount
    // of 30 with a cap of 50 reads "30/50".
    Owner().NeedChild("Window/Body/Bar").SetActive(HasCap(_money));
    if (!HasCap(_money)) return;
    auto& bar = Owner().NeedChild("Window/Body/Bar").Need<CommonProgressBar>();
    bar.SetTotalValue(cap);
    bar.SetCurrentValue(amount);
    bar.SetText(std::to_string(amount) + "/" + std::to_string(cap));
}

// Carrots explain themselves where helpers eat them.
void ShowMoneyInfo(MoneyName money) {
    // Carrots have no window registered below, so the request ends in the log.
    if (money == MoneyName::CARROTS)
        return LogError("ShowMoneyInfoWindow " + std::string(ToString(money)) + " Failed!!!!");
    Service<IWindowManager>().ShowWindow(IdOf(money), MoneyInfoWindow::Args{money}, {});
}

void ShowEventCurrencyInfo(const std::string& event) {
    if (Service<IWindowManager>().GetWindow(eventCurrency)) return;
    // For an event "spring" this gives "spring_currency_3000", which is both the key of the good
    // and the stem of the two translations.
    const std::string currency = event + "_currency_3000";
    const GoodsData* good = GoodsLoader::Instance().Get(currency);
    // Without an entry among the goods the message still opens, with a null picture.
    ShowMessage(eventCurrency, {.title = Translate(currency + "_title"),
                                .text = Translate(currency + "_description"),
                                .yes = Translate("got_it"),
                                .no = {},
                                .picture = good ? good->Image.GetSprite() : nullptr});
}

void RegisterMoneyInfoWindows(WindowManager& windows) {
    // A currency that ShowMoneyInfo should open has to be in this list, as its id is not
    // registered otherwise.
    for (const MoneyName money : {MoneyName::COINS, MoneyName::GEMS, MoneyName::STARS, MoneyName::STONES})
        windows.Register<MoneyInfoWindow>("Windows/MoneyInfo", IdOf(money));
    windows.Register<MessageWindow>("Windows/Message", eventCurrency);
}

} // namespace Purrfold
