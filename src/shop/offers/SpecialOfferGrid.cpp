/*
 * Keeps the tray's icons in line with the offers and showcases in the player's state, and picks
 * which of them opens by itself. At the start it clears out what is over, adds icons for the rest,
 * begins to follow changes and then opens at most one. Offers that arrive later get an icon at
 * once and open if the player is at home. Automatic openings go through News, and a set of keys
 * shared by the whole run keeps an offer from opening by itself again.
 */
#include "shop/offers/SpecialOfferGrid.h"

#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "state/offers/OffersShowcaseStateList.h"
#include "state/offers/SpecialOfferStateList.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/News.h"
#include "ui/hud/HudButtons.h"

#include <set>

namespace Purrfold {

namespace {

// Held as a service and not in the grid, so that a tray built later in the same run finds the keys
// of the earlier one.
struct OpenedOffers {
    std::set<std::string> keys; // of this run
};

bool WasBought(const SpecialOfferState& offer) {
    const auto& bought = Player().AlreadyGivenSpecialOfferNames;
    return std::ranges::find(bought, offer.Name) != bought.end();
}

// On an island in play nothing may come between the player and his merges.
bool IsAtHome() {
    const auto& location = Service<Location>();
    return location.IsSpecialLevel() || location.IsEvent();
}

} // namespace

void SpecialOfferGrid::OnStarted() {
    PlayerJState& player = Player();
    player.SpecialOfferChainGiveReward();
    const auto offers = player.SpecialOffers->Items(); // copies: those that are over go
    for (const auto& offer : offers) {
        // The order of the cases matters: a bought or unknown offer is just taken off the list,
        // before its end or its contents are looked at. An expired offer, or one that sells what
        // the player owns, goes through ProceedRemove, but keeps its icon while the store may
        // still deliver it.
        if (WasBought(*offer) || !offer->Proto())
            player.SpecialOffers->Remove(offer); // given once more after its bonus, or not offered any more
        else if ((offer->IsExpired() || offer->SellsWhatHeOwns()) && !IsAwaited(*offer))
            offer->ProceedRemove();
        else
            AddIcon(offer);
    }
    const auto showcases = player.OffersShowcaseStates->Items();
    for (const auto& showcase : showcases) {
        // A bought showcase is over even if a purchase is still awaited; only an expired one waits
        // for the store.
        const bool isOver = showcase->IsBought() || (showcase->IsExpired() && !IsAwaited(*showcase));
        if (isOver || !showcase->Proto())
            showcase->ProceedRemove();
        else
            AddIcon(showcase);
    }
    // Following starts after the clearing above, so the removals there don't reach these handlers,
    // and the icons added so far are left to OpenOne.
    FollowChanges();
    OpenOne();
}

void SpecialOfferGrid::FollowChanges() {
    PlayerJState& player = Player();
    // Generic, because it serves both kinds of state; the overloads of AddIcon choose the icon.
    // Away from home the icon is added without opening.
    const auto welcome = [this](const auto& state) {
        OfferViewInTray& icon = AddIcon(state);
        if (IsAtHome()) Open(icon);
    };
    Life() += player.SpecialOffers->AddEvent.Connect([welcome](const auto& offer) {
        if (!WasBought(*offer)) welcome(offer);
    });
    // Showcases need no such handler here, as their icons destroy themselves when bought or
    // expired.
    Life() += player.SpecialOffers->RemoveEvent.Connect([this](const auto& offer) { RemoveIcon(*offer); });
    Life() += player.OffersShowcaseStates->AddEvent.Connect(welcome);
}

template <class Icon, class State> Icon& SpecialOfferGrid::MakeIcon(std::shared_ptr<State> state) {
    Object& button = Service<Templates>().Instantiate("Hud/Button", &Owner());
    button.name = state->Name;
    auto& plain = button.Need<HudButton>();
    plain.SetText("");
    plain.SetBadge("");
    Icon& icon = button.Add<Icon>();
    // Init must come before Key() below, since a special offer reads its preset through the
    // pointer that Init stores. The name was taken from the state earlier because the state is
    // moved away here.
    icon.Init(std::move(state));
    // What he has looked at need not open by itself.
    icon.Life() += button.Need<Button>().clicked.Connect(
        [key = icon.Key()] { Service<OpenedOffers>().keys.insert(key); });
    button.SetActive(Player().IsCampEnabled); // who is new here has come to play
    return icon;
}
OfferViewInTray& SpecialOfferGrid::AddIcon(std::shared_ptr<SpecialOfferState> offer) {
    return MakeIcon<SpecialOffer>(std::move(offer));
}
OfferViewInTray& SpecialOfferGrid::AddIcon(std::shared_ptr<OffersShowcaseState> showcase) {
    return MakeIcon<OffersShowcaseViewInTray>(std::move(showcase));
}

// Compares addresses, so it finds the icon of this very state and not of another with the same
// name. The icons are collected first, so destroying one doesn't disturb the loop.
void SpecialOfferGrid::RemoveIcon(const ISpecialOfferState& state) {
    std::vector<OfferViewInTray*> icons;
    Owner().CollectInChildren(icons);
    for (OfferViewInTray* icon : icons)
        if (&icon->State() == &state) icon->Owner().Destroy();
}

// The one that has waited longest; in the camp a dated one that came later is more urgent.
void SpecialOfferGrid::OpenOne() const {
    if (!IsAtHome()) return;
    std::vector<OfferViewInTray*> icons;
    Owner().CollectInChildren(icons);
    OfferViewInTray *oldest = nullptr, *dated = nullptr;
    for (OfferViewInTray* icon : icons) {
        if (Service<OpenedOffers>().keys.contains(icon->Key())) continue;
        if (!oldest || icon->State().CreateTime < oldest->State().CreateTime) oldest = icon;
        if (icon->State().IsInActivePeriod()) dated = icon;
    }
    // Any icon that sets dated has set oldest just before, so oldest is not null here. In the
    // camp, with the oldest created at 100 and a dated one at 200, the dated one opens; elsewhere
    // the oldest does. Among several dated ones the last in the tray counts.
    const bool isDatedFirst =
        dated && Service<Location>().IsCamp() && dated->State().CreateTime > oldest->State().CreateTime;
    if (oldest) Open(isDatedFirst ? *dated : *oldest);
}

void SpecialOfferGrid::Open(OfferViewInTray& icon) {
    if (Service<OpenedOffers>().keys.contains(icon.Key())) return;
    // The check is repeated when the news gets its turn: by then the icon may be gone, or the
    // player may have tapped it. insert().second is true only for a new key, which is thus marked
    // before Show is called, even if no window opens.
    Service<News>().Tell("offer", News::Rank::Offer, [icon = Ref(icon)]() -> Window* {
        const bool isNew = icon && Service<OpenedOffers>().keys.insert(icon->Key()).second;
        return isNew ? icon->Show(Opening::Automatic) : nullptr;
    });
}

void AddOfferTray() {
    constexpr int belowTheChests = 60;
    AddHudPart(HudPlace::Offers, belowTheChests, [](Object& place) {
        Service<Templates>().Instantiate("Offers/Tray", &place).Add<SpecialOfferGrid>();
    });
}

} // namespace Purrfold
