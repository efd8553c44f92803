// The offer tray beside the board: an icon for each special offer and each showcase that the player holds. It
// opens one offer by itself when the player comes home, each at most once in a run of the game, and never on
// an island in play.
#pragma once

#include "shop/offers/OfferViewInTray.h"

namespace Purrfold {

class SpecialOfferGrid final : public Component {
public:
    void OnStarted() override;

private:
    void FollowChanges();
    OfferViewInTray& AddIcon(std::shared_ptr<SpecialOfferState> offer);
    OfferViewInTray& AddIcon(std::shared_ptr<OffersShowcaseState> showcase);
    template <class Icon, class State> Icon& MakeIcon(std::shared_ptr<State> state);
    void RemoveIcon(const ISpecialOfferState& state);
    void OpenOne() const;
    static void Open(OfferViewInTray& icon);
};

void AddOfferTray();

} // namespace Purrfold
