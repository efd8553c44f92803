// This moment on the player's own clock, for names of files: LocalMoment("%Y-%m-%d %H-%M-%S").
#pragma once

#include <string>

namespace Purrfold {

std::string LocalMoment(const char* form);

} // namespace Purrfold
