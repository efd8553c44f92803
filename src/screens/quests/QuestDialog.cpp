/*
 * Runs the life that windows for a single quest share: it flies them in from a given point,
 * redraws them when the quest moves on, and ends them through a claim, a paid skip or a plain
 * close. SetArgs stores the quest and ties the signals to the component's life, so it has to come
 * before drawing or pressing. Press starts a detached task that may outlive the window and looks
 * for it again afterwards. The ways of ending lead to Report, which logs the first reason it is
 * given, so callers report before they close.
 */
#include "screens/quests/QuestDialog.h"

#include "data/catalogue/QuestData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/texts/TranslateManager.h"
#include "engine/templates/Templates.h"
#include "engine/time/Clocks.h"
#include "engine/ui/Button.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"
#include "level/LevelScreens.h"
#include "quests/AimCounting.h"
#include "quests/QuestEnding.h"
#include "quests/WorldQuests.h"
#include "screens/quests/ReceivedMark.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/widgets/QuestHelper.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

constexpr float flightSeconds = 0.5f;

void TellThatTimeIsOver() {
    Service<LevelScreens>().ShowAlert("quest_time_over");
}

} // namespace

// The pointer is taken by value because this is a coroutine: a reference could dangle once it
// waits.
Task<std::optional<DlgQuestExitType>> ClaimOrSkip(QuestPointer quest) {
    using QuestEnding::Skip;
    const bool isLate = QuestEnding::IsTooLateToSkip(*quest); // it is told below
    if (quest->Status == QuestStatus::ACTIVE && quest->Proto->CanSkip() && !isLate) {
        Message question{.title = Translate(quest->Proto->Title),
                         .text = Translate("quest_skip_text"),
                         .yes = Translate("skip"),
                         .no = {},
                         .figure = "cat/tuxedo"};
        const ServerTime until = QuestEnding::SkipsUntil(*quest);
        // A refused payment gives nullopt, which leaves the quest's window open.
        if (!co_await AgreesToPay(quest->Proto->SkipCost, std::move(question), until)) co_return std::nullopt;
    }
    // It may have been finished while the question stood open: then it costs nothing.
    if (quest->Status == QuestStatus::FINISHED) {
        if (co_await QuestEnding::Claim(quest)) co_return DlgQuestExitType::Complete;
        TellThatTimeIsOver();
        co_return std::nullopt;
    }
    // Only Skipped gives a way of leaving. The other answers end in nullopt, and NotForSale does
    // so without a word.
    switch (co_await QuestEnding::SkipQuest(quest)) {
    case Skip::Skipped:
        co_return DlgQuestExitType::Skip;
    case Skip::SpendingIsOff:
        ShowRefusal(SaleAnswer::GemsLocked, quest->Proto->SkipCost);
        break;
    case Skip::NotEnoughMoney:
        ShowRefusal(SaleAnswer::MoneyMissing, quest->Proto->SkipCost);
        break;
    case Skip::TooLate:
        TellThatTimeIsOver();
        break;
    case Skip::NotForSale:
        break;
    }
    co_return std::nullopt;
}

void QuestDialog::SetArgs(const Args& args) {
    _quest = args.quest;
    // Kept because Report picks its log event by the status at opening, even if the quest finishes
    // while the window is open.
    _statusAtOpening = _quest->Status;
    _start = args.start;
    CountTimeAnew();
    OnClick("Shade", [this] { Leave(DlgQuestExitType::Outside); });
    // A close that already has a reason, as from Leave, keeps it: Report ignores this later call.
    Life() += CloseWindowStream().Subscribe([this](const WindowResult&) { Report(DlgQuestExitType::Close); });
    auto& quests = WorldQuests::Instance();
    Life() += quests.aimAdvanced.Connect([this](const QuestPointer& quest, const QuestAimState&) {
        if (quest == _quest) Draw();
    });
    Life() += quests.finished.Connect([this](const QuestPointer& quest) {
        if (quest != _quest) return;
        if (quest->Proto->IsAutoComplete) return Leave(DlgQuestExitType::Close);
        Draw();
        ShowWhatHasCome();
    });
    // ShowWhatHasCome does nothing until the window is active, so a quest that was finished before
    // opening gets its mark through this.
    Life() += ActivatableStateChangesStream().Subscribe([this](ActivatableState) { ShowWhatHasCome(); });
    Draw();
}

