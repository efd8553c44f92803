// Keeps a folder to one running program. The system lets go of it when the program ends, however it does.
#pragma once

#include <filesystem>

namespace Purrfold {

class FolderLock {
public:
    // Where nothing may be written there is nothing to guard either.
    explicit FolderLock(const std::filesystem::path& folder);
    FolderLock(const FolderLock&) = delete;
    ~FolderLock();

    bool IsTaken() const { return _isTaken; } // by another program
    int Holder() const { return _holder; }    // its process, as far as the system tells; else 0

private:
    int _file = -1;
    int _holder = 0;
    bool _isTaken = false;
};

} // namespace Purrfold
