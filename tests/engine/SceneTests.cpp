/*
 * Checks the life of objects and components in a scene: the order of their hooks, destruction,
 * parents and the change from one scene to the next. Components write what happens to them into
 * one shared list, and a test compares that list after each frame. Much of what is asked for, such
 * as destruction or a new scene, is finished only in the next Frame, so the place of the Frame
 * calls matters.
 */
#include "engine/platform/Input.h"
#include "engine/scene/Stage.h"

using namespace Purrfold;

namespace {

std::vector<std::string> told; // cleared by each fixture

struct Teller : Component {
    explicit Teller(std::string n)
        : name(std::move(n)) {}
    std::string name;
    void Tell(const char* what) { told.push_back(name + " " + what); }
    void OnCreated() override { Tell("created"); }
    void OnEnabled() override { Tell("enabled"); }
    void OnDisabled() override { Tell("disabled"); }
    void OnStarted() override { Tell("started"); }
    void OnUpdate() override { Tell("update"); }
    void OnDestroyed() override { Tell("destroyed"); }
};

struct SceneTest : testing::Test {
    GameContext context;
    Stage& stage = Service<Stage>();
    Scene& scene = stage.Current();
    SceneTest() {
        told.clear();
        Service<LogHub>().SetConsole(false);
    }
    void Frame() { stage.Frame({0.1}); }
    // Takes the list and leaves it empty, so each check sees what came since the last one. A bare
    // call to Told drops what the preparation has written.
    static std::vector<std::string> Told() { return std::exchange(told, {}); }
};

using Words = std::vector<std::string>;

TEST_F(SceneTest, HooksComeInOrderAndAnInactiveObjectStartsOnlyWhenItWakes) {
    Object& cat = scene.AddObject("Cat");
    // Being created does not wait for the object to be active, but being enabled, started and
    // updated does.
    cat.SetActive(false);
    cat.Add<Teller>("cat");
    Frame();
    EXPECT_EQ(Told(), Words({"cat created"}));
    cat.SetActive(true);
    Frame();
    EXPECT_EQ(Told(), Words({"cat enabled", "cat started", "cat update"}));
    const Ref<Object> ref = cat;
    // Destroy takes effect in two steps. At once the reference turns empty, the object leaves the
    // roots and OnDisabled runs; OnDestroyed follows in the next frame.
    cat.Destroy();
    EXPECT_FALSE(ref);
    EXPECT_TRUE(scene.Roots().empty());
    EXPECT_EQ(Told(), Words({"cat disabled"}));
    Frame();
    EXPECT_EQ(Told(), Words({"cat destroyed"}));
}

struct DestroysItself : Component {
    void OnUpdate() override {
        // The component and its owner must stay in memory until the hook has returned, since the
        // next line still reads the owner's name.
        Owner().Destroy();
        told.push_back("still here " + Owner().name);
    }
};
struct Thrower : Component {
    void OnUpdate() override { throw std::runtime_error("stumbled"); }
};

TEST_F(SceneTest, AnObjectMayEndItselfAndAFaultEndsOnlyItsHook) {
    Object& parent = scene.AddObject("Parent");
    parent.AddChild("Thrower").Add<Thrower>();
    parent.AddChild("Fuse").Add<DestroysItself>();
    parent.AddChild("Last").Add<Teller>("last");
    Told();
    // The exception ends the thrower's own update, and its neighbours still get theirs. Fuse
    // leaves the parent in this frame, so two children remain, the thrower among them.
    Frame();
    EXPECT_EQ(Told(), Words({"last started", "still here Fuse", "last update"}));
    EXPECT_EQ(parent.Children().size(), 2u);
    Frame();
    EXPECT_EQ(Told(), Words({"last update"}));
}

TEST_F(SceneTest, ReparentingKeepsThePlaceInTheWorld) {
    Object& ship = scene.AddObject("Ship");
    ship.SetPosition({10, 0});
    ship.SetRotation(90);
    ship.SetScale(2);
    Object& cat = scene.AddObject("Cat");
    cat.SetPosition({10, 4});
    // The cat stands (0, 4) away from the ship. Turned back by 90 degrees that is (4, 0), and
    // divided by the scale of 2 it is (2, 0), its new local place. With the ship at the origin the
    // same steps run forwards and give (0, 4).
    cat.SetParent(&ship);
    EXPECT_NEAR(cat.Position().x, 2, 1e-4);
    EXPECT_NEAR(cat.Position().y, 0, 1e-4);
    ship.SetPosition({0, 0});
    EXPECT_NEAR(cat.WorldPosition().x, 0, 1e-4);
    EXPECT_NEAR(cat.WorldPosition().y, 4, 1e-4);
    // A parent cannot hang under its own child, as that would close a ring.
    EXPECT_THROW(ship.SetParent(&cat), std::logic_error);
}

TEST_F(SceneTest, AChangeOfSceneEndsTheOldOneFirstAndSparesWhatLasts) {
    scene.AddObject("Old").Add<Teller>("old");
    Object& music = scene.AddObject("Music");
    music.Add<Teller>("music");
    stage.KeepAcrossScenes(music);
    Frame();
    Told();
    auto left = stage.sceneLeft.Connect([] { told.push_back("left"); });
    auto loaded = stage.sceneLoaded.Connect([] { told.push_back("loaded"); });
    // ChangeScene only notes the wish; the Frame below carries it out. The old scene is ended
    // completely before sceneLeft, the new one is built before sceneLoaded, and starts and updates
    // come after both. The object that was kept gets no second start and is updated before the new
    // ones.
    stage.ChangeScene("New", [](Scene& next) { next.AddObject("New").Add<Teller>("new"); });
    Frame();
    EXPECT_EQ(Told(), Words({"old disabled", "old destroyed", "left", "new created", "new enabled", "loaded",
                             "new started", "music update", "new update"}));
}

TEST_F(SceneTest, WhatIsGoneTakesNobodyInAndHangsNowhere) {
    Object& gone = scene.AddObject("Gone");
    Object& house = scene.AddObject("House");
    gone.Destroy();
    // A child added to a destroyed object counts as destroyed from the beginning, so the reference
    // is empty at once.
    const Ref<Object> late = gone.AddChild("Late");
    EXPECT_FALSE(late) << "it falls with its parent";
    // Moving a destroyed object has no effect: the house gets no child and stays the only root.
    // The last Frame then clears away what is gone.
    gone.SetParent(&house);
    gone.SetSiblingIndex(0);
    EXPECT_TRUE(house.Children().empty());
    EXPECT_EQ(scene.Roots().size(), 1u);
    Frame();
}

// Moves its owner out of the current scene from inside a start hook, while the frame is still
// going through that scene's components.
struct Lasting : Component {
    void OnStarted() override { Service<Stage>().KeepAcrossScenes(Owner()); }
};

TEST_F(SceneTest, AnObjectThatMovesOutWhileItStartsStartsOnce) {
    Object& music = scene.AddObject("Music");
    music.Add<Lasting>();
    music.Add<Teller>("music");
    Told();
    Frame();
    Frame();
    const auto heard = Told();
    EXPECT_EQ(std::count(heard.begin(), heard.end(), "music started"), 1);
    EXPECT_EQ(std::count(heard.begin(), heard.end(), "music update"), 1) << "it starts with the frame after";
    // The first Frame after Destroy finishes the object off, and the next one must bring nothing
    // more from it.
    music.Destroy();
    Frame();
    Told();
    Frame();
    EXPECT_EQ(Told(), Words());
}

// Makes a new object in both of its closing hooks, so a scene that is being cleared gets two
// feathers, one after the other. Clearing has to go on until nothing new turns up, and neither
// feather may reach the next scene.
struct LeavesSomething : Component {
    void OnDisabled() override { Service<Stage>().Current().AddObject("Feather").Add<Teller>("feather"); }
    void OnDestroyed() override { OnDisabled(); }
};

TEST_F(SceneTest, WhatIsMadeWhileASceneEndsEndsWithIt) {
    scene.AddObject("Bird").Add<LeavesSomething>();
    stage.ChangeScene("New", [](Scene&) {});
    Frame();
    const auto heard = Told();
    EXPECT_EQ(std::count(heard.begin(), heard.end(), "feather destroyed"), 2);
    EXPECT_TRUE(stage.Current().Roots().empty());
}

TEST_F(SceneTest, LookingAwayIsToldToEveryComponent) {
    struct Looks : Component {
        void OnFocus(bool hasFocus) override { told.push_back(hasFocus ? "back" : "away"); }
    };
    scene.AddObject("Cat").Add<Looks>();
    // Both events fall into one frame and are still told one by one, in their order.
    Service<Input>().events = {FocusEvent{false}, FocusEvent{true}};
    Frame();
    EXPECT_EQ(Told(), Words({"away", "back"}));
}

} // namespace
