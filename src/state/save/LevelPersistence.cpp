/*
 * Keeps one live LevelPersistence per board name and loads, replaces, resets and saves the state
 * of that board. GetInstanceAsync makes a board or finds it in LiveBoards, which holds weak
 * pointers, so a board lives as long as somebody uses it. Loading looks first at what Saves has
 * not written yet, then at the file, then at older saves, and falls back on a new board. Changes
 * reach the disk through Saves, to which MarkChanged hands the board.
 */
#include "state/save/LevelPersistence.h"

#include "data/catalogue/LevelLoader.h"
#include "state/board/LevelJState.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/OlderSaves.h"
#include "state/save/PlayerPersistence.h"
#include "state/save/SaveFile.h"
#include "state/save/Saves.h"

#include <algorithm>

namespace Purrfold {

namespace {

SaveFile FileOf(const std::string& name) {
    return SaveFile("level_" + name);
}

std::unique_ptr<LevelJState> NewBoard(const std::string& name) {
    return std::make_unique<LevelJState>(ShopState(LevelLoader::Instance().Get(name)->ShopSlots));
}

// The entry of a board that is gone stays here with an expired pointer, so each use has to lock it
// and test the result.
struct LiveBoards {
    std::map<std::string, std::weak_ptr<LevelPersistence>> byName;
};

} // namespace

LevelPersistence::LevelPersistence(std::string name)
    : _name(std::move(name)) {
    (void)FileOf(_name);
}
LevelPersistence::~LevelPersistence() = default;

std::string LevelPersistence::FileName() const {
    return FileOf(_name).Name();
}

Task<std::shared_ptr<LevelPersistence>> LevelPersistence::GetInstanceAsync(std::string name) {
    // A reference into the map, which stays valid while other boards are added.
    auto& known = Service<LiveBoards>().byName[name];
    if (auto live = known.lock()) co_return live;
    auto board = std::make_shared<LevelPersistence>(name);
    board->LoadAgain();
    // Entered after loading, so Find doesn't hand out a board that has no state yet.
    known = board;
    co_return board;
}

// Loads nothing: gives null for a board that isn't live. It uses find because the index operator
// would add an entry for each name asked.
std::shared_ptr<LevelPersistence> LevelPersistence::Find(const std::string& name) {
    const auto& boards = Service<LiveBoards>().byName;
    const auto found = boards.find(name);
    return found == boards.end() ? nullptr : found->second.lock();
}

void LevelPersistence::LoadAllAgain() {
    // The lock keeps a board alive until its loading is done.
    for (const auto& [name, board] : Service<LiveBoards>().byName)
        if (const auto live = board.lock()) live->LoadAgain();
}

bool LevelPersistence::IsSaveExists(const std::string& name) {
    const SaveFile file = FileOf(name);
    // Three cases: no pointer means nothing is waiting and the file decides; a pointer to null
    // means that a removal is waiting; otherwise a text waits, and the save counts as there before
    // it is on disk.
    const auto* unwritten = Service<Saves>().FindUnwritten(file.Name());
    return unwritten ? *unwritten != nullptr : file.Exists();
}

Task<bool> LevelPersistence::TryRemove(std::string name) {
    auto& saves = Service<Saves>();
    saves.Remove(FileOf(name).Name());
    saves.Ask();
    co_return true;
}

bool LevelPersistence::IsPaused(const LevelProgressState* progress) {
    return progress && progress->Status == LevelProgressStatus::ACTIVE;
}

namespace {

// No items, although cells speak of some. A player may have used up every item.
bool HasLostItsItems(const LevelJState& board) {
    const auto& cells = board.FieldMatrix;
    return board.Items.IsEmpty() &&
           std::any_of(cells.begin(), cells.end(), [](const FieldState& cell) { return cell.ItemID() != 0; });
}

// No cells, although it was played; or it does not say whether it was, as every board does that we write.
bool HasLostItsCells(const LevelJState& board, std::string_view json) {
    if (!board.FieldMatrix.IsEmpty()) return false;
    // The text is asked instead of the board, because once it is read, a missing member can't be
    // told from a saved false. Without cells, a text that says false passes, while one that says
    // true or nothing is refused.
    const auto saved = JsonValue::Parse(json);
    const JsonValue* wasPlayed = saved ? saved->Find("EverInitialized") : nullptr;
    return !wasPlayed || wasPlayed->Bool();
}

Result<Done> ReadBoard(std::string_view json, LevelJState& board) {
    auto read = FromJson(json, board);
    if (read && (HasLostItsItems(board) || HasLostItsCells(board, json)))
        return Failure{"Detected corrupted save: its items or cells are missing"};
    return read;
}

} // namespace

// The board is filled as far as reading got, so its contents count only when the result is true.
bool LevelPersistence::Read(std::string_view json, LevelJState& board) {
    return bool(ReadBoard(json, board));
}

// Gives null when there is nothing to load, and throws when a waiting text can't be read;
// LoadAgain deals with both.
std::unique_ptr<LevelJState> LevelPersistence::LoadSaved() const {
    const SaveFile file = FileOf(_name);
    std::unique_ptr<LevelJState> saved;
    if (const auto* unwritten = Service<Saves>().FindUnwritten(file.Name())) {
        // A removal is waiting. Going on would bring the board back from the file that may still
        // be on disk, or from an older save.
        if (!*unwritten) return nullptr;
        saved = std::make_unique<LevelJState>();
        if (const auto read = FromJson(**unwritten, *saved); !read) throw std::runtime_error(read.Reason());
    } else {
        // The reserve alone is enough to try: the file itself may be gone.
        if (file.Exists() || file.HasReserve())
            saved = file.Load<LevelJState>([] { return std::make_unique<LevelJState>(); }, ReadBoard);
        if (!saved) saved = ImportOlderBoard(_name);
    }
    // The shop's slots come from the level's data and are bound after each load; NewBoard passes
    // them to the constructor instead.
    if (saved) saved->ShopState.Bind(LevelLoader::Instance().Get(_name)->ShopSlots);
    return saved;
}

void LevelPersistence::LoadAgain() {
    std::unique_ptr<LevelJState> state;
    try {
        state = LoadSaved();
    } catch (const std::exception& error) {
        LogException("LevelPersistence", error);
        Service<IGameLogging>().OnErrorLevelLoad(error.what(), "");
    }
    // A failed load ends up here like a missing save, with a new board in memory. Nothing is
    // marked as changed, so this step alone doesn't overwrite the file.
    Replace(state ? std::move(state) : NewBoard(_name));
}

void LevelPersistence::Replace(std::unique_ptr<LevelJState> state) {
    // The former state is kept, not destroyed, so references into it remain valid after a reload.
    // They don't follow to the new state and have to be fetched again.
    if (_state) _former.push_back(std::move(_state));
    _state = std::move(state);
}

void LevelPersistence::MarkChanged() {
    // shared_from_this needs an owning shared_ptr, such as GetInstanceAsync makes; for an object
    // without one it throws.
    Service<Saves>().Add(shared_from_this());
}

Task<bool> LevelPersistence::SaveAsync() {
    MarkChanged();
    co_return co_await Service<Saves>().WriteAsync();
}

Task<bool> LevelPersistence::ResetAsync() {
    // The new board must be in place before SaveAsync, which hands this object to Saves.
    Replace(NewBoard(_name));
    // The player may have no entry for this board, and then only the board itself is reset.
    if (const auto progress = Player().GetLevelByName(_name)) {
        progress->Status = LevelProgressStatus::NONE;
        progress->OvertimePurchasesTotalCount = 0;
    }
    co_return co_await SaveAsync();
}

} // namespace Purrfold
