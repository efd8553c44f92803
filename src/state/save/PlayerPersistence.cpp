#include "state/save/PlayerPersistence.h"

#include "data/catalogue/ConstantsLoader.h"
#include "state/Clock.h"
#include "state/player/PlayerJState.h"

namespace Purrfold {

namespace {
const SaveFile& File() {
    static const SaveFile file("player");
    return file;
}
} // namespace

PlayerPersistence::PlayerPersistence() = default;
PlayerPersistence::~PlayerPersistence() = default;
PlayerPersistence& PlayerPersistence::Instance() {
    return Service<PlayerPersistence>();
}

PlayerJState& PlayerPersistence::State() const {
    if (!_state) throw std::logic_error("[PlayerPersistence] the player was not loaded yet");
    return *_state;
}
PlayerJState& Player() {
    return PlayerPersistence::Instance().State();
}

void PlayerPersistence::SetState(std::unique_ptr<PlayerJState> state) {
    const auto old = std::exchange(_state, std::move(state));
    LogInfo("New player state setted");
    stateReplaced();
}

bool PlayerPersistence::Write() {
    _state->DrawId(); // a save uses up one identifier, so that two devices with one save part ways
    return File().Save(*_state);
}

Task<PlayerJState*> PlayerPersistence::LoadAsync() {
    auto saved = File().Load<PlayerJState>();
    if (!saved) {
        SetState(std::make_unique<PlayerJState>(PlayerLoader::Instance().Get()));
        co_return _state.get();
    }
    SetState(std::move(saved));
    Write();
    try {
        _state->AfterLoad();
    } catch (const std::exception& error) {
        LogException("PlayerPersistence", error);
        Service<IGameLogging>().OnErrorPlayerLoad(error.what(), "");
    }
    co_return _state.get();
}

Task<bool> PlayerPersistence::SaveAsync() {
    const ServerTime now = Now();
    State().OfflineTimeStamp = now.UnixSeconds();
    State().UTCTime = now;
    co_return Write();
}

Task<bool> PlayerPersistence::ResetAsync() {
    SetState(std::make_unique<PlayerJState>(PlayerLoader::Instance().Get()));
    _state->UpdateLastLevel();
    co_return co_await SaveAsync();
}

} // namespace Purrfold
