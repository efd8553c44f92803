/*
 * Offers the player a paid draw that doubles some of an event's rewards, and hands the result over
 * at the end. Init builds one view for each thing that can be doubled, and UpdateView reads the
 * event again after each change to it. A draw passes from AskAndSpin, where the player agrees to
 * pay, to Spin, which makes the sale and redraws. The price shown on the button is kept in _price,
 * so the question and the sale use that same amount until the next redraw.
 */
#include "liveops/events/EventSpinWindow.h"

#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "liveops/events/WorldEvent.h"
#include "state/outside/Reporting.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/widgets/CommonButton.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

EventSpinWindow* EventSpinWindow::Find() {
    return Service<Stage>().Current().FindComponent<EventSpinWindow>();
}

EventSpinWindow& EventSpinWindow::Make(std::shared_ptr<EventState> event) {
    auto& window = Service<Templates>().Instantiate("Festival/Spin").Add<EventSpinWindow>();
    window.Init(std::move(event));
    return window;
}

void EventSpinWindow::Init(std::shared_ptr<EventState> event) {
    _event = std::move(event);
    Object& body = Owner().NeedChild("Window/Body");
    const EventData* data = _event->Proto();
    if (data) body.NeedChild("Scene").Need<Image>().SetSprite(data->AnnounceImage.GetSprite());
    const auto gifts = EventEnding::Spinnables(*_event);
    // The text promises no more than there is to double: a DoubleStuffCount of 3 with only 2 gifts
    // reads "2", and without event data it reads "0".
    const std::string count = std::to_string(std::min(data ? data->DoubleStuffCount : 0, int(gifts.size())));
    const auto write = [&](std::string_view path, std::string_view key) {
        SetText(path, TextTemplate::Tpl(Translate(key), {{"count", count}}));
    };
    write("Window/Title/Text", "event_double_spin_title");
    write("Window/Body/Description", "event_double_spin_desc");
    write("Window/Body/Bottom", "event_double_bottom_title");
    Object& grid = body.NeedChild("Rewards");
    for (const EventEnding::Spinnable& one : gifts) {
        Object& view = Service<Templates>().Instantiate("Festival/SpinReward", &grid);
        // A gift is one thing inside a reward, picked by its index, so a reward with several
        // things can fill several places in the grid.
        StuffViewer::PrintStuffLarge(one.reward->Stuff()[std::size_t(one.index)], view.NeedChild("Goods"),
                                     {.hideCountIfSingle = true, .catScaleMult = 0.4f});
        _rewards.emplace_back(one, &view);
    }
    Object& buttons = Owner().NeedChild("Window/Buttons");
    Life() += buttons.NeedChild("Spin").Need<Button>().clicked.Connect([this] { Run(AskAndSpin()); });
    Life() += buttons.NeedChild("Collect").Need<Button>().clicked.Connect([this] { Collect(); });
    // The handler holds the event itself and not the window. After the Collect button it runs as
    // well, when Collect() has already called EventEnding::Collect once.
    Life() += OnClosed.Connect([event = _event](CommonWindow&) { EventEnding::Collect(*event); });
    UpdateView();
    Service<IGameLogging>().OnEventDoubleRewardsWindow(_event->Name);
}

void EventSpinWindow::UpdateView() {
    // The pairs are made once in Init and not replaced here, so a new draw shows only through what
    // IsDoubled answers now.
    for (const auto& [reward, view] : _rewards) {
        view->NeedChild("Once").SetActive(!reward.IsDoubled());
        view->NeedChild("Twice").SetActive(reward.IsDoubled());
        view->NeedChild("Rays").SetActive(reward.IsDoubled());
    }
    // The cost comes from the event's present state, so it has to be read again after a draw and
    // before the button is written.
    _price = FixPrice(_event->GetCostWithProgress());
    Object& buttons = Owner().NeedChild("Window/Buttons");
    auto& spin = buttons.NeedChild("Spin").Need<CommonButton>();
    // An empty price has no front element to read, hence the fallback to coins.
    spin.SetMoneyName(_price.empty() ? MoneyName::COINS : _price.front().Name);
    spin.SetText(Translate("festival_spin") + " " + StuffViewer::PrintMoney(_price));
    // The button is dead once the rewards are collected, or when nothing is left that a draw could
    // double.
    spin.SetDisabled(_event->SpinRewardCollected() ||
                     EventEnding::AreAllDoubled(EventEnding::Spinnables(*_event)));
    SetText(buttons, "Collect/Text", Translate(_event->SpinCounter > 0 ? "festival_collect" : "continue"));
    buttons.NeedChild("Collect").Need<Button>().SetInteractable(!_event->SpinRewardCollected());
}

Task<> EventSpinWindow::AskAndSpin() {
    if (IsClosing() || _event->SpinRewardCollected()) co_return;
    Message question{.title = Translate("festival_spin"),
                     .text =
                         Translate(_event->SpinCounter > 0 ? "spin_again_question" : "spin_gems_question"),
                     .yes = Translate("festival_spin") + " ",
                     .no = {}};
    // The window may begin to close while the question is open, so this is asked again after the
    // wait and before any payment.
    if (co_await AgreesToPay(_price, std::move(question)) && !IsClosing()) Spin();
}

void EventSpinWindow::Spin() {
    // Any answer but Sold leaves the view and the price as they were.
    if (EventEnding::Spin(*_event, _price) != SaleAnswer::Sold) return;
    UpdateView();
    for (const auto& [reward, view] : _rewards)
        if (reward.IsDoubled()) Tween::PunchScale(*view, {0.22f, 0.22f}, 0.7f, 4, 0.7f);
}

void EventSpinWindow::Collect() {
    if (_event->SpinRewardCollected()) return;
    EventEnding::Collect(*_event);
    // Redrawing before the close switches both buttons off, so they take no more clicks while the
    // window goes away.
    UpdateView();
    CloseMe();
}

} // namespace Purrfold
