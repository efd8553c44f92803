/*
 * Keeps one season's progress: the pass, the active and finished quests, and what is paid out at
 * the end. ProceedRemove counts quests that are done as finished, and GiveUnclaimedRewards then
 * takes each reward still open through TakeReward. Since that marks what it takes, both can run
 * again and owe only what has become claimable since, for instance after a late purchase of the
 * pass.
 */
#include "state/events/SeasonState.h"

#include "data/catalogue/SeasonsLoader.h"
#include "data/formats/StuffKinds.h"
#include "state/Clock.h"
#include "state/debts/Debts.h"
#include "state/events/SeasonStateList.h"
#include "state/outside/GameWindows.h"
#include "state/outside/Reporting.h"
#include "state/outside/SeasonQuests.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/save/StuffForm.h"

namespace Purrfold {

SeasonState::SeasonState(std::string name)
    : Name(std::move(name))
    , CreateTime(NowSeconds()) {}

const SeasonData* SeasonState::Proto() const {
    return SeasonsLoader::Instance().Get(Name);
}

// The maximum relies on the order of the subscription types, so gold arriving after platinum
// leaves platinum. With subscribed false the given type replaces the old one, even by a lower.
void SeasonState::ChangeSubscription(bool subscribed, SeasonSubscriptionType type) {
    // Two purchases may arrive in any order: the better pass stays.
    _subscription = subscribed ? std::max(_subscription, type) : type;
    _subscribed = subscribed;
    Service<SeasonQuests>().InitQuests();
    SetUserLoggingProperty();
    SubscribedEvent(_subscription);
    if (IsOver) GiveUnclaimedRewards(); // paid for in time, delivered after the end
}

void SeasonState::SetUserLoggingProperty() const {
    // Indexed by the number of the enum value: a new subscription type needs its name here at the
    // same position, or the read runs past the array.
    constexpr const char* names[] = {"none", "gold", "platinum"};
    SetUserProperty("season_pass_activated", LogValue(std::string(names[int(_subscription)])));
}

// ---- Quests

const SeasonQuestData* SeasonState::FirstUnfinished() const {
    const auto& seasonQuests = SeasonQuestLoader::Instance();
    if (const auto* quests = seasonQuests.GetSeasonQuests(Name))
        for (const QuestData* quest : *quests)
            if (!FinishedQuests.Contains(quest->Name)) return seasonQuests.Get(quest->Name);
    return nullptr;
}

// Nothing is next while a quest is active. The comparison is by address, so the argument has to be
// the loader's own object and not a copy.
bool SeasonState::IsNext(const SeasonQuestData& quest) const {
    return Quests.empty() && FirstUnfinished() == &quest;
}

const SeasonQuestData* SeasonState::GetNext() {
    const SeasonQuestData* next = FirstUnfinished();
    // The quest is returned even when its day is still ahead, so a result that isn't null doesn't
    // mean that it can start now.
    if (next && next->StartDate > Now())
        _nextQuest = CallAt(next->StartDate, [] { Service<SeasonQuests>().InitQuests(); });
    return next;
}

// ---- The end

bool SeasonState::HasEnded() const {
    // A season that the tables no longer know counts as ended, and so does one whose end date is
    // exactly now.
    const SeasonData* proto = Proto();
    return !proto || proto->EndDate <= Now();
}

void SeasonState::ProceedRemove() {
    _nextQuest.Disconnect();
    for (const QuestPointer& quest : Quests) // done, and waiting for a player who doesn't come in time
        if (quest->Status == QuestStatus::FINISHED) FinishedQuests.Set(quest->Name, true);
    // Without a finished quest there is nothing to give: IsOver stays false and no end is
    // reported.
    if (FinishedQuests.IsEmpty()) return;
    // The exchange yields the old value, so the end is reported the first time only, while the
    // rewards are looked through at each call.
    if (!std::exchange(IsOver, true)) Service<IGameLogging>().OnSeasonEnd(Name);
    GiveUnclaimedRewards();
}

void SeasonState::GiveUnclaimedRewards() {
    StuffList goods;
    bool hasFound = false;
    for (const auto& [quest, _] : FinishedQuests)
        for (const SeasonTrack track : SeasonTracks)
            for (const StuffPointer& stuff : TakeReward(track, quest)) {
                // Noted apart from the goods: when boosters were all there was, the goods stay
                // empty, but the end is still told.
                hasFound = true;
                if (stuff->Type != StuffBooster::TYPE) goods.push_back(stuff); // it would end at once
            }
    if (hasFound) {
        Owe(goods, RewardSource::QUEST);
        // Appended, since a pass bought after the end can bring a second lot before the player has
        // been told of the first.
        SentHome.insert(SentHome.end(), goods.begin(), goods.end());
        IsEndToTell = true;
    }
    // Also shows the window when this call found nothing but an earlier end is still to be told,
    // as after loading a save.
    if (IsEndToTell) Service<GameWindows>().ShowSeasonEnd(Name);
}

template <class Archive> void SeasonState::Fields(Archive& a) {
    a("Name", Name);
    a("CreateTime", CreateTime);
    a("AnnounceShown", AnnounceShown);
    a("SeasonSubsType", _subscription);
    a("Subscribed", _subscribed);
    a("IsOver", IsOver);
    a("SentHome", SentHome);
    a("IsEndToTell", IsEndToTell);
    QuestFields(a);
    a("FreeRewardClaimedQuests", FreeRewardClaimedQuests);
    a("PaidRewardClaimedQuests", PaidRewardClaimedQuests);
    a("PlatinumRewardClaimedQuests", PlatinumRewardClaimedQuests);
    if constexpr (Archive::IsReading) {
        using enum SeasonSubscriptionType;
        // Has to come before the next step: a save with Subscribed true and an unknown type first
        // becomes NONE and then GOLD.
        if (_subscription != GOLD && _subscription != PLATINUM) _subscription = NONE;
        // From the time when there was one pass.
        if (_subscribed && _subscription == NONE) _subscription = GOLD;
    }
}
// The template's body is in this file alone, so each archive that uses it needs its line here.
template void SeasonState::Fields(JsonWriter&);
template void SeasonState::Fields(JsonReader&);

} // namespace Purrfold
