// Islands may be won again and again, for fish that are bought with gems. Nobody shall live on that.
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/catalogue/LevelLoader.h"
#include "month/Resident.h"
#include "shop/Worth.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {

// Somebody who has all that an island gives once, and no room for surprises in his album.
void MakeOldHand(const std::string& island) {
    constexpr int usualCatPower = 150, manyCycles = 100;
    PlayerJState& player = Player();
    while (!player.GetLevelByName(island)) {
        player.Levels[player.Levels.Count() - 1]->SetCount(1);
        player.UpdateLastLevel();
    }
    player.GetLevelByName(island)->SetCount(3);
    player.GetLevelByName(island)->CyclesCount = manyCycles;
    player.SetCatPower(usualCatPower);
    for (const ItemData* item : ItemLoader::Instance().GetAll())
        player.KnownItemsAndCats.push_back(item->Name);
}

} // namespace

TEST(IslandTradeTest, NoIslandPaysForItsFish) {
    std::vector<std::string> islands;
    {
        const GameContext tables;
        islands = LevelLoader::Instance().GetAllLevels();
    }
    for (const std::string& island : islands) {
        constexpr int wins = 12;
        Resident player(Purse::NeverPays, 5);
        MakeOldHand(island);
        player.PlayIsland(island);
        Player().OwedToCamp.clear();
        player.diary = {};
        for (int i = 0; i < wins; ++i) {
            Player().Money->SetMoneyValue(MoneyName::COINS, 0); // a full purse would hide what he earns
            EXPECT_TRUE(player.PlayIsland(island).hasWon) << island;
        }
        const StuffList things = Player().OwedToCamp;
        player.game.Enter("Camp"); // where they are merged
        Worth worth(fairGem);
        const double earned = player.diary.earned[MoneyName::COINS] +
                              player.diary.earned[MoneyName::GEMS] * fairGem + worth.Of(things);
        const double fish = worth.OfMoney(ConstantsLoader::Instance().Get().PricePowerPerUnit);
        EXPECT_LT(earned / wins, LevelLoader::Instance().Get(island)->Power * fish) << island;
    }
}

} // namespace Purrfold
