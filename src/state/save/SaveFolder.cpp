/*
 * Writes several files as one save and completes or mends it after an interruption or damage.
 * Write stores the new texts as numbered fresh files, then the record with a fingerprint for each
 * file, and only then renames the fresh files into place. The record is the turning point: before
 * it the old save counts and the fresh files are dropped, after it the new one counts and
 * TakePlaces can finish later. Repair compares the files with the record and falls back on reserve
 * copies and the copies of each day.
 */
#include "state/save/SaveFolder.h"

#include "engine/base/Log.h"
#include "engine/files/Digests.h"
#include "engine/files/SafeFile.h"
#include "state/save/SaveFile.h"

#include <algorithm>
#include <sstream>

namespace Purrfold {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view recordName = "last.save", playerName = "player.json", freshEnding = ".fresh",
                           reserve = "RESERVE", removed = "-",
                           unknown = "unknown"; // as fingerprints

// The player or a board, as the last save left them.
bool IsProgress(std::string_view file) {
    // "level_a.json" counts; "level_aRESERVE.json" and "level_a.broken-1.json" don't. The
    // plain-name check also keeps names read from the record inside the folder.
    constexpr std::string_view ending = ".json";
    if (!IsPlainFileName(file) || !file.ends_with(ending)) return false;
    const std::string_view name = file.substr(0, file.size() - ending.size());
    return (name == "player" || name.starts_with("level_")) && !name.ends_with(reserve) &&
           name.find(".broken-") == name.npos;
}
bool IsProgress(const fs::directory_entry& entry) {
    return IsProgress(entry.path().filename().string());
}

template <class Do> void ForEachEntry(const fs::path& folder, Do act) {
    std::error_code failed;
    std::vector<fs::directory_entry> entries; // acting may change the folder
    for (fs::directory_iterator at(folder, failed), end; !failed && at != end; at.increment(failed))
        entries.push_back(*at);
    for (const auto& entry : entries)
        act(entry);
}

// Files are replaced, never changed: a second name for one keeps its content, at no cost. A copy of its own
// also outlives damage on the disk.
enum class Copy { SecondName, Own };
bool Duplicate(const fs::path& from, const fs::path& to, Copy kind) {
    std::error_code failed;
    if (kind == Copy::SecondName) fs::create_hard_link(from, to, failed);
    // Also the way out when no second name can be made, as on a disk without hard links; copy_file
    // then sets the error anew.
    if (failed || kind == Copy::Own) fs::copy_file(from, to, fs::copy_options::overwrite_existing, failed);
    if (failed) LogWarning("[SaveFolder] no copy of " + from.string() + ": " + failed.message());
    return !failed;
}

// Null stands both for no file and for one that can't be read; an empty file gives an empty text.
SaveFolder::Text ReadText(const fs::path& path) {
    const SafeFile file(path);
    auto text = file.Exists() ? file.Read() : Failure{};
    return text ? std::make_shared<std::string>(std::move(*text)) : nullptr;
}

// Two files, so that damage to one leaves the other.
void KeepTwice(const fs::path& place, const fs::path& copy, const std::string& fingerprint) {
    const SaveFolder::Text text = ReadText(place), kept = ReadText(copy);
    if (!text || Sha256(*text) != fingerprint || (kept && *kept == *text)) return;
    if (const auto written = SafeFile(copy).Write(*text); !written)
        LogWarning("[SaveFolder] " + written.Reason());
}

} // namespace

std::string ReserveName(std::string_view file) {
    const fs::path path(file);
    return path.stem().string() + std::string(reserve) + path.extension().string();
}

// Finishes a save whose record was written but whose files had not all taken their places. The
// fresh files go only after that has worked, because until then they may hold the only copy of the
// new texts.
SaveFolder::SaveFolder(fs::path path)
    : _path(std::move(path)) {
    ReadRecord();
    if (const auto placed = TakePlaces(); placed)
        DropFresh();
    else
        LogError("[SaveFolder] " + placed.Reason());
}

// For example "player.json.12.fresh". The number ties it to one record, so a leftover of another
// save is not taken for this one.
fs::path SaveFolder::FreshPath(const std::string& file, std::int64_t number) const {
    return _path / (file + "." + std::to_string(number) + std::string(freshEnding));
}

// ---- The record: a number, then a fingerprint and a name a line. A sign after the fingerprint says that the
// last save left the file alone.

namespace {
// A sign's position here is the value of Changed, for writing and reading alike: a new order in
// either would change the meaning of records already on disk.
constexpr std::string_view signs = " +="; // by Changed
}

