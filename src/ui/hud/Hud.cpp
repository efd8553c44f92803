/*
 * Builds the HUD from templates: the purse, the counters of play, and the buttons. Which counters
 * appear depends on the place, and is settled once when the HUD opens; afterwards each follows its
 * own state. The rest fits the result to the window: the canvas gets its needed width, the corners
 * a readable size, and the camera the edges that are covered.
 */
#include "ui/hud/Hud.h"

#include "board/view/BoardEffects.h"
#include "board/view/WorldZoomDrag.h"
#include "data/catalogue/LevelLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/platform/Screen.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "state/board/LevelJState.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"
#include "ui/hud/CatPowerBar.h"
#include "ui/hud/Counter.h"
#include "ui/hud/GamePointerView.h"
#include "ui/hud/HudButtons.h"
#include "ui/hud/MoneyCounter.h"
#include "ui/hud/StateCounter.h"
#include "ui/hud/StepsBar.h"
#include "ui/hud/TokenFlight.h"
#include "ui/windows/InfoWindows.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

MoneyCounter& AddMoney(Object& row, MoneyName name, MoneyCounter::Shown shown = MoneyCounter::Shown::Always) {
    Object& object = Service<Templates>().Instantiate("Hud/Counter", &row);
    object.Add<Counter>();
    return object.Add<MoneyCounter>(name, shown);
}

StateCounter& AddCounter(Object& row, const char* sprite, const ISubscription& state, PropertyName property,
                         std::function<int()> read) {
    Object& object = Service<Templates>().Instantiate("Hud/Counter", &row);
    // Most numbers here have no limit to fill up to. CatPowerBar brings the bar back through
    // Counter::SetFill.
    object.NeedChild("Fill").SetActive(false);
    object.Add<Counter>().SetPicture(&Service<Sprites>().Get(sprite));
    return object.Add<StateCounter>(state, property, std::move(read));
}

void OnTap(StateCounter& counter, std::function<void()> action) {
    // The connection hangs on the counter's Life, so the action goes when the counter goes.
    counter.Life() += counter.Need<Button>().clicked.Connect(std::move(action));
}

// The win brings some of its own.
int StarsOf(const LevelJState& board) {
    const LevelData* level = LevelLoader::Instance().Get(Service<Location>().Level());
    // With 2 stars on the board and 3 for the level, it shows 2 until the win and 5 after it. A
    // place without level data adds nothing.
    return board.StarCount() + (board.IsFinished && level ? level->StarCount : 0);
}

void FollowStars(StateCounter& counter) {
    OnTap(counter, [] { Service<Doors>().money(MoneyName::STARS); });
    TokenFlight& tokens = counter.ExpectTokens();
    const auto fly = [&tokens](Vec2 from, int amount) {
        // Stars fly only while this counter expects some. It is asked a frame later than the
        // signal, because before that the counter can't know of them.
        if (tokens.OnTheWay() > 0) tokens.Fly(from, amount); // those of the wallet have their own counter
    };
    counter.Life() +=
        Service<RewardGoals>().moneySetsOut.Connect([=, &counter](MoneyName name, Vec2 from, int amount) {
            // The counter learns of them in this frame.
            if (name == MoneyName::STARS)
                counter.Life() += Service<Scheduler>().NextFrame([=] { fly(from, amount); });
        });
}

// Rewards that wait for the player in the camp.
void TellAboutOrbs() {
    ShowMessage("OrbsInfoWindow", {.title = Translate("orbs_title"),
                                   .text = WhereGiftsWait(Player().OrbCount()),
                                   .yes = Translate("got_it"),
                                   .no = {},
                                   .picture = &Service<Sprites>().Get("gift_shop")});
}

void TellAboutMoves() {
    ShowMessage(MessageWindow::Id, {.title = Translate("hint_moves_title"),
                                    .text = Translate("hint_moves"),
                                    .yes = Translate("got_it"),
                                    .no = {},
                                    .picture = &Service<Sprites>().Get("ui_icon_hand")});
}

void ShowPurse(Object& hud) {
    constexpr auto hidden = MoneyCounter::Shown::WhenItChanges;
    Object& pockets = hud.NeedChild("Pockets");
    for (const MoneyName name : {MoneyName::CARROTS, MoneyName::STONES})
        AddMoney(pockets, name, hidden);
    Object& purse = hud.NeedChild("Purse");
    // Coins and gems are always in sight, while the pockets above show carrots and stones only
    // when they change. Each of these two gets its own pointer: a full purse leads to what coins
    // buy, a waiting film to the shop's real money tab.
    MoneyCounter& coins = AddMoney(purse, MoneyName::COINS);
    coins.SetPlus();
    PointAtFullPurse(coins.Owner(), MoneyName::COINS);
    MoneyCounter& gems = AddMoney(purse, MoneyName::GEMS);
    gems.SetPlus();
    PointAtVideo(gems.Owner());
}

