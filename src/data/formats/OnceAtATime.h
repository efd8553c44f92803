// Notices that something is being done already: data that refers to itself would never end.
#pragma once

namespace Purrfold {

class OnceAtATime {
public:
    explicit OnceAtATime(bool& isRunning)
        : _isRunning(isRunning)
        , _isFirst(!isRunning) {
        _isRunning = true;
    }
    ~OnceAtATime() {
        if (_isFirst) _isRunning = false;
    }
    OnceAtATime(const OnceAtATime&) = delete;
    OnceAtATime& operator=(const OnceAtATime&) = delete;

    // False when it runs already, further out.
    explicit operator bool() const { return _isFirst; }

private:
    bool& _isRunning;
    const bool _isFirst;
};

} // namespace Purrfold
