/*
 * Chooses the music for the kind of place the player is in and crossfades to it. Each loaded scene
 * except the loading screen leads to PlayMusic, which does nothing while the kind stays the same.
 * TracksOf finds the list for the place, and ChangeTo fades the old source out while a random
 * track of that list fades in.
 */
#include "device/audio/MusicManager.h"

#include "engine/scene/Stage.h"
#include "state/events/EventStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

MusicManager::MusicManager() {
    _life += Service<Stage>().sceneLoaded.Connect([this] {
        // The loading screen is no place of its own: the old track sounds on until the real scene
        // is there.
        const bool isOnTheWay = Service<Stage>().Current().name == "LoadingScreen";
        if (!isOnTheWay) PlayMusic(Service<Location>().Scene);
    });
}

void MusicManager::PlayMusic(SceneKind place) {
    if (place == _place) return;
    _place = place;
    ChangeTo(TracksOf(place), TransitionTime);
}

void MusicManager::TransitionToMapSceneMusic(RealSeconds time) {
    if (_place == SceneKind::Map) return;
    // Set ahead of the scene, so that PlayMusic finds the map already in place when it loads and
    // does not start a second change.
    _place = SceneKind::Map;
    ChangeTo(TracksOf(_place), time);
}

const AudioDictionary::Tracks* MusicManager::TracksOf(SceneKind place) {
    const auto& dictionary = Service<AudioDictionary>();
    switch (place) {
    case SceneKind::Camp:
        return &dictionary.CampMusic;
    case SceneKind::Map:
        return &dictionary.MapMusic;
    case SceneKind::Level:
        return Service<Location>().IsSpeedLevel() ? &dictionary.SpeedLevelMusic : &dictionary.LevelMusic;
    case SceneKind::Event: {
        const auto event =
            PlayerPersistence::Instance().IsLoaded() ? Player().EventStates->GetCurrentLevelEvent() : nullptr;
        // Under the event's name, or that of its island, where others come back to.
        auto own = event ? dictionary.EventMusic.find(event->Name) : dictionary.EventMusic.end();
        if (event && own == dictionary.EventMusic.end())
            own = dictionary.EventMusic.find(Service<Location>().Level());
        // An entry with an empty list counts as none and gets the default music too.
        const bool hasOwn = own != dictionary.EventMusic.end() && !own->second.empty();
        return hasOwn ? &own->second : &dictionary.EventDefaultMusic;
    }
    case SceneKind::Nursery:
    case SceneKind::None:
        break;
    }
    return nullptr;
}

void MusicManager::ChangeTo(const AudioDictionary::Tracks* tracks, RealSeconds time) {
    if (_current) {
        _current->FadeTo(0, time);
        // The old source moves out of _current, which makes room for the new one while both sound.
        // The callback shares its ownership, so it lives until the fade is over and is then
        // stopped.
        const auto leaving = std::make_shared<SoundSource>(std::move(*_current));
        _fading += Service<Scheduler>().After(
            time, [leaving, track = std::exchange(_track, {})] { leaving->Stop(); });
        _current.reset();
    }
    if (!tracks) return; // the nursery is quiet
    // By now the old track is already fading, so an empty list ends in silence. The draw below
    // needs at least one track, as size() - 1 would wrap around at zero.
    if (tracks->empty())
        return LogWarning("You didn't provide audioclip for camp/map/level/speedlevel music");
    auto& sounds = Service<Sounds>();
    _track = (*tracks)[std::uniform_int_distribution<std::size_t>(0, tracks->size() - 1)(_random)];
    _current.emplace(sounds.NewSource(MixerGroup::Music));
    _current->SetLoop(true);
    // Silent before Play, or the track would burst in at full volume ahead of its fade.
    _current->SetVolume(0);
    _current->Play(sounds.Clip(_track));
    _current->FadeTo(1, time);
}

} // namespace Purrfold
