/*
 * Shows what a speed level asks for and its time limit, and holds the level's own timer back while
 * the player reads. SetArgs fills the window and starts a wait for that timer. The start button
 * sends the window's clock flying to the timer's place, and on arrival the timer is released and
 * the window closes.
 */
#include "screens/level/StartLevelWindow.h"

#include "data/catalogue/LevelData.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Image.h"
#include "screens/level/LevelHud.h"

namespace Purrfold {

// Parts that are zero are left out: 90 gives 1 minute and 30 seconds, 60 only the minute, 45 only
// the seconds. Zero and negative values give an empty text.
std::string TimeLimitText(int seconds) {
    const int minutes = std::max(0, seconds / 60), rest = std::max(0, seconds) % 60;
    std::string text;
    if (minutes > 0) text = std::to_string(minutes) + Translate("short_minutes");
    if (rest > 0) text += (text.empty() ? "" : " ") + std::to_string(rest) + Translate("short_seconds");
    return text;
}

void StartLevelWindow::SetArgs(const Args& args) {
    if (!args.level || !args.play) throw std::invalid_argument("a level and its play are needed");
    // Keeps what stands before the first colon. Without one, find returns npos and substr keeps
    // the whole name.
    SetText("Window/Title/Text", Translate(args.play->LevelName.substr(0, args.play->LevelName.find(':'))));
    SetText("Window/Body/Timer/Text", TimeLimitText(args.play->Timeout));
    ShowAims(*args.level);
    Run(HoldTimerBack());
    OnClick("Window/Buttons/Start", [this] { BeforeCloseWindow(); });
}

// One clock at a time. The level's own is built after this window.
Task<> StartLevelWindow::HoldTimerBack() {
    while (!LevelTimer::Find())
        co_await NextFrame();
    // If start was pressed while this was waiting, a hold set now would stay, since
    // BeforeCloseWindow does its work only once.
    if (!_isClosing) LevelTimer::Find()->SetHeldBack(true);
}

void StartLevelWindow::ShowAims(const LevelData& level) {
    Object& row = Owner().NeedChild("Window/Body/Aims");
    for (const QuestData* quest : level.Quests.InOrder())
        for (const auto& aim : quest->Aims) {
            if (!quest->IsMain) continue;
            Object& view = Service<Templates>().Instantiate("Level/SpeedAim", &row);
            view.NeedChild("Frame/Picture").Need<Image>().SetSprite(aim->Image.GetSprite());
            view.NeedChild("Frame/Counter").SetActive(aim->Count > 1);
            SetText(view, "Frame/Counter/Text", std::to_string(aim->Count));
            SetText(view, "Task", Translate(aim->Description));
        }
}

void StartLevelWindow::BeforeCloseWindow() {
    if (std::exchange(_isClosing, true)) return;
    LevelTimer* timer = LevelTimer::Find();
    // Without a timer there is no place to fly to and nothing to release.
    if (!timer) {
        Close();
        return;
    }
    constexpr float flight = 1.5f;
    Object& clock = Owner().NeedChild("Window/Body/Timer");
    // The clock leaves "Window" before that is hidden, or it would vanish with it. Keeping the
    // world position lets the flight begin where the player sees it.
    clock.SetParent(&Owner(), KeepPlace::World);
    Owner().NeedChild("Window").SetActive(false);
    const auto arrive = [this, &clock] {
        clock.SetActive(false);
        // Looked up again, because the timer may be gone after the 1.5 seconds of flight.
        if (LevelTimer* there = LevelTimer::Find()) there->SetHeldBack(false);
        Close(Immediately::Yes);
    };
    Tween::MoveWorld(clock, timer->Owner().WorldPosition(), flight).With(Ease::InOutQuad).OnComplete(arrive);
}

} // namespace Purrfold
