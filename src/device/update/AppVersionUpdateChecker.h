// Is there a newer version of the game? A small document at a fixed address names it; it is read again only
// when it has changed. Who followed the advice to update is thanked with a gift, once.
#pragma once

#include "data/formats/StuffBase.h"
#include "engine/net/Http.h"
#include "engine/time/Task.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace Purrfold {

// The first three numbers with dots between them: "1.2.10-rc3" is 1.2.10.
std::optional<std::uint64_t> PackVersion(const std::string& version);

class AppVersionUpdateChecker {
public:
    AppVersionUpdateChecker();

    // At most once on a day of the server, and only when the player was not asked today.
    Task<bool> CheckForUpdate();
    Task<bool> IsRewardAvailable();
    void SetCurrentTimeAsLastCheck(bool updateWanted);
    // Owes the gift and marks it given, in one step.
    void TakeReward();

    bool UpdateWanted() const { return _record.UpdateWanted; }
    const std::string& RunningVersion() const { return _running; }
    const std::string& ActualAppVersion() const { return _actual; }
    static StuffList Rewards(); // for having updated

private:
    struct Record {
        std::int64_t ConfigLastModifiedTimestamp = 0; // Unix seconds
        std::int64_t LastCheckTimestamp = 0;          // server seconds of the player's last answer
        std::string AppVersionBeforeUpdate, AppVersion;
        bool UpdateWanted = false;
    };
    void Read();
    void Save() const;
    Task<bool> Validate();
    Task<bool> Download();
    Task<> EndWish();

    Record _record;
    std::string _running, _actual;
    std::int64_t _readAt = 0; // device milliseconds
    Connection _ending;
};

} // namespace Purrfold
