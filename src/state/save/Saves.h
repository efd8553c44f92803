// The one save: the player and every board that changed, on the disk together or not at all.
//
// Who changes the player and a board, or two boards, changes both before anything else can run; any save then
// has both or neither. The texts are made on the main thread at the end of a frame, and written by another.
#pragma once

#include "engine/base/Signal.h"
#include "engine/time/Task.h"
#include "state/save/SaveFolder.h"

#include <set>

namespace Purrfold {

class BackgroundWorker;
class LevelPersistence;
class SaveFile;

class Saves {
public:
    Saves();
    ~Saves();

    // True once everything as it stands now is on the disk. False: nothing new of it is; it is tried again,
    // and what stands in memory stays right.
    Task<bool> WriteAsync();
    void Ask(); // something changed: it is saved within two seconds, and nobody waits

    // Until this is called each save is written inside the call, as tests and tools like it.
    void UseWorker();
    void WaitForDisk(); // until what is being written is there; who awaits it hears so in the next frame
    void Finish();      // the game ends: saves for the last time, and waits for the disk

    // The board that the player is on; none: he leaves it, and what changed is saved as it stands now. Called
    // once it stands whole: a board that is being built is never saved.
    void Play(std::shared_ptr<LevelPersistence> board);
    // Another board changed. It is kept alive until it is saved.
    void Add(std::shared_ptr<LevelPersistence> board);

    // The text of this file that is not on the disk yet; nothing: look there. A null one is to be removed.
    const SaveFolder::Text* FindUnwritten(const std::string& file);
    std::optional<std::string> ReadText(const std::string& file); // as it was saved last; may throw
    void Remove(const std::string& file);                         // with the next save

    void Open(); // looks at the disk anew
    // Other progress takes the place of all these files. What is in memory is never saved again: the player
    // and the boards have to be loaded anew.
    Result<Done> Replace(const SaveFolder::Files& files);
    static bool CanRead(const std::string& file, const std::string& text);

    // No progress, but the player's all the same, and no frame waits for it.
    void WriteApart(const SaveFile& file, std::string text);

    Signal<> beforeWrite; // the last moment in which a change is still saved
    enum class Trouble { DiskIsFull, NotAllowed };
    Signal<Trouble> failed; // told once until it works again

private:
    static std::string Today();
    void NeedFolder(); // opened at its first use: the start has looked at the tables by then
    void Collect();
    void CollectBoards();
    void WriteNext();
    void Written(const SaveFolder::Files& files, const Result<Done>& outcome);
    void AskAfter(RealSeconds delay);

    std::unique_ptr<SaveFolder> _folder;
    SaveFolder::Files _unwritten;
    std::size_t _roomForBoard = 0; // a text that has to grow costs the frame more than writing it
    std::shared_ptr<LevelPersistence> _played;
    std::set<std::shared_ptr<LevelPersistence>> _changed;

    Connection _asked;
    std::optional<TaskSource<bool>> _next; // of the save that begins when the frame ends, or the last one has
    bool _isWriting = false, _hasFailed = false, _isReplaced = false;
    std::unique_ptr<BackgroundWorker> _worker;
};

} // namespace Purrfold
