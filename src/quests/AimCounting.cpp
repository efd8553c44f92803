/*
 * Carries the aims of a quest from their saved state to their target. Bind joins saved aims to the
 * quest's table, Report adds the steps of an event, and LookAgain reads the board, the counters
 * and the player. These last two pass over finished aims and end in Settle, which caps the count
 * and sets the status. Progress is the sum of Count, gathered by the aim itself, and CounterValue,
 * which a counter held beforehand.
 */
#include "quests/AimCounting.h"

#include "board/World.h"
#include "board/rewards/CounterLists.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/QuestAims.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <algorithm>

namespace Purrfold::AimCounting {

namespace {

const QuestAimBoardCount* AsBoardCount(const QuestAimState& aim) {
    return dynamic_cast<const QuestAimBoardCount*>(aim.Proto);
}

template <class Matches> int CountCats(const World& world, Matches matches) {
    int count = 0;
    for (const auto& [id, cat] : world.levelState.Cats)
        if (const CatData* data = cat->GetProto(); data && matches(*data)) ++count;
    return count;
}

// Items come from the board's indexes, cats from the level's state, and both count: 2 items and 1
// cat with the wanted tag make 3.
int CountOnBoard(const QuestAimBoardCount& aim, const World& world) {
    const BoardIndexes& indexes = world.board.Indexes;
    const std::string& wanted = aim.Tag;
    if (aim.Code == "have")
        return indexes.ItemsByName.GetCount(wanted) +
               CountCats(world, [&](const CatData& cat) { return cat.Name == wanted; });
    if (aim.Code == "have_tag")
        return indexes.ItemsByTag.GetCount(wanted) + CountCats(world, [&](const CatData& cat) {
                   return std::ranges::find(cat.Tags, wanted) != cat.Tags.end();
               });
    if (aim.Code == "have_type")
        return indexes.ItemsByType.GetCount(wanted) +
               CountCats(world, [&](const CatData& cat) { return cat.Type && cat.Type->Name == wanted; });
    // Yes or no as 1 or 0; any code not handled above ends up here.
    return indexes.EmptyFields.Count() == 0; // "no_room"
}

// Only a board in play is counted: one that is won stays as it was.
const World* BoardToCount() {
    const World* world = World::Find();
    return world && !world->levelState.IsFinished ? world : nullptr;
}

const World* BoardToCount(const QuestAimState& aim) {
    // Aims that count at home see no board outside the camp. Those of level quests take whichever
    // board is in play.
    return aim.CountsAtHome && !Service<Location>().IsCamp() ? nullptr : BoardToCount();
}

// A player may open a gate before the quest asks for it: its key can't be used a second time.
bool IsKeyUsed(const QuestAimState& aim) {
    const auto* gate = dynamic_cast<const QuestAimKeyCloudReveal*>(aim.Proto);
    const World* world = gate && gate->CloudGroup > 0 ? BoardToCount() : nullptr;
    return world && world->clouds.KeyOf(gate->CloudGroup).empty();
}

// Nor can land wake that is awake already.
bool IsAllLandAwake(const QuestAimState& aim) {
    const World* world = IsOfAllLand(aim) ? BoardToCount(aim) : nullptr;
    return world && world->board.Indexes.DeadFields.Count() == 0;
}

bool HasCatPower(const QuestAimState& aim) {
    const auto* strength = dynamic_cast<const QuestAimCatPower*>(aim.Proto);
    return strength && Player().CatPower() >= strength->CatPower;
}

bool IsLongWithoutPayment(const QuestAimState& aim) {
    const auto* days = dynamic_cast<const QuestAimDaysWithoutPayments*>(aim.Proto);
    // Strictly more: with a DayCount of 7, seven days are not enough and eight are.
    return days && int(Player().ActiveDaysWithoutIAP.size()) > days->DayCount;
}

void Settle(QuestAimState& aim) {
    // What the aim itself still has to gather. With a target of 10 and 4 from the counter this is
    // 6, so a count of 9 is cut to 6 and finishes. A counter already at 12 gives -2: the count
    // becomes -2, the sum is 10, and the aim finishes at once.
    const int remaining = aim.Proto->Count - aim.CounterValue;
    aim.Count = std::min(aim.Count, remaining);
    if (aim.Count > 0) aim.Status = QuestAimStatus::PROGRESS;
    if (aim.Count == remaining) aim.Status = QuestAimStatus::FINISHED;
}

bool IsSame(const QuestAimState& one, const QuestAimState& other) {
    return one.Count == other.Count && one.Status == other.Status && one.CounterValue == other.CounterValue;
}

} // namespace

// The quest and its aims keep bare pointers into the table, so it has to outlive them. Saved aims
// that match nothing in it are dropped.
void Bind(QuestState& quest, const QuestData& data) {
    quest.Proto = &data;
    auto saved = std::exchange(quest.Aims, {});
    for (const auto& aim : data.Aims) {
        // A new table may ask for a tag where the old one named one thing: what was counted still counts.
        const auto found = std::ranges::find_if(saved, [&](const auto& one) {
            // A saved "have" fits both "have" and "have_tag" in the table, but a saved "have_tag"
            // doesn't fit "have".
            return one->TypeCode == aim->Code || one->TypeCode + "_tag" == aim->Code;
        });
        if (found != saved.end()) {
            quest.Aims.push_back(*found);
            // Each saved aim is used up once, so two aims with the same code get separate states,
            // in the order they were saved.
            saved.erase(found);
        } else {
            quest.Aims.push_back(std::make_shared<QuestAimState>());
        }
        quest.Aims.back()->TypeCode = aim->Code;
        quest.Aims.back()->Proto = aim.get();
        quest.Aims.back()->CountsAtHome = data.Source != QuestSource::LEVEL;
    }
}

bool Report(QuestAimState& aim, const AimParameters& parameters) {
    if (aim.Status == QuestAimStatus::FINISHED || !aim.Proto) return false;
    // For a board count the event is only an occasion to count again; its parameters don't matter.
    if (AsBoardCount(aim)) return LookAgain(aim);
    const auto step = aim.Proto->StepFor(parameters);
    if (!step) return false;
    Advance(aim, *step);
    return true;
}

void Advance(QuestAimState& aim, int steps) {
    aim.Count += steps;
    Settle(aim);
    // The counter gets all steps, even those Settle cut off: 5 steps with 2 remaining still add 5
    // here.
    Counters::Increment(aim.Proto->Counter, steps);
}

bool LookAgain(QuestAimState& aim) {
    if (aim.Status == QuestAimStatus::FINISHED || !aim.Proto) return false;
    const auto* onBoard = AsBoardCount(aim);
    const World* world = onBoard ? BoardToCount(aim) : nullptr;
    if (onBoard && !world) return false;
    const QuestAimState before = aim;
    // Read anew at each look until the aim has made a step. From then on the share is fixed, so
    // steps that also went into that counter aren't counted twice.
    if (aim.Status == QuestAimStatus::ZERO) aim.CounterValue = Counters::Get(aim.Proto->UseCounter);
    // Replaced, not added to: the count can fall again while the aim is open, though its status
    // doesn't go back from PROGRESS to ZERO.
    if (onBoard) aim.Count = CountOnBoard(*onBoard, *world);
    // Sets the full target; Settle then takes off the counter's share.
    if (IsKeyUsed(aim) || IsAllLandAwake(aim) || HasCatPower(aim)) aim.Count = aim.Proto->Count;
    if (IsLongWithoutPayment(aim)) {
        aim.Count = aim.Proto->Count;
        Counters::Increment(aim.Proto->Counter, aim.Count);
    }
    Settle(aim);
    return !IsSame(before, aim);
}

// The quest must have at least one aim, as the fallback takes the front of the list.
const QuestAimState& ShownAim(const QuestState& quest) {
    if (quest.Status != QuestStatus::FINISHED)
        for (const auto& aim : quest.Aims)
            if (aim->Status != QuestAimStatus::FINISHED) return *aim;
    return *quest.Aims.front(); // by which the player knows the quest
}

bool IsOfAllLand(const QuestAimState& aim) {
    return aim.TypeCode == "heal_all" && aim.Status != QuestAimStatus::FINISHED;
}

int GetTarget(const QuestAimState& aim) {
    // Asks for the code itself because IsOfAllLand turns false once the aim is finished. 30 cells
    // awake and 12 asleep give 42.
    const World* world = aim.TypeCode == "heal_all" ? World::Find() : nullptr;
    if (!world) return aim.Proto->Count;
    return world->board.Indexes.AliveFields.Count() + world->board.Indexes.DeadFields.Count();
}

int GetCount(const QuestAimState& aim) {
    const bool isReached = aim.Status == QuestAimStatus::FINISHED;
    if (const World* world = IsOfAllLand(aim) ? BoardToCount() : nullptr)
        return world->board.Indexes.AliveFields.Count();
    if (aim.TypeCode == "heal_all" && isReached) return GetTarget(aim);
    if (AsBoardCount(aim) && !isReached)
        if (const World* world = BoardToCount(aim)) return CountOnBoard(*AsBoardCount(aim), *world);
    // Also reached by an open board count when there is no board to look at: then the last count
    // kept is shown.
    return aim.Count + aim.CounterValue;
}

} // namespace Purrfold::AimCounting
