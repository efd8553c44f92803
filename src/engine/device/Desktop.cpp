/*
 * Talks to the session bus through sd-bus to show notifications and to have systemd run timers.
 * Each method call goes through CallService, which turns a missing bus or an error into a Failure.
 * Notices keeps one connection open, because the signals about its notifications come in over it;
 * they are handled while TakeClick runs. Start and Stop open a connection of their own, and change
 * the unit files on disk as well as the manager's state.
 */
#include "engine/device/Desktop.h"

#include "engine/files/SafeFile.h"

#include <cstdlib>
#include <memory>
#include <systemd/sd-bus.h>

namespace Purrfold::Desktop {

namespace {

constexpr std::uint64_t patienceMicroseconds = 2'000'000; // the game waits for the answer

// Flushes before it closes, so that messages still queued go out.
struct CloseBus {
    void operator()(sd_bus* bus) const { sd_bus_flush_close_unref(bus); }
};
struct FreeMessage {
    void operator()(sd_bus_message* message) const { sd_bus_message_unref(message); }
};
using Bus = std::unique_ptr<sd_bus, CloseBus>;
using Message = std::unique_ptr<sd_bus_message, FreeMessage>;

struct Address {
    const char *service, *path, *interface;
};
constexpr Address notifications{"org.freedesktop.Notifications", "/org/freedesktop/Notifications",
                                "org.freedesktop.Notifications"};
constexpr Address manager{"org.freedesktop.systemd1", "/org/freedesktop/systemd1",
                          "org.freedesktop.systemd1.Manager"};

// Null when no bus can be opened; CallService takes that and answers with a Failure.
Bus OpenSession() {
    sd_bus* bus = nullptr;
    if (sd_bus_open_user(&bus) < 0) return nullptr;
    sd_bus_set_method_call_timeout(bus, patienceMicroseconds);
    return Bus(bus);
}

// The arguments go on through C varargs, so each must fit its letter in `types` exactly: texts as
// `const char*`, and the count before the items of an array.
template <class... Args>
Result<Message> CallService(sd_bus* bus, const Address& to, const char* method, const char* types,
                            Args... args) {
    if (!bus) return Failure{"there is no desktop session"};
    sd_bus_error error{};
    sd_bus_message* answer = nullptr;
    const int code =
        sd_bus_call_method(bus, to.service, to.path, to.interface, method, &error, &answer, types, args...);
    // Copied before the error is freed, since the message belongs to it. Where the bus gives no
    // message, the method's name is the reason.
    const std::string reason = error.message ? error.message : method;
    sd_bus_error_free(&error);
    if (code < 0) return Failure{reason};
    return Message(answer);
}

// ---- Files that describe a timer

// As it was called at the start: meanwhile a new build may have taken its place.
const std::filesystem::path thisProgram = [] {
    // Linux adds " (deleted)" to this link once the file has been replaced. On failure the path is
    // empty, and Start refuses.
    std::error_code unknown;
    return std::filesystem::read_symlink("/proc/self/exe", unknown);
}();

// Empty when there is no absolute place: a relative XDG_CONFIG_HOME, or no HOME when that is
// needed, since the base is then just ".config".
std::filesystem::path UnitFolder() {
    const char* config = std::getenv("XDG_CONFIG_HOME");
    const char* home = std::getenv("HOME");
    const std::filesystem::path base = config && *config
                                           ? std::filesystem::path(config)
                                           : std::filesystem::path(home ? home : "") / ".config";
    return base.is_absolute() ? base / "systemd/user" : std::filesystem::path();
}

// For systemd's unit files: 5% "x" becomes "5%% \"x\"", as a single % would start a specifier.
std::string Quote(const std::string& word) {
    std::string quoted = "\"";
    for (const char c : word) {
        if (c == '"' || c == '\\') quoted += '\\';
        if (c == '%') quoted += c; // means something there
        quoted += c;
    }
    return quoted + "\"";
}

// The program's path is quoted but the argument is not, so systemd splits it at its spaces into
// several.
std::string ServiceText(const Timer& timer) {
    std::string text = "[Unit]\nDescription=" + timer.description + "\n\n[Service]\nType=oneshot\n";
    for (const auto& [name, value] : timer.environment)
        text += "Environment=" + Quote(name + "=" + value) + "\n";
    return text + "ExecStart=" + Quote(thisProgram.string()) + " " + timer.argument + "\n";
}

// Each moment gets a line of its own, and systemd adds them up. `Persistent` makes up for a moment
// that passed while the timer was not active; `AccuracySec` lets it run up to 30 seconds late.
std::string TimerText(const Timer& timer) {
    std::string text =
        "[Unit]\nDescription=" + timer.description + "\n\n[Timer]\nAccuracySec=30s\nPersistent=true\n";
    for (const std::int64_t moment : timer.unixSeconds)
        text += "OnCalendar=@" + std::to_string(moment) + "\n";
    return text + "\n[Install]\nWantedBy=timers.target\n";
}

} // namespace

// ---- Notifications

struct Notices::Session {
    Bus bus = OpenSession();
    std::vector<std::uint32_t> shown;
    bool isClicked = false;

