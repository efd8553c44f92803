/*
 * Shows the camp as misted or open when the map starts, and sends the cat there on a tap or when
 * the player state calls for it. Both ways end alike: the level window closes, then the camp
 * window or a hint in its place appears. The walk itself is MapCat's, which asks Stand() where to
 * stop.
 */
#include "screens/map/MapCamp.h"

#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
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
    Owner().NeedChild("Hint").SetActive(false);
    if (!isOpen) TellHowFar();
    if (Player().NeedToCamp()) Run(CallCatHome());
}

// Only when it is near enough to look forward to.
void MapCamp::TellHowFar() {
    constexpr int near = 3;
    // With 3, 2 or 1 islands left the hint shows; 4 is too far, and 0 leaves nothing to count.
    const int left = IslandsTillCampOpens();
    if (left <= 0 || left > near) return;
    const std::string text =
        TextTemplate::Tpl(Translate("closed_camp_hint"), {{"levels_left", std::to_string(left)}});
    SetText("Hint/Text", text);
    Owner().NeedChild("Hint").SetActive(true);
}

Task<> MapCamp::CallCatHome() {
    // MapCat::Begin waits one frame before it puts the cat on its island, so the walk home must
    // start later than that.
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
    // Without the namespace this would name the method itself and recurse without end.
    Purrfold::CloseCampInfoWindow();
}

} // namespace Purrfold
