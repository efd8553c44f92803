/*
 * Holds the one player state and decides where it comes from: a text that Saves has not written
 * yet, or else player.json with its reserve, then an older save, then a new player. Each way ends
 * in SetState, which tells the listeners of stateReplaced. Writing goes through Saves.
 */
#include "state/save/PlayerPersistence.h"

#include "data/catalogue/ConstantsLoader.h"
#include "state/Clock.h"
#include "state/player/PlayerJState.h"
#include "state/save/Json.h"
#include "state/save/OlderSaves.h"
#include "state/save/SaveFile.h"
#include "state/save/Saves.h"

namespace Purrfold {

// Defined here, where PlayerJState is complete: the header only declares it, and unique_ptr needs
// the whole type to delete it.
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
    // The old state is held until the listeners have run, so they may still touch what belongs to
    // it.
    const auto old = std::exchange(_state, std::move(state));
    LogInfo("New player state setted");
    stateReplaced();
}

std::string PlayerPersistence::Stamp() {
    const ServerTime now = Now();
    State().OfflineTimeStamp = now.UnixSeconds();
    State().UTCTime = now;
    State().DrawId(); // a save uses up one identifier, so that two devices with one save part ways
    return ToJson(State());
}

Task<PlayerJState*> PlayerPersistence::LoadAsync() {
    auto& saves = Service<Saves>();
    if (_state) saves.Open();
    std::unique_ptr<PlayerJState> saved;
    // An unwritten text outranks the files. When it is null or can't be read, a new player follows
    // and the files aren't tried.
    if (const auto* unwritten = saves.FindUnwritten(FileName)) {
        saved = std::make_unique<PlayerJState>();
        if (!*unwritten || !FromJson(**unwritten, *saved)) saved = nullptr;
    } else {
        if (const SaveFile file("player"); file.Exists() || file.HasReserve())
            saved = file.Load<PlayerJState>();
        if (!saved) saved = ImportOlderPlayer();
    }
    if (!saved) {
        SetState(std::make_unique<PlayerJState>(PlayerLoader::Instance().Get()));
        co_return _state.get();
    }
    // In place before AfterLoad, so that Player() already answers with this state. If AfterLoad
    // throws, the player is kept as it then stands.
    SetState(std::move(saved));
    try {
        _state->AfterLoad();
    } catch (const std::exception& error) {
        LogException("PlayerPersistence", error);
        Service<IGameLogging>().OnErrorPlayerLoad(error.what(), "");
    }
    co_return _state.get();
}

Task<bool> PlayerPersistence::SaveAsync() {
    co_return co_await Service<Saves>().WriteAsync();
}

Task<bool> PlayerPersistence::ResetAsync() {
    SetState(std::make_unique<PlayerJState>(PlayerLoader::Instance().Get()));
    _state->UpdateLastLevel();
    co_return co_await SaveAsync();
}

} // namespace Purrfold
