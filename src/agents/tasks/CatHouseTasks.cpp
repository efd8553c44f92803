// A cat's rest, its pastimes, and what it says.
#include "agents/Cat.h"
#include "agents/WorldAgents.h"
#include "agents/tasks/CatTasks.h"
#include "board/World.h"
#include "state/Clock.h"

namespace Purrfold {

namespace {

// Finds a house and the way there.
class HouseSearch : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("targetItemField", _targetItemField);
        read("catHouse", _catHouse);
    }
    // The derived class only chooses the house; the variables are written here. Both are set
    // together, so the cell and the house id belong to one another, and after a failure both keep
    // their old values.
    Outcome Begin(Cat& cat) const override {
        const CatHouse* house = FindHouse(cat);
        if (!house) return Outcome::Failure;
        _catHouse.Set(cat.variables, house->StateID());
        _targetItemField.Set(cat.variables, cat.agents.world.board.Find(house->item)->Cell);
        return Outcome::Success;
    }

private:
    // The choice may change the houses as well: IsCatHouseNear reserves a bed in it,
    // DoesCatHasHouse only looks.
    virtual const CatHouse* FindHouse(const Cat& cat) const = 0;
    Variable<CellCoords> _targetItemField;
    Variable<std::int64_t> _catHouse;
};
// The bed is kept: another one may be quicker on its paws.
class IsCatHouseNear final : public HouseSearch {
    const CatHouse* FindHouse(const Cat& cat) const override {
        CatHouses& houses = cat.agents.houses;
        // The older reservation goes first, so the cat does not hold on to one bed while it asks
        // for another. If the search then fails, it has none.
        houses.CancelReserves(*cat.state);
        // GetCatHouse is told neither the cat nor its place, so distance is not weighed here. If
        // the house refuses the reservation, no second one is tried.
        const CatHouse* house = houses.GetCatHouse();
        return house && houses.Reserve(*house, *cat.state) ? house : nullptr;
    }
};
class DoesCatHasHouse final : public HouseSearch {
    const CatHouse* FindHouse(const Cat& cat) const override {
        return cat.agents.houses.Find(cat.state->CatHouseID());
    }
};

class IsCatHouseUnder final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("targetItemField", _targetItemField);
        read("catHouse", _catHouse);
    }
    Outcome Begin(Cat& cat) const override {
        const auto cell = CellUnder(cat);
        // Set before the house is known, so the target cell changes even when the task fails
        // because no house stands there.
        if (cell) _targetItemField.Set(cat.variables, *cell);
        const CatHouse* house = cell ? cat.agents.houses.FindAt(*cell) : nullptr;
        if (!house) return Outcome::Failure;
        _catHouse.Set(cat.variables, house->StateID());
        return Outcome::Success;
    }

private:
    Variable<CellCoords> _targetItemField;
    Variable<std::int64_t> _catHouse;
};

class RegisterInCatHouse final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("catHouse", _catHouse);
        read("idle", _idle);
    }
    Outcome Begin(Cat& cat) const override {
        CatHouses& houses = cat.agents.houses;
        const CatHouse* house = houses.Find(_catHouse.Get(cat.variables));
        CatState& state = *cat.state;
        // Must come before the bed is asked for, or the cat's own reservation could stand in its
        // way. It is also given up when the task then fails.
        houses.CancelReserves(state); // its own bed, too
        // An idle visit and a sleep are entered by different calls. Until one of them agrees, the
        // cat's sleep and house id are left alone.
        if (!house || !(_idle ? houses.IdleCat(*house, state) : houses.AddCat(*house, state)))
            return Outcome::Failure; // no bed left
        // Kept for idle visits too, since UnregisterInCatHouse goes by this id when the cat
        // leaves.
        state.SetCatHouseID(house->StateID());
        // Only a sleeper is marked as sleeping and gets a start time; an idle visitor stays awake.
        if (!_idle) {
            state.SetSleeping(true);
            state.StartSleepTime = NowSeconds();
        }
        cat.isHidden = true;
        cat.agents.world.board.ProgressAim("cat_sleep");
        return Outcome::Success;
    }

