/*
 * Finds, checks and reads one JSON save. Read hands the text of the main file to a reader; when
 * that fails, the file is set aside and the reserve copy gets its turn. What went wrong goes to
 * the log, and the caller learns only whether the reader accepted a text.
 */
#include "state/save/SaveFile.h"

#include "engine/base/GameContext.h"
#include "engine/files/DataFolder.h"
#include "engine/files/SafeFile.h"

#include <algorithm>

namespace Purrfold {

namespace fs = std::filesystem;

// A folder that can't be made is logged, and its path is returned all the same.
fs::path GetSaveFolder() {
    const fs::path folder = Service<DataFolder>() / "Save";
    std::error_code failed;
    fs::create_directories(folder, failed);
    if (failed) LogError("[SaveFile] " + folder.string() + " cannot be made: " + failed.message());
    return folder;
}

bool IsPlainFileName(std::string_view name) {
    const auto isSpecial = [](char letter) {
        // The cast keeps letters beyond ASCII: where char is signed, the UTF-8 byte 0xC3 would be
        // -61 and count as a control character.
        return static_cast<unsigned char>(letter) < 0x20 || letter == '/' || letter == '\\' || letter == ':';
    };
    // Refusing a leading dot also rules out "." and "..".
    return !name.empty() && name.front() != '.' && std::none_of(name.begin(), name.end(), isSpecial);
}

SaveFile::SaveFile(std::string name)
    : _name(std::move(name)) {
    if (!IsPlainFileName(_name))
        throw std::invalid_argument("[SaveFile] \"" + _name + "\" is no name for a save");
}

fs::path SaveFile::Path() const {
    return GetSaveFolder() / Name();
}
// "player" gives "playerRESERVE.json", which must match ReserveName in SaveFolder.cpp.
fs::path SaveFile::ReservePath() const {
    return GetSaveFolder() / (_name + std::string(RESERVE_POSTFIX) + std::string(JSON_EXTENSION));
}

bool SaveFile::Exists() const {
    return SafeFile(Path()).Exists();
}

bool SaveFile::HasReserve() const {
    return SafeFile(ReservePath()).Exists();
}

void SaveFile::SetAside() const {
    const auto aside = SafeFile(Path()).SetAside();
    if (aside)
        LogWarning("[SaveFile] the broken save is kept as " + aside->string());
    else
        LogError("[SaveFile] " + aside.Reason());
}

void SaveFile::Read(const Reader& read) const {
    const auto tryFile = [&](const fs::path& path) {
        const auto text = SafeFile(path).Read();
        if (!text) {
            LogError("Can't load: " + text.Reason());
            return false;
        }
        if (text->empty()) {
            LogError("Save with name '" + path.string() + "' is null or empty");
            return false;
        }
        // May run a second time with the reserve copy, so the reader has to start afresh; Load
        // does so by calling begin again.
        const auto done = read(*text);
        if (!done) LogError("Can't load: " + path.string() + ": " + done.Reason());
        return bool(done);
    };

    if (Exists()) {
        if (tryFile(Path())) return;
        SetAside(); // before the next save would make it the reserve copy
    } else {
        LogInfo("Save with name '" + Path().string() + "' doesn't exist");
    }
    // Also without a main file: the game may have ended just after setting a broken one aside.
    if (HasReserve() && tryFile(ReservePath()))
        LogWarning("[SaveFile] " + ReservePath().string() + " was loaded instead");
}

} // namespace Purrfold
