// What is reported of the run itself: its times, exceptions that nobody expected, how far the player is.
#pragma once

#include <string>

namespace Purrfold {

void WatchRun();

// The player is loaded and goes to his first place.
void ReportSession();
enum class Arrival { GoesOn, Begins }; // in the middle of a level that he had left, or anywhere else
void ReportWelcome(const std::string& destination, Arrival arrival);

} // namespace Purrfold
