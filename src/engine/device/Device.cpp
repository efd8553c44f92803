/*
 * Collects what the game knows about its machine once, when a Device is made, and starts programs
 * outside the game. The device's id is a digest of the machine's id, an id kept in the data folder
 * and that folder's real path; the user's id is derived from it in turn. OpenUrl and OpenFolder
 * check what they are given and then share OpenOutside, which doesn't wait for the program it
 * starts. RestartProgram works without a Device and replaces the running process.
 */
#include "engine/device/Device.h"

#include "engine/base/GameContext.h"
#include "engine/files/DataFolder.h"
#include "engine/files/Digests.h"
#include "engine/files/SafeFile.h"

#include <SDL.h>
#include <algorithm>
#include <cstdlib>
#include <random>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

extern char** environ;

namespace Purrfold {

namespace {

// Empty when the file cannot be read; a text without a line break is returned whole.
std::string FirstLine(const char* path) {
    const auto text = SafeFile(path).Read();
    return text ? text->substr(0, text->find('\n')) : std::string();
}

constexpr std::size_t idLength = 32;

// Drawn once for each data folder. What a stranger's folder has in its place is not read.
std::string FolderId() {
    const auto path = Service<DataFolder>() / "device-id";
    const SafeFile kept(path);
    if (std::error_code missing; !std::filesystem::is_symlink(path, missing)) {
        const auto id = kept.Read(idLength);
        // A file of another length or with other characters counts as none, and a new id is drawn
        // over it.
        if (id && id->size() == idLength && id->find_first_not_of("0123456789abcdef") == id->npos) return *id;
    }
    // If writing fails, the id still serves this run, but the next start finds none and draws
    // another.
    std::random_device random;
    const std::string id =
        Sha256(std::to_string(random()) + std::to_string(random()) + std::to_string(random()))
            .substr(0, idLength);
    (void)kept.Write(id);
    return id;
}

// One folder on one machine is one device, however it was named; its copy elsewhere is another.
// The system asks not to pass its own id on, so ours is only derived from it.
std::string MakeId() {
    std::error_code ignored;
    // Resolves links, so the same folder reached by two paths gives one id. Where that fails the
    // place is empty and the other parts still count.
    const std::string place = std::filesystem::canonical(Service<DataFolder>().Path(), ignored).string();
    return Sha256("purrfold " + FirstLine("/etc/machine-id") + " " + FolderId() + " " + place)
        .substr(0, idLength);
}

// "1B4E28BA-2FA1-11D2-883F-0016D3CCA427"
std::string UserIdOf(const std::string& deviceId) {
    std::string id = Sha256("android_" + deviceId).substr(0, 32);
    std::ranges::transform(id, id.begin(), [](unsigned char digit) { return char(std::toupper(digit)); });
    // From the back, so that each dash leaves the places before it where they were: the groups
    // come out as 8-4-4-4-12.
    for (const std::size_t place : {20u, 16u, 12u, 8u})
        id.insert(place, "-");
    return id;
}

std::string SystemName() {
    const auto about = SafeFile("/etc/os-release").Read();
    const std::string key = "PRETTY_NAME=\"";
    const auto at = about ? about->find(key) : std::string::npos;
    // Also taken when the value stands there without quotes, since the key includes the opening
    // one.
    if (at == std::string::npos) return SDL_GetPlatform();
    return about->substr(at + key.size(), about->find('"', at + key.size()) - at - key.size());
}

std::string Locale() {
    // In the order in which POSIX lets them override each other; an empty one counts as not set.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(name); value && *value) return value;
    return {};
}

std::string FindProgram(const std::string& name) {
    const char* path = std::getenv("PATH");
    std::string folders = path ? path : "/usr/bin:/bin";
    for (std::size_t at = 0; at <= folders.size();) {
        // Without a further colon the part reaches to the end, and `at` then lands one past the
        // size, which ends the loop.
        const std::size_t end = std::min(folders.find(':', at), folders.size());
        const std::string program = folders.substr(at, end - at) + "/" + name;
        if (::access(program.c_str(), X_OK) == 0) return program;
        at = end + 1;
    }
    return {};
}

} // namespace

std::string LanguageOfLocale(const std::string& locale) {
    constexpr std::pair<const char*, const char*> names[] = {
        {"ru", "Russian"},   {"en", "English"}, {"de", "German"},     {"fr", "French"},    {"es", "Spanish"},
        {"it", "Italian"},   {"ko", "Korean"},  {"pt", "Portuguese"}, {"ja", "Japanese"},  {"zh", "Chinese"},
        {"uk", "Ukrainian"}, {"pl", "Polish"},  {"tr", "Turkish"},    {"nl", "Dutch"},     {"cs", "Czech"},
        {"sv", "Swedish"},   {"da", "Danish"},  {"fi", "Finnish"},    {"nb", "Norwegian"}, {"C", "English"},
    };
    // "pt_BR.UTF-8" gives "pt", and "C.UTF-8" gives "C" and so English. An empty locale matches no
    // key and is "Unknown".
    const std::string code = locale.substr(0, locale.find_first_of("_-.@"));
    for (const auto& [key, name] : names)
        if (code == key) return name;
    return "Unknown";
}

// Needs the DataFolder service for the id. SDL's video must have been started as well, or the
// screen is taken to be 1280 by 720 at 96 dots per inch.
Device::Device() {
    _info.id = MakeId();
    _info.userId = UserIdOf(_info.id);
    _info.model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
    if (_info.model.empty()) _info.model = "Computer";
    _info.system = SystemName();
    _info.language = LanguageOfLocale(Locale());
    _info.appVersion = PURRFOLD_VERSION;
    SDL_DisplayMode screen{};
    const bool hasScreen = SDL_WasInit(SDL_INIT_VIDEO) && SDL_GetDesktopDisplayMode(0, &screen) == 0;
    _info.screenWidth = hasScreen ? screen.w : 1280;
    _info.screenHeight = hasScreen ? screen.h : 720;
    if (!hasScreen || SDL_GetDisplayDPI(0, &_info.dotsPerInch, nullptr, nullptr) != 0) _info.dotsPerInch = 96;
}

Result<Device::HasFailed> Device::OpenUrl(const std::string& url) const {
    // Without a colon `npos + 1` is 0, so the scheme is empty and the address is refused. Capitals
    // are too: "HTTP:" matches none.
    const std::string scheme = url.substr(0, url.find(':') + 1);
    // The cast keeps bytes from 0x80 up, as in UTF-8 letters, from counting as negative and so as
    // odd.
    const auto isOdd = [](char letter) { return static_cast<unsigned char>(letter) <= ' ' || letter == 127; };
    if ((scheme != "http:" && scheme != "https:" && scheme != "mailto:") ||
        std::any_of(url.begin(), url.end(), isOdd))
        return Failure{"\"" + url + "\" is no address that can be opened"};
    return OpenOutside(url);
}

Result<Device::HasFailed> Device::OpenFolder(const std::filesystem::path& folder) const {
    std::error_code missing;
    // A whole path is neither an option nor an address.
    const auto whole = std::filesystem::canonical(folder, missing);
    if (!std::filesystem::is_directory(whole, missing)) return Failure{folder.string() + " is no folder"};
    return OpenOutside(whole.string());
}

// Taken by value because the argument list needs characters that may be written to.
Result<Device::HasFailed> Device::OpenOutside(std::string address) {
    std::string program = FindProgram("xdg-open");
    if (program.empty()) return Failure{"this machine has no program that opens addresses"};
    char* const arguments[] = {program.data(), address.data(), nullptr};
    pid_t opener = 0;
    if (::posix_spawn(&opener, program.c_str(), nullptr, nullptr, arguments, environ) != 0)
        return Failure{program + " cannot be started"};
    // Some openers stay until the browser is closed.
    const auto hasFailed = std::make_shared<std::atomic<bool>>(false);
    // Waiting also clears the ended child away, so it doesn't stay as a zombie. The flag is shared
    // because the thread may outlive both the Device and the caller's copy.
    std::thread([opener, hasFailed] {
        int status = 0;
        if (::waitpid(opener, &status, 0) == opener && status != 0) *hasFailed = true;
    }).detach();
    return HasFailed(hasFailed);
}

void RestartProgram() {
    const auto line = SafeFile("/proc/self/cmdline").Read();
    if (!line) return;
    std::string joined = *line; // each argument ends with a zero
    std::vector<char*> arguments;
    // Each step goes to just behind the next zero: for "game" and "-x" that is 0, 5, then 8, which
    // is the size and ends the loop. The pointers lead into `joined`, so it must not change before
    // `execv`.
    for (std::size_t at = 0; at < joined.size(); at = joined.find('\0', at) + 1)
        arguments.push_back(&joined[at]);
    arguments.push_back(nullptr);
    ::execv("/proc/self/exe", arguments.data());
}

} // namespace Purrfold
