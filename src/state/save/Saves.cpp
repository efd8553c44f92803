/*
 * Gathers the player and the changed boards as JSON texts in _unwritten, keyed by file name, and
 * hands them to the SaveFolder as one save. After a failed write the texts stay there, and
 * ReadText looks there before it looks at the disk. With a worker, WriteAsync marks a save in
 * _next, WriteNext passes a copy of _unwritten to the worker when the frame ends, and Written
 * sorts out the result through the scheduler. Without one, the write happens inside the call.
 */
#include "state/save/Saves.h"

#include "engine/files/Preferences.h"
#include "engine/files/SafeFile.h"
#include "engine/time/BackgroundWorker.h"
#include "state/Clock.h"
#include "state/board/LevelJState.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"
#include "state/save/SaveFile.h"

#include <unistd.h>

namespace Purrfold {

namespace {

constexpr RealSeconds afterAChange{1.5}, afterAFailure{10};

// The right to write is checked first, the room only after it. With 5 MiB left the answer is
// DiskIsFull, as 8 << 20 bytes are 8 MiB; with 20 MiB left, or when the room can't be found out,
// it is NotAllowed.
Saves::Trouble WhatIsWrong() {
    constexpr std::uintmax_t enough = 8 << 20; // bytes
    const auto folder = GetSaveFolder();
    if (::access(folder.c_str(), W_OK) != 0) return Saves::Trouble::NotAllowed;
    std::error_code failed;
    const auto space = std::filesystem::space(folder, failed);
    return !failed && space.available < enough ? Saves::Trouble::DiskIsFull : Saves::Trouble::NotAllowed;
}

} // namespace

Saves::Saves() = default;
Saves::~Saves() = default;

bool Saves::CanRead(const std::string& file, const std::string& text) {
    if (file == PlayerPersistence::FileName) {
        PlayerJState player;
        return bool(FromJson(text, player));
    }
    LevelJState board;
    return !file.starts_with("level_") || LevelPersistence::Read(text, board);
}

void Saves::Open() {
    // A job still running on the worker uses _folder, which is replaced below.
    if (_worker) _worker->Finish();
    _unwritten.clear();
    _changed.clear();
    _played = nullptr;
    _isReplaced = false;
    _folder = std::make_unique<SaveFolder>(GetSaveFolder());
    auto repaired = _folder->Repair(CanRead, Today());
    if (repaired.empty()) return;
    Written(repaired, _folder->Write(repaired, Today()));
    // What can't be written now is read from here.
    if (_hasFailed || !_folder->IsPlaced()) _unwritten.merge(repaired);
}

void Saves::NeedFolder() {
    if (!_folder) Open();
}

Result<Done> Saves::Replace(const SaveFolder::Files& files) {
    NeedFolder();
    WaitForDisk();
    SaveFolder::Files all = files;
    // insert skips names that are there already, so for a file in both maps the caller's text
    // wins.
    all.insert(_unwritten.begin(), _unwritten.end()); // boards that nobody replaces
    auto written = _folder->Write(all, Today());
    if (!written) return written;
    // From here Collect does nothing until Open resets this, so the old player and boards in
    // memory can't overwrite the new files.
    _isReplaced = true;
    _asked.Disconnect();
    _unwritten.clear();
    // What could not take its place yet is read from here.
    if (!_folder->IsPlaced()) _unwritten = std::move(all);
    return written;
}

std::string Saves::Today() {
    return ToIso8601(UtcDate(Now())).substr(0, std::string_view("2026-12-25").size());
}

// ---- What is saved

void Saves::Play(std::shared_ptr<LevelPersistence> board) {
    // Runs while _played still holds the board that is left; afterwards its last state could be
    // missing from the save.
    if (!board) Collect(); // with the player: what is not written yet is one save, too
    _played = std::move(board);
}

void Saves::Add(std::shared_ptr<LevelPersistence> board) {
    _changed.insert(std::move(board));
}

const SaveFolder::Text* Saves::FindUnwritten(const std::string& file) {
    NeedFolder();
    const auto found = _unwritten.find(file);
    return found == _unwritten.end() ? nullptr : &found->second;
}

std::optional<std::string> Saves::ReadText(const std::string& file) {
    if (const auto* unwritten = FindUnwritten(file))
        return *unwritten ? std::optional(**unwritten) : std::nullopt;
    const SafeFile saved(GetSaveFolder() / file);
    if (!saved.Exists()) return std::nullopt;
    auto text = saved.Read();
    if (!text) throw std::runtime_error("[Saves] " + text.Reason());
    return std::move(*text);
}

void Saves::Remove(const std::string& file) {
    NeedFolder();
    // A board left in _played or _changed would be turned into text by the next CollectBoards, and
    // that would replace the null below that removes the file.
    const auto isIt = [&](const auto& board) { return board && board->FileName() == file; };
    if (isIt(_played)) _played = nullptr;
    std::erase_if(_changed, isIt);
    _unwritten[file] = nullptr;
}

void Saves::CollectBoards() {
    beforeWrite();
    auto boards = std::exchange(_changed, {});
    if (_played) boards.insert(_played);
    for (const auto& board : boards) {
        auto text = std::make_shared<std::string>();
        text->reserve(_roomForBoard);
        JsonWriter(*text).Write(board->State());
        _roomForBoard = std::max(_roomForBoard, text->size() + text->size() / 8);
        _unwritten[board->FileName()] = std::move(text);
    }
}

void Saves::Collect() {
    const bool isAnythingLoaded = _folder || PlayerPersistence::Instance().IsLoaded();
    if (_isReplaced || !isAnythingLoaded) return;
    NeedFolder();
    CollectBoards();
    if (auto& player = PlayerPersistence::Instance(); player.IsLoaded())
        _unwritten[PlayerPersistence::FileName] = std::make_shared<std::string>(player.Stamp());
}

// ---- When

void Saves::AskAfter(RealSeconds delay) {
    _asked = Service<Scheduler>().After(delay, [this] {
        // The lambda takes Saves as a parameter instead of capturing it: the coroutine may outlive
        // this temporary lambda and its captures, but it keeps its parameters.
        Spawn([](Saves& saves) -> Task<> { co_await saves.WriteAsync(); }(*this)).Release();
    });
}

// A pending save is not put off by further changes: those at 0 and at 1 second are both saved at
// 1.5. After a failure the pending retry serves instead.
void Saves::Ask() {
    if (!_asked.IsConnected() && PlayerPersistence::Instance().IsLoaded()) AskAfter(afterAChange);
}

Task<bool> Saves::WriteAsync() {
    _asked.Disconnect();
    if (_isReplaced) co_return false;
    if (!_worker) {
        Collect();
        const auto files = _unwritten;
        const auto outcome = _folder->Write(files, Today());
        Written(files, outcome);
        co_return bool(outcome);
    }
    if (!_next) {
        _next.emplace();
        Service<Scheduler>().EndOfFrame([this] { WriteNext(); }).Release();
    }
    // A copy, because WriteNext empties _next before the outcome is known.
    const TaskSource<bool> outcome = *_next;
    co_return co_await outcome;
}

void Saves::WriteNext() {
    if (_isWriting || !_next) return;
    Collect();
    _isWriting = true;
    if (auto preferences = Service<Preferences>().WriteLater()) _worker->Do(std::move(preferences));
    // The copied map shares its texts with _unwritten, where a newer state gets a new text instead
    // of changing the old one. Taking _next makes later callers mark another save, since their
    // changes may not be in this copy.
    _worker->Do([this, files = _unwritten, day = Today(), told = *std::exchange(_next, std::nullopt),
                 &scheduler = Service<Scheduler>()] {
        const auto outcome = _folder->Write(files, day);
        scheduler.Post([this, files, outcome, told] {
            _isWriting = false;
            Written(files, outcome);
            told.Complete(bool(outcome));
            WriteNext();
        });
    });
}

void Saves::Written(const SaveFolder::Files& files, const Result<Done>& outcome) {
    if (outcome && !_folder->IsPlaced()) {
        AskAfter(afterAFailure); // it counts, but is still to be read from here
        return;
    }
    if (outcome) {
        // Compares pointers, not contents. If a board was collected again or removed while its old
        // text was being written, _unwritten holds another pointer by now, and that entry stays
        // for the next save.
        for (const auto& [name, text] : files)
            if (const auto held = _unwritten.find(name); held != _unwritten.end() && held->second == text)
                _unwritten.erase(held);
        if (std::exchange(_hasFailed, false)) LogInfo("[Saves] the game can be saved again");
        return;
    }
    LogError("Can't save JSON: " + outcome.Reason());
    AskAfter(afterAFailure);
    if (!std::exchange(_hasFailed, true)) failed(WhatIsWrong());
}

void Saves::WriteApart(const SaveFile& file, std::string text) {
    const auto write = [to = SafeFile(file.Path()).KeepPreviousAs(file.ReservePath()),
                        text = std::move(text)] {
        if (const auto written = to.Write(text); !written) LogError("Can't save JSON: " + written.Reason());
    };
    if (_worker)
        _worker->Do(write);
    else
        write();
}

void Saves::UseWorker() {
    if (!_worker) _worker = std::make_unique<BackgroundWorker>();
}

void Saves::WaitForDisk() {
    if (_worker) _worker->Finish();
}

void Saves::Finish() {
    if (!_worker) return;
    // Comes first, as the folder takes one Write at a time. What the worker just wrote may still
    // be in _unwritten, because Written comes later through the scheduler; it is then written once
    // more.
    WaitForDisk();
    Collect();
    if (_unwritten.empty()) return;
    if (const auto last = _folder->Write(_unwritten, Today()); !last)
        LogError("Can't save JSON: " + last.Reason());
}

} // namespace Purrfold
