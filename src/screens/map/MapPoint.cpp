/*
 * Draws one island from its level's progress and answers taps on it. WorldMap hands in the state
 * through SetLevelProgressState, and UpdateState redraws from it; no state means locked, and an
 * empty GetLevelName() tells the cat, the path and the map the same. A tap on a locked island
 * shakes the sign and explains, while one on an open island sends the cat there and opens the
 * level window.
 */
#include "screens/map/MapPoint.h"

#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "framework/windows/WindowManager.h"
#include "screens/map/LevelInfoWindow.h"
#include "screens/map/MapCamp.h"
#include "screens/map/MapCat.h"
#include "screens/map/WorldMap.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"
#include "ui/widgets/QuestHelper.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {
const Color inMist{1, 1, 1, 0.5f};
}

void MapPoint::OnStarted() {
    Life() += Need<Button>().clicked.Connect([this] { OnClick(); });
}

void MapPoint::SetLevelProgressState(std::shared_ptr<LevelProgressState> state) {
    _state = std::move(state);
    UpdateState();
}

bool MapPoint::Opened() const {
    // Stricter than having a state: a level whose status is still NONE is drawn as unlocked but
    // does not count as opened here.
    return _state && _state->Status != LevelProgressStatus::NONE;
}
const std::string& MapPoint::GetLevelName() const {
    // Returned by reference, so the empty name has to outlive the call.
    static const std::string none;
    return _state ? _state->Name : none;
}
bool MapPoint::CallsTheCat() const {
    return _state && !_state->WasEverSuccessfullyFinished() &&
           LevelLoader::Instance().Get(_state->Name)->IsAutoFly;
}
Vec2 MapPoint::Stand() const {
    // The offset is in the island's own frame, so it follows the island's scale and turn.
    return Owner().WorldTransform().Apply({-74, -66});
}

void MapPoint::UpdateState() {
    // Comes first because it switches the cup, pause mark and glow off; ShowSign then turns on
    // those that apply.
    ShowLocked(!_state);
    ShowStars(_state && _state->WasEverSuccessfullyFinished() && !IsSpeedLevelNext() ? _state->MaxStarCount
                                                                                     : 0);
    if (_state) ShowSign();
}

void MapPoint::ShowLocked(bool isLocked) {
    Owner().NeedChild("Mist").SetActive(isLocked);
    Owner().NeedChild("Sign/Lock").SetActive(isLocked);
    Owner().NeedChild("Sign/Text").SetActive(!isLocked);
    for (const char* part : {"Cup", "Paused", "Glow"})
        Owner().NeedChild(std::string("Sign/") + part).SetActive(false);
    std::vector<Image*> land;
    Owner().NeedChild("Land").CollectInChildren(land);
    for (Image* image : land) {
        image->SetTint(isLocked ? inMist : Color{});
    }
    if (isLocked) Owner().NeedChild("Sign/Face").Need<Image>().SetSprite("map_sign_locked");
}

bool MapPoint::IsSpeedLevelNext() const {
    // Needs a state, so callers check _state first. Speed levels are looked up for counts up to 2;
    // while one is next, the sign shows it and the stars stay away.
    return _state->Count() <= 2 && SpeedLevelLoader::Instance().Get(_state->Name, _state->Count());
}

void MapPoint::ShowSign() {
    Object& sign = Owner().NeedChild("Sign");
    SetText(sign, "Text", std::to_string(Level));
    sign.NeedChild("Paused").SetActive(LevelPersistence::IsPaused(_state.get()));
    const int count = _state->Count();
    const bool isWon = _state->WasEverSuccessfullyFinished();
    const bool isSpeedLevel = IsSpeedLevelNext();
    sign.NeedChild("Face").Need<Image>().SetSprite(isSpeedLevel ? "map_sign_speed"
                                                   : isWon      ? "map_sign_done"
                                                                : "map_sign_next");
    // Count 1 brings bronze and 2 silver; IsSpeedLevelNext already rules out more.
    if (isSpeedLevel && count > 0) {
        sign.NeedChild("Cup").SetActive(true);
        sign.NeedChild("Cup").Need<Image>().SetSprite(count == 1 ? "map_cup_bronze" : "map_cup_silver");
    }
    // The rest is for an unwon island. ShowLevels opens at most one of those, so no two signs glow
    // or claim the helper's name.
    if (isWon) return;
    // What is next is plainly visible.
    if (!Player().NeedToCamp()) Need<QuestHelper>().name = "next_island";
    Object& glow = sign.NeedChild("Glow");
    glow.SetActive(true);
    Tween::Rotate(glow, -360, 24).With(Ease::Linear).Loops(Endless);
    Tween::Scale(sign, 1.12f, 0.8f).With(Ease::InOutQuad).Loops(Endless, Loop::Yoyo);
}

void MapPoint::ShowStars(int count) {
    Object& stars = Owner().NeedChild("Stars");
    stars.DestroyChildren();
    for (int i = 0; i < count; ++i)
        Service<Templates>().Instantiate("Map/Star", &stars);
}

void MapPoint::TellLocked(std::string text) {
    constexpr const char* window = "LevelLockedWindow";
    if (Service<IWindowManager>().GetWindow(window)) return;
    ShowMessage(window, {.title = Translate("level_locked_title"),
                         .text = std::move(text),
                         .yes = Translate("got_it"),
                         .no = {},
                         .figure = "cat/siamese"});
}

void MapPoint::OnClick() {
    WorldMap& map = *WorldMap::Find();
    if (!_state) {
        Tween::PunchRotation(Owner().NeedChild("Sign"), 12, 0.5f, 6);
        return TellLocked(Translate("level_locked_text"));
    }
    PlayerJState& player = Player();
    // Choosing an island takes back the pending call to the camp.
    if (player.NeedToCamp()) player.IsGoToCamp = false;
    map.Cat().MoveToPoint(*this);
    MapCamp::CloseCampInfoWindow();
    ShowLevelInfoWindow(_state);
}

} // namespace Purrfold
