// Saves the progress on this device and keeps a copy of it in the cloud, the last one when the game is
// closed; finds out when another device has played on, and lets the player choose when both have.
//
//     nothing known yet, or just logged in:  the cloud's copy is looked at before anything is sent there
//     no copy:                               this progress becomes it
//     only this device has played on:        the copy is replaced
//     only another one has:                  the copy takes the place of what is here
//     both have:                             the player chooses; until then nothing is sent. The other device
//                                            asks, too, before it gives up what was played there
//
// Nothing of this holds up a save on the device, and without a login nothing else happens.
#pragma once

#include "cloud/save/CloudSaver.h"
#include "state/outside/ProgressSaver.h"

namespace Purrfold {

class CloudSaves final : public LocalProgressSaver {
public:
    CloudSaves();

    // Once in a run, with the player loaded and not yet entered. True: other progress has taken its place.
    Task<bool> SyncAtStart();

    void CountAsPlay() override;
    Task<bool> SaveToDisk(std::string reason) override;
    Task<> SaveAsync(std::string reason, int revision = -1, bool toCloud = true) override;

    // The copy in the cloud may be replaced, or removed.
    bool IsConflictResolved() const;
    bool IsBusy() const { return _sending > 0 || _comparing > 0; } // with the cloud's copy
    // The player no longer wants one. Whether it is gone.
    Task<bool> RemoveCloudSave();

    Signal<> changed; // whether the conflict is resolved

private:
    enum class Asks { WhenNeeded, Always };
    void SetResolved(bool isResolved);
    void OnLoggedInChanged(bool isLoggedIn);
    void OnArrived();

    void NotePlay();
    void SendLater(std::string reason, int revision);
    Task<> Send(std::string reason, int revision);
    Task<> SendLast();
    Task<> Compare(std::string reason, Asks asks);
    Task<> LetPlayerChoose(CloudSaveObject save);
    enum class IsChosen { No, Yes }; // by the player, against what was played here
    Task<> TakeCloudSave(CloudSaveObject save, int giftsKnown, IsChosen isChosen);

    CloudStore _store;
    CloudSaver _saver{_store};
    std::optional<int> _revision; // of the copy in the cloud; none: not known yet
    int _login = 0;               // grows with each one
    bool _isResolved = true;      // in this run; the player's own flag outlives it
    int _comparing = 0, _sending = 0;
    bool _hasSynced = false;
    bool _isTouched = false; // since the last save
    bool _hasPlayed = false; // since the start
    int _gifts = 0;          // that counted as play, since the start
    ServerTime _lastPlayed;
    // The player of the copy that he saw in this run, and did not choose.
    std::optional<std::string> _declined;
    bool _isClosing = false;
    std::string _due; // why the cloud gets the progress as soon as the game stands
    Lifetime _life;
};

} // namespace Purrfold
