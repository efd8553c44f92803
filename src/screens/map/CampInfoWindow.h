// What the map tells of the player's home: his best cats, and how much of the land is awake.
#pragma once

#include "screens/map/InfoBoard.h"

namespace Purrfold {

void ShowCampInfoWindow();
void CloseCampInfoWindow();

class CampInfoWindow final : public InfoBoard {
public:
    void Fill();

private:
    void FillBestCats();
};

} // namespace Purrfold
