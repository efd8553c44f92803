// What the tables promise to each other, so that nobody earns without end and nothing stays out of reach.
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "data/settings/AllSettings.h"
#include "data/settings/ShopItemSettings.h"
#include "engine/base/Log.h"

#include <set>

namespace Purrfold {
namespace {

constexpr double coinsForAGem = 2500. / 45; // at the shop's best rate
constexpr int often = 1000;                 // purchases, after which no price rises any more

// In coins, for somebody who merges and sells as cleverly as he can.
class Worth {
public:
    double Of(const StuffList& stuffs) {
        double sum = 0;
        for (const auto& stuff : stuffs)
            if (const auto money = As<StuffMoney>(stuff))
                sum += OfMoney({*money});
            else if (const auto item = As<StuffItem>(stuff))
                sum += item->GetCount() * OfItem(item->Name);
            else if (const auto cat = As<StuffCat>(stuff))
                sum += cat->GetCount() * OfCat(cat->Name);
        return sum;
    }
    static double OfMoney(const MoneyList& money) {
        double sum = 0;
        for (const StuffMoney& one : money)
            sum += one.GetCount() * (one.Name == MoneyName::COINS  ? 1
                                     : one.Name == MoneyName::GEMS ? coinsForAGem
                                                                   : 0);
        return sum;
    }

private:
    static constexpr double fiveMakeTwo = 0.4;

    double OfItem(const std::string& name) {
        const auto [known, isNew] = _known.try_emplace(name, 0);
        const ItemData* item = ItemLoader::Instance().Get(name);
        if (!isNew || !item) return known->second;
        double worth = OfMoney(item->SellCost);
        if (item->MergeResult) worth = std::max(worth, fiveMakeTwo * OfItem(item->MergeResult->GetOne()));
        if (item->Disposable && item->DropReward)
            worth = std::max(worth, WhatIsIn(*item) - OfMoney(item->DropRewardCost));
        return _known[name] = worth;
    }
    double WhatIsIn(const ItemData& chest) {
        constexpr int draws = 300;
        double sum = 0;
        for (const std::string& name : chest.DropReward->Get())
            if (const RewardData* reward = RewardLoader::Instance().Get(name))
                for (int i = 0; i < draws; ++i)
                    sum += Of(RewardCompiler::CompileRewardStuff(*reward)) / draws;
        return sum;
    }
    static double OfCat(const std::string& name) {
        const CatData* cat = CatLoader::Instance().Get(name);
        if (!cat) return 0;
        const std::string next = name.substr(0, name.size() - 1) + std::to_string(cat->Level + 1);
        return std::max(OfMoney(cat->SellCost), fiveMakeTwo * OfCat(next));
    }

    std::map<std::string, double> _known;
};

struct FairTrade : testing::Test {
    GameContext context;

    FairTrade() {
        Service<LogHub>().SetConsole(false);
        BindSettings(context);
        for (ISettings* settings : AllSettings(context))
            settings->Initialize();
    }

    // Each good of the home shop that has a price.
    template <class Look> static void ForEachGood(Look look) {
        const auto& goods = Service<IShopItemSettingsProvider>().Settings();
        for (const ShopSlotData* slot : LevelLoader::Instance().Get("Camp")->ShopSlots)
            for (const auto& candidate : slot->Items->List)
                look(*slot, *goods.Find(candidate.Result));
    }
};

TEST_F(FairTrade, NothingSellsForMoreThanItCosts) {
    Worth worth;
    ForEachGood([&](const ShopSlotData& slot, const ShopItemSettings& good) {
        if (slot.RequiredSlots.empty())
            EXPECT_LE(worth.Of({good.GetShopItemData()->AsStuff}),
                      Worth::OfMoney(good.GetCostWithProgress(often)))
                << good.ID;
        else
            EXPECT_EQ(good.GetBuyCap(), 1) << good.ID << " is a present, and comes once";
    });
}

TEST_F(FairTrade, TheSmallestPurseHoldsEveryPrice) {
    const MoneyList& caps = PlayerLoader::Instance().Get().MaxMoney;
    const auto check = [&](const MoneyList& price, const std::string& what) {
        for (const StuffMoney& one : price) {
            const auto cap = std::ranges::find(caps, one.Name, &StuffMoney::Name);
            EXPECT_TRUE(cap == caps.end() || one.GetCount() <= cap->GetCount()) << what;
        }
    };
    ForEachGood([&](const ShopSlotData&, const ShopItemSettings& good) {
        check(good.GetCostWithProgress(often), good.ID);
    });
    for (const ItemData* item : ItemLoader::Instance().GetAll())
        check(item->UpgradeCost, item->Name);
}

TEST_F(FairTrade, AChestThatOneWaitsForIsCheaperThanANewOne) {
    const auto& goods = Service<IShopItemSettingsProvider>().Settings();
    for (const char* chest : {"chest_2", "chest_3", "chest_4"})
        EXPECT_LT(TimedChestLoader::Instance().Get(chest)->BasicCost * coinsForAGem,
                  Worth::OfMoney(goods.Find(chest)->GetCostWithProgress(0)) + 1)
            << chest;
}

TEST_F(FairTrade, TheMagicHatShowsFourDifferentThings) {
    const RewardData* hat = RewardLoader::Instance().Get("open_chest_choice");
    for (int i = 0; i < 50; ++i) {
        std::set<std::string> names;
        const auto choice = RewardCompiler::CompileChoiceStuff(*hat);
        for (const auto& stuff : choice->Items)
            names.insert(As<StuffItem>(stuff)->Name);
        EXPECT_EQ(names.size(), 4u);
    }
}

} // namespace
} // namespace Purrfold
