/*
 * Uploads the current progress and settles which revision it replaces. SaveToCloud lets one upload
 * through at a time, Send repeats it while the revisions disagree, and PackInBackground makes the
 * blob for each try. The caller's revision is changed by reference, so it must outlive the task.
 */
#include "cloud/save/CloudSaver.h"

#include "engine/time/Scheduler.h"
#include "state/outside/Reporting.h"

namespace Purrfold {

namespace {

constexpr int RECALL_REVISION_LIMIT = 3;

void ListFiles(const CloudSaveObject& package) {
    std::string files =
        "Trying to send save to the server. Files being sent:\n" + package.jsonPlayer.Key + "\n";
    for (const auto& [name, text] : package.jsonLevels)
        files += name + "\n";
    LogInfo(files);
}

} // namespace

Task<CloudBlob> CloudSaver::PackInBackground() {
    // The state is collected here, before the worker starts; the worker shares only this constant
    // copy.
    const auto package = std::make_shared<const CloudSaveObject>(ConstructCloudSave());
    ListFiles(*package);
    const TaskSource<Result<CloudBlob>> packed;
    _worker.Do([package, packed, &scheduler = Service<Scheduler>()] {
        auto blob = Pack(*package);
        // Posted to the scheduler, so the worker doesn't complete the task itself.
        scheduler.Post([packed, blob = std::move(blob)] { packed.Complete(blob); });
    });
    auto blob = co_await packed;
    if (!blob) throw std::runtime_error("[CloudSaver] " + blob.Reason());
    // Four Base64 characters hold three bytes; padding makes this up to two bytes too high.
    LogInfo("Zipped save file size: " + std::to_string(blob->blob.size() / 4 * 3) + " bytes");
    co_return std::move(*blob);
}

Task<CloudSaver::Outcome> CloudSaver::SaveToCloud(std::string reason, int& revision) {
    if (_isWaiting) {
        LogInfo("Save was just sent, currently waiting for a response from server. Discarding this call");
        co_return Outcome::Dropped;
    }
    // Clears the flag on every way out, also when packing throws; otherwise all later saves would
    // be dropped.
    struct Waiting {
        bool& flag;
        ~Waiting() { flag = false; }
    } waiting{_isWaiting = true};
    co_return co_await Send(std::move(reason), revision);
}

Task<CloudSaver::Outcome> CloudSaver::Send(std::string reason, int& revision) {
    const auto token = Service<ISocialLogin>().Token();
    if (!token) co_return Outcome::Dropped;
    for (int recalls = 0;; ++recalls) {
        // Packed anew for each try, so a repeat carries what was played meanwhile.
        CloudBlob blob = co_await PackInBackground();
        blob.revision = revision;
        LogInfo(reason + ", revision: " + std::to_string(revision));
        const auto answer = co_await _store.Replace(token->userId, std::move(blob));
        if (answer.outcome == CloudStore::Replaced::Done) {
            revision = answer.revision;
            LogInfo("CloudSaveController: @OnLastSaveReplaced");
            Service<IGameLogging>().OnProgressSavedToCloud(reason);
            co_return Outcome::Sent;
        }
        // Recalls run from 0 to 3, so the fourth refusal ends it like a failure.
        if (answer.outcome == CloudStore::Replaced::Failed || recalls == RECALL_REVISION_LIMIT) {
            Service<IGameLogging>().OnSyncFailed("no_internet", "@OnSave: Network Error: " + answer.error);
            LogWarning("CloudSaveController: @OnLastSaveReplaced error on last save loaded: " + answer.error);
            co_return Outcome::Dropped;
        }
        const auto newest = co_await _store.LoadRevision("Recall revision");
        if (!newest) co_return Outcome::Dropped;
        // If we hold 5 and the cloud has 7, another copy came first and must not be overwritten;
        // revision stays 5. If it has 5 or less, the next try uses that number.
        if (*newest > revision) co_return Outcome::Outrun;
        revision = *newest;
    }
}

} // namespace Purrfold
