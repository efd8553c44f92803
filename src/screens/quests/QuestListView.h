// What the board wants, along the left edge: an entry for each quest that can be seen, the main ones first.
#pragma once

#include "data/catalogue/QuestData.h"
#include "engine/scene/Component.h"
#include "state/quests/QuestState.h"

#include <map>
#include <string>

namespace Purrfold {

class QuestEntry;

class QuestListView final : public Component {
public:
    void OnCreated() override;
    void OnStarted() override;

private:
    void Refresh();
    static bool IsShown(const QuestState& quest);

    std::map<std::string, Ref<QuestEntry>> _entries; // by group, or by quest
};

} // namespace Purrfold
