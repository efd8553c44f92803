// One track for each kind of place, which gives way to the next one while the player travels.
#pragma once

#include "device/audio/AudioDictionary.h"
#include "engine/sound/Sounds.h"
#include "state/outside/Location.h"

#include <optional>

namespace Purrfold {

class MusicManager {
public:
    static constexpr RealSeconds TransitionTime{3.5};

    MusicManager();
    // From one level to the next the track goes on.
    void PlayMusic(SceneKind place);
    void TransitionToMapSceneMusic(RealSeconds time);

    SceneKind Place() const { return _place; }
    std::string Track() const { return _track; } // what plays, or fades in

private:
    static const AudioDictionary::Tracks* TracksOf(SceneKind place);
    void ChangeTo(const AudioDictionary::Tracks* tracks, RealSeconds time);

    SceneKind _place = SceneKind::None;
    std::string _track;
    std::optional<SoundSource> _current;
    std::minstd_rand _random{std::random_device{}()};
    Lifetime _life;
    Lifetime _fading; // each keeps its source until nobody hears it
};

} // namespace Purrfold
