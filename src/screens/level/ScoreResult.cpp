/*
 * Shows stars and points after a level, as a staged effect where performance is high and as a
 * still window elsewhere. Both use Fill for the same layout. The effect then hides its parts and
 * brings them back by a timetable: the stars one by one, the score, the ribbon of a record, and
 * last the hint to tap. ShowScoreResult picks one of the two and goes on when it has been closed.
 */
#include "screens/level/ScoreResult.h"

#include "data/formats/CatalogueLookups.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Image.h"
#include "framework/scene/PerformanceManager.h"
#include "framework/windows/WindowManager.h"
#include "quests/QuestStars.h"
#include "state/outside/GameSounds.h"
#include "state/player/LevelResultState.h"

namespace Purrfold {

namespace {

constexpr int mostStars = 4;
constexpr float starsStart = 0.8f, betweenStars = 0.5f, scoreFadesIn = 0.6f, ribbonShows = 0.2f;

// Where only one is to be had, it stands in the middle.
Object& StarOf(const Object& window, const ScoreResultArgs& result, int star) {
    // Star 0 takes place 2 when it is the only one, and star 1 gets place 1 in exchange, so no
    // place is used twice. The star must be from 0 to 3.
    constexpr int usual[] = {1, 2, 3, 4}, alone[] = {2, 1, 3, 4};
    const int place = (result.starsToBeHad == 1 ? alone : usual)[star];
    return window.NeedChild("Window/Stars/Star" + std::to_string(place) + "/Star");
}

void Fill(const Object& window, const ScoreResultArgs& result) {
    Component::SetText(window, "Window/Title/Text", Translate("ui_well_done"));
    Component::SetText(window, "Window/Score/Text", std::to_string(result.points));
    for (int star = 0; star < mostStars; ++star) {
        Object& picture = StarOf(window, result, star);
        if (result.starsToBeHad == mostStars) { // closer together
            // Centres lie at -234, -78, 78 and 234, which leaves 6 between pictures 150 wide. The
            // middle two stand higher, at 12 against -10.
            constexpr float step = 156;
            Area& place = Area::Of(*picture.Parent());
            place.SetSize({150, 150});
            place.SetAnchoredPosition({step * (float(star) - 1.5f), star == 1 || star == 2 ? 12.f : -10.f});
        }
        // The parent is the empty slot, the picture the star in it. With 2 of 3 earned, three
        // slots show, two are filled, and the fourth is gone.
        picture.SetActive(star < result.stars);
        picture.Parent()->SetActive(star < result.starsToBeHad);
    }
    window.NeedChild("Window/Record").SetActive(result.IsRecord());
}

} // namespace

void ScoreResultEffect::Hide() {
    // Has to come first: it turns on the earned stars and the ribbon, which the lines below hide
    // again.
    Fill(Owner(), _result);
    for (int star = 0; star < mostStars; ++star)
        StarOf(Owner(), _result, star).SetActive(false);
    Owner().NeedChild("Window/Score").Need<AlphaGroup>().SetAlpha(0);
    Owner().NeedChild("Window/Record").SetActive(false);
    Owner().NeedChild("Window/Tap").SetActive(false);
}

void ScoreResultEffect::Activate(Immediately) {
    // A second call would start the whole timetable once more over the running one.
    if (IsShownOrAppearing()) return;
    SetState(ActivatableState::ToActive);
    Hide();
    Tween::PunchScale(Owner().NeedChild("Window/Title"), {0.5f, 0.5f}, 0.5f, 1).Delay(0.1f);
    // StarOf has places for four stars only, and a higher count would read past its arrays.
    const int stars = std::clamp(_result.stars, 0, mostStars);
    Sequence steps(*this);
    for (int star = 0; star < stars; ++star)
        steps.CallAt(starsStart + betweenStars * float(star), [this, star] { ShowStar(star); });
    // Three stars come at 0.8, 1.3 and 1.8, and the score at 0.55 + 1.5 = 2.05. Its fading takes
    // 0.6 and the ribbon 0.2, so both are done at 2.85, just when the tap is let in.
    const float score = 0.55f + betweenStars * float(stars);
    ShowScore(score);
    steps.CallAt(score + 0.8f, [this] {
        Owner().NeedChild("Window/Tap").SetActive(true);
        SetState(ActivatableState::Active);
    });
}

void ScoreResultEffect::ShowStar(int star) {
    Object& picture = StarOf(Owner(), _result, star);
    picture.SetActive(true);
    picture.SetScale(2.4f);
    Tween::Scale(picture, 1, 0.35f).With(Ease::InQuad);
    auto& image = picture.Need<Image>();
    image.SetAlpha(0);
    Tween::Fade(image, 1, 0.2f);
    Tween::PunchScale(*picture.Parent(), {0.18f, 0.18f}, 0.4f, 4, 0.5f).Delay(0.33f);
    // The star shrinks onto its slot in 0.35 s; the burst comes shortly before that and the slot's
    // shake at 0.33. The wait belongs to the slot that holds the burst, so it can't fire for one
    // that is gone.
    constexpr float landing = 0.3f;
    Object& burst = picture.Parent()->NeedChild("Burst");
    picture.Parent()->Life() +=
        Service<Scheduler>().After(RealSeconds{landing}, [&burst] { burst.SetActive(true); });
    Service<GameSounds>().PlayStar(star);
}

void ScoreResultEffect::ShowScore(float at) {
    Tween::Fade(Owner().NeedChild("Window/Score").Need<AlphaGroup>(), 1, scoreFadesIn).Delay(at);
    Object& rays = Owner().NeedChild("Rays");
    Tween::Fade(rays.Need<Image>(), 0.38f, 1).Delay(at + scoreFadesIn);
    // Turns from the start and without end, though the rays are faded in only after the score.
    Tween::Rotate(rays, 360, 25).With(Ease::Linear).Loops(Endless);
    if (!_result.IsRecord()) return;
    Object& record = Owner().NeedChild("Window/Record");
    record.SetScale(0);
    // The ribbon is turned on when the delay is over, together with its sound, and not when the
    // tween is set up.
    Tween::Scale(record, 1, ribbonShows).Delay(at + scoreFadesIn).OnStart([&record] {
        record.SetActive(true);
        Service<GameSounds>().Play(GameSound::LevelCompleteRecord);
    });
}

// The island goes from its shade into that of the gifts.
void ScoreResultEffect::Deactivate(Immediately) {
    constexpr float fading = 0.5f;
    SetState(ActivatableState::ToInactive);
    auto& picture = Need<AlphaGroup>();
    // Touches go through to what lies below during the half second of fading. The state becomes
    // Inactive only after it.
    picture.SetBlocksTouches(false);
    Tween::Fade(picture, 0, fading).OnComplete([this] { SetState(ActivatableState::Inactive); });
}
void ScoreResultEffect::OnPointerDown(const Touch&) {
    // Taps while the stars are still coming do nothing.
    if (IsShown()) Close();
}

void ScoreResultWindow::SetArgs(const Args& args) {
    Fill(Owner(), args);
    // Without any star the still window leaves out the whole row, empty slots included.
    Owner().NeedChild("Window/Stars").SetActive(args.stars > 0);
}

Task<> ShowScoreResult(const LevelResultState& result) {
    // There are at least as many slots as stars earned: 3 stars where the island has 1 make 3
    // slots. Fewer would hide earned stars along with their slots.
    const ScoreResultArgs args{result.Stars, result.Points, result.PreviousMaxPoints,
                               std::max(result.Stars, StarsOfIsland())};
    auto& windows = Service<IWindowManager>();
    if (Service<IPerformanceManager>().PerformanceState().Value() == Performance::High) {
        // If the window can't be shown there is nothing to wait for, and the caller goes on at
        // once.
        if (auto* window = windows.Show<ScoreResultEffect>(args)) co_await window->Closed();
    } else if (auto* window = windows.Show<ScoreResultWindow>(args)) {
        co_await window->Closed();
    }
}

} // namespace Purrfold
