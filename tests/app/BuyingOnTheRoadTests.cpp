// Buying with the whole game around it: the till, the thanks, and a gift that waits until the player is home.
#include "RoadGame.h"
#include "board/World.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/net/HttpClient.h"
#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"
#include "online/IOnlineService.h"
#include "state/offers/SpecialOfferStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"
#include "ui/purchases/PurchaseButton.h"

using namespace Purrfold;

namespace {

std::size_t BubblesAtHome() {
    return World::Find()->bubbles.All().size();
}

TEST(BuyingOnTheRoadTest, AGiftForTheCampWaitsThere) {
    RoadGame game;
    Service<HttpClient>().PretendReach(NetworkReach::LocalNetwork);
    // The network has to be within reach before the online service starts, and the second after it
    // lets the service get ready for the till.
    Service<IOnlineService>().Initialize();
    game.Play(1);
    game.Start("Camp");
    // Counted while the camp is loaded, because World::Find() looks at the place where the player
    // is now.
    const std::size_t bubbles = BubblesAtHome();
    Service<GameScene>().LoadMap();
    game.Settle();
    const int gems = Player().Money->GetMoneyValue(MoneyName::GEMS);

    Service<Doors>().shop(ShopTabType::Real);
    game.Play(1);
    Object& cards = game.Need("ShopWindow/Window/Body/List/Content");
    game.Tap(cards.Children()[2]->NeedChild("Foot/Buy")); // after the film and the smallest one
    game.Play(1);
    game.Tap("PretendPaymentWindow/Window/Buttons/Pay");
    game.Play(2);
    // The gems of this pack come at once, even on the map. Only the part that needs the board has
    // to wait, and the window must say so.
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), gems + 270);
    ASSERT_TRUE(game.Find("ReceivedWindow"));
    EXPECT_EQ(game.Need("ReceivedWindow/Window/Body/Text").Need<Label>().Text(),
              Translate("purchase_waits_at_home"));
    game.SavePicture("bought_on_the_map");
    game.Tap("ReceivedWindow/Window/Buttons/Ok");
    game.Play(1);

    Service<GameScene>().LoadCamp();
    game.Settle();
    // Exactly one bubble more: the gift has arrived, and once only. The gems are checked again
    // below, since unpacking at home must not pay them a second time.
    EXPECT_EQ(BubblesAtHome(), bubbles + 1);
    game.SavePicture("gift_at_home");
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), gems + 270);
}

// Offers are handed over at home.
TEST(BuyingOnTheRoadTest, AnOfferThatIsPaidForHasNoPriceAnyMore) {
    RoadGame game;
    Service<HttpClient>().PretendReach(NetworkReach::LocalNetwork);
    Service<IOnlineService>().Initialize();
    game.Play(1);
    game.Start("Camp");
    Player().IsCampEnabled = true;
    Player().SpecialOffers->Add("offer_starter");
    // The offer is given in the camp but bought on an island, where it can be paid for and not yet
    // handed over.
    Service<GameScene>().LoadLevel("level_2");
    game.Travel();
    // Windows left from the arrival or from the purchase would lie over the offer's button, so all
    // are closed before it is tapped.
    const auto closeAll = [&] {
        for (Window* window : Service<IWindowManager>().GetWindows())
            window->Close(Immediately::Yes);
        game.Play(1);
    };
    closeAll();
    game.Tap("offer_starter");
    game.Play(1);
    // Kept as one path, since the button that is tapped to buy is the same one whose state is
    // looked at after the payment.
    const char* buy = "SpecialOfferWindow/Window/Buttons/Buy";
    game.Tap(buy);
    game.Play(1);
    game.Tap("PretendPaymentWindow/Window/Buttons/Pay");
    game.Play(3);
    closeAll();
    game.Tap("offer_starter");
    game.Play(1);
    // Until the player is home the offer can still be opened, but its button must not take a
    // payment again.
    EXPECT_EQ(game.Need(buy).Need<PurchaseButton>().GetState(), PurchaseButton::State::Owned);
    game.SavePicture("offer_waits_at_home");
    closeAll();
    Service<GameScene>().LoadCamp();
    game.Travel();
    // At home the offer is handed over, and its button goes with it.
    EXPECT_FALSE(game.Find("offer_starter"));
}

} // namespace
