#include "device/support/BugReport.h"

#include "data/catalogue/GameConfig.h"
#include "engine/base/Random.h"
#include "engine/device/Device.h"
#include "engine/files/DataFolder.h"
#include "engine/files/Packing.h"
#include "engine/files/SafeFile.h"
#include "engine/platform/Screenshot.h"
#include "state/outside/SocialLogin.h"

#include <regex>

namespace Purrfold {

namespace {

namespace fs = std::filesystem;

// Needed for the moment only: it may show what the player wouldn't leave lying about.
struct PassingFile {
    fs::path path;
    explicit PassingFile(const char* name)
        : path(Service<DataFolder>() / name) {
        Remove();
    }
    ~PassingFile() { Remove(); }
    PassingFile(const PassingFile&) = delete;
    PassingFile& operator=(const PassingFile&) = delete;
    void Remove() const {
        std::error_code ignored;
        fs::remove(path, ignored);
    }
};

std::string RandomLetters(int count) {
    constexpr std::string_view letters = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    std::string text;
    for (; count > 0; --count)
        text += letters[std::size_t(Service<Random>().Range(0, int(letters.size())))];
    return text;
}

HttpRequest MakeRequest(const BugReport& report) {
    constexpr const char* plain = "text/plain; encoding=utf-8";
    const DeviceInfo& device = Service<Device>().Info();
    std::vector<HttpPart> parts{
        {.name = "e-mail", .content = report.email, .contentType = plain},
        {.name = "message",
         .content = report.message + "\n--- Automatically attached debug information ---\n" +
                    "System device model: " + device.model + "\n",
         .contentType = plain},
        {.name = "topic", .content = std::to_string(report.topic), .contentType = plain}};
    for (const auto& [name, content] :
         {std::pair("snapshot", &report.snapshot), std::pair("archive", &report.archive)})
        if (!content->empty())
            parts.push_back({.name = name,
                             .content = *content,
                             .fileName = "file.dat",
                             .contentType = "application/octet-stream"});
    const GameConfig& config = GameConfig::Instance();
    HttpRequest request =
        HttpRequest::PostParts(LocalSupport::IsUsed() ? LocalSupport::Url : config.SupportUrl, parts);
    if (const auto token = Service<ISocialLogin>().Token()) return request.With("Token", UrlEncode(token->text));
    const std::string password =
        MixWithPhrase(device.id, config.SupportPhrase) + RandomLetters(Service<Random>().Range(2, 10));
    request.With("Login", UrlEncode(device.id)).With("Password", UrlEncode(password));
    return request;
}

} // namespace

std::string MixWithPhrase(std::string text, std::string_view phrase) {
    for (std::size_t i = 0; i < text.size() && !phrase.empty(); ++i)
        text[i] = char(text[i] ^ phrase[i % phrase.size()]);
    return text;
}

bool HasEmailAddress(const std::string& text) {
    static const std::regex address(
        R"re((?:[a-z0-9!#$%&'*+/=?^_`{|}~-]|"(?:[^"\\\r\n]|\\.)*")@)re"
        R"re((?:[a-z0-9](?:[a-z0-9-]*[a-z0-9])?\.[a-z0-9]|\[(?:[0-9]{1,3}\.){3}[0-9]{1,3}\]))re");
    return std::regex_search(text, address);
}

Result<std::string> MakeSnapshot() {
    const PassingFile file("snapshot.jpg");
    constexpr int quality = 75;
    if (!SaveJpeg(TakeScreenshot(), file.path.string(), quality)) return Failure{"no picture could be taken"};
    return SafeFile(file.path).Read();
}

Result<std::string> MakeSaveArchive() {
    const PassingFile file("archive.zip");
    const fs::path saves = Service<DataFolder>() / "Save";
    if (!fs::is_directory(saves)) return Failure{"there is no save"};
    if (const auto packed = ZipFolder(saves, file.path); !packed) {
        LogError("Failed to create archive with error: " + packed.Reason());
        return Failure{packed.Reason()};
    }
    return SafeFile(file.path).Read();
}

Task<Result<Done>> SendBugReport(BugReport report) {
    const HttpCall call = Service<HttpClient>().Send(MakeRequest(report));
    const HttpResponse answer = co_await call;
    std::string error;
    if (answer.outcome == HttpOutcome::ConnectionError || answer.outcome == HttpOutcome::DataProcessingError)
        error = answer.error;
    else if (answer.status != 200)
        error = "response code " + std::to_string(answer.status);
    else
        co_return Done{};
    LogError("Failed to send Bug Report with Error: " + error);
    co_return Failure{error};
}

// ---- Without a server

LocalSupport::LocalSupport()
    : _serving(
          Service<HttpClient>().Serve(Url, [this](const HttpRequest& request) { return Answer(request); })) {}

bool LocalSupport::IsUsed() {
    return GameConfig::Instance().SupportUrl.empty();
}
fs::path LocalSupport::Folder() {
    return Service<DataFolder>() / "Reports";
}

HttpAnswer LocalSupport::Answer(const HttpRequest& request) const {
    if (status != 200) return {.status = status};
    constexpr int kept = 10;
    const fs::path folder = Folder();
    std::error_code ignored;
    fs::create_directories(folder, ignored);
    for (int i = kept - 1; i > 0; --i)
        fs::rename(folder / (std::to_string(i) + ".txt"), folder / (std::to_string(i + 1) + ".txt"), ignored);
    const bool isWritten = bool(SafeFile(folder / "1.txt").Write(request.body));
    return {.status = isWritten ? 200 : 507};
}

} // namespace Purrfold
