// A cat's rest, and what it says.
#include "agents/Cat.h"
#include "agents/WorldAgents.h"
#include "agents/tasks/CatTasks.h"
#include "board/World.h"
#include "state/Clock.h"

namespace Purrfold {

namespace {

class IsCatHouseNear final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("targetItemField", _targetItemField);
        read("catHouse", _catHouse);
    }
    Outcome Begin(Cat& cat) const override {
        const CatHouse* house = cat.agents.houses.GetCatHouse();
        if (!house) return Outcome::Failure;
        _catHouse.Set(cat.variables, house->StateID());
        _targetItemField.Set(cat.variables, cat.agents.world.board.Find(house->item)->Cell);
        return Outcome::Success;
    }

private:
    Variable<CellCoords> _targetItemField;
    Variable<std::int64_t> _catHouse;
};

class IsCatHouseUnder final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override { read("catHouse", _catHouse); }
    Outcome Begin(Cat& cat) const override {
        const auto cell = CellUnder(cat);
        const CatHouse* house = cell ? cat.agents.houses.FindAt(*cell) : nullptr;
        if (!house) return Outcome::Failure;
        _catHouse.Set(cat.variables, house->StateID());
        return Outcome::Success;
    }

private:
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
        if (!house || !(_idle ? houses.IdleCat(*house, state) : houses.AddCat(*house, state)))
            return Outcome::Failure; // no bed left
        state.SetCatHouseID(house->StateID());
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

// Also for who has slept elsewhere.
class UnregisterInCatHouse final : public TaskOf<Cat> {
    Outcome Begin(Cat& cat) const override {
        if (cat.state->CatHouseID() != 0) cat.agents.houses.RemoveCat(*cat.state);
        cat.state->SetStamina(cat.data.MaxStamina);
        cat.state->SetSleeping(false);
        cat.state->StartSleepTime = 0;
        return Outcome::Success;
    }
};

class ShowCatMessage final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("catMessageType", _catMessageType);
        read("force", _force);
    }
    Outcome Begin(Cat& cat) const override {
        const bool isTired = _catMessageType == "WANT_SLEEP";
        cat.Say(isTired ? "cat_want_sleep" : "no_room",
                _force ? Agent::Urgency::Forced : Agent::Urgency::Ordinary);
        return Outcome::Success;
    }

private:
    std::string _catMessageType = "NO_ROOM";
    bool _force = false;
};

} // namespace

TaskKinds CatHouseTasks() {
    return {{"IsCatHouseNear", MakeTask<IsCatHouseNear>},
            {"IsCatHouseUnder", MakeTask<IsCatHouseUnder>},
            {"RegisterInCatHouse", MakeTask<RegisterInCatHouse>},
            {"UnregisterInCatHouse", MakeTask<UnregisterInCatHouse>},
            {"ShowCatMessage", MakeTask<ShowCatMessage>}};
}

} // namespace Purrfold
