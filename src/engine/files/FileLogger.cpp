/*
 * Starts a new log file for each run, keeps the one before, and then writes what the LogHub
 * reports. Each line gets a time and a type, passes through WithoutSecrets and is flushed. That
 * filter goes through the text word by word and masks a word for its own look or for the word that
 * stands before it.
 */
#include "engine/files/FileLogger.h"

#include "engine/base/GameContext.h"
#include "engine/files/DataFolder.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <filesystem>

namespace Purrfold {

namespace fs = std::filesystem;

namespace {

const char* ToFriendlyString(LogType type) {
    switch (type) {
    case LogType::Error:
        return "<Error>";
    case LogType::Assert:
        return "<Assert>";
    case LogType::Warning:
        return "<Warning>";
    case LogType::Log:
        return "<Log>";
    case LogType::Exception:
        return "<Exception>";
    }
    return "<Unknown>";
}

// What tokens, receipts and mail addresses are made of.
bool IsWordLetter(char letter) {
    // The cast matters: std::isalnum is undefined for a negative char, which bytes beyond ASCII
    // can be.
    return std::isalnum(static_cast<unsigned char>(letter)) ||
           std::string_view("+-_.@=%~").find(letter) != std::string_view::npos;
}

// Long words of letters and digits that nobody would write.
bool LooksSecret(std::string_view word) {
    constexpr std::size_t longest = 32;
    const auto at = word.find('@');
    // Something must stand before the @ and a dot after it, so "@2.x" is not taken for an address.
    if (at != word.npos && at > 0 && word.find('.', at) != word.npos) return true;
    // Without an @, a word needs 32 letters or more and both a digit and a letter. A long word of
    // letters alone stays readable.
    return word.size() >= longest &&
           std::ranges::any_of(word, [](unsigned char letter) { return std::isdigit(letter) != 0; }) &&
           std::ranges::any_of(word, [](unsigned char letter) { return std::isalpha(letter) != 0; });
}

// The word after one of these is a secret, however it looks.
bool AnnouncesSecret(std::string word) {
    std::ranges::transform(word, word.begin(),
                           [](unsigned char letter) { return char(std::tolower(letter)); });
    // Only the end has to match, so "accessToken" announces a secret too.
    for (const char* name : {"token", "password", "receipt", "signature", "bearer", "secret"})
        if (word.ends_with(name)) return true;
    return false;
}

} // namespace

// Copies the text in runs of word letters and single other characters. In "token: abc" the first
// word sets `isAnnounced`, the colon and the space keep it, and "abc" becomes "***". In "the token
// was refused" no mark stands before "was", so it is copied and the announcement ends there.
std::string WithoutSecrets(const std::string& text) {
    std::string safe;
    bool isAnnounced = false;
    for (std::size_t at = 0; at < text.size();) {
        const auto letter = text.begin() + std::ptrdiff_t(at);
        const auto end = std::find_if_not(letter, text.end(), IsWordLetter);
        if (end == letter) {
            safe += *letter;
            // "token: x", "token":"x", "Bearer x"; not "the token was refused"
            isAnnounced &= std::string_view("\":' ").find(*letter) != std::string_view::npos;
            ++at;
            continue;
        }
        const std::string word(letter, end);
        at += word.size();
        // This looks at what was already copied. "earer " fits "Bearer " and "bearer " alike.
        const bool hasMark =
            safe.ends_with(":") || safe.ends_with(": ") || safe.ends_with("\"") || safe.ends_with("earer ");
        // The equals sign is a word letter, so "token=abc" arrives as one word. It becomes
        // "token=***", while "page=2" stays whole.
        const auto equals = word.find('=');
        if (equals != word.npos && AnnouncesSecret(word.substr(0, equals)))
            safe += word.substr(0, equals + 1) + "***";
        else
            safe += (isAnnounced && hasMark) || LooksSecret(word) ? "***" : word;
        isAnnounced = AnnouncesSecret(word);
    }
    return safe;
}

FileLogger::FileLogger() {
    const fs::path folder = Service<DataFolder>() / FOLDER_NAME;
    std::error_code ignored;
    fs::create_directories(folder, ignored);
    // This replaces the log of two runs ago. On a first run there is nothing to rename, and the
    // error is ignored.
    fs::rename(folder / LOG_FILE_NAME, folder / LOG_PREVIOUS_FILE_NAME, ignored);
    // Needed when the rename failed: "wx" refuses a file that is already there.
    fs::remove(folder / LOG_FILE_NAME, ignored);
    _file.reset(std::fopen((folder / LOG_FILE_NAME).c_str(), "wx")); // a new one: never where a link leads
    if (!_file) {
        LogWarning("[FileLogger] no log file can be written in " + folder.string());
        return;
    }
    // Reached only with an open file, so WriteToFile can rely on `_file`. Since `_listening` is
    // declared after `_file`, it is destroyed first, while the file is still open.
    _listening = Service<LogHub>().Listen([this](const LogLine& line) { WriteToFile(line); });
}

void FileLogger::WriteToFile(const LogLine& line) {
    using namespace std::chrono;
    // The clock counts in UTC, so what is left after whole days is the UTC time of day, not the
    // player's local time.
    const auto now = floor<milliseconds>(system_clock::now());
    const hh_mm_ss time(now - floor<days>(now));
    std::fprintf(_file.get(), "%02d:%02d:%02d.%03d %s %s\n", int(time.hours().count()),
                 int(time.minutes().count()), int(time.seconds().count()), int(time.subseconds().count()),
                 ToFriendlyString(line.type), WithoutSecrets(line.message).c_str());
    std::fflush(_file.get()); // a crash loses the line that is being written, at most
}

} // namespace Purrfold
