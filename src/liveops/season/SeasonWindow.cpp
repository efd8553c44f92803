#include "liveops/season/SeasonWindow.h"

#include "data/catalogue/EventData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/RewardData.h"
#include "data/formats/TextTemplate.h"
#include "engine/templates/ComponentRegistry.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "framework/windows/WindowManager.h"
#include "liveops/season/SeasonBoosters.h"
#include "liveops/season/SeasonPass.h"
#include "liveops/season/SeasonReports.h"
#include "quests/AimCounting.h"
#include "quests/QuestEnding.h"
#include "quests/WorldQuests.h"
#include "screens/quests/QuestDialog.h"
#include "screens/quests/ReceivedMark.h"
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
    if (Object* cross = Owner().NeedChild("Window").Child("Close"))
        Life() += cross->Need<Button>().clicked.Connect([this] { Report(); });
    Run(Open());
}

// Looking at a finished quest completes it: from then on it pays.
Task<> SeasonWindow::Open() {
    const auto season = _args.season;
    for (const QuestPointer& quest : std::vector(season->Quests))
        if (quest->Proto && quest->Status == QuestStatus::FINISHED) co_await QuestEnding::Claim(quest);
    Owner().NeedChild("Window/Body/Left").Need<SeasonWindowLeft>().Init(season);
    Owner().NeedChild("Window/Body/Right").Need<SeasonWindowRight>().Init(season);
}

void SeasonWindow::OnFocus(bool hasFocus) {
    if (hasFocus) _stay.Begin();
}

void SeasonWindow::Report() {
    SeasonReports::Seen(_args.season->Name, {_args.isAuto, "close", _stay.Seconds()});
}

// ---- Left

void SeasonWindowLeft::Init(std::shared_ptr<SeasonState> season) {
    _season = std::move(season);
    const SeasonData& data = *_season->Proto();
    Owner().NeedChild("Picture").Need<Image>().SetSprite(data.IntroImage);
    Owner().NeedChild("Time/Text").Need<CountDown>().StartCount(data.EndDate, [] {
        Service<IWindowManager>().CloseAll({SeasonWindow::Id});
    });
    Life() += Owner().NeedChild("Pass").Need<Button>().clicked.Connect([this] {
        if (MayPurchase()) SeasonPass::OpenShowcase(_season);
    });
    Life() += _season->SubscribedEvent.Connect([this](SeasonSubscriptionType type) { UpdateView(type); });
    UpdateView(_season->SeasonSubsType());
    Owner().NeedChild("Quest").Need<SeasonWindowLeftQuestSection>().Init(_season);
}

void SeasonWindowLeft::UpdateView(SeasonSubscriptionType current) {
    using enum SeasonSubscriptionType;
    const SeasonData& data = *_season->Proto();
    const int percent = current == NONE   ? data.SubsGoldSalePercent
                        : current == GOLD ? data.SubsPlatinumSalePercent
                                          : 0;
    Owner().NeedChild("Owned").SetActive(current == PLATINUM);
    Object& pass = Owner().NeedChild("Pass");
    pass.SetActive(current != PLATINUM);
    pass.NeedChild("Text").Need<Label>().SetText(
        Translate(current == NONE ? "season_sub_activate" : "season_sub_upgrade"));
    pass.NeedChild("Tape").SetActive(percent > 0);
    pass.NeedChild("Tape/Text").Need<Label>().SetText(SeasonPass::Discount(percent));
    Owner().NeedChild("Flag").Need<SeasonSubscriptionFlag>().UpdateView(current, NONE);
}

void SeasonWindowLeftQuestSection::Init(std::shared_ptr<SeasonState> season) {
    _season = std::move(season);
    auto& quests = WorldQuests::Instance();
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
    const auto skip = [](QuestPointer quest) -> Task<> { co_await ClaimOrSkip(std::move(quest)); };
    Spawn(skip(_season->Quests.front())).Release();
    // With a pass the next quest is there at once: a second tap was not meant for it.
    constexpr RealSeconds toLookUp{1.5};
    auto& button = Owner().NeedChild("Skip").Need<Button>();
    button.SetInteractable(false);
    _lookingUp = Service<Scheduler>().After(toLookUp, [&button] { button.SetInteractable(true); });
}

void SeasonWindowLeftQuestSection::Draw() {
    const bool isPlayed = Player().SeasonStates->GetCurrent() == _season;
    const bool isRunning = isPlayed && !_season->Quests.empty() && _season->Quests.front()->Proto;
    Owner().NeedChild("Progress").SetActive(isRunning);
    Owner().NeedChild("Skip").SetActive(isRunning);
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
    skip.SetActive(quest.Status == QuestStatus::ACTIVE && quest.Proto->CanSkip());
    skip.NeedChild("Text").Need<Label>().SetText(Translate("skip") +
                                                 StuffViewer::PrintMoney(quest.Proto->SkipCost));
}

void SeasonWindowLeftQuestSection::DrawWaiting() {
    const SeasonQuestData* next = _season->GetNext();
    if (!next) return ShowText({}, Translate("ui_season_quests_done"));
    ShowText(Translate(next->Quest->Title), Translate(next->Quest->Description));
    Owner().NeedChild("Timer").SetActive(true);
    Owner().NeedChild("Timer/Title").Need<Label>().SetText(Translate(_season->Name + "_subscription_title"));
    Owner().NeedChild("Timer/Text").Need<CountDown>().StartCount(next->StartDate);
}

void SeasonWindowLeftQuestSection::ShowText(const std::string& title, const std::string& text) {
    Owner().NeedChild("Title").Need<Label>().SetText(title);
    Owner().NeedChild("Description").Need<Label>().SetText(text);
}

