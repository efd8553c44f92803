/*
 * Keeps the nursery's island hidden until the nursery or the camp is open, leaves it in mist while
 * only the camp is, and on a tap loads the nursery or names the island that opens it.
 */
#include "screens/map/MapNursery.h"

#include "data/catalogue/LevelLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "engine/ui/Button.h"
#include "screens/level/SceneInterface.h"
#include "screens/map/MapPoint.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {

// The island whose win opens the nursery.
std::string KeyIsland() {
    // Takes the first level in list order whose countdown is 0; with none the name is empty.
    auto& levels = LevelLoader::Instance();
    for (const std::string& name : levels.GetAllLevels())
        if (levels.Get(name)->NurseryCountdown == 0) return name;
    return {};
}

} // namespace

void MapNursery::OnStarted() {
    const bool isOpen = Player().IsNurseryEnabled;
    Owner().SetActive(isOpen || Player().IsCampEnabled);
    Owner().NeedChild("Mist").SetActive(!isOpen);
    Owner().NeedChild("Sign").SetActive(isOpen);
    Life() += Need<Button>().clicked.Connect([this] { OnClick(); });
}

void MapNursery::OnClick() {
    if (Player().IsNurseryEnabled) return SceneInterface().LoadNursery();
    MapPoint::TellLocked(
        TextTemplate::Tpl(Translate("nursery_locked_text"), {{"island", Translate(KeyIsland())}}));
}

} // namespace Purrfold
