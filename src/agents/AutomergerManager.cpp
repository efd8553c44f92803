/*
 * Gives each saved automerger of the board a living unit and keeps the two in step. Init takes
 * them from the level state, AddAutomerger creates new ones, and both go through Register, which
 * connects the state's events to this manager. Update then lets the units live, while activation
 * and removal mostly work by messages to their behaviour graphs. Upgrades come back as events and
 * end in rewards, a signal for the interface and a log entry.
 */
#include "agents/AutomergerManager.h"

#include "agents/WorldAgents.h"
#include "agents/tasks/AutomergerTasks.h"
#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/ItemParts.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "state/debts/Debts.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

AutomergerManager* AutomergerManager::Find() {
    WorldAgents* agents = WorldAgents::Find();
    return agents ? &agents->automergers : nullptr;
}

// Duplicates go first, so that only the kept state of a type gets a unit. A state of unknown type
// stays in the save but gets none.
void AutomergerManager::Init() {
    RemoveDuplicateAutomergers();
    for (const auto& [id, state] : _agents.world.levelState.Automergers)
        if (state->GetLevelData())
            Register(state);
        else
            LogError("[AutomergerManager] nobody knows the type " + state->TypeName);
}

// One of each type: the one that has learnt most.
void AutomergerManager::RemoveDuplicateAutomergers() {
    // Gathered in a map of its own first, because removing while walking over Automergers would
    // disturb the walk.
    std::map<std::string, std::vector<std::shared_ptr<AutomergerState>>> byType;
    for (const auto& [id, state] : _agents.world.levelState.Automergers)
        byType[state->TypeName].push_back(state);
    for (auto& [type, states] : byType) {
        if (states.size() < 2) continue;
        LogError("Detected " + std::to_string(states.size()) + " Automergers of type " + type);
        // Most experience comes first, and equals keep their order: of 5, 9 and 9 the first 9
        // stays.
        std::ranges::stable_sort(states, std::greater(),
                                 [](const auto& state) { return state->Experience(); });
        for (std::size_t i = 1; i < states.size(); ++i) {
            LogError("Remove Automerger of type " + type + " with exp " +
                     std::to_string(states[i]->Experience()));
            _agents.world.levelState.Automergers.Remove(states[i]->ID);
        }
    }
}

Automerger& AutomergerManager::Register(std::shared_ptr<AutomergerState> state) {
    auto unit = std::make_unique<Automerger>(_agents, std::move(state), AutomergerGraph());
    // The plain pointers here and in the handler below stay valid when the list grows, since the
    // vector moves only the unique_ptr and not the unit.
    unit->state->Script = unit.get();
    unit->isHidden = unit->state->IsSleeping();
    _life += unit->state->UpgradeEvent.Connect([this](AutomergerState& upgraded) { OnUpgrade(upgraded); });
    _life += unit->state->StatusChangedEvent.Connect([this, changed = unit.get()](AutomergerStatus status) {
        // So the one that changes is counted by its new status and the others by their present
        // one. If one of two active helpers falls asleep, this gives 1.
        int active = 0; // the status is told before it changes
        for (const auto& other : _automergers)
            active += (other.get() == changed ? status : other->state->Status()) == AutomergerStatus::ACTIVE;
        SetUserProperty("automerger_active", active);
    });
    return *_automergers.emplace_back(std::move(unit));
}

std::shared_ptr<AutomergerState> AutomergerManager::AddAutomerger(const AutomergerTypeSettings& type,
                                                                  AutomergerStatus status, Vec2 place) {
    LogInfo("Add automerger at position: " + std::to_string(place.x) + ", " + std::to_string(place.y));
    const auto state = std::make_shared<AutomergerState>(
        type.TypeName, status, 0, 0, std::vector<std::string>(), BoardPosition{place.x, place.y, 0});
    // Checked before anything is stored, so a type without level data leaves no trace and the
    // caller gets null.
    if (!state->GetLevelData()) return nullptr;
    StateFactory::RegisterState(state, _agents.world.levelState.Automergers);
    Automerger& unit = Register(state);
    PlayerJState& player = Player();
    // Only the first helper of a type is entered as known and made ready for a tap.
    if (std::ranges::find(player.KnownItemsAndCats, type.TypeName) == player.KnownItemsAndCats.end()) {
        player.KnownItemsAndCats.push_back(type.TypeName);
        player.ItemsAndCatsReadyForTap.Add(type.TypeName);
    }
    AutomergerAdded(unit);
    return state;
}

