// The service that shows rewarded videos, as far as the game needs one. Each showing has a number, so that
// what comes late is never taken for the next one.
#pragma once

#include "engine/base/Signal.h"

#include <string>

namespace Purrfold {

class AdsService {
public:
    virtual ~AdsService() = default;
    virtual void Initialize(const std::string& appKey, const std::string& userId) = 0;
    virtual void SetPaused(bool /*paused*/) {}

    virtual bool IsAvailable() const = 0;
    virtual bool IsCapped(std::string_view placement) const = 0;
    virtual int Show(const std::string& placement) = 0;

    Signal<bool> availabilityChanged;
    Signal<> opened;
    Signal<int> closed;                              // the showing
    Signal<int, const std::string&> rewarded;        // the showing and its placement
    Signal<int, int, const std::string&> showFailed; // the showing, the service's error and its words
};

} // namespace Purrfold
