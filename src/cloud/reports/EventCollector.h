#pragma once

#include "cloud/reports/GameSession.h"
#include "cloud/reports/LogBuilder.h"
#include "framework/startup/GameService.h"
#include "online/RemoteAPIServiceBase.h"

#include <filesystem>

namespace Purrfold {

class PlayerJState;

// The client of the game's own collector. Each event is a line of JSON; the lines go out together when the
// player looks away from the game. What nobody took stays on the device, up to a limit.
class EventCollector final : public GameService<IGameService>, private RemoteAPIServiceBase {
public:
    static constexpr const char* CurrentSessionKey = "current_session_key";
    static constexpr const char* ServerTokenKey = "st_key";
    static constexpr int SendDataDelayTimeSeconds = 10; // between two that were taken
    static std::filesystem::path LogPath();

    // Ready at once: nobody waits for the collector's answer.
    void Initialize() override;
    bool IsUsed() const; // it has an address

    // `data` is the event's record as JSON, `time` in server milliseconds.
    void LogEvent(const std::string& eventName, const std::string& data, std::int64_t time,
                  const PlayerJState& player);

    // Each run begins a session, and so does who comes back after a long rest.
    bool IsSessionDue() const;
    const GameSession* CurrentSession(); // the last run's until then
    const GameSession& StartNewSession();

private:
    void Restore();
    void Store();
    void SaveSession();
    Task<> Send();
    Task<bool> CheckForToken();
    Task<HttpResponse> Post(std::string packed);

    LogBuilder _log;
    bool _isStored = true; // the file has all lines
    std::optional<GameSession> _session;
    bool _isSessionOfThisRun = false;
    std::string _token;
    std::optional<std::int64_t> _lastSent; // device seconds
    Connection _sending;
    Lifetime _life;
};

} // namespace Purrfold
