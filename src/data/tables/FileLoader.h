// Fetches the text of a table by its name, such as `Data\items`.
#pragma once

#include <string>
#include <string_view>

namespace Purrfold {

class FileLoader {
public:
    // Throws "No resource with path ... exists".
    static std::string Load(std::string_view name, std::string_view ending = "csv");
    static bool Exists(std::string_view name, std::string_view ending = "csv");
};

} // namespace Purrfold
