// The offer tray in the whole game: what it opens by itself, what is sold there, and what a kill leaves.
#include "RoadGame.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardLoader.h"
#include "data/texts/TranslateManager.h"
#include "framework/windows/WindowManager.h"
#include "shop/offers/OfferViewInTray.h"
#include "state/offers/OffersShowcaseStateList.h"
#include "state/offers/SpecialOfferStateList.h"

namespace Purrfold {
namespace {

// Offers and fairs are put straight into the player's state, the game plays on, and the tests look
// in the scene for the windows and tray buttons that follow. CloseAll works in rounds with a
// second of play after each, since closing one window can let another come, and it gives up after
// ten. HoldOffers uses it to get past the windows that open by themselves. The player is reached
// through shared calls, so a RoadGame must exist before either helper is used.
void CloseAll(RoadGame& game) {
    for (int i = 0; i < 10 && !Service<IWindowManager>().GetWindows().empty(); ++i) {
        for (Window* window : Service<IWindowManager>().GetWindows())
            window->Close();
        game.Play(1);
    }
}

// Each offer is added, given time to open its own window, and closed again before the next one.
// Afterwards both wait in the tray, and a window seen later was opened by a tap.
void HoldOffers(RoadGame& game) {
    game.Start("Camp");
    Player().SetCatPower(20); // he has settled in
    Player().SetStarCount(25);
    CloseAll(game);
    Player().SpecialOffers->Add("offer_starter");
    game.Play(6);
    CloseAll(game);
    Player().OffersShowcaseStates->Add(
        std::make_shared<OffersShowcaseState>(*OffersShowcaseLoader::Instance().Get("fair_welcome")));
    game.Play(6);
}

// Three steps: the first offer opens at home; the second, given on an island, shows only its
// button there and opens on coming home; a further homecoming opens nothing, as both have been
// shown.
TEST(OfferScreens, EachOfferOpensByItselfOnceAndNeverOnAnIsland) {
    RoadGame game;
    game.Start("Camp");
    Player().SetCatPower(20); // he has settled in
    Player().SetStarCount(25);
    CloseAll(game);
    Player().SpecialOffers->Add("offer_starter");
    game.Play(6);
    EXPECT_TRUE(game.Find("SpecialOfferWindow"));
    CloseAll(game);
    Service<GameScene>().LoadLevel("level_2");
    game.Settle();
    CloseAll(game);
    // The quiet time after closed windows is over before the offer comes, so a missing window can
    // only be due to the island.
    game.PassPeace();
    Player().SpecialOffers->Add("offer_fish");
    game.Play(6);
    EXPECT_FALSE(game.Find("SpecialOfferWindow"));
    EXPECT_TRUE(game.Find("offer_fish"));
    Service<GameScene>().LoadCamp();
    game.Settle();
    game.Play(6);
    EXPECT_TRUE(game.Find("SpecialOfferWindow")) << "the one that was not shown yet";
    CloseAll(game);
    // The camp is loaded once more to give the offer a second chance to open.
    Service<GameScene>().LoadCamp();
    game.Settle();
    game.Play(6);
    EXPECT_FALSE(game.Find("SpecialOfferWindow"));
}

// No fair of the tables sells for a festival's island yet.
TEST(OfferScreens, ACardShowsWhatGoesWhere) {
    RoadGame game;
    game.Start("Camp");
    CloseAll(game);
    const auto& preset = *PresetsLoader::Instance().Get("purrfold.offer.fair_treasure_welcome");
    // The catalogue hands out const entries, and here they are changed in place. This has to
    // happen before the fair is added and its window is built from them.
    auto* camp = const_cast<RewardData*>(preset.Rewards().at(0));
    auto* island = const_cast<RewardData*>(RewardLoader::Instance().Get("bundle_small"));
    // This method sends the second reward to the festival's island, while the first stays with the
    // camp. One card then has goods for two places and must show its double form.
    island->Method = RewardMethod::EVENT_LEVEL;
    island->Stuff = {std::make_shared<StuffItem>("party_2", 3), std::make_shared<StuffItem>("party_3")};
    // Emptied so that the island's part holds just the two things above.
    island->MultiStuff.clear();
    camp->Stuff = {std::make_shared<StuffItem>("chest_4"), std::make_shared<StuffCat>("siamese_3", 1)};
    const_cast<PresetData&>(preset).RewardIds = {camp->Name, island->Name};
    Player().OffersShowcaseStates->Add(
        std::make_shared<OffersShowcaseState>(*OffersShowcaseLoader::Instance().Get("fair_welcome")));
    game.Play(1.5);
    CloseAll(game);
    game.Tap("fair_welcome");
    game.Play(1.5);
    const std::string card = "OffersShowcaseWindow/Window/Body/Content/fair_treasure_welcome/";
    EXPECT_TRUE(game.Need(card + "Double").IsActive());
    EXPECT_FALSE(game.Need(card + "Single").IsActive());
    // The chest and the cat make two, and the gems the reward already had make three. The island's
    // part has its two things and no more.
    EXPECT_EQ(game.Need(card + "Double/Camp/Rewards").Children().size(), 3u) << "with the gems";
    EXPECT_EQ(game.Need(card + "Double/EventLevel/Rewards").Children().size(), 2u);
    game.SavePicture("offer_two_places");
}

TEST(OfferScreens, SomeThingsAtHomeLeadToTheStore) {
    RoadGame game;
    game.Start("Camp");
    CloseAll(game);
    World& world = *World::Find();
    for (const auto& [thing, window] :
         {std::pair("letterbox", "SubscriptionWindow"), std::pair("chest_captain", "SuggestBuyBigWindow"),
          std::pair("chest_gem", "GemChestWindow")}) {
        // Takes the first free cell, so the camp must have at least one.
        const CellCoords cell = world.board.Indexes.EmptyFields.Cells().front();
        const ItemId item = world.board.Place(Board::NewItem(*ItemLoader::Instance().Get(thing)), cell);
        game.Play(0.5);
        world.items.Tap(item);
        game.Play(2);
        EXPECT_TRUE(game.Find(window)) << thing;
        game.SavePicture(std::string("home_") + thing);
        CloseAll(game);
        // Looked up by the id it got when it was placed: the very same thing must still lie there
        // after its window was closed without paying.
        EXPECT_TRUE(world.board.Find(item)) << thing << " stays until it is paid";
    }
}

// Expects nothing by itself; the pictures are there to be looked at.
TEST(OfferScreens, PicturesInThreeLanguages) {
    RoadGame game;
    HoldOffers(game);
    for (const char* language : {"English", "Russian", "Korean"}) {
        Service<ITranslateManager>().SetCulture(language);
        // From the second language on, this also closes the fair's window, which the round before
        // left open. The language is changed first, so the windows opened below are built with it.
        CloseAll(game);
        game.SavePicture(std::string("offer_tray_") + language);
        game.Tap("offer_starter");
        game.Play(1.5);
        game.SavePicture(std::string("offer_window_") + language);
        CloseAll(game);
        game.Tap("fair_welcome");
        game.Play(1.5);
        game.SavePicture(std::string("offer_fair_") + language);
    }
}

} // namespace
} // namespace Purrfold
