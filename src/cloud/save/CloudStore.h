// The player's progress beyond his devices: one copy for each account, with a number that grows whenever it
// is replaced. Who replaces it names the number that he knows, and is refused when there is a newer one.
#pragma once

#include "cloud/save/CloudBlob.h"
#include "engine/net/HttpClient.h"
#include "state/outside/Account.h"

#include <optional>

namespace Purrfold {

class CloudStore {
public:
    struct Copy {
        int revision = 0;                    // 0: there never was one
        std::optional<CloudSaveObject> save; // none: nothing is kept for this account
    };
    // A failure tells nothing about what is there: never take it for "no copy".
    Task<Result<Copy>> Load(std::string reason) const;
    Task<Result<int>> LoadRevision(std::string reason) const;

    struct Replaced {
        enum Outcome { Done, Refused, Failed } outcome = Failed;
        int revision = 0; // the new one, as far as the server told it
        std::string error = {};
    };
    // `userId` is whose progress it is: nothing is sent when another one is logged in by now.
    Task<Replaced> Replace(std::string userId, CloudBlob blob) const;
    Task<Result<Done>> Remove() const;

private:
    Task<HttpResponse> Ask(std::string what, RealSeconds patience, std::string userId,
                           std::function<std::string(const AccessToken&)> body) const;
};

} // namespace Purrfold
