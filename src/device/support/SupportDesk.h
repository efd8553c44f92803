// Takes bug reports as the support server does, and lays each into a folder of its own: the message as a
// text, the picture and the save as files that anybody can open.
#pragma once

#include "device/support/BugReport.h"

#include <filesystem>

namespace Purrfold {

// Of whatever arrived; fails when it is no report.
Result<BugReport> ReadBugReport(const HttpRequest& request);
// Gives the report's own folder.
Result<std::filesystem::path> KeepBugReport(const BugReport& report, const std::filesystem::path& folder);

// Support for players without a server: the last reports stay in the game's data. Nobody reads them there,
// and the player is told so.
class LocalSupport {
public:
    LocalSupport();
    static bool IsUsed(); // no server is set
    static constexpr const char* Url = "https://purrfold.invalid:8443/report/";

    const std::filesystem::path& Latest() const { return _latest; }
    int status = 200; // that it answers with

private:
    HttpAnswer Answer(const HttpRequest& request);

    std::filesystem::path _latest;
    Connection _serving;
};

// Where reports go: $PURRFOLD_SUPPORT, else "support_server" of the game's settings. Always over HTTPS.
std::string SupportAddress();

} // namespace Purrfold
