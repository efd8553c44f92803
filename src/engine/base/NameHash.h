// Lets maps by std::string be asked with any text, without copying it.
#pragma once

#include <functional>
#include <string_view>

namespace Purrfold {

struct NameHash : std::hash<std::string_view> {
    using is_transparent = void;
};

} // namespace Purrfold
