/*
 * Gathers what support needs and posts it. MakeSnapshot and MakeSaveArchive each give an
 * attachment as bytes, the saves passing through WithoutSecrets on the way into the zip.
 * SendBugReport has MakeRequest build one multipart request from the report, waits for the answer
 * and turns it into a Result. Passing files, file errors and server errors are dealt with here, so
 * a caller gets a value or a reason.
 */
#include "device/support/BugReport.h"

#include "data/catalogue/GameConfig.h"
#include "device/support/StringEncoder.h"
#include "device/support/SupportDesk.h"
#include "engine/device/Device.h"
#include "engine/files/DataFolder.h"
#include "engine/files/Packing.h"
#include "engine/files/Preferences.h"
#include "engine/files/SafeFile.h"
#include "engine/platform/Screenshot.h"
#include "state/outside/Account.h"

#include <algorithm>
#include <random>

namespace Purrfold {

namespace {

namespace fs = std::filesystem;

// Needed for the moment only: it may show what the player wouldn't leave lying about.
struct PassingFile {
    fs::path path;
    explicit PassingFile(const char* name)
        : path(Service<DataFolder>() / name) {
        // A file may be left from a run that ended before the destructor could remove it.
        Remove();
    }
    ~PassingFile() { Remove(); }
    // A copy's destructor would delete the file while the first owner still needs it.
    PassingFile(const PassingFile&) = delete;
    PassingFile& operator=(const PassingFile&) = delete;
    void Remove() const {
        // With an error code the call doesn't throw, which matters in a destructor; a file that
        // isn't there is no error.
        std::error_code ignored;
        fs::remove(path, ignored);
    }
};

std::string RandomLetters(std::size_t fewest, std::size_t most) {
    constexpr std::string_view letters = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    std::random_device random;
    // Both bounds are included, hence size() - 1 for the index. A call with 2 and 9 gives two to
    // nine letters, one with 32 and 32 exactly 32.
    std::uniform_int_distribution<std::size_t> length(fewest, most), any(0, letters.size() - 1);
    std::string text(length(random), ' ');
    std::ranges::generate(text, [&] { return letters[any(random)]; });
    return text;
}

// A server that shares a phrase with the game checks the device's id by it. Without one, support knows by the
// password that two reports come from one device; nobody can tell it from what is known of the device.
std::string SupportPassword(const std::string& deviceId) {
    if (!GameConfig::Instance().CodingPhrase.empty())
        return StringEncoder::Encode(deviceId) + RandomLetters(2, 9);
    constexpr const char* key = "support_password";
    auto& preferences = Service<Preferences>();
    // Made at the first need and then kept, so later reports carry the same one.
    if (preferences.GetText(key).empty()) preferences.Set(key, RandomLetters(32, 32));
    return preferences.GetText(key);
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
    // Pointers spare copies of what may be large. An empty attachment is left out, and as both
    // share a file name, the part's name tells them apart.
    for (const auto& [name, content] :
         {std::pair("snapshot", &report.snapshot), std::pair("archive", &report.archive)})
        if (!content->empty())
            parts.push_back({.name = name,
                             .content = *content,
                             .fileName = "file.dat",
                             .contentType = "application/octet-stream"});
    HttpRequest request =
        HttpRequest::PostParts(LocalSupport::IsUsed() ? LocalSupport::Url : SupportAddress(), parts);
    request.timeLimit = {120}; // the player waits
    // A player who is logged in is known by his token; the device's login and password are sent
    // only without one.
    if (const auto token = Service<ISocialLogin>().Token())
        return request.With("Token", UrlEncode(token->text));
    request.With("Login", UrlEncode(device.id)).With("Password", UrlEncode(SupportPassword(device.id)));
    return request;
}

// ---- What opens an account stays here

std::size_t EndOfText(std::string_view json, std::size_t quote) {
    for (std::size_t i = quote + 1; i < json.size(); ++i) {
        if (json[i] == '\\')
            ++i;
        else if (json[i] == '"')
            return i;
    }
    return json.size();
}

// Takes a copy to put into lower case and looks for the words anywhere in it, so accessToken
// counts as well.
bool OpensAnAccount(std::string key) {
    std::ranges::transform(key, key.begin(), [](unsigned char letter) { return char(std::tolower(letter)); });
    constexpr std::string_view words[] = {"token", "password", "secret", "signature", "receipt"};
    return std::ranges::any_of(words, [&](std::string_view word) { return key.find(word) != key.npos; });
}

// Also in a file that is damaged, which may be why the player writes.
std::string WithoutSecrets(const std::string& json) {
    // Scans for quoted texts instead of parsing, as a parser would give up on broken JSON. A text
    // followed by a colon is a key; if its name matches and its value is a text, that value is
    // emptied.
    constexpr const char* spaces = " \t\r\n";
    std::string open;
    std::size_t copied = 0;
    for (std::size_t at = json.find('"'); at < json.size(); at = json.find('"', at)) {
        const std::size_t end = EndOfText(json, at);
        const std::size_t colon = json.find_first_not_of(spaces, std::min(end + 1, json.size()));
        const std::string key = json.substr(at + 1, end - at - 1);
        at = end + 1;
        if (colon == json.npos || json[colon] != ':' || !OpensAnAccount(key)) continue;
        const std::size_t value = json.find_first_not_of(spaces, colon + 1);
        if (value == json.npos || json[value] != '"') continue;
        // Copies up to and including the value's opening quote and goes on from its closing one,
        // so {\"token\":\"abc\",\"n\":1} becomes {\"token\":\"\",\"n\":1}.
        open.append(json, copied, value + 1 - copied);
        copied = at = EndOfText(json, value);
        ++at;
    }
    // If the hidden value was never closed, copied is at the end and nothing after its opening
    // quote is kept.
    return copied < json.size() ? open.append(json, copied) : open;
}

} // namespace

Result<std::string> MakeSnapshot() {
    const PassingFile file("snapshot.jpg");
    constexpr int quality = 75;
    if (!SaveJpeg(TakeScreenshot(), file.path.string(), quality)) return Failure{"no picture could be taken"};
    // The bytes are read before the local file object is destroyed, so the picture is gone from
    // disk once this returns.
    return SafeFile(file.path).Read();
}

Result<std::string> MakeSaveArchive() {
    const fs::path saves = Service<DataFolder>() / "Save";
    std::vector<PackedFile> files;
    std::error_code failed;
    // Errors are collected in failed instead of thrown. One in walking the folder ends the loop
    // and fails the whole archive, while a single file that can't be read is only left out.
    for (fs::recursive_directory_iterator at(saves, failed), end; !failed && at != end;
         at.increment(failed)) {
        const auto ending = at->path().extension();
        if (at->is_symlink() || !at->is_regular_file() || (ending != ".json" && ending != ".save")) continue;
        if (const auto content = SafeFile(at->path()).Read())
            files.push_back(
                {at->path().lexically_relative(saves).generic_string(), WithoutSecrets(*content)});
    }
    auto packed = failed ? Result<std::string>(Failure{"there is no save: " + failed.message()}) : Zip(files);
    if (!packed) LogError("Failed to create archive with error: " + packed.Reason());
    return packed;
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

} // namespace Purrfold
