/*
 * Shows planned notifications while the game runs, and hands them over when it ends. During the
 * game a check twice a second shows what is due. LeaveToDesktop writes the rest to notices.json
 * and starts a session timer; ShowLeftNotices is what then reads that file, shows what is due and
 * writes back the remainder. The file and the timer belong together, so ForgetLeftNotices removes
 * both.
 */
#include "device/notifications/DesktopNotifications.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/device/Desktop.h"
#include "engine/files/DataFolder.h"
#include "engine/files/FolderLock.h"
#include "engine/files/Resources.h"
#include "engine/files/SafeFile.h"
#include "engine/platform/Wishes.h"
#include "engine/time/Scheduler.h"
#include "state/save/Json.h"

#include <unistd.h>

namespace Purrfold {

namespace {

// Start and Stop must use the same name, or the timer could not be taken back.
constexpr const char* timer = "purrfold-notices";

SafeFile LeftNotices() {
    return SafeFile(Service<DataFolder>() / "notices.json");
}

Result<Done> Show(Desktop::Notices& notices, const LocalNotification& notification) {
    const auto icon = Service<Resources>().Find("art\\icon", "png");
    // Without the icon file a plain icon name is passed instead.
    return notices.Show({notification.title, notification.text, icon.value_or("purrfold")});
}

// Moves what is due out of the list, so that no notice is shown twice from it.
std::vector<LocalNotification> TakeDue(std::vector<LocalNotification>& planned) {
    const WallTime now = Service<Clocks>().Wall();
    std::vector<LocalNotification> due;
    std::erase_if(planned, [&](const LocalNotification& one) {
        if (one.time <= now) due.push_back(one);
        return one.time <= now;
    });
    return due;
}

// What the file keeps of a notification. Badge and payload are left out, so they come back with
// their defaults.
struct LeftNotice {
    std::string title, text;
    std::int64_t time = 0; // Unix milliseconds
    template <class Archive> void Fields(Archive& a) {
        a("title", title);
        a("text", text);
        a("time", time);
    }
};

void Write(const std::vector<LocalNotification>& planned) {
    std::vector<LeftNotice> list;
    for (const LocalNotification& one : planned)
        list.push_back({one.title, one.text, one.time.unixMilliseconds});
    if (const auto written = LeftNotices().Write(ToJson(list)); !written)
        LogWarning("[DesktopNotifications] " + written.Reason());
}

std::vector<LocalNotification> Read() {
    std::vector<LocalNotification> planned;
    std::vector<LeftNotice> list;
    // A missing or unreadable file counts as an empty plan, after which ShowLeftNotices clears up.
    if (const auto text = LeftNotices().Read(); !text || !FromJson(*text, list)) return planned;
    for (const LeftNotice& one : list)
        planned.push_back({.title = one.title, .text = one.text, .time = {one.time}});
    return planned;
}

// In place of this program, unless nobody could see it.
void OpenGame() {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return;
    std::string name = "purrfold";
    // execv wants writable strings and a null at the end. On success it does not return; on
    // failure the caller's loop goes on.
    char* const arguments[] = {name.data(), nullptr};
    ::execv("/proc/self/exe", arguments);
}

void ForgetLeftNotices() {
    std::error_code ignored;
    // The timer is stopped just when there was a file to remove, so a call with nothing left
    // behind is harmless.
    if (std::filesystem::remove(Service<DataFolder>() / "notices.json", ignored)) Desktop::Stop(timer);
}

} // namespace

void DesktopNotifications::Schedule(std::vector<LocalNotification> planned) {
    LocalNotifications::Schedule(std::move(planned));
    _watching = Service<Scheduler>().Every(RealSeconds{0.5}, [this] {
        ShowDue();
        if (_notices.TakeClick()) WishToSee(::getpid());
    });
}

void DesktopNotifications::ShowDue() {
    for (const LocalNotification& one : TakeDue(_planned)) {
        // A notice that the desktop refused is still announced through received, and not tried
        // again, as TakeDue has already removed it.
        if (const auto shown = Show(_notices, one); !shown)
            LogInfo("[DesktopNotifications] " + shown.Reason());
        received(one);
    }
}

void DesktopNotifications::CancelAll() {
    // The check has to end too, not just the list; Schedule starts a new one.
    _watching.Disconnect();
    LocalNotifications::CancelAll();
    _notices.HideAll();
    ForgetLeftNotices();
}

void DesktopNotifications::LeaveToDesktop() {
    _watching.Disconnect();
    if (_planned.empty()) return;
    // Before the timer, so that the program it starts finds the file.
    Write(_planned);
    Desktop::Timer wakeUps{.name = timer,
                           .description = "Purrfold tells when something is ready",
                           .argument = "--notices",
                           .environment = {{"PURRFOLD_DATA", Service<DataFolder>().Path().string()}}};
    // The division drops the milliseconds, and the added second makes up for it: 10,900 ms gives
    // 10, and the timer rings at 11, when the notice is surely due. Ringing at 10 would find
    // nothing to show.
    for (const LocalNotification& one : _planned)
        wakeUps.unixSeconds.push_back(one.time.unixMilliseconds / 1000 + 1);
    if (const auto started = Desktop::Start(wakeUps); !started) {
        // Without a timer nobody would come to read the file.
        ForgetLeftNotices();
        LogInfo("[DesktopNotifications] nobody tells the player after the end: " + started.Reason());
    }
}

int ShowLeftNotices() {
    Desktop::Notices notices;
    bool isWell = true;
    do {
        {
            // Held for the reading and writing alone. The block ends before the sleep, so that a
            // game which starts meanwhile finds the folder free.
            const FolderLock lock(Service<DataFolder>().Path());
            if (lock.IsTaken()) break; // the player is here again
            auto planned = Read();
            const auto due = TakeDue(planned);
            // Show stands before &&, so one failure does not keep the others from being shown.
            for (const LocalNotification& one : due)
                isWell = bool(Show(notices, one)) && isWell;
            // After the last notice file and timer go; otherwise the rest is saved, so that the
            // next run does not repeat what was shown now.
            if (planned.empty())
                ForgetLeftNotices();
            else if (!due.empty())
                Write(planned);
        }
        ::usleep(500'000); // a signal cuts it short
        if (IsWishedToEnd()) break;
        if (notices.TakeClick()) OpenGame();
    } while (!notices.IsEmpty());
    return isWell ? 0 : 1;
}

} // namespace Purrfold
