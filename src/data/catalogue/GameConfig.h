// What the game's makers set once for everybody: "Data\game".
#pragma once

#include "data/catalogue/Rarity.h"
#include "data/catalogue/SpriteHolder.h"
#include "data/rewards/BoostersLoader.h"
#include "data/tables/CatalogueLoader.h"

#include <map>

namespace Purrfold {

struct BoosterView {
    SpriteHolder Image; // large
    SpriteHolder Icon;
};

class GameConfig : public CatalogueLoader<GameConfig> {
public:
    GameConfig();

    int FPS = 0; // the most that are drawn in a second; 0: as the screen does
    bool EnableEngineLog = false;
    bool DisplayFps = false, DisplayAppVersion = false;
    bool UseRCServer = true; // the cloud's test environment
    std::string FailedPurchaseFormUrl;
    std::string SupportUrl;   // takes bug reports; without one they stay on the device
    std::string CodingPhrase; // a secret shared with that server: never logged or shown
    std::map<BoosterName, BoosterView> BoosterViews;
    std::map<Rarity, RarityData> Rarities; // COMMON to MYTHICAL
};

} // namespace Purrfold
