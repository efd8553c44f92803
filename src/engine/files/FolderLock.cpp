/*
 * Takes a write lock on a file named "lock" in the folder and holds it until the destructor closes
 * the file.
 */
#include "engine/files/FolderLock.h"

#include <cerrno>
#include <fcntl.h>
#include <unistd.h>

namespace Purrfold {

FolderLock::FolderLock(const std::filesystem::path& folder)
    : _file(::open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_NOFOLLOW | O_CLOEXEC, 0600)) {
    if (_file < 0) return;
    struct flock whole {};
    whole.l_type = F_WRLCK;
    whole.l_whence = SEEK_SET;
    if (::fcntl(_file, F_SETLK, &whole) == 0) return;
    _isTaken = errno == EACCES || errno == EAGAIN; // else the disk knows no locks
    // F_GETLK overwrites `whole` with the lock that is in the way; F_UNLCK means it has gone
    // meanwhile.
    if (_isTaken && ::fcntl(_file, F_GETLK, &whole) == 0 && whole.l_type != F_UNLCK && whole.l_pid > 0)
        _holder = whole.l_pid;
}

FolderLock::~FolderLock() {
    if (_file >= 0) ::close(_file);
}

} // namespace Purrfold
