// Gifts that depend on who gets them.
#include "board/BoardTest.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/StuffKinds.h"
#include "state/money/BoughtCloudRegions.h"
#include "state/offers/SpecialOfferStateList.h"

namespace Purrfold {
namespace {

using GiftTest = BoardTest;

// The lambda returns how many bubbles float in all, not how many this hut brought. The first hut
// makes it 1 and the second leaves it at 1, so the second brought none.
TEST_F(GiftTest, TheNeighboursGreetTheFirstHutOnly) {
    Play({". . . ."});
    const auto presents = [&](int x) {
        world->board.Place(Board::NewItem(*ItemLoader::Instance().Get("house_2")), {x, 0});
        return world->bubbles.All().size();
    };
    EXPECT_EQ(presents(0), 1u);
    EXPECT_EQ(presents(1), 1u);
}

TEST_F(GiftTest, AnOfferOfAGroupSuitsThePlayer) {
    Play({"."});
    // The list is emptied first, so that back() is the offer just given, and the cat power is set
    // before the group is worked out from it.
    const auto offerFor = [&](int catPower) {
        player.SpecialOffers->Clear();
        player.SetCatPower(catPower);
        player.UpdateUserPriorityGroup();
        WorldRewards::Instance().GiveStuff(std::make_shared<StuffGroupOffer>("homecoming"),
                                           RewardSource::QUEST);
        return player.SpecialOffers->Items().back()->Name;
    };
    EXPECT_EQ(offerFor(100), "offer_cats");
    EXPECT_EQ(offerFor(2500), "offer_isles");
    const auto isles = player.SpecialOffers->Items().back();
    EXPECT_FALSE(isles->SellsWhatHeOwns());
    // Owning the isle changes the choice: a power of 2500 brought offer_isles above and brings
    // offer_cats from here on.
    BoughtCloudRegions::Instance().OnIsleGiven("isle_lagoon");
    EXPECT_TRUE(isles->SellsWhatHeOwns());
    EXPECT_EQ(offerFor(2500), "offer_cats") << "nobody pays for land that he has";
}

} // namespace
} // namespace Purrfold
