// The offer tray in the whole game: what it opens by itself, what is sold there, and what a kill leaves.
#include "RoadGame.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/texts/TranslateManager.h"
#include "framework/windows/WindowManager.h"
#include "shop/offers/OfferViewInTray.h"
#include "state/offers/OffersShowcaseStateList.h"
#include "state/offers/SpecialOfferStateList.h"

namespace Purrfold {
namespace {

void CloseAll(RoadGame& game) {
    for (int i = 0; i < 10 && !Service<IWindowManager>().GetWindows().empty(); ++i) {
        for (Window* window : Service<IWindowManager>().GetWindows())
            window->Close();
        game.Play(1);
    }
}

void HoldOffers(RoadGame& game) {
    game.Start("Camp");
    Player().SetCatPower(20); // he has settled in
    CloseAll(game);
    Player().SpecialOffers->Add("offer_starter");
    game.Play(1.5);
    CloseAll(game);
    Player().OffersShowcaseStates->Add(
        std::make_shared<OffersShowcaseState>(*OffersShowcaseLoader::Instance().Get("fair_welcome")));
    game.Play(1.5);
}

TEST(OfferScreens, EachOfferOpensByItselfOnceAndNeverOnAnIsland) {
    RoadGame game;
    game.Start("Camp");
    Player().SetCatPower(20); // he has settled in
    CloseAll(game);
    Player().SpecialOffers->Add("offer_starter");
    game.Play(1.5);
    EXPECT_TRUE(game.Find("SpecialOfferWindow"));
    CloseAll(game);
    Service<GameScene>().LoadLevel("level_2");
    game.Settle();
    CloseAll(game);
    game.PassPeace();
    Player().SpecialOffers->Add("offer_fish");
    game.Play(1.5);
    EXPECT_FALSE(game.Find("SpecialOfferWindow"));
    EXPECT_TRUE(game.Find("offer_fish"));
    Service<GameScene>().LoadCamp();
    game.Settle();
    game.Play(1);
    EXPECT_TRUE(game.Find("SpecialOfferWindow")) << "the one that was not shown yet";
    CloseAll(game);
    Service<GameScene>().LoadCamp();
    game.Settle();
    game.Play(1);
    EXPECT_FALSE(game.Find("SpecialOfferWindow"));
}

TEST(OfferScreens, SomeThingsAtHomeLeadToTheStore) {
    RoadGame game;
    game.Start("Camp");
    CloseAll(game);
    World& world = *World::Find();
    for (const auto& [thing, window] :
         {std::pair("letterbox", "SubscriptionWindow"), std::pair("chest_captain", "SuggestBuyBigWindow"),
          std::pair("chest_gem", "GemChestWindow")}) {
        const CellCoords cell = world.board.Indexes.EmptyFields.Cells().front();
        const ItemId item = world.board.Place(Board::NewItem(*ItemLoader::Instance().Get(thing)), cell);
        game.Play(0.5);
        world.items.Tap(item);
        game.Play(2);
        EXPECT_TRUE(game.Find(window)) << thing;
        game.SavePicture(std::string("home_") + thing);
        CloseAll(game);
        EXPECT_TRUE(world.board.Find(item)) << thing << " stays until it is paid";
    }
}

TEST(OfferScreens, PicturesInThreeLanguages) {
    RoadGame game;
    HoldOffers(game);
    for (const char* language : {"English", "Russian", "Korean"}) {
        Service<ITranslateManager>().SetCulture(language);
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
