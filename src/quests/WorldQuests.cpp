/*
 * Keeps a quest manager for each registered container and passes the reports of play on to them.
 * Opening a board registers its level state and follows the board's indexes, whose changes become
 * reports; closing it undoes both, while the player's own container stays. Loops that may start or
 * end quests walk over copies, so that a handler can register or remove containers meanwhile.
 * Quests() gathers a new list from the containers, from which the hints and event reports are
 * made.
 */
#include "quests/WorldQuests.h"

#include "board/World.h"
#include "board/rewards/StuffGivers.h"
#include "data/catalogue/LevelData.h"
#include "data/catalogue/QuestLoader.h"
#include "engine/time/Scheduler.h"
#include "quests/AimCounting.h"
#include "quests/DailyQuestManager.h"
#include "quests/PlayedSeason.h"
#include "quests/QuestEnding.h"
#include "quests/QuestStars.h"
#include "state/events/EventStateList.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <algorithm>

namespace Purrfold {

namespace {

QuestsSM::Models InOrder(const QuestMap& quests) {
    return {quests.InOrder().begin(), quests.InOrder().end()};
}

} // namespace

WorldQuests::WorldQuests() {
    auto& worlds = Service<WorldSignals>();
    _life += worlds.opened.Connect([this](World& world) { OpenBoard(world); });
    _life += worlds.closing.Connect([this](World& world) {
        // The board's connections go before its container, so that no change of an index is
        // reported for a level state that is being taken away.
        _board.Clear();
        Remove(world.levelState);
    });
    _life += PlayerPersistence::Instance().stateReplaced.Connect([this] { ChangePlayer(); });
}

// ---- Containers

QuestsSM& WorldQuests::Register(IQuestStateContainer& container, QuestsSM::Models quests,
                                QuestsSM::Options options) {
    // Whoever registers again replaces the earlier manager, so Find never has two to choose from
    // for one container.
    Remove(container);
    const auto manager = std::make_shared<QuestsSM>(*this, container, std::move(quests), options);
    // Listed before it begins, so that whatever looks for the container during Begin already finds
    // it.
    _managers.push_back({&container, manager});
    manager->Begin();
    LogInfo("[WorldQuests] Added questStateContainer " + manager->Describe());
    return *manager;
}

void WorldQuests::Remove(const IQuestStateContainer& container) {
    const QuestsSM* manager = Find(container);
    if (!manager) return;
    // Logged before the erase, which may release the last pointer to the manager.
    LogInfo("[WorldQuests] Removed questStateContainer " + manager->Describe());
    std::erase_if(_managers, [&](const Registered& one) { return one.container == &container; });
}

QuestsSM* WorldQuests::Find(const IQuestStateContainer& container) const {
    // Containers are told apart by address, not by content; one that isn't registered gives null.
    const auto found = std::ranges::find(_managers, &container, &Registered::container);
    return found == _managers.end() ? nullptr : found->quests.get();
}

void WorldQuests::OpenPlayerQuests() {
    Service<DailyQuestManager>().Initialize();
    // Loaded only while the map is empty. The managers hold plain pointers to quest data, so the
    // map stays here as a member instead of being a local.
    if (_playerQuests.Size() == 0) _playerQuests = QuestLoader::LoadPlayerQuests();
    Register(Player(), InOrder(_playerQuests), {.container = "PlayerJState"});
    Service<SeasonQuests>().InitQuests();
}

// Another player's progress was loaded, or all was begun anew.
void WorldQuests::ChangePlayer() {
    const World* world = World::Find();
    // All managers go except that of the open board, and the count tells whether there was
    // anything to reopen. With the board and the player registered, one entry goes, 1 > 0, and the
    // player's quests open again; with the board alone nothing goes and nothing is scheduled.
    const bool wasOpen = std::erase_if(_managers, [&](const Registered& one) {
                             return !world || one.container != &world->levelState;
                         }) > 0;
    // Waits for the next frame instead of registering amid the replacement. A second replacement
    // before then finds these managers already gone and leaves the scheduled call as it is.
    if (wasOpen) _reopening = Service<Scheduler>().NextFrame([this] { OpenPlayerQuests(); });
}

void WorldQuests::OpenBoard(World& world) {
    // The order matters: the signals are connected first, then the container begins, then quests
    // saved as finished are resumed, and only then are the aims that look at the board counted.
    FollowBoard(world);
    const QuestMap& quests = world.levelData.Quests;
    Register(world.levelState, InOrder(quests), {.maxQuests = world.levelData.MaxQuests});
    CompleteFinished();
    // The player's and the day's quests go on here: some count what lies on the board, others waited for it.
    for (const char* code : {"have", "have_tag", "have_type", "no_room"})
        ProgressAim(code);
    // On the first board the player's container may not be registered yet; then there is nothing
    // to look at again.
    if (QuestsSM* players = Find(Player())) players->InitQuests();
}

// What was reached while a board's time was over ends as soon as there is time again, or another board.
void WorldQuests::CompleteFinished() {
    // Quests() returns a copy, so Resume may take a quest out of its container without disturbing
    // the loop.
    for (const QuestPointer& quest : Quests())
        if (quest->Status == QuestStatus::FINISHED) QuestEnding::Resume(quest);
}

void WorldQuests::FollowBoard(World& world) {
    // Drops the connections of an earlier board; otherwise one change could be reported twice.
    _board.Clear();
    Subscribe(world.levelState, *this, LevelJState::TimeoutProperty,
              [this](ISubscription&) { CompleteFinished(); });
    BoardIndexes& indexes = world.board.Indexes;
    // The code is captured as a bare pointer, so only string literals or other lasting text may be
    // passed. The cell is dropped: the report says that something changed, not where.
    const auto report = [this](const char* code) { return [this, code](CellCoords) { ProgressAim(code); }; };
    _board += indexes.ItemsByName.Update.Connect(report("have"));
    _board += indexes.ItemsByTag.Update.Connect(report("have_tag"));
    _board += indexes.ItemsByType.Update.Connect(report("have_type"));
    // Dead land doesn't go through ProgressAim. The aims that concern all land are announced as
    // advanced directly, so that listeners can show the new count.
    _board += indexes.DeadUpdate.Connect([this](CellCoords) {
        for (const QuestPointer& quest : Quests())
            for (const auto& aim : quest->Aims)
                if (AimCounting::IsOfAllLand(*aim)) aimAdvanced(quest, *aim);
    });
    _board += indexes.EmptyUpdate.Connect(report("no_room"));
    // The cats are followed apart from the item indexes, but a change among them sends the same
    // three reports.
    _board += world.levelState.Cats.ChangeEvent.Connect([this](const auto&) {
        for (const char* code : {"have", "have_tag", "have_type"})
            ProgressAim(code);
    });
}

// What was reached is claimed; the rest is over: land that wakes for the feast completes nothing.
Task<> WorldQuests::EndBoardQuests() {
    const World* world = World::Find();
    // Without a board, or once its container is removed, this ends before boardEnded is sent, so a
    // repeated call announces nothing twice.
    if (!world || !Find(world->levelState)) co_return;
    // A copy, because a claim may change the container's list while this coroutine waits.
    const std::vector<QuestPointer> quests = world->levelState.Quests;
    for (const QuestPointer& quest : quests)
        if (quest->Status == QuestStatus::FINISHED) co_await QuestEnding::Claim(quest);
    // The board may have been left during a claim. The old pointer is therefore only compared
    // here, and used again only if it is still the current world.
    if (world != World::Find()) co_return;
    Remove(world->levelState);
    boardEnded();
}

// ---- Reports

void WorldQuests::ProgressAim(std::string_view code, const AimParameters& parameters) {
    // The copied shared pointers keep a manager alive while it works, even if its own report
    // removes it. Find then passes over those that an earlier manager in this round has removed or
    // replaced.
    const auto managers = _managers;
    for (const Registered& one : managers)
        if (Find(*one.container) == one.quests.get()) one.quests->ProgressAim(code, parameters);
}

void WorldQuests::TellActivated(const QuestPointer& quest) {
    // Needs a quest with at least one aim; only the first is logged.
    const QuestAim& aim = *quest->Proto->Aims.front();
    LogInfo("[WorldQuests] " + quest->Name + ": " + aim.ToString());
    Service<IGameLogging>().QuestGet(aim.TypeCode(), quest->Name);
    activated(quest);
}

void WorldQuests::TakeCompleted(const QuestPointer& quest, const MoneyList& spent, std::int64_t seconds) {
    // Completing a quest may change the list of managers, hence the copy; Holds picks the one that
    // has the quest.
    for (const Registered& one : std::vector(_managers))
        if (one.quests->Holds(*quest)) one.quests->Complete(quest);
    if (quest->Proto->Source == QuestSource::LEVEL && Service<Location>().IsEvent())
        ReportEventQuest(*quest, spent, seconds);
}

void WorldQuests::ReportEventQuest(const QuestState& quest, const MoneyList& spent,
                                   std::int64_t seconds) const {
    const auto event = Player().EventStates->GetCurrentLevelEvent();
    const std::string eventName = event ? event->Name : "", level = Service<Location>().Level();
    auto& log = Service<IGameLogging>();
    if (quest.Proto->IsMain) return log.EventSpecialQuestCompleted(level, eventName, quest.Name, seconds);
    // A side quest is reported with the count of the main level quest's first aim: if that stands
    // at 7, then 7 is sent. Without a running main quest it stays 0.
    int mainProgress = 0;
    for (const QuestPointer& one : Quests())
        if (one->Proto->IsMain && one->Proto->Source == QuestSource::LEVEL)
            mainProgress = AimCounting::GetCount(*one->Aims.front());
    log.EventQuestCompleted(level, eventName, quest.Name, mainProgress, spent, seconds);
}

// ---- For screens

std::vector<QuestPointer> WorldQuests::Quests() const {
    std::vector<QuestPointer> all;
    for (const Registered& one : _managers)
        all.insert(all.end(), one.quests->Quests().begin(), one.quests->Quests().end());
    return all;
}

QuestPointer WorldQuests::CurrentOfGroup(std::string_view group) const {
    // Containers are asked in the order of their registration, and the first that has a current
    // quest in the group wins.
    for (const Registered& one : _managers)
        if (QuestPointer quest = one.quests->CurrentOfGroup(group)) return quest;
    return nullptr;
}

std::vector<WorldQuests::Hint> WorldQuests::Hints() const {
    std::vector<Hint> hints, claims, farewell;
    for (const QuestPointer& quest : Quests()) {
        if (quest->Status == QuestStatus::FINISHED && quest->Proto->FinishMark) {
            // A claim that would end the island while a star is left goes into a list of its own,
            // which is joined on at the very end.
            const bool leavesStar = EndsIsland(*quest->Proto) && IsStarLeft();
            (leavesStar ? farewell : claims)
                .push_back({quest->Proto->FinishMark.get(), quest->Name, leavesStar});
        }
        if (quest->Status != QuestStatus::ACTIVE) continue;
        for (const auto& aim : quest->Aims)
            if (aim->Proto->Mark && aim->Status != QuestAimStatus::FINISHED)
                hints.push_back({aim->Proto->Mark.get(), aim->Proto->Mark->TargetName});
    }
    // Lower numbers come first, and equal ones keep the order of quests and aims: priorities 2, 1,
    // 2 become 1, first 2, second 2. The claims aren't sorted by priority.
    std::ranges::stable_sort(hints, {}, [](const Hint& hint) { return hint.mark->Priority; });
    claims.insert(claims.end(), hints.begin(), hints.end());
    claims.insert(claims.end(), farewell.begin(), farewell.end());
    return claims;
}

void BindQuests(GameContext& context) {
    // Lent, because the context already holds WorldQuests: reports sent through the interface
    // reach the same object that the screens ask.
    context.Lend<QuestReports>(&context.Get<WorldQuests>());
    context.Bind<SeasonQuests>(std::make_unique<PlayedSeason>());
}

} // namespace Purrfold
