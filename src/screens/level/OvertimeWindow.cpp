/*
 * Sells more time for a speed level. SetArgs works out the price once and keeps it in _price, so
 * the label, the question about gems and the sale agree on it. The button leads to
 * OnActionBtnClick, which asks, looks whether the board is still being played, sells, and closes
 * with Yes. Whoever opened the window learns from that result that time was bought; until then it
 * is None.
 */
#include "screens/level/OvertimeWindow.h"

#include "board/rewards/StuffGivers.h"
#include "data/catalogue/LevelData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "framework/windows/WindowManager.h"
#include "state/board/LevelJState.h"
#include "state/outside/Location.h"
#include "state/outside/Reporting.h"
#include "state/player/LevelProgressState.h"
#include "ui/Doors.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

MoneyList SuggestOvertimeWindow::GetPrice(const SpeedLevelData& play, const LevelProgressState& progress) {
    // An empty list means free, and holds as long as no free overtime has been taken.
    if (play.FreeOvertimeAllowed && progress.OvertimeFreeGettingTotalCount <= 0) return {};
    constexpr int mostDoublings = 16;
    // Doubles with each purchase: a base of 10 costs 10, then 20, then 40. The clamp keeps the
    // shift within an int, at 65536 times the base at most.
    const int factor = 1 << std::clamp(progress.OvertimePurchasesTotalCount, 0, mostDoublings);
    MoneyList price;
    for (const StuffMoney& base : play.OvertimeBaseCost)
        price.emplace_back(base.Name, base.GetCount() * factor);
    return price;
}

void SuggestOvertimeWindow::SetArgs(const Args& args) {
    // Both pointers are kept in _args, and progress is written to at the sale, so it has to
    // outlive the window.
    if (!args.play || !args.progress)
        throw std::invalid_argument("a speed level and its progress are needed");
    _args = args;
    _price = GetPrice(*args.play, *args.progress);
    SetResult(DialogButtonType::None);
    SetText("Window/Body/Amount", TextTemplate::Tpl(Translate("suggest_overtime_amount_wnd"),
                                                    {{"0", std::to_string(int(args.play->OvertimeAmount))}}));
    SetText("Window/Buttons/Take/Text", _price.empty() ? Translate("free") : StuffViewer::PrintMoney(_price));
    OnClick("Window/Buttons/Take", [this] { Run(OnActionBtnClick()); });
}

Task<> SuggestOvertimeWindow::OnActionBtnClick() {
    // It opens by itself in the middle of the play. Who lacks the gems is led to the shop instead.
    if (!FindMissing(_price) && !co_await AgreesToGems(_price, Translate("ui_overtime_title"))) co_return;
    if (Service<Location>().LevelState->IsFinished) { // its last merge has won meanwhile
        Close();
        co_return;
    }
    LevelProgressState& progress = *_args.progress;
    // The price decides which counter goes up, and GetPrice reads both next time. A free overtime
    // leaves the purchases at 0, so the one after it costs the plain base.
    const SaleAnswer answer = Sell({_price, "level_time", [&] {
                                        ++(_price.empty() ? progress.OvertimeFreeGettingTotalCount
                                                          : progress.OvertimePurchasesTotalCount);
                                        return true;
                                    }});
    if (answer == SaleAnswer::MoneyMissing) {
        // With the shop already open, a second one is not asked for.
        if (Service<IWindowManager>().GetWindow("ShopWindow")) co_return;
        Service<Doors>().packs(MoneyName::GEMS); // it waits behind the shop: closing would lose the level
        co_return;
    }
    if (answer != SaleAnswer::Sold) {
        ShowRefusal(answer, _price);
        co_return;
    }
    Service<IGameLogging>().OnTimeBought(progress, CountGems(_price));
    CloseWith(DialogButtonType::Yes);
}

} // namespace Purrfold
