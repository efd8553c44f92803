/*
 * Makes windows from registered templates and either displays them or puts them in a queue.
 * ShowWindow decides by the group: _isUniqueMap says whether a unique window holds it. Display
 * records the window and subscribes to its streams; through these OnCloseWindow removes the
 * record, wakes the window below and lets ShowDelayed fill the group again. Listeners may open or
 * close windows in the middle of this, so records and queue entries are looked up or kept alive
 * accordingly.
 */
#include "framework/windows/WindowManager.h"

#include "engine/input/Pointers.h"
#include "engine/platform/Input.h"
#include "engine/templates/Templates.h"
#include "framework/windows/PassingWindow.h"

namespace Purrfold {

WindowManager::WindowManager() {
    // Before the windows go with their scene: else each would look closed and wake up the next.
    _sceneLeaving = Service<Stage>().sceneLeaving.Connect([this] { Reset(); });
    // After the updates: a text field that is written in takes the key for itself.
    _keys = Service<Stage>().everyFrame.Connect([this] { HearKeys(); });
}

Window& WindowManager::OnTemplate(const std::string& name, Window& (*add)(Object&)) {
    // Made inactive, so that the window can take its arguments and wait in the queue before
    // Display activates it.
    Object& object = Service<Templates>().Instantiate(name, nullptr, Active::No);
    if (Window* window = object.Find<Window>()) return *window;
    return add(object);
}

bool WindowManager::RegisterWindow(const std::string& windowId, Template windowTemplate, Replace replace) {
    if (_windowsMap.contains(windowId)) {
        if (replace == Replace::No) return false;
        CloseAll({windowId});
    }
    _windowsMap[windowId] = std::move(windowTemplate);
    return true;
}

Window* WindowManager::ShowWindow(const std::string& windowId, const std::any& args,
                                  const ShowOptions& options) {
    const auto found = _windowsMap.find(windowId);
    if (found == _windowsMap.end()) {
        LogError("Window with Id " + windowId + " isn't registered in Manager.");
        return nullptr;
    }
    Window& window = found->second();
    window.Owner().name = windowId;
    window._windowId = windowId;
    // One that has nothing to show may close itself as soon as it knows.
    if (!Guard(windowId, [&] { window.AcceptArgs(args); }) || window.IsClosed()) {
        window.Owner().Destroy();
        return nullptr;
    }
    const bool isUnique = options.isUnique.value_or(window.IsUnique());
    const bool overlap = options.overlap.value_or(window.Overlap());
    const std::string group = options.group.value_or(window.WindowGroup());
    // A window waits when a unique one holds its group, or when it is unique itself and the group
    // still has open windows.
    if (_isUniqueMap[group] || (isUnique && !OpenedIn(group).empty())) {
        DelayedWindow delayed{window,    windowId, isUnique,
                              overlap,   group,    Service<Clocks>().Wall().unixMilliseconds,
                              ++_counter};
        // False sorts before true, so !isUnique puts unique ones in front: a unique window asked
        // for at 200 goes before a plain one from 100.
        const auto turn = [](const DelayedWindow& a, const DelayedWindow& b) {
            return std::tuple(!a.isUnique, a.timestamp, a.number) <
                   std::tuple(!b.isUnique, b.timestamp, b.number);
        };
        _delayedWindows.insert(
            std::upper_bound(_delayedWindows.begin(), _delayedWindows.end(), delayed, turn), delayed);
    } else {
        Display(window, isUnique, overlap, group);
    }
    return &window;
}

void WindowManager::Display(Window& window, bool isUnique, bool overlap, const std::string& group) {
    _isUniqueMap[group] = isUnique;
    // Taken before the new window is added, so its size is the new window's place in the group and
    // its last element the window underneath.
    const auto below = OpenedIn(group);
    auto opened = std::make_unique<OpenedWindow>(OpenedWindow{&window, group, {}});
    opened->handlers +=
        window.CloseWindowStream().Subscribe([this](const WindowResult& r) { OnCloseWindow(*r.window); });
    // OnCloseWindow drops the record with its handlers, so a window that was closed first no
    // longer gets here when it is destroyed later.
    opened->handlers += window.DestroyWindowStream().Subscribe([this](const WindowResult& r) {
        LogWarning("The window " + r.window->WindowId() + " wasn't closed before destroy.");
        OnCloseWindow(*r.window);
    });
    _openedWindows.push_back(std::move(opened));
    // The second window of the group named first gets 1 + 1000 + 100 = 1101.
    window.OwnCanvas().SetSortingOrder(int(below.size()) + StartCanvasSortingOrder + OrderOffset(group));
    window.Owner().SetActive(true);
    if (window.IsShown())
        LogError("Window must be inactive in initial time.");
    else if (window.State() != ActivatableState::ToActive)
        window.Activate(Immediately::No);
    if (overlap && !below.empty() && below.back()->IsShownOrAppearing())
        below.back()->Deactivate(Immediately::No);
    _windowOpenedStream.OnNext(&window);
}

void WindowManager::OnCloseWindow(Window& window) {
    // Only a fallback: ShowOptions may have put the window into another group, which its record or
    // queue entry knows.
    std::string group = window.WindowGroup();
    const auto opened = std::find_if(_openedWindows.begin(), _openedWindows.end(),
                                     [&](const auto& o) { return o->window == &window; });
    std::unique_ptr<OpenedWindow> record; // kept: one of its handlers may be the caller
    if (opened != _openedWindows.end()) {
        record = std::move(*opened);
        _openedWindows.erase(opened);
        group = record->group;
    }
    const auto delayed = std::find_if(_delayedWindows.begin(), _delayedWindows.end(),
                                      [&](const DelayedWindow& d) { return d.window == &window; });
    const bool wasWaiting = delayed != _delayedWindows.end();
    if (wasWaiting) {
        group = delayed->group;
        _delayedWindows.erase(delayed);
    }
    // Window::Close tells its stream before it deactivates, so a window on show is not hidden yet
    // here. It is destroyed only when it reaches Inactive.
    if (window.IsHiddenOrDisappearing() || !window.IsAlive()) {
        window.Owner().Destroy();
    } else {
        window.Life() += window.ActivatableStateChangesStream().Subscribe([&window](ActivatableState state) {
            if (state == ActivatableState::Inactive) window.Owner().Destroy();
        });
    }
    const auto left = OpenedIn(group);
    if (!left.empty() && left.back()->IsHiddenOrDisappearing()) left.back()->Activate(Immediately::No);
    // A window that only waited never held the group. Clearing the flag for it would let others in
    // beside the unique one on show.
    if (!wasWaiting) _isUniqueMap[group] = false;
    _windowClosedStream.OnNext(window.WindowId());
    ShowDelayed(group);
}

// Those of a group whose turn has come: until one is unique.
void WindowManager::ShowDelayed(const std::string& group) {
    // Say a unique A and plain B and C wait, and the group is empty. A is shown and sets the flag,
    // so B and C are passed over; when A closes, both are shown, since neither sets it.
    const bool othersShow = !OpenedIn(group).empty();
    // Display runs listeners that may change the queue, so the loop walks a copy and looks each
    // entry up again by its number.
    const auto waiting = _delayedWindows;
    for (const DelayedWindow& next : waiting) {
        if (next.group != group || _isUniqueMap[group] || (next.isUnique && othersShow)) continue;
        const auto entry = std::find_if(_delayedWindows.begin(), _delayedWindows.end(),
                                        [&](const DelayedWindow& d) { return d.number == next.number; });
        if (entry == _delayedWindows.end()) continue;
        _delayedWindows.erase(entry);
        // Display has not subscribed to a waiting window yet, so one that closed itself keeps its
        // entry until its turn.
        if (next.window && next.window->IsClosed())
            next.window->Owner().Destroy(); // it gave up waiting
        else if (next.window)
            Display(*next.window, next.isUnique, next.overlap, group);
        else
            LogWarning("The Window " + next.id + " was destroyed before it was displayed.");
    }
}

void WindowManager::Reset() {
    // The handlers end with the records, so windows that go with the scene no longer call
    // OnCloseWindow. Templates and group order stay.
    _openedWindows.clear();
    _delayedWindows.clear();
    _isUniqueMap.clear();
}

// Escape, or a phone's way back, means the window in front.
void WindowManager::HearKeys() {
    if (!Service<Input>().WasPressed(Key::Escape) || Service<Pointers>().IsLocked()) return;
    Window* front = nullptr;
    // On equal sorting order the window opened later wins.
    for (const auto& opened : _openedWindows)
        if (opened->window->IsShownOrAppearing() && CoversBoard(opened->window) &&
            (!front || opened->window->OwnCanvas().SortingOrder() >= front->OwnCanvas().SortingOrder()))
            front = opened->window;
    if (front) front->TurnAway();
}

void WindowManager::Close(Window& window) {
    const bool waits = std::any_of(_delayedWindows.begin(), _delayedWindows.end(),
                                   [&](const DelayedWindow& d) { return d.window == &window; });
    // A waiting window has no handler of the manager on its stream, and one closed before sends
    // nothing more, so both are taken out directly.
    if (waits || !window.Close(Immediately::Yes)) OnCloseWindow(window);
}

int WindowManager::CloseAll(const std::vector<std::string>& windowIds) {
    // Refs, because closing one window may destroy the next. Duplicates are skipped, so a window
    // named twice counts once.
    std::vector<Ref<Window>> closing;
    for (const auto& id : windowIds)
        for (Window* window : GetWindows(id))
            if (std::find(closing.begin(), closing.end(), window) == closing.end()) closing.push_back(window);
    for (const auto& window : closing)
        if (window) Close(*window);
    return int(closing.size());
}

std::vector<Window*> WindowManager::GetWindows(std::string_view windowId) const {
    std::vector<Window*> found;
    const auto add = [&](Window* window) {
        if (window && window->IsAlive() && (windowId.empty() || window->WindowId() == windowId))
            found.push_back(window);
    };
    for (const auto& opened : _openedWindows)
        add(opened->window);
    for (const DelayedWindow& delayed : _delayedWindows)
        if (delayed.window && !delayed.window->IsClosed()) add(delayed.window.Get());
    return found;
}

std::vector<Window*> WindowManager::GetCurrentUnique(const std::optional<std::string>& group) const {
    std::vector<Window*> found;
    for (const auto& opened : _openedWindows) {
        const auto unique = _isUniqueMap.find(opened->group);
        if ((!group || *group == opened->group) && unique != _isUniqueMap.end() && unique->second)
            found.push_back(opened->window);
    }
    return found;
}

std::vector<Window*> WindowManager::OpenedIn(const std::string& group) const {
    std::vector<Window*> windows;
    for (const auto& opened : _openedWindows)
        if (opened->group == group) windows.push_back(opened->window);
    return windows;
}

int WindowManager::OrderOffset(const std::string& group) const {
    const auto place = std::find(_groupHierarchy.begin(), _groupHierarchy.end(), group);
    // Three groups get 100, 200 and 300, and one that isn't listed gets 0. The step leaves a group
    // room for 100 windows before it reaches the next.
    return group.empty() || place == _groupHierarchy.end() ? 0
                                                           : int(place - _groupHierarchy.begin()) * 100 + 100;
}

} // namespace Purrfold
