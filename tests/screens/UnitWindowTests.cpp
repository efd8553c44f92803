// The windows about cats and helpers, opened and used over a board.
#include "data/formats/StuffKinds.h"
#include "ui/UiPlay.h"

#include "agents/WorldAgents.h"
#include "agents/view/UnitsView.h"
#include "board/Neighbours.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ItemData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/settings/AutomergerSettings.h"
#include "engine/ui/Button.h"
#include "screens/BindUnits.h"
#include "screens/cats/CatHouseWindow.h"
#include "screens/cats/CatWindow.h"
#include "screens/helpers/AutomergerPopups.h"
#include "screens/helpers/AutomergerWindow.h"
#include "screens/items/ItemScreens.h"
#include "state/outside/Ads.h"
#include "state/settings/SettingsPreset.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffInfo.h"

using namespace Purrfold;

namespace {

// Sets up a Camp board with the unit windows and the HUD. The setup lambda captures nothing and is
// handed to the base constructor, so it works on the game it is given and cannot touch members of
// this struct.
struct UnitWindows : BoardScenePlay {
    UnitWindows()
        : BoardScenePlay("Camp", 5, [](GameContext& game) {
            AddFrameworkComponents(game.Get<ComponentRegistry>());
            AddTextComponents(game.Get<ComponentRegistry>());
            // The manager is filled with both groups of windows before it is moved into the game;
            // after the move this pointer is empty and can register nothing more.
            auto windows = std::make_unique<WindowManager>();
            RegisterGeneralWindows(*windows);
            RegisterUnitWindows(*windows);
            game.Bind<IWindowManager>(std::move(windows));
            game.Bind<IADManager>(std::make_unique<IADManager>());
            BindUi(game);
            BindAgents(game);
            BindAgentsView(game);
            BindUnitScreens(game);
        }) {
        Service<ITranslateManager>().SetCulture("English");
        // The HUD has to be open because some tests read from it, such as the alert that tells why
        // nobody is woken.
        OpenHud();
        Play(2.2);
    }
    WorldAgents& Agents() { return *WorldAgents::Find(); }
    std::string TextOf(std::string_view path) { return Need(path).Need<Label>().Text(); }
    // Returns a cat that has gone to sleep in a house. With its stamina set to 0 the cat goes
    // there by itself while the game plays on, so callers can then find the house through
    // CatHouseID().
    std::shared_ptr<CatState> AddSleeper(const char* name) {
        auto cat = Agents().cats.AddCatAtRandomPosition(*CatLoader::Instance().Get(name));
        cat->SetStamina(0);
        // The limit of 60 steps keeps a cat that does not fall asleep from hanging the test. It is
        // then returned awake, which is why some callers assert the house or the number of
        // sleepers before they go on.
        for (int i = 0; i < 60 && !cat->IsSleeping(); ++i)
            Play(1);
        return cat;
    }
    // Plays one step before the picture, so what was opened just before has time to appear.
    void Show(const std::string& picture) {
        Play(1);
        SavePicture(picture);
    }
};

TEST(CatWindows, ACatTellsAboutItself) {
    UnitWindows play;
    const auto state = play.Agents().cats.AddCatAtRandomPosition(*CatLoader::Instance().Get("siamese_4"));
    state->SetStamina(3);
    Service<IWindowManager>().Show<CatWindow>({state});
    play.Show("cat_window");
    EXPECT_EQ(play.TextOf("Window/Title/Text"), state->Nick);
    // The number after the slash is left open, so another maximum of stamina for this cat does not
    // break the test.
    EXPECT_TRUE(play.TextOf("Window/Body/Stamina/Text").starts_with("3/"));
}

TEST(CatWindows, NoCatIsSoldByOneTap) {
    UnitWindows play;
    // The constructor does not bind the item screens, and the sell button tapped below belongs to
    // the panel they show for a selection.
    BindItemScreens(play.context);
    ShowBoardScreens();
    Player().SetItemInfoOpened(true);
    // With this setting on, the tap on SellButton leads to a question. The cat has to remain in
    // the level state until that question is answered with Sell.
    SettingsPreset::GameSettings().sellConfirm = true;
    const auto state = play.Agents().cats.AddCatAtRandomPosition(*CatLoader::Instance().Get("tabby_1"));
    World::Find()->selection.Select(state);
    play.Show("cat_for_sale");
    play.Tap("Inside/SellButton");
    play.Play(1);
    // Looks the cat up by its ID in the level state, so a cat that merely vanished from view would
    // not count as sold.
    EXPECT_TRUE(World::Find()->levelState.Cats.Contains(state->ID));
    ASSERT_TRUE(Service<IWindowManager>().GetWindow("SellConfirmWindow"));
    play.Show("cat_sell_confirm");
    play.Tap("SellConfirmWindow/Window/Buttons/Sell");
    play.Play(1);
    EXPECT_FALSE(World::Find()->levelState.Cats.Contains(state->ID));
}

TEST(CatWindows, AHouseWakesAllForGems) {
    UnitWindows play;
    const auto sleeper = play.AddSleeper("tabby_3");
    const CatHouse* home = play.Agents().houses.Find(sleeper->CatHouseID());
    ASSERT_TRUE(home);
    // Waking this sleeper costs 3 gems: 7 are left while the question stands, and 7 - 3 = 4 after
    // Yes.
    Player().Money->SetMoneyValue(MoneyName::GEMS, 7);
    Service<IWindowManager>().Show<CatHouseWindow>({home->item});
    play.Show("cat_house_window");
    play.Tap("CatHouseWindow/Window/Buttons/Pay");
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), 7) << "it asks first";
    play.Show("gems_question");
    play.Tap("MessageWindow/Window/Buttons/Yes");
    play.Play(1);
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), 4);
    EXPECT_EQ(sleeper->Stamina(), sleeper->GetProto()->MaxStamina);
    play.Play(1);
    // With its sleeper awake the house window has to close by itself; no tap or CloseAll is made
    // for it here.
    EXPECT_FALSE(Service<IWindowManager>().GetWindow(CatHouseWindow::Id));
}

