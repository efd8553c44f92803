/*
 * Turns loading, replacing and removing the copy into JSON requests, and the answers into results
 * that the caller can act on. The requests go through Ask, which puts the present token into the
 * body and tries once more after a renewal. Load and LoadRevision send the same question and share
 * ReadCopies; Replace carries the known revision inside the blob and gets the new one back.
 * Nothing is remembered between calls, so the caller has to keep the revision.
 */
#include "cloud/save/CloudStore.h"

#include "data/catalogue/GameConfig.h"
#include "online/ServerData.h"
#include "state/outside/Reporting.h"

#include <algorithm>

namespace Purrfold {

namespace {

// With a renewal the limit holds for each of the two requests, not for both together.
constexpr RealSeconds shortPatience{5}, uploadPatience{30};

// ---- What is sent and answered

struct UserRecord {
    struct Parameters {
        std::string access_token;
        template <class Archive> void Fields(Archive& a) { a("access_token", access_token); }
    };
    std::string provider = "fb", id;
    Parameters params;
    template <class Archive> void Fields(Archive& a) {
        a("provider", provider);
        a("id", id);
        a("params", params);
    }
};

// Every device writes the same copy.
struct DeviceRecord {
    // Load looks for this id among the copies. With another one, the copies that are already
    // stored would no longer be found.
    static constexpr const char* Default = "default";
    std::string id = Default, name = Default;
    template <class Archive> void Fields(Archive& a) {
        a("id", id);
        a("name", name);
    }
};
struct DeviceId {
    std::string id = DeviceRecord::Default;
    template <class Archive> void Fields(Archive& a) { a("id", id); }
};

struct LoadRequest {
    UserRecord user;
    template <class Archive> void Fields(Archive& a) { a("user", user); }
};
struct ReplaceRequest {
    UserRecord user;
    DeviceRecord device;
    CloudBlob data;
    template <class Archive> void Fields(Archive& a) {
        a("user", user);
        a("device", device);
        a("data", data);
    }
};
struct RemoveRequest {
    UserRecord user;
    DeviceId device;
    template <class Archive> void Fields(Archive& a) {
        a("user", user);
        a("device", device);
    }
};
struct StoredCopy : CloudBlob {
    std::string created_at;
    DeviceRecord device;
    template <class Archive> void Fields(Archive& a) {
        // The base writes into the same archive, so the blob's fields lie beside these two in one
        // JSON object.
        CloudBlob::Fields(a);
        a("created_at", created_at);
        a("device", device);
    }
};
struct LoadResponse {
    std::vector<StoredCopy> data;
    template <class Archive> void Fields(Archive& a) { a("data", data); }
};

UserRecord RecordOf(const AccessToken& token) {
    return {.id = token.userId, .params = {token.text}};
}
std::string AskForCopies(const AccessToken& token) {
    return ToJson(LoadRequest{RecordOf(token)});
}

// Answers may repeat the player's token: none of their text is told.
void ReportFailure(const std::string& where, const HttpResponse& answer) {
    Service<IGameLogging>().OnSyncFailed("no_internet", where + ": Network Error: " + answer.error);
}

// Nothing for an account that has none.
Result<std::vector<StoredCopy>> ReadCopies(const HttpResponse& answer) {
    // Has to come before the look at the outcome: an account without a copy is an ordinary answer,
    // and becomes an empty list instead of a failure.
    if (answer.status == 404) {
        LogInfo("Save is not found for this user");
        return std::vector<StoredCopy>{};
    }
    if (answer.outcome != HttpOutcome::Success) {
        ReportFailure("@OnLoad", answer);
        return Failure{answer.error};
    }
    const auto json = JsonValue::Parse(answer.text);
    // An answer without "data" must not pass for an empty list, which would mean that the account
    // has no copy.
    if (!json || !json->IsObject() || !json->Find("data")) return Failure{"the answer makes no sense"};
    LoadResponse response;
    if (const auto read = FromJson(answer.text, response); !read) return Failure{read.Reason()};
    return response.data;
}

// No copies give 0, the revision of an account that has none. Copies with 3, 7 and 5 give 7.
int NewestOf(const std::vector<StoredCopy>& copies) {
    int newest = 0;
    for (const StoredCopy& copy : copies)
        newest = std::max(newest, copy.revision);
    return newest;
}

} // namespace

// An expired token is renewed once.
Task<HttpResponse> CloudStore::Ask(std::string what, RealSeconds patience, std::string userId,
                                   std::function<std::string(const AccessToken&)> body) const {
    constexpr int unauthorized = 401;
    const std::string& host = Service<ServerData>().CloudUrl;
    const std::string url =
        host +
        (GameConfig::Instance().UseRCServer ? "/apps/purrfold-rc/blobs/" : "/apps/purrfold-pr/blobs/") + what;
    // Two rounds at most. Token and body are made anew in each, so that the second carries the
    // renewed token. A second 401 goes back to the caller as it is.
    for (bool isRenewed = false;; isRenewed = true) {
        const auto token = Service<ISocialLogin>().Token();
        // Looked at again in the second round, because another player may have logged in while the
        // renewal was awaited. An empty userId lets whoever is logged in ask.
        if (host.empty() || !token || (!userId.empty() && token->userId != userId))
            co_return HttpResponse{.error = "nobody is logged in"};
        HttpRequest request = HttpRequest::Post(url, body(*token), "application/json");
        request.timeLimit = patience;
        const HttpResponse answer = co_await Service<HttpClient>().Send(std::move(request));
        if (answer.status != unauthorized || isRenewed) co_return answer;
        const bool isRenewable = co_await Service<ISocialLogin>().Renew();
        if (!isRenewable) co_return answer;
    }
}

Task<Result<CloudStore::Copy>> CloudStore::Load(std::string reason) const {
    LogInfo(reason);
    const HttpResponse answer = co_await Ask("request", shortPatience, {}, AskForCopies);
    const auto copies = ReadCopies(answer);
    if (!copies) {
        LogWarning("CloudSaveController: @OnLastSaveLoaded error on last save loaded: " + copies.Reason());
        co_return Failure{copies.Reason()};
    }
    LogInfo("CloudSaveController: @OnLastSaveLoaded: different versions: " + std::to_string(copies->size()));
    // The revision is taken over all copies, the save only from the one of the default device.
    // With that one at 4 and another at 6, the result has revision 6 and the save of 4.
    Copy copy{.revision = NewestOf(*copies)};
    const auto ours = std::ranges::find_if(
        *copies, [](const StoredCopy& one) { return one.device.id == DeviceRecord::Default; });
    // Still a success: the caller gets the number and an empty save.
    if (ours == copies->end()) {
        LogInfo("Response from server is empty");
        co_return copy;
    }
    auto save = Unpack(*ours);
    // A copy that can't be unpacked is a failure and not an empty save, or it would look as if
    // nothing were kept.
    if (!save) {
        LogError("CloudSaveController: @OnLastSaveLoaded: failed parse blob: " + save.Reason());
        co_return Failure{save.Reason()};
    }
    copy.save = std::move(*save);
    co_return copy;
}

Task<Result<int>> CloudStore::LoadRevision(std::string reason) const {
    LogInfo(reason);
    const HttpResponse answer = co_await Ask("request", shortPatience, {}, AskForCopies);
    const auto copies = ReadCopies(answer);
    if (!copies) co_return Failure{copies.Reason()};
    co_return NewestOf(*copies);
}

Task<CloudStore::Replaced> CloudStore::Replace(std::string userId, CloudBlob blob) const {
    // Both are noted here because the blob is moved away into the body below.
    const int revision = blob.revision;
    const std::string checksum = blob.checksum;
    // Ask may call this twice, so the blob stays in the lambda and is copied into each request.
    const auto body = [blob = std::move(blob)](const AccessToken& token) {
        return ToJson(ReplaceRequest{RecordOf(token), {}, blob});
    };
    const HttpResponse answer = co_await Ask("replace", uploadPatience, std::move(userId), body);
    if (answer.outcome != HttpOutcome::Success) {
        // The status isn't looked at: any protocol error counts as Refused, and what is left as
        // Failed. Both give back the revision that was sent.
        const bool isRefused = answer.outcome == HttpOutcome::ProtocolError;
        co_return Replaced{isRefused ? Replaced::Refused : Replaced::Failed, revision, answer.error};
    }
    ReplaceRequest taken;
    const auto read = FromJson(answer.text, taken);
    // The copy counts as replaced even when the answer can't be read. Sent with 4 and answered
    // with 5 it gives 5; without a revision above 0 in the answer it gives the 4 that was sent.
    const bool tellsRevision = read && taken.data.revision > 0;
    if (taken.data.checksum != checksum)
        LogWarning("Failed with parse error: " + (read ? "the checksum is another" : read.Reason()));
    co_return Replaced{Replaced::Done, tellsRevision ? taken.data.revision : revision};
}

Task<Result<Done>> CloudStore::Remove() const {
    // No revision goes along, unlike in Replace, so the server has nothing by which to refuse it
    // for a newer copy.
    const HttpResponse answer = co_await Ask("truncate", shortPatience, {}, [](const AccessToken& token) {
        return ToJson(RemoveRequest{RecordOf(token), {}});
    });
    if (answer.outcome != HttpOutcome::Success) {
        LogError("CloudSaveRemover: @OnSaveRemoved error on last save removed: " + answer.error);
        co_return Failure{answer.error};
    }
    LogInfo("CloudSaveRemover: @OnSaveRemoved");
    co_return Done{};
}

} // namespace Purrfold
