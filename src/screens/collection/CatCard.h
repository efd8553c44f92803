// A cat or thing in the cats' book, with a button that merges it with its like.
#pragma once

#include "engine/scene/Component.h"

#include <functional>

namespace Purrfold {

struct CatEntry;

class CatCard final : public Component {
public:
    // `mergeSize` 0 shows no button.
    void Show(const CatEntry& entry, int mergeSize);
    void Welcome(); // it has just come of a merge

    std::function<void()> onMerge, onTap;
    void OnCreated() override;
};

// A family's tab.
class CatTab final : public Component {
public:
    std::function<void()> onTap;
    void OnCreated() override;
};

} // namespace Purrfold
