/*
 * Sets up what stands around a board and keeps it current. AddLevelHud registers the components
 * and hands in buttons and parts whose conditions ask Location, so one call serves every place the
 * player goes to. Score and LevelTimer then subscribe to a property of the board in Location and
 * rewrite their whole text at each notice; neither keeps a count of its own. A LevelTimer also
 * lends itself to the GameContext, which is where Find looks for it.
 */
#include "screens/level/LevelHud.h"

#include "data/catalogue/LevelLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"
#include "framework/observe/Subscriptions.h"
#include "screens/level/ExitWindows.h"
#include "screens/level/SceneInterface.h"
#include "state/board/LevelJState.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/hud/HudButtons.h"

namespace Purrfold {

void AddLevelHud(ComponentRegistry& registry) {
    registry.Add<LevelName>("LevelName");
    registry.Add<Score>("Score");
    const auto isLevel = [] { return Service<Location>().IsLevel() || Service<Location>().IsEvent(); };
    AddHudButton({.name = "ExitLevel",
                  .place = HudPlace::Corner,
                  .order = 0,
                  .picture = "ui_icon_leave",
                  .text = "ui_leave",
                  .open = ShowExitLevelWindow,
                  .isShown = isLevel});
    AddHudButton({.name = "Home",
                  .place = HudPlace::Menu,
                  .order = 40,
                  .picture = "house_3",
                  .text = "ui_camp",
                  .open = [] { SceneInterface().LoadCamp(); },
                  .isShown = [] { return Service<Location>().IsMap() && Player().IsCampEnabled; }});
    AddHudPart(HudPlace::Quests, -2, [](Object& place) {
        if (Service<Location>().IsLevel()) Service<Templates>().Instantiate("Level/Plate", &place);
    });
    AddHudPart(HudPlace::Quests, -1, [](Object& place) {
        if (Service<Location>().IsSpeedLevel())
            Service<Templates>().Instantiate("Level/Clock", &place).Add<LevelTimer>();
    });
}

void LevelName::OnStarted() {
    // The index counts from zero: index 2 reads as level 3.
    const int index = LevelLoader::Instance().GetLevelIndex(Service<Location>().Level());
    Need<Label>().SetText(Translate("level") + " " + std::to_string(index + 1));
}

void Score::OnStarted() {
    // A board must already be in play, for LevelState is followed without a check.
    const LevelJState& board = *Service<Location>().LevelState;
    Subscribe(board, *this, board.PointsProperty, [this](ISubscription&) { UpdateCount(); });
    UpdateCount();
}
void Score::UpdateCount() {
    const int points = Service<Location>().LevelState->Points();
    Need<Label>().SetText(Translate("ui_points") + " " + std::to_string(points));
}

// Minutes are not capped and seconds get two digits: 125 gives 2 and 5, so "2:05"; 3600 gives
// "60:00". Below zero it stays at "0:00".
std::string TimerText(int seconds) {
    const int left = std::max(0, seconds);
    const std::string rest = std::to_string(left % 60);
    return std::to_string(left / 60) + ":" + (rest.size() < 2 ? "0" : "") + rest;
}

LevelTimer* LevelTimer::Find() {
    return GameContext::Current().Find<LevelTimer>();
}
LevelTimer::~LevelTimer() {
    // Another timer may have lent itself since; withdrawing without this check would take that one
    // away.
    if (Find() == this) GameContext::Current().Lend<LevelTimer>(nullptr);
}
void LevelTimer::OnCreated() {
    GameContext::Current().Lend<LevelTimer>(this);
    // UpdateCount needs this group, so it must be there before OnStarted or SetHeldBack.
    Owner().Add<AlphaGroup>();
}

void LevelTimer::OnStarted() {
    const LevelJState& board = *Service<Location>().LevelState;
    Subscribe(board, *this, board.TimeoutProperty, [this](ISubscription&) { UpdateCount(); });
    UpdateCount();
}

void LevelTimer::SetHeldBack(bool isHeldBack) {
    _isHeldBack = isHeldBack;
    UpdateCount();
}

void LevelTimer::UpdateCount() {
    const int left = Service<Location>().LevelState->Timeout();
    // Hidden by alpha alone: the object stays active, and its text is right when it comes back.
    Need<AlphaGroup>().SetAlpha(left > 0 && !_isHeldBack ? 1 : 0);
    auto& label = Owner().NeedChild("Text").Need<Label>();
    label.SetText(TimerText(left));
    // At 15 seconds the warning colour begins; 16 still has the usual one.
    constexpr int soon = 15;
    label.SetColor(left <= soon ? Color::FromBytes(255, 140, 120) : Color{});
}

} // namespace Purrfold
