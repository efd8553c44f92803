/*
 * Shows hints page by page in one window, and runs the callers' actions after the last page.
 * ShowHint finds the open window or shows a new one and hands the pages to Add, which queues them.
 * Each page starts a new wait in LetRead, and Next does nothing until that wait is over.
 */
#include "ui/windows/HintWindow.h"

#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"

namespace Purrfold {

void HintWindow::OnStarted() {
    OnClick("Bubble/Next", [this] { Next(); });
}

void HintWindow::Add(const std::vector<HintData>& hints, std::function<void()> onComplete) {
    // Compared only with the page on show and those still waiting: a page already turned can be
    // told again.
    for (const HintData& hint : hints)
        if (hint != _currentHint && std::ranges::find(_hints, hint) == _hints.end()) _hints.push_back(hint);
    if (onComplete) _onCompleteActions.push_back(std::move(onComplete));
    // Only the very first pages start the show; later ones wait for Next. ShowNext needs a waiting
    // page, which is why ShowHint never passes an empty list.
    if (!_currentHint) ShowNext();
}

void HintWindow::ShowNext() {
    _currentHint = std::move(_hints.front());
    _hints.pop_front();
    const bool hasImage = _currentHint->image;
    Object& picture = Owner().NeedChild("Bubble/Picture");
    picture.SetActive(hasImage);
    picture.Need<Image>().SetSprite(_currentHint->image);
    // Without a picture the text gets its room as well: the margin shrinks from 230 to 36.
    Area::Of(Owner().NeedChild("Bubble/Text")).SetMargins(36, 34, hasImage ? 230.f : 36.f, 34);
    SetText("Bubble/Text", Translate(_currentHint->text));
    _reading = Spawn(LetRead());
}

Task<> HintWindow::LetRead() {
    constexpr RealSeconds toRead{3};
    Object& next = Owner().NeedChild("Bubble/Next");
    next.SetActive(_canTap = false);
    co_await NextFrame(); // nobody reads while a picture takes seconds
    co_await Wait(toRead);
    next.SetActive(_canTap = true);
}

void HintWindow::Next() {
    if (!_canTap || IsClosed()) return;
    if (!_hints.empty()) return ShowNext();
    // Closed first: what follows may have new hints, for a window of their own.
    const auto actions = std::move(_onCompleteActions);
    Close();
    for (const auto& action : actions)
        Guard(Id, action);
}

void ShowHint(const std::vector<HintData>& hints, std::function<void()> onComplete) {
    auto& windows = Service<IWindowManager>();
    if (hints.empty()) {
        if (onComplete) onComplete();
        return;
    }
    auto* window = dynamic_cast<HintWindow*>(windows.GetWindow(HintWindow::Id));
    // A closed window may still be found, but its Next no longer does anything, so a new one is
    // shown.
    if (!window || window->IsClosed()) window = windows.Show<HintWindow>();
    if (window)
        window->Add(hints, std::move(onComplete));
    else if (onComplete)
        onComplete(); // a level waits for it
}

} // namespace Purrfold
