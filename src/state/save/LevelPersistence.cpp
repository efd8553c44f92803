#include "state/save/LevelPersistence.h"

#include "data/catalogue/LevelLoader.h"
#include "state/board/LevelJState.h"
#include "state/outside/GameLogging.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <algorithm>

namespace Purrfold {

namespace {

SaveFile FileOf(const std::string& name) {
    return SaveFile("level_" + name);
}

std::unique_ptr<LevelJState> NewBoard(const std::string& name) {
    return std::make_unique<LevelJState>(ShopState(LevelLoader::Instance().Get(name)->ShopSlots));
}

struct LiveBoards {
    std::map<std::string, std::weak_ptr<LevelPersistence>> byName;
};

} // namespace

LevelPersistence::LevelPersistence(std::string name)
    : _name(std::move(name)) {
    (void)FileOf(_name);
}
LevelPersistence::~LevelPersistence() = default;

Task<std::shared_ptr<LevelPersistence>> LevelPersistence::GetInstanceAsync(std::string name) {
    auto& known = Service<LiveBoards>().byName[name];
    if (auto live = known.lock()) co_return live;
    auto board = std::make_shared<LevelPersistence>(name);
    co_await board->LoadAsync();
    known = board;
    co_return board;
}

std::shared_ptr<LevelPersistence> LevelPersistence::Find(const std::string& name) {
    const auto& boards = Service<LiveBoards>().byName;
    const auto found = boards.find(name);
    return found == boards.end() ? nullptr : found->second.lock();
}

bool LevelPersistence::IsSaveExists(const std::string& name) {
    return FileOf(name).Exists();
}
Task<bool> LevelPersistence::TryRemove(std::string name) {
    co_return FileOf(name).Remove();
}

bool LevelPersistence::IsPaused(const LevelProgressState* progress) {
    return progress && progress->Status == LevelProgressStatus::ACTIVE;
}

namespace {

// No items, although cells speak of some or there are no cells at all. A player may have used up every item.
bool HasLostItsItems(const LevelJState& board) {
    const auto& cells = board.FieldMatrix;
    return board.Items.IsEmpty() &&
           (cells.IsEmpty() || std::any_of(cells.begin(), cells.end(),
                                           [](const FieldState& cell) { return cell.ItemID() != 0; }));
}

} // namespace

std::unique_ptr<LevelJState> LevelPersistence::LoadSaved() const {
    const SaveFile file = FileOf(_name);
    auto saved = file.Load<LevelJState>();
    if (saved && _name == "level_1" && HasLostItsItems(*saved)) {
        LogError("Detected corrupted save of level_1; a new one is begun");
        file.SetAside();
        saved = NewBoard(_name);
    }
    if (saved) {
        saved->ShopState.Bind(LevelLoader::Instance().Get(_name)->ShopSlots);
        file.Save(*saved);
    }
    return saved;
}

Task<LevelJState*> LevelPersistence::LoadAsync() {
    std::unique_ptr<LevelJState> state;
    try {
        state = LoadSaved();
    } catch (const std::exception& error) {
        LogException("LevelPersistence", error);
        Service<IGameLogging>().OnErrorLevelLoad(error.what(), "");
    }
    _state = state ? std::move(state) : NewBoard(_name);
    co_return _state.get();
}

Task<bool> LevelPersistence::SaveAsync() {
    co_return FileOf(_name).Save(State());
}

Task<bool> LevelPersistence::ResetAsync() {
    _state = NewBoard(_name);
    if (const auto progress = Player().GetLevelByName(_name)) {
        progress->Status = LevelProgressStatus::NONE;
        progress->OvertimePurchasesTotalCount = 0;
    }
    co_return co_await SaveAsync();
}

} // namespace Purrfold
