/*
 * Sums the playing voices into a block of stereo 16-bit samples whenever Render is called. A
 * SoundSource steers a Voice that it shares with the mixer: Play and Resume put it in the mixer's
 * list, Stop lets it fade, and Render drops it once faded. The game and the playing thread meet at
 * the mixer's one mutex, which the sources lock too. Volumes are set as targets, and Render walks
 * towards them sample by sample.
 */
#include "engine/sound/Mixer.h"

#include "engine/base/Log.h"

#include <cmath>

namespace Purrfold {

namespace {

constexpr float Silence = -80;
constexpr float QuickChange = 1.f / 256; // a step in volume takes 256 samples, too short to hear and no click
constexpr std::array<std::string_view, 2> ParameterNames{"SoundVolume", "MusicVolume"};

// At the floor the gain is a true 0, not the 0.0001 that -80 dB would give; above it, -20 dB gives
// 0.1.
float GainOf(float decibels) {
    return decibels <= Silence ? 0 : std::pow(10.f, decibels / 20);
}

float Approach(float value, float target, float step) {
    return value < target ? std::min(value + step, target) : std::max(value - step, target);
}

// Quiet sound passes untouched; many at once are pressed together instead of breaking.
std::int16_t Limited(float sample) {
    // A sum of 1.0 comes out as 0.8 + 0.2 * tanh(1), about 0.952. Louder sums near 1 without
    // passing it, so the cast below can't overflow.
    constexpr float knee = 0.8f;
    const float size = std::abs(sample);
    if (size > knee)
        sample = std::copysign(knee + (1 - knee) * std::tanh((size - knee) / (1 - knee)), sample);
    return std::int16_t(sample * 32767);
}

} // namespace

struct Mixer::Voice {
    SoundClipPointer clip;
    double position = 0; // in frames of the clip
    float pitch = 1;
    float volume = 1, targetVolume = 1, volumeStep = QuickChange;
    float opening = 0; // 0 to 1 and back where playing starts and stops
    MixerGroup group = MixerGroup::Sound;
    bool loop = false;
    bool playing = false;

