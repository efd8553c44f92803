/*
 * Messages go to the LogHub of the current context, or straight to stderr when no game is running.
 * The hub prints each line if its console is on, then hands it to the connected listeners, all
 * under one lock. A listener stays until its Connection cuts it, and the hub drops the cut ones
 * during a later write.
 */
#include "engine/base/Log.h"

#include "engine/base/Connection.h"
#include "engine/base/GameContext.h"
#include "engine/base/TypeName.h"

#include <cstdio>
#include <mutex>

namespace Purrfold {

namespace {

struct Listener final : Link {
    explicit Listener(std::function<void(const LogLine&)> c)
        : callback(std::move(c)) {}
    const std::function<void(const LogLine&)> callback;
};

const char* Label(LogType type) {
    switch (type) {
    case LogType::Error:
        return "error: ";
    case LogType::Assert:
        return "assert: ";
    case LogType::Warning:
        return "warning: ";
    case LogType::Log:
        return "";
    case LogType::Exception:
        return "exception: ";
    }
    return "";
}

void Print(LogType type, const std::string& message) {
    // The message is an argument, not the format, so a percent sign in it is printed as it stands.
    std::fprintf(stderr, "%s%s\n", Label(type), message.c_str());
}

void Write(LogType type, std::string message) {
    if (LogHub* hub = GameContext::HasCurrent() ? &Service<LogHub>() : nullptr)
        hub->Write(type, std::move(message));
    else
        Print(type, message);
}

} // namespace

struct LogHub::Inside {
    // Recursive because callbacks run with the lock held: one that logs or calls Listen enters
    // again on the same thread.
    std::recursive_mutex lock;
    std::vector<std::shared_ptr<Listener>> listeners;
    bool console = true;
    bool writing = false;
};

LogHub::LogHub()
    : _inside(std::make_unique<Inside>()) {}
// Defined here because unique_ptr can destroy Inside only where the type is complete.
LogHub::~LogHub() = default;

void LogHub::Write(LogType type, std::string message, std::string stackTrace) {
    const std::scoped_lock lock(_inside->lock);
    if (_inside->console) Print(type, message);
    // Other threads wait at the lock, so only a nested call sees this flag set. Its line has
    // reached the console by now but goes to no listener.
    if (_inside->writing) return; // a listener that logs must not hear itself
    _inside->writing = true;
    const LogLine line{type, std::move(message), std::move(stackTrace)};
    std::erase_if(_inside->listeners, [](const auto& l) { return !l->IsConnected(); });
    // A callback may add a listener and so move the vector's contents; the copy keeps this loop
    // valid. The newcomer hears the next line first.
    const auto snapshot = _inside->listeners;
    for (const auto& listener : snapshot) {
        try {
            // Asked again, since an earlier callback in this round may have cut this one.
            if (listener->IsConnected()) listener->callback(line);
        } catch (const std::exception& error) {
            // Printed directly, so it shows even while the console is switched off.
            Print(LogType::Exception, std::string("[LogHub] a listener failed: ") + error.what());
        }
    }
    _inside->writing = false;
}

Connection LogHub::Listen(std::function<void(const LogLine&)> callback) {
    const std::scoped_lock lock(_inside->lock);
    auto listener = std::make_shared<Listener>(std::move(callback));
    _inside->listeners.push_back(listener);
    // Hub and Connection share the listener, so a released Connection leaves it listening.
    return Connection(std::move(listener));
}

void LogHub::SetConsole(bool enabled) {
    const std::scoped_lock lock(_inside->lock);
    _inside->console = enabled;
}

void LogInfo(std::string message) {
    Write(LogType::Log, std::move(message));
}
void LogWarning(std::string message) {
    Write(LogType::Warning, std::move(message));
}
void LogError(std::string message) {
    Write(LogType::Error, std::move(message));
}
void LogException(std::string_view place, const std::exception& error) {
    // typeid on the reference gives the thrown object's real type, not std::exception.
    Write(LogType::Exception,
          "[" + std::string(place) + "] " + ShortTypeName(typeid(error)) + ": " + error.what());
}

} // namespace Purrfold
