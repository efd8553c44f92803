/*
 * Packs files into a zip archive in memory and unpacks such archives with libzip. Zip writes into
 * a memory source and reads the finished bytes back from it; Unzip goes the other way, checking
 * each name and counting what really comes out against one limit for the whole archive. UnzipInto
 * reads an archive from disk, runs Unzip and writes the results through SafeFile.
 */
#include "engine/files/Packing.h"
#include "engine/files/SafeFile.h"

#include <algorithm>
#include <zip.h>

namespace Purrfold {

namespace fs = std::filesystem;

namespace {

struct Closer {
    // Discarding drops an archive without writing it, which is right for one only read and for one
    // that failed halfway.
    void operator()(zip_t* archive) const { zip_discard(archive); }
    void operator()(zip_file_t* file) const { zip_fclose(file); }
    void operator()(zip_source_t* source) const { zip_source_free(source); }
};
using Archive = std::unique_ptr<zip_t, Closer>;
using Entry = std::unique_ptr<zip_file_t, Closer>;
using Source = std::unique_ptr<zip_source_t, Closer>;

// An archive that is kept in memory; the source outlives it.
Archive Open(const Source& source, int flags) {
    zip_error_t ignored;
    zip_error_init(&ignored);
    Archive archive(source ? zip_open_from_source(source.get(), flags, &ignored) : nullptr);
    // Only a successful open takes over the caller's hold on the source. The extra hold lets Zip
    // read the bytes after the archive is closed, and lets Source free its own in either case.
    if (archive) zip_source_keep(source.get()); // the archive took the first hold
    zip_error_fini(&ignored);
    return archive;
}

// Some packers write backslashes. A name that leads elsewhere gives nothing.
std::string SafeName(std::string name) {
    std::replace(name.begin(), name.end(), '\\', '/');
    const fs::path path(name);
    if (name.empty() || path.is_absolute() || name.find('\0') != name.npos) return {};
    for (const auto& step : path)
        if (step == "..") return {};
    return name;
}

} // namespace

Result<std::string> Zip(const std::vector<PackedFile>& files) {
    if (files.empty()) return Failure{"there is nothing to zip"}; // the library writes no archive then
    const Source memory(zip_source_buffer_create(nullptr, 0, 0, nullptr));
    Archive archive = Open(memory, ZIP_TRUNCATE);
    if (!archive) return Failure{"no zip archive can be made"};
    for (const auto& file : files) {
        // libzip doesn't copy the content here and reads it only in zip_close, so the files must
        // stay unchanged until then.
        zip_source_t* content = zip_source_buffer(archive.get(), file.content.data(), file.content.size(), 0);
        if (zip_file_add(archive.get(), file.name.c_str(), content, ZIP_FL_ENC_UTF_8) < 0) {
            // A failed add leaves the source with the caller. A name that occurs twice ends up
            // here too, since overwriting is not asked for.
            zip_source_free(content);
            return Failure{"\"" + file.name + "\" cannot be zipped: " + zip_strerror(archive.get())};
        }
    }
    // A successful close frees the archive, so the pointer is released afterwards; after a failed
    // one it still exists and Closer discards it.
    if (zip_close(archive.get()) != 0)
        return Failure{std::string("zip failed: ") + zip_strerror(archive.get())};
    (void)archive.release(); // closed

    zip_stat_t about;
    zip_source_stat(memory.get(), &about);
    std::string bytes(about.size, '\0');
    if (zip_source_open(memory.get()) != 0) return Failure{"the zip archive cannot be read back"};
    zip_source_read(memory.get(), bytes.data(), bytes.size());
    zip_source_close(memory.get());
    return bytes;
}

Result<std::vector<PackedFile>> Unzip(std::string_view bytes, UnpackLimit limit) {
    const Source memory(zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr));
    // Empty input is never opened and counts as no archive.
    const Archive archive = bytes.empty() ? nullptr : Open(memory, ZIP_RDONLY | ZIP_CHECKCONS);
    if (!archive) return Failure{"this is no zip archive"};
    std::vector<PackedFile> files;
    std::size_t left = limit.bytes;
    const zip_int64_t count = zip_get_num_entries(archive.get(), 0);
    for (zip_int64_t i = 0; i < count; ++i) {
        const char* rawName = zip_get_name(archive.get(), zip_uint64_t(i), 0);
        PackedFile file{SafeName(rawName ? rawName : ""), {}};
        if (file.name.empty())
            return Failure{std::string("the archive holds a forbidden name: ") + (rawName ? rawName : "")};
        // An entry for a folder has no content. Folders that hold files are made when those are
        // written; empty ones are lost.
        if (file.name.back() == '/') continue;
        const Entry entry(zip_fopen_index(archive.get(), zip_uint64_t(i), 0));
        if (!entry)
            return Failure{"\"" + file.name + "\" cannot be unpacked: " + zip_strerror(archive.get())};
        // The sizes that an archive tells may lie: what counts is what comes out.
        char block[65536];
        zip_int64_t got = 0;
        while ((got = zip_fread(entry.get(), block, sizeof block)) > 0) {
            // The limit is shared by all entries: with 100000 bytes allowed, a first file of 70000
            // leaves 30000, and a second of 40000 fails.
            if (std::size_t(got) > left) return Failure{"the archive unpacks to more than is allowed"};
            left -= std::size_t(got);
            file.content.append(block, std::size_t(got));
        }
        // libzip compares the checksum when it reaches the end of an entry, so the loop has to
        // read until it gets 0 or an error.
        if (got < 0) return Failure{"\"" + file.name + "\" is damaged"};
        files.push_back(std::move(file));
    }
    return files;
}

Result<Done> UnzipInto(const fs::path& archive, const fs::path& folder, UnpackLimit limit) {
    const auto bytes = SafeFile(archive).Read();
    if (!bytes) return Failure{bytes.Reason()};
    // Everything is unpacked in memory first, so a damaged or oversized archive writes no file. A
    // write that fails later leaves the files before it in place.
    const auto files = Unzip(*bytes, limit);
    if (!files) return Failure{archive.string() + ": " + files.Reason()};
    for (const auto& file : *files)
        if (auto written = SafeFile(folder / file.name).Write(file.content); !written) return written;
    return Done{};
}

} // namespace Purrfold