// ---- What is seen

StuffList QuestDialog::Rewards() const {
    // A copy, because rewards that fail their check are erased from it.
    StuffList rewards = Quest().Proto->RewardsAsStuff;
    RewardOptions whenPaid;
    if (Quest().RewardCharged) whenPaid.CountedSince = Quest().Name; // a quest counts itself once it has paid
    std::erase_if(rewards, [&](const auto& stuff) { return !stuff->Check(&whenPaid); });
    return rewards;
}

void QuestDialog::ShowAim(std::string_view countPath, std::string_view targetPath) {
    constexpr Color missing = Color::FromBytes(214, 84, 60), target = Color::FromBytes(110, 68, 48),
                    reached = Color::FromBytes(84, 150, 40);
    const QuestAimState& aim = AimCounting::ShownAim(*_quest);
    // The count is capped, so 12 of 10 shows as 10/10.
    const int wanted = AimCounting::GetTarget(aim), count = std::min(AimCounting::GetCount(aim), wanted);
    // A finished quest is coloured as reached whatever its count says.
    const bool isReached = count >= wanted || _quest->Status == QuestStatus::FINISHED;
    SetText(countPath, std::to_string(count));
    SetText(targetPath, "/" + std::to_string(wanted));
    Owner().NeedChild(countPath).Need<Label>().SetColor(isReached ? reached : missing);
    Owner().NeedChild(targetPath).Need<Label>().SetColor(isReached ? reached : target);
}

void QuestDialog::ShowButton(float contentHeight) {
    Object& button = Owner().NeedChild("Window/Buttons/Action");
    const bool isFinished = _quest->Status == QuestStatus::FINISHED, canSkip = _quest->Proto->CanSkip();
    const bool isShown = isFinished || canSkip;
    button.SetActive(isShown);
    // The lower margin makes room for the button: a content of 306 gives 66 + 306 + 118 = 490 with
    // it and 66 + 306 + 40 = 412 without.
    const float side = 44, top = 66, bottom = isShown ? 118 : 40;
    Area::Of(Owner().NeedChild("Window/Body")).SetMargins(side, bottom, side, top);
    Area::Of(Owner().NeedChild("Window")).SetSize(Axis::Y, top + contentHeight + bottom);
    auto& texts = Service<ITranslateManager>();
    SetText(button, "Text",
            isFinished ? texts.Get(_quest->RewardCharged ? "win_great" : "win_get_reward")
                       : texts.Get("skip") + StuffViewer::PrintMoney(_quest->Proto->SkipCost));
    button.Need<Image>().SetSprite(isFinished ? "ui_button_green" : "ui_button_blue");
    button.Need<QuestHelper>().name = _quest->Name;
}

// ---- What is done

void QuestDialog::Press() {
    // Further presses are swallowed until the task is back. It clears the flag even when nothing
    // came of it, so that the player can try again.
    if (std::exchange(_isPaying, true)) return;
    // Paying and claiming go on when the window is gone.
    const auto press = [](Ref<QuestDialog> window, QuestPointer quest) -> Task<> {
        const auto exit = co_await ClaimOrSkip(quest);
        if (!window) co_return;
        window->_isPaying = false;
        if (exit) window->LeaveWithGoods(*exit);
    };
    // Window and quest are parameters, not captures: a coroutine keeps its parameters in its own
    // frame, while captures would die with the lambda when Press returns.
    Spawn(press(*this, _quest)).Release();
}

