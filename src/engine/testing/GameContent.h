// Where the game's own files lie, for tests that read or replace some of them.
//
// Asked for while the program runs: with the folder's path compiled in, no two work trees could share what
// the compiler made of a test.
#pragma once

#include <filesystem>

namespace Purrfold {

std::filesystem::path GameContent();

} // namespace Purrfold