// ---- Right

void SeasonWindowRight::Init(std::shared_ptr<SeasonState> season) {
    Object& road = *Owner().NeedChild("Road").Need<ScrollView>().Content();
    road.DestroyChildren();
    if (const auto* quests = SeasonQuestLoader::Instance().GetSeasonQuests(season->Name))
        for (const QuestData* quest : *quests) {
            auto& view = Service<Templates>().Make<SeasonWindowQuest>("Season/Quest", &road);
            view.Init(season, *quest, int(_quests.size()) + 1);
            _quests.push_back(&view);
        }
    const auto update = [this](const QuestPointer& changed) {
        const auto isOurs = [&](const auto* view) { return view->Quest().Name == changed->Name; };
        if (std::ranges::any_of(_quests, isOurs))
            for (SeasonWindowQuest* view : _quests)
                view->UpdateView();
    };
    Life() += WorldQuests::Instance().completed.Connect(update);
    Life() += WorldQuests::Instance().activated.Connect(update);
    Run(ShowCurrent());
}

// The quest of the moment; when all are done the first that still has a gift, or the end of the road.
Task<> SeasonWindowRight::ShowCurrent() {
    co_await NextFrame();
    auto& road = Owner().NeedChild("Road").Need<ScrollView>();
    auto current = std::ranges::find_if(_quests, &SeasonWindowQuest::IsCurrent);
    if (current == _quests.end()) current = std::ranges::find_if(_quests, &SeasonWindowQuest::HasGift);
    if (current != _quests.end())
        road.CenterToItem((*current)->Owner());
    else
        road.SetNormalizedPosition({1, 0});
}

// ---- One quest

namespace {

constexpr const char* trackPaths[] = {"Free", "Gold", "Platinum"};

PrintStuffOptions LookOf(SeasonTrack track) {
    PrintStuffOptions look{.hideCountIfSingle = true};
    look.asSeason = track != SeasonTrack::Free;
    look.asSeasonGold = track == SeasonTrack::Gold;
    look.catScaleMult = 0.4f;
    return look;
}

} // namespace

void SeasonWindowQuest::Init(std::shared_ptr<SeasonState> season, const QuestData& quest, int number) {
    _season = std::move(season);
    _quest = &quest;
    Owner().NeedChild("Number/Text").Need<Label>().SetText(std::to_string(number));
    const SeasonQuestData& data = *SeasonQuestLoader::Instance().Get(quest.Name);
    for (const SeasonTrack track : SeasonTracks) {
        Object& place = Owner().NeedChild(trackPaths[int(track)]);
        StuffViewer::PrintStuffImage(RewardOf(data, track)->Stuff, place.NeedChild("Goods"), LookOf(track));
        Life() += place.NeedChild("Claim").Need<Button>().clicked.Connect([this, track] { Claim(track); });
    }
    Life() += _season->SubscribedEvent.Connect([this](SeasonSubscriptionType) { UpdateView(); });
    UpdateView();
}

// Without a pass the quest that the player waits for is the current one, too.
void SeasonWindowQuest::UpdateView() {
    const auto running = std::ranges::find(_season->Quests, _quest->Name, &QuestState::Name);
    const bool isActive = running != _season->Quests.end() && (*running)->Status == QuestStatus::ACTIVE;
    _isCurrent = isActive || (!_season->Subscribed() &&
                              _season->IsNext(*SeasonQuestLoader::Instance().Get(_quest->Name)));
    const bool isDone = _season->FinishedQuests.Contains(_quest->Name);
    Owner().NeedChild("Selected").SetActive(_isCurrent);
    Owner().NeedChild("Number").Need<Image>().SetSprite(isDone       ? "ui_round_button_green"
                                                        : _isCurrent ? "ui_round_button_orange"
                                                                     : "ui_round_button_cream");
    for (const SeasonTrack track : SeasonTracks)
        DrawReward(track);
}

bool SeasonWindowQuest::HasGift() const {
    return std::ranges::any_of(SeasonTracks,
                               [this](SeasonTrack track) { return _season->CanClaim(track, _quest->Name); });
}

void SeasonWindowQuest::DrawReward(SeasonTrack track) {
    Object& place = Owner().NeedChild(trackPaths[int(track)]);
    const bool isDone = _season->FinishedQuests.Contains(_quest->Name), isOpen = _season->IsOpen(track);
    place.NeedChild("Rays").SetActive(isDone && isOpen);
    place.NeedChild("Claim").SetActive(_season->CanClaim(track, _quest->Name));
    place.NeedChild("Check").SetActive(_season->IsClaimed(track, _quest->Name));
    place.NeedChild("Locked").SetActive(isDone && !isOpen);
    constexpr float middle = 0, aboveTheFoot = 20;
    Area::Of(place.NeedChild("Goods")).SetAnchoredPosition({0, isDone ? aboveTheFoot : middle});
}

void SeasonWindowQuest::Claim(SeasonTrack track) {
    if (!_season->Claim(track, _quest->Name)) return;
    UpdateView();
    Object& place = Owner().NeedChild(trackPaths[int(track)]);
    StampCheck(place.NeedChild("Check"), place.NeedChild("Goods"), 0);
}

void AddSeasonWindow(ComponentRegistry& registry) {
    registry.Add<SeasonWindowLeft>("SeasonWindowLeft");
    registry.Add<SeasonWindowLeftQuestSection>("SeasonWindowLeftQuestSection");
    registry.Add<SeasonWindowRight>("SeasonWindowRight");
    registry.Add<SeasonWindowQuest>("SeasonWindowQuest");
}

} // namespace Purrfold
