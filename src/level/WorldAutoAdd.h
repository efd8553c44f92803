// Gifts that arrive on their own, in waves, as long as the board is shown.
#pragma once

#include "engine/scene/Component.h"

namespace Purrfold {

struct AutoAddData;

class WorldAutoAdd final : public Component {
public:
    // The records are the level's, which outlive every board.
    void StartAutoAdd(const std::vector<AutoAddData>& autoAdds);

private:
    Task<> ProcessAutoAdd(const AutoAddData& autoAdd);
};

} // namespace Purrfold
