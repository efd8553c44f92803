// Adds up everything that sounds. Knows no device: whoever plays asks for the next samples.
#pragma once

#include "engine/time/Clocks.h"

#include <array>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string_view>
#include <vector>

namespace Purrfold {

// Recorded sound, ready to play: stereo samples, left and right in turn.
struct SoundClip {
    static constexpr int Rate = 44100;
    std::vector<std::int16_t> samples;

    std::size_t Frames() const { return samples.size() / 2; }
    double Seconds() const { return double(Frames()) / Rate; }
};
using SoundClipPointer = std::shared_ptr<const SoundClip>;

enum class MixerGroup { Sound, Music };

class Mixer {
public:
    Mixer();
    ~Mixer();

    // "SoundVolume" and "MusicVolume", in decibels: 0 is full, -80 and below silent.
    void SetParameter(std::string_view name, float decibels);
    float Parameter(std::string_view name) const;
    // Over all groups, 0 to 1.
    void SetMasterVolume(float volume);
    float MasterVolume() const;

    // The next stereo frames. Called by the thread that plays.
    void Render(std::int16_t* samples, std::size_t frames);

private:
    friend class SoundSource;
    struct Voice;
    struct Gain {
        float decibels = 0;
        float current = 1; // follows smoothly, so that nothing clicks
    };
    const Gain* FindGroup(std::string_view parameter) const;
    void Add(Voice& voice, float* sum, std::size_t frames, Gain group, float groupTarget) const;

    mutable std::mutex _lock;
    std::vector<std::shared_ptr<Voice>> _voices; // those that play
    std::array<Gain, 2> _groups;
    float _masterVolume = 1;
    std::vector<float> _sum;
};

// Plays one clip at a time, and falls silent when it is destroyed.
class SoundSource {
public:
    SoundSource(std::shared_ptr<Mixer> mixer, MixerGroup group);
    SoundSource(SoundSource&&) noexcept = default;
    SoundSource& operator=(SoundSource&& other) noexcept;
    ~SoundSource();

    void Play(SoundClipPointer clip); // from its beginning
    void Stop();
    void Resume(); // where it was stopped
    bool IsPlaying() const;
    SoundClipPointer Clip() const;

    void SetLoop(bool loop);
    void SetPitch(float pitch);   // 2 is an octave up, in half the time
    void SetVolume(float volume); // 0 to 1
    float Volume() const;
    void FadeTo(float volume, RealSeconds time);
    // Lets the clip play to its end with nobody holding the source.
    void Release() { _voice.reset(); }

private:
    std::shared_ptr<Mixer> _mixer;
    std::shared_ptr<Mixer::Voice> _voice;
};

} // namespace Purrfold
