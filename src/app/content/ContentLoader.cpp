/*
 * Runs once as a start service: asks what is missing, downloads it behind a preloader, and puts
 * the content to use if it belongs to this program version. The stored version ties these steps
 * together: it is blank while a download runs, is set once everything has come, and decides at the
 * end whether Use is called.
 */
#include "app/content/ContentLoader.h"

#include "app/content/Preloader.h"
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/templates/Templates.h"
#include "framework/windows/ScreenLocker.h"
#include "state/outside/Reporting.h"

#include <cstdio>

namespace Purrfold {

namespace {
constexpr const char* versionKey = "last_app_version";
constexpr const char* secondDownloadKey = "is_second_download";

double SizeOf(const std::vector<ContentFile>& files) {
    double size = 0;
    for (const ContentFile& file : files)
        size += double(file.size);
    return size;
}
} // namespace

// 1536 gives "1.50 Kb". The unit is chosen before rounding, so 1048575 still reads "1024.00 Kb".
std::string GetBytesString(double bytes) {
    constexpr double kilo = 1024, mega = kilo * kilo;
    char text[32];
    if (bytes < kilo)
        std::snprintf(text, sizeof text, "%.0f B", bytes);
    else if (bytes < mega)
        std::snprintf(text, sizeof text, "%.2f Kb", bytes / kilo);
    else
        std::snprintf(text, sizeof text, "%.2f Mb", bytes / mega);
    return text;
}

void ContentLoader::Initialize() {
    _life += Spawn(Run());
}

Task<> ContentLoader::Run() {
    const auto missing = co_await _delivery.FindMissing();
    // What is here is enough to play; the next start asks again.
    if (!missing) LogWarning("[ContentLoader] " + missing.Reason());
    const std::string version = Service<Device>().Info().appVersion;
    auto& preferences = Service<Preferences>();
    const auto keepVersion = [&](const std::string& ofContent) {
        preferences.Set(versionKey, ofContent);
        preferences.Flush();
    };
    if (missing && !missing->empty()) {
        keepVersion(""); // should the game end meanwhile: half of it would fit nothing
        co_await DownloadAll(*missing);
    }
    // Without a list the stored version stays as it was: content kept for 1.4 is then left unused
    // by program 1.5, but still used by 1.4.
    if (missing && _delivery.HasAddress()) keepVersion(version);
    // What came for another version may lack what this one draws.
    if (preferences.GetText(versionKey) == version) _delivery.Use();
    SetReady();
}

Task<> ContentLoader::DownloadAll(std::vector<ContentFile> files) {
    auto& lockers = Service<IScreenLockerManager>();
    auto& preferences = Service<Preferences>();
    lockers.Unlock(LockerType::GameLoader);
    auto& preloader = Service<Templates>().Instantiate("Overlays/Preloader").Add<Preloader>();
    const double total = SizeOf(files);
    const bool isFirst = preferences.GetInt(secondDownloadKey) == 0;
    if (isFirst && !co_await preloader.AskForDownload(GetBytesString(total))) co_await preloader.Quit();
    double received = 0;
    // It reads `received` by reference, so finished files count: with files of 100 and 300 bytes,
    // 50 bytes into the second show as 150 of 400.
    const ContentDelivery::Follow follow = [&](std::int64_t ofThisFile) {
        preloader.ShowProgress(std::min(total, received + double(ofThisFile)), total,
                               isFirst ? Preloader::Sizes::Shown : Preloader::Sizes::Hidden);
    };
    for (const ContentFile& file : files) {
        follow(0);
        auto& reports = Service<IGameLogging>();
        // Taken once for each file, so the seconds reported also contain failed tries and the
        // waits between them.
        const double begun = Service<Clocks>().Real().value;
        const auto seconds = [begun] { return std::int64_t(Service<Clocks>().Real().value - begun); };
        reports.TechDownloadStart(file.path);
        auto loaded = co_await _delivery.Download(file, follow);
        // There is no limit to the tries. Each one requests this file from its beginning, while
        // files that came before it are kept.
        while (!loaded) {
            reports.TechDownloadFail("Unknown", file.path, loaded.Reason(), seconds());
            co_await preloader.ShowConnectionLost("Bundle loading failed with error:\n\r" + loaded.Reason());
            loaded = co_await _delivery.Download(file, follow);
        }
        reports.TechDownloadComplete(seconds());
        received += double(file.size);
    }
    // Set only after the last file: a first download that was broken off asks again at the next
    // start, with the size of what is still missing. The flush in keepVersion, which Run calls
    // next, writes it out.
    preferences.Set(secondDownloadKey, std::int64_t{1});
    // The loading screen is back before the preloader goes, so that one cover follows the other.
    lockers.Lock(LockerType::GameLoader);
    preloader.Owner().Destroy();
}

} // namespace Purrfold
