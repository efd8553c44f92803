// One thing that a helper merges, or will once it has learnt it. A tap forbids it, and allows it again.
#pragma once

#include "engine/scene/Component.h"
#include "state/entities/AutomergerState.h"

namespace Purrfold {

class AutomergerItemCard final : public Component {
public:
    enum class Ability { Now, Later };
    void UpdateView(std::shared_ptr<AutomergerState> automerger, const ItemData& item, Ability ability);

private:
    void OnButtonClick();
    void ShowCheck(bool isShown);

    std::shared_ptr<AutomergerState> _automerger;
    const ItemData* _item = nullptr;
};

} // namespace Purrfold
