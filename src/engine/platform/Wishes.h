// What the system and other programs ask of this one by signals: to end, because the terminal closes or
// somebody says so, or to show itself.
#pragma once

namespace Purrfold {

void HearWishes(); // from now on
bool IsWishedToEnd();
bool TakeWishToBeSeen(); // true once for each wish

void WishToSee(int process); // asks another copy of this program

} // namespace Purrfold
