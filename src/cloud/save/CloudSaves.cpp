#include "cloud/save/CloudSaves.h"

#include "cloud/reports/GameSession.h"
#include "cloud/save/ChooseSaveWindow.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/input/Pointers.h"
#include "engine/scene/Stage.h"
#include "engine/time/Farewell.h"
#include "engine/ui/Button.h"
#include "framework/windows/WindowManager.h"
#include "state/Clock.h"
#include "state/outside/Account.h"
#include "state/outside/GameScene.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/save/Saves.h"
#include "ui/windows/ErrorWindow.h"

namespace Purrfold {

namespace {

constexpr const char* firstCopy = "Facebook connected, user save doesn't yet exist";
constexpr const char* replacesCopy = "Overriding cloud character";

// A copy that is this very progress needs no choice, whoever sent it.
bool IsWhatWeHave(const CloudSaveObject& save) {
    return Service<Saves>().ReadText(PlayerPersistence::FileName) == save.jsonPlayer.Value;
}

// What the player did himself is counted for each device and island, and travels with the progress: a copy
// that lacks none of it goes on from the other.
constexpr std::string_view playedOn = "played_on_";

// The count goes on from that of the copy which the player brought here, while another island still holds the
// higher one: from then on it has a new name, so that no two plays share a number.
constexpr std::string_view playedOnSince = "played_on_since";
void RenameCount() {
    Service<Preferences>().Set(playedOnSince, MakeGuid());
    Service<Preferences>().Flush();
}
std::string NameOfCount(const PlayerJState& player) {
    if (!Service<Preferences>().Has(playedOnSince)) RenameCount(); // an earlier version may have brought one
    return std::string(playedOn) + Service<Device>().Info().id + "_" +
           std::to_string(player.RegisterTimeStamp()) + "_" + Service<Preferences>().GetText(playedOnSince);
}

// A subscription's day counts like play, unless this progress is still going to get the same one.
bool LacksNothingOf(const PlayerJState& one, const PlayerJState& other) {
    const auto isDue = [&](const std::string& day) {
        return std::ranges::any_of(one.Subscriptions,
                                   [&](const auto& held) { return held.second->DueDay() == day; });
    };
    return std::ranges::all_of(other.Counters, [&](const auto& entry) {
        const std::string& name = entry.first;
        const bool counts =
            name.starts_with(playedOn) || (name.starts_with(SubscriptionState::PaidDay) && !isDue(name));
        return !counts || one.Counters.GetCounterValue(name) >= entry.second.Count;
    });
}
bool IsCounted(const CounterList& counters) { // not by earlier versions
    return std::ranges::any_of(counters, [](const auto& entry) { return entry.first.starts_with(playedOn); });
}

// How the cloud's copy lies to what is here. Where nobody has played since, the one with more saves is the
// later: each draws an identifier.
enum class Lineage { Earlier, Later, Another };
Lineage LineageOf(const CloudSaveObject& save, const PlayerJState& player) {
    PlayerJState other;
    if (!FromJson(save.jsonPlayer.Value, other)) return Lineage::Another;
    if (player.IsRegistration && !IsCounted(player.Counters))
        return Lineage::Later; // nobody has been here yet
    const DeviceInfo& device = Service<Device>().Info();
    bool isWholeHere = save.deviceData.id == device.id && save.deviceData.name == device.model &&
                       other.RegisterTimeStamp() == player.RegisterTimeStamp();
    bool isWholeThere = isWholeHere;
    if (IsCounted(player.Counters) && IsCounted(other.Counters)) {
        isWholeHere = LacksNothingOf(player, other);
        isWholeThere = LacksNothingOf(other, player);
    }
    if (isWholeHere && isWholeThere)
        return other.UniqCounter() > player.UniqCounter() ? Lineage::Later : Lineage::Earlier;
    return isWholeHere ? Lineage::Earlier : isWholeThere ? Lineage::Later : Lineage::Another;
}

// The other device sends by itself while it stands open: that is no new island to ask about.
bool HasNoMorePlay(const CloudSaveObject& save, const std::string& jsonPlayer) {
    PlayerJState other, seen;
    return FromJson(save.jsonPlayer.Value, other) && FromJson(jsonPlayer, seen) &&
           IsCounted(other.Counters) && LacksNothingOf(seen, other);
}

// Whoever only sends away what the game has to say has not begun to play: what it gave him unasked, the other
// device gives him as well. What it wouldn't give is told by `CountAsPlay`.
bool BeginsPlay(const Touch& touch) {
    const Button* button = touch.target ? touch.target->FindInParents<Button>() : nullptr;
    return !button || (button->Owner().name != "Close" && button->Owner().name != "Shade");
}

struct Underway {
    int& count;
    explicit Underway(int& c)
        : count(++c) {}
    ~Underway() { --count; }
    Underway(const Underway&) = delete;
};

} // namespace

CloudSaves::CloudSaves() {
    _life += Service<ISocialLogin>().loggedInChanged.Connect(
        [this](bool isLoggedIn) { OnLoggedInChanged(isLoggedIn); });
    _life += Service<GameScene>().arrived.Connect([this] { OnArrived(); });
    _life += Service<Pointers>().pressed.Connect([this](const Touch& touch) {
        _hasPlayed = _hasPlayed || BeginsPlay(touch);
        _isTouched |= _hasPlayed;
    });
    _life += Service<Saves>().beforeWrite.Connect([this] { NotePlay(); });
    _life += Service<Stage>().quitting.Connect([this] {
        _isClosing = true;
        if (PlayerPersistence::Instance().IsLoaded() && IsConflictResolved())
            Service<Farewell>().Add(SendLast());
    });
}

// ---- Where things stand

bool CloudSaves::IsConflictResolved() const {
    const auto* player = PlayerPersistence::Instance().Find();
    return Service<ISocialLogin>().IsLoggedIn() && _isResolved &&
           (!player || player->CloudSaveConflictResolved);
}

void CloudSaves::SetResolved(bool isResolved) {
    _isResolved = isResolved;
    Player().CloudSaveConflictResolved = isResolved;
    Ask();
    changed();
}

void CloudSaves::OnLoggedInChanged(bool isLoggedIn) {
    ++_login;
    _revision.reset();
    _declined.reset();
    if (!PlayerPersistence::Instance().IsLoaded()) return;
    if (!isLoggedIn) return changed();
    SetResolved(false); // until this account's copy is known
    _life += Spawn(Compare("Account connected", Asks::Always));
}

void CloudSaves::OnArrived() {
    if (!Service<ISocialLogin>().IsLoggedIn()) return;
    if (!IsConflictResolved())
        _life += Spawn(Compare("Conflict was not resolved", Asks::WhenNeeded));
    else if (!_due.empty())
        SendLater(std::exchange(_due, {}), -1);
}

// ---- Saving

void CloudSaves::CountAsPlay() {
    _isTouched = true;
    ++_gifts;
}

void CloudSaves::NotePlay() {
    PlayerJState* player = PlayerPersistence::Instance().Find();
    if (!player || !std::exchange(_isTouched, false)) return;
    player->Counters.Increment(NameOfCount(*player));
    _lastPlayed = Now();
}

Task<bool> CloudSaves::SaveToDisk(std::string reason) {
    const bool isSaved = co_await LocalProgressSaver::SaveToDisk(reason);
    SendLater(std::move(reason), -1);
    co_return isSaved;
}

Task<> CloudSaves::SaveAsync(std::string reason, int revision, bool toCloud) {
    StartTimer();
    // Also what finds no room on the disk is safe up there.
    co_await LocalProgressSaver::SaveToDisk(reason);
    if (toCloud) SendLater(std::move(reason), revision);
}

void CloudSaves::SendLater(std::string reason, int revision) {
    const auto& login = Service<ISocialLogin>();
    if (!login.IsOffered()) return;
    if (IsConflictResolved()) {
        _life += Spawn(_revision ? Send(std::move(reason), revision)
                                 : Compare(std::move(reason), Asks::WhenNeeded));
        return;
    }
    const auto word = [](bool is) { return is ? "True" : "False"; };
    const auto* player = PlayerPersistence::Instance().Find();
    LogInfo(std::string("[CloudSaveManager] Conflict is not resolved. Logged: ") + word(login.IsLoggedIn()) +
            "; StateResolved: " + word(player && player->CloudSaveConflictResolved) +
            "; localResolved: " + word(_isResolved));
}

Task<> CloudSaves::Send(std::string reason, int revision) {
    const int login = _login;
    int known = revision == -1 ? _revision.value_or(0) : revision;
    auto outcome = CloudSaver::Outcome::Dropped;
    {
        const Underway sending(_sending);
        outcome = co_await _saver.SaveToCloud(reason, known);
    }
    if (login != _login || outcome == CloudSaver::Outcome::Dropped) co_return;
    _revision = known;
    if (outcome == CloudSaver::Outcome::Outrun) co_await Compare("Account connected", Asks::WhenNeeded);
}

// What doesn't arrive any more is sent by the next start.
Task<> CloudSaves::SendLast() {
    co_await LocalProgressSaver::SaveToDisk("The game is closed");
    while (IsBusy()) // an earlier copy is on its way
        co_await NextFrame();
    SendLater("The game is closed", -1);
    while (IsBusy())
        co_await NextFrame();
}

// ---- Two devices

Task<bool> CloudSaves::SyncAtStart() {
    const auto& login = Service<ISocialLogin>();
    if (!login.IsOffered() || std::exchange(_hasSynced, true)) co_return false;
    _lastPlayed = ServerTime{Player().UTCTime.unixMilliseconds};
    _isTouched = _hasPlayed = false; // that was before the game
    auto& reports = Service<IGameLogging>();
    if (!login.IsLoggedIn()) {
        reports.OnSyncFailed("not_logged", "User is not logged in, cloud save is disabled");
        if (Service<HttpClient>().Reach() == NetworkReach::None)
            reports.OnSyncFailed("no_internet", "Network Error: Cannot resolve destination host");
        co_return false;
    }
    if (!IsConflictResolved()) {
        LogInfo("Unresolved conflict detected. This will be handled after level loaded");
        co_return false;
    }
    auto copy = co_await _store.Load("The social login is ready");
    if (!copy) co_return false; // the first save looks again
    _revision = copy->revision;
    LogInfo("Resolving");
    if (!copy->save) {
        _due = firstCopy;
        co_return false;
    }
    if (IsWhatWeHave(*copy->save)) co_return false;
    const Lineage lineage = LineageOf(*copy->save, Player());
    if (lineage == Lineage::Another) {
        SetResolved(false);
        co_return false;
    }
    bool isReplaced = false;
    if (lineage == Lineage::Later) {
        const auto replaced = ReplaceSaves(*copy->save);
        if (!replaced) LogError("[CloudSaves] the cloud's copy can't be taken over: " + replaced.Reason());
        isReplaced = bool(replaced);
        if (!isReplaced) SetResolved(false);
    } else {
        _due = replacesCopy;
    }
    reports.OnAutoSync(isReplaced);
    co_return isReplaced;
}

Task<> CloudSaves::Compare(std::string reason, Asks asks) {
    if (_comparing > 0) co_return;
    const Underway comparing(_comparing);
    const int login = _login;
    auto copy = co_await _store.Load(std::move(reason));
    if (!copy || login != _login) co_return; // tried again at the next save or place
    NotePlay();
    const bool isNone = !copy->save, isOurs = !isNone && IsWhatWeHave(*copy->save);
    const bool isDeclined = !isNone && _declined && HasNoMorePlay(*copy->save, *_declined);
    const Lineage lineage = isNone || isOurs || isDeclined ? Lineage::Earlier
                            : asks == Asks::WhenNeeded     ? LineageOf(*copy->save, Player())
                                                           : Lineage::Another;
    if (_isClosing && lineage != Lineage::Earlier) co_return; // the next start asks, or takes it over
    _revision = copy->revision;
    if (lineage == Lineage::Another) co_return co_await LetPlayerChoose(std::move(*copy->save));
    if (lineage == Lineage::Later)
        co_return co_await TakeCloudSave(std::move(*copy->save), _gifts, IsChosen::No);
    SetResolved(true);
    if (!isOurs) co_await SaveAsync(isNone ? firstCopy : replacesCopy, copy->revision, true);
}

Task<> CloudSaves::LetPlayerChoose(CloudSaveObject save) {
    SetResolved(false);
    co_await LocalProgressSaver::SaveToDisk("Two islands");
    const int giftsShown = _gifts;
    CloudSaveObject local = ConstructCloudSave();
    local.utcTime = _lastPlayed;
    auto* window = Service<IWindowManager>().Show<ChooseSaveWindow>({std::move(local), save});
    if (!window) co_return;
    auto& reports = Service<IGameLogging>();
    reports.OnProgressWindowShown(Player().CatPower(), save.catPower);
    const int login = _login, revision = _revision.value_or(0);
    const IslandChoice choice = co_await window->Closed();
    if (choice == IslandChoice::None || login != _login) co_return; // asked again in the next place
    if (choice == IslandChoice::Cloud) {
        co_await TakeCloudSave(std::move(save), giftsShown, IsChosen::Yes);
    } else {
        _declined = save.jsonPlayer.Value;
        SetResolved(true);
        co_await SaveAsync(replacesCopy, revision, true);
    }
    reports.OnSaveProgressChosen(choice == IslandChoice::Cloud);
}

// The conflict is resolved when the other progress stands, with the mark in it: not a moment before.
Task<> CloudSaves::TakeCloudSave(CloudSaveObject save, int giftsKnown, IsChosen isChosen) {
    SetResolved(false);
    auto& scenes = Service<GameScene>();
    while (scenes.IsMoving())
        co_await NextFrame();
    const auto replaced = std::make_shared<Result<Done>>(Failure{"nothing was replaced"});
    // A purchase may come while he chooses, or while the place is left: then he is asked with it in sight.
    const auto hasMoreCome = std::make_shared<bool>(false);
    const TaskSource<> there;
    const auto arriving = scenes.arrived.Connect([there] { there.Complete(); });
    const bool isBegun = scenes.ReloadGame([this, replaced, hasMoreCome, save, giftsKnown, isChosen] {
        *hasMoreCome = _gifts != giftsKnown;
        if (*hasMoreCome) return;
        if (isChosen == IsChosen::Yes) RenameCount(); // first: a name too many does no harm
        *replaced = ReplaceSaves(save);
        if (!*replaced) return;
        _isResolved = true;
        _declined.reset();
        _due = replacesCopy; // from now on it is this device's
    });
    if (!isBegun) co_return;
    co_await there;
    if (*hasMoreCome) co_return co_await LetPlayerChoose(std::move(save));
    if (*replaced) co_return changed();
    LogError("[CloudSaves] the saves stay as they were: " + replaced->Reason());
    ShowError(Translate("cloud_restore_failed_title"), Translate("cloud_restore_failed"));
}

Task<bool> CloudSaves::RemoveCloudSave() {
    if (!Service<ISocialLogin>().IsLoggedIn()) {
        LogError("You're not logged in and trying to delete cloud save. It's not possible");
        co_return false;
    }
    const auto removed = co_await _store.Remove();
    co_return bool(removed);
}

} // namespace Purrfold
