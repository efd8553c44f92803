/*
 * Runs one queue of start windows for each window type. The front opener of a queue stays in it
 * while its window is on screen; when that window closes the opener is popped, and the next one
 * runs a frame later. Besides, it tells others whether the board is covered or the moment quiet,
 * closes the common windows on Escape, and writes short lines into one shared panel.
 */
#include "ui/UIManager.h"

#include "data/formats/CatalogueLookups.h"
#include "engine/motion/Tween.h"
#include "engine/platform/Input.h"
#include "engine/scene/Stage.h"
#include "framework/windows/PassingWindow.h"
#include "framework/windows/WindowManager.h"
#include "state/outside/GameScene.h"

#include <algorithm>

namespace Purrfold {

namespace {
struct WindowsOpenedDuringSession {
    std::set<std::string> names;
};
} // namespace

UIManager* UIManager::Find() {
    return Service<Stage>().Current().FindComponent<UIManager>();
}

bool UIManager::IsBoardCovered() {
    return !CommonWindow::Open().empty() ||
           std::ranges::any_of(Service<IWindowManager>().GetWindows(), &CoversBoard);
}

// Without a UIManager in the scene the answer is no, so what comes by itself keeps waiting.
bool UIManager::IsNothingOpen() {
    return Find() && !Service<GameScene>().IsMoving() && CommonWindow::Open().empty() &&
           Service<IWindowManager>().GetWindows().empty();
}

// False means that the name was queued before. A name is spent here already, even if its opener
// then shows nothing.
bool UIManager::Enqueue(CommonWindowType type, Opener opener, const std::string& name, Place place) {
    if (!name.empty() && !Service<WindowsOpenedDuringSession>().names.insert(name).second) return false;
    auto& queue = _startWindowOpeners[std::size_t(type)];
    // The first one is on screen already.
    queue.insert(place == Place::Next && !queue.empty() ? queue.begin() + 1 : queue.end(), std::move(opener));
    // Only the first in an empty queue starts here. What an opener queues while it runs finds the
    // queue filled, and its turn comes through OnStartWindowClosed.
    if (queue.size() == 1) RunFirst(type);
    return true;
}

void UIManager::QueueWindow(CommonWindowType type, Opener opener, const std::string& name) {
    Enqueue(type, std::move(opener), name, Place::End);
}

Task<> UIManager::OpenWindow(CommonWindowType type, Opener opener, std::string name) {
    // Asked before Enqueue fills the queue: had it been empty, Enqueue runs the opener itself and
    // nothing must be closed for it.
    const bool othersShow = !_startWindowOpeners[std::size_t(type)].empty();
    if (Enqueue(type, std::move(opener), name, Place::Next) && othersShow)
        co_await CommonWindow::CloseOthers(type);
}

void UIManager::RunFirst(CommonWindowType type) {
    CommonWindow* window = nullptr;
    const Opener open = _startWindowOpeners[std::size_t(type)].front(); // it may queue others
    Guard("UIManager", [&] { window = open(); });
    // Nothing will ever close here, so the turn is passed on at once, or the queue would stand
    // still.
    if (!window || !window->IsAlive()) return OnStartWindowClosed(type); // it had nothing to show
    _closing[std::size_t(type)] =
        window->OnClosed.Connect([this, type](CommonWindow&) { OnStartWindowClosed(type); });
}

void UIManager::OnStartWindowClosed(CommonWindowType type) {
    auto& queue = _startWindowOpeners[std::size_t(type)];
    queue.pop_front();
    // The last window may be shown and closed again by others: that is not heard any more.
    _closing[std::size_t(type)] =
        queue.empty() ? Connection() : Service<Scheduler>().NextFrame([=, this] { RunFirst(type); });
}

void UIManager::CloseWindows() {
    for (CommonWindow* window : CommonWindow::Open())
        window->CloseMe();
}

void UIManager::OnUpdate() {
    // A popup lies above them and hears of it itself.
    if (Service<Input>().WasPressed(Key::Escape) &&
        std::ranges::none_of(Service<IWindowManager>().GetWindows(), &CoversBoard))
        CloseWindows();
}

void UIManager::ShowAlert(const std::string& text, float seconds, std::function<void()> callback) {
    Object& panel = Owner().NeedChild("Alert");
    const std::string translated = Translate(text);
    SetText(panel, "Text", translated.empty() ? text : translated);
    panel.SetActive(true);
    // A line that follows another quickly starts its pop afresh, instead of two tweens pulling at
    // one scale.
    Service<Tweens>().Kill(panel);
    panel.SetScale(0.8f);
    Tween::Scale(panel, 1, 0.25f).With(Ease::OutBack);
    if (seconds < 0) return;
    // Whichever line's time ends first takes the panel away.
    Service<Scheduler>()
        .After(GameSeconds{seconds},
               [line = Ref<Object>(panel), callback = std::move(callback)] {
                   // The panel may be gone by then; the callback is called all the same.
                   if (line) line->SetActive(false);
                   if (callback) callback();
               })
        .Release();
}

} // namespace Purrfold