void SaveFolder::ReadRecord() {
    const SafeFile file(_path / recordName);
    const auto text = file.Exists() ? file.Read() : std::string();
    if (!text) return LogError("[SaveFolder] " + text.Reason());
    std::istringstream lines(*text);
    lines >> _last.number;
    std::string fingerprint, name;
    // Takes a line such as "ab12+ level_a b.json": the fingerprint up to the blank, then all the
    // rest as the name, which may itself hold blanks.
    while (lines >> fingerprint && lines.get() == ' ' && std::getline(lines, name)) {
        if (!IsProgress(name)) { // a save may come from anybody
            LogWarning("[SaveFolder] the record names \"" + name + "\", which is none of its files");
            continue;
        }
        Entry& entry = _last.entries[name];
        // WriteRecord puts no sign for WithLastSave. A fingerprint must itself never end in one of
        // the signs, or its last letter would be cut off.
        if (const auto sign = signs.find(fingerprint.back()); sign != signs.npos) {
            entry.changed = Changed(sign);
            fingerprint.pop_back();
        }
        entry.fingerprint = fingerprint == removed ? "" : fingerprint;
    }
}

Result<Done> SaveFolder::WriteRecord(const Record& record) const {
    std::string text = std::to_string(record.number) + "\n";
    for (const auto& [name, entry] : record.entries) {
        text += entry.fingerprint.empty() ? std::string(removed) : entry.fingerprint;
        if (entry.changed != Changed::WithLastSave) text += signs[std::size_t(entry.changed)];
        text += " " + name + "\n";
    }
    return SafeFile(_path / recordName).Write(text);
}

// ---- Writing

SaveFolder::Record SaveFolder::Next(const Files& files) const {
    Record next{_last.number + 1, {}};
    // A file that this save leaves alone goes from WithLastSave to WithTheOneBefore, and with the
    // next save to Earlier. A removal isn't carried over, so its entry is gone one save later.
    for (const auto& [name, entry] : _last.entries)
        if (!entry.fingerprint.empty())
            next.entries[name] = {entry.fingerprint, entry.changed == Changed::WithLastSave
                                                         ? Changed::WithTheOneBefore
                                                         : Changed::Earlier};
    for (const auto& [name, text] : files)
        next.entries[name] = {text ? Sha256(*text) : "", Changed::WithLastSave};
    return next;
}

Result<Done> SaveFolder::Write(const Files& files, const std::string& day) {
    if (files.empty()) return Done{};
    // The fresh files bear the number of the last record, so they have to be placed before a new
    // number takes over.
    if (!_isPlaced)
        if (auto placed = TakePlaces(); !placed) return placed;
    Record next = Next(files);
    for (const auto& [name, text] : files) {
        if (!text) continue;
        if (auto written = SafeFile(FreshPath(name, next.number)).Write(*text); !written) {
            DropFresh();
            return written;
        }
    }
    // Before the record and the renaming, so the copy shows the files as the save before left
    // them.
    KeepDay(day);
    if (auto written = WriteRecord(next); !written) {
        DropFresh();
        return written;
    }
    _last = std::move(next);
    // The save counts from the record on, so trouble here doesn't make it fail: the next Write or
    // the next SaveFolder tries again.
    if (const auto placed = TakePlaces(); !placed) LogError("[SaveFolder] " + placed.Reason());
    return Done{};
}

// May be done twice: what has taken its place is not there any more.
Result<Done> SaveFolder::TakePlaces() {
    _isPlaced = false;
    for (const auto& [name, entry] : _last.entries)
        if (auto placed = TakePlace(name, entry); !placed) return placed;
    _isPlaced = true;
    return Done{};
}

Result<Done> SaveFolder::TakePlace(const std::string& name, const Entry& entry) const {
    const fs::path place = _path / name, before = _path / ReserveName(name),
                   fresh = FreshPath(name, _last.number);
    std::error_code failed, ignored;
    // Left alone by this save: the reserve, which may still hold an earlier state, gets the
    // present text, so that it matches the last save but one.
    if (entry.changed == Changed::WithTheOneBefore) {
        KeepTwice(place, before, entry.fingerprint);
    } else if (entry.fingerprint.empty()) {
        // The reserve goes first: if only the main file were gone, SaveFile::Read would load the
        // reserve and bring the board back.
        fs::remove(before, failed);
        if (!failed) fs::remove(place, failed);
    } else if (entry.changed == Changed::WithLastSave && fs::exists(fresh, ignored)) {
        if (fs::exists(place, ignored)) {
            // The old reserve must go, since a hard link can't be made over an existing name. The
            // present file then gets the reserve's name as well, and the rename below takes only
            // its main name away, so its content stays as the reserve.
            fs::remove(before, ignored);
            Duplicate(place, before, Copy::SecondName);
        }
        fs::rename(fresh, place, failed);
    }
    if (failed) return Failure{place.string() + " can't be replaced: " + failed.message()};
    return Done{};
}

