// Tells which currency is missing, and leads to where it can be had; opened by `ShowNoMoney` of Paying.h.
#pragma once

namespace Purrfold {

class WindowManager;

void RegisterNoMoney(WindowManager& windows);

} // namespace Purrfold
