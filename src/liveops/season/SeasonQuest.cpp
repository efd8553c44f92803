/*
 * Keeps the season's button on the HUD up to date and opens the fitting window when it is tapped.
 * SeasonQuest sits on the button's object, and quest signals, the season list, cat power and the
 * followed season all lead to one Update that draws everything anew. Update takes the running
 * season, or the announced one when none runs, and Draw chooses between the quest's progress and
 * the cat power needed. The connections to a season are exchanged together with it; the others
 * last as long as the component.
 */
#include "liveops/season/SeasonQuest.h"

#include "data/catalogue/SeasonsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Image.h"
#include "framework/windows/WindowManager.h"
#include "liveops/season/SeasonNews.h"
#include "liveops/season/SeasonPass.h"
#include "liveops/season/SeasonWindow.h"
#include "quests/AimCounting.h"
#include "quests/WorldQuests.h"
#include "state/events/SeasonStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/hud/HudButtons.h"
#include "ui/time/CountDown.h"

namespace Purrfold {

namespace {

// The count is cut at the target, so 12 of 10 reads "10/10".
std::string Of(int count, int target) {
    return std::to_string(std::min(count, target)) + "/" + std::to_string(target);
}

} // namespace

void OpenSeason() {
    auto& windows = Service<IWindowManager>();
    // With either window already there, another tap opens nothing.
    if (windows.GetWindow(SeasonWindow::Id) || windows.GetWindow(SeasonAnnounceWindow::Id)) return;
    // A season that was begun stays open to the player when his cat power has dipped.
    if (const auto season = Player().SeasonStates->GetRunning()) {
        season->AnnounceShown = true; // he has found it
        windows.Show<SeasonWindow>({season});
    } else if (SeasonsLoader::Instance().GetAnnounced())
        windows.Show<SeasonAnnounceWindow>();
}

HudButton& SeasonQuest::Button() const {
    return Need<HudButton>();
}

void SeasonQuest::OnCreated() {
    // Made before OnStarted, whose first Update already needs a child named "Tape".
    Service<Templates>().Instantiate("Season/HudTape", &Owner()).name = "Tape";
}

void SeasonQuest::OnStarted() {
    // Takes any arguments and drops them, so that one function fits signals of different kinds.
    const auto update = [this](const auto&...) { Update(); };
    auto& quests = WorldQuests::Instance();
    Life() += quests.activated.Connect(update);
    Life() += quests.finished.Connect(update);
    Life() += quests.completed.Connect(update);
    Life() += quests.aimAdvanced.Connect(update);
    Life() += Player().SeasonStates->ChangeEvent.Connect(update);
    Life() += Player().SeasonStates->AnnouncedEvent.Connect([this] { Update(); });
    Subscribe(Player(), *this, PlayerJState::CatPowerProperty, [this](ISubscription&) { Update(); });
    Update();
}

void SeasonQuest::Update() {
    const auto season = Player().SeasonStates->GetRunning();
    // Connections change only when the season does. The old ones are cleared first, so a season
    // that is over no longer causes a redraw; _season must be set before Draw, which reads it.
    if (season != _season) {
        _following.Clear();
        _season = season;
        if (_season) {
            _following += _season->SubscribedEvent.Connect([this](SeasonSubscriptionType) { Update(); });
            _following += _season->ClaimedEvent.Connect([this] { Update(); });
        }
    }
    const SeasonData* data = season ? season->Proto() : SeasonsLoader::Instance().GetAnnounced();
    Button().SetShown(data);
    if (data) Draw(*data);
}

void SeasonQuest::Draw(const SeasonData& season) {
    Button().SetPicture(season.Icon);
    // Timer and text are reset first because DrawQuest may set only one of them, or neither when
    // the quest has no Proto; the last drawing would otherwise show through.
    Button().Timer().StopCount();
    Button().SetText("");
    UpdateRibbonView(season);
    // A running season need not be the current one, for instance when cat power has dipped. The
    // button then shows the power needed, as it does for an announced season.
    if (_season && Player().SeasonStates->GetCurrent() == _season)
        DrawQuest();
    else
        DrawCatPower(season);
    const bool isFinished = _season && std::ranges::any_of(_season->Quests, [](const auto& quest) {
                                return quest->Status == QuestStatus::FINISHED;
                            });
    const int gifts = _season ? _season->CountUnclaimed() : 0;
    // Gifts go before the mark: three unclaimed ones show "3" even beside a finished quest, and
    // "!" appears only when there are none.
    Button().SetBadge(gifts > 0 ? std::to_string(gifts) : isFinished ? "!" : "");
}

void SeasonQuest::DrawCatPower(const SeasonData& season) {
    Button().SetText(Of(Player().CatPower(), season.CatPower));
}

void SeasonQuest::DrawQuest() {
    // Between quests the button counts down to the next one's start; with no next one it says that
    // the quests are complete.
    if (_season->Quests.empty()) {
        if (const SeasonQuestData* next = _season->GetNext())
            Button().Timer().StartCount(next->StartDate);
        else
            Button().SetText(Translate("ms_quest_complete"));
        return;
    }
    const QuestState& quest = *_season->Quests.front();
    if (!quest.Proto) return;
    if (quest.Status == QuestStatus::FINISHED) return Button().SetText(Translate("ms_quest_complete"));
    const QuestAimState& aim = AimCounting::ShownAim(quest);
    const int count = AimCounting::GetCount(aim), before = std::exchange(_count, count);
    Button().SetText(Of(count, AimCounting::GetTarget(aim)));
    // Only growth from above zero draws attention: 2 to 3 does, 0 to 1 doesn't, nor does a fall
    // from 5 to 0 when another quest begins.
    if (before > 0 && count > before) Button().Attract();
}

// The plate has the pass's colour; who has none is told what it costs less.
void SeasonQuest::UpdateRibbonView(const SeasonData& season) {
    using enum SeasonSubscriptionType;
    // An announced season has no state here, so it is drawn as one without a pass.
    const SeasonSubscriptionType pass = _season && _season->Subscribed() ? _season->SeasonSubsType() : NONE;
    Owner().NeedChild("Plate").Need<Image>().SetSprite(pass == GOLD       ? "ui_button_orange"
                                                       : pass == PLATINUM ? "ui_button_blue"
                                                                          : "ui_button_cream");
    Object& tape = Owner().NeedChild("Tape");
    tape.SetActive(pass == NONE && season.SubsGoldSalePercent > 0);
    SetText(tape, "Text", SeasonPass::Discount(season.SubsGoldSalePercent));
}

} // namespace Purrfold
