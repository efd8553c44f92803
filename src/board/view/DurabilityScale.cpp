/*
 * Shows an item's durability as the fullness of its ItemView, and eases to the new value when the
 * durability changes.
 */
#include "board/view/DurabilityScale.h"

#include "board/view/ItemView.h"
#include "data/catalogue/ItemData.h"
#include "engine/motion/Tween.h"
#include "framework/observe/Subscriptions.h"
#include "state/entities/ItemState.h"

namespace Purrfold {

float DurabilityScale::ScaleOf(const ItemState& item) const {
    const int most = item.GetProto()->Durability;
    // With 3 of 6 left and the default limits, the result is 0.75. Items without a durability
    // count as untouched.
    const float left = most > 0 ? float(item.Durability()) / float(most) : 1;
    return MinScaleValue + (MaxScaleValue - MinScaleValue) * left;
}

void DurabilityScale::Init(const std::shared_ptr<ItemState>& item) {
    Need<ItemView>().fullness = ScaleOf(*item);
    Subscribe(*item, *this, ItemState::DurabilityProperty, [this, &state = *item](ISubscription&) {
        auto& view = Need<ItemView>();
        // Starts from what is shown now, so a change during a running tween makes no jump.
        const float from = view.fullness, to = ScaleOf(state);
        Tween::Make(Owner(), 0.5f, [&view, from, to](float part) {
            view.fullness = from + (to - from) * part;
        }).With(Ease::OutBack);
    });
}

} // namespace Purrfold
