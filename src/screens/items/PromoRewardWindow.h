// What a promotional code gives. The goods themselves travel to the camp; this only shows them.
#pragma once

#include "data/formats/RewardData.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

class ScrollView;

class PromoRewardWindow final : public Popup<PromoRewardWindow> {
public:
    static constexpr const char* Id = "PromoRewardWindow";
    struct Args {
        RewardList rewards;
    };
    void SetArgs(const Args& args);

private:
    void ChangeScrollRectHorPosition(int delta); // to the next card on that side
    void UpdateArrowsView();

    ScrollView* _scroll = nullptr;
    std::vector<Object*> _cards;
};

} // namespace Purrfold
