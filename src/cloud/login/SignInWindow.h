// Asks the player for his account. It stays open while the server thinks, and tells why it said no.
#pragma once

#include "cloud/login/AccountNetwork.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

class SignInWindow final : public Popup<SignInWindow> {
public:
    static constexpr const char* Id = "SignInWindow";
    using Args = NoArgs;
    void SetArgs(const Args&);

    // What the player enters next; nothing when he closes the window.
    using Answer = std::optional<AccountNetwork::Credentials>;
    Task<Answer> Ask(std::string reason);

private:
    void Validate();
    void Submit();

    std::optional<TaskSource<Answer>> _asked;
};

// Opens the window, or asks again in the one that is open.
Task<SignInWindow::Answer> AskForAccount(std::string reason);

} // namespace Purrfold
