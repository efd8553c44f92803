// What the player writes to support, and its way there.
#pragma once

#include "engine/base/Result.h"
#include "engine/net/HttpClient.h"

#include <string>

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
Result<std::string> MakeSaveArchive(); // without whatever opens an account

// Whether there is an address in the text.
bool HasEmailAddress(std::string_view text);

} // namespace Purrfold