private:
    Variable<std::int64_t> _catHouse;
    bool _idle = false;
};

class CancelReserveCatHouse final : public TaskOf<Cat> {
    Outcome Begin(Cat& cat) const override {
        cat.agents.houses.CancelReserves(*cat.state);
        return Outcome::Success;
    }
};

// Gives its reserved bed back for others. Neither a house id nor a start time is set, unlike in
// RegisterInCatHouse.
class FallAsleepOutside final : public TaskOf<Cat> {
    Outcome Begin(Cat& cat) const override {
        cat.agents.houses.CancelReserves(*cat.state);
        cat.state->SetSleeping(true);
        return Outcome::Success;
    }
};

// Also for who has slept elsewhere.
class UnregisterInCatHouse final : public TaskOf<Cat> {
    Outcome Begin(Cat& cat) const override {
        // An id of 0 means no house, as after a sleep outside; the steps below are for both cases.
        if (cat.state->CatHouseID() != 0) cat.agents.houses.RemoveCat(*cat.state);
        // Stamina is filled to the top however long the cat has slept.
        cat.state->SetStamina(cat.data.MaxStamina);
        cat.state->SetSleeping(false);
        cat.state->StartSleepTime = 0;
        return Outcome::Success;
    }
};

// One of those that its type likes.
class SetPastime final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override { read("ways", _ways); }
    Outcome Begin(Cat& cat) const override {
        const auto ways = _ways.find(cat.data.GetTypeName());
        // A type without an entry has no pastime, and the task then fails just as when nothing is
        // drawn, so the graph can go on to something else.
        const auto clip = ways == _ways.end() ? std::nullopt : cat.agents.Draw(ways->second);
        if (clip) cat.Play(*clip, false);
        return Answer(clip.has_value());
    }

private:
    // From the name of a cat type to the clips it may play.
    std::map<std::string, std::vector<std::string>> _ways;
};

class ShowCatMessage final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("catMessageType", _catMessageType);
        read("force", _force);
    }
    Outcome Begin(Cat& cat) const override {
        // Only the exact text WANT_SLEEP gives the tired line; every other value falls back to
        // no_room.
        const bool isTired = _catMessageType == "WANT_SLEEP";
        cat.Say(isTired ? "cat_want_sleep" : "no_room",
                _force ? Agent::Urgency::Forced : Agent::Urgency::Ordinary);
        return Outcome::Success;
    }

private:
    std::string _catMessageType = "NO_ROOM";
    bool _force = false;
};

class SetCatInfo final : public TaskOf<Cat> {
    Outcome Begin(Cat& cat) const override {
        cat.agents.world.selection.Select(cat.state);
        return Outcome::Success;
    }
};

} // namespace

// HouseSearch is missing from the list because it is abstract; its two derived classes stand for
// it.
TaskKinds CatHouseTasks() {
    return {{"IsCatHouseNear", MakeTask<IsCatHouseNear>},
            {"DoesCatHasHouse", MakeTask<DoesCatHasHouse>},
            {"SetCatInfo", MakeTask<SetCatInfo>},
            {"IsCatHouseUnder", MakeTask<IsCatHouseUnder>},
            {"RegisterInCatHouse", MakeTask<RegisterInCatHouse>},
            {"CancelReserveCatHouse", MakeTask<CancelReserveCatHouse>},
            {"FallAsleepOutside", MakeTask<FallAsleepOutside>},
            {"UnregisterInCatHouse", MakeTask<UnregisterInCatHouse>},
            {"SetPastime", MakeTask<SetPastime>},
            {"ShowCatMessage", MakeTask<ShowCatMessage>}};
}

} // namespace Purrfold
