// The buttons to the screens that every board leads to. Each shows once its screen has a door.
#pragma once

namespace Purrfold {

void AddMenuButtons();

} // namespace Purrfold
