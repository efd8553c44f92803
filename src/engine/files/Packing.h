// Zip archives and gzip, in memory and on disk. What is unpacked may come from outside: it cannot grow past
// a limit, nor leave its folder.
#pragma once

#include "engine/base/Result.h"

#include <cstddef>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

struct PackedFile {
    std::string name; // with slashes between folders
    std::string content;
    bool operator==(const PackedFile&) const = default;
};

// The most bytes that unpacking may give, all files together.
struct UnpackLimit {
    std::size_t bytes = std::size_t(256) << 20;
};

Result<std::string> Zip(const std::vector<PackedFile>& files);
Result<std::vector<PackedFile>> Unzip(std::string_view archive, UnpackLimit limit = {});

// Writes nothing unless the whole archive is sound.
Result<Done> UnzipInto(const std::filesystem::path& archive, const std::filesystem::path& folder,
                       UnpackLimit limit = {});

std::string Gzip(std::string_view data);
Result<std::string> Gunzip(std::string_view data, UnpackLimit limit = {});

} // namespace Purrfold
