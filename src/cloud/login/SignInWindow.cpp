/*
 * Turns what the player types into answers for a login that waits. `AskForAccount` finds or opens
 * the window, and `Ask` leaves an open question in `_asked` and waits for it. `Submit` answers
 * that question, and closing the window answers it with nothing. Between two questions the window
 * stays open but takes no input, until the login succeeds or the next `Ask` brings the reason of
 * the refusal.
 */
#include "cloud/login/SignInWindow.h"

#include "data/formats/CatalogueLookups.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "framework/windows/WindowManager.h"

namespace Purrfold {

namespace {

TextField& AccountField(const Object& window, const char* name) {
    return window.NeedChild("Window/Body/" + std::string(name)).Need<TextField>();
}

} // namespace

void SignInWindow::SetArgs(const Args&) {
    for (const char* field : {"Name", "Password"}) {
        Life() += AccountField(Owner(), field).changed.Connect([this](const std::string&) { Validate(); });
        Life() += AccountField(Owner(), field).submitted.Connect([this](const std::string&) { Submit(); });
    }
    OnClick("Window/Buttons/SignIn", [this] { Submit(); });
    // A successful login closes the window from here; `Submit` itself never does.
    Life() += Service<ISocialLogin>().loggedInChanged.Connect([this](bool isLoggedIn) {
        if (isLoggedIn) CloseWith(DialogButtonType::Ok);
    });
    Validate();
}

Task<SignInWindow::Answer> SignInWindow::Ask(std::string reason) {
    // The local copy stays usable for waiting after `Submit` has emptied `_asked`.
    const TaskSource<Answer> asked = _asked.emplace();
    SetText("Window/Body/Problem", reason.empty() ? "" : Translate("sign_in_" + reason));
    Validate();
    // Closing and destroying both count as giving up, so that whoever waits is not left waiting
    // forever.
    const auto leaving = [asked](const WindowResult&) { asked.Complete(std::nullopt); };
    const Connection closing = CloseWindowStream().Subscribe(leaving);
    const Connection ending = DestroyWindowStream().Subscribe(leaving);
    co_return co_await asked;
}

void SignInWindow::Validate() {
    const bool isWritten =
        !AccountField(Owner(), "Name").Text().empty() && !AccountField(Owner(), "Password").Text().empty();
    // After a submit `_asked` is empty, so the button stays off until the next question, even with
    // both fields filled.
    Owner().NeedChild("Window/Buttons/SignIn").Need<Button>().SetInteractable(isWritten && _asked);
}

void SignInWindow::Submit() {
    Answer answer{{AccountField(Owner(), "Name").Text(), AccountField(Owner(), "Password").Text()}};
    // Checked again here, because submitting from a text field doesn't pass through the button.
    if (!_asked || answer->name.empty() || answer->password.empty()) return;
    // The question is taken out before it is answered, so a second submit can't answer it twice,
    // and a new `Ask` that follows finds the place free.
    const TaskSource<Answer> asked = *std::exchange(_asked, std::nullopt);
    SetText("Window/Body/Problem", Translate("sign_in_waiting"));
    Validate();
    asked.Complete(std::move(answer));
}

Task<SignInWindow::Answer> AskForAccount(std::string reason) {
    auto& windows = Service<IWindowManager>();
    auto* window = dynamic_cast<SignInWindow*>(windows.GetWindow(SignInWindow::Id));
    // He closed it while the server was thinking.
    if (!window && !reason.empty()) co_return std::nullopt;
    if (!window) window = windows.Show<SignInWindow>();
    if (!window) co_return std::nullopt;
    co_return co_await window->Ask(std::move(reason));
}

} // namespace Purrfold
