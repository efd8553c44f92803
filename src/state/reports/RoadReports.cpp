// Reports of the run itself and of progress on several devices.
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/platform/Screen.h"
#include "engine/time/Clocks.h"
#include "state/outside/Account.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <cmath>
#include <nlohmann/json.hpp>

namespace Purrfold {

namespace {

// Takes the values by copy and returns them with two screen fields added, so a caller can pass a
// list in braces and hand the result straight to OnAnyEvent. Keys of the same names already in the
// list are overwritten.
LogValues WithScreen(LogValues values) {
    const DeviceInfo& device = Service<Device>().Info();
    // A device that gives no density is treated as having 96 dots per inch, which also keeps the
    // divisions below from dividing by zero. Being a double, it makes them keep their fractions.
    const double dots = device.dotsPerInch > 0 ? double(device.dotsPerInch) : 96;
    values["aspect_ratio"] = Service<Screen>().Aspect();
    // The diagonal in inches. A screen of 1920 by 1080 at 96 dots per inch is 20 by 11.25 inches,
    // which gives about 22.9.
    values["screen_size"] = std::hypot(device.screenWidth / dots, device.screenHeight / dots);
    return values;
}

} // namespace

void IGameLogging::SessionStart() {
    LogValues money;
    // The keys come from the names of the enum, so a currency listed by EnumNames is reported
    // without a change here, and renaming one in the enum renames its key in the report.
    for (const auto& [word, name] : EnumNames(MoneyName{}))
        money[std::string(word)] = Player().Money->GetMoneyValue(name);
    OnAnyEvent("[user]new session", money);
}

void IGameLogging::OnRegistred(std::int64_t timestamp) {
    OnAnyEvent("[user]registred", {{"registration_timestamp", timestamp}});
}

void IGameLogging::DlgWelcome(std::string_view destination) {
    const RunTimes& times = Service<RunTimes>();
    const std::int64_t now = Service<Clocks>().Wall().UnixSeconds();
    // If no first image was recorded, now stands in for it and step_time becomes 0.
    const std::int64_t seen = times.ApplicationFirstImageShownTime.value_or(now);
    // With the start at 100, the first image at 104 and now at 110, before_time is 4 and step_time
    // is 6. A missing start time is replaced by the time of the image, so before_time is 0 and not
    // a count of seconds since 1970.
    OnAnyEvent("dlg_welcome", WithScreen({{"before_time", seen - times.ApplicationStartTime.value_or(seen)},
                                          {"step_time", now - seen},
                                          {"destination", destination}}));
}

void IGameLogging::FirstStart() {
    constexpr const char* key = "first_start";
    auto& preferences = Service<Preferences>();
    // Only the presence of the key matters, not its value. The report goes out once for as long as
    // the preferences are kept, and again if they are cleared.
    if (preferences.Has(key)) return;
    // The mark is set before the report is sent, so a later call finds it whatever became of the
    // report.
    preferences.Set(key, std::int64_t(1));
    OnAnyEvent("first_start", WithScreen({}));
}

void IGameLogging::OnTutorialStepCompleted(int step, int of) {
    // Step and total travel as one text, so step 3 of 10 is "3/10".
    OnAnyEvent("[tutorial]step_completed",
               {{"step_completed", std::to_string(step) + "/" + std::to_string(of)}});
}

void IGameLogging::LoadingScene(std::string_view from, std::string_view to, int seconds) {
    OnAnyEvent("loading_scene", {{"from", from}, {"to", to}, {"step_time", seconds}});
}

void IGameLogging::OnUnhandledException(std::string_view message, std::string_view stackTrace) {
    constexpr int MaxUnhandledExceptionsCount = 5;
    // The counter rises with each exception, but only the first five are sent: the fifth call sees
    // 4 and passes, the sixth sees 5 and is dropped. This keeps an error that repeats every frame
    // from flooding the reports. The count belongs to this object and is not reset here.
    if (_exceptions++ < MaxUnhandledExceptionsCount)
        OnAnyEvent("[error]unhanledExceptions", {{"message", message}, {"stacktrace", stackTrace}});
}
void IGameLogging::OnErrorExpected(std::string_view title, std::string_view message) {
    OnAnyEvent("[error]expected", {{"title", title}, {"message", message}});
}
void IGameLogging::OnErrorPlayerLoad(std::string_view message, std::string_view stackTrace) {
    OnAnyEvent("[error]playerLoad", {{"message", message}, {"stacktrace", stackTrace}});
}
void IGameLogging::OnErrorLevelLoad(std::string_view message, std::string_view stackTrace) {
    OnAnyEvent("[error]levelLoad", {{"message", message}, {"stacktrace", stackTrace}});
}
void IGameLogging::OnRetentionLogin(std::string_view eventName) {
    // The same name goes to two receivers, the game's own reports and the social login, so it has
    // to be one that both accept.
    OnAnyEvent(eventName);
    Service<ISocialLogin>().LogEvent(eventName);
}

void IGameLogging::TechDownloadStart(std::string_view file) {
    OnAnyEvent("tech_download_start", {{"pack_id", file}});
}
void IGameLogging::TechDownloadComplete(std::int64_t seconds) {
    // Carries only the time, with no pack_id as in the start and fail reports, so a reader can
    // match it to its download only by the order of events.
    OnAnyEvent("tech_download_complete", {{"step_time", seconds}});
}
void IGameLogging::TechDownloadFail(std::string_view code, std::string_view file, std::string_view message,
                                    std::int64_t seconds) {
    OnAnyEvent("tech_download_fail",
               {{"error_code", code}, {"pack_id", file}, {"short_desc", message}, {"step_time", seconds}});
}
void IGameLogging::BackendResponse(std::string_view internet, std::string_view error, int ping) {
    OnAnyEvent("backend_response", {{"internet", internet}, {"error", error}, {"ping", ping}});
}

// ---- Progress on several devices

void IGameLogging::OnFacebookLoggedIn() {
    OnAnyEvent("[facebook]connected");
}
void IGameLogging::OnFacebookLoggedOut() {
    OnAnyEvent("[facebook]disconnected");
}
void IGameLogging::OnProgressSavedToCloud(std::string_view reason) {
    OnAnyEvent("[progress]saved", {{"type", reason}});
}
void IGameLogging::OnSyncFailed(std::string_view type, std::string_view message) {
    OnAnyEvent("[progress]sync_error", {{"type", type}, {"message", message}});
}
void IGameLogging::OnAutoSync(bool isCloudSave) {
    OnAnyEvent("[progress]auto_sync", {{"type", isCloudSave ? "cloud" : "local"}});
}
void IGameLogging::OnProgressWindowShown(int localCatPower, int cloudCatPower) {
    // Version 1 is the local save and version 2 the one in the cloud. OnNewAutomergerLearned also
    // uses the first key, for the player's cat power alone.
    OnAnyEvent("[progress]window_shown",
               {{"cat_power_version_1", localCatPower}, {"cat_power_version_2", cloudCatPower}});
}
void IGameLogging::OnSaveProgressChosen(bool isCloudSaveChosen) {
    OnAnyEvent("[progress]save_switched", {{"type", isCloudSaveChosen ? "cloud" : "local"}});
}
void IGameLogging::OnDeleteWindowOpened() {
    OnAnyEvent("[progress]window_delete");
}
void IGameLogging::OnDeleteCloudSave() {
    OnAnyEvent("[progress]delete_cloud");
}

// ---- Windows that belong to no place

void IGameLogging::DlgImportantInfo(int button, std::int64_t seconds) {
    OnAnyEvent("dlg_important_info", {{"btn_pressed", button}, {"step_time", seconds}});
}

void IGameLogging::DlgOptions(const OptionsReport& report) {
    // Exit type 0 is the only one with a name, and other values are reported as "Unknown".
    OnAnyEvent("dlg_options", {{"exit", report.exitType == 0 ? "Close" : "Unknown"},
                               {"settings_general", report.general},
                               {"settings_camp", report.gameplay},
                               {"settings_graphics", report.graphics},
                               {"language", report.language},
                               {"step_time", report.seconds}});
}

void IGameLogging::PromoEnabled(std::string_view code, int status) {
    // The status is the index: 0 is "success", 3 "expired" and 5 "activated", while 1, 2 and 4
    // share "incorrect". The raw status is sent as result too, so those three can still be told
    // apart.
    constexpr const char* results[] = {"success", "incorrect", "incorrect",
                                       "expired", "incorrect", "activated"};
    // The range is checked before the table is read, so a status outside 0 to 5 is also
    // "incorrect". The 6 must follow the length of the table.
    OnAnyEvent("[promocode] check", {{"code", code},
                                     {"result", status},
                                     {"outcome", status >= 0 && status < 6 ? results[status] : "incorrect"}});
}

void IGameLogging::DlgRateUs(int rating, std::string_view exit, std::int64_t seconds) {
    OnAnyEvent(
        "[screen]rate_us_now",
        {{"stars", std::clamp(rating, 1, 5)}, {"rate", rating}, {"exit", exit}, {"step_time", seconds}});
}

void IGameLogging::OnRateInStoreFail() {
    OnAnyEvent("[screen]rate_in_store_fail");
}
void IGameLogging::OnRateUsWindow() {
    OnAnyEvent("[screen]window_rate_us_now");
}
void IGameLogging::OnThankYouWindow() {
    OnAnyEvent("[screen]thank_you");
}
void IGameLogging::OnLeaveFeedback(std::string_view option) {
    OnAnyEvent("[screen]leave_feedback", {{"feedback", option}});
}

void IGameLogging::AF_OnTrackingSuccess(const std::map<std::string, std::string>& data) {
    // The whole map is also sent as one line of JSON under "raw". The replace handler matters
    // because the data comes from outside: by default, dump throws on text that is not valid
    // UTF-8, while here the bad bytes are replaced and the report still goes out.
    LogValues values{
        {"raw", nlohmann::json(data).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace)}};
    // Each entry gets its own key starting with "af_": "campaign" becomes "af_campaign", and
    // "af_status" stays as it is. The prefix also keeps an entry named "raw" from overwriting the
    // JSON above.
    for (const auto& [key, value] : data)
        values[key.starts_with("af_") ? key : "af_" + key] = value;
    OnAnyEvent("[af]tracking_succes", values);
}

