// The volumes that settings switch. Silent until the sound binds its own.
#pragma once

#include <string_view>

namespace Purrfold {

class AudioMixer {
public:
    virtual ~AudioMixer() = default;
    virtual void SetVolume(std::string_view /*parameter*/, float /*decibels*/) {}
};

} // namespace Purrfold
