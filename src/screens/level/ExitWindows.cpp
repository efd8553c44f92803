/*
 * Fills the windows that stand between a player and the way out of a level: leaving, leaving a
 * race, and having failed. Their buttons pass the choice on to SceneInterface, WorldTimeout, the
 * shop door or the purchase of moves. The world is looked up at each use and may be missing, so
 * the helpers have an answer for that too.
 */
#include "screens/level/ExitWindows.h"

#include "board/World.h"
#include "data/catalogue/LevelData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "framework/windows/WindowManager.h"
#include "level/WorldTimeout.h"
#include "screens/level/SceneInterface.h"
#include "state/outside/Location.h"
#include "ui/Doors.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

namespace {
// Without a world the price is 0, which ExitLevelWindow treats as free.
int PriceOfLevel() {
    const World* world = World::Find();
    return world ? world->levelData.Power : 0;
}

// A race goes on for nothing, and so does a festival, but that has an end.
std::string WhatLeavingMeans() {
    const World* world = World::Find();
    const auto& location = Service<Location>();
    // The festival is asked first because it has a text of its own. A race or a missing world gets
    // the plain text, and only an ordinary level adds the price of coming back.
    if (location.IsEvent()) return Translate("ui_leave_festival_text");
    const std::string text = Translate("ui_leave_level_text");
    if (!world || location.IsSpeedLevel()) return text;
    const int fish = SceneInterface::ContinuePrice(world->levelData);
    return text + " " + TextTemplate::WithCount("ui_leave_level_price", fish, "plural_fish");
}

// The button and the question about gems both use this, so they name the same number of moves.
std::string MoreMoves(const World& world) {
    return TextTemplate::WithCount("ui_more_moves", world.player.GetMergePointsBuyCount(), "plural_moves");
}
} // namespace

// In a race the player first sees the window with more time and the shop; its Leave button then
// opens the ordinary one.
void ShowExitLevelWindow() {
    auto& windows = Service<IWindowManager>();
    if (Service<Location>().IsSpeedLevel())
        windows.Show<ExitSpeedLevelWindow>();
    else
        windows.Show<ExitLevelWindow>();
}

void ExitLevelWindow::SetArgs(const Args&) {
    SetText("Window/Body/Text", WhatLeavingMeans());
    const int price = PriceOfLevel();
    // A festival can't be started over from here.
    Owner().NeedChild("Window/Buttons/Reset").SetActive(!Service<Location>().IsEvent());
    Owner().NeedChild("Window/Buttons/Reset/Price").SetActive(price != 0);
    // With the price hidden, its place would stay empty, so the text gets margins that suit a
    // button without one.
    if (price == 0) Area::Of(Owner().NeedChild("Window/Buttons/Reset/Text")).SetMargins(16, 12, 16, 8);
    SetText("Window/Buttons/Reset/Price/Text", std::to_string(price));
    OnClick("Window/Buttons/Reset", [this] {
        Close();
        SceneInterface().ResetLevel();
    });
    OnClick("Window/Buttons/Leave", [this] {
        Close();
        SceneInterface().ExitToMap();
    });
}

void ExitSpeedLevelWindow::SetArgs(const Args&) {
    OnClick("Window/Buttons/Leave", [this] {
        Close();
        Service<IWindowManager>().Show<ExitLevelWindow>();
    });
    OnClick("Window/Buttons/Shop", [this] {
        // The shop isn't opened a second time if it is already there; this window closes either
        // way.
        if (!Service<IWindowManager>().GetWindow("ShopWindow"))
            Service<Doors>().shop(ShopTabType::Regular | ShopTabType::Real);
        Close();
    });
    OnClick("Window/Buttons/MoreTime", [this] {
        if (auto* timeout = WorldTimeout::Find()) timeout->GiveSuggestOvertimeWindow();
        Close();
    });
}

void LevelFailedWindow::SetArgs(const Args&) {
    World* world = World::Find();
    // Only a negative timeout means the time ran out; exactly 0 still counts as a lack of steps.
    const bool isOutOfTime = world && world->levelState.Timeout() < 0;
    SetText("Window/Body/Text", Translate(isOutOfTime ? "level_failed_time" : "level_failed_steps"));
    SetText("Window/Buttons/Retry/Price/Text", std::to_string(PriceOfLevel()));
    // More moves bring no time back.
    const bool canBuy = world && !isOutOfTime && world->player.AreMergePointsOffered();
    Owner().NeedChild("Window/Buttons/Moves").SetActive(canBuy);
    // canBuy is true only when there is a world, which makes the dereference below valid.
    if (canBuy)
        SetText("Window/Buttons/Moves/Text",
                MoreMoves(*world) + " " + StuffViewer::PrintMoney(world->player.GetMergePointsBuyCost()));
    // The level can be rescued without this window's buttons, so it watches the failed flag and
    // closes when that is cleared.
    if (world)
        Subscribe(world->levelState, *this, LevelJState::IsFailedProperty, [this, world](ISubscription&) {
            if (!world->levelState.IsFailed) Close(); // a quest has paid moves
        });
    OnClick("Window/Buttons/Moves", [this] { Run(BuyMoves()); });
    OnClick("Window/Buttons/Retry", [] { SceneInterface().ResetLevel(); });
    OnClick("Window/Buttons/Map", [this] {
        // Else the closed window lets the clock run, and the level is lost once more.
        if (auto* timeout = WorldTimeout::Find()) timeout->Stop();
        Close();
        // Whoever leaves buys no more moves.
        if (World* board = World::Find()) board->levelState.IsFinished = true;
        // Comes last: the clock has stopped and the level is marked as finished by then.
        SceneInterface().TryContinueFailed();
    });
}

Task<> LevelFailedWindow::BuyMoves() {
    const World* lost = World::Find();
    if (!lost) co_return;
    // The player may take any time to answer, or refuse; a refusal leaves the failed window open
    // with its other choices.
    if (!co_await AgreesToGems(lost->player.GetMergePointsBuyCost(), MoreMoves(*lost), nullptr, {}, this))
        co_return;
    // The board is looked up anew, as the one from before the question may be gone. The window
    // closes only if the purchase succeeds.
    if (World* board = World::Find(); board && board->player.BuyMergePoints()) Close();
}

} // namespace Purrfold
