// What a scene shows by itself: windows at its start, one after another, and short lines of text.
#pragma once

#include "engine/scene/Component.h"
#include "ui/windows/CommonWindow.h"

#include <array>
#include <deque>
#include <functional>
#include <set>

namespace Purrfold {

class Label;

class UIManager final : public Component {
public:
    static UIManager* Find(); // of the present scene; none before its interface is there

    // By a window of either kind; those that only pass above it don't count.
    static bool IsBoardCovered();
    // Not even such a one, and no journey is under way: something may come by itself.
    static bool IsNothingOpen();

    // ---- Start windows: of each type one at a time. An opener shows a window and gives it back, or nullptr
    // when it has nothing to show. With a name it is queued only once while the game runs.
    using Opener = std::function<CommonWindow*()>;
    void QueueWindow(CommonWindowType type, Opener opener, const std::string& name = {});
    // Next, and at once: the window on screen is closed for it.
    Task<> OpenWindow(CommonWindowType type, Opener opener, std::string name = {});
    // The player turned to the board.
    void CloseWindows();

    // ---- Lines of text. `text` is a translation key, or a text with its values filled in.
    // A negative time: until another one ends.
    void ShowAlert(const std::string& text, float seconds = 3, std::function<void()> callback = {});

    void OnUpdate() override;

private:
    enum class Place { End, Next };
    bool Enqueue(CommonWindowType type, Opener opener, const std::string& name, Place place);
    void RunFirst(CommonWindowType type);
    void OnStartWindowClosed(CommonWindowType type);

    std::array<std::deque<Opener>, CommonWindowTypes> _startWindowOpeners;
    std::array<Connection, CommonWindowTypes> _closing;
};

} // namespace Purrfold
