// Opens a board: its saved state, its rules and everything that is seen of it.
#pragma once

#include "engine/base/Signal.h"
#include "engine/time/Task.h"

#include <string>

namespace Purrfold {

class BoardView;
class Object;
class Scene;
class World;

// The bare board, without loading screen and counters: for tests and tools. Players go by `GameScene`.
Task<> OpenBoardScene(std::string levelName);
// The scene of the current location, whose state must be loaded. Gives the object that carries its
// `BoardView`; the rest of the scene is named "Camera" and "Background".
Object& BuildBoardScene(Scene& scene);

// What its templates name; building a scene does it, too.
void KnowBoardComponents();

// Told when the scene stands: those who live on the board move in.
struct BoardSceneBuilt : Signal<Scene&, BoardView&> {};

} // namespace Purrfold
