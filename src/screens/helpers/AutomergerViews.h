// What all screens about helpers show alike.
#pragma once

#include "state/entities/AutomergerState.h"

#include <string>

namespace Purrfold {

class Object;

// Into an object with a Figure.
void ShowAutomerger(Object& figure, const AutomergerViewSettings& view);
std::string PrintLevel(int level); // "Level 3"
std::string
PrintExperience(const AutomergerState& state); // "Experience 7/10", or that it has learnt everything
bool IsMaxLevel(const AutomergerLevelSettings& level);

} // namespace Purrfold
