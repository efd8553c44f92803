/*
 * Reads and replaces whole files through POSIX calls. Write puts the content into a neighbour
 * ending in .new, flushes it, keeps the old version under a second name if asked to, and only then
 * renames the neighbour over the real path, which therefore never holds half of a text. The
 * helpers leave their reason in errno and Because turns it into a Failure, so Because has to run
 * before another call can change errno.
 */
#include "engine/files/SafeFile.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Purrfold {

namespace fs = std::filesystem;

namespace {

class OpenFile {
public:
    OpenFile(const fs::path& path, int flags)
        : _descriptor(::open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
    OpenFile(const OpenFile&) = delete;
    ~OpenFile() { Close(); }

    explicit operator bool() const { return _descriptor >= 0; }
    bool Flush() const { return ::fsync(_descriptor) == 0; }
    // The descriptor is given up before the result of close is known, so the destructor doesn't
    // close it a second time. Closing what is already closed counts as success.
    bool Close() { return _descriptor < 0 || ::close(std::exchange(_descriptor, -1)) == 0; }
    bool Write(std::string_view content) const {
        while (!content.empty()) {
            const ssize_t written = ::write(_descriptor, content.data(), content.size());
            if (written < 0 && errno == EINTR) continue;
            if (written < 0) return false;
            // The system may take only a part: if it takes 60 bytes of 100, the next round sends
            // the other 40.
            content.remove_prefix(std::size_t(written));
        }
        return true;
    }
    // The system's own files tell no size, and others may grow: what is read counts.
    bool Read(std::string& content, std::size_t most) const {
        struct stat about {};
        // Asked of the open descriptor and not of the path, so the answer is about the very file
        // that is read, even when the path is replaced meanwhile.
        if (::fstat(_descriptor, &about) != 0) return false;
        const bool isPlain = S_ISREG(about.st_mode);
        if (!isPlain || std::size_t(about.st_size) > most) {
            errno = isPlain ? EFBIG : EINVAL;
            return false;
        }
        char block[65536];
        for (;;) {
            const ssize_t count = ::read(_descriptor, block, sizeof block);
            if (count < 0 && errno == EINTR) continue;
            if (count <= 0) return count == 0;
            content.append(block, std::size_t(count));
            // Checked after each block, so the text grows past the limit by one block at most
            // before the read fails.
            if (content.size() <= most) continue;
            errno = EFBIG;
            return false;
        }
    }

private:
    int _descriptor;
};

Failure Because(const fs::path& path, const char* what) {
    return {path.string() + " cannot be " + what + ": " + std::strerror(errno)};
}

// Linked, not renamed: the file itself is there at every moment.
void KeepPrevious(const fs::path& path, const fs::path& previous) {
    // link refuses a name that exists, while rename replaces the older version in one step; hence
    // the detour over a spare name. ENOENT below means that there is no earlier file to keep, as
    // on a first write.
    const fs::path link = previous.string() + ".new";
    ::unlink(link.c_str());
    if (::link(path.c_str(), link.c_str()) == 0)
        ::rename(link.c_str(), previous.c_str());
    else if (errno != ENOENT) // a disk without links
        ::rename(path.c_str(), previous.c_str());
}

} // namespace

bool SafeFile::Exists() const {
    std::error_code ignored;
    return fs::exists(_path, ignored);
}

Result<std::string> SafeFile::Read(std::size_t most) const {
    const OpenFile file(_path, O_RDONLY | O_NONBLOCK); // a pipe would wait for somebody to write
    std::string content;
    if (!file || !file.Read(content, most)) return Because(_path, "read");
    return content;
}

Result<Done> SafeFile::Write(std::string_view content) const {
    std::error_code ignored; // the open below tells
    fs::create_directories(_path.parent_path(), ignored);
    const fs::path fresh = _path.string() + ".new";
    ::unlink(fresh.c_str()); // left by a crash, or a link that leads elsewhere
    OpenFile file(fresh, O_WRONLY | O_CREAT | O_EXCL | O_NOFOLLOW);
    if (!file || !file.Write(content) || !file.Flush() || !file.Close()) {
        // The reason is put into words first, because unlink may change errno.
        const Failure failure = Because(_path, "written");
        ::unlink(fresh.c_str());
        return failure;
    }
    if (!_previous.empty()) KeepPrevious(_path, _previous);
    if (::rename(fresh.c_str(), _path.c_str()) != 0) return Because(_path, "replaced");
    // The new name is safe only once its folder is on the disk too.
    const OpenFile folder(_path.has_parent_path() ? _path.parent_path() : fs::path("."),
                          O_RDONLY | O_DIRECTORY);
    if (folder) folder.Flush();
    return Done{};
}

Result<fs::path> SafeFile::SetAside() const {
    for (int number = 1;; ++number) {
        fs::path aside = _path;
        // player.json becomes player.broken-1.json, or player.broken-2.json when the first name is
        // taken, so files set aside earlier stay.
        aside.replace_filename(_path.stem().string() + ".broken-" + std::to_string(number) +
                               _path.extension().string());
        std::error_code failed;
        if (fs::exists(aside, failed)) continue;
        fs::rename(_path, aside, failed);
        if (failed) return Failure{_path.string() + " cannot be set aside: " + failed.message()};
        return aside;
    }
}

} // namespace Purrfold
