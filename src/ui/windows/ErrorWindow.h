// Something went wrong: in the player's words, with a way to write to us.
#pragma once

#include <string>

namespace Purrfold {

// What failed goes into the usual sentence.
void ShowError(const std::string& error);
// A text of its own; nobody needs to be written to.
void ShowError(const std::string& title, const std::string& text);

} // namespace Purrfold
