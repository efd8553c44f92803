#include "screens/map/MapCamp.h"

#include "engine/ui/Button.h"
#include "screens/map/CampInfoWindow.h"
#include "screens/map/LevelInfoWindow.h"
#include "screens/map/MapCat.h"
#include "screens/map/WorldMap.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/widgets/QuestHelper.h"
#include "ui/windows/InfoWindows.h"

namespace Purrfold {

void MapCamp::OnStarted() {
    Life() += Need<Button>().clicked.Connect([this] { OnClick(); });
    const bool isOpen = Player().IsCampEnabled;
    Owner().NeedChild("Mist").SetActive(!isOpen);
    Owner().NeedChild("Sign").SetActive(isOpen);
    if (Player().NeedToCamp()) Run(CallCatHome());
}

Task<> MapCamp::CallCatHome() {
    co_await WaitFrames(2);
    Need<QuestHelper>().autoShow = true;
    WorldMap::Find()->Cat().MoveToCamp([] { Player().IsGoToCamp = false; });
    CloseLevelInfoWindow();
    NotifyPlayerAboutCampAvailabilityOrNot();
}

Vec2 MapCamp::Stand() const {
    return Owner().NeedChild("Stand").WorldPosition();
}

void MapCamp::OnClick() {
    Need<QuestHelper>().autoShow = false;
    MapCat& cat = WorldMap::Find()->Cat();
    if (!cat.IsMovingCamp()) cat.MoveToCamp();
    CloseLevelInfoWindow();
    NotifyPlayerAboutCampAvailabilityOrNot();
}

void MapCamp::NotifyPlayerAboutCampAvailabilityOrNot() {
    if (Player().IsCampEnabled)
        ShowCampInfoWindow();
    else
        ShowInfo("NoCampHintWindow");
}

void MapCamp::CloseCampInfoWindow() {
    Purrfold::CloseCampInfoWindow();
}

} // namespace Purrfold
