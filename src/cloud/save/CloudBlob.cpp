/*
 * Packs a save package into a checked Base64 blob and unpacks it again, giving a Failure with its
 * reason at the first step that goes wrong. Pack leaves the revision at 0 for the sender to fill
 * in.
 */
#include "cloud/save/CloudBlob.h"

#include "engine/files/Digests.h"
#include "engine/files/Packing.h"

namespace Purrfold {

namespace {
constexpr const char* entryName = "zipped.txt";
constexpr UnpackLimit largestSave{std::size_t(64) << 20};
} // namespace

Result<CloudBlob> Pack(const CloudSaveObject& package) {
    const auto archive = Zip({{entryName, ToJson(package)}});
    if (!archive) return Failure{archive.Reason()};
    return CloudBlob{.checksum = Sha256(*archive), .blob = ToBase64(*archive)};
}

Result<CloudSaveObject> Unpack(const CloudBlob& blob) {
    const auto archive = FromBase64(blob.blob);
    // The checksum covers the zipped bytes, so damage is found before anything is unzipped.
    if (!archive || Sha256(*archive) != blob.checksum) return Failure{"the checksum is another"};
    const auto files = Unzip(*archive, largestSave);
    if (!files) return Failure{files.Reason()};
    if (files->empty()) return Failure{"the archive is empty"};
    CloudSaveObject package;
    // Only the first entry is read, whatever its name.
    if (const auto read = FromJson(files->front().content, package); !read) return Failure{read.Reason()};
    if (package.jsonPlayer.Value.empty()) return Failure{"there is no player in it"};
    return package;
}

} // namespace Purrfold