    bool IsFaded() const { return !playing && opening <= 0; }
};

Mixer::Mixer() = default;
Mixer::~Mixer() = default;

// Expects the caller to hold _lock, which can't be taken twice. The index found in ParameterNames
// serves for _groups, so the names must keep the order of MixerGroup, by which Render picks a
// voice's gain.
const Mixer::Gain* Mixer::FindGroup(std::string_view parameter) const {
    for (std::size_t i = 0; i < _groups.size(); ++i)
        if (ParameterNames[i] == parameter) return &_groups[i];
    LogError("[Mixer] no parameter \"" + std::string(parameter) + "\"");
    return nullptr;
}

void Mixer::SetParameter(std::string_view name, float decibels) {
    const std::scoped_lock lock(_lock);
    if (const Gain* group = FindGroup(name)) const_cast<Gain*>(group)->decibels = decibels;
}

float Mixer::Parameter(std::string_view name) const {
    const std::scoped_lock lock(_lock);
    const Gain* group = FindGroup(name);
    return group ? group->decibels : 0;
}

void Mixer::SetMasterVolume(float volume) {
    const std::scoped_lock lock(_lock);
    _masterVolume = std::clamp(volume, 0.f, 1.f);
}

float Mixer::MasterVolume() const {
    const std::scoped_lock lock(_lock);
    return _masterVolume;
}

void Mixer::Render(std::int16_t* samples, std::size_t frames) {
    const std::scoped_lock lock(_lock);
    _sum.assign(frames * 2, 0);
    std::array<float, 2> targets{};
    for (std::size_t i = 0; i < targets.size(); ++i)
        targets[i] = GainOf(_groups[i].decibels) * _masterVolume;
    for (const auto& voice : _voices) {
        const auto group = std::size_t(voice->group);
        // The group's gain goes by value, so each voice walks it from the same start. Were it
        // shared, two voices would move it twice as fast.
        Add(*voice, _sum.data(), frames, _groups[group], targets[group]);
    }
    // Catches up with what the copies did, in one stride: 128 frames move it by 0.5 at most.
    for (std::size_t i = 0; i < targets.size(); ++i)
        _groups[i].current = Approach(_groups[i].current, targets[i], QuickChange * float(frames));
    std::erase_if(_voices, [](const auto& voice) { return voice->IsFaded(); });
    std::transform(_sum.begin(), _sum.end(), samples, Limited);
}

void Mixer::Add(Voice& voice, float* sum, std::size_t frames, Gain group, float groupTarget) const {
    const auto& clip = voice.clip->samples;
    const double length = double(voice.clip->Frames());
    for (std::size_t i = 0; i < frames && !voice.IsFaded(); ++i) {
        if (voice.position >= length) {
            if (!voice.loop) {
                voice.playing = false;
                voice.opening = 0;
                return;
            }
            voice.position = std::fmod(voice.position, length);
        }
        const auto here = std::size_t(voice.position);
        // In a clip of 100 frames, position 99.5 blends frame 99 with frame 0 when looping, and
        // with itself otherwise, so nothing is read past the end.
        const auto next = here + 1 < voice.clip->Frames() ? here + 1 : voice.loop ? 0 : here;
        const float between = float(voice.position - double(here));
        group.current = Approach(group.current, groupTarget, QuickChange);
        voice.volume = Approach(voice.volume, voice.targetVolume, voice.volumeStep);
        // The first sample of a clip is wanted whole: what starts at rest needs no opening.
        voice.opening =
            voice.position <= 0 && voice.playing ? 1 : Approach(voice.opening, voice.playing, QuickChange);
        const float gain = group.current * voice.volume * voice.opening / 32768;
        for (std::size_t side = 0; side < 2; ++side) {
            const float first = clip[here * 2 + side], second = clip[next * 2 + side];
            sum[i * 2 + side] += gain * (first + (second - first) * between);
        }
        voice.position += double(voice.pitch);
    }
}

SoundSource::SoundSource(std::shared_ptr<Mixer> mixer, MixerGroup group)
    : _mixer(std::move(mixer))
    , _voice(std::make_shared<Mixer::Voice>()) {
    _voice->group = group;
}

SoundSource& SoundSource::operator=(SoundSource&& other) noexcept {
    std::swap(_mixer, other._mixer);
    std::swap(_voice, other._voice);
    return *this;
}

// After Release or a move there is no voice. The other methods here expect one, so a source in
// that state has to be assigned a new value before they are called.
SoundSource::~SoundSource() {
    if (_voice) Stop();
}

void SoundSource::Play(SoundClipPointer clip) {
    // Before the lock, since Stop takes it as well. A null or empty clip therefore still ends the
    // old sound.
    Stop();
    if (!clip || clip->samples.empty()) return;
    const std::scoped_lock lock(_mixer->_lock);
    // A new voice, while the old one fades out in its own time.
    _voice = std::make_shared<Mixer::Voice>(*_voice);
    // The copy brings group, loop, pitch and volume along, even a fade under way; clip, position
    // and state are set anew.
    _voice->clip = std::move(clip);
    _voice->position = 0;
    _voice->playing = true;
    _mixer->_voices.push_back(_voice);
}

void SoundSource::Stop() {
    const std::scoped_lock lock(_mixer->_lock);
    _voice->playing = false;
}

void SoundSource::Resume() {
    const std::scoped_lock lock(_mixer->_lock);
    if (_voice->playing || !_voice->clip) return;
    _voice->playing = true;
    auto& voices = _mixer->_voices;
    // A voice stopped a moment ago may still be fading in the list. Twice in it, it would advance
    // twice per block.
    if (std::find(voices.begin(), voices.end(), _voice) == voices.end()) voices.push_back(_voice);
}

bool SoundSource::IsPlaying() const {
    const std::scoped_lock lock(_mixer->_lock);
    return _voice->playing;
}

SoundClipPointer SoundSource::Clip() const {
    const std::scoped_lock lock(_mixer->_lock);
    return _voice->clip;
}

void SoundSource::SetLoop(bool loop) {
    const std::scoped_lock lock(_mixer->_lock);
    _voice->loop = loop;
}

void SoundSource::SetPitch(float pitch) {
    const std::scoped_lock lock(_mixer->_lock);
    _voice->pitch = std::clamp(pitch, 0.05f, 20.f);
}

void SoundSource::SetVolume(float volume) {
    const std::scoped_lock lock(_mixer->_lock);
    _voice->targetVolume = std::clamp(volume, 0.f, 1.f);
    _voice->volumeStep = QuickChange;
    // A source set up before Play starts at this volume instead of gliding to it.
    if (!_voice->playing) _voice->volume = _voice->targetVolume;
}

float SoundSource::Volume() const {
    const std::scoped_lock lock(_mixer->_lock);
    // During a slow fade the step is smaller than QuickChange, and the volume reached so far is
    // told; otherwise the one asked for.
    return _voice->volumeStep == QuickChange ? _voice->targetVolume : _voice->volume;
}

void SoundSource::FadeTo(float volume, RealSeconds time) {
    const std::scoped_lock lock(_mixer->_lock);
    _voice->targetVolume = std::clamp(volume, 0.f, 1.f);
    // From 1 to 0 in 2 seconds is 88200 frames, a step of 1/88200. One frame at least avoids
    // dividing by 0, and QuickChange caps the step, so the same fade in no time still takes 256
    // samples.
    const float frames = std::max(1.f, float(time.value * SoundClip::Rate));
    _voice->volumeStep = std::min(QuickChange, std::abs(_voice->targetVolume - _voice->volume) / frames);
}

} // namespace Purrfold
