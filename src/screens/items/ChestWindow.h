// A chest before it is opened, for nothing, for its price or after a film. Also tells of a reward that waits
// in the camp.
#pragma once

#include "board/rewards/RewardWindows.h"
#include "framework/windows/Popup.h"
#include "ui/stuff/StuffRowItem.h"

namespace Purrfold {

class ChestWindow final : public Popup<ChestWindow> {
public:
    static constexpr const char* Id = "ChestWindow";
    struct Args {
        const RewardData* reward = nullptr;
        ItemStatePointer chest{};
        MoneyList price{};                  // drawn
        std::optional<StuffRowItem> news{}; // in place of both
    };
    void SetArgs(const Args& args);
    void TurnAway() override; // not while its film runs

private:
    void ShowChest(const RewardData& reward, const ItemData& chest);
    void ShowNews(const StuffRowItem& news);
    void OnButtonClick();

    MoneyList _price;
    std::string _placement; // of a film that pays for it
    bool _isClicked = false;
};

} // namespace Purrfold
