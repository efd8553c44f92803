/*
 * Runs the life of windows that stand directly in a scene: they appear, send away others of their
 * type, and close with or without a movement. Enabled windows are kept in one shared list, from
 * which Open and CloseOthers work. Each closing has a task that callers can await; CloseMe makes
 * it and ResolveClose completes it, after OnClosed was told and the window was hidden, destroyed
 * or left.
 */
#include "ui/windows/CommonWindow.h"

#include "engine/scene/Stage.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"

namespace Purrfold {

namespace {
struct ShownWindows {
    std::vector<CommonWindow*> windows;
};
} // namespace

const std::vector<std::pair<std::string_view, CommonWindowType>>& WordsOf(CommonWindowType) {
    static const std::vector<std::pair<std::string_view, CommonWindowType>> words{
        {"interface", CommonWindowType::INTERFACES},
        {"window", CommonWindowType::WINDOWS},
        {"over-windows", CommonWindowType::WINDOWS_OVER_WINDOWS},
        {"warning", CommonWindowType::WARNINGS},
        {"extra", CommonWindowType::EXTRA}};
    return words;
}
const std::vector<std::pair<std::string_view, CloseAction>>& WordsOf(CloseAction) {
    static const std::vector<std::pair<std::string_view, CloseAction>> words{
        {"hide", CloseAction::CLOSE},
        {"destroy", CloseAction::DESTROY},
        {"stay", CloseAction::INDESTRUCTABLE}};
    return words;
}

// On the standard popup: its cross, and what lies beside it.
void CommonWindow::OnCreated() {
    ConnectClosing("Window/Close");
    ConnectClosing("Shade");
}
void CommonWindow::ConnectClosing(std::string_view button) {
    // The cross and the shade are optional: a window without one of them, or without a Button on
    // it, simply lacks that way out.
    const Object* object = Owner().Child(button);
    if (Button* pressed = object ? object->Find<Button>() : nullptr)
        Life() += pressed->clicked.Connect([this] { CloseMe(); });
}

void CommonWindow::OnEnabled() {
    Service<ShownWindows>().windows.push_back(this);
    constexpr int lowest = 500; // above the board's own interface, below the popups
    // Each type lies 50 above the one before: INTERFACES at 500, WINDOWS at 550, EXTRA at 700.
    if (auto* canvas = Find<Canvas>()) canvas->SetSortingOrder(lowest + 50 * int(WindowType));
    _isClosed = false;
    // Shown again on its way out: the closing is over, and it can be closed anew.
    if (const auto closing = std::exchange(_closeTask, {}); closing && !closing->IsFinished())
        closing->Complete();
    _openedAt = Service<Clocks>().Game().value;
    _motion.Prepare(Owner());
    _motion.Appear(*this, [] {});
}

void CommonWindow::OnDisabled() {
    std::erase(Service<ShownWindows>().windows, this);
}

void CommonWindow::OnStarted() {
    // The others close on their own; the new window doesn't wait for them.
    Spawn(CloseOthers(WindowType, this)).Release();
}

// Returns a copy, so a caller may close windows while going through it, though each closing can
// change the shared list. Windows of other scenes are left out.
std::vector<CommonWindow*> CommonWindow::Open() {
    std::vector<CommonWindow*> windows = Service<ShownWindows>().windows;
    std::erase_if(windows, [](const CommonWindow* window) {
        return &window->OwnScene() != &Service<Stage>().Current();
    });
    return windows;
}

Task<> CommonWindow::CloseOthers(CommonWindowType type, const CommonWindow* butNot) {
    // All closings are started before the first is awaited, so they run side by side.
    std::vector<TaskSource<>> closing;
    for (CommonWindow* window : Open())
        if (window != butNot && window->WindowType == type) closing.push_back(window->CloseMe());
    for (const auto& task : closing)
        co_await task;
}

TaskSource<> CommonWindow::CloseMe() {
    if (_closeTask && !_closeTask->IsFinished()) return *_closeTask;
    const TaskSource<> closing = _closeTask.emplace();
    // One that has hardly opened goes without a movement.
    constexpr double seenEnough = 0.7;
    // A share of the appearing time, not seconds: if appearing takes 0.5, a window closed within
    // 0.35 of its opening goes at once.
    const double opened = (Service<Clocks>().Game().value - _openedAt) / _motion.timing.appear;
    if (opened > seenEnough && IsActive() && closeAction != CloseAction::INDESTRUCTABLE)
        _motion.Disappear(*this, [this] { ResolveClose(); });
    else
        ResolveClose();
    return closing;
}

void CommonWindow::ResolveClose() {
    // Held by a copy, because Destroy may take the window and its _closeTask away before the task
    // is completed.
    const TaskSource<> closing = *_closeTask;
    // A window that stays never counts as closed, yet its listeners are told and its task is
    // completed all the same.
    if (closeAction != CloseAction::INDESTRUCTABLE) _isClosed = true;
    OnClosed(*this); // while it stands: what it listens to itself ends with it
    if (closeAction == CloseAction::CLOSE) Owner().SetActive(false);
    if (closeAction == CloseAction::DESTROY) Owner().Destroy();
    closing.Complete();
}

} // namespace Purrfold