void ShowPlay(Object& hud) {
    Object& play = hud.NeedChild("Play");
    PlayerJState& player = Player();
    // There must be a level state before the HUD opens. The counters keep references to it and to
    // the player and read them again later, so both have to outlive the HUD.
    LevelJState& board = *Service<Location>().LevelState;
    OnTap(AddCounter(play, "fish_2", player, player.PowerProperty, [&player] { return player.Power(); }),
          [] { Service<Doors>().power(); });
    if (Service<Location>().IsLevel()) {
        // On a level the stars are those of this board.
        StateCounter& stars =
            AddCounter(play, "star", board, board.StarCountProperty, [&board] { return StarsOf(board); });
        // StarsOf also depends on the win, and without this second property the level's own stars
        // would not be noticed when they are added.
        stars.LookAgainWith(board.IsFinishedProperty);
        FollowStars(stars);
    } else {
        // The number comes from ShownCatPower, as the bar's does; with the player's plain power
        // the two would disagree before his first visit home.
        StateCounter& power = AddCounter(play, "ui_power", player, player.CatPowerProperty, ShownCatPower);
        power.Owner().Add<CatPowerBar>();
        OnTap(power, [] { ShowInfo("CatPowerInfoWindow"); });
        // Here the stars are all that the player owns, not those of one board, so the win adds
        // nothing extra.
        if (Service<Location>().IsSpecialLevel())
            FollowStars(AddCounter(play, "star", player, player.StarCountProperty,
                                   [&player] { return player.StarCount(); }));
    }
    // Without orbs at the opening there is no such counter, and the row stays shorter.
    if (player.OrbCount() > 0)
        OnTap(AddCounter(play, "gift_shop", player, player.OrbCountProperty,
                         [&player] { return player.OrbCount(); }),
              TellAboutOrbs);
    // Boards without a budget have no merge points to watch.
    if (board.MergePoints() >= 0) {
        StateCounter& moves = AddCounter(play, "ui_icon_hand", board, board.MergePointsProperty,
                                         [&board] { return board.MergePoints(); });
        moves.Owner().Add<StepsBar>();
        OnTap(moves, TellAboutMoves);
    }
}

// Narrow frames show both rows of counters beside each other, whatever they hold.
void MakeRoomForCounters(Object& hud) {
    constexpr float edge = 34, counter = 156, between = 34, purse = 410;
    // Counts what ShowPlay has put into the row, so it must run after it.
    const auto count = float(hud.NeedChild("Play").Children().size());
    // Three counters need 34 + 3 * 190 + 410 = 1014 canvas units. Fewer may need less than
    // LeastWidth, which then holds.
    const float needed = edge + count * (counter + between) + purse;
    hud.Need<Canvas>().SetNeededWidth(std::max(Canvas::LeastWidth, needed));
}

// On narrow windows everything keeps a size that can be read and hit.
class ReadableCorners final : public Component {
public:
    void OnCreated() override {
        Fit();
        Life() += Service<Screen>().changed.Connect([this] { Fit(); });
    }

private:
    void Fit() {
        constexpr float leastScale = 0.62f;
        // At a canvas scale of 0.31 the corners grow to double size, which makes 0.62 on screen.
        // From 0.62 upwards they stay as they are, for they are never made smaller.
        const float grown = std::max(1.f, leastScale / Need<Canvas>().ScaleFactor());
        for (Object* corner : Owner().Children())
            corner->SetScale(grown);
    }
};

// The board can be moved out from below the counters and the lower panels.
void KeepFree(const Object& hud) {
    constexpr float lower = 108, side = 96; // errands at the left, offers at the right
    // The edges are given in canvas units, and the camera gets them in screen pixels: at scale 0.5
    // a side of 96 covers 48. So they must be set again whenever the scale changes.
    const float scale = hud.Need<Canvas>().ScaleFactor();
    // A scene without this camera has nothing to move, and is left alone.
    if (auto* camera = hud.OwnScene().FindComponent<WorldZoomDrag>())
        camera->SetCoveredEdges(side * scale, lower * scale, side * scale, HeightOfCounters() * scale);
}

} // namespace

// In canvas units: 74, and 148 at an event, where the row of points lies below the counters.
float HeightOfCounters() {
    constexpr float counters = 74, points = 74;
    return Service<Location>().IsEvent() ? counters + points : counters;
}

// The order matters at the end: the needed width is reckoned from the finished row of play. What
// listens to the screen hangs on the HUD's Life, since it holds a plain reference to the HUD.
void OpenHud() {
    Object& hud = Service<Templates>().Instantiate("Hud/Hud");
    KeepFree(hud);
    hud.Life() +=
        Service<Screen>().changed.Connect([&hud] { KeepFree(hud); }); // the canvas has fitted itself
    hud.Add<ReadableCorners>();
    ShowPurse(hud);
    ShowPlay(hud);
    MakeRoomForCounters(hud);
    ShowHudButtons(hud);
}

} // namespace Purrfold