void SaveFolder::DropFresh() const {
    ForEachEntry(_path, [](const fs::directory_entry& entry) {
        std::error_code ignored;
        fs::path name = entry.path().filename();
        if (name.extension() == ".new") name = name.stem(); // it was being written when the game was killed
        if (name.extension() == freshEnding) fs::remove(entry.path(), ignored);
    });
}

// ---- Copies

void SaveFolder::KeepDay(const std::string& day) const {
    const fs::path copies = _path / "Copies", today = copies / day, begun = today.string() + ".new";
    std::error_code failed;
    if (fs::is_symlink(copies, failed)) fs::remove(copies, failed); // nothing is written or removed elsewhere
    if (fs::exists(today, failed) || !fs::exists(_path / playerName, failed)) return;
    ForEachEntry(copies, [&](const fs::directory_entry& entry) {
        if (entry.path().extension() == ".new") fs::remove_all(entry.path(), failed); // never finished
    });
    // Gathered under another name and renamed at the end, so a folder that bears the day's name is
    // whole.
    fs::create_directories(begun, failed);
    bool isWhole = true;
    ForEachEntry(_path, [&](const fs::directory_entry& entry) {
        if (IsProgress(entry)) isWhole &= Duplicate(entry.path(), begun / entry.path().filename(), Copy::Own);
    });
    if (!isWhole) { // a board that it lacks would count as one that was not there yet
        fs::remove_all(begun, failed);
        return;
    }
    fs::rename(begun, today, failed);

    const auto days = Days(day);
    for (std::size_t i = DaysKept; i < days.size(); ++i)
        fs::remove_all(days[i], failed);
}

// Days that are still to come were written by a clock that was wrong: they count as the oldest.
std::vector<fs::path> SaveFolder::Days(const std::string& day) const {
    const fs::path copies = _path / "Copies", today = copies / day;
    std::vector<fs::path> days;
    ForEachEntry(copies, [&](const fs::directory_entry& entry) {
        if (entry.path().extension() != ".new") days.push_back(entry.path()); // else it was never finished
    });
    std::sort(days.begin(), days.end(), [&](const fs::path& a, const fs::path& b) {
        // With "b" as today, the folders a, b and c come in the order b, a, c. The names must
        // therefore sort as their days do.
        return std::pair(a <= today, a) > std::pair(b <= today, b);
    });
    return days;
}

// ---- Repair

SaveFolder::Files SaveFolder::Unplaced() const {
    // What the last save holds but could not put in place. A file that did take its place has no
    // fresh one left and is not listed; a null text stands for a removal, as in Write.
    Files files;
    for (const auto& [name, entry] : _last.entries)
        if (auto text = ReadText(FreshPath(name, _last.number)); text || entry.fingerprint.empty())
            files[name] = std::move(text);
    return files;
}

std::vector<SaveFolder::Files> SaveFolder::OlderSaves(const Files& last, const std::string& today) const {
    std::vector<Files> saves(1);
    for (const auto& [name, text] : last)
        saves[0][name] = ReadText(_path / ReserveName(name)); // none: the last save was its first

    for (const fs::path& day : Days(today)) {
        Files& files = saves.emplace_back();
        // Each present file is first listed as absent, then the day's texts fill in theirs: a
        // board begun since that day stays null.
        ForEachEntry(_path, [&](const fs::directory_entry& entry) {
            if (IsProgress(entry)) files[entry.path().filename().string()] = nullptr;
        });
        ForEachEntry(day, [&](const fs::directory_entry& entry) {
            files[entry.path().filename().string()] = ReadText(entry.path());
        });
    }
    return saves;
}

// Files that came here without a save of ours: from an older version of the game, or by hand.
void SaveFolder::ListTheUnknown(const Reads& reads) {
    ForEachEntry(_path, [&](const fs::directory_entry& entry) {
        const std::string name = entry.path().filename().string();
        if (!IsProgress(entry) || _last.entries.contains(name)) return;
        if (const Text text = ReadText(entry.path()); text && reads(name, *text))
            _last.entries[name] = {Sha256(*text), Changed::WithLastSave};
    });
}

