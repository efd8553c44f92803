// The form in which progress travels: a package of saves as text, zipped, and with a checksum.
#pragma once

#include "state/save/CloudPackage.h"

namespace Purrfold {

struct CloudBlob {
    int revision = 0, version_code = 1;
    std::string checksum; // SHA-256 of what `blob` holds
    std::string blob;     // Base64

    template <class Archive> void Fields(Archive& a) {
        a("revision", revision);
        a("version_code", version_code, 1);
        a("checksum", checksum);
        a("blob", blob);
    }
};

// May run on any thread.
Result<CloudBlob> Pack(const CloudSaveObject& package);
// Fails for whatever arrived damaged, is larger than any save, or holds no player.
Result<CloudSaveObject> Unpack(const CloudBlob& blob);

} // namespace Purrfold