// Goods that come only now are seen for a moment.
void QuestDialog::LeaveWithGoods(DlgQuestExitType how) {
    // A skip, a main quest, or goods that already bear their mark need no pause and leave at once.
    const bool comeNow = how == DlgQuestExitType::Complete && !_quest->Proto->IsMain && !_isReceivedShown;
    Object* goods = comeNow ? Goods() : nullptr;
    if (!goods) return Leave(how);
    // Reported before the pause, so that the 0.9 seconds are not counted and the later close
    // cannot give another reason.
    Report(how);
    // Set again to keep the button dead until the window closes.
    _isPaying = true;
    ShowReceived(*goods);
    _leaving = Service<Scheduler>().After(RealSeconds{0.9}, [this] { Close(); });
}

void QuestDialog::Leave(DlgQuestExitType how) {
    Report(how);
    Close();
}

// Most goods come as soon as the quest is finished: the player sees that they are his.
void QuestDialog::ShowWhatHasCome() {
    if (State() != ActivatableState::Active || _quest->Status != QuestStatus::FINISHED) return;
    // Goods that are not yet paid out get no mark here; LeaveWithGoods shows it after a claim.
    if (!_quest->RewardCharged || _isReceivedShown) return;
    if (Object* goods = Goods()) ShowReceived(*goods);
}

void QuestDialog::ShowReceived(Object& goods) {
    _isReceivedShown = true;
    Object& check = Service<Templates>().Instantiate("Quests/Check", &Panel()->Owner());
    // Goods 80 high with their right edge at 200 and centre at 50 put the mark at 200 - 10 = 190
    // and 50 + 20 = 70.
    const Rect place = Area::Of(goods).Outer();
    // Numbers stand at the lower corner.
    check.SetWorldPosition({place.Right() - place.height / 8, place.Center().y + place.height / 4});
    StampCheck(check, goods, 0);
}

void QuestDialog::CountTimeAnew() {
    _stay.Begin();
}

void QuestDialog::Report(DlgQuestExitType how) {
    if (std::exchange(_isReported, true)) return;
    auto& log = Service<IGameLogging>();
    const int seconds = _stay.Seconds();
    // Any other status at opening writes nothing.
    if (_statusAtOpening == QuestStatus::ACTIVE) log.DlgQuestActive(_quest->Name, how, seconds);
    if (_statusAtOpening == QuestStatus::FINISHED) log.DlgQuestComplete(_quest->Name, how, seconds);
}

void QuestDialog::OnDestroyed() {
    // The last resort for a window destroyed without a reason. The quest is still null if SetArgs
    // never ran.
    if (_quest) Report(DlgQuestExitType::Unknown);
    Popup::OnDestroyed();
}

// ---- Coming and going

void QuestDialog::Activate(Immediately immediately) {
    Popup::Activate(immediately);
    Object& panel = Panel()->Owner();
    // When it comes back from behind another window, it is where it has flown to.
    Area& area = Area::Of(panel);
    // Read once, at the first activation: later the panel may stand at the start point or on its
    // way there.
    if (!_home) _home = area.AnchoredPosition();
    // The old flight has to stop first, or it would go on moving the panel against the new one.
    _flight.Kill();
    area.SetAnchoredPosition(*_home);
    // The world position of home can be read only now, after the panel is back in its place and
    // before it is moved to the start.
    const Vec2 home = panel.WorldPosition();
    panel.SetWorldPosition(_start);
    _flight = Tween::MoveWorld(panel, home, flightSeconds).With(Ease::OutQuad);
}

void QuestDialog::Deactivate(Immediately immediately) {
    Popup::Deactivate(immediately);
    // An immediate leave stops the flight and starts none back.
    _flight.Kill();
    if (immediately == Immediately::No)
        _flight = Tween::MoveWorld(Panel()->Owner(), _start, flightSeconds).With(Ease::InQuad);
}

} // namespace Purrfold