SaveFolder::Text SaveFolder::FindSame(const std::string& name, const std::string& fingerprint) const {
    std::vector<fs::path> places{_path / ReserveName(name)};
    ForEachEntry(_path / "Copies",
                 [&](const fs::directory_entry& day) { places.push_back(day.path() / name); });
    for (const fs::path& place : places)
        if (Text text = ReadText(place); text && Sha256(*text) == fingerprint) return text;
    return nullptr;
}

SaveFolder::Text SaveFolder::FindOfAnyDay(const std::string& name, const Reads& reads,
                                          const std::string& today) const {
    for (const fs::path& day : Days(today))
        if (Text text = ReadText(day / name); text && reads(name, *text)) {
            LogWarning("[SaveFolder] " + name + " is as it was when " + day.filename().string() +
                       " began: nothing newer is left of it");
            return text;
        }
    return nullptr;
}

void SaveFolder::SetAside(const Files& files) const {
    for (const auto& [name, text] : files)
        if (const SafeFile file(_path / name); file.Exists())
            if (const auto aside = file.SetAside(); !aside) LogError("[SaveFolder] " + aside.Reason());
}

// Returns the texts to use instead of the files, with null for a file that should be absent, and
// writes none of them itself. Except for unplaced texts, the files they stand for are set aside.
// An empty result leaves the folder as it is.
SaveFolder::Files SaveFolder::Repair(const Reads& reads, const std::string& today) {
    if (!_isPlaced) return Unplaced();
    const std::string player(playerName);
    std::error_code ignored;
    if (!_last.entries.contains(player) &&
        (fs::exists(_path / player, ignored) || fs::exists(_path / ReserveName(player), ignored)))
        _last.entries[player] = {std::string(unknown), Changed::WithLastSave};

    const auto isAsSaved = [&](const std::string& name, const Text& text) {
        return text && Sha256(*text) == _last.entries[name].fingerprint;
    };
    // Else somebody put another save here, boards and all.
    const bool isOurSave = isAsSaved(player, ReadText(_path / player));

    Files last, same;
    bool isLastWhole = true;
    for (const auto& [name, entry] : _last.entries) {
        if (entry.fingerprint.empty()) continue;
        const Text text = ReadText(_path / name);
        if (entry.changed == Changed::WithLastSave) last[name] = text;
        if (isAsSaved(name, text)) continue;
        const bool canBeRead = text && reads(name, *text);
        // In a foreign save, a file that can be read is kept as it is. In our own, the exact text
        // is looked for first, and a readable file is kept only when no copy has it.
        Text copy = canBeRead && !isOurSave ? nullptr : FindSame(name, entry.fingerprint);
        if (canBeRead && !copy) {
            if (entry.fingerprint != unknown)
                LogWarning("[SaveFolder] " + name +
                           " is not as the last save left it: is it of another day?");
            continue;
        }
        if (!canBeRead) LogError("Can't load: " + (_path / name).string());
        if (!copy && name != player) {
            // A reserve that can be read is left to SaveFile::Read, which turns to it by itself; a
            // day's copy is sought only without one.
            const Text before = ReadText(_path / ReserveName(name));
            if (!before || !reads(name, *before)) copy = FindOfAnyDay(name, reads, today);
        }
        // A file that the last save wrote and that can't be had again breaks that save; one that
        // it had left alone doesn't.
        if (copy)
            same[name] = std::move(copy);
        else if (entry.changed == Changed::WithLastSave)
            isLastWhole = false;
    }
    ListTheUnknown(reads);
    if (isLastWhole) {
        SetAside(same);
        return same;
    }

    // A null text passes, as it stands for a file that wasn't there, but the player must have one.
    const auto isWhole = [&](const Files& files) {
        const auto player = files.find(std::string(playerName));
        return player != files.end() && player->second &&
               std::all_of(files.begin(), files.end(),
                           [&](auto& file) { return !file.second || reads(file.first, *file.second); });
    };
    const auto older = OlderSaves(last, today);
    const auto good = std::find_if(older.begin(), older.end(), isWhole);
    if (good == older.end()) return {};
    Files repaired = *good;
    if (good == older.begin()) // what that save had left alone
        for (const auto& [name, text] : same)
            repaired[name] = text;
    // This also takes away boards whose text is null, which would else be found beside an older
    // player.
    SetAside(repaired);
    LogWarning("[SaveFolder] an older save is loaded instead");
    return repaired;
}

} // namespace Purrfold
