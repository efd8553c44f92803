// A data folder of its own for one test, gone afterwards.
#pragma once

#include "engine/base/GameContext.h"
#include "engine/files/DataFolder.h"

#include <cstdlib>
#include <filesystem>
#include <stdexcept>

namespace Purrfold {

// Inside a GameContext it also binds itself as the data folder, so it has to be built after the
// context and before the services that ask for a path.
class TestFolder {
public:
    TestFolder()
        : TestFolder(NewPlace()) {}
    // The place may exist already, but it is deleted at the end with everything in it, whoever
    // made it.
    explicit TestFolder(std::filesystem::path place)
        : path(std::move(place)) {
        std::filesystem::create_directories(path);
        if (!GameContext::HasCurrent()) return;
        // Services write as they end: the folder stays until they are gone.
        GameContext::Current().Bind(std::make_unique<std::shared_ptr<Removal>>(_removal));
        GameContext::Current().Bind(std::make_unique<DataFolder>(path));
    }
    TestFolder(const TestFolder&) = delete;
    std::filesystem::path operator/(std::string_view name) const { return path / name; }

    static std::filesystem::path NewPlace() {
        std::string name = std::filesystem::temp_directory_path() / "purrfold-XXXXXX";
        // mkdtemp replaces the X letters in the string itself and creates the folder, so two tests
        // never share one.
        if (!::mkdtemp(name.data())) throw std::runtime_error("no temporary folder");
        return name;
    }

    std::filesystem::path path;

private:
    // Deletes the folder when the last shared owner lets go. It must not be copied by value, since
    // the end of a copy would delete the folder early.
    struct Removal {
        std::filesystem::path path;
        ~Removal() {
            std::error_code ignored;
            std::filesystem::remove_all(path, ignored);
        }
    };
    // Declared after path, which it copies, and ready before the constructor's body binds it.
    std::shared_ptr<Removal> _removal = std::make_shared<Removal>(path);
};

} // namespace Purrfold
