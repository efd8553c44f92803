// The player writes to support: an address, a topic, a few words, and what may go along with them.
#pragma once

#include "device/support/BugReport.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

// In the order of the window's list.
enum class SupportTopic { Purchase, Progress, Idea, Bug };

class BugReportWindow final : public Popup<BugReportWindow> {
public:
    static constexpr const char* Id = "BugReportWindow";
    struct Args {
        SupportTopic topic = SupportTopic::Purchase;
        std::string message{};
        bool attachSave = false, attachScreenshot = false;
        bool canAttach = true; // the player decides
    };
    BugReportWindow() { SetTiming({.appear = 0.75f, .disappear = 0.5f, .shrinking = Ease::InBack}); }
    void SetArgs(const Args& args);
    void OnStarted() override;
    void TurnAway() override; // not from something written

private:
    void Validate();
    void CountDown(); // until the next report may be sent
    Task<bool> Attach(BugReport& report);
    Task<> Send();
    void Tell(const std::string& text);
    void Thank(); // or, without a server, say where the report lies

    BugReport Write() const;
    bool IsOn(std::string_view toggle) const;
    Connection _second;
    bool _isSending = false, _isSent = false;
};

} // namespace Purrfold
