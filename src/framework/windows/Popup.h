// The base of all popups: typed arguments, a typed result, and one movement for opening and closing.
//
// A popup's template (see content/Prefabs/Common/Popup.xml) has a child "Window", which grows and fades, and
// a child "Shade", which darkens what lies behind.
#pragma once

#include "framework/windows/PopupMotion.h"
#include "framework/windows/Window.h"

#include <stdexcept>

namespace Purrfold {

struct NoArgs {};

// Opens and closes with the common movement.
class AnimatedWindow : public Window {
public:
    void OnStarted() override { _motion.Prepare(Owner()); }
    void Activate(Immediately immediately) override;
    void Deactivate(Immediately immediately) override;
    void TurnAway() override; // the same as its cross; without one it stays

protected:
    // The cross in the corner of the standard popup, and what lies beside the window.
    void ConnectClosing();
    void PressCross(std::string_view path);
    // For a window's constructor: another tempo, and whether it vanishes at once when many are closed
    // together.
    void SetTiming(const PopupTiming& timing) { _motion.timing = timing; }
    void SetVanishes() { _vanishes = true; }
    AlphaGroup* Panel() const { return _motion.Panel(); }
    // Connects a button below the window by its path; a missing one is logged.
    void OnClick(std::string_view path, std::function<void()> action);

private:
    PopupMotion _motion;
    bool _vanishes = false;
};

template <class Derived, class ResultType = DialogButtonType> class Popup : public AnimatedWindow {
public:
    using ResultValue = ResultType;

    void AcceptArgs(const std::any& args) final {
        using Args = typename Derived::Args;
        const Args* given = std::any_cast<Args>(&args);
        if (!given)
            throw std::invalid_argument(std::string(Derived::Id) +
                                        " was opened with arguments of another kind");
        static_cast<Derived&>(*this).SetArgs(*given);
        ConnectClosing();
    }
    // Waits for the end, also when the window is destroyed without a word.
    Task<ResultType> Closed() {
        const TaskSource<ResultType> ended;
        const auto tell = [ended](const WindowResult& result) {
            ended.Complete(result.ValueOr(ResultType{}));
        };
        if (IsClosed())
            ended.Complete(std::any_cast<ResultType>(Result().has_value() ? Result() : ResultType{}));
        const Connection closing = CloseWindowStream().Subscribe(tell);
        const Connection ending = DestroyWindowStream().Subscribe(tell);
        co_return co_await ended;
    }

protected:
    void CloseWith(ResultType result) {
        SetResult(std::move(result));
        Close();
    }
};

} // namespace Purrfold
