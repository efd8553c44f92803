// A data folder of its own for one test, gone afterwards.
#pragma once

#include "engine/base/GameContext.h"
#include "engine/files/DataFolder.h"

#include <cstdlib>
#include <filesystem>
#include <stdexcept>

namespace Purrfold {

class TestFolder {
public:
    TestFolder() {
        std::string name = std::filesystem::temp_directory_path() / "purrfold-XXXXXX";
        if (!::mkdtemp(name.data())) throw std::runtime_error("no temporary folder");
        path = name;
        if (GameContext::HasCurrent()) GameContext::Current().Bind(std::make_unique<DataFolder>(path));
    }
    ~TestFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    TestFolder(const TestFolder&) = delete;
    std::filesystem::path operator/(std::string_view name) const { return path / name; }

    std::filesystem::path path;
};

} // namespace Purrfold
