// An item beside what it becomes, the present that comes with it, and the price.
#pragma once

#include "board/BoardItem.h"
#include "data/formats/StuffMoney.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

struct ItemData;

class UpgradeWindow final : public Popup<UpgradeWindow> {
public:
    static constexpr const char* Id = "UpgradeWindow";
    struct Args {
        ItemId item = ItemId::None;
    };
    void SetArgs(const Args& args);

private:
    void ShowSide(std::string_view side, const ItemData& item);
    void Upgrade();

    ItemId _item = ItemId::None;
    MoneyList _price; // drawn once: what is shown is what is taken
};

} // namespace Purrfold