// Tries both ways of waking a house, Pay and Video, once the houses may no longer be quit. Both
// must end in the alert, with the gems untouched and the sleeper still asleep.
TEST(CatWindows, WhileEnoughCatsAreUpNobodyIsWokenForMoneyOrAFilm) {
    UnitWindows play;
    const auto sleeper = play.AddSleeper("tabby_3");
    auto& cats = play.Agents().cats;
    const ItemId house = play.Agents().houses.Find(sleeper->CatHouseID())->item;
    // Replaces the ad manager bound by the constructor before the house window is opened for the
    // first time.
    play.context.Bind<IADManager>(std::make_unique<EndlessFilms>());
    // The number of awake cats needed is not written here: cats are added until CanQuitHouseIdle()
    // turns false, and that is also what ends the loop.
    while (cats.CanQuitHouseIdle())
        cats.AddCatAtRandomPosition(*CatLoader::Instance().Get("tabby_1"));
    Player().Money->SetMoneyValue(MoneyName::GEMS, 7);
    auto& windows = Service<IWindowManager>();
    for (const char* button : {"Pay", "Video"}) {
        play.Play(3); // the answer before is gone
        windows.Show<CatHouseWindow>({house});
        play.Play(1);
        play.Tap(std::string("CatHouseWindow/Window/Buttons/") + button);
        play.Play(1);
        EXPECT_TRUE(windows.GetWindows().empty())
            << button << ": nothing is asked, and nothing covers the answer";
        EXPECT_TRUE(play.Need("Hud/Alert").IsActive()) << button;
        EXPECT_EQ(play.TextOf("Hud/Alert/Text"), "Enough cats are up: let these sleep");
    }
    play.SavePicture("enough_cats");
    // Checked after both buttons, so neither the refused payment nor the refused film may have
    // taken gems.
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), 7);
    EXPECT_TRUE(sleeper->IsSleeping());
}

// One of two sleepers leaves, first before Pay is tapped and then while the question is already
// open. In both runs the player must pay for the one who is left, whatever the price was when the
// window or the question appeared.
TEST(CatWindows, WhoHasWokenMeanwhileIsNotPaidFor) {
    for (const bool isAsking : {false, true}) {
        UnitWindows play;
        auto& houses = play.Agents().houses;
        const CatHouse& home = *houses.GetCatHouse();
        std::vector<std::shared_ptr<CatState>> sleepers;
        for (const char* name : {"tabby_3", "tabby_2"})
            sleepers.push_back(play.AddSleeper(name));
        // Both cats have to sleep in this very house; otherwise taking one away would not change
        // the price on its window.
        ASSERT_EQ(home.state->CatIDs.Count(), 2);
        Player().Money->SetMoneyValue(MoneyName::GEMS, 7);
        Service<IWindowManager>().Show<CatHouseWindow>({home.item});
        play.Play(1);
        const char* pay = "CatHouseWindow/Window/Buttons/Pay";
        if (isAsking) play.Tap(pay);
        houses.RemoveCat(*sleepers[0]);
        // Compared by its end, so what stands before the price does not matter. No step is played
        // after RemoveCat, so the label has to follow at once.
        EXPECT_TRUE(play.TextOf(std::string(pay) + "/Text").ends_with(">2"));
        if (!isAsking) play.Tap(pay);
        play.Play(1);
        play.Tap("MessageWindow/Window/Buttons/Yes");
        play.Play(1);
        // The tabby_2 that stayed costs 2, so 7 - 2 = 5. Charging for the cat that left as well
        // would leave less.
        EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), 5) << isAsking;
    }
}

