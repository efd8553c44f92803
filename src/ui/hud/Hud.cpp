#include "ui/hud/Hud.h"

#include "board/view/BoardEffects.h"
#include "board/view/WorldZoomDrag.h"
#include "engine/platform/Screen.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "framework/observe/Subscriptions.h"
#include "state/board/LevelJState.h"
#include "state/money/MoneyState.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/hud/Counter.h"

namespace Purrfold {

namespace {

// Follows one currency of the wallet.
class MoneyCounter final : public Component {
public:
    explicit MoneyCounter(MoneyName name)
        : _name(name) {}
    void OnStarted() override {
        MoneyState& wallet = *Player().Money;
        _counter = &Need<Counter>();
        _counter->Show(wallet.GetMoneyValue(_name));
        Life() += wallet.OnMoneyGiven.Connect(
            [this](MoneyName name, int by, const ItemState*) { Change(name, by); });
        // What the board pays flies here.
        ShowGoal();
        Life() += Service<Screen>().changed.Connect([this] { ShowGoal(); });
        Life() += wallet.OnMoneyTaken.Connect([this](MoneyName name, int by) { Change(name, -by); });
    }

private:
    void ShowGoal() {
        Service<Interface>().ArrangeChanged();
        Service<RewardGoals>().money[_name] = Area::Of(Owner().NeedChild("Icon")).Outer().Center();
    }
    void Change(MoneyName name, int by) {
        if (name == _name) _counter->ChangeTo(Player().Money->GetMoneyValue(_name), by);
    }
    MoneyName _name;
    Counter* _counter = nullptr;
};

// Follows a named property of a saved state.
class PropertyCounter final : public Component {
public:
    PropertyCounter(const ISubscription& state, PropertyName property, std::function<int()> read)
        : _state(state)
        , _property(property)
        , _read(std::move(read)) {}
    void OnStarted() override {
        _counter = &Need<Counter>();
        _counter->Show(_last = _read());
        Subscribe(_state, *this, _property, [this](ISubscription&) {
            const int now = _read();
            if (now != _last) _counter->ChangeTo(now, now - std::exchange(_last, now));
        });
    }

private:
    const ISubscription& _state;
    PropertyName _property;
    std::function<int()> _read;
    Counter* _counter = nullptr;
    int _last = 0;
};

Object& AddCounter(Object& bar, const std::string& sprite) {
    Object& object = Service<Templates>().Instantiate("Hud/Counter", &bar);
    object.Add<Counter>().SetPicture(sprite);
    return object;
}

// The board can be moved out from below the counters.
void KeepFree(const Object& hud) {
    constexpr float height = 74;
    if (auto* camera = hud.OwnScene().FindComponent<WorldZoomDrag>())
        camera->SetCoveredEdges(0, 0, 0, height * hud.Need<Canvas>().ScaleFactor());
}

} // namespace

void OpenHud() {
    Object& hud = Service<Templates>().Instantiate("Hud/Hud");
    KeepFree(hud);
    Object& purse = hud.NeedChild("Purse");
    AddCounter(purse, "currency_coins").Add<MoneyCounter>(MoneyName::COINS);
    AddCounter(purse, "currency_gems").Add<MoneyCounter>(MoneyName::GEMS);

    Object& play = hud.NeedChild("Play");
    PlayerJState& player = Player();
    AddCounter(play, "ui_power").Add<PropertyCounter>(player, player.CatPowerProperty, [&player] {
        return player.CatPower();
    });
    LevelJState& board = *Service<Location>().LevelState;
    if (Service<Location>().IsLevel())
        AddCounter(play, "star").Add<PropertyCounter>(board, board.PointsProperty, [&board] {
            return board.Points();
        });
    // Boards without a budget have no merge points to watch.
    if (board.MergePoints() >= 0)
        AddCounter(play, "ui_icon_hand").Add<PropertyCounter>(board, board.MergePointsProperty, [&board] {
            return board.MergePoints();
        });
}

} // namespace Purrfold
