// A fair: several special offers side by side, each with its own purchase, for a while and perhaps only so
// many of them.
#pragma once

#include "framework/windows/Popup.h"
#include "state/offers/OffersShowcaseState.h"

#include <memory>

namespace Purrfold {

class OffersShowcaseWindow final : public Popup<OffersShowcaseWindow> {
public:
    static constexpr const char* Id = "OffersShowcaseWindow";
    struct Args {
        std::shared_ptr<OffersShowcaseState> state;
    };
    void SetArgs(const Args& args);

private:
    void SetLimit();
    void UpdateTimerPanel();
    void AddCards();
    void OnStateChanged();

    std::shared_ptr<OffersShowcaseState> _offersShowcaseState;
};

} // namespace Purrfold
