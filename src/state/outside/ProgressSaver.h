// Saves the player and every board that changed, all of it or nothing, and then the cloud's copy. Saves
// nothing until the application binds its own; LocalProgressSaver is one without a cloud.
//
// Who pays something out changes both sides, what was owed and what is given, with no `co_await` between
// them: any save then has both or neither.
#pragma once

#include "engine/time/Task.h"

#include <string>

namespace Purrfold {

class ProgressSaver {
public:
    virtual ~ProgressSaver() = default;
    // Something changed: it is saved within two seconds, and nobody waits.
    virtual void Ask() {}
    // Something has come, perhaps without a touch, that comes only once and that no other device would give.
    // Other progress never takes its place without a question.
    virtual void CountAsPlay() {}
    // True once everything as it stands now is on the disk. False: nothing new of it is. It is tried again
    // then, and what stands in memory stays right. The cloud's copy follows, and nobody waits for it.
    virtual Task<bool> SaveToDisk(std::string reason);
    // To the disk, and to the cloud. A revision of -1 is the cloud's current one.
    virtual Task<> SaveAsync(std::string reason, int revision = -1, bool toCloud = true);
};

class LocalProgressSaver : public ProgressSaver {
public:
    void Ask() override;
    Task<bool> SaveToDisk(std::string reason) override;
    Task<> SaveAsync(std::string reason, int revision, bool toCloud) override;
    void StartTimer(); // for the save that comes some minutes after the latest one

private:
    Connection _timer;
};

} // namespace Purrfold
