#include "data/tables/FileLoader.h"

#include "engine/base/GameContext.h"
#include "engine/files/Resources.h"

namespace Purrfold {

std::string FileLoader::Load(std::string_view name, std::string_view ending) {
    const auto& resources = Service<Resources>();
    if (!resources.Exists(name, ending))
        throw std::runtime_error("No resource with path " + std::string(name) + " exists");
    auto text = resources.LoadText(name, ending);
    if (!text) throw std::runtime_error(text.Reason());
    // Some editors put a byte order mark first, which is no part of the table.
    if (text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
    return std::move(*text);
}

bool FileLoader::Exists(std::string_view name, std::string_view ending) {
    return Service<Resources>().Exists(name, ending);
}

} // namespace Purrfold
