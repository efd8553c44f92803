/*
 * Fills the showcase window from its state and keeps it in step with purchases. SetArgs writes the
 * title, the limit and the timer, adds a card for each offer that isn't sold out, and then listens
 * for changes of the state. Every such change refreshes the limit and either closes the window or
 * updates the cards that are left. The countdown closes the window too.
 */
#include "shop/offers/OffersShowcaseWindow.h"

#include "data/catalogue/OfferLoaders.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/draw/Sprites.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Image.h"
#include "shop/offers/OffersShowcaseWindowItem.h"
#include "state/outside/Reporting.h"
#include "ui/time/CountDown.h"

namespace Purrfold {

void OffersShowcaseWindow::SetArgs(const Args& args) {
    _offersShowcaseState = args.state;
    const OffersShowcaseData* data = _offersShowcaseState->Proto();
    // The other methods use Proto() without a check of their own, so a showcase without data has
    // to be turned away here, before anything is filled in.
    if (!data) throw std::invalid_argument("[OffersShowcaseWindow] there is no " + args.state->Name);
    SetText("Window/Title/Text", Translate(data->Title));
    if (!data->ViewBgSpriteName.empty())
        Owner().NeedChild("Window").Need<Image>().SetSprite(Service<Sprites>().Find(data->ViewBgSpriteName));
    SetLimit();
    UpdateTimerPanel();
    AddCards();
    Life() += _offersShowcaseState->StateChangedEvent.Connect(
        [this](const OffersShowcaseState&) { OnStateChanged(); });
    Service<IGameLogging>().OnOffersShowcase(data->Id);
}

// The number left is the showcase's limit less all purchases made in it: with a limit of 5 and 2
// bought, the label says 3. Below 2 the sentence about a single offer replaces the number. A limit
// of 0 or less hides the label.
void OffersShowcaseWindow::SetLimit() {
    const int limit = _offersShowcaseState->Proto()->AvailPurcahessCount;
    const int left = limit - _offersShowcaseState->TotalPurchasesCountInShowcase;
    Owner().NeedChild("Window/Limit").SetActive(limit > 0 && left >= 0);
    SetText("Window/Limit/Text", left < 2 ? Translate("only_one_offer_can_be_bought")
                                          : Labelled(Translate("limit"), std::to_string(left)));
}

void OffersShowcaseWindow::UpdateTimerPanel() {
    Object& panel = Owner().NeedChild("Window/Timer");
    const std::int64_t end = _offersShowcaseState->EndTimestamp();
    panel.SetActive(end > 0);
    if (end > 0)
        panel.NeedChild("Text").Need<CountDown>().StartCount(ServerTime::FromUnixSeconds(end),
                                                             [this] { Close(); });
}

void OffersShowcaseWindow::AddCards() {
    Object& content = Owner().NeedChild("Window/Body/Content");
    for (const OffersShowcaseItemData& item : GetOffers(*_offersShowcaseState))
        if (!item.IsSoldOut())
            Service<Templates>().Make<OffersShowcaseWindowItem>("Offers/Card", &content).Show(item);
    // Shrinks the row when the cards are wider than the room, and never enlarges it. Three cards
    // need 948, so a room of 790 gives a scale of about 0.83. Counting at least one card avoids a
    // division by zero when there are none.
    const float room = Area::Of(content).Size().x;
    constexpr float widthOfOne = 316;
    const auto count = float(std::max<std::size_t>(1, content.Children().size()));
    content.SetScale(std::min(1.f, room / (widthOfOne * count)));
}

void OffersShowcaseWindow::OnStateChanged() {
    SetLimit();
    std::vector<OffersShowcaseWindowItem*> cards;
    Owner().NeedChild("Window/Body/Content").CollectInChildren(cards);
    const auto isSoldOut = [](const OffersShowcaseWindowItem* card) { return card->Data().IsSoldOut(); };
    // With no cards at all, all_of is true as well, so an empty window also closes.
    if (_offersShowcaseState->IsBought() || std::ranges::all_of(cards, isSoldOut)) {
        Close();
        return;
    }
    for (OffersShowcaseWindowItem* card : cards)
        if (isSoldOut(card))
            card->Owner().Destroy();
        else
            card->ValidateData();
}

} // namespace Purrfold
