// How far somebody comes in each festival who merges on its island and never pays.
#pragma once

namespace Purrfold {

void VisitFestivals(int visitsADay);

} // namespace Purrfold