TEST(CatWindows, TheWindowOfAHouseGoesWithItsLastSleeper) {
    for (const bool isAsking : {false, true}) {
        UnitWindows play;
        const auto sleeper = play.AddSleeper("tabby_2");
        auto& windows = Service<IWindowManager>();
        windows.Show<CatHouseWindow>({play.Agents().houses.Find(sleeper->CatHouseID())->item});
        play.Play(1);
        if (isAsking) play.Tap("CatHouseWindow/Window/Buttons/Pay");
        play.Play(1);
        // The bool counts as 0 or 1: one window when just the house is open, two when the question
        // lies over it.
        ASSERT_EQ(windows.GetWindows().size(), 1u + isAsking);
        // The house loses its single sleeper, so the window, and in the second run the question
        // too, must close with no tap.
        play.Agents().houses.RemoveCat(*sleeper);
        play.Play(2);
        EXPECT_TRUE(windows.GetWindows().empty()) << isAsking;
    }
}

TEST(CatWindows, ThePriceOfWakingIsNoPriceOfOpening) {
    UnitWindows play;
    EXPECT_EQ(DescribeItem(*FindItem("house_1")).find("Opening"), std::string::npos);
    // The counterpart to the check above: if descriptions did not speak of opening at all, the
    // house would pass for the wrong reason.
    EXPECT_NE(DescribeItem(*FindItem("chest_gem")).find("Opening it costs"), std::string::npos);
}

TEST(BoosterWindow, ABoosterOfThePassTellsWhatItDoes) {
    UnitWindows play;
    auto& view = play.CurrentScene().AddObject("Prize").Add<StuffInfo>();
    view.Init(std::make_shared<StuffBooster>("boost_cat_speed"), {.asSeason = true});
    // The click is handed straight to the component, so the bare object needs no place on the
    // screen to be hit.
    view.OnPointerClick({});
    play.Show("booster_window");
    // The amount after the plus is left open, so a change of the booster's strength does not break
    // the test.
    EXPECT_TRUE(play.TextOf("Window/Title/Text").starts_with("Quick paws +"));
}

TEST(HelperWindows, AHelperIsUnlockedOnceAndSetUp) {
    UnitWindows play;
    Player().Money->SetMoneyValue(MoneyName::GEMS, 100);
    Player().Money->SetMoneyValue(MoneyName::CARROTS, 12);
    Service<IWindowManager>().Show<AutomergerWindow>();
    play.Show("helpers_locked");
    // This reference serves from the locked state through the unlocking to the settings, so the
    // window must go on using the same card object as the helper's state changes.
    Object& card = *play.Need("Window/Body/Cards").Children().front();
    play.Tap(card.NeedChild("Locked/Buy"));
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), 100) << "it asks first";
    play.Show("gems_question");
    play.Tap("MessageWindow/Window/Buttons/Yes");
    play.Play(0.8); // the locks still fly
    // A second tap on Buy while the locks are still flying must not pay again. The helper costs 60
    // gems, so 100 - 60 = 40; a second payment would show here.
    play.Tap(card.NeedChild("Locked/Buy"));
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), 40);
    const auto bunny = play.Agents().automergers.GetAutomergerByType("bunny");
    ASSERT_TRUE(bunny);
    play.Play(1.2);
    play.Tap(card.NeedChild("Paused/Start"));
    EXPECT_EQ(bunny->Status(), AutomergerStatus::ACTIVE);
    play.Show("helpers_active");

    play.Tap(card.NeedChild("Active/Settings"));
    play.Show("helper_settings");
    Object& first = *play.Need("Window/Body/Items/Content").Children().front();
    // The tap is a switch: the first puts the item on the list of those not to be merged, the
    // second takes it off again.
    play.Tap(first);
    EXPECT_EQ(bunny->ItemsDisabledFromMerge.size(), 1u);
    play.Tap(first);
    EXPECT_TRUE(bunny->ItemsDisabledFromMerge.empty());

    Service<IWindowManager>().CloseAll({AutomergerWindow::Id});
    play.Play(1);
    // The upgrade window has to open from the gained experience alone, with the helpers' window
    // closed before and no tap in between.
    bunny->SetExperience(45); // it learns fruit
    play.Play(1.5);
    EXPECT_TRUE(Service<IWindowManager>().GetWindow(AutomergerUpgradeWindow::Id));
    play.SavePicture("helper_upgrade");
    Service<IWindowManager>().CloseAll({AutomergerUpgradeWindow::Id});
    play.Play(1);
    // A map runs in the order of its keys, so the windows open as helper_growing, helper_help,
    // helper_info, not as written.
    for (const auto& [name, open] : std::map<std::string, std::function<void()>>{
             {"helper_help", [] { Service<IWindowManager>().Show<AutomergerHelpWindow>(); }},
             {"helper_info", [&] { Service<IWindowManager>().Show<AutomergerInfoWindow>({bunny}); }},
             {"helper_growing",
              [&] { Service<IWindowManager>().Show<AutomergerUpgradeAnimWindow>({bunny}); }}}) {
        open();
        play.Show(name);
        // Names all three ids, so the loop need not know which window it has just opened.
        Service<IWindowManager>().CloseAll(
            {AutomergerHelpWindow::Id, AutomergerInfoWindow::Id, AutomergerUpgradeAnimWindow::Id});
        play.Play(1);
    }
}

} // namespace
