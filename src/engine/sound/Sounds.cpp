/*
 * Opens the audio device, gives its callback the mixer, and finds clips by name. The constructor
 * hooks PlayMixer to the device, which from then on pulls blocks from Mixer::Render on the audio
 * thread. Play goes through Clip, which loads a file or takes the one in memory, then starts a
 * SoundSource and lets go of it. The destructor unhooks and closes on a thread of its own, and
 * theDevice makes an opening wait while that goes on.
 */
#include "engine/sound/Sounds.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/files/Resources.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <chrono>
#include <future>
#include <mutex>
#include <thread>

namespace Purrfold {

namespace {

std::mutex theDevice; // is still being closed, or free

bool OpenDevice() {
    const std::scoped_lock free(theDevice);
    constexpr int buffer = 2048; // 46 ms: fewer leave gaps on a busy computer
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    // The last 0 allows no other format: SDL converts where the hardware differs, so PlayMixer can
    // count on 16-bit stereo.
    if (Mix_OpenAudioDevice(SoundClip::Rate, AUDIO_S16SYS, 2, buffer, nullptr, 0) == 0) return true;
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
}

void PlayMixer(void* mixer, Uint8* stream, int bytes) {
    static_cast<Mixer*>(mixer)->Render(reinterpret_cast<std::int16_t*>(stream), std::size_t(bytes) / 4);
}

SoundClipPointer Load(const std::string& name) {
    const auto path = Service<Resources>().Find("Sounds\\" + name, "ogg");
    Mix_Chunk* chunk = path ? Mix_LoadWAV(path->c_str()) : nullptr;
    if (!chunk) {
        LogError("[Sounds] \"" + name + "\" cannot be loaded: " + (path ? Mix_GetError() : "no such file"));
        return nullptr;
    }
    // Mix_LoadWAV has already converted the file to the open device's format, so the bytes are
    // 16-bit stereo at SoundClip::Rate. They are copied, because the chunk is freed below.
    const auto* samples = reinterpret_cast<const std::int16_t*>(chunk->abuf);
    auto clip = std::make_shared<SoundClip>(SoundClip{{samples, samples + chunk->alen / 2}});
    Mix_FreeChunk(chunk);
    return clip;
}

} // namespace

Sounds::Sounds()
    : _random(std::random_device{}()) {
    _open = OpenDevice();
    if (!_open) {
        LogInfo(std::string("[Sounds] no sound device: ") + SDL_GetError());
        // Sounds still begin and end in their time.
        SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
        _open = OpenDevice();
    }
    if (_open) Mix_HookMusic(&PlayMixer, _mixer.get());
}

Sounds::~Sounds() {
    if (!_open) return;
    std::promise<void> closing;
    const auto closed = closing.get_future();
    // The thread shares the mixer, since the callback may still be using it after this object is
    // gone.
    std::thread([mixer = _mixer, closing = std::move(closing)]() mutable {
        const std::scoped_lock inUse(theDevice);
        Mix_HookMusic(nullptr, nullptr);
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        closing.set_value();
    }).detach();
    // One that takes no sound just now can't be closed: the game ends all the same.
    closed.wait_for(std::chrono::milliseconds(500));
}

void Sounds::Play(const std::string& name, const SoundOptions& options) {
    const auto clip = Clip(name);
    if (!clip) return;
    SoundSource source = NewSource(options.group);
    source.SetVolume(options.volume);
    source.SetPitch(std::uniform_real_distribution<float>(options.minPitch, options.maxPitch)(_random));
    source.Play(clip);
    // Without this the source's destructor would stop the clip at once.
    source.Release();
}

SoundClipPointer Sounds::Clip(const std::string& name) {
    // A failed load is kept as null and found here, so it is neither tried nor logged again.
    if (const auto kept = _clips.find(name); kept != _clips.end()) return kept->second;
    if (const auto music = _music.find(name); music != _music.end())
        if (auto playing = music->second.lock()) return playing;
    const SoundClipPointer clip = _open ? Load(name) : nullptr;
    constexpr double longest = 10; // seconds; a minute takes ten megabytes
    if (clip && clip->Seconds() > longest)
        _music[name] = clip;
    else
        _clips[name] = clip;
    return clip;
}

} // namespace Purrfold
