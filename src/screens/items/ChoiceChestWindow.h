// A chest that lays out its treasures: the player keeps some of them, or pays for others to choose from.
#pragma once

#include "data/rewards/RewardCompiler.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

struct ItemData;
struct ItemState;

class ChoiceChestWindow final : public Popup<ChoiceChestWindow, StuffList> {
public:
    static constexpr const char* Id = "ChoiceChestWindow";
    struct Args {
        const RewardData* reward = nullptr;
        std::shared_ptr<ItemState> chest;
        MoneyList price{}; // drawn; taken by whoever gives what was chosen
    };
    void SetArgs(const Args& args);

private:
    struct Card {
        Object* view;
        const ItemData* item;
        bool isSelected = false;
    };
    void Reset();
    void Draw();
    void AddCard(const ItemData& item);
    void Tap(std::size_t card);
    Task<> AskAndReroll();
    void Reroll();
    void Confirm();
    int CountSelected() const { return int(std::ranges::count(_cards, true, &Card::isSelected)); }

    const RewardData* _reward = nullptr;
    std::shared_ptr<ItemState> _chest; // remembers what it has laid out
    RewardCompiler::Choice _choice;
    MoneyList _price, _rerollCost;
    std::vector<Card> _cards;
    int _totalRerolled = 0;
};

} // namespace Purrfold
