// What the game reports about its play. Nobody waits for a report, and none can fail the game.
//
// `content/Data/reports.csv` says who receives what of each; the operations here only gather the values.
// Reports nothing until the cloud floor binds its own.
#pragma once

#include <concepts>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Purrfold {

struct LevelProgressState;
struct CloudRegion;
class SeasonState;
class SubscriptionState;
class StuffMoney;
using MoneyList = std::vector<StuffMoney>;
enum class SeasonSubscriptionType;
struct ADSettings;
struct IAPSettings;

using LogVariant = std::variant<bool, std::int64_t, double, std::string, std::vector<std::string>>;
struct LogValue : LogVariant {
    LogValue() = default;
    LogValue(std::same_as<bool> auto value)
        : LogVariant(value) {}
    template <std::integral Whole>
    requires(!std::same_as<Whole, bool>) LogValue(Whole value)
        : LogVariant(std::int64_t(value)) {}
    LogValue(std::floating_point auto value)
        : LogVariant(double(value)) {}
    LogValue(const char* value)
        : LogVariant(std::string(value)) {}
    LogValue(std::string_view value)
        : LogVariant(std::string(value)) {}
    LogValue(std::string value)
        : LogVariant(std::move(value)) {}
    LogValue(std::vector<std::string> value)
        : LogVariant(std::move(value)) {}
};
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

// A window of an event or a season that was closed.
struct TournamentReport {
    std::string name;              // of the event or season
    std::string openType = "auto"; // or "manual"
    std::string exit;
    std::int64_t seconds = 0;
};

// What was done since this session began, by the name of the item.
struct SessionCounts {
    std::map<std::string, int> Merge, Create, Tap;
};

class IGameLogging {
public:
    virtual ~IGameLogging() = default;

    // The name is one of the table's. What the table doesn't know goes out as it is, with a warning.
    virtual void OnAnyEvent(std::string_view /*eventName*/, const LogValues& = {}) {}
    virtual void SetUserProperties(const LogValues&) {}
    virtual void LogRevenue(std::string_view /*productId*/, double /*dollars*/, const LogValues&) {}
    virtual void SessionStart(); // with what the wallet holds

    // The road from the start into the first place, and from place to place.
    void OnRegistred(std::int64_t timestamp);
    void DlgWelcome(std::string_view destination);
    void FirstStart(); // once for each player's folder
    void OnTutorialStepCompleted(int step, int of);
    void LoadingScene(std::string_view from, std::string_view to, int seconds);
    void OnUnhandledException(std::string_view message, std::string_view stackTrace); // five in a run
    void OnErrorExpected(std::string_view title, std::string_view message);
    void OnErrorPlayerLoad(std::string_view message, std::string_view stackTrace);
    void OnErrorLevelLoad(std::string_view message, std::string_view stackTrace);
    void OnRetentionLogin(std::string_view eventName);
    void AF_OnTrackingSuccess(const std::map<std::string, std::string>& data); // where the player came from
    void TechDownloadStart(std::string_view file);
    void TechDownloadComplete(std::int64_t seconds);
    void TechDownloadFail(std::string_view code, std::string_view file, std::string_view message,
                          std::int64_t seconds);
    void BackendResponse(std::string_view internet, std::string_view error,
                         int ping); // "Wifi", "Cellular", "Na"

    // Progress on several devices.
    void OnFacebookLoggedIn();
    void OnFacebookLoggedOut();
    void OnProgressSavedToCloud(std::string_view reason);
    void OnSyncFailed(std::string_view type, std::string_view message);
    void OnAutoSync(bool isCloudSave);
    void OnProgressWindowShown(int localCatPower, int cloudCatPower);
    void OnSaveProgressChosen(bool isCloudSaveChosen);
    void OnDeleteWindowOpened();
    void OnDeleteCloudSave();

    // Levels.
    void OnLevelStarted(std::string_view levelName, const LevelProgressState*, int power, int spentPower);
    void LevelFinish(const LevelProgressState&, bool isSpeedLevel, int time, int points);
    void DlgLevelStart(const DlgLevelStartReport&);
    void OnTimeBought(const LevelProgressState&, int gemsSpent);
    void OnDoubleCatBought(int gemsSpent);
    void OnLevelRewardTaken(std::string_view name, const MoneyList& cost);

    // What is found and done on a board.
    void OnNewItemLearned(std::string_view name, bool isCat);
    void CloudsUnlocked(int region, const CloudRegion&);
    void OnCampPetAlarmAll(const MoneyList& cost);
    void OnCampPetAlarm(std::string_view cat, std::string_view nick);
    void OnItemUpgraded(std::string_view item, const MoneyList& cost);
    void OnSpecialChestClicked(std::string_view chest);
    void OnChestUnlocked(std::string_view chest, const MoneyList& cost); // one that costs gems
    void OnGemsReceived(std::string_view item, int gems);
    void OnGetReward(std::string_view reward);
    void OnChoiceChestOpen(std::string_view chest);
    void OnChoiceChestCollected(std::vector<std::string> chosen, std::vector<std::string> offered,
                                int rerolls, int gemsSpent);

