// What the tables promise to each other, so that nobody earns without end and nothing stays out of reach.
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/EventShopLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/settings/AllSettings.h"
#include "data/settings/ShopItemSettings.h"
#include "engine/base/Log.h"
#include "shop/Worth.h"

#include <functional>
#include <set>

namespace Purrfold {
namespace {

constexpr int often = 1000; // purchases, after which no price rises any more

struct AtHome final : CurrentLocation {
    bool IsCamp() const override { return true; }
};

// Brings up the settings and tables alone, without a board or a store. The location is bound
// before the settings are initialized, so whatever asks for it on the way finds the player at
// home.
struct FairTrade : testing::Test {
    GameContext context;

    FairTrade() {
        Service<LogHub>().SetConsole(false);
        BindSettings(context);
        context.Bind<CurrentLocation>(std::make_unique<AtHome>());
        for (ISettings* settings : AllSettings(context))
            settings->Initialize();
    }

    // Each good of the home shop that has a price.
    template <class Look> static void ForEachGood(Look look) {
        // Visits all candidates of a slot, not just the one on show. A good that stands in two
        // slots is visited twice, and one without settings breaks the walk, since the result of
        // Find is used unchecked.
        const auto& goods = Service<IShopItemSettingsProvider>().Settings();
        for (const ShopSlotData* slot : LevelLoader::Instance().Get("Camp")->ShopSlots)
            for (const auto& candidate : slot->Items->List)
                look(*slot, *goods.Find(candidate.Result));
    }
};

TEST_F(FairTrade, NothingSellsForMoreThanItCosts) {
    for (const double gem : {shopGem, fairGem}) {
        Worth worth(gem);
        ForEachGood([&](const ShopSlotData& slot, const ShopItemSettings& good) {
            // A slot that requires others is a present, so its price says nothing; the cap of one
            // purchase keeps it from being a source of income. For the rest, the highest price
            // counts, with 1 allowed for rounding: contents worth 100.8 pass at a price worth 100,
            // but 101.5 don't.
            if (slot.RequiredSlots.empty())
                EXPECT_LE(worth.Of({good.GetShopItemData()->AsStuff}),
                          worth.OfMoney(good.GetCostWithProgress(often)) + 1)
                    << good.ID << ", a gem at " << gem;
            else
                EXPECT_EQ(good.GetBuyCap(), 1) << good.ID << " is a present, and comes once";
        });
    }
}

TEST_F(FairTrade, TheSmallestPurseHoldsEveryPrice) {
    const MoneyList& caps = PlayerLoader::Instance().Get().MaxMoney;
    const auto check = [&](const MoneyList& price, const std::string& what) {
        for (const StuffMoney& one : price) {
            const auto cap = std::ranges::find(caps, one.Name, &StuffMoney::Name);
            // A price may equal the cap, so with a cap of 500 a price of 500 passes and 501 fails.
            // Money without a cap always passes.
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
    // BasicCost is in gems, and shopGem brings it to the same measure as OfMoney. The new chest is
    // taken at its first price, before any purchase has raised it.
    const Worth worth(shopGem);
    const auto& goods = Service<IShopItemSettingsProvider>().Settings();
    for (const char* chest : {"chest_2", "chest_3", "chest_4"})
        EXPECT_LT(TimedChestLoader::Instance().Get(chest)->BasicCost * shopGem,
                  worth.OfMoney(goods.Find(chest)->GetCostWithProgress(0)) + 1)
            << chest;
}

TEST_F(FairTrade, TheMagicHatShowsFourDifferentThings) {
    const RewardData* hat = RewardLoader::Instance().Get("open_chest_choice");
    for (int i = 0; i < 50; ++i) {
        // A set drops repeated names, so one thing shown twice leaves three names instead of four.
        std::set<std::string> names;
        const auto choice = RewardCompiler::CompileChoiceStuff(*hat);
        for (const auto& stuff : choice->Items)
            names.insert(As<StuffItem>(stuff)->Name);
        EXPECT_EQ(names.size(), 4u);
    }
}

TEST_F(FairTrade, NoFestivalThingEarnsBackItsPoints) {
    // Five make two, and each brings points.
    const std::function<double(const ItemData&)> pointsIn = [&](const ItemData& item) {
        const ItemData* next =
            item.MergeResult ? ItemLoader::Instance().Get(item.MergeResult->GetOne()) : nullptr;
        if (!next || !item.MergeBonusResult) return 0.;
        double points = pointsIn(*next);
        for (const auto& bonus : item.MergeBonusResult->List)
            for (const auto& stuff : RewardLoader::Instance().Get(bonus.Result)->Stuff)
                if (const auto gift = As<StuffEventPoint>(stuff)) points += gift->GetCount();
        return 0.4 * points;
    };
    // Goods that cost no points are left out, because 0 < 0 would fail for them.
    for (const char* island : {"event_festival", "event_lanterns", "event_snow"})
        for (const EventShopItemData* good : EventShopLoader::Instance().Load(island))
            if (good->Points > 0) EXPECT_LT(pointsIn(*good->Item), good->Points) << good->Item->Name;
}

} // namespace
} // namespace Purrfold
