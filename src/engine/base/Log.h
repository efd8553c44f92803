// The log: lines with a bracketed class prefix, to the console and to whoever listens.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

class Connection;

enum class LogType { Error, Assert, Warning, Log, Exception };

struct LogLine {
    LogType type;
    std::string message;
    std::string stackTrace; // empty unless an exception brought one
};

// Belongs to the context; any thread may write.
class LogHub {
public:
    LogHub();
    ~LogHub();

    void Write(LogType type, std::string message, std::string stackTrace = {});
    Connection Listen(std::function<void(const LogLine&)> listener);
    // Tests that provoke errors keep the console quiet.
    void SetConsole(bool enabled);

private:
    struct Inside;
    std::unique_ptr<Inside> _inside;
};

// Each takes a message such as "[Board] no cell at 3, 4". Without a running game they go to the console.
void LogInfo(std::string message);
void LogWarning(std::string message);
void LogError(std::string message);
void LogException(std::string_view place, const std::exception& error);

// Runs a callback; an exception is logged with the place's name and ends only this callback.
template <class Callback> bool Guard(std::string_view place, Callback&& callback) {
    try {
        callback();
        return true;
    } catch (const std::exception& error) {
        LogException(place, error);
        return false;
    }
}

} // namespace Purrfold
