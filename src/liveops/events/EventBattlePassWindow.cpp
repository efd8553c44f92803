/*
 * Shows an event's reward tracks, its pass and one great button, in two modes that the arguments
 * fix: running or over. ShowTracks builds one row for each threshold and must come before
 * UpdateView, which looks rows up when the event is over. UpdateView writes the texts and, after
 * the end, picks the missed reward and keeps its price in _price for the purchase. Reveal stamps
 * rewards not yet shown and moves the event's own "last shown" marks. Sales, reward signals and
 * the first frame lead back to UpdateView and Reveal, so both must bear repeated calls.
 */
#include "liveops/events/EventBattlePassWindow.h"

#include "data/catalogue/PresetsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "framework/windows/WindowManager.h"
#include "liveops/events/EventAnnounceWindow.h"
#include "liveops/events/EventRewardBattlePass.h"
#include "liveops/events/EventWindow.h"
#include "state/events/EventEnding.h"
#include "state/outside/GameScene.h"
#include "state/outside/Reporting.h"
#include "ui/money/Paying.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/time/CountDown.h"
#include "ui/widgets/CommonButton.h"

namespace Purrfold {

using Track = EventRewardBattlePass::Track;

void EventBattlePassWindow::SetArgs(const Args& args) {
    if (!args.event || !args.event->Proto()) throw std::invalid_argument("a pass belongs to an event");
    _args = args;
    const EventData& event = *args.event->Proto();
    Owner().NeedChild("Scene").Need<Image>().SetSprite(event.AnnounceImage.GetSprite());
    Owner().NeedChild("Book/Prize/Picture").Need<Image>().SetSprite(event.MainRewardImage.GetSprite());
    Owner().NeedChild("Book/Money/Icon").Need<Image>().SetSprite(event.ResourceImage.GetSprite());
    _arrow = &Owner().NeedChild("Book/Tracks/Arrow");
    ShowTracks();
    ShowPass();
    UpdateView();
    OnClick("Book/Play", [this] { Press(); });
    OnClick("Book/Close", [this] { Leave(); });
    Life() += EventState::RewardGivenEvent().Connect([this](EventState& given) {
        // The signal is shared by all events, so others are sorted out by address.
        if (&given != _args.event.get()) return;
        UpdateView();
        // Only noted here; OnUpdate reveals it once no window lies above.
        _unseen = JustBought::Yes;
    });
    Life() += args.event->SubscribedEvent.Connect([this] { ShowPass(); });
    Object& time = Owner().NeedChild("Book/Time");
    time.SetActive(!IsOver());
    if (!IsOver()) time.NeedChild("Text").Need<CountDown>().StartCount(event.EndDate, [this] { End(); });
    // When everything has its place.
    Life() += Service<Scheduler>().NextFrame([this] {
        // Reveal scrolls to what is new. UpdateView follows because, after the end, it scrolls to
        // the missed reward, and that should come last.
        Reveal(JustBought::No);
        UpdateView();
    });
}

void EventBattlePassWindow::OnFocus(bool hasFocus) {
    if (hasFocus) _stay.Begin();
}

// The pass pays while the thanks for it still lie above.
void EventBattlePassWindow::OnUpdate() {
    // The exchange empties _unseen before Reveal runs, so one note leads to one reveal, and a
    // signal that comes later can leave a new one.
    if (_unseen && !IsCovered()) Reveal(*std::exchange(_unseen, std::nullopt));
}

bool EventBattlePassWindow::IsCovered() const {
    return std::ranges::any_of(Service<IWindowManager>().GetWindows(), [this](const Window* other) {
        // The comparison is strict, so this window, which is in the list too, doesn't cover
        // itself.
        return other->Owner().IsActive() && other->OwnCanvas().SortingOrder() > OwnCanvas().SortingOrder();
    });
}

// ---- What is seen

void EventBattlePassWindow::ShowTracks() {
    EventState& event = *_args.event;
    // Joins both tracks by threshold. Free rewards at 10 and 20 with premium ones at 20 and 30
    // give the rows 10, 20 and 30; only 20 has both, and the missing side stays null. The map is
    // sorted, so rows are made in rising order.
    std::map<int, std::pair<const EventRewardState*, const EventRewardState*>> steps;
    for (const auto& [threshold, reward] : event.Rewards)
        steps[threshold].first = &reward;
    for (const auto& [threshold, reward] : event.PremiumRewards)
        steps[threshold].second = &reward;
    Object& content = *Owner().NeedChild("Book/Tracks").Need<ScrollView>().Content();
    for (const auto& [threshold, rewards] : steps) {
        auto& row = Service<Templates>().Instantiate("Festival/Step", &content).Add<EventRewardBattlePass>();
        row.Show(threshold, event.Proto()->ResourceImage.Name(), event.Progress() >= threshold, rewards.first,
                 rewards.second);
        // What was shown on an earlier visit appears stamped at once. The marks hold thresholds,
        // not positions: a mark of 20 stamps the rows 10 and 20 and leaves 30 for Reveal.
        row.SetReceived(Track::Free, threshold <= event.LastRewardGiveShownIndex);
        row.SetReceived(Track::Premium, threshold <= event.LastPremiumRewardGiveShownIndex);
        _rows[threshold] = &row;
    }
    Area::Of(content).ArrangeNow();
}

void EventBattlePassWindow::ShowPass() {
    const EventState& event = *_args.event;
    const PresetData* preset = event.Proto()->Preset();
    Object& pass = Owner().NeedChild("Book/Pass");
    pass.SetActive(event.Subscribed() || preset); // afterwards, too: it brings what was earned
    pass.NeedChild("Offer").SetActive(!event.Subscribed());
    pass.NeedChild("Owned").SetActive(event.Subscribed());
    // Beyond this point the pass is still for sale. Of the two buttons with its price just one is
    // active: Buy when the cat power is enough, Ask when it is not, and Ask leads to AskForPower
    // instead of a purchase.
    if (event.Subscribed() || !preset) return;
    const bool isStrong = event.Proto()->IsEnoughCatPower();
    Object &buy = pass.NeedChild("Offer/Buy"), &ask = pass.NeedChild("Offer/Ask");
    buy.SetActive(isStrong);
    ask.SetActive(!isStrong);
    buy.Need<PurchaseButton>().Sell(preset->StoreID);
    SetText(ask, "Text", preset->GetPrice());
    ask.Life() += ask.Need<Button>().clicked.Connect([this] { AskForPower(); });
}

void EventBattlePassWindow::UpdateView() {
    const EventState& event = *_args.event;
    SetText("Book/Earned",
            Labelled(Translate("event_rewards_earned"), std::to_string(event.GetReceivedRewardsCount()) +
                                                            "/" + std::to_string(event.GetRewardsCount())));
    Owner().NeedChild("Book/Money").SetActive(!IsOver());
    // After the end, ShowMissed writes the title, the description, the button and the restriction
    // in place of the lines below.
    if (IsOver()) return ShowMissed();
    const EventData& data = *event.Proto();
    SetText("Book/Title/Text", Translate(event.Name + "_title"));
    SetText("Book/Description", Translate(event.Name + "_desc"));
    // The festival's stall shows what is left of them.
    SetText("Book/Money/Text", Labelled(Translate("festival_earned"), std::to_string(event.Progress())));
    SetText("Book/Play/Text", Translate("lets_play"));
    SetText("Book/Restriction", data.IsEnoughCatPower()
                                    ? ""
                                    : TextTemplate::Tpl(Translate("event_cat_power_restriction"),
                                                        {{"count", std::to_string(data.CatPower)}}));
}

void EventBattlePassWindow::ShowMissed() {
    EventState& event = *_args.event;
    SetText("Book/Title/Text", TextTemplate::Tpl(Translate("event_is_over_title"),
                                                 {{"eventName", Translate(event.Name + "_title")}}));
    SetText("Book/Restriction", "");
    auto& button = Owner().NeedChild("Book/Play").Need<CommonButton>();
    const EventRewardState* missed = EventEnding::FindMissed(event);
    _arrow->SetActive(missed != nullptr);
    // Nothing is left to sell: the button says "continue", and Press, which asks FindMissed again,
    // leaves.
    if (!missed) {
        button.SetMoneyName(MoneyName::COINS);
        button.SetText(Translate("continue"));
        SetText("Book/Description", Translate("event_over_all_collected"));
        return;
    }
    // Kept for the click. AskAndBuyMissed and BuyMissed both use this value, so the player pays
    // the price written on the button.
    _price = EventEnding::PriceOf(event, *missed);
    // The text names just the first thing of the reward; with no things, or none that can be
    // described, the name is empty.
    const auto shown = missed->Stuff().empty() ? std::nullopt : Describe(missed->Stuff().front());
    button.SetMoneyName(MoneyName::GEMS);
    button.SetText(StuffViewer::PrintMoney(_price));
    SetText("Book/Description",
            TextTemplate::Tpl(Translate("event_over_annotation"), {{"itemName", shown ? shown->title : ""}}));
    // at() throws if no row has this threshold, so ShowTracks must have filled _rows from the same
    // event.
    PointAt(*_rows.at(event.GetRewardTargetProgress(*missed)));
    // ShowMissed runs again on the next frame and after each purchase; the flag lets one window
    // report just the first missed reward it showed.
    if (std::exchange(_wasMissedReported, true)) return;
    Service<IGameLogging>().OnLostItemWindowOpened(event.Name, missed->RewardName, GetGemsCost(_price));
}

void EventBattlePassWindow::PointAt(EventRewardBattlePass& row) {
    ScrollTo(row);
    Object& arrow = *_arrow;
    // The swing below never ends by itself, so the old one is stopped before the arrow moves to
    // another row and starts anew.
    Service<Tweens>().Kill(arrow);
    arrow.SetParent(&row.Owner(), KeepPlace::Local);
    auto& area = Area::Of(arrow);
    area.SetAnchor({0.5f, 1});
    area.SetAnchoredPosition({0, 6});
    Tween::MoveAnchored(area, {0, -8}, 0.5f).With(Ease::InOutQuad).Loops(Endless, Loop::Yoyo);
}

void EventBattlePassWindow::ScrollTo(const EventRewardBattlePass& row) {
    Owner().NeedChild("Book/Tracks").Need<ScrollView>().CenterToItem(row.Owner(), 0.4f);
}

// Each reward is stamped once, whatever window shows it first.
void EventBattlePassWindow::Reveal(JustBought pass) {
    constexpr float first = 0.4f, step = 0.2f;
    EventState& event = *_args.event;
    float delay = first;
    const EventRewardBattlePass* seen = nullptr;
    for (const auto& [threshold, row] : _rows) {
        // While the event runs, rows beyond the progress can't be new, and the rising order allows
        // stopping at the first. With a progress of 25 and rows 10, 20 and 30 the loop ends at 30,
        // and the view goes there if nothing was new. After the end every row is looked at, since
        // a missed reward may lie beyond the progress.
        if (!IsOver() && event.Progress() < threshold) {
            if (!seen) seen = row; // the next one
            break;
        }
        const bool isFreeReceived = row->Free() && row->Free()->Recieved;
        // Right after the purchase, a premium reward counts as received where the free one beside
        // it is, even if its own flag is not set.
        const bool isPremiumReceived =
            row->Premium() && (row->Premium()->Recieved || (pass == JustBought::Yes && isFreeReceived));
        bool isNew = false;
        if (isFreeReceived && threshold > event.LastRewardGiveShownIndex) {
            // The mark moves as soon as the animation is ordered, so a second Reveal doesn't stamp
            // the row again.
            event.LastRewardGiveShownIndex = threshold;
            row->ShowRewardingAnimation(Track::Free, delay);
            isNew = true;
        }
        if (event.Subscribed() && isPremiumReceived && threshold > event.LastPremiumRewardGiveShownIndex) {
            event.LastPremiumRewardGiveShownIndex = threshold;
            row->ShowRewardingAnimation(Track::Premium, delay);
            isNew = true;
        }
        if (!isNew) continue;
        // Rows follow one another, while both sides of a row share a delay: three new rows start
        // at 0.4, 0.6 and 0.8.
        delay += step;
        if (!seen) seen = row;
    }
    if (seen) ScrollTo(*seen);
}

// ---- What is done

void EventBattlePassWindow::Press() {
    if (!IsOver())
        Play();
    else if (EventEnding::FindMissed(*_args.event))
        Run(AskAndBuyMissed());
    else
        Leave();
}

void EventBattlePassWindow::Play() {
    // When WorldEvent already holds this very event there is no level to load, and closing the
    // window is enough.
    if (WorldEvent::Instance().Event() == _args.event) return Leave();
    const EventData& event = *_args.event->Proto();
    if (!event.IsEnoughCatPower())
        Service<IWindowManager>().Show<EventCatPowerWindow>({_args.event});
    else
        Service<GameScene>().LoadEvent(event.LevelName);
}

void EventBattlePassWindow::AskForPower() {
    if (MayPurchase())
        Service<IWindowManager>().ShowWindow(EventCatPowerWindow::BuyId,
                                             EventCatPowerWindow::Args{_args.event}, {});
}

Task<> EventBattlePassWindow::AskAndBuyMissed() {
    const EventRewardState* missed = EventEnding::FindMissed(*_args.event);
    // The player may take any time to answer, so the window is checked again after the wait. The
    // reward found above serves only the question; BuyMissed looks for it anew. The dereference
    // relies on Press, which starts this only when something was missed.
    if (co_await AgreesToPay(_price, AskForMissed(*missed)) && !IsClosed()) BuyMissed();
}

void EventBattlePassWindow::BuyMissed() {
    EventRewardState* missed = EventEnding::FindMissed(*_args.event);
    if (!missed) return;
    // Copied before the sale, so that the report afterwards doesn't depend on the reward's state.
    const std::string name = missed->RewardName;
    if (EventEnding::BuyMissed(*_args.event, *missed, _price) != SaleAnswer::Sold) return;
    Service<IGameLogging>().OnLostItemBought(_args.event->Name, name, GetGemsCost(_price));
    // UpdateView moves on to the next missed reward and its price, or to "continue"; Reveal then
    // stamps the one just bought.
    UpdateView();
    Reveal(JustBought::No);
}

void EventBattlePassWindow::End() {
    Owner().NeedChild("Book/Time").SetActive(false);
    Leave();
}

void EventBattlePassWindow::Leave() {
    // The countdown and the buttons can both lead here; the check keeps a closed window from being
    // reported twice.
    if (IsClosed()) return;
    Service<IGameLogging>().OnEventProgressWindow(
        {_args.event->Name, WorldEvent::NameOf(_args.openedBy), "close", _stay.Seconds()});
    Close();
}

} // namespace Purrfold
