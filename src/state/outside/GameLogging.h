// What the game reports about its play. Nobody waits for a report, and none can fail the game.
// Reports nothing until the analytics bind their own.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace Purrfold {

struct LevelProgressState;
class SeasonState;
class SubscriptionState;
enum class SeasonSubscriptionType;
struct ADSettings;
struct IAPSettings;

using LogValue = std::variant<bool, std::int64_t, double, std::string>;
using LogValues = std::map<std::string, LogValue>;

// How the player left the settings, and what they were then.
struct OptionsReport {
    int exitType = 0;              // 0: closed, 1: unknown
    int general = 0, gameplay = 0; // switches as bits
    int graphics = 0;              // auto, low, high
    std::string language;          // "1_German" when it was changed
    std::int64_t seconds = 0;
};

enum class DlgQuestExitType { Complete = 0, Skip = 1, Close = 2, Outside = 3, Unknown = 4 };

// Of this run, in Unix seconds of the device's clock.
struct RunTimes {
    std::optional<std::int64_t> ApplicationStartTime, ApplicationFirstImageShownTime;
    double TimeOfInactivity = 0; // real seconds since the last touch that was taken
};

// How a board on the map that tells of a level was left.
enum class DlgLevelStartExitType { Play = 0, Replay = 1, Close = 2, Unknown = 3 };

struct DlgLevelStartReport {
    DlgLevelStartExitType exitType = DlgLevelStartExitType::Unknown;
    std::int64_t stepTime = 0; // seconds
    std::string levelId;
    int powerSpent = 0, power = 0;
};

class IGameLogging {
public:
    virtual ~IGameLogging() = default;

    // The road from the start into the first place, and from place to place.
    virtual void OnRegistred(std::int64_t /*timestamp*/) {}
    virtual void SessionStart(std::string_view /*money, as amounts*/) {}
    virtual void DlgWelcome(std::string_view /*destination*/) {}
    virtual void FirstStart() {}
    virtual void OnTutorialStepCompleted(int /*step*/, int /*of*/) {}
    virtual void LoadingScene(std::string_view /*from*/, std::string_view /*to*/, int /*seconds*/) {}
    virtual void OnUnhandledException(std::string_view /*message*/, std::string_view /*stackTrace*/) {}
    virtual void TechDownloadStart(std::string_view /*file*/) {}
    virtual void TechDownloadComplete(std::int64_t /*seconds*/) {}
    virtual void TechDownloadFail(std::string_view /*code*/, std::string_view /*file*/,
                                  std::string_view /*message*/, std::int64_t /*seconds*/) {}
    virtual void DlgLevelStart(const DlgLevelStartReport&) {}
    virtual void OnTimeBought(const LevelProgressState&, int /*gemsSpent*/) {}
    virtual void OnDoubleCatBought(int /*gemsSpent*/) {}

    virtual void SetUserProperties(const LogValues&) {}
    virtual void OnAnyEvent(std::string_view /*eventName*/, const LogValues& = {}) {}

    virtual void OnErrorPlayerLoad(std::string_view /*message*/, std::string_view /*stackTrace*/) {}
    virtual void OnErrorLevelLoad(std::string_view /*message*/, std::string_view /*stackTrace*/) {}
    virtual void OnRetentionLogin(std::string_view /*eventName*/) {}
    virtual void OnNewItemLearned(std::string_view /*name*/, bool /*isCat*/) {}
    virtual void LevelFinish(const LevelProgressState&, bool /*isSpeedLevel*/, int /*time*/, int /*points*/) {
    }
    virtual void OnSubscriptionRewardReceived(const SubscriptionState&) {}
    // "coins:stones:gems:power", and why.
    virtual void BalanceSpend(std::string_view /*amounts*/, std::string_view /*type*/) {}
    virtual void BalanceGet(std::string_view /*amounts*/, std::string_view /*type*/) {}
    virtual void OnLevelRewardTaken(std::string_view /*name*/, std::string_view /*amounts*/) {}
    virtual void OnShopItemBought(std::string_view /*type*/, std::string_view /*name*/,
                                  std::string_view /*amounts*/) {}
    virtual void OnEventShopItemBought(std::string_view /*event*/, std::string_view /*type*/,
                                       std::string_view /*name*/, std::string_view /*amounts*/) {}

    virtual void BuyFail(std::string_view /*reason*/, std::string_view /*productId*/) {}
    virtual void BuyVerificationAttempt(std::string_view /*productId*/, std::string_view /*transactionId*/) {}
    virtual void UserPurchase(std::string_view /*transactionId*/, const IAPSettings&) {}
    virtual void PurchaseNotRestored(const IAPSettings&) {}
    virtual void OnSeasonPassBought(const SeasonState&, SeasonSubscriptionType) {}

    virtual void ADView(std::string_view /*placement*/) {}
    virtual void DlgADStart(const ADSettings&, std::string_view /*mediator*/) {}
    virtual void DlgADFinish(const ADSettings&, std::string_view /*mediator*/, std::int64_t /*seconds*/) {}

    virtual void DlgImportantInfo(int /*button*/, std::int64_t /*seconds*/) {}
    virtual void DlgOptions(const OptionsReport&) {}

    virtual void QuestGet(std::string_view /*aimCode*/, std::string_view /*quest*/) {}
    virtual void QuestCompleted(std::string_view /*level*/, std::string_view /*quest*/, bool /*isDaily*/,
                                std::string_view /*spent, as amounts*/, std::int64_t /*seconds*/) {}
    virtual void EventQuestCompleted(std::string_view /*level*/, std::string_view /*event*/,
                                     std::string_view /*quest*/, int /*specialQuestProgress*/,
                                     std::string_view /*spent, as amounts*/, std::int64_t /*seconds*/) {}
    virtual void EventSpecialQuestCompleted(std::string_view /*level*/, std::string_view /*event*/,
                                            std::string_view /*quest*/, std::int64_t /*seconds*/) {}
    // How a quest's window was left, and after how long; for a quest still to do and for a finished one.
    virtual void DlgQuestActive(std::string_view /*quest*/, DlgQuestExitType, int /*seconds*/) {}
    virtual void DlgQuestComplete(std::string_view /*quest*/, DlgQuestExitType, int /*seconds*/) {}

    virtual void OnEventStart(std::string_view /*name*/, std::int64_t /*secondsToEnd*/) {}
    virtual void OnEventEnd(std::string_view /*name*/, int /*questCounter*/, int /*openedKeyAreas*/) {}
    virtual void OnEventRewardRecieved(std::string_view /*name*/, int /*index*/, std::int64_t /*progress*/,
                                       std::int64_t /*secondsToEnd*/) {}
    virtual void OnEventDoubleRewards(std::string_view /*name*/, int /*gemsSpent*/, int /*spins*/) {}
    virtual void OnSeasonEnd(std::string_view /*name*/) {}
};

// Shorthand for one property of the player.
void SetUserProperty(std::string_view name, LogValue value);
inline void SetUserProperty(std::string_view name, int value) {
    SetUserProperty(name, LogValue(std::int64_t(value)));
}

} // namespace Purrfold
