// What cats gather from shrinks as they do, and grows again with its rest.
#pragma once

#include "engine/scene/Component.h"

#include <memory>

namespace Purrfold {

struct ItemState;

class DurabilityScale final : public Component {
public:
    float MinScaleValue = 0.5f, MaxScaleValue = 1; // with nothing left, and untouched

    void Init(const std::shared_ptr<ItemState>& item);

private:
    float ScaleOf(const ItemState& item) const;
};

} // namespace Purrfold