    // No slot is asked for, so the matches live as long as the bus. They hold `this`, so a Session
    // must stay where it was made.
    Session() {
        for (const char* signal : {"ActionInvoked", "NotificationClosed"})
            if (bus)
                sd_bus_match_signal(bus.get(), nullptr, nullptr, notifications.path, notifications.interface,
                                    signal, &Session::Hear, this);
    }
    // Called from `sd_bus_process`. Both signals begin with the notification's number, which is
    // all that is read. A click takes the number out of `shown`, so the closing that follows it
    // finds nothing and changes nothing.
    static int Hear(sd_bus_message* signal, void* self, sd_bus_error* /*error*/) {
        auto& session = *static_cast<Session*>(self);
        std::uint32_t number = 0;
        sd_bus_message_read(signal, "u", &number);
        if (std::erase(session.shown, number) > 0) // everybody's are told
            session.isClicked |= sd_bus_message_is_signal(signal, nullptr, "ActionInvoked") > 0;
        return 0;
    }
};

Notices::Notices() = default;
Notices::~Notices() = default;

Result<Done> Notices::Show(const Notice& notice) {
    constexpr std::uint32_t replaces = 0;
    constexpr int asTheDesktopLikes = -1, actionWords = 2, hints = 1;
    // Without a bus the next call tries again, so a session that comes up later is still found.
    if (!_session || !_session->bus) _session = std::make_unique<Session>();
    const std::string icon = notice.icon.string();
    // The signature asks for the name, the number to replace, icon, title, text, an array of
    // action words, the hints, and the time to stay. The two action words are one pair, key and
    // label; "default" is the key for a click on the notification itself. The one hint is a key
    // followed by a variant, whose own type "s" comes before its value.
    const auto answer =
        CallService(_session->bus.get(), notifications, "Notify", "susssasa{sv}i", "Purrfold", replaces,
                    icon.c_str(), notice.title.c_str(), notice.text.c_str(), actionWords, "default",
                    "Purrfold", hints, "desktop-entry", "s", "purrfold", asTheDesktopLikes);
    if (!answer) return Failure{answer.Reason()};
    std::uint32_t number = 0;
    sd_bus_message_read(answer->get(), "u", &number);
    _session->shown.push_back(number);
    return Done{};
}

void Notices::HideAll() {
    if (!_session) return;
    // The list is emptied first, so the signals that these closings cause match nothing. A closing
    // that fails is not tried again.
    for (const std::uint32_t notice : std::exchange(_session->shown, {}))
        (void)CallService(_session->bus.get(), notifications, "CloseNotification", "u", notice);
}

bool Notices::IsEmpty() const {
    return !_session || _session->shown.empty();
}

bool Notices::TakeClick() {
    if (!_session || !_session->bus) return false;
    // Runs until nothing is waiting; Hear changes `shown` and `isClicked` meanwhile.
    while (sd_bus_process(_session->bus.get(), nullptr) > 0) {
    }
    if (sd_bus_is_open(_session->bus.get()) <= 0) _session->shown.clear(); // they went with the session
    // Reading the click resets it, so that one click is told once.
    return std::exchange(_session->isClicked, false);
}

// ---- Timers

Result<Done> Start(const Timer& timer) {
    const auto folder = UnitFolder();
    if (folder.empty() || thisProgram.empty()) return Failure{"no place for a timer"};
    const Bus bus = OpenSession();
    // Asked first: without a manager no files are left behind.
    if (const auto isThere = CallService(bus.get(), manager, "GetUnitFileState", "s", "timers.target");
        !isThere)
        return Failure{isThere.Reason()};
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    const std::string unit = timer.name + ".timer";
    // Both files must be there before the manager is told to reload. If the second cannot be
    // written, the first stays.
    if (auto written = SafeFile(folder / (timer.name + ".service")).Write(ServiceText(timer)); !written)
        return written;
    if (auto written = SafeFile(folder / unit).Write(TimerText(timer)); !written) return written;
    constexpr int one = 1, untilReboot = 0, replace = 1;
    // The list is complete before the loop looks at it: all three calls are made, in this order,
    // even if one fails, and the first failure is returned. The reload makes the new files known,
    // and the restart makes a timer that already runs take over its new moments.
    for (const auto& step :
         {CallService(bus.get(), manager, "Reload", ""),
          CallService(bus.get(), manager, "EnableUnitFiles", "asbb", one, unit.c_str(), untilReboot, replace),
          CallService(bus.get(), manager, "RestartUnit", "ss", unit.c_str(), "replace")})
        if (!step) return Failure{step.Reason()};
    return Done{};
}

void Stop(const std::string& timerName) {
    const auto folder = UnitFolder();
    const std::string unit = timerName + ".timer";
    std::error_code ignored;
    // Without a timer file there is nothing to stop, and no bus is opened.
    if (folder.empty() || !std::filesystem::exists(folder / unit, ignored)) return;
    constexpr int one = 1, untilReboot = 0;
    const Bus bus = OpenSession();
    (void)CallService(bus.get(), manager, "StopUnit", "ss", unit.c_str(), "replace");
    (void)CallService(bus.get(), manager, "DisableUnitFiles", "asb", one, unit.c_str(), untilReboot);
    // The files go after the unit is stopped and disabled and before the reload, so that the
    // manager then finds them gone.
    std::filesystem::remove(folder / unit, ignored);
    std::filesystem::remove(folder / (timerName + ".service"), ignored);
    (void)CallService(bus.get(), manager, "Reload", "");
}

} // namespace Purrfold::Desktop
