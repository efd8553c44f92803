/*
 * Runs the frames of two scenes, the lasting one before the current one; both finish a step before
 * the next step begins. ChangeScene only notes a change, and the following Frame carries it out
 * before its own hooks start, so a scene isn't torn down in the midst of its updates.
 */
#include "engine/scene/Stage.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/platform/Input.h"

namespace Purrfold {

Stage::Stage()
    : _lasting(std::make_unique<Scene>("Lasting"))
    , _current(std::make_unique<Scene>("Empty")) {}
Stage::~Stage() = default;

void Stage::ChangeScene(std::string name, Build build) {
    // A second call before the next frame replaces the first.
    _next = std::make_unique<Change>(Change{std::move(name), std::move(build)});
}

void Stage::CarryOutChange() {
    // Taken out first, so that a ChangeScene called by a listener or by the build is kept for the
    // next frame.
    const auto change = std::move(_next);
    sceneLeaving();
    _current->DestroyAll(); // while it is still the current one for those who ask
    _current = std::make_unique<Scene>(change->name);
    sceneLeft();
    Guard("Stage", [&] { change->build(*_current); });
    sceneLoaded();
}

void Stage::Frame(RealSeconds delta) {
    Service<Clocks>().Advance(delta);
    if (_next) CarryOutChange();
    // Read only after the change, which replaces the current scene.
    Scene* const both[] = {_lasting.get(), _current.get()};
    for (const InputEvent& event : std::vector(Service<Input>().events))
        if (const auto* focus = std::get_if<FocusEvent>(&event)) TellFocus(focus->hasFocus);
    input();
    for (Scene* scene : both)
        scene->RunStarted();
    for (Scene* scene : both)
        scene->RunUpdates();
    everyFrame();
    for (Scene* scene : both)
        scene->RunLateUpdates();
    Service<Scheduler>().RunDue();
    tweens();
    for (Scene* scene : both)
        scene->FreeDestroyed();
}

void Stage::MoveTo(Scene& scene, Object& object) {
    if (!object.IsAlive()) return;
    object.SetParent(nullptr);
    if (&object.OwnScene() == &scene) return;
    // SetParent has made the object a root, so it is moved between the root lists by hand.
    // MoveToScene leaves it inactive, and RefreshActive wakes it in its new scene.
    std::erase(object.OwnScene()._roots, &object);
    object.MoveToScene(scene);
    scene._roots.push_back(&object);
    object.RefreshActive();
}

void Stage::TellFocus(bool hasFocus) {
    focusChanged(hasFocus);
    _lasting->TellFocus(hasFocus);
    _current->TellFocus(hasFocus);
}

void Stage::TellQuit() {
    quitting();
    _lasting->TellQuit();
    _current->TellQuit();
}

} // namespace Purrfold
