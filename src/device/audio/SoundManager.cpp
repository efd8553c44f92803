/*
 * Plays one clip of a sound, at a pitch drawn from the sound's range, if the player has sounds on.
 * Ordinary sounds go straight to the mixer and may overlap; those marked OneInstance keep a source
 * of their own, which is used again.
 */
#include "device/audio/SoundManager.h"

#include "state/settings/SettingsPreset.h"

namespace Purrfold {

void SoundManager::PlaySound(const SoundInfo& sound, int clip) {
    if (sound.Clips.empty() || !SettingsPreset::GameSettings().sound) return;
    auto& sounds = Service<Sounds>();
    const std::size_t last = sound.Clips.size() - 1;
    // A number past the end takes the last clip: with three clips, 5 plays index 2.
    const std::size_t index = clip == AnyClip ? std::uniform_int_distribution<std::size_t>(0, last)(_random)
                                              : std::min(std::size_t(clip), last);
    if (!sound.OneInstance)
        return sounds.Play(sound.Clips[index], {sound.Volume, sound.MinPitch, sound.MaxPitch});
    // The key is the address of the SoundInfo, so that must stay the same between calls.
    SoundSource& source = _single.try_emplace(&sound, sounds.NewSource()).first->second;
    source.SetVolume(sound.Volume);
    source.SetPitch(std::uniform_real_distribution<float>(sound.MinPitch, sound.MaxPitch)(_random));
    source.Play(sounds.Clip(sound.Clips[index]));
}

void SoundManager::PlaySoundDelayed(const SoundInfo& sound, RealSeconds delay) {
    if (sound.Clips.empty() || !SettingsPreset::GameSettings().sound) return;
    // Holds a reference, so the sound must outlive the delay. PlaySound checks the setting again,
    // and a sound switched off meanwhile stays silent.
    _delayed += Service<Scheduler>().After(delay, [this, &sound] { PlaySound(sound); });
}

} // namespace Purrfold
