/*
 * Keeps the column of quest cards equal to the quests that may be seen, rebuilding the order at
 * each signal and reusing cards by key. Cards that no quest claims any more are sent away.
 */
#include "screens/quests/QuestListView.h"

#include "engine/templates/Templates.h"
#include "engine/ui/Area.h"
#include "quests/WorldQuests.h"
#include "screens/quests/QuestEntry.h"
#include "state/outside/Location.h"

#include <algorithm>

namespace Purrfold {

// Hidden quests lead the player without a word. The day's and the season's have screens of their own.
bool QuestListView::IsShown(const QuestState& quest) {
    // The player's own quests are listed only on special levels.
    const bool isHere = quest.Proto->Source == QuestSource::LEVEL ||
                        (quest.Proto->Source == QuestSource::PLAYER && Service<Location>().IsSpecialLevel());
    return isHere && !quest.Proto->IsHidden && quest.Status != QuestStatus::INACTIVE;
}

void QuestListView::OnCreated() {
    auto& quests = WorldQuests::Instance();
    Life() += quests.activated.Connect([this](const auto&) { Refresh(); });
    Life() += quests.completed.Connect([this](const auto&) { Refresh(); });
    Life() += quests.boardEnded.Connect([this] { Refresh(); });
}

void QuestListView::OnStarted() {
    Refresh();
}

void QuestListView::Refresh() {
    auto quests = WorldQuests::Instance().Quests();
    std::erase_if(quests, [](const auto& quest) { return !IsShown(*quest); });
    // Stable, so that quests keep their order within the main ones and within the rest.
    std::ranges::stable_partition(quests, [](const auto& quest) { return quest->Proto->IsMain; });
    auto old = std::exchange(_entries, {});
    int place = 0;
    for (const QuestPointer& quest : quests) {
        const std::string& group = quest->Proto->Group;
        // The group is the key where there is one, so the next quest of a group takes over the
        // card and its place. The prefixes keep a quest and a group of the same name apart.
        const std::string key = group.empty() ? "quest " + quest->Name : "group " + group;
        // An unknown key gives an empty reference, and a new card is made below.
        Ref<QuestEntry> entry = old[key];
        // Taken out of the old list, so that what remains there at the end has to leave.
        old.erase(key);
        if (!entry) entry = Service<Templates>().Instantiate("Quests/Entry", &Owner()).Add<QuestEntry>();
        entry->Show(quest);
        entry->MoveTo(place++);
        _entries[key] = entry;
    }
    for (auto& [key, entry] : old)
        if (entry) entry->Leave();
    // Three cards make 3 * 102 = 306.
    Area::Of(Owner()).SetSize(Axis::Y, float(place) * QuestEntry::Height);
}

} // namespace Purrfold
