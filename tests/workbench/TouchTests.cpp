// Fingers on a camp that is full of things: what is seen answers, and a slip costs nothing.
#include "StoredCamp.h"
#include "board/rewards/WorldRewards.h"
#include "board/view/BoardSpace.h"
#include "board/view/BoardView.h"
#include "board/view/BubbleView.h"
#include "board/view/GiftView.h"
#include "board/view/WorldZoomDrag.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/StuffKinds.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Area.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "screens/map/InfoBoard.h"
#include "screens/map/MapPoint.h"
#include "screens/map/WorldMap.h"
#include "shop/window/ShopItem.h"
#include "state/outside/Location.h"
#include "state/settings/SettingsPreset.h"

#include <map>

namespace Purrfold {

namespace {

// Changes the unpacked saves before Start reads them; afterwards they would come too late. The
// stored archive itself isn't touched.
struct TouchedCamp : StoredCamp {
    explicit TouchedCamp(const std::function<void(nlohmann::ordered_json&)>& change = {})
        : StoredCamp("30") {
        if (change) {
            auto camp = ReadSave(CampSave);
            change(camp);
            WriteSave(CampSave, camp);
        }
        auto player = ReadSave(PlayerSave);
        player["EventStates"] = nullptr; // a festival that is over opens its window again and again
        WriteSave(PlayerSave, player);
        MoveWallClock(6 * 3600); // until the wonders have their gifts
        Start();
        CloseWindows();
    }
    BoardView& View() { return *CurrentScene().FindComponent<BoardView>(); }
    WorldZoomDrag& Camera() { return View().Camera(); }
    // Zooms as fingers do, by the ratio of present to wanted size, cut to 0.7 to 1.4 for each
    // gesture. From 14 to 3 the ratio is 4.67, so 1.4 is used and leads to 10, then on in smaller
    // steps. Forty tries end it where the camera's limits keep it from the goal.
    void Zoom(float size) {
        for (int i = 0; i < 40 && std::abs(Camera().Size() - size) > 0.1f; ++i) {
            const float step = std::clamp(Camera().Size() / size, 0.7f, 1.4f);
            Service<Pointers>().gesture(Gesture{Service<Screen>().size / 2, {}, step});
            Frames(4, 0.1);
        }
    }
    // Size is half the visible height in units: 720 points at size 4.5 make 80 points to the unit.
    float PointsPerUnit() { return Service<Screen>().size.y / (2 * Camera().Size()); }
    void LookAt(Vec2 place) {
        Camera().MoveCamera(place, {}, WorldZoomDrag::OnTheWay::TakeOver);
        // Enough frames of 0.2 s for the whole move; the three extra make up for the fraction that
        // int cuts off and leave time to settle.
        Frames(int(WorldZoomDrag::MOVE_SECONDS / 0.2) + 3, 0.2);
    }
};

// All that asks for a tap, with those that it stands for.
struct Sign {
    std::string name;
    Vec2 middle;
    // The object that must answer a tap on the sign. A bare pointer, so signs are gathered anew
    // for each look and not kept.
    Object* owner;
};

// Walks down the tree and leaves out a whole branch once it is inactive or scaled to nothing.
// Ready and Stock stand for the object two levels above them, which must exist; the others answer
// for themselves.
std::vector<Sign> SignsBelow(Object& object) {
    std::vector<Sign> signs;
    if (!object.IsActive() || object.Scale().x <= 0) return signs;
    const Object* canvas = object.Child("Canvas");
    const Vec2 middle = canvas ? Area::Of(*object.Child("Canvas")).Outer().Center() : object.WorldPosition();
    if (object.name == "Ready" || object.name == "Stock")
        signs.push_back({object.name, middle, object.Parent()->Parent()});
    else if (object.name == "CloudSign" || object.name == "TapConfirm" || object.Find<GiftView>())
        signs.push_back({object.name, middle, &object});
    for (Object* child : std::vector(object.Children()))
        std::ranges::copy(SignsBelow(*child), std::back_inserter(signs));
    return signs;
}

} // namespace

TEST(Touch, EachSignThatIsSeenAnswersForItsOwner) {
    TouchedCamp game;
    // Without this setting the TapConfirm signs wouldn't be raised, and their count below would
    // stay at zero.
    SettingsPreset::GameSettings().tapConfirm = true;
    const World& world = *World::Find();
    std::map<std::string, int> answered;
    std::vector<std::string> silent;
    const auto touchSigns = [&] {
        const Vec2 screen = Service<Screen>().size;
        for (const Sign& sign : SignsBelow(game.View().Owner())) {
            const Vec2 middle = game.ToFrame(sign.middle);
            // A sign beyond the screen or under the interface can't be tapped and is skipped
            // without complaint; the counts at the end make sure that not all were.
            const bool isSeen = middle.x > 0 && middle.y > 0 && middle.x < screen.x && middle.y < screen.y &&
                                !Service<Pointers>().IsOverInterface(middle);
            Object* touched = isSeen ? NearestWith<IPointerClick>(Service<Pointers>().At(middle)) : nullptr;
            if (!touched) continue;
            // Three outcomes: the owner answers and is counted, a bubble or gift in front is
            // forgiven, anything else is noted as a wrong answer.
            if (touched == sign.owner)
                ++answered[sign.name];
            else if (!touched->Find<BubbleView>() &&
                     !touched->Find<GiftView>()) // those fly before all others
                silent.push_back(sign.name + " of " + sign.owner->name + ": " + touched->name);
        }
    };
    for (int i = 0; i < 4; ++i)
        WorldRewards::Instance().GiveStuffsNoBubble({std::make_shared<StuffItem>("gem_5")},
                                                    RewardSource::CHEAT);
    std::vector<const BoardItem*> precious; // a tap on them is asked for twice
    for (const BoardItem* item : world.board.Items())
        if (item->Data->TapConfirm && world.board.IsAwake(*item)) precious.push_back(item);
    ASSERT_GE(precious.size(), 4u);

    for (const float size : {3.f, 4.3f, 14.f}) { // near, as usual, and far away
        game.Zoom(size);
        // Views are 1.4 sizes apart in height while two sizes are visible, so neighbours overlap:
        // at size 3 the steps are 4.2 units with 6 in sight.
        const Rect board = game.Camera().BoardArea();
        for (float y = board.y; y < board.Top(); y += size * 1.4f)
            for (float x = board.x; x < board.Right(); x += size * 3) {
                game.LookAt({x, y});
                // A window that opened by itself would cover the signs.
                game.CloseWindows();
                touchSigns();
            }
        for (const BoardItem* item : precious) {
            game.LookAt(PlaceOf(item->Cell));
            game.CloseWindows();
            // Selects by id instead of tapping, so the sign is raised even where something else
            // covers the thing.
            game.View().TapItem(item->Id);
            game.Play(0.5);
            touchSigns();
        }
    }
    for (const char* kind : {"CloudSign", "TapConfirm", "Ready", "Stock"})
        EXPECT_GT(answered[kind], 0) << kind;
    // front() is evaluated only when the expectation fails, and then the list has an entry.
    EXPECT_TRUE(silent.empty()) << silent.size() << " don't answer, such as " << silent.front();
}

namespace {

// What a slip could cost.
struct Belongings {
    // A snapshot taken on construction, by name, so that two of them can be compared.
    std::map<std::string, std::int64_t> amounts;

