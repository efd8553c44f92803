/*
 * Fills two windows: one sells a subscription or adds days to a running one, the other tells how
 * many days were used, missed and left. OpenSubscription shows the first if purchases are allowed.
 * Its SetArgs looks up the preset by id, binds the buy button and leaves the texts to ShowTexts,
 * which compares the days left with the longest time allowed. ArgsOf turns a subscription's state
 * into the numbers for the second window.
 */
#include "shop/subscriptions/SubscriptionWindows.h"

#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/ItemData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "data/settings/IAPSettingsProvider.h"
#include "engine/ui/Image.h"
#include "framework/windows/WindowManager.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/money/Paying.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

namespace {

std::string DaysLeftText(int days) {
    return TextTemplate::Tpl(Translate("subscription_days_left"), {{"daysleft", std::to_string(days)}});
}

} // namespace

void SubscriptionWindow::SetArgs(const Args& args) {
    const IAPSettings* preset = FindIAPSettings(args.presetId);
    // An item gives the picture and title even when the preset has its own. With neither, both
    // stay as the template has them.
    if (args.item) {
        Owner().NeedChild("Window/Body/Picture").Need<Image>().SetSprite(args.item->Image.GetSprite());
        SetText("Window/Title/Text", Translate(args.item->Label));
    } else if (preset) {
        Owner()
            .NeedChild("Window/Body/Picture")
            .Need<Image>()
            .SetSprite(Service<Sprites>().Find(preset->View));
        SetText("Window/Title/Text", Translate(preset->Description));
    }
    OnClick("Window/Buttons/Great", [this] { Close(); });
    auto& buy = Owner().NeedChild("Window/Buttons/Buy").Need<PurchaseButton>();
    if (preset) buy.Sell(preset->ProductId);
    // A purchase that is pending or busy leaves the window open. Any other end closes it, a failed
    // one too.
    Life() += buy.ended.Connect([this](PurchaseStatus status) {
        if (status != PurchaseStatus::Pending && status != PurchaseStatus::Busy) Close();
    });
    ShowTexts(preset);
}

void SubscriptionWindow::ShowTexts(const IAPSettings* preset) {
    const auto held = preset ? Player().GetSubscription(preset->ProductId) : nullptr;
    // No subscription, or one that ran out, counts as 0 days. The cut at 0 matters below, where
    // any number but 0 means that it is running.
    const int daysLeft = held ? std::max(0, held->DaysLeft()) : 0;
    if (preset)
        SetText("Window/Body/Description",
                TextTemplate::Tpl(Translate("subscription_description"),
                                  {{"currency", StuffViewer::PrintMoney(preset->Money)},
                                   {"duration", std::to_string(preset->SubscriptionDuration)}}));
    const bool isRunning = daysLeft != 0;
    SetText("Window/Body/Annotation",
            Translate(isRunning ? "subscription_received_annotation" : "subscription_annotation"));
    Owner().NeedChild("Window/Body/Status").SetActive(isRunning);
    SetText("Window/Body/Status/Text", DaysLeftText(daysLeft));

    const int longest = ConstantsLoader::Instance().Get().MaxSubsDuration;
    // Days are sold if the sum stays within the limit. With a limit of 60 and a duration of 30, a
    // player with 30 days left can buy, as 60 is allowed; one with 31 can't.
    const bool canAdd = preset && daysLeft + preset->SubscriptionDuration <= longest;
    // One of the two buttons is shown and the other hidden, so the window is never without a
    // button. A missing preset leaves the one that closes.
    Owner().NeedChild("Window/Buttons/Buy").SetActive(canAdd);
    Owner().NeedChild("Window/Buttons/Great").SetActive(!canAdd);
    Owner().NeedChild("Window/Body/AddDays").SetActive(canAdd && isRunning);
}

SubscriptionRewardsWindow::Args SubscriptionRewardsWindow::ArgsOf(const SubscriptionState& state) {
    // Filled by position: three of the fields are plain day counts, and swapping two of them would
    // still compile.
    return {state.SubscriptionId, state.DaysUsed, state.DaysMissed(), state.DaysLeft()};
}

void SubscriptionRewardsWindow::SetArgs(const Args& args) {
    // The number is wrapped in rich text that gives it its own colour and a size of 34.
    const auto count = [](std::string_view key, int days, const char* color) {
        return Labelled(Translate(key), std::string("<color=") + color + "><size=34>" + std::to_string(days) +
                                            "</size></color>");
    };
    SetText("Window/Body/Status", count("subscription_days_used", args.daysUsed, "#8A3FC9") + "  /  " +
                                      count("subscription_days_missed", args.daysMissed, "#D64545"));
    SetText("Window/Body/DaysLeft", DaysLeftText(args.daysLeft));
    if (const IAPSettings* preset = FindIAPSettings(args.subscriptionId))
        SetText("Window/Body/Amount", StuffViewer::PrintMoney(preset->Money));
    // On the last day, with nothing left, the text about renewing takes the place of the usual
    // one.
    SetText("Window/Body/Description", Translate(args.daysLeft > 0 ? "subscription_after_reward_annotation"
                                                                   : "subscription_renew_annotation"));
    OnClick("Window/Buttons/Great", [this] { Close(); });
}

void OpenSubscription(int presetId, const ItemData* item) {
    if (!MayPurchase()) return;
    Service<IWindowManager>().Show<SubscriptionWindow>({presetId, item});
}

} // namespace Purrfold
