/*
 * Finds the game's read-only content by name in an ordered list of root folders and reads it
 * whole. The constructor fills that list; Find turns a name into a relative path and takes the
 * first root that holds a regular file there, so the order of the roots decides which copy wins.
 * LoadText builds on Find and gives a Failure when nothing is found or readable.
 */
#include "engine/files/Resources.h"

#include <cstdlib>
#include <fstream>
#include <sstream>

namespace Purrfold {

namespace fs = std::filesystem;

namespace {

fs::path ProgramFolder() {
    std::error_code failed;
    const fs::path program = fs::read_symlink("/proc/self/exe", failed);
    return failed ? fs::current_path() : program.parent_path();
}

// Names come from tables too: they never lead out of the roots.
std::optional<fs::path> RelativePath(std::string_view name, std::string_view ending) {
    std::string text(name);
    for (char& letter : text)
        if (letter == '\\') letter = '/';
    // With the ending "csv", Data\Levels\level_1\grid becomes Data/Levels/level_1/grid.csv; an
    // empty ending adds no dot.
    fs::path path(text + (ending.empty() ? "" : "." + std::string(ending)));
    if (path.is_absolute()) return std::nullopt;
    for (const auto& step : path)
        if (step == "..") return std::nullopt;
    return path;
}

} // namespace

Resources::Resources() {
    if (const char* chosen = std::getenv("PURRFOLD_CONTENT")) _roots.emplace_back(chosen);
    const fs::path program = ProgramFolder();
    // The build folder holds packed art, the source tree the tables; an installed game has both in one place.
    for (fs::path folder = program; folder != folder.root_path(); folder = folder.parent_path()) {
        // The walk goes from the program upwards, so the content nearest to it is searched first;
        // the root of the file system is left out.
        if (fs::exists(folder / "content")) _roots.push_back(folder / "content");
    }
    _roots.push_back(program.parent_path() / "share" / "purrfold");
}

std::optional<fs::path> Resources::Find(std::string_view name, std::string_view ending) const {
    const auto path = RelativePath(name, ending);
    if (!path) return std::nullopt;
    std::error_code ignored;
    for (const auto& root : _roots)
        if (fs::is_regular_file(root / *path, ignored)) return root / *path;
    return std::nullopt;
}

Result<std::string> Resources::LoadText(std::string_view name, std::string_view ending) const {
    if (const auto path = Find(name, ending)) {
        std::ifstream file(*path, std::ios::binary);
        std::ostringstream text;
        if (file && text << file.rdbuf()) return text.str();
        // Inserting an empty buffer sets the fail bit of the text stream, so an empty file lands
        // here and still has to count as read.
        if (file.eof() || fs::file_size(*path) == 0) return std::string();
        return Failure{path->string() + " cannot be read"};
    }
    std::string reason = "no \"" + std::string(name) + "." + std::string(ending) + "\" in";
    for (const auto& root : _roots)
        reason += "\n  " + root.string();
    return Failure{reason};
}

} // namespace Purrfold
