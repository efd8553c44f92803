// A file that a crash or power cut leaves either old or new, never half written.
//
//     SafeFile(folder / "player.json").KeepPreviousAs(folder / "playerRESERVE.json").Write(text);
#pragma once

#include "engine/base/Result.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace Purrfold {

class SafeFile {
public:
    explicit SafeFile(std::filesystem::path path)
        : _path(std::move(path)) {}

    // Each write then leaves the version before it under this name.
    SafeFile& KeepPreviousAs(std::filesystem::path path) {
        _previous = std::move(path);
        return *this;
    }

    bool Exists() const;
    // Only of a plain file, and of one that is no larger than this; no honest save comes near it.
    Result<std::string> Read(std::size_t most = std::size_t(64) << 20) const;
    // Done means that it is on the disk.
    Result<Done> Write(std::string_view content) const;
    // Renames a file that makes no sense, so that it can still be looked into. Gives its new name.
    Result<std::filesystem::path> SetAside() const;

private:
    std::filesystem::path _path, _previous;
};

} // namespace Purrfold