    Belongings() {
        for (const auto& [word, money] : EnumNames(MoneyName{}))
            amounts[std::string(word)] = Player().Money->GetMoneyValue(money);
        amounts["fish"] = Player().Power();
        // On the map there may be no world; things and cats are then left out, and LostSince
        // passes over names that one side lacks.
        if (const World* world = World::Find()) {
            std::int64_t& things = amounts["things"] = std::int64_t(world->board.Items().size());
            // Things in bubbles count with those on the board, so one that moves from bubble to
            // board isn't a loss: 40 and 3 are 43 before and after.
            for (const auto& [id, bubble] : world->bubbles.All())
                things += std::int64_t(bubble->Items.size());
            amounts["cats"] = world->levelState.Cats.Count();
        }
    }
    // Asked of the later snapshot with the earlier as argument. Gains are ignored: fish going from
    // 100 to 90 gives " 10 fish", from 90 to 100 nothing.
    std::string LostSince(const Belongings& before) const {
        std::string lost;
        for (const auto& [name, amount] : before.amounts)
            if (const auto now = amounts.find(name); now != amounts.end() && now->second < amount)
                lost += " " + std::to_string(amount - now->second) + " " + name;
        return lost;
    }
};

// Nobody but the player takes anything here.
struct QuietCamp : TouchedCamp {
    // Empties these groups in the save before the game starts. The lambda refers to the parameter,
    // which lives until the base class has run it.
    explicit QuietCamp(std::vector<const char*> away = {"Cats", "Enemies", "Automergers"})
        : TouchedCamp([&](nlohmann::ordered_json& camp) {
            for (const char* units : away)
                camp[units] = nlohmann::ordered_json::object();
        }) {
        // Plenty of everything, beyond the usual limits, so that a slip which buys something
        // really goes through and is noticed.
        for (const MoneyName money : {MoneyName::COINS, MoneyName::GEMS, MoneyName::STONES})
            Player().Money->SetMoneyValue(money, 50'000, MoneyCap::Ignored);
        Player().SetPower(100);
    }
    std::vector<std::string> lost;
    // Tests demand a minimum of these, since a run that skipped nearly everything would find no
    // loss either.
    int taps = 0;

    // What the second tap took.
    void TapTwice(const std::string& what, Vec2 place) {
        ++taps;
        Tap(place);
        Play(0.15);
        // Taken between the taps: what the first one costs was meant by the player and isn't
        // counted.
        const Belongings before;
        Tap(place);
        Play(0.5);
        if (const std::string loss = Belongings().LostSince(before); !loss.empty())
            lost.push_back(what + ":" + loss);
    }
};

} // namespace

TEST(Touch, ASecondTapOnAThingTakesNothing) {
    QuietCamp game;
    const Board& board = World::Find()->board;
    for (const char* building : {"lighthouse_2", "market_2"})
        WorldRewards::Instance().GiveStuffsNoBubble({std::make_shared<StuffItem>(building)},
                                                    RewardSource::CHEAT);
    // One thing for each name, the last one found. Ids are kept rather than pointers, as a tap may
    // remove the thing before the next finger comes to it.
    std::map<std::string, ItemId> things;
    for (const BoardItem* item : board.Items())
        if (board.IsAwake(*item)) things[item->Name()] = item->Id;
    // A first tap raises something below these fingers: the strip that sells, the cards of the next stages.
    for (const Vec2 finger : {Vec2{845, 52}, Vec2{640, 215}, Vec2{550, 215}, Vec2{470, 215}})
        for (const auto& [name, id] : things) {
            const BoardItem* item = board.Find(id);
            if (!item) continue; // a finger has used it up
            const Vec2 middle = PlaceOf(item->Cell, item->Width(), item->Height());
            // With something still selected the next tap wouldn't be a first one.
            game.View().Deselect();
            // Brings the thing under the finger, not to the middle: a finger 160 points to the
            // right, at 80 points to the unit, puts the camera 2 units left of the thing.
            game.LookAt(middle - (finger - Service<Screen>().size / 2) / game.PointsPerUnit());
            game.Play(1);
            game.CloseWindows();
            // Some lie at the edge of the land, where the view does not follow.
            if (!Service<Pointers>().IsOverInterface(game.ToFrame(middle)))
                game.TapTwice(name, game.ToFrame(middle));
        }
    EXPECT_GT(game.taps, 300);
    EXPECT_TRUE(game.lost.empty()) << game.lost.size() << " slips, such as " << game.lost.front();
}

TEST(Touch, ASecondTapOnAButtonTakesNothing) {
    QuietCamp game({"Enemies", "Automergers"}); // the cats stay: their album sells kittens
    const auto buttonsBelow = [&](Object& root) {
        std::vector<Button*> all;
        root.CollectInChildren(all);
        // Keeps a button only if a tap on its middle would reach it. An unusable one gets no
        // touched object and drops out in the same comparison, as does one that lies under
        // something else or out of sight.
        std::erase_if(all, [&](const Button* button) {
            Object* touched =
                button->CanBeUsed() ? Service<Pointers>().At(game.PlaceOf(button->Owner())) : nullptr;
            return NearestWith<IPointerClick>(touched) != &button->Owner();
        });
        return all;
    };
    const auto pathOf = [](const Object* object) {
        std::string path = object->name;
        for (object = object->Parent(); object; object = object->Parent())
            path = object->name + "/" + path;
        return path;
    };
    // Opens the window anew for each button, because a double tap may have closed or changed it.
    // The list is gathered again each time and next picks from it, until it runs past the end, the
    // entry is gone or no window opens.
    const auto tapEachButtonBelow = [&](const Ref<Object>& entry, int tab) {
        for (std::size_t next = 0; next < 40; ++next) {
            game.CloseWindows();
            if (!entry || !entry->IsActive()) return;
            game.Tap(*entry);
            game.Play(1.2);
            const auto windows = Service<IWindowManager>().GetWindows();
            if (windows.empty()) return;
            Object& window = windows.back()->Owner();
            // Tab 0 is the window as it opens. Higher numbers need a book with that many tabs;
            // other windows end here.
            if (tab > 0) {
                Object* tabs = window.Child("Book/Tabs/Content");
                if (!tabs || std::size_t(tab) >= tabs->Children().size()) return;
                // A tab outside the visible strip couldn't be hit, so it is scrolled into view
                // first, as is the first priced item below.
                tabs->Parent()->Need<ScrollView>().CenterToItem(*tabs->Children()[std::size_t(tab)]);
                game.Tap(*tabs->Children()[std::size_t(tab)]);
                game.Play(1);
                if (auto* price = window.FindInChildren<ShopItem>())
                    price->Owner().FindInParents<ScrollView>()->CenterToItem(price->Owner());
            }
            const auto buttons = buttonsBelow(window);
            if (next >= buttons.size()) return;
            game.TapTwice(pathOf(&buttons[next]->Owner()), game.PlaceOf(buttons[next]->Owner()));
        }
    };
    // References that notice when their object is gone, since tapping may rebuild the Hud while
    // the loop still runs.
    std::vector<Ref<Object>> entries;
    for (const Button* button : buttonsBelow(game.Need("Hud")))
        if (button->Owner().name != "Map") entries.emplace_back(button->Owner()); // it leads away
    for (const auto& entry : entries) {
        if (!entry || !entry->IsActive()) continue;
        // The entry itself is tried first: its second tap falls on whatever the opening window
        // puts there.
        game.TapTwice(pathOf(entry.Get()), game.PlaceOf(*entry));
        for (int tab = 0; tab < 8; ++tab)
            tapEachButtonBelow(entry, tab);
        game.CloseWindows();
    }
    EXPECT_GT(game.taps, 100);
    EXPECT_TRUE(game.lost.empty()) << game.lost.size() << " slips, such as " << game.lost.front();
}

TEST(Touch, ASecondTapOnAnIslandDoesNotStartItOver) {
    QuietCamp game;
    const auto openMap = [&] {
        Service<GameScene>().LoadMap();
        game.Travel();
        // A board left open would lie over the islands and catch the taps.
        InfoBoard::CloseCurrent();
        game.CloseWindows();
    };
    // Whether the island can be scrolled below this place.
    const auto putBelow = [&](const MapPoint& island, Vec2 place) {
        auto& sea = *WorldMap::Find()->FindInChildren<ScrollView>();
        // The distance the sea can scroll: its content less what is visible. With 3000 in a view
        // of 1000 that is 2000, so an island 300 points too far right needs 0.15 more. Height
        // isn't changed, and near the ends the scrolling may fall short, so the hit is tested
        // afterwards.
        const float width = Area::Of(*sea.Content()).Size().x - Area::Of(sea.Owner()).Size().x;
        const float way = game.PlaceOf(island.Owner()).x - place.x;
        sea.SetNormalizedPosition(sea.NormalizedPosition() + Vec2{way / width, 0});
        return NearestWith<IPointerClick>(Service<Pointers>().At(place)) == &island.Owner();
    };
    constexpr Vec2 startOver{926, 166}; // of the board that tells of an island
    openMap();
    std::string level;
    // Searches for an island that can be brought below the later button; of several the last one
    // is taken.
    for (const auto& [number, island] : WorldMap::Find()->Points())
        if (island->Opened() && putBelow(*island, startOver)) level = island->GetLevelName();
    ASSERT_FALSE(level.empty());
    Service<GameScene>().LoadLevel(level);
    game.Travel();
    openMap(); // it was left in the middle
    // Asked for by name again, because the map was loaded anew and the earlier points went with
    // the old one.
    const MapPoint& island = *WorldMap::Find()->GetPoint(level);
    ASSERT_TRUE(putBelow(island, startOver));
    game.TapTwice(level, startOver);
    const Object* button = &game.Need("Restart");
    // Proves that the second tap really fell on the button; elsewhere it would be harmless and the
    // test empty.
    EXPECT_LT(Distance(game.PlaceOf(*button), startOver), 20);
    // Starting over would show as a journey under way.
    EXPECT_FALSE(Service<GameScene>().IsMoving());
    game.Travel();
    Service<GameScene>().LoadCamp();
    game.Travel();
}

} // namespace Purrfold
