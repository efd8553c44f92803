// The clocks of the machine. Each is a type of its own so that they cannot be mixed; server time, the fifth,
// lives with the online services.
#pragma once

#include <chrono>
#include <compare>
#include <cstdint>

namespace Purrfold {

// Seconds of play: stands still while the game is paused and runs slower in slow motion.
struct GameSeconds {
    double value = 0;
    auto operator<=>(const GameSeconds&) const = default;
    GameSeconds operator+(GameSeconds o) const { return {value + o.value}; }
    GameSeconds operator-(GameSeconds o) const { return {value - o.value}; }
};

// Seconds since the start, whatever the game does.
struct RealSeconds {
    double value = 0;
    auto operator<=>(const RealSeconds&) const = default;
    RealSeconds operator+(RealSeconds o) const { return {value + o.value}; }
    RealSeconds operator-(RealSeconds o) const { return {value - o.value}; }
};

// The device's own date and time, in UTC; the player may have set it to anything.
struct WallTime {
    std::int64_t unixMilliseconds = 0;
    constexpr std::int64_t UnixSeconds() const { return unixMilliseconds / 1000; }
    auto operator<=>(const WallTime&) const = default;
};

struct FrameNumber {
    std::int64_t value = 0;
    auto operator<=>(const FrameNumber&) const = default;
};

class Clocks {
public:
    GameSeconds Game() const { return _game; }
    RealSeconds Real() const { return _real; }
    FrameNumber Frame() const { return _frame; }
    // Reads the device unless a test set it; a set clock moves on with the frames.
    WallTime Wall() const {
        if (_wallIsSet) return _wall;
        using namespace std::chrono;
        return {duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count()};
    }
    float GameDelta() const { return float(_gameDelta.value); }
    float RealDelta() const { return float(_realDelta.value); }

    void SetTimeScale(double scale) { _timeScale = scale; }
    void SetWall(WallTime time) {
        _wall = time;
        _wallIsSet = true;
    }

    // One frame later. A long stall counts as a short one in play, so that nothing leaps across the board.
    void Advance(RealSeconds delta) {
        constexpr double longestStep = 0.1;
        _realDelta = delta;
        _gameDelta = {(delta.value < longestStep ? delta.value : longestStep) * _timeScale};
        _real = _real + _realDelta;
        _game = _game + _gameDelta;
        _wall.unixMilliseconds += std::int64_t(delta.value * 1000 + 0.5);
        ++_frame.value;
    }

private:
    GameSeconds _game, _gameDelta;
    RealSeconds _real, _realDelta;
    FrameNumber _frame;
    WallTime _wall;
    bool _wallIsSet = false;
    double _timeScale = 1;
};

} // namespace Purrfold
