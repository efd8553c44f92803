// Brings pictures, layouts and sounds that are newer than the program, and keeps them in the data folder,
// where they come before the built-in ones.
//
// The address serves "content.json", which lists the files: {"files": [{"path": "Prefabs/Map/Map.xml",
// "size": 812, "sha256": "..."}]}. Without an address everything is here already.
#pragma once

#include "engine/base/Result.h"
#include "engine/time/Task.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace Purrfold {

struct ContentFile {
    std::string path; // below the content folder
    std::int64_t size = 0;
    std::string digest; // SHA-256
};

class ContentDelivery {
public:
    ContentDelivery(); // $PURRFOLD_CONTENT_ADDRESS, an https address; none in the program as it is built
    ContentDelivery(std::string address, std::filesystem::path folder);

    bool HasAddress() const { return !_address.empty(); }
    // What is not here yet, in the order of the list. Fails when the list can't be had or makes no sense.
    Task<Result<std::vector<ContentFile>>> FindMissing() const;
    // Kept only when its digest is right. `follow` hears each frame how many bytes have come.
    using Follow = std::function<void(std::int64_t)>;
    Task<Result<Done>> Download(ContentFile file, Follow follow = {}) const;
    // From now on the game finds what was kept, unless a table would be cut off then.
    void Use() const;

private:
    void ForgetAllBut(const std::vector<ContentFile>& files) const; // of what was kept

    std::string _address;
    std::filesystem::path _folder;
};

} // namespace Purrfold
