/*
 * Runs the season's window: the left half shows the season, its pass and the quest in play, the
 * right half the road of quests. SetArgs starts Open, which first claims the quests that have
 * finished and then initialises both halves, so they draw the state after those claims. From then
 * on WorldQuests signals drive the updates: finished leads to another round of claims, and the
 * quest section on the left redraws itself. Both halves share the SeasonState from the arguments.
 */
#include "liveops/season/SeasonWindow.h"

#include "data/catalogue/EventData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "engine/templates/ComponentRegistry.h"
#include "engine/ui/Button.h"
#include "framework/windows/WindowManager.h"
#include "liveops/season/SeasonBoosters.h"
#include "liveops/season/SeasonPass.h"
#include "liveops/season/SeasonReports.h"
#include "liveops/season/SeasonRoad.h"
#include "quests/AimCounting.h"
#include "quests/QuestEnding.h"
#include "quests/WorldQuests.h"
#include "screens/quests/QuestDialog.h"
#include "state/events/SeasonStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/time/CountDown.h"
#include "ui/widgets/CommonProgressBar.h"

namespace Purrfold {

// ---- The window

void SeasonWindow::SetArgs(const Args& args) {
    if (!args.season || !args.season->Proto())
        throw std::invalid_argument("SeasonWindow was opened without a season");
    _args = args;
    SetText("Window/Title/Text", SeasonPass::TitleOf(*args.season->Proto()));
    // A window without a cross is allowed, hence Child and the null check; no report is sent by
    // this route then.
    if (Object* cross = Owner().NeedChild("Window").Child("Close"))
        Life() += cross->Need<Button>().clicked.Connect([this] { Report(); });
    Run(Open());
}

Task<> SeasonWindow::Open() {
    co_await CompleteFinished();
    Owner().NeedChild("Window/Body/Left").Need<SeasonWindowLeft>().Init(_args.season);
    Owner().NeedChild("Window/Body/Right").Need<SeasonWindowRight>().Init(_args.season);
    // Cats go on working meanwhile.
    Life() += WorldQuests::Instance().finished.Connect([this](const auto&) { Run(CompleteSoon()); });
}

Task<> SeasonWindow::CompleteSoon() {
    co_await NextFrame(); // whoever finishes a quest has more to do
    co_await CompleteFinished();
}

// Looking at a finished quest completes it: from then on it pays.
Task<> SeasonWindow::CompleteFinished() {
    // The loop runs over a copy, because the season's list may change while a claim is awaited. An
    // entry without a Proto is passed over, and so is one that is not FINISHED.
    for (const QuestPointer& quest : std::vector(_args.season->Quests))
        if (quest->Proto && quest->Status == QuestStatus::FINISHED) co_await QuestEnding::Claim(quest);
}

void SeasonWindow::OnFocus(bool hasFocus) {
    if (hasFocus) _stay.Begin();
}

// The seconds come from _stay, which OnFocus begins, and "close" names the cross as the way out.
void SeasonWindow::Report() {
    SeasonReports::Seen(_args.season->Name, {_args.isAuto, "close", _stay.Seconds()});
}

// ---- Left

void SeasonWindowLeft::Init(std::shared_ptr<SeasonState> season) {
    _season = std::move(season);
    const SeasonData& data = *_season->Proto();
    Owner().NeedChild("Frame/Scene").Need<Image>().SetSprite(data.WindowImage);
    Owner().NeedChild("Picture").Need<Image>().SetSprite(data.IntroImage);
    // The callback captures nothing and needs just the static Id, so it does not depend on this
    // object.
    Owner().NeedChild("Time/Text").Need<CountDown>().StartCount(data.EndDate, [] {
        Service<IWindowManager>().CloseAll({SeasonWindow::Id});
    });
    Life() += Owner().NeedChild("Pass").Need<Button>().clicked.Connect([this] {
        // Whether a purchase is allowed is asked at the tap, not when the window is drawn, as the
        // answer may differ by then.
        if (MayPurchase()) SeasonPass::OpenShowcase(_season);
    });
    Life() += _season->SubscribedEvent.Connect([this](SeasonSubscriptionType type) { UpdateView(type); });
    // The handler above covers later changes of the pass; the first drawing needs this call.
    UpdateView(_season->SeasonSubsType());
    Owner().NeedChild("Quest").Need<SeasonWindowLeftQuestSection>().Init(_season);
}

void SeasonWindowLeft::UpdateView(SeasonSubscriptionType current) {
    using enum SeasonSubscriptionType;
    const SeasonData& data = *_season->Proto();
    // The tape tells the discount on the next pass up: on GOLD for a player without a pass, on
    // PLATINUM for an owner of gold. With platinum nothing is left to buy, and 0 keeps the tape
    // hidden.
    const int percent =
        current == PLATINUM ? 0 : SeasonPass::DiscountOn(current == NONE ? GOLD : PLATINUM, data);
    Owner().NeedChild("Owned").SetActive(current == PLATINUM);
    Object& pass = Owner().NeedChild("Pass");
    pass.SetActive(current != PLATINUM);
    SetText(pass, "Text", Translate(current == NONE ? "season_sub_activate" : "season_sub_upgrade"));
    pass.NeedChild("Tape").SetActive(percent > 0);
    SetText(pass, "Tape/Text", SeasonPass::Discount(percent));
    Owner().NeedChild("Flag").Need<SeasonSubscriptionFlag>().UpdateView(current, NONE);
}

void SeasonWindowLeftQuestSection::Init(std::shared_ptr<SeasonState> season) {
    _season = std::move(season);
    auto& quests = WorldQuests::Instance();
    // Draw reads the whole state again, so these handlers need not look at which quest the signal
    // is about.
    Life() += quests.activated.Connect([this](const auto&) { Draw(); });
    Life() += quests.finished.Connect([this](const auto&) { Draw(); });
    Life() += quests.completed.Connect([this](const auto&) { Draw(); });
    Life() += quests.aimAdvanced.Connect([this](const auto&, const auto&) { Draw(); });
    Life() += Owner().NeedChild("Skip").Need<Button>().clicked.Connect([this] { Skip(); });
    Draw();
}

// It goes on when the window is gone.
void SeasonWindowLeftQuestSection::Skip() {
    if (_season->Quests.empty()) return;
    // The quest travels as a parameter and not as a capture: a parameter is stored in the
    // coroutine's own frame, while captures would be gone with the lambda once Skip returns.
    const auto skip = [](QuestPointer quest) -> Task<> { co_await ClaimOrSkip(std::move(quest)); };
    Spawn(skip(_season->Quests.front())).Release();
    // With a pass the next quest is there at once: a second tap was not meant for it.
    constexpr RealSeconds toLookUp{1.5};
    auto& button = Owner().NeedChild("Skip").Need<Button>();
    // The button is locked at once and freed by the scheduler after 1.5 seconds, however far the
    // claim or skip has come by then.
    button.SetInteractable(false);
    _lookingUp = Service<Scheduler>().After(toLookUp, [&button] { button.SetInteractable(true); });
}

// There are three cases. If this season is the current one and its first quest has a Proto, that
// quest is drawn. If it is not the current one, the pause text names the CatPower it wants.
// Otherwise the section waits for the next quest, as it does for a current season whose Quests are
// empty.
void SeasonWindowLeftQuestSection::Draw() {
    const bool isPlayed = Player().SeasonStates->GetCurrent() == _season;
    const bool isRunning = isPlayed && !_season->Quests.empty() && _season->Quests.front()->Proto;
    Owner().NeedChild("Progress").SetActive(isRunning);
    Owner().NeedChild("Skip").SetActive(isRunning);
    // Hidden in advance for all three cases; DrawWaiting is the one that turns it on again.
    Owner().NeedChild("Timer").SetActive(false);
    if (isRunning)
        DrawQuest(*_season->Quests.front());
    else if (!isPlayed)
        ShowText(Translate("season_paused"),
                 TextTemplate::Tpl(Translate(_season->Name + "_not_available"),
                                   {{"count", std::to_string(_season->Proto()->CatPower)}}));
    else
        DrawWaiting();
}

void SeasonWindowLeftQuestSection::DrawQuest(const QuestState& quest) {
    ShowText(Translate(quest.Proto->Title), Translate(quest.Proto->Description));
    const QuestAimState& aim = AimCounting::ShownAim(quest);
    auto& bar = Owner().NeedChild("Progress").Need<CommonProgressBar>();
    bar.SetTotalValue(AimCounting::GetTarget(aim));
    bar.SetCurrentValue(AimCounting::GetCount(aim));
    Object& skip = Owner().NeedChild("Skip");
    // This overrides what Draw has just set: a FINISHED quest, or one that CanSkip refuses, keeps
    // its bar but loses the button.
    skip.SetActive(quest.Status == QuestStatus::ACTIVE && quest.Proto->CanSkip());
    SetText(skip, "Text", Translate("skip") + StuffViewer::PrintMoney(quest.Proto->SkipCost));
}

void SeasonWindowLeftQuestSection::DrawWaiting() {
    const SeasonQuestData* next = _season->GetNext();
    // With no quest left the title is emptied, and the timer stays hidden as Draw left it.
    if (!next) return ShowText({}, Translate("ui_season_quests_done"));
    ShowText(Translate(next->Quest->Title), Translate(next->Quest->Description));
    Owner().NeedChild("Timer").SetActive(true);
    SetText("Timer/Title", Translate(_season->Name + "_subscription_title"));
    Owner().NeedChild("Timer/Text").Need<CountDown>().StartCount(next->StartDate);
}

void SeasonWindowLeftQuestSection::ShowText(const std::string& title, const std::string& text) {
    SetText("Title", title);
    SetText("Description", text);
}

// SeasonWindowRight, which Open needs as well, is registered by AddSeasonRoad.
void AddSeasonWindow(ComponentRegistry& registry) {
    registry.Add<SeasonWindowLeft>("SeasonWindowLeft");
    registry.Add<SeasonWindowLeftQuestSection>("SeasonWindowLeftQuestSection");
}

} // namespace Purrfold
