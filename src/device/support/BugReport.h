// What the player writes to support, and its way there.
#pragma once

#include "engine/base/Result.h"
#include "engine/net/HttpClient.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace Purrfold {

struct BugReport {
    std::string email, message;
    int topic = 0;
    std::string snapshot{}, archive{}; // a JPEG and a zip; empty ones are not sent
};

// Done only when the server has it, or `LocalSupport` in its place.
Task<Result<Done>> SendBugReport(BugReport report);

// Attachments, made of what is on the screen and in the save folder now.
Result<std::string> MakeSnapshot();
Result<std::string> MakeSaveArchive();

// Whether there is an address in the text. Its letters are lower-case ones.
bool HasEmailAddress(const std::string& text);

// Mixes a text with a phrase; doing it twice gives the text back. The support server knows the phrase and so
// recognises the device: the phrase is a setting, and no protection.
std::string MixWithPhrase(std::string text, std::string_view phrase);

// Support for players without a server: it keeps the last reports in a folder of the game's data. Nobody
// reads them there, and the player is told so.
class LocalSupport {
public:
    LocalSupport();
    static bool IsUsed(); // no server is set
    static std::filesystem::path Folder();
    static constexpr const char* Url = "https://purrfold.invalid:8443/report/";
    int status = 200; // that it answers with

private:
    HttpAnswer Answer(const HttpRequest& request) const;
    Connection _serving;
};

} // namespace Purrfold
