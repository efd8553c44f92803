/*
 * Compares the served list with the files kept in the content folder, fetches what differs and
 * puts the folder before the other resources. FindMissing reads the list, removes kept files that
 * it doesn't name and returns those that are absent or don't match. The caller hands each of these
 * to Download, which writes a file only after its size and digest prove right, and then calls Use
 * to bring the folder into the game. The object holds just the address and the folder; what is
 * already here is worked out from the disk each time.
 */
#include "app/content/ContentDelivery.h"

#include "data/check/CheckData.h"
#include "engine/draw/Sprites.h"
#include "engine/files/DataFolder.h"
#include "engine/files/Digests.h"
#include "engine/files/Resources.h"
#include "engine/files/SafeFile.h"
#include "engine/net/HttpClient.h"

#include <nlohmann/json.hpp>

#include <cstdlib>

namespace Purrfold {

namespace {

constexpr RealSeconds timeLimit{180};    // of one file
constexpr RealSeconds listTimeLimit{15}; // an unanswered question must not keep the player waiting

std::string AddressFromSettings() {
    const char* address = std::getenv("PURRFOLD_CONTENT_ADDRESS");
    return address ? address : "";
}

// Only a place below the content folder.
bool IsPlainPath(const std::string& path) {
    const std::filesystem::path parts(path);
    if (path.empty() || parts.is_absolute() || path.find('\\') != path.npos) return false;
    // "Prefabs/Map/Map.xml" passes and "../Map.xml" doesn't; "art/" fails too, because a slash at
    // the end leaves an empty last part.
    return std::ranges::none_of(parts,
                                [](const auto& part) { return part == ".." || part == "." || part.empty(); });
}

// It is the whole list or nothing: one bad path or negative size refuses it all, and a missing key
// or a wrong type throws and becomes a Failure as well.
Result<std::vector<ContentFile>> ReadList(const std::string& text) {
    try {
        std::vector<ContentFile> files;
        const auto list = nlohmann::json::parse(text);
        for (const auto& entry : list.at("files")) {
            ContentFile file{entry.at("path"), entry.at("size"), entry.at("sha256")};
            if (!IsPlainPath(file.path) || file.size < 0)
                return Failure{"\"" + file.path + "\" is no content file"};
            files.push_back(std::move(file));
        }
        return files;
    } catch (const std::exception& error) {
        return Failure{std::string("the list of content makes no sense: ") + error.what()};
    }
}

} // namespace

ContentDelivery::ContentDelivery()
    : ContentDelivery(AddressFromSettings(), Service<DataFolder>() / "Content") {}

ContentDelivery::ContentDelivery(std::string address, std::filesystem::path folder)
    : _address(std::move(address))
    , _folder(std::move(folder)) {
    if (_address.empty() || IsSafeFromOthers(_address)) return;
    LogError("[ContentDelivery] content comes over https only, not from " + _address);
    // Emptied, a refused address counts as none: HasAddress is false and FindMissing succeeds with
    // an empty list.
    _address.clear();
}

Task<Result<std::vector<ContentFile>>> ContentDelivery::FindMissing() const {
    if (!HasAddress()) co_return std::vector<ContentFile>();
    HttpRequest request = HttpRequest::Get(_address + "/content.json");
    request.timeLimit = listTimeLimit;
    const HttpResponse answer = co_await Service<HttpClient>().Send(request);
    if (answer.outcome != HttpOutcome::Success) co_return Failure{answer.error};
    auto files = ReadList(answer.text);
    if (!files) co_return files;
    // Only after the list was read in full; a failed request or a senseless list returns earlier
    // and leaves the kept files alone.
    ForgetAllBut(*files);
    std::vector<ContentFile> missing;
    for (const ContentFile& file : *files) {
        const auto kept = SafeFile(_folder / file.path).Read(std::size_t(file.size));
        // The size is compared first, so a file of the wrong length is fetched again without
        // working out its digest.
        if (!kept || std::int64_t(kept->size()) != file.size || Sha256(*kept) != file.digest)
            missing.push_back(file);
    }
    co_return missing;
}

Task<Result<Done>> ContentDelivery::Download(ContentFile file, Follow follow) const {
    HttpRequest request = HttpRequest::Get(_address + "/" + file.path);
    request.timeLimit = timeLimit;
    const HttpCall call = Service<HttpClient>().Send(request);
    // The loop only reports progress; without `follow` it is skipped, and awaiting the call below
    // does the waiting.
    while (follow && !call.IsDone()) {
        follow(call.Received());
        co_await NextFrame();
    }
    const HttpResponse answer = co_await call;
    if (answer.outcome != HttpOutcome::Success) co_return Failure{file.path + ": " + answer.error};
    if (std::int64_t(answer.text.size()) != file.size || Sha256(answer.text) != file.digest)
        co_return Failure{file.path + " arrived damaged"};
    const std::filesystem::path path = _folder / file.path;
    std::error_code failed;
    std::filesystem::create_directories(path.parent_path(), failed);
    co_return SafeFile(path).Write(answer.text);
}

void ContentDelivery::ForgetAllBut(const std::vector<ContentFile>& files) const {
    std::error_code failed;
    // Collected first and removed afterwards, so that the folder doesn't change under the
    // iterator. Directories stay, even empty ones, and a folder that doesn't exist yet gives an
    // empty loop.
    std::vector<std::filesystem::path> old;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(_folder, failed)) {
        const std::string path = entry.path().lexically_relative(_folder).generic_string();
        const bool isListed = std::ranges::find(files, path, &ContentFile::path) != files.end();
        if (entry.is_symlink(failed) || (entry.is_regular_file(failed) && !isListed)) // links lead elsewhere
            old.push_back(entry.path());
    }
    for (const auto& path : old)
        std::filesystem::remove(path, failed);
}

void ContentDelivery::Use() const {
    if (!std::filesystem::is_directory(_folder)) return;
    auto& resources = Service<Resources>();
    // The folder is tried on a copy. If a table would be cut, the copy is dropped and the
    // resources in play remain as they were.
    Resources then = resources;
    then.AddFirst(_folder);
    if (const auto cut = FindCutTables(then); !cut.empty())
        return LogError("[ContentDelivery] what was delivered is left aside: " + cut.front());
    resources = std::move(then);
    // The pictures of the loading screen were read before. A page may come without its atlas.
    if (std::filesystem::is_directory(_folder / "art")) Service<Sprites>().Load();
}

} // namespace Purrfold
