/*
 * Runs the form in which a player writes to support. SetArgs fills it; from OnStarted on, edits of
 * the address or message and the ticks of a running pause lead to Validate, which decides whether
 * the send button works. A click gathers the fields into a BugReport, adds the attachments that
 * can be made and sends it. Success starts a pause of 60 seconds, which LastReport keeps beyond
 * the life of one window, and swaps the form for a thank-you.
 */
#include "device/support/BugReportWindow.h"

#include "device/support/SupportDesk.h"
#include "device/support/WebPage.h"

#include "data/catalogue/GameConfig.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "data/texts/TimeUtil.h"
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/TextField.h"
#include "framework/windows/ScreenLocker.h"
#include "framework/windows/WindowManager.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

constexpr const char* emailKey = "bug_report_email";
// The place in this list is the number that is sent, so it must keep the order of SupportTopic:
// Bug is 3 and picks ui_topic_bug.
constexpr const char* topics[] = {"ui_topic_purchase", "ui_topic_progress", "ui_topic_idea", "ui_topic_bug"};

// Of this run of the game.
struct LastReport {
    std::optional<double> sentAt; // real seconds
    // Rounded to whole seconds: 12.3 seconds after a report 47.7 are left, which gives 48. Zero
    // means that a report may go, also before the first one.
    int SecondsToWait() const {
        constexpr double pause = 60;
        const double now = Service<Clocks>().Real().value;
        return sentAt ? int(std::nearbyint(std::max(0.0, pause - (now - *sentAt)))) : 0;
    }
};

// However the sending ends, also when its window is gone.
struct BusyScreen {
    BusyScreen() { Service<IScreenLockerManager>().Lock(LockerType::BusyWait); }
    ~BusyScreen() { Service<IScreenLockerManager>().Unlock(LockerType::BusyWait); }
    // A copy would unlock a second time in its destructor.
    BusyScreen(const BusyScreen&) = delete;
    BusyScreen& operator=(const BusyScreen&) = delete;
};

TextField& FieldOf(const Object& window, std::string_view name) {
    return window.NeedChild("Window/Body/" + std::string(name)).Need<TextField>();
}

} // namespace

void BugReportWindow::SetArgs(const Args& args) {
    auto& topic = Owner().NeedChild("Window/Body/Topic").Need<DropDown>();
    std::vector<DropDown::Option> options;
    for (const char* key : topics)
        options.push_back({.text = Translate(key)});
    topic.SetOptions(std::move(options));
    topic.SetChosen(int(args.topic));
    FieldOf(Owner(), "Email").SetText(Service<Preferences>().GetText(emailKey));
    FieldOf(Owner(), "Message").SetText(args.message);
    for (const auto& [name, isOn] :
         {std::pair("Screenshot", args.attachScreenshot), std::pair("Save", args.attachSave)}) {
        auto& toggle = Owner().NeedChild("Window/Body/" + std::string(name) + "/Toggle").Need<Toggle>();
        toggle.SetOn(isOn);
        toggle.SetInteractable(args.canAttach);
    }
    // Connected after the texts are set, so filling them in does not validate; the first check
    // comes from CountDown in OnStarted.
    for (const char* field : {"Email", "Message"})
        Life() += FieldOf(Owner(), field).changed.Connect([this](const std::string&) { Validate(); });
    OnClick("Window/Buttons/Send", [this] {
        if (!_isSending) Run(Send());
    });
    OnClick("Window/Buttons/Help", [this] {
        ShowWebPage(GameConfig::Instance().FailedPurchaseFormUrl);
        Close();
    });
}

void BugReportWindow::OnStarted() {
    Popup::OnStarted();
    CountDown();
}

// Does nothing while an unsent message stands in the field; an address alone does not hold the
// window open.
void BugReportWindow::TurnAway() {
    if (_isSent || Write().message.empty()) Popup::TurnAway();
}

void BugReportWindow::CountDown() {
    const int left = Service<LastReport>().SecondsToWait();
    // Each tick sets up the next one; at zero an empty connection takes its place and the chain
    // ends.
    _second = left > 0 ? Service<Scheduler>().After(RealSeconds{1}, [this] { CountDown(); }) : Connection();
    SetText("Window/Buttons/Send/Text", left > 0 ? TimeUtil::Format(left) : Translate("ui_submit"));
    Validate();
}

