// A line of rewards: pictures and texts, or entries with a name, a picture and an amount.
//
//     row.SetStuff(StuffViewer::PrintStuff(quest.Reward, StuffRowItemTypes::QuestReward));
#pragma once

#include "engine/scene/Component.h"
#include "ui/stuff/StuffRowItem.h"

namespace Purrfold {

class StuffRow final : public Component {
public:
    void SetStuff(std::vector<StuffRowItem> items);
    const std::vector<StuffRowItem>& StuffRowItems() const { return _items; }

private:
    void Show();

    std::vector<StuffRowItem> _items;
};

} // namespace Purrfold
