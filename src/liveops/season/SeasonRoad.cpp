/*
 * Builds the scrolling road of a season's quests, from which the player claims rewards and opens
 * the info panel. SeasonWindowRight::Init makes one SeasonWindowQuest per quest and keeps pointers
 * to them; a quest's asked signal leads back to ShowInfo. The views share one SeasonState and read
 * it afresh in UpdateView, so a changed quest, a new pass or a claim is shown by calling that
 * again.
 */
#include "liveops/season/SeasonRoad.h"

#include "data/formats/RewardData.h"
#include "engine/templates/ComponentRegistry.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "liveops/season/SeasonQuestInfo.h"
#include "quests/WorldQuests.h"
#include "screens/quests/ReceivedMark.h"
#include "ui/stuff/StuffViewer.h"

#include <ranges>

namespace Purrfold {

// ---- The road

void SeasonWindowRight::Init(std::shared_ptr<SeasonState> season) {
    _season = std::move(season);
    Object& road = *Owner().NeedChild("Road").Need<ScrollView>().Content();
    road.DestroyChildren();
    if (const auto* quests = SeasonQuestLoader::Instance().GetSeasonQuests(_season->Name))
        for (const QuestData* quest : *quests | std::views::reverse) {
            // The quests are walked backwards, so a list A, B, C becomes the children C, B, A, and
            // _quests holds them in that order too.
            auto& view = Service<Templates>().Make<SeasonWindowQuest>("Season/Quest", &road);
            view.Init(_season, *SeasonQuestLoader::Instance().Get(quest->Name));
            Life() += view.asked.Connect([this, &view] { ShowInfo(view.Data()); });
            _quests.push_back(&view);
        }
    const auto update = [this](const QuestPointer& changed) { UpdateQuests(changed); };
    Life() += WorldQuests::Instance().completed.Connect(update);
    Life() += WorldQuests::Instance().activated.Connect(update);
    Life() += Owner().NeedChild("Info/Shade").Need<Button>().clicked.Connect([this] { HideInfo(); });
    Run(ShowCurrent());
}

// Signals about quests outside this road are ignored. For one of its own the panel closes, as it
// was filled from the state before, and the whole road is redrawn, because the mark of the current
// quest may move to another view.
void SeasonWindowRight::UpdateQuests(const QuestPointer& changed) {
    const auto isOurs = [&](const auto* view) { return view->Data().Quest->Name == changed->Name; };
    if (std::ranges::none_of(_quests, isOurs)) return;
    HideInfo();
    for (SeasonWindowQuest* view : _quests)
        view->UpdateView();
}

// The first quest stands at the end of the road.
Task<> SeasonWindowRight::ShowCurrent() {
    co_await NextFrame();
    auto& road = Owner().NeedChild("Road").Need<ScrollView>();
    // Of several current quests the search takes the first in _quests, which is the latest in the
    // season: with A and B active, B is centred. Init alone starts this, so later redraws leave
    // the scroll position as it is.
    const auto current = std::ranges::find_if(_quests, &SeasonWindowQuest::IsCurrent);
    if (current != _quests.end())
        road.CenterToItem((*current)->Owner());
    else
        road.SetNormalizedPosition({1, 0});
}

// Owners of a pass may read ahead.
void SeasonWindowRight::ShowInfo(const SeasonQuestData& quest) {
    Object &info = Owner().NeedChild("Info"), &free = info.NeedChild("Free"), &paid = info.NeedChild("Paid");
    const bool hasPass = _season->Subscribed();
    info.SetActive(true);
    free.SetActive(!hasPass);
    paid.SetActive(hasPass);
    const auto running = std::ranges::find(_season->Quests, quest.Quest->Name, &QuestState::Name);
    const QuestPointer state = running == _season->Quests.end() ? nullptr : *running;
    if (hasPass) {
        paid.Need<SeasonWindowQuestPaidInfo>().Init(quest);
        paid.Need<SeasonWindowQuestPaidInfo>().UpdateView(state);
        return;
    }
    // UpdateView is not virtual, and the free panel's versions hide the base one, so the concrete
    // type is needed here for NotAvailable to be switched on or off.
    auto& view = free.Need<SeasonWindowQuestFreeInfo>();
    view.Init(quest);
    if (state)
        view.UpdateView(state);
    else
        view.UpdateView();
}

void SeasonWindowRight::HideInfo() {
    Owner().NeedChild("Info").SetActive(false);
}

// ---- One quest

namespace {

// SeasonTrack serves as the index, so the order has to match its values.
constexpr const char* trackPaths[] = {"Free", "Gold", "Platinum"};

// Free gets neither season flag, Platinum just asSeason, and Gold both.
PrintStuffOptions LookOf(SeasonTrack track) {
    PrintStuffOptions look{.hideCountIfSingle = true};
    look.asSeason = track != SeasonTrack::Free;
    look.asSeasonGold = track == SeasonTrack::Gold;
    look.catScaleMult = 0.4f;
    return look;
}

} // namespace

void SeasonWindowQuest::Init(std::shared_ptr<SeasonState> season, const SeasonQuestData& quest) {
    _season = std::move(season);
    _data = &quest;
    SetText("Number/Text", std::to_string(NumberInSeason(quest)));
    Life() += Owner().NeedChild("Stone").Need<Button>().clicked.Connect([this] {
        if (!_season->FinishedQuests.Contains(_data->Quest->Name)) asked();
    });
    for (const SeasonTrack track : SeasonTracks) {
        Object& place = Owner().NeedChild(trackPaths[int(track)]);
        StuffViewer::PrintStuffImage(RewardOf(quest, track)->Stuff, place.NeedChild("Goods"), LookOf(track));
        Life() += place.NeedChild("Claim").Need<Button>().clicked.Connect([this, track] { Claim(track); });
    }
    // A new pass can open tracks, and it also changes whether a waiting quest counts as current.
    Life() += _season->SubscribedEvent.Connect([this](SeasonSubscriptionType) { UpdateView(); });
    UpdateView();
}

// Without a pass the quest that the player waits for is the current one, too.
void SeasonWindowQuest::UpdateView() {
    const auto running = std::ranges::find(_season->Quests, _data->Quest->Name, &QuestState::Name);
    const bool isActive = running != _season->Quests.end() && (*running)->Status == QuestStatus::ACTIVE;
    // A quest that is still in the list but already FINISHED does not count as active.
    _isCurrent = isActive || (!_season->Subscribed() && _season->IsNext(*_data));
    const bool isDone = _season->FinishedQuests.Contains(_data->Quest->Name);
    Owner().NeedChild("Selected").SetActive(_isCurrent);
    Owner().NeedChild("Number").SetActive(_isCurrent);
    Object& stone = Owner().NeedChild("Stone");
    stone.Need<Image>().SetSprite(isDone ? "ui_round_button_green" : "ui_round_button_blue");
    stone.NeedChild("Icon").Need<Image>().SetSprite(isDone ? "ui_icon_check" : "ui_icon_info");
    for (const SeasonTrack track : SeasonTracks)
        DrawReward(track);
}

// Finishing the quest and owning the track are told apart: done on an open track gives Rays, done
// on a closed one gives Locked, and an unfinished quest has neither. Whether Claim or Check shows
// is for the season's state to say.
void SeasonWindowQuest::DrawReward(SeasonTrack track) {
    const std::string& quest = _data->Quest->Name;
    Object& place = Owner().NeedChild(trackPaths[int(track)]);
    const bool isDone = _season->FinishedQuests.Contains(quest), isOpen = _season->IsOpen(track);
    place.NeedChild("Rays").SetActive(isDone && isOpen);
    place.NeedChild("Claim").SetActive(_season->CanClaim(track, quest));
    place.NeedChild("Check").SetActive(_season->IsClaimed(track, quest));
    place.NeedChild("Locked").SetActive(isDone && !isOpen);
    constexpr float middle = 0, aboveTheFoot = 25;
    Area::Of(place.NeedChild("Goods")).SetAnchoredPosition({0, isDone ? aboveTheFoot : middle});
}

// A refused claim changes nothing on screen. After a granted one the redraw comes first, so Claim
// and Check follow the new state before StampCheck gets to work on the check.
void SeasonWindowQuest::Claim(SeasonTrack track) {
    if (!_season->Claim(track, _data->Quest->Name)) return;
    UpdateView();
    Object& place = Owner().NeedChild(trackPaths[int(track)]);
    StampCheck(place.NeedChild("Check"), place.NeedChild("Goods"), 0);
}

void AddSeasonRoad(ComponentRegistry& registry) {
    registry.Add<SeasonWindowRight>("SeasonWindowRight");
    registry.Add<SeasonWindowQuest>("SeasonWindowQuest");
    registry.Add<SeasonWindowQuestFreeInfo>("SeasonWindowQuestFreeInfo");
    registry.Add<SeasonWindowQuestPaidInfo>("SeasonWindowQuestPaidInfo");
}

} // namespace Purrfold
