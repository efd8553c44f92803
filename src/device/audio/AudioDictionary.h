// Which clips the game plays when: "content/AudioDictionary.json".
#pragma once

#include "engine/base/GameContext.h"
#include "state/outside/GameSounds.h"
#include "state/save/Json.h"

#include <map>
#include <string>
#include <vector>

namespace Purrfold {

struct SoundInfo {
    std::vector<std::string> Clips; // one of them, drawn anew each time
    float MinPitch = 1, MaxPitch = 1, Volume = 1;
    bool OneInstance = false; // begins anew instead of sounding twice

    template <class Archive> void Fields(Archive& a) {
        a("Clips", Clips);
        a("MinPitch", MinPitch, 1);
        a("MaxPitch", MaxPitch, 1);
        a("Volume", Volume, 1);
        a("OneInstance", OneInstance);
    }
};

class AudioDictionary {
public:
    using Tracks = std::vector<std::string>;

    AudioDictionary();

    Tracks CampMusic, MapMusic, LevelMusic, SpeedLevelMusic, EventDefaultMusic;
    std::map<std::string, Tracks> EventMusic; // by event

    const SoundInfo& Get(GameSound sound) const;

    template <class Archive> void Fields(Archive& a) {
        a("CampMusic", CampMusic);
        a("MapMusic", MapMusic);
        a("LevelMusic", LevelMusic);
        a("SpeedLevelMusic", SpeedLevelMusic);
        a("EventDefaultMusic", EventDefaultMusic);
        a("EventMusic", EventMusic);
        a("Sounds", _sounds);
    }

private:
    std::map<std::string, SoundInfo> _sounds; // by the name of their moment
};

} // namespace Purrfold
