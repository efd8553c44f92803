// Chests: opened for a price, a film or nothing; some let the player choose.
#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardCompiler.h"
#include "state/money/Sale.h"
#include "state/outside/GameSounds.h"
#include "state/outside/Reporting.h"

namespace Purrfold {

namespace {
using enum RewardCheckResult;

// An item without a prototype costs nothing. Callers draw the price once and pass the same list to
// the window and to the sale, so the player pays what he was shown.
MoneyList DrawPrice(const ItemState& chest) {
    return chest.GetProto() ? FixPrice(chest.GetProto()->DropRewardCost) : MoneyList();
}

// Only a chest that was emptied costs something.
RewardCheckResult SellContents(const ItemState& chest, const MoneyList& price,
                               const std::function<RewardCheckResult()>& give) {
    // Stays ERROR when the sale ends without calling give, as when money is missing. Otherwise it
    // carries out what give answered, which the sale itself only sees as yes or no.
    auto result = ERROR;
    const SaleAnswer answer = Sell({price, "chest_open", [&] { return (result = give()) == SUCCESS; }});
    if (World* world = answer == SaleAnswer::MoneyMissing ? World::Find() : nullptr)
        world->Refuse(Refusal::NotEnoughMoney);
    if (answer == SaleAnswer::Sold) {
        Service<GameSounds>().Play(GameSound::OpenChest);
        Service<IGameLogging>().OnChestUnlocked(chest.Name, price);
    }
    return result;
}

} // namespace

Task<RewardCheckResult> WorldRewards::GiveChest(const RewardData& reward, RewardSource source,
                                                ItemStatePointer sourceItem, RewardOptions options) {
    const auto& windows = Service<RewardWindows>();
    // These are settled entirely by their window: nothing is compiled, given or charged here. No
    // window, or a no from it, counts as ERROR.
    if (reward.IsPreset() || reward.Method == RewardMethod::IAPCHEST) {
        if (!windows.buyChest || !co_await windows.buyChest(reward, sourceItem)) co_return ERROR;
        Service<GameSounds>().Play(GameSound::OpenChest);
        co_return SUCCESS;
    }
    // Kept only to compare with after the wait. The board can change while the window is open, and
    // the reward must not land on another one.
    const World* world = World::Find();
    const bool isChoice = std::ranges::any_of(
        reward.Stuff, [](const auto& stuff) { return As<StuffChoice>(stuff) != nullptr; });
    if (isChoice) co_return co_await GiveChoice(reward, sourceItem, options);

    const MoneyList price = DrawPrice(*sourceItem);
    if (windows.openChest && !co_await windows.openChest(reward, sourceItem, price)) co_return ERROR;
    if (World::Find() != world) co_return ERROR; // it stayed on the other board
    // Compiled once, after the player has agreed, so that the gift and the film window below speak
    // of the same contents.
    const StuffList stuff = RewardCompiler::CompileRewardStuff(reward, options);
    const auto result = SellContents(*sourceItem, price,
                                     [&] { return GiveAtOnce(stuff, source, sourceItem.get(), options); });
    if (result != SUCCESS) co_return result;
    // The film window shows a single item, the first in the list; a chest without items skips it.
    const auto items = RewardCompiler::SplitStuff<StuffItem>(stuff).Found;
    const ItemData* first = items.empty() ? nullptr : ItemLoader::Instance().Get(items.front()->Name);
    if (first && windows.showFilmReward && !reward.VideoPlacementName.empty())
        windows.showFilmReward(*first, options.Coords);
    co_return SUCCESS;
}

// Closed without a choice it is still there.
Task<RewardCheckResult> WorldRewards::GiveChoice(const RewardData& reward, ItemStatePointer chest,
                                                 RewardOptions options) {
    const auto& windows = Service<RewardWindows>();
    // There is no default choice, so without the window the chest stays closed and unpaid.
    if (!windows.chooseFromChest) co_return ERROR;
    Service<IGameLogging>().OnChoiceChestOpen(chest->Name);
    const World* world = World::Find();
    const MoneyList price = DrawPrice(*chest);
    const StuffList chosen = co_await windows.chooseFromChest(reward, chest, price);
    // An empty list means that nothing was chosen. This comes before the sale, so neither money
    // nor the drawn choice is touched.
    if (chosen.empty() || World::Find() != world) co_return ERROR;
    co_return SellContents(*chest, price, [&] {
        const auto result = GiveAtOnce(chosen, RewardSource::CHOICE_CHEST, nullptr, options);
        // Forgotten only once the gift has succeeded. After a failed one the chest still holds the
        // same draw.
        if (result == SUCCESS) chest->DrawnChoice.clear();
        return result;
    });
}

} // namespace Purrfold
