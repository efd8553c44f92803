// The label of its object counts down to a moment of the server's clock. It hides while it does nothing.
#pragma once

#include "data/texts/TimeUtil.h"
#include "engine/scene/Component.h"
#include "engine/time/ServerTime.h"

namespace Purrfold {

class CountDown final : public Component {
public:
    // Settings of its template: the translation key of a word in front, such as "Left: 02:15".
    std::string key;
    void SetFormat(TimeUtil::TimeUtilFormat format) { _timeFormat = format; }

    void StartCount(double seconds, std::function<void()> action = {});
    void StartCount(ServerTime end, std::function<void()> action = {});
    void StopCount();

    void OnStarted() override;
    void OnUpdate() override;

private:
    void Draw(std::int64_t left);

    TimeUtil::TimeUtilFormat _timeFormat{};
    std::int64_t _timestamp = 0;
    std::int64_t _lastLeftTime = 0;
    bool _isActive = false;
    std::function<void()> _action;
};

} // namespace Purrfold
