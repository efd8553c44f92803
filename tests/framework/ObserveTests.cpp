/*
 * Tries the parts through which game state tells others about its changes: lists, a map, a stream,
 * named properties and signals. Listeners append short words to told, and the tests compare the
 * whole string, so order, number and values of the calls are checked together. Told hands over the
 * words and empties the string, so that each comparison covers what came since the last one.
 * Connections kept in life last until the fixture goes.
 */
#include "framework/observe/EntityDictionary.h"
#include "framework/observe/Observable.h"
#include "framework/observe/SignalBus.h"
#include "framework/observe/Subscriptions.h"
#include "framework/observe/UniqueEntityList.h"

#include "engine/scene/Stage.h"

using namespace Purrfold;

namespace {

struct ObserveTest : testing::Test {
    GameContext context;
    std::string told;
    Lifetime life;
    ObserveTest() { Service<LogHub>().SetConsole(false); }

    // Works for any list type with these five events. The lists are locals of the tests and die
    // before life does, so a connection must bear being dropped after its event is gone.
    template <class List> void Follow(List& list) {
        life += list.ChangeEvent.Connect([this](const auto&) { told += "change "; });
        life += list.AddEvent.Connect([this](int v) { told += "+" + std::to_string(v) + " "; });
        life += list.RemoveEvent.Connect([this](int v) { told += "-" + std::to_string(v) + " "; });
        life += list.ClearEvent.Connect([this](const auto&) { told += "clear "; });
        life += list.UpdateEvent.Connect(
            [this](int o, int n) { told += std::to_string(o) + ">" + std::to_string(n) + " "; });
    }
    std::string Told() { return std::exchange(told, {}); }
};

TEST_F(ObserveTest, AListTellsEachChangeAfterItHappened) {
    EntityList<int> list;
    Follow(list);
    list.Silent() = {7, 8, 7};
    EXPECT_EQ(Told(), "");
    // Takes out the first of the two sevens and leaves the other.
    list.Remove(7);
    EXPECT_EQ(list.Items(), std::vector({8, 7}));
    EXPECT_EQ(Told(), "change -7 ");
    list.Remove(5); // told although it was never there; TryRemove looks first
    EXPECT_FALSE(list.TryRemove(5));
    EXPECT_EQ(Told(), "change -5 ");
    // The general event comes before the particular one, and removing the last item adds a
    // "clear": {8, 7} becomes {9, 7}, then {7}, then nothing.
    list.Set(0, 9);
    list.Remove(9);
    list.Remove(7);
    EXPECT_EQ(Told(), "change 8>9 change -9 change -7 clear ");
    EXPECT_THROW(list.Set(3, 1), std::out_of_range);
}

TEST_F(ObserveTest, AListenerMayChangeTheListItHears) {
    EntityList<int> list;
    life += list.AddEvent.Connect([&](int value) {
        // Adds from inside the event, so the calls nest: 1 brings 2, then 3, then 4. The innermost
        // call takes the 1 away, and for the outer ones TryRemove finds nothing, which is no
        // fault.
        if (value < 4) list.Add(value + 1);
        list.TryRemove(1);
    });
    Follow(list);
    list.Add(1);
    EXPECT_EQ(list.Items(), std::vector({2, 3, 4}));
}

TEST_F(ObserveTest, AUniqueListRefusesWhatItsComparerCallsAlike) {
    // Numbers with the same tens are alike: 12 is refused quietly after 11, and 19 with a false.
    UniqueEntityList<int> tens([](int a, int b) { return a / 10 == b / 10; });
    Follow(tens);
    tens.Add(11);
    tens.Add(12);
    EXPECT_FALSE(tens.TryAdd(19));
    EXPECT_TRUE(tens.TryAdd(25));
    EXPECT_EQ(Told(), "change +11 change +25 ");
    // Matches by the comparer as well, and the event names the stored 11 and not the 10 that was
    // asked for.
    tens.Remove(10);
    EXPECT_EQ(Told(), "change -11 ");
}

TEST_F(ObserveTest, AMapTellsAddedFromReplaced) {
    EntityDictionary<std::string, int> map;
    life +=
        map.AddEvent.Connect([&](const std::string& k, int v) { told += "+" + k + std::to_string(v) + " "; });
    life += map.UpdateEvent.Connect([&](const std::string& k, int o, int n) {
        told += k + std::to_string(o) + ">" + std::to_string(n) + " ";
    });
    life += map.RemoveEvent.Connect(
        [&](const std::string& k, int v) { told += "-" + k + std::to_string(v) + " "; });
    map.Set("a", 1);
    map.Set("a", 2);
    EXPECT_FALSE(map.Remove("b"));
    // A refused Add leaves the old value, as the "-a2" below shows.
    EXPECT_THROW(map.Add("a", 3), std::invalid_argument);
    map.Remove("a");
    EXPECT_EQ(Told(), "+a1 a1>2 -a2 ");
}

TEST_F(ObserveTest, AStreamEndsOnceAndRepeatsNothingForLatecomers) {
    ObservableImpl<int> stream;
    // Declared before the first listener, whose lambda refers to it and cuts it off in the middle
    // of OnNext.
    Connection second;
    auto first = stream.Subscribe([&](int v) {
        told += "a" + std::to_string(v);
        second.Disconnect(); // gone before its turn
    });
    second = stream.Subscribe([&](int) { told += "b"; });
    stream.OnNext(1);
    stream.OnCompleted();
    stream.OnNext(2);
    // Subscribing after the end gives neither old values nor the end itself, and the connection is
    // closed from the start.
    auto late = stream.Subscribe({[&](int) { told += "late"; }, [&] { told += "late end"; }});
    stream.OnCompleted();
    EXPECT_EQ(told, "a1");
    EXPECT_FALSE(late.IsConnected());
}

struct State : ISubscription, StateSubscriber {
    static constexpr PropertyName PowerProperty{"Power"};
    static constexpr PropertyName StarCountProperty{"StarCount"};
};
struct View : Component {};

TEST_F(ObserveTest, PropertiesAreToldToComponentsFirstAndForgottenOnReset) {
    State player, other, index;
    View& view = Service<Stage>().Current().AddObject("View").Add<View>();
    // Subscribed before the component and still told after it, which gives "view state".
    Subscribe(player, index, State::PowerProperty,
              [&](ISubscription& s) { told += &s == &player ? "state " : "wrong "; });
    Subscribe(player, view, State::PowerProperty, [&](ISubscription&) { told += "replaced "; });
    // The same subscriber and property again: this replaces the listener above instead of adding a
    // second.
    Subscribe(player, view, State::PowerProperty, [&](ISubscription&) { told += "view "; });
    Trigger(player, State::PowerProperty);
    // Another property or another state must reach nobody.
    Trigger(player, State::StarCountProperty);
    Trigger(other, State::PowerProperty);
    EXPECT_EQ(Told(), "view state ");
    view.Owner().Destroy(); // forgot to unsubscribe
    Trigger(player, State::PowerProperty);
    EXPECT_EQ(Told(), "state ");
    Service<Subscriptions>().Reset();
    Trigger(player, State::PowerProperty);
    EXPECT_EQ(Told(), "");
}

TEST_F(ObserveTest, ASignalNeedsItsDeclaration) {
    struct CatFed {
        int fish;
    };
    SignalBus bus;
    // Without a declaration TryFire passes quietly where Fire throws. Neither signal is kept for
    // later, so told ends as just "3".
    bus.TryFire(CatFed{1});
    EXPECT_THROW(bus.Fire(CatFed{1}), std::logic_error);
    bus.Declare<CatFed>();
    auto listening = bus.Subscribe<CatFed>([&](const CatFed& fed) { told += std::to_string(fed.fish); });
    bus.Fire(CatFed{3});
    EXPECT_EQ(told, "3");
}

} // namespace