    // Helpers.
    void OnNewAutomergerLearned(std::string_view type, int catPower, int gemsSpent);
    void OnAutomergerStarted(std::string_view type, int coveredLand);
    void OnAutomergerStopped(std::string_view type, int coveredLand, int resourceSpent, std::string_view why);
    void OnAutomergerUpgraded(std::string_view type, int level);

    // "coins:stones:gems:power", and why.
    void BalanceSpend(std::string_view amounts, std::string_view type);
    void BalanceGet(std::string_view amounts, std::string_view type);
    void OnShopItemBought(std::string_view type, std::string_view name, const MoneyList& cost);
    void OnEventShopItemBought(std::string_view event, std::string_view type, std::string_view name,
                               const MoneyList& cost);
    void DlgOffer(std::string_view offer, std::string_view storeId, std::string_view exit,
                  std::int64_t seconds, bool isAuto);
    void OnOffersShowcase(std::string_view name);

    void BuyFail(std::string_view reason, std::string_view productId);
    void BuyVerificationAttempt(std::string_view productId, std::string_view transactionId);
    void UserPurchase(std::string_view transactionId, const IAPSettings&);
    void PurchaseNotRestored(const IAPSettings&);
    void OnSubscriptionRewardReceived(const SubscriptionState&);
    void OnSeasonPassBought(const SeasonState&, SeasonSubscriptionType);

    void ADView(std::string_view placement);
    void DlgADStart(const ADSettings&, std::string_view mediator);
    void DlgADFinish(const ADSettings&, std::string_view mediator, std::int64_t seconds);

    void DlgImportantInfo(int button, std::int64_t seconds);
    void DlgOptions(const OptionsReport&);
    void PromoEnabled(std::string_view code, int status);
    void DlgRateUs(int rating, std::string_view exit, std::int64_t seconds);
    void OnRateInStoreFail();
    void OnRateUsWindow();
    void OnThankYouWindow();
    void OnLeaveFeedback(std::string_view option);
    void OnNotificationRecieve(std::string_view textId);
    void OnNotificationClick(std::string_view textId);

    // A quest was skipped when money was spent on it.
    void QuestGet(std::string_view aimCode, std::string_view quest);
    void QuestCompleted(std::string_view level, std::string_view quest, bool isDaily, const MoneyList& spent,
                        std::int64_t seconds);
    void EventQuestCompleted(std::string_view level, std::string_view event, std::string_view quest,
                             int specialQuestProgress, const MoneyList& spent, std::int64_t seconds);
    void EventSpecialQuestCompleted(std::string_view level, std::string_view event, std::string_view quest,
                                    std::int64_t seconds);
    void SeasonQuestCompleted(std::string_view level, const SeasonState&, std::string_view quest,
                              const MoneyList& spent, std::int64_t seconds);
    // How a quest's window was left, and after how long; for a quest still to do and for a finished one.
    void DlgQuestActive(std::string_view quest, DlgQuestExitType, int seconds);
    void DlgQuestComplete(std::string_view quest, DlgQuestExitType, int seconds);

    void OnEventStart(std::string_view name, std::int64_t secondsToEnd);
    void OnEventZoneUnlocked(std::string_view name, int zone);
    void OnEventEnd(std::string_view name, int questCounter, int openedKeyAreas);
    void OnEventRewardRecieved(std::string_view name, int index, std::int64_t progress,
                               std::int64_t secondsToEnd);
    void OnEventDoubleRewards(std::string_view name, int gemsSpent, int spins);
    void OnEventDoubleRewardsWindow(std::string_view name);
    void OnEventFinishWindow(std::string_view name);
    void OnEventPremiumItemPurchase(std::string_view name, std::string_view item, int gemsSpent, bool isFree);
    void OnUpcomingEventWindow(const TournamentReport&);
    void OnEventProgressWindow(const TournamentReport&);
    void OnLostItemWindowOpened(std::string_view event, std::string_view item, int gems);
    void OnLostItemBought(std::string_view event, std::string_view item, int gems);

    void OnSeasonAnnouncedWindow(const TournamentReport&);
    void OnSeasonWindow(const TournamentReport&);
    void OnSeasonBuyWindow(std::string_view season, SeasonSubscriptionType);
    void OnSeasonShowcaseWindow(std::string_view season, SeasonSubscriptionType);
    void OnSeasonLostRewardWindowOpen(std::string_view season);
    void OnSeasonEnd(std::string_view name);

    void ShowUpdateAvailableWindow(bool isWanted, std::string_view oldVersion, std::string_view newVersion);
    void UpdateAvailableWindowResult(bool doUpdate);
    void ShowUpdateRewardWindow(bool isWanted, std::string_view version);
    void UpdateRewardTaken(std::string_view names, std::string_view counts); // joined by ";"

private:
    int _exceptions = 0;
};

// Shorthand for one property of the player.
void SetUserProperty(std::string_view name, LogValue value);

} // namespace Purrfold