// The Live(0) after the message lets the graph take it in at once, without time passing; for a
// hidden unit Live returns before that. Returns false if the state has no unit here.
bool AutomergerManager::RemoveAutomerger(AutomergerState& state) {
    const auto found = std::ranges::find(_automergers, state.ID, &Automerger::Id);
    if (found == _automergers.end()) return false;
    (*found)->behavior.Send("Deactivate"); // lets go of its items
    (*found)->Live(0);
    // Told while the unit still exists, since listeners get a reference to it.
    AutomergerRemoved(**found);
    // erase() destroys the unit, and with it perhaps the last owner of the state, which is needed
    // once more below.
    const auto removed = (*found)->state;
    _automergers.erase(found);
    removed->ProceedRemove();
    return true;
}

bool AutomergerManager::ActivateAutomerger(AutomergerState& state) {
    Automerger* unit = Find(state);
    if (!unit) {
        LogError("Trying to activate unregistered automerger of type " + state.TypeName);
        return false;
    }
    // It is still awake, perhaps about to stop, so the graph alone decides what to do; status and
    // place stay as they are.
    if (!unit->isHidden) {
        unit->behavior.Send("Activate");
        return true;
    }
    unit->isHidden = false;
    // A hidden unit has not been updated, so its graph starts afresh instead of going on where it
    // fell asleep.
    unit->behavior.Reset(*unit);
    state.SetStatus(AutomergerStatus::ACTIVE);
    ReportStart(state);
    // Without a house on the board it appears where it was last.
    if (const auto house = GetAutomergerHouse()) unit->SetPlace(MiddleOf(*house) + Vec2{0, 0.3f});
    return true;
}

// Only sends the message: hiding the unit and changing its status are left to what the graph does
// later. The result tells whether there is such a unit, not whether it has stopped.
bool AutomergerManager::DeactivateAutomerger(AutomergerState& state) {
    Automerger* unit = Find(state);
    if (unit) unit->behavior.Send("Deactivate");
    return unit != nullptr;
}

std::shared_ptr<AutomergerState> AutomergerManager::GetAutomergerByType(std::string_view type) const {
    const auto found =
        std::ranges::find_if(_automergers, [&](const auto& unit) { return unit->state->TypeName == type; });
    return found == _automergers.end() ? nullptr : (*found)->state;
}

Automerger* AutomergerManager::Find(const AutomergerState& state) const {
    const auto found = std::ranges::find(_automergers, state.ID, &Automerger::Id);
    return found == _automergers.end() ? nullptr : found->get();
}

std::optional<CellCoords> AutomergerManager::GetAutomergerHouse() const {
    // Goes by the index of names and takes the first cell of the first house that it meets.
    for (const auto& [name, cells] : _agents.world.board.Indexes.ItemsByName.All())
        if (!cells.empty() && ItemPartsLoader::Instance().IsAutomergerHouse(name)) return cells[0];
    return std::nullopt;
}

void AutomergerManager::OnUpgrade(AutomergerState& state) {
    Automerger* unit = Find(state);
    if (!unit) {
        LogError("Trying to upgrade unregistered state " + state.TypeName);
        return;
    }
    const AutomergerLevelSettings& level = *state.GetLevelData();
    // unit->level is the level last rewarded. An event that brings no other level ends here, so no
    // bonus is owed twice.
    if (std::exchange(unit->level, &level) == &level) return; // behind the last level there is no other
    for (const std::string& name : level.UpgradeBonusRewards)
        if (const RewardData* reward = RewardLoader::Instance().Get(name))
            Owe(RewardCompiler::CompileRewardStuff(*reward), RewardSource::UPGRADE);
    LevelReached(unit->state);
    Service<IGameLogging>().OnAutomergerUpgraded(state.TypeName, level.Level);
}

void AutomergerManager::ReportStart(const AutomergerState& state) const {
    Service<IGameLogging>().OnAutomergerStarted(state.TypeName, _agents.world.GetCoveredLandCount());
}
void AutomergerManager::ReportStop(const AutomergerState& state, int resourceSpent,
                                   const std::string& changeType) const {
    Service<IGameLogging>().OnAutomergerStopped(state.TypeName, _agents.world.GetCoveredLandCount(),
                                                resourceSpent, changeType);
}

void AutomergerManager::Update(float seconds) {
    // The units stand still for the first two seconds. The frame that uses up the rest is skipped
    // whole, and they begin with the next one.
    if (_untilStart > 0) {
        _untilStart -= seconds;
        return;
    }
    // By index, with the size read anew each round, because a unit's step may lengthen the list
    // and iterators would not survive that.
    for (std::size_t i = 0; i < _automergers.size(); ++i) {
        Automerger& unit = *_automergers[i];
        // A step that fails resets this unit's graph, and the others still get their turn.
        if (!Guard("AutomergerManager", [&] { unit.Live(seconds); })) unit.behavior.Reset(unit);
    }
}

} // namespace Purrfold
