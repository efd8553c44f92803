#include "device/notifications/DesktopNotifications.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/device/Desktop.h"
#include "engine/files/DataFolder.h"
#include "engine/files/Resources.h"
#include "engine/files/SafeFile.h"
#include "engine/time/Scheduler.h"

#include <nlohmann/json.hpp>

namespace Purrfold {

namespace {

constexpr const char* timer = "purrfold-notices";

SafeFile LeftNotices() {
    return SafeFile(Service<DataFolder>() / "notices.json");
}

Result<std::uint32_t> Show(const LocalNotification& notification) {
    const auto icon = Service<Resources>().Find("art\\icon", "png");
    return Desktop::Show({notification.title, notification.text, icon.value_or("purrfold")});
}

std::vector<LocalNotification> TakeDue(std::vector<LocalNotification>& planned) {
    const WallTime now = Service<Clocks>().Wall();
    std::vector<LocalNotification> due;
    std::erase_if(planned, [&](const LocalNotification& one) {
        if (one.time <= now) due.push_back(one);
        return one.time <= now;
    });
    return due;
}

void Write(const std::vector<LocalNotification>& planned) {
    auto list = nlohmann::json::array();
    for (const LocalNotification& one : planned)
        list.push_back({{"title", one.title}, {"text", one.text}, {"time", one.time.unixMilliseconds}});
    if (const auto written = LeftNotices().Write(list.dump()); !written)
        LogWarning("[DesktopNotifications] " + written.Reason());
}

std::vector<LocalNotification> Read() {
    std::vector<LocalNotification> planned;
    const auto text = LeftNotices().Read();
    const auto list = nlohmann::json::parse(text ? *text : "", nullptr, false);
    if (!list.is_array()) return planned;
    for (const auto& one : list)
        if (one.is_object() && one.contains("time") && one["time"].is_number_integer())
            planned.push_back({.title = one.value("title", ""),
                               .text = one.value("text", ""),
                               .time = {one["time"].get<std::int64_t>()}});
    return planned;
}

void ForgetLeftNotices() {
    std::error_code ignored;
    if (std::filesystem::remove(Service<DataFolder>() / "notices.json", ignored)) Desktop::Stop(timer);
}

} // namespace

void DesktopNotifications::Schedule(std::vector<LocalNotification> planned) {
    LocalNotifications::Schedule(std::move(planned));
    _watching = Service<Scheduler>().Every(RealSeconds{5}, [this] { ShowDue(); });
}

void DesktopNotifications::ShowDue() {
    for (const LocalNotification& one : TakeDue(_planned)) {
        if (const auto number = Show(one))
            _shown.push_back(*number);
        else
            LogInfo("[DesktopNotifications] " + number.Reason());
        received(one);
    }
}

void DesktopNotifications::CancelAll() {
    _watching.Disconnect();
    LocalNotifications::CancelAll();
    for (const std::uint32_t notice : std::exchange(_shown, {}))
        Desktop::Hide(notice);
    ForgetLeftNotices();
}

void DesktopNotifications::LeaveToDesktop() {
    _watching.Disconnect();
    if (_planned.empty()) return;
    Write(_planned);
    Desktop::Timer wakeUps{.name = timer,
                           .description = "Purrfold tells when something is ready",
                           .argument = "--notices",
                           .environment = {{"PURRFOLD_DATA", Service<DataFolder>().Path().string()}}};
    for (const LocalNotification& one : _planned)
        wakeUps.unixSeconds.push_back(one.time.unixMilliseconds / 1000 + 1);
    if (const auto started = Desktop::Start(wakeUps); !started) {
        ForgetLeftNotices();
        LogInfo("[DesktopNotifications] nobody tells the player after the end: " + started.Reason());
    }
}

int ShowLeftNotices() {
    auto planned = Read();
    bool isWell = true;
    for (const LocalNotification& one : TakeDue(planned))
        isWell = bool(Show(one)) && isWell;
    if (planned.empty())
        ForgetLeftNotices();
    else
        Write(planned);
    return isWell ? 0 : 1;
}

} // namespace Purrfold
