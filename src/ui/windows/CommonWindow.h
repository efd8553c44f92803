// A window that belongs to what happens in its scene: the result of a level, the question before a sale. One
// of each type shows at a time: a new one sends the others of its type away.
//
//     auto& window = Service<Templates>().Make<SellConfirmWindow>("Windows/SellConfirm");
//
// It stands in the scene from the moment it is made, without the window manager's groups and identifiers; use
// a `Popup` for whatever is opened by others. It moves like one.
#pragma once

#include "engine/base/Signal.h"
#include "engine/scene/Component.h"
#include "framework/windows/PopupMotion.h"

namespace Purrfold {

enum class CommonWindowType { INTERFACES, WINDOWS, WINDOWS_OVER_WINDOWS, WARNINGS, EXTRA };
constexpr int CommonWindowTypes = 5;
// Hide it, destroy it, or leave it where it is.
enum class CloseAction { CLOSE = 1, DESTROY, INDESTRUCTABLE };

const std::vector<std::pair<std::string_view, CommonWindowType>>& WordsOf(CommonWindowType);
const std::vector<std::pair<std::string_view, CloseAction>>& WordsOf(CloseAction);

class CommonWindow : public Component {
public:
    CommonWindowType WindowType = CommonWindowType::WINDOWS;
    CloseAction closeAction = CloseAction::DESTROY;

    // Once for each closing, also when the window was left where it is: nobody waits for ever.
    Signal<CommonWindow&> OnClosed;

    bool Closed() const { return _isClosed; }
    bool IsClosing() const { return _closeTask && !_closeTask->IsFinished(); }
    // Closing twice is one closing.
    TaskSource<> CloseMe();
    // All of a type but this one, or all.
    static Task<> CloseOthers(CommonWindowType type, const CommonWindow* butNot = nullptr);
    static std::vector<CommonWindow*> Open();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStarted() override;

private:
    void ConnectClosing(std::string_view button);
    void ResolveClose();

    PopupMotion _motion;
    double _openedAt = 0;
    bool _isClosed = false;
    std::optional<TaskSource<>> _closeTask;
};

} // namespace Purrfold
