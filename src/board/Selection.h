// What the player looks at: an item, a cat or a helper. The information panel follows it.
#pragma once

#include "board/BoardItem.h"
#include "engine/base/Signal.h"

#include <variant>

namespace Purrfold {

struct AutomergerState;
struct CatState;

class Selection {
public:
    using Thing =
        std::variant<std::monostate, ItemId, std::shared_ptr<CatState>, std::shared_ptr<AutomergerState>>;

    Signal<> Changed; // also when the same is chosen again

    const Thing& Get() const { return _thing; }
    ItemId Item() const {
        const ItemId* item = std::get_if<ItemId>(&_thing);
        return item ? *item : ItemId::None;
    }
    void Select(Thing thing) {
        _thing = std::move(thing);
        Changed();
    }
    void Clear() { Select({}); }
    // When this is what is shown.
    void Clear(const Thing& thing) {
        if (_thing == thing) Clear();
    }

private:
    Thing _thing;
};

} // namespace Purrfold
