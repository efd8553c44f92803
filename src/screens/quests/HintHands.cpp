#include "screens/quests/HintHands.h"

#include "board/World.h"
#include "board/rewards/CounterLists.h"
#include "board/view/BoardSpace.h"
#include "board/view/BubbleView.h"
#include "board/view/GiftView.h"
#include "board/view/WorldZoomDrag.h"
#include "engine/draw/WorldView.h"
#include "engine/input/HandRest.h"
#include "engine/platform/Screen.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "engine/time/Clocks.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "framework/windows/ScreenLocker.h"
#include "framework/windows/WindowManager.h"
#include "quests/WorldQuests.h"
#include "screens/quests/DailyFinishPopup.h"
#include "screens/quests/HintMemory.h"
#include "state/settings/SettingsPreset.h"
#include "ui/hud/Hud.h"
#include "ui/windows/CommonWindow.h"

#include <cmath>
#include <ranges>

namespace Purrfold {

namespace {

constexpr float tapSeconds = 0.7f, swipeSeconds = 1.5f, restSeconds = 0.4f;
constexpr Vec2 away{26, -30}; // where the finger waits, in canvas units

float Smooth(float t) {
    return t * t * (3 - 2 * t);
}

// Of either kind, or the picture between two places.
bool IsWindowOpen() {
    const auto* lockers = GameContext::Current().Find<IScreenLockerManager>();
    const auto windows = Service<IWindowManager>().GetWindows();
    // The strip of a finished errand slides in at the edge and covers nothing.
    return std::ranges::any_of(
               windows,
               [](const Window* window) { return window->WindowId() != DailyQuestFinishPopupWindow::Id; }) ||
           !CommonWindow::Open().empty() || (lockers && lockers->IsLocked());
}

Vec2 ToWorld(SignPlace place) {
    return {place.X, -place.Y};
}
Vec2 OnScreen(SignPlace place) {
    const WorldCamera* camera = Service<WorldView>().MainCamera();
    return camera ? camera->WorldToScreen(ToWorld(place)) : Vec2{-1000, -1000};
}

// Small where the board is small, and at the lower edge of its cell: what it points at stays in view.
HandPlacement HandOnBoard() {
    const WorldCamera* camera = Service<WorldView>().MainCamera();
    if (!camera) return {};
    const float unit = Service<Screen>().size.y / Canvas::Reference.y;
    const float cell = (camera->WorldToScreen({1, 0}).x - camera->WorldToScreen({0, 0}).x) / unit;
    constexpr float fullSizeCell = 80, smallest = 0.55f;
    return {.position = Vec2{0.12f, -0.26f} * cell, .scale = std::clamp(cell / fullSizeCell, smallest, 1.f)};
}

// Out of sight, or below what stands around the board.
bool IsOutOfView(Vec2 onScreen) {
    constexpr float left = 116, bottom = 112;
    const float top = HeightOfCounters();
    const Vec2 frame = Service<Screen>().size;
    const float unit = frame.y / Canvas::Reference.y;
    const Rect free{left * unit, bottom * unit, frame.x - left * unit, frame.y - (top + bottom) * unit};
    return !free.Contains(onScreen);
}

// Who follows the hand would press what has opened above the board, such as the cards of a lighthouse.
bool IsBelowPanel(Vec2 onScreen) {
    const Object* above = IsOutOfView(onScreen) ? nullptr : Service<Interface>().At(onScreen);
    return above && above->FindInParents<Canvas>(); // a sign of the board itself has a canvas in the world
}

bool IsCovered(Vec2 onScreen) {
    return IsOutOfView(onScreen) || IsBelowPanel(onScreen);
}

// Who follows the hand would pop them instead.
void ClearOfBubbles(const HintSpot& spot) {
    for (BubbleView* bubble : Service<Stage>().Current().AllComponents<BubbleView>())
        bubble->KeepOff(ToWorld(spot.from), ToWorld(spot.to.value_or(spot.from)));
}

// What carries the name and can be touched: an open window hides the rest of the interface.
HintHand::Where PointAt(std::string name) {
    return [name = std::move(name)]() -> std::optional<PointedPlace> {
        const QuestHelper* helper = Service<QuestHelpers>().Find(name, IsWindowOpen());
        if (!helper) return std::nullopt;
        const Vec2 middle = helper->Middle();
        return PointedPlace{middle, middle, helper->hand};
    };
}

// Comes along with what it points at, and is gone while that can't be tapped.
HintHand::Where PointAtVisible(std::function<std::optional<Vec2>()> onScreen) {
    return [onScreen = std::move(onScreen)]() -> std::optional<PointedPlace> {
        const World* board = World::Find();
        if (!board || board->hand.IsDragging() || IsWindowOpen()) return std::nullopt;
        const auto place = onScreen();
        if (!place || IsCovered(*place)) return std::nullopt;
        return PointedPlace{*place, *place, HandOnBoard()};
    };
}

} // namespace

// ---- One hand

void HintHand::OnCreated() {
    _group = &Need<AlphaGroup>();
    _group->SetAlpha(0);
    _finger = &Owner().NeedChild("Finger");
    _ring = &Owner().NeedChild("Ring");
    _twice = &_finger->NeedChild("Twice");
}

void HintHand::Point(QuestMarkType gesture, Where where) {
    _gesture = gesture;
    _where = std::move(where);
    _twice->SetActive(gesture == QuestMarkType::DOUBLETAP);
}

void HintHand::OnUpdate() {
    const float frame = Service<Clocks>().RealDelta();
    const auto place = Pointed();
    constexpr float fadesPerSecond = 5;
    const float alpha = _group->Alpha() + (place ? frame : -frame) * fadesPerSecond;
    _group->SetAlpha(std::clamp(alpha, 0.f, 1.f));
    if (!place) return;
    _time += frame;
    const float scale = Owner().FindInParents<Canvas>()->ScaleFactor();
    const Vec2 way = (place->to - place->from) / (scale * place->hand.scale);
    Place(place->hand, place->from / scale);
    const Vec2 finger = _gesture == QuestMarkType::SWIPE
                            ? Swipe(_time, way)
                            : Tap(_time, _gesture == QuestMarkType::TAP ? 1 : 2) * place->hand.interval;
    Area::Of(*_finger).SetAnchoredPosition(finger);
    Area::Of(*_ring).SetAnchoredPosition(_gesture == QuestMarkType::SWIPE ? finger : Vec2{});
}

void HintHand::Place(const HandPlacement& hand, Vec2 onCanvas) {
    // At the lower edge a tapping hand comes from above, or it would not be seen.
    constexpr float handHeight = 110, corner = 130;
    const bool isAtEdge =
        _gesture != QuestMarkType::SWIPE && hand.rotation == 0 && onCanvas.y < handHeight * hand.scale;
    const float rotation = !isAtEdge ? hand.rotation : onCanvas.x < corner ? 120 : 180;
    Area::Of(Owner()).SetAnchoredPosition(onCanvas + hand.position);
    Owner().SetRotation(rotation);
    Owner().SetScale(hand.scale);
    Object& text = _twice->NeedChild("Text");
    text.SetActive(hand.isTextEnabled);
    text.SetRotation(-rotation);
    Area::Of(text).SetAnchoredPosition(hand.textPosition);
}

Vec2 HintHand::Tap(float time, int taps) {
    const float round = tapSeconds * float(taps) + restSeconds, now = std::fmod(time, round);
    // Down and up again, once or twice, and then a rest.
    const float pressed =
        now < tapSeconds * float(taps) ? std::abs(std::sin(float(M_PI) * now / tapSeconds)) : 0;
    Press(pressed);
    return away * (1 - pressed);
}

Vec2 HintHand::Swipe(float time, Vec2 way) {
    const float round = swipeSeconds + restSeconds * 2, now = std::fmod(time, round) - restSeconds;
    Press(now < 0 ? 1 + now / restSeconds : std::clamp((swipeSeconds - now) / restSeconds + 1, 0.f, 1.f));
    return way * Smooth(std::clamp(now / swipeSeconds, 0.f, 1.f));
}

void HintHand::Press(float depth) {
    _finger->SetScale(1.12f - 0.12f * depth);
    _ring->SetScale(0.4f + 0.6f * depth);
    _ring->Need<Image>().SetAlpha(0.9f * depth * depth);
}

// ---- All of them

void HintHands::OnCreated() {
    Life() += Service<Scheduler>().Every(RealSeconds{0.5}, [this] { Look(); });
}

std::optional<HintHands::Wanted> HintHands::PointAtBoard(const QuestMark& mark) {
    const World* world = World::Find();
    if (!world || world->levelState.IsFinished || world->hand.IsDragging()) return std::nullopt;
    auto& memory = Service<HintMemory>();
    const auto spot = memory.FindSpot(*world, mark);
    if (!spot) return std::nullopt;
    if (!spot->isBubble) ClearOfBubbles(*spot);
    const SignPlace from = spot->from, to = spot->to.value_or(from);
    const std::string place = std::to_string(from.X) + ":" + std::to_string(from.Y);
    const std::string cloud =
        mark.TargetName.find("cloud") == std::string::npos ? "" : world->levelName + "@" + place;
    const bool wasShown = memory.KnowsPlace(cloud);
    if (wasShown) {
        if (IsCovered(OnScreen(from))) return std::nullopt;
        memory.KeepPlace(cloud);
    }

    auto* camera = Service<Stage>().Current().FindComponent<WorldZoomDrag>();
    const bool isCellMarked = mark.Type != QuestMarkType::SWIPE && mark.X != 0 && mark.Y != 0;
    const bool isFarOff = isCellMarked || IsOutOfView(OnScreen(from)) || IsOutOfView(OnScreen(to));
    const auto isBelowPanel = [from, to] {
        return IsBelowPanel(OnScreen(from)) || IsBelowPanel(OnScreen(to));
    };
    // Before the view moves on, or back, what it shows is done.
    const bool isElsewhere = camera && (isFarOff || camera->IsOnExcursion());
    if (const auto waiting = isElsewhere ? camera->WaitingInView() : std::nullopt)
        return Wanted{"waiting",
                      QuestMarkType::TAP,
                      PointAtVisible([waiting] {
                          return std::optional(OnScreen({waiting->x, -waiting->y}));
                      }),
                      {}};
    const auto fly = [=] {
        if (isBelowPanel() || (isFarOff && camera && !camera->MayFlyOff())) return false;
        if (!cloud.empty()) Service<HintMemory>().KeepPlace(cloud);
        if (!isFarOff || !camera || wasShown) return true;
        // Who has opened a cloud goes on where he was.
        if (mark.TargetName == "clouds")
            camera->MakeExcursion(ToWorld(from));
        else
            camera->MoveCamera(isCellMarked ? PlaceOf(CellCoords{mark.X, mark.Y})
                                            : (ToWorld(from) + ToWorld(to)) / 2);
        return true;
    };
    const auto where = [from, to, isBelowPanel]() -> std::optional<PointedPlace> {
        const World* board = World::Find();
        if (!board || board->hand.IsDragging() || IsWindowOpen() || isBelowPanel()) return std::nullopt;
        return PointedPlace{OnScreen(from), OnScreen(to), HandOnBoard()};
    };
    const QuestMarkType gesture = spot->to                                ? QuestMarkType::SWIPE
                                  : mark.Type == QuestMarkType::DOUBLETAP ? QuestMarkType::DOUBLETAP
                                                                          : QuestMarkType::TAP;
    return Wanted{mark.Name + "@" + place, gesture, where, fly};
}

void HintHands::AddGoldClouds(const World& world, std::vector<Wanted>& wanted) {
    const Clouds& clouds = world.clouds;
    const auto isReady = [&](int region) {
        return !clouds.CellsOf(region).empty() && clouds.LockOf(region) == CloudLock::CatPower &&
               clouds.CanOpen(region);
    };
    // Nobody is led to a till while a cloud that he has earned waits for him.
    const int count = int(clouds.Regions().size());
    if (std::ranges::any_of(std::views::iota(0, count), isReady)) return;
    for (int region = 0; region < count; ++region) {
        const bool isForSale = clouds.LockOf(region) == CloudLock::Purchase;
        if (!isForSale || clouds.CellsOf(region).empty() || !clouds.IsSignVisible(region)) continue;
        const auto sign = [place = clouds.SignOf(region)] { return std::optional(OnScreen(place)); };
        wanted.push_back(
            {"gold_cloud@" + std::to_string(region), QuestMarkType::TAP, PointAtVisible(sign), {}});
    }
}

void HintHands::AddGifts(std::vector<Wanted>& wanted) {
    for (const GiftView* gift : Service<Stage>().Current().AllComponents<GiftView>()) {
        if (!gift->IsEnabled() || Counters::Get(gift->TapCounter()) > 0) continue;
        const auto place = [flying = Ref<const GiftView>(*gift)]() -> std::optional<Vec2> {
            const WorldCamera* camera = Service<WorldView>().MainCamera();
            if (!flying || !camera) return std::nullopt;
            return camera->WorldToScreen(flying->Owner().WorldPosition());
        };
        wanted.push_back(
            {"gift@" + std::to_string(int(gift->Gift())), QuestMarkType::TAP, PointAtVisible(place), {}});
    }
}

std::vector<HintHands::Wanted> HintHands::Collect() {
    if (!SettingsPreset::GameSettings().tutorial) return {};
    std::vector<Wanted> wanted;
    auto& memory = Service<HintMemory>();
    const auto& helpers = Service<QuestHelpers>();
    const bool isWindowOpen = IsWindowOpen();
    const World* world = World::Find();
    if (world && !world->levelState.IsFinished) AddGifts(wanted); // they are soon gone
    for (const Ref<QuestHelper>& helper : helpers.shown)
        if (helper && helper->ShowsItself() && helpers.Find(helper->name, isWindowOpen) &&
            (helper->tapCounter.empty() || memory.MayPoint(helper->name)))
            wanted.push_back({helper->name,
                              helper->doubleTap ? QuestMarkType::DOUBLETAP : QuestMarkType::TAP,
                              PointAt(helper->name),
                              {}});
    // The first that can be done now.
    if (Service<HandRest>().Lasts() < RealSeconds{1}) memory.NoteWork();
    for (const auto& [mark, target, leavesStar] : WorldQuests::Instance().Hints()) {
        if (leavesStar && !memory.IsOutOfWork()) continue;
        if (helpers.Find(target, isWindowOpen))
            wanted.push_back({mark->Name + "@" + target, mark->Type, PointAt(target), {}});
        else if (auto spot = isWindowOpen ? std::nullopt : PointAtBoard(*mark))
            wanted.push_back(std::move(*spot));
        else
            continue;
        if (!leavesStar) memory.NoteWork();
        break;
    }
    if (world && !world->levelState.IsFinished) AddGoldClouds(*world, wanted);
    KeepOne(wanted);
    return wanted;
}

// Several hands would point at nothing: the first that can be seen.
void HintHands::KeepOne(std::vector<Wanted>& wanted) {
    const auto shown =
        std::ranges::find_if(wanted, [](const Wanted& one) { return one.where().has_value(); });
    if (shown != wanted.end()) wanted = {std::move(*shown)};
}

void HintHands::Look() {
    auto old = std::exchange(_hands, {});
    for (Wanted& one : Collect()) {
        Ref<HintHand> hand = old[one.key];
        old.erase(one.key);
        if (!hand) {
            if (one.onBegin && !one.onBegin()) continue;
            hand = Service<Templates>().Instantiate("Quests/Hand", &Owner()).Add<HintHand>();
        }
        hand->Point(one.gesture, std::move(one.where));
        _hands[one.key] = hand;
    }
    for (auto& [key, hand] : old)
        if (hand) hand->Owner().Destroy();
}

} // namespace Purrfold
