/*
 * Fills two popups from an event's catalogue data. The first announces an event and counts down to
 * its start; running out closes it with Ok, and the subscription to its own closing turns that
 * result into the report. The second compares the player's cat power with what the event wants
 * and, depending on its template, either sells the preset or has just an Ok button. Both throw
 * when the event or its catalogue data is absent, so callers must check before opening them.
 */
#include "liveops/events/EventAnnounceWindow.h"

#include "data/catalogue/PresetsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/time/CloseAt.h"
#include "ui/time/CountDown.h"

namespace Purrfold {

void EventAnnounceWindow::SetArgs(const Args& args) {
    if (!args.event || !args.event->Proto()) throw std::invalid_argument("an event is announced, or nothing");
    _args = args;
    const EventData& event = *args.event->Proto();
    SetText("Window/Title/Text", Translate(event.Name + "_title"));
    SetText("Window/Body/Soon/Text", Translate(event.Name + "_announce_desc_title"));
    SetText("Window/Body/Description", Translate(event.Name + "_announce_desc"));
    Owner().NeedChild("Window/Body/Frame/Scene").Need<Image>().SetSprite(event.AnnounceImage.GetSprite());
    Owner().NeedChild("Window/Body/Prize").Need<Image>().SetSprite(event.MainRewardImage.GetSprite());
    // When the count ends, the window closes itself with Ok; the subscription below reads that
    // result as "has begun".
    Owner().NeedChild("Window/Body/Time/Text").Need<CountDown>().StartCount(event.StartDate, [this] {
        CloseWith(DialogButtonType::Ok);
    });
    Life() += CloseWindowStream().Subscribe([this](const WindowResult& result) {
        // Closing without a result counts as None, so the Close button is reported as "close" and
        // the end of the countdown as "button".
        const bool hasBegun = result.ValueOr(DialogButtonType::None) == DialogButtonType::Ok;
        Service<IGameLogging>().OnUpcomingEventWindow({_args.event->Name, WorldEvent::NameOf(_args.openedBy),
                                                       hasBegun ? "button" : "close", _stay.Seconds()});
    });
    OnClick("Window/Buttons/Close", [this] { Close(); });
}

void EventAnnounceWindow::OnFocus(bool hasFocus) {
    if (hasFocus) _stay.Begin();
}

void EventCatPowerWindow::SetArgs(const Args& args) {
    if (!args.event || !args.event->Proto()) throw std::invalid_argument("an event asks for cat power");
    const EventData& event = *args.event->Proto();
    const int power = Player().CatPower();
    SetText("Window/Title/Text", Translate(event.Name + "_title"));
    SetText("Window/Body/Bar/Text",
            Translate("cat_power") + " " + std::to_string(power) + "/" + std::to_string(event.CatPower));
    // The bar takes a share from 0 to 1: 30 of 40 gives 0.75, and 50 of 40 is held at 1. An event
    // that asks for 0 shows a full bar, which also avoids a division by zero.
    Owner()
        .NeedChild("Window/Body/Bar")
        .Need<ProgressBar>()
        .SetValue(event.CatPower > 0 ? std::min(1.f, float(power) / float(event.CatPower)) : 1);
    // The template decides: with a Buy button the window sells, without one it must have Ok.
    if (Object* buy = Owner().Child("Window/Buttons/Buy")) {
        auto& button = buy->Need<PurchaseButton>();
        if (const PresetData* preset = event.Preset()) button.Sell(preset->StoreID);
        CloseAt(*this, event.EndDate);
        Life() += button.ended.Connect([this](PurchaseStatus status) {
            // Pending and Busy leave the window open; every other status closes it, whether or not
            // something was bought.
            if (status != PurchaseStatus::Pending && status != PurchaseStatus::Busy) Close();
        });
    } else {
        OnClick("Window/Buttons/Ok", [this] { Close(); });
    }
}

} // namespace Purrfold
