// The stage shows one scene at a time and runs its frames. Objects that outlive a change of scene stand in a
// second scene that never changes.
#pragma once

#include "engine/base/Signal.h"
#include "engine/scene/Scene.h"

#include <functional>
#include <memory>

namespace Purrfold {

class Stage {
public:
    using Build = std::function<void(Scene&)>;

    Stage();
    ~Stage();

    Scene& Current() { return *_current; }
    Scene& Lasting() { return *_lasting; } // what survives scene changes
    void KeepAcrossScenes(Object& object) { MoveTo(*_lasting, object); }

    // The change happens before the next frame: the old scene is destroyed, `sceneLeft` told, the new scene
    // built, `sceneLoaded` told; its started hooks follow in that frame.
    void ChangeScene(std::string name, Build build);

    // One frame: input, started hooks, updates, every-frame signal, late updates, routines and due tasks,
    // tweens, frees. Drawing follows from outside.
    void Frame(RealSeconds delta);
    void TellFocus(bool hasFocus);
    void TellQuit();

    Signal<> sceneLeaving; // the old scene still stands
    Signal<> sceneLeft;
    Signal<> sceneLoaded;
    Signal<> input;      // the pointer and keyboard router listens here
    Signal<> everyFrame; // after the updates
    Signal<> tweens;     // the tween player listens here
    Signal<bool> focusChanged;
    Signal<> quitting;

private:
    struct Change {
        std::string name;
        Build build;
    };
    static void MoveTo(Scene& scene, Object& object);
    void CarryOutChange();

    std::unique_ptr<Scene> _lasting, _current;
    std::unique_ptr<Change> _next;
};

} // namespace Purrfold
