/*
 * Stands between the windows that sell and the sale functions, and turns a refusal into something
 * the player sees. Buy sells first and explains afterwards; MayBuy only checks the price, and both
 * hand their answer to ShowRefusal. AgreesToPay runs that check before it opens a question, so
 * nobody is asked to confirm a price that can't be met. AgreesToGems puts the question only where
 * the price holds gems.
 */
#include "ui/money/Paying.h"

#include "data/formats/CatalogueLookups.h"
#include "engine/input/Pointers.h"
#include "framework/windows/WindowManager.h"
#include "state/money/MaxMoney.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/settings/SettingsPreset.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/time/CloseAt.h"
#include "ui/widgets/QuestHelper.h"
#include "ui/windows/InfoWindows.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

bool ArePurchasesOn() {
    return SettingsPreset::GameSettings().purchases;
}

// Sums up each currency as it goes, so a price that lists one twice is tested against the total.
// With 100 coins, a price of 60 and 50 coins passes at 60 and fails at 110.
std::optional<MoneyName> FindMissing(const MoneyList& price) {
    std::map<MoneyName, int> asked;
    for (const StuffMoney& money : price)
        if (!Player().Money->HasMoney(money.Name, asked[money.Name] += money.GetCount())) return money.Name;
    return {};
}

bool HasCap(MoneyName money) {
    constexpr int beyondReach = 1'000'000;
    // Wonders raise that of coins without end, and purses fill up to it all the same.
    return money == MoneyName::COINS || MaxMoney::Instance().Get(money) < beyondReach;
}

bool AreGemsLocked(const MoneyList& price) {
    return CheckPrice(price) == SaleAnswer::GemsLocked;
}

// The answer doesn't name the currency, so the wallet is searched again for it. Sold and the
// remaining answers open nothing.
void ShowRefusal(SaleAnswer why, const MoneyList& price) {
    if (why == SaleAnswer::GemsLocked) ShowInfo("CannotSpendGemsInfoWindow");
    if (why != SaleAnswer::MoneyMissing) return;
    if (const auto missing = FindMissing(price)) ShowNoMoney(*missing);
}

void TellNoRoomFor(const StuffBase& stuff) {
    const bool isMoney = stuff.Type == StuffMoney::TYPE;
    const MessageWindow::Args message{.title = Translate("ui_shop"),
                                      .text = Translate(isMoney ? "max_money_limit" : "no_room"),
                                      .yes = Translate("got_it"),
                                      .no = {},
                                      .figure = "cat/tuxedo"};
    Service<IWindowManager>().Show<MessageWindow>(message);
}

SaleAnswer Buy(const Sale& sale) {
    const SaleAnswer answer = Sell(sale);
    if (answer == SaleAnswer::Sold) Service<Pointers>().EndTap();
    ShowRefusal(answer, sale.price);
    return answer;
}

// Sold here means only that the price could be paid; nothing is taken.
bool MayBuy(const MoneyList& price) {
    const SaleAnswer answer = CheckPrice(price);
    ShowRefusal(answer, price);
    return answer == SaleAnswer::Sold;
}

namespace {
// Whoever asked may be gone before the answer: then nobody would hear of it.
struct ClosesUnanswered {
    Ref<Window> question;
    ~ClosesUnanswered() {
        if (question) question->Close();
    }
};
} // namespace

// The price and the question come by value, because the coroutine's frame has to hold them while
// it waits for the answer.
Task<bool> AgreesToPay(MoneyList price, Message question, ServerTime until, Window* seller) {
    if (!MayBuy(price)) co_return false;
    question.yes += StuffViewer::PrintMoney(price);
    question.no = Translate("card_buy_no");
    auto* window = Service<IWindowManager>().Show<MessageWindow>(std::move(question));
    if (!window) co_return false;
    // Lives in the coroutine's frame: it is destroyed when the task is dropped as well as after an
    // answer.
    const ClosesUnanswered asked{*window};
    CloseAt(*window, until);
    // The subscription belongs to the question's own Life, so the captured pointer isn't used
    // after the question is gone.
    if (seller)
        window->Life() +=
            seller->CloseWindowStream().Subscribe([window](const WindowResult&) { window->Close(); });
    // The hand that leads a newcomer on never points at a price.
    window->Owner().NeedChild("Window/Buttons/Yes").Need<QuestHelper>().SetEnabled(false);
    // Closing in any other way, by time or with the seller, counts as a no.
    co_return co_await window->Closed() == DialogButtonType::Yes;
}

// A price of coins alone goes straight to MayBuy, which still tells what is missing.
Task<bool> AgreesToGems(MoneyList price, std::string goods, const Sprite* picture, std::string figure,
                        Window* seller) {
    if (GetGemsCost(price) == 0) co_return MayBuy(price);
    Message question{.title = std::move(goods),
                     .text = Translate("shop_gems_question"),
                     .yes = Translate("ui_buy") + " ",
                     .no = {},
                     .picture = picture,
                     .figure = std::move(figure)};
    co_return co_await AgreesToPay(std::move(price), std::move(question), ServerTime::Never(), seller);
}

bool MayPurchase() {
    if (!ArePurchasesOn()) ShowInfo("CannotPurchaseInfoWindow");
    return ArePurchasesOn();
}

} // namespace Purrfold
