/*
 * Fills the dictionary of music and sounds from JSON, once, in the constructor, and finds the
 * sound of a moment by its name. A failed read is logged and does not stop the game.
 */
#include "device/audio/AudioDictionary.h"

#include "engine/base/Log.h"
#include "engine/files/Resources.h"

namespace Purrfold {

namespace {

// Get uses the number of a GameSound as the index here, so the order must follow that enum, and
// each name must match its key under "Sounds".
constexpr const char* momentNames[] = {
    "ItemOpenedInCollection",
    "LevelComplete",
    "LevelCompleteStar1",
    "LevelCompleteStar2",
    "LevelCompleteStar3",
    "LevelCompleteRecord",
    "MergeThree",
    "MergeFive",
    "ItemTap",
    "CloudsRevealed",
    "KeyCloudsRevealed",
    "PremiumCloudsRevealed",
    "OpenChest",
    "QuestComplete",
    "MiracleCreated",
};

} // namespace

AudioDictionary::AudioDictionary() {
    const auto text = Service<Resources>().LoadText("AudioDictionary", "json");
    const auto read = text ? FromJson(*text, *this) : Result<Done>(Failure{text.Reason()});
    if (!read) LogError("[AudioDictionary] " + read.Reason());
}

const SoundInfo& AudioDictionary::Get(GameSound sound) const {
    // Static, because a reference to it is returned. It has no clips, which SoundManager takes as
    // nothing to play.
    static const SoundInfo silence;
    const auto found = _sounds.find(momentNames[std::size_t(sound)]);
    return found == _sounds.end() ? silence : found->second;
}

} // namespace Purrfold
