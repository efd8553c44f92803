// The display can go away while the game runs: its server ends, or the connection breaks. Its library would
// then end the program from inside the call, with other threads still at work and half of the program's own
// things already taken apart.
#pragma once

namespace Purrfold {

// Called instead, on the thread that drew, with everything still in place. Must end the program itself.
// Before the first window.
void WhenDisplayEnds(void (*endProgram)());

} // namespace Purrfold
