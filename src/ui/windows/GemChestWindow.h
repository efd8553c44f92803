// Asks whether a chest is to be opened for its price, and shows what may be in it.
#pragma once

#include "data/formats/CellParsers.h"
#include "data/formats/StuffMoney.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

struct ItemData;

class GemChestWindow final : public Popup<GemChestWindow> {
public:
    static constexpr const char* Id = "GemChestWindow";
    struct Args {
        const ItemData* chest = nullptr;
        MoneyList price;                 // drawn
        std::vector<TextImage> contents; // pictures with a line of text
    };
    // Ok: the player wants it and may pay; whoever opened this takes the price.
    void SetArgs(const Args& args);
};

} // namespace Purrfold
