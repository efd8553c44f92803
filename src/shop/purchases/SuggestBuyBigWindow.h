// Offers one store product in large: its goods in a row, its price, and how long it is there.
#pragma once

#include "data/formats/RewardData.h"
#include "framework/windows/Popup.h"
#include "state/outside/Purchases.h"

#include <memory>

namespace Purrfold {

struct ItemState;
struct PresetData;
class CardShelf;

class SuggestBuyBigWindow final : public Popup<SuggestBuyBigWindow, PurchaseStatus> {
public:
    static constexpr const char* Id = "SuggestBuyBigWindow";
    struct Args {
        const PresetData* preset = nullptr;
        const RewardData* reward = nullptr;    // what comes with it; may be none
        std::shared_ptr<ItemState> sourceItem; // the thing on the board that is sold; may be none
    };
    void SetArgs(const Args& args);

private:
    void TellAbout(const ItemState& item);
};

// What a purchase of the preset gives, with the reward that may come with it: joined by plus signs, or to
// scroll through when there is much of it.
void ShowGoods(const PresetData& preset, const RewardData* reward, CardShelf& shelf);

// A chest on the board that is sold for money: whether the player has bought it.
Task<bool> SellChest(const RewardData& reward, std::shared_ptr<ItemState> chest);

} // namespace Purrfold
