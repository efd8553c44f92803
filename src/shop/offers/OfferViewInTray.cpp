/*
 * Ties a tray icon to the offer or showcase it stands for: its picture, its tap, its countdown and
 * its removal. Both derived Init methods store their own typed pointer before they call the shared
 * Init, because the tap and the countdown set up there lead to the virtual Show and IsAwaited,
 * which read that pointer. When the time is up, the icon lingers while the store may still
 * deliver, then goes and has its state removed. A showcase also leaves as soon as a change of its
 * state shows it as bought.
 */
#include "shop/offers/OfferViewInTray.h"

#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/PresetsLoader.h"
#include "engine/draw/Sprites.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "framework/windows/WindowManager.h"
#include "shop/offers/OffersShowcaseWindow.h"
#include "shop/offers/SpecialOfferWindow.h"
#include "state/offers/OffersShowcaseState.h"
#include "state/offers/SpecialOfferState.h"
#include "state/outside/Purchases.h"
#include "ui/hud/HudButtons.h"
#include "ui/time/CountDown.h"

namespace Purrfold {

namespace {
// An offer that is null or has no preset counts as not awaited, as there is no store ID to ask
// about.
bool IsAwaited(const SpecialOfferData* offer) {
    const PresetData* preset = offer ? offer->Preset() : nullptr;
    return preset && Service<Purchases>().MayStillCome(preset->StoreID);
}
} // namespace

bool IsAwaited(const SpecialOfferState& offer) {
    return IsAwaited(offer.Proto());
}
// One awaited offer is enough to hold the whole showcase; an empty showcase is not awaited.
bool IsAwaited(const OffersShowcaseState& showcase) {
    return std::ranges::any_of(showcase.Offers(), [](const auto* offer) { return IsAwaited(offer); });
}

std::string OfferViewInTray::Key() const {
    const PresetData* preset = Preset();
    return preset ? preset->StoreID : "";
}

void OfferViewInTray::Init(std::shared_ptr<ISpecialOfferState> state, const Sprite* picture) {
    _state = std::move(state);
    Owner().NeedChild("Icon").Need<Image>().SetSprite(picture);
    Life() += Need<Button>().clicked.Connect([this] { Show(Opening::ByTap); });
    // One without an end stays, and counts nothing.
    if (const std::int64_t end = _state->EndTimestamp(); end > 0)
        Need<HudButton>().Timer().StartCount(ServerTime::FromUnixSeconds(end), [this] { OnExpire(); });
}

// Called by the countdown, then by itself once a second for as long as the purchase is awaited.
void OfferViewInTray::OnExpire() {
    if (IsAwaited()) {
        _waiting = Service<Scheduler>().After(RealSeconds{1}, [this] { OnExpire(); });
        return;
    }
    // Destroying the owner may take this component and its _state along, so the local copy keeps
    // the state alive for the last call.
    const auto state = _state;
    Owner().Destroy();
    state->ProceedRemove();
}

// ---- A special offer

void SpecialOffer::Init(std::shared_ptr<SpecialOfferState> state) {
    _offer = state;
    const SpecialOfferData* data = _offer->Proto();
    OfferViewInTray::Init(std::move(state), data ? data->Image.GetSprite() : nullptr);
}

const PresetData* SpecialOffer::Preset() const {
    const SpecialOfferData* data = _offer->Proto();
    return data ? data->Preset() : nullptr;
}

Window* SpecialOffer::Show(Opening how) {
    return ShowSpecialOfferChest(_offer, how);
}

bool SpecialOffer::IsAwaited() const {
    return Purrfold::IsAwaited(*_offer);
}

// ---- A showcase

void OffersShowcaseViewInTray::Init(std::shared_ptr<OffersShowcaseState> state) {
    _showcase = state;
    // Changes that leave the showcase unbought are ignored here. The pointer is copied before
    // Destroy for the same reason as in OnExpire.
    Life() += _showcase->StateChangedEvent.Connect([this](const OffersShowcaseState& changed) {
        if (!changed.IsBought()) return;
        const auto bought = _showcase;
        Owner().Destroy();
        bought->ProceedRemove();
    });
    const OffersShowcaseData* data = _showcase->Proto();
    OfferViewInTray::Init(std::move(state), data ? Service<Sprites>().Find(data->Image) : nullptr);
}

Window* OffersShowcaseViewInTray::Show(Opening how) {
    ShowOptions options;
    options.isUnique = how == Opening::Automatic;
    return Service<IWindowManager>().Show<OffersShowcaseWindow>({_showcase}, options);
}

bool OffersShowcaseViewInTray::IsAwaited() const {
    return Purrfold::IsAwaited(*_showcase);
}

} // namespace Purrfold
