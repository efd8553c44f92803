/*
 * Loads the game's data and gathers what goes wrong as lines of text. CheckLooks binds the
 * services in a context of its own, listens to the log and then loads one kind of data after
 * another, so that a loader need only log its fault for it to be counted; a few checks add their
 * reasons directly. RunDataCheck puts these faults behind those of CheckData and FindLostParts,
 * prints them and makes the exit code from them.
 */
#include "app/CheckGame.h"

#include "agents/tasks/AutomergerTasks.h"
#include "agents/tasks/CatTasks.h"
#include "app/Bindings.h"
#include "data/check/CheckData.h"
#include "data/settings/AllSettings.h"
#include "data/settings/Settings.h"
#include "device/audio/AudioDictionary.h"
#include "engine/base/Log.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Pages.h"
#include "engine/draw/ParticleView.h"
#include "engine/draw/Skeleton.h"
#include "engine/draw/Sprites.h"
#include "engine/files/DataFolder.h"
#include "engine/files/Resources.h"
#include "engine/templates/Templates.h"
#include "level/view/BoardScene.h"

#include <filesystem>
#include <iostream>
#include <set>
#include <unistd.h>

namespace Purrfold {

namespace fs = std::filesystem;

namespace {

// "Windows/Message" for each file of a folder of the game, without its ending.
std::set<std::string> NamesIn(const char* folder, std::string_view ending) {
    std::set<std::string> names;
    for (const auto& root : Service<Resources>().Roots()) {
        std::error_code missing;
        // With the error code, a root that lacks the folder gives an iterator already at its end;
        // without it the constructor would throw.
        for (const auto& entry : fs::recursive_directory_iterator(root / folder, missing))
            if (entry.path().extension() == ending)
                names.insert(fs::relative(entry.path(), root / folder).replace_extension().string());
    }
    return names;
}

// The player's own saves stay out of it.
struct PassingFolder {
    // The process number keeps two checks that run at once out of each other's folder.
    fs::path path = fs::temp_directory_path() / ("purrfold-check-" + std::to_string(::getpid()));
    ~PassingFolder() {
        std::error_code ignored;
        fs::remove_all(path, ignored);
    }
};

// The last page of a whole sound says that it is the last one, and how long it is.
bool IsWholeSound(std::string_view sound) {
    constexpr std::size_t kindAt = 5, countAt = 26, lengthsAt = 27;
    constexpr int lastOne = 4;
    const std::size_t page = sound.rfind("OggS");
    if (page == sound.npos || page + lengthsAt > sound.size()) return false;
    // Past the end this reads 0, so a length table that is itself cut off is not read beyond the
    // sound.
    const auto byte = [&](std::size_t at) { return at < sound.size() ? std::uint8_t(sound[at]) : 0u; };
    const std::size_t count = byte(page + countAt);
    // The body follows the table of lengths. A page at 1000 with two segments of 255 and 40 bytes
    // ends at 1000 + 27 + 2 + 255 + 40 = 1324, and the sound must be just as long.
    std::size_t end = page + lengthsAt + count;
    for (std::size_t i = 0; i < count; ++i)
        end += byte(page + lengthsAt + i);
    // Either test alone is too weak: a file cut between two pages ends where its last page does,
    // but lacks the flag.
    return (byte(page + kindAt) & lastOne) && end == sound.size();
}

// Returns nothing: its faults go to the log, so it has to run while CheckLooks listens.
void CheckSounds() {
    Service<AudioDictionary>(); // tells when it can't be read
    for (const std::string& name : NamesIn("Sounds", ".ogg")) {
        const auto sound = Service<Resources>().LoadText("Sounds/" + name, "ogg");
        if (!sound)
            LogError(sound.Reason());
        else if (!IsWholeSound(*sound))
            LogError("Sounds/" + name + ".ogg: the sound is cut off");
    }
}

} // namespace

std::vector<std::string> CheckLooks() {
    // Declared before the context and so destroyed after it: the folder is removed when the
    // context is gone.
    const PassingFolder folder;
    GameContext context;
    context.Bind(std::make_unique<DataFolder>(folder.path));
    Service<LogHub>().SetConsole(false);
    std::vector<std::string> faults;
    // Refers to faults and is declared after it, so that it goes first. Whatever is no plain Log
    // line counts.
    const auto hearing = Service<LogHub>().Listen([&](const LogLine& line) {
        if (line.type != LogType::Log) faults.push_back(line.message);
    });
    StartDrawing();
    BindServices(context);
    for (ISettings* settings : AllSettings(context))
        Guard("Settings", [&] { settings->Initialize(); }); // one broken table must not hide the next fault
    Guard("Behaviors", [] { CatGraph(); });
    Guard("Behaviors", [] { AutomergerGraph(); });
    CheckSounds();
    Guard("Layouts", [] { KnowBoardComponents(); });

    for (const std::string& file : Service<Sprites>().PageFiles())
        Guard("Atlas", [&] { Picture::Load(file); });
    for (const char* name : {"regular", "bold", "korean", "korean-bold"})
        if (!Service<Resources>().Exists(std::string("art/fonts/") + name, "ttf"))
            faults.push_back(std::string("the font \"") + name + "\" is missing");
    for (const std::string& name : NamesIn("Skeletons", ".json"))
        if (name != "cat" && name != "automerger" && name != "enemy_slime")
            Service<Skeletons>().Get(name); // templates show the others in each of their skins
    for (const std::string& name : NamesIn("Effects", ".json"))
        if (const auto effect = ParticleSettings::Load(name); !effect) faults.push_back(effect.Reason());
    std::set<std::string> folders;
    for (const std::string& file : NamesIn("Prefabs", ".xml"))
        folders.insert(fs::path(file).parent_path().string());
    auto& templates = Service<Templates>();
    // Each template is built inactive and under a guard with its own name, so the rest still get
    // their turn after a broken one.
    for (const std::string& folderName : folders)
        for (const std::string& name : templates.NamesIn(folderName))
            Guard(name, [&] { templates.Instantiate(name, nullptr, Active::No); });
    return faults;
}

int RunDataCheck() {
    const GameContext context;
    const Resources resources;
    auto faults = CheckData(resources);
    for (const auto& more : {FindLostParts(resources), CheckLooks()})
        faults.insert(faults.end(), more.begin(), more.end());
    for (const auto& fault : faults)
        std::cout << fault << '\n';
    std::cout << (faults.empty() ? "All tables and layouts are in order."
                                 : std::to_string(faults.size()) + " faults.")
              << std::endl;
    // Not the number of faults: the system keeps 8 bits of an exit code, and 256 would pass for
    // none.
    return faults.empty() ? 0 : 1;
}

} // namespace Purrfold
