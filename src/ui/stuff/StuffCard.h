// One reward as a card: name, description, picture, amount, and a button that takes, buys or puts it back.
#pragma once

#include "data/formats/StuffMoney.h"
#include "engine/scene/Component.h"
#include "ui/stuff/PrintStuffOptions.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/widgets/QuestHelper.h"

namespace Purrfold {

class StuffItem;

// Counts what is chosen among the cards below it.
struct CardChooser {
    virtual ~CardChooser() = default;
    virtual void AddRewardCount(int change) = 0;
};

class StuffCard final : public Component {
public:
    struct InitialData {
        StuffPointer Stuff;
        StuffDisplay Display;
        bool Selectable = false; // can be chosen or bought
        bool IsTimedChest = false, IsTimedChestCollected = true;
    };
    void Init(InitialData data, const PrintStuffOptions& options);

    // What the player did with it. Once it was received nothing more is to be given.
    const StuffState& State() const { return *_state; }
    bool IsChest() const { return _data.IsTimedChest; }
    std::string GetName() const; // of an item or a cat, else empty

    void Select(bool selected);
    void ShowReceived(); // it was bought before the card was made
    void OnClick();

private:
    void FindPrice(const PrintStuffOptions& options);
    void ShowPrice();
    void PointOut();
    void ShowLock();    // when it costs gems, and those can't be spent
    Task<> AskAndBuy(); // one stray tap costs nothing
    void Buy();

    InitialData _data;
    std::shared_ptr<StuffState> _state;
    MoneyList _cost;        // drawn; empty: it is free
    Ref<QuestHelper> _hint; // on the button
};

// A chest that can be opened later, or collected now for gems.
StuffCard& PrintTimedChestCard(const std::shared_ptr<const StuffItem>& chest, bool isCollected, Object& grid);

} // namespace Purrfold