void IGameLogging::OnNotificationRecieve(std::string_view textId) {
    OnAnyEvent("[notification] notice_send", {{"id_notice", textId}});
}
void IGameLogging::OnNotificationClick(std::string_view textId) {
    OnAnyEvent("[notification] notice_click", {{"id_notice", textId}});
}

void IGameLogging::ShowUpdateAvailableWindow(bool isWanted, std::string_view oldVersion,
                                             std::string_view newVersion) {
    // The flag is sent as 0 or 1, as in ShowUpdateRewardWindow, so update_wanted has the same form
    // in both reports.
    OnAnyEvent("[update] update_wanted_wnd_show", {{"update_wanted", int(isWanted)},
                                                   {"app_version_before_update", oldVersion},
                                                   {"app_version_after_update", newVersion}});
}
void IGameLogging::UpdateAvailableWindowResult(bool doUpdate) {
    // The answer is told by the name of the event alone, which carries no values.
    OnAnyEvent(doUpdate ? "[update] update_wanted_wnd_continue" : "[update] update_wanted_wnd_later");
}
void IGameLogging::ShowUpdateRewardWindow(bool isWanted, std::string_view version) {
    OnAnyEvent("[update] update_reward_wnd_show",
               {{"update_wanted", int(isWanted)}, {"app_version", version}});
}
void IGameLogging::UpdateRewardTaken(std::string_view names, std::string_view counts) {
    OnAnyEvent("[update] update_reward_taken", {{"item_name", names}, {"count", counts}});
}

} // namespace Purrfold
