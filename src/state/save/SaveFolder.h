// The files of one save change together: a crash, a full disk or a power cut leaves all of them old or all
// new.
//
// New versions are written beside the old ones. A small record of their names, written last, makes them
// count; then they take their places. Who finds such a record after a crash finishes that.
//
// Beside each file lies its version before the last save: what that save left alone lies there twice.
// "Copies" holds the whole folder as it was when a day began.
#pragma once

#include "engine/base/Result.h"

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

class SaveFolder {
public:
    using Text = std::shared_ptr<const std::string>;
    using Files = std::map<std::string, Text>; // by file name; one without a text is removed

    // Finishes or drops what a crash interrupted.
    explicit SaveFolder(std::filesystem::path path);

    // Done means that it counts, whatever happens next. From any thread, but one call at a time. `day` names
    // the copy that is made of the old files when there is none of that day: "2026-12-25".
    Result<Done> Write(const Files& files, const std::string& day);
    // False: the last save counts, but the disk did not let its files take their places. Until they do, who
    // reads them finds the old ones.
    bool IsPlaced() const { return _isPlaced; }

    // What has to replace the files on the disk, because some can't be read or are of another save: the same
    // texts, where a copy is left; else the save before the last one, or the latest copy of a day. A board
    // that is left nowhere else comes alone from such a copy. Empty when all is well. What could not be read
    // stays under another name.
    using Reads = std::function<bool(const std::string& file, const std::string& text)>;
    Files Repair(const Reads& reads, const std::string& day);

    static constexpr int DaysKept = 5;

private:
    // All files as the last save left them.
    enum class Changed { WithLastSave, WithTheOneBefore, Earlier };
    struct Entry {
        std::string fingerprint; // none: the last save removed it
        Changed changed = Changed::WithLastSave;
    };
    struct Record {
        std::int64_t number = 0;
        std::map<std::string, Entry> entries; // by file name
    };

    std::filesystem::path FreshPath(const std::string& file, std::int64_t number) const;
    void ReadRecord();
    Result<Done> WriteRecord(const Record& record) const;
    Record Next(const Files& files) const;
    Result<Done> TakePlaces();
    Result<Done> TakePlace(const std::string& name, const Entry& entry) const;
    void DropFresh() const;
    void KeepDay(const std::string& day) const;

    std::vector<std::filesystem::path> Days(const std::string& day) const; // latest first
    std::vector<Files> OlderSaves(const Files& last, const std::string& day) const;
    Files Unplaced() const;
    void ListTheUnknown(const Reads& reads);
    Text FindSame(const std::string& name, const std::string& fingerprint) const;
    Text FindOfAnyDay(const std::string& name, const Reads& reads, const std::string& day) const;
    void SetAside(const Files& files) const;

    std::filesystem::path _path;
    Record _last;
    bool _isPlaced = true;
};

// "playerRESERVE.json" for "player.json".
std::string ReserveName(std::string_view file);

} // namespace Purrfold
