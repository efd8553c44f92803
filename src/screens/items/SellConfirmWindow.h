// Asks before an item or a cat is sold, or cleared away when nobody pays for it.
#pragma once

#include "board/Selection.h"
#include "data/formats/StuffMoney.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

class SellConfirmWindow final : public Popup<SellConfirmWindow> {
public:
    static constexpr const char* Id = "SellConfirmWindow";
    struct Args {
        Selection::Thing thing;
    };
    void SetArgs(const Args& args);

private:
    void Ask(const std::string& name, const MoneyList& cost, const std::string& content);
    void TellLostPower(int power);
    void AskForCat(const CatState& cat);
    void Sell();

    Selection::Thing _thing;
};

} // namespace Purrfold