void BugReportWindow::Validate() {
    const BugReport report = Write();
    const bool canSend = Service<LastReport>().SecondsToWait() == 0;
    const bool isBegun = !report.email.empty() || !report.message.empty();
    // While the pause runs nothing is called wrong, as the button shows the countdown. After it
    // the address is judged before the message, so one problem shows at a time: with a remembered
    // address and no text it is message_is_empty.
    const char* wrong = !canSend                         ? ""
                        : !HasEmailAddress(report.email) ? "wrong_email_format"
                        : report.message.empty()         ? "message_is_empty"
                                                         : "";
    Owner().NeedChild("Window/Buttons/Send").Need<Button>().SetInteractable(canSend && !*wrong);
    // An untouched form keeps the button off without a complaint. This also wipes the reason of a
    // failed sending at the next edit.
    Tell(*wrong && isBegun ? Translate(wrong) : "");
}

void BugReportWindow::Tell(const std::string& text) {
    SetText("Window/Body/Problem", text);
}

bool BugReportWindow::IsOn(std::string_view toggle) const {
    return Owner().NeedChild("Window/Body/" + std::string(toggle) + "/Toggle").Need<Toggle>().IsOn();
}

BugReport BugReportWindow::Write() const {
    return {.email = FieldOf(Owner(), "Email").Text(),
            .message = FieldOf(Owner(), "Message").Text(),
            .topic = Owner().NeedChild("Window/Body/Topic").Need<DropDown>().Chosen()};
}

// False: the player would rather not send it without them.
Task<bool> BugReportWindow::Attach(BugReport& report) {
    std::string missing;
    // A failed attachment only adds a line to the question below; its string stays empty and the
    // report can go without it.
    const auto take = [&](std::string& to, Purrfold::Result<std::string> made, const char* problem) {
        if (made)
            to = std::move(*made);
        else
            missing += Translate(problem) + "\n";
    };
    if (IsOn("Screenshot")) {
        Owner().SetActive(false); // the picture is of the game, not of this window
        take(report.snapshot, MakeSnapshot(), "ui_bug_no_picture");
        Owner().SetActive(true);
    }
    if (IsOn("Save")) take(report.archive, MakeSaveArchive(), "ui_bug_no_save");
    if (missing.empty()) co_return true;
    LogError("Failed to prepare Bug Report.");
    ShowOptions above;
    above.overlap = true;
    auto* question =
        Service<IWindowManager>().Show<MessageWindow>({.title = Translate("ui_bug_report"),
                                                       .text = missing + Translate("ui_bug_without"),
                                                       .yes = Translate("ui_submit"),
                                                       .no = Translate("ui_cancel")},
                                                      above);
    // Only Yes sends the report; a question that could not be shown counts as a refusal.
    co_return question&& co_await question->Closed() == DialogButtonType::Yes;
}

Task<> BugReportWindow::Send() {
    _isSending = true;
    BugReport report = Write();
    const bool isReady = co_await Attach(report);
    if (isReady) {
        const BusyScreen busy;
        // Copied out first, since the report is moved away on the next line and the address is
        // remembered only after success.
        const std::string email = report.email;
        auto sending = SendBugReport(std::move(report));
        const Purrfold::Result<Done> sent = co_await sending;
        if (sent) {
            Service<Preferences>().Set(emailKey, email);
            Service<LastReport>().sentAt = Service<Clocks>().Real().value;
        } else {
            Tell(TextTemplate::Tpl(Translate("ui_bug_failed"), {{"reason", sent.Reason()}}));
        }
    }
    _isSending = false;
    // The button works only at zero wait, so a wait now means that this report went through. After
    // a failure or a cancelled question it is still zero, and the form stays open with its text.
    if (Service<LastReport>().SecondsToWait() == 0) co_return; // the player may try again
    Thank();
    if (LocalSupport::IsUsed()) co_return; // there is something to read
    co_await Wait(RealSeconds{2});
    Close();
}

void BugReportWindow::Thank() {
    // Lets TurnAway close the window, as the message still stands in the hidden field.
    _isSent = true;
    for (const char* written : {"Window/Body", "Window/Buttons"})
        Owner().NeedChild(written).SetActive(false);
    const bool isKept = LocalSupport::IsUsed();
    Owner().NeedChild(isKept ? "Window/Kept" : "Window/Sent").SetActive(true);
    if (isKept)
        SetText("Window/Kept/Text",
                TextTemplate::Tpl(Translate("ui_bug_kept"),
                                  {{"folder", Service<LocalSupport>().Latest().string()}}));
}

} // namespace Purrfold
