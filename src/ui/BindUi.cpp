/*
 * Fills the shared objects that the interface works through. Component types are registered under
 * text names, with the attributes that can be set on them; then openers and callbacks are put
 * where other code will call them. Those callbacks do not run here, but when a door is opened,
 * gifts are to be shown or a lesson is due.
 */
#include "ui/BindUi.h"

#include "board/rewards/RewardWindows.h"
#include "data/formats/StuffKinds.h"
#include "engine/templates/ComponentRegistry.h"
#include "engine/ui/CommonSprites.h"
#include "state/debts/Debts.h"
#include "state/outside/GameWindows.h"
#include "ui/Doors.h"
#include "ui/Lessons.h"
#include "ui/UIManager.h"
#include "ui/hud/BetweenCorners.h"
#include "ui/hud/BoardAnswers.h"
#include "ui/hud/HudButtons.h"
#include "ui/hud/MenuButtons.h"
#include "ui/money/MoneyInfoWindow.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/stuff/Good.h"
#include "ui/stuff/StuffCard.h"
#include "ui/stuff/StuffInfo.h"
#include "ui/stuff/StuffRow.h"
#include "ui/time/CountDown.h"
#include "ui/widgets/CardShelf.h"
#include "ui/widgets/CommonButton.h"
#include "ui/widgets/CommonProgressBar.h"
#include "ui/widgets/QuestHelper.h"
#include "ui/widgets/TabBar.h"
#include "ui/windows/CommonWindow.h"
#include "ui/windows/HintWindow.h"
#include "ui/windows/ReceivedWindow.h"

namespace Purrfold {

// Attributes are pairs of a text name and a member. Some members are fields and others are Set
// methods, so a value may go through code instead of landing straight in the object.
void AddUiComponents(ComponentRegistry& registry) {
    registry.Add<StuffInfo>("StuffInfo");
    registry.Add<StuffCard>("StuffCard");
    registry.Add<Good>("Good");
    registry.Add<GoodIsland>("GoodIsland");
    registry.Add<CardShelf>("CardShelf");
    registry.Add<TabBar>("TabBar");
    registry.Add<StuffRow>("StuffRow");
    registry.Add<CountDown>("CountDown", {{"key", &CountDown::key}, {"format", &CountDown::SetFormat}});
    registry.Add<CommonWindow>(
        "CommonWindow", {{"type", &CommonWindow::WindowType}, {"closing", &CommonWindow::closeAction}});
    registry.Add<HudButton>("HudButton");
    registry.Add<BoardAnswers>("BoardAnswers");
    registry.Add<BetweenCorners>("BetweenCorners");
    registry.Add<CommonButton>("CommonButton");
    registry.Add<CommonProgressBar>("CommonProgressBar",
                                    {{"text", &CommonProgressBar::progressTemplate},
                                     {"complete-text", &CommonProgressBar::completeTemplate},
                                     {"picture", &CommonProgressBar::progressImage},
                                     {"complete-picture", &CommonProgressBar::completeImage}});
    registry.Add<AgileProgressBar>("AgileProgressBar",
                                   {{"picture", &AgileProgressBar::progressImage},
                                    {"complete-picture", &AgileProgressBar::completeImage}});
    registry.Add<UIManager>("UIManager");
    // When a member is renamed, only the right side of its pair changes; the text on the left is
    // what users of the component write.
    registry.Add<QuestHelper>("QuestHelper", {{"name", &QuestHelper::name},
                                              {"tap-counter", &QuestHelper::tapCounter},
                                              {"auto-show", &QuestHelper::autoShow},
                                              {"infinite", &QuestHelper::infinite},
                                              {"double-tap", &QuestHelper::doubleTap},
                                              {"interval", &QuestHelper::SetInterval},
                                              {"hand-position", &QuestHelper::SetHandPosition},
                                              {"hand-rotation", &QuestHelper::SetHandRotation},
                                              {"hand-scale", &QuestHelper::SetHandScale},
                                              {"text-enabled", &QuestHelper::SetTextEnabled},
                                              {"text-position", &QuestHelper::SetTextPosition}});
    registry.Add<QHHider>("QHHider", {{"names", &QHHider::names}});
}

void BindUi(GameContext& context) {
    AddUiComponents(context.Get<ComponentRegistry>());
    // As prices are printed: see MoneyView::PrintCurrency.
    context.Get<CommonSprites>().names =
        "currency_coins currency_gems currency_stones currency_stars currency_carrots";
    AddMenuButtons();
    Doors& doors = context.Get<Doors>();
    // Until a door has its opener, calling it only logs a warning. A later assignment replaces
    // this one.
    doors.money = [](MoneyName money) { ShowMoneyInfo(money); };
    doors.eventCurrency = [](const std::string& event) { ShowEventCurrencyInfo(event); };
    // The connection is not kept here, so this function leaves no handle for taking TellOfGifts
    // off again.
    context.Get<GameWindows>().ShowGifts.Connect(&TellOfGifts).Release();
    context.Get<RewardWindows>().showHint = [](const StuffHint& lesson) {
        // The lesson comes by reference, so the callback carries its own copy and can run after
        // this call has returned. The lesson counts as read when that callback runs, not when the
        // hint is shown.
        ShowHint(lesson.Hints, [lesson] { CountAsRead(lesson); });
    };
    // Asking has an effect: a refusal starts a repeated look that settles the debts once all is
    // quiet.
    context.Get<RewardWindows>().mayTeach = [] { return Service<Lessons>().MayBegin(); };
}

} // namespace Purrfold
