// Chests: opened for a price, a film or nothing; some let the player choose.
#include "board/World.h"
#include "board/rewards/StuffGivers.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/ItemLoader.h"
#include "data/rewards/RewardCompiler.h"
#include "state/outside/GameLogging.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {
using enum RewardCheckResult;

// Takes the chest's price, and gives it back unless the chest was emptied.
class ChestPrice {
public:
    explicit ChestPrice(const ItemState& chest)
        : _name(chest.Name) {
        for (const StuffMoney& price : chest.GetProto() ? chest.GetProto()->DropRewardCost : MoneyList())
            _price.emplace_back(price.Name, price.GetCount());
    }
    ~ChestPrice() {
        for (const StuffMoney& price : _isTaken ? _price : MoneyList())
            Player().Money->AddMoneyValue(price.Name, price.GetCount(), nullptr, MoneyCap::Ignored);
    }
    ChestPrice(const ChestPrice&) = delete;

    bool Take() {
        _isTaken = Player().Money->TakeMoney(_price).empty();
        if (World* world = _isTaken ? nullptr : World::Find()) world->Refuse(Refusal::NotEnoughMoney);
        return _isTaken;
    }
    void Spend() {
        _isTaken = false;
        if (_price.empty()) return;
        auto& reports = Service<IGameLogging>();
        reports.BalanceSpend(BalanceText(_price), "chest_open");
        if (const int gems = GetGemsCost(_price); gems > 0)
            reports.OnAnyEvent("[chest]unlocked", {{"textID", _name}, {"gems_spent", std::int64_t(gems)}});
    }

private:
    const std::string _name;
    MoneyList _price;
    bool _isTaken = false;
};

} // namespace

Task<RewardCheckResult> WorldRewards::GiveChest(const RewardData& reward, RewardSource source,
                                                ItemStatePointer sourceItem, RewardOptions options) {
    const auto& windows = Service<RewardWindows>();
    if (reward.IsPreset() || reward.Method == RewardMethod::IAPCHEST)
        co_return windows.buyChest&& co_await windows.buyChest(reward, sourceItem) ? SUCCESS : ERROR;
    const World* world = World::Find();
    const bool isChoice = std::ranges::any_of(
        reward.Stuff, [](const auto& stuff) { return As<StuffChoice>(stuff) != nullptr; });
    if (isChoice) co_return co_await GiveChoice(reward, sourceItem, options);

    if (windows.openChest && !co_await windows.openChest(reward, sourceItem)) co_return ERROR;
    if (World::Find() != world) co_return ERROR; // it stayed on the other board
    const StuffList stuff = RewardCompiler::CompileRewardStuff(reward, options);
    if (const Refusal why = WhyNothingFits(stuff); why != Refusal::None) {
        if (World* here = World::Find()) here->Refuse(why);
        co_return RewardCheckResult::OVERFLOW;
    }
    ChestPrice price(*sourceItem);
    if (!price.Take()) co_return ERROR;
    const auto result = GiveAtOnce(stuff, source, sourceItem.get(), options);
    if (result != SUCCESS) co_return result;
    price.Spend();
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
    if (!windows.chooseFromChest) co_return ERROR;
    Service<IGameLogging>().OnAnyEvent("[choice_chest] chest open", {{"item_id", chest->Name}});
    const World* world = World::Find();
    const StuffList chosen = co_await windows.chooseFromChest(reward, chest);
    if (chosen.empty() || World::Find() != world) co_return ERROR;
    ChestPrice price(*chest);
    if (!price.Take()) co_return ERROR;
    const auto result = GiveAtOnce(chosen, RewardSource::CHOICE_CHEST, nullptr, options);
    if (result != SUCCESS) co_return result;
    price.Spend();
    chest->DrawnChoice.clear();
    co_return SUCCESS;
}

} // namespace Purrfold
