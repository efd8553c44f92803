/*
 * Runs the quests of one container after a list of models. Begin binds the saved quests to their
 * models and takes them up, then InitQuests adds new ones. Progress comes in through ProgressAim
 * and ends in FinishIfReached, which hands a quest to QuestEnding; Complete records it and starts
 * what follows. The order of the models matters: it decides which quest of a group is next and
 * which ones get the free places.
 */
#include "quests/QuestsSM.h"

#include "data/catalogue/ConstantsLoader.h"
#include "quests/AimCounting.h"
#include "quests/QuestEnding.h"
#include "quests/QuestTimes.h"
#include "quests/WorldQuests.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <algorithm>

namespace Purrfold {

QuestsSM::QuestsSM(WorldQuests& quests, IQuestStateContainer& container, Models models, Options options)
    : _quests(quests)
    , _container(container)
    , _models(std::move(models))
    , _options(options) {}

void QuestsSM::Begin() {
    // A quest that the tables know no more goes without a word.
    std::erase_if(_container.Quests, [&](const QuestPointer& quest) {
        const auto model = std::ranges::find(_models, quest->Name, &QuestData::Name);
        if (model == _models.end()) return true;
        // These marks belong to a run that is over. An IsPaying left standing would make
        // QuestEnding refuse to pay or complete the quest.
        quest->JustRecieved = quest->IsPaying = quest->IsCompleted = false;
        AimCounting::Bind(*quest, **model);
        return false;
    });
    // Goes over a copy, because a quest that is taken up may complete at once and leave the
    // container.
    for (const QuestPointer& quest : std::vector(_container.Quests))
        TakeUp(quest);
    InitQuests();
}

std::string QuestsSM::Describe() const {
    return std::string(_options.container) +
           ". Active quests count: " + std::to_string(_container.Quests.size());
}

void QuestsSM::InitQuests() {
    // A group that has begun goes on as soon as the condition of its next quest holds.
    for (const QuestData* quest : _models)
        if (!quest->Group.empty() && IsDone(*quest) && !CurrentOfGroup(quest->Group))
            InitNextOf(quest->Group);
    for (const QuestData* quest : _models)
        if (quest->IsAutoGive && CanAdd(*quest)) InitQuest(*quest);
}

// A group has one quest at a time, and a hidden quest needs no free place. With a limit of 3 and
// three places taken, 3 < 3 fails and the quest has to wait.
bool QuestsSM::CanAdd(const QuestData& quest) const {
    if (IsDone(quest) || IsCurrent(quest)) return false;
    if (Player().StarCount() < quest.StarCount) return false;
    if (!quest.Group.empty() && CurrentOfGroup(quest.Group)) return false;
    if (quest.IsHidden) return true;
    const int most =
        _options.maxQuests > 0 ? _options.maxQuests : ConstantsLoader::Instance().Get().MaxQuests;
    return std::ranges::count_if(Quests(), [&](const auto& q) { return TakesPlace(*q->Proto); }) < most;
}

// A group is seen, or not, as its first quest is.
bool QuestsSM::TakesPlace(const QuestData& quest) const {
    if (quest.Group.empty()) return !quest.IsHidden;
    // The first model of the group speaks for all of it, so a hidden step in a visible group still
    // keeps the group's place.
    const auto first = std::ranges::find(_models, quest.Group, &QuestData::Group);
    return first != _models.end() && !(*first)->IsHidden;
}

bool QuestsSM::IsCurrent(const QuestData& quest) const {
    return std::ranges::find(Quests(), quest.Name, &QuestState::Name) != Quests().end();
}
QuestPointer QuestsSM::CurrentOfGroup(std::string_view group) const {
    const auto found =
        std::ranges::find_if(Quests(), [&](const auto& q) { return q->Proto->Group == group; });
    return found == Quests().end() ? nullptr : *found;
}
bool QuestsSM::Holds(const QuestState& quest) const {
    // Asks for this very object, while IsCurrent goes by the name.
    return std::ranges::find(Quests(), &quest, &QuestPointer::get) != Quests().end();
}

void QuestsSM::InitQuest(const QuestData& data) {
    if (!data.Check()) return;
    const auto quest = std::make_shared<QuestState>();
    quest->Name = data.Name;
    quest->RewardGiveMoment = _options.rewardGiveMoment;
    AimCounting::Bind(*quest, data);
    // The quest is in the container and its time has begun before TakeUp, which may finish and
    // complete it right away; Complete and the report need both.
    _container.Quests.push_back(quest);
    Service<QuestTimes>().Begin(data.Name);
    _quests.TellActivated(quest);
    TakeUp(quest);
}

// What it asks for may be there already.
void QuestsSM::TakeUp(const QuestPointer& quest) {
    // Happens for saved quests, whose aims were reached before; they must not be counted again.
    if (quest->Status == QuestStatus::FINISHED) return QuestEnding::Resume(quest);
    if (quest->Status != QuestStatus::ACTIVE) return;
    for (const auto& aim : std::vector(quest->Aims))
        if (AimCounting::LookAgain(*aim)) _quests.aimAdvanced(quest, *aim);
    FinishIfReached(quest);
}

void QuestsSM::ProgressAim(std::string_view code, const AimParameters& parameters) {
    // A copy again: finishing a quest can remove it and add others. Those added meanwhile don't
    // get this progress, but TakeUp has looked at their aims.
    for (const QuestPointer& quest : std::vector(_container.Quests)) {
        if (quest->Status != QuestStatus::ACTIVE) continue;
        bool hasAdvanced = false;
        for (const auto& aim : std::vector(quest->Aims)) {
            if (aim->TypeCode != code || !AimCounting::Report(*aim, parameters)) continue;
            hasAdvanced = true;
            _quests.aimAdvanced(quest, *aim);
        }
        // Asked once after all aims have had the report, not after each of them.
        if (hasAdvanced) FinishIfReached(quest);
    }
}

void QuestsSM::FinishIfReached(const QuestPointer& quest) {
    // A quest without aims counts as reached and finishes as soon as it is taken up.
    const bool isReached = std::ranges::all_of(
        quest->Aims, [](const auto& aim) { return aim->Status == QuestAimStatus::FINISHED; });
    if (isReached && quest->Status == QuestStatus::ACTIVE) QuestEnding::Finish(quest);
}

// The quest leaves the list first, so that its place and its group are free when InitQuests runs.
// The next of its group starts before the completed signal, other new quests after it.
void QuestsSM::Complete(const QuestPointer& quest) {
    std::erase(_container.Quests, quest);
    _container.FinishedQuests.Set(quest->Name, true);
    if (!quest->Proto->Group.empty()) InitNextOf(quest->Proto->Group);
    _quests.completed(quest);
    InitQuests();
}

void QuestsSM::InitNextOf(std::string_view group) {
    // With a, b and c in a group and a done, b is next. It doesn't pass through CanAdd, so neither
    // the stars nor the limit hold it back, only its own Check. After the last one nothing
    // happens.
    const auto next = std::ranges::find_if(
        _models, [&](const QuestData* data) { return data->Group == group && !IsDone(*data); });
    if (next != _models.end()) InitQuest(**next);
}

} // namespace Purrfold
