/*
 * Shows the player's timed chests slot by slot and lets them be started, collected or paid for
 * early. The truth lies in the player's TimedChest; _shown only remembers the state in which each
 * slot was last drawn. OnUpdate compares the two: a difference redraws all slots, while a chest
 * that is opening gets just its time redrawn. Paying runs from AskToSkip, which asks and waits, to
 * Skip, which buys. The HUD button at the end reads the same states for its marks.
 */
#include "shop/chests/TimedChestsStorage.h"

#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "data/texts/TimeUtil.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "framework/windows/WindowManager.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/hud/HudButtons.h"
#include "ui/money/Paying.h"
#include "ui/windows/MessageWindow.h"

#include <cmath>

namespace Purrfold {

namespace {

// The button is shown from exactly this many completed levels on.
constexpr int levelsBeforeChests = 7;

// Looked up at each use, so no reference is held while a question to the player is open.
TimedChest& Chests() {
    return Player().TimedChest;
}
// Can be null, so callers check it before they use times or prices.
const TimedChestData* DataOf(int place) {
    return TimedChestLoader::Instance().Get(Chests().Chest(place));
}
// Milliseconds become seconds. There is one clock for the whole storage and not one for each
// place, so the value means something only for the chest that is opening.
double SecondsLeft() {
    return double(Chests().GetTimeLeft()) / 1000;
}

const char* BackgroundOf(ChestState state) {
    // There is no default on purpose of the switch: compilers can then warn when a new state is
    // not handled.
    switch (state) {
    case ChestState::Opening:
        return "ui_card_rare";
    case ChestState::Ready:
        return "ui_card_uncommon";
    case ChestState::None:
        return "ui_panel_inset";
    case ChestState::Locked:
    case ChestState::GetNow:
        break;
    }
    return "ui_card_common";
}

} // namespace

// A chest that is opening costs its share of the time left, rounded up and at least 1. With 3600
// seconds to unlock, a cost of 10 and 1000 seconds left it is 2.78, so 3. In other states the full
// cost is due, and also without an unlock time, which would be a division by zero.
int SkipPrice(const TimedChestData& chest, ChestState state, double secondsLeft) {
    if (state != ChestState::Opening || chest.TimeToUnlock <= 0) return chest.BasicCost;
    return std::max(1, int(std::ceil(secondsLeft / chest.TimeToUnlock * chest.BasicCost)));
}

std::string ChestTimeText(double seconds) {
    return (seconds < TimeUtil::SEC_IN_HOUR ? "00:" : "") + TimeUtil::Format(seconds);
}

Object& TimedChestsStorage::Slot(int place) const {
    return Owner().NeedChild("Window/Body/Slot" + std::to_string(place));
}

void TimedChestsStorage::SetArgs(const Args&) {
    for (int place = 0; place < TimedChest::SlotCount; ++place) {
        const std::string slot = "Window/Body/Slot" + std::to_string(place) + "/Chest/";
        OnClick(slot + "Open", [this, place] {
            // The picture jumps even when the chest could not be started, so a tap never goes
            // unanswered.
            if (Chests().OpenChest(place)) ShowAll();
            Punch(place);
        });
        OnClick(slot + "Get", [this, place] {
            // Asked again at the tap, because GetChest takes no place and must run only for a
            // chest that is ready. The redraw follows in either case.
            if (Chests().GetChestState(place) == ChestState::Ready) Chests().GetChest();
            ShowAll();
        });
        OnClick(slot + "Skip", [this, place] { Run(AskToSkip(place)); });
        // Slots that hold a chest jump once, a second after the window has been filled.
        if (Chests().ContainChest(place)) Punch(place, 1);
    }
    ShowAll();
}

void TimedChestsStorage::Punch(int place, float delay) const {
    Object& picture = Slot(place).NeedChild("Chest/Picture");
    Tween::PunchScale(Settled(picture), {0.1f, 0.1f}, 2, 3).Delay(delay);
}

void TimedChestsStorage::ShowAll() {
    for (int place = 0; place < TimedChest::SlotCount; ++place)
        ShowSlot(place);
}

void TimedChestsStorage::ShowSlot(int place) {
    // Noted before the early return below. Otherwise a slot whose item is not found would differ
    // in each OnUpdate and be redrawn without end.
    const ChestState state = _shown[std::size_t(place)] = Chests().GetChestState(place);
    Object& slot = Slot(place);
    slot.Need<Image>().SetSprite(BackgroundOf(state));
    const bool hasChest = state != ChestState::None;
    slot.NeedChild("Empty").SetActive(!hasChest);
    slot.NeedChild("Chest").SetActive(hasChest);
    const ItemData* item = ItemLoader::Instance().Get(Chests().Chest(place));
    if (!hasChest || !item) return;

    const std::string chest = "Window/Body/Slot" + std::to_string(place) + "/Chest/";
    slot.NeedChild("Chest/Picture").Need<Image>().SetSprite(item->Image.GetSprite());
    SetText(chest + "Description",
            Translate(state == ChestState::Ready ? item->Description : "chest_one_at_a_time"));
    // The three conditions exclude each other: a chest that is there has exactly one button, and
    // Skip serves both for hurrying an opening chest and for buying one outright.
    slot.NeedChild("Chest/Open").SetActive(state == ChestState::Locked);
    slot.NeedChild("Chest/Get").SetActive(state == ChestState::Ready);
    slot.NeedChild("Chest/Skip").SetActive(state == ChestState::Opening || state == ChestState::GetNow);
    ShowTime(place);
}

void TimedChestsStorage::ShowTime(int place) {
    const ChestState state = _shown[std::size_t(place)];
    const TimedChestData* data = DataOf(place);
    if (!data) return;
    const bool isOpening = state == ChestState::Opening;
    // A chest that is not opening shows its full unlock time. The clock may have run past the end
    // before the state is read again, so it is held at 0.
    const double left = isOpening ? std::max(0., SecondsLeft()) : data->TimeToUnlock;
    const std::string chest = "Window/Body/Slot" + std::to_string(place) + "/Chest/";
    // The bar shows the time gone: 900 of 3600 seconds left give 0.75. The check keeps out a
    // division by zero.
    const float part = isOpening && data->TimeToUnlock > 0 ? float(1 - left / data->TimeToUnlock) : 0;
    Slot(place).NeedChild("Chest/Bar").Need<ProgressBar>().SetValue(state == ChestState::Ready ? 1 : part);
    // Rounded up, so that the last half second reads as 1 and not as 0.
    SetText(chest + "Bar/Text",
            state == ChestState::Ready ? Translate("win_ready") : ChestTimeText(std::ceil(left)));
    SetText(chest + "Skip/Text",
            TextTemplate::Tpl(Translate(isOpening ? "win_skip" : "win_get_now"),
                              {{"gems", "<sprite=1>" + std::to_string(SkipPrice(*data, state, left))}}));
}

void TimedChestsStorage::OnUpdate() {
    for (int place = 0; place < TimedChest::SlotCount; ++place) {
        // ShowAll has redrawn the other slots too, so the loop need not go on.
        if (Chests().GetChestState(place) != _shown[std::size_t(place)]) return ShowAll();
        if (_shown[std::size_t(place)] == ChestState::Opening) ShowTime(place);
    }
}

// Its button stands where another chest was started a moment ago.
Task<> TimedChestsStorage::AskToSkip(int place) {
    const TimedChestData* data = DataOf(place);
    const ItemData* item = ItemLoader::Instance().Get(Chests().Chest(place));
    if (!data || !item) co_return;
    // The price is fixed before the question. The time runs on while the player thinks, but he
    // pays what he was shown.
    const StuffMoney price(MoneyName::GEMS, SkipPrice(*data, _shown[std::size_t(place)], SecondsLeft()));
    Message question{.title = Translate(item->Label),
                     .text = Translate("chest_skip_text"),
                     .yes = Translate("win_open") + " ",
                     .no = {},
                     .picture = item->Image.GetSprite()};
    const bool isWanted = co_await AgreesToPay({price}, std::move(question));
    // The chest may have become ready during the question, and then nothing is taken for it.
    if (isWanted && Chests().GetChestState(place) != ChestState::Ready) Skip(place, price); // else it is free
}

void TimedChestsStorage::Skip(int place, const StuffMoney& price) {
    // Both are read before the sale, because buying changes the storage and the report below needs
    // what was there before.
    const double left = SecondsLeft();
    const std::string chest = Chests().Chest(place);
    const auto handOver = [place] {
        // Looked at again at the handing over, so an emptied place reports false and nothing is
        // bought from it.
        if (!Chests().ContainChest(place)) return false;
        Chests().BuyChest(place);
        return true;
    };
    if (Buy({{price}, Chests().IsOpening() ? "storage_open" : "storage_skip", handOver}) != SaleAnswer::Sold)
        return;
    Service<IGameLogging>().OnAnyEvent(
        "[timed_chest] skip",
        {{"item_id", chest}, {"timer", std::to_string(std::llrint(left))}, {"gems_spent", price.ToString()}});
    ShowAll();
}

// ---- Beside the board

namespace {

// A mark for each chest: waiting, opening, ready.
void ShowMarks(HudButton& button) {
    // The state's number is the index, so the order here has to follow ChestState, and a new state
    // needs an entry. The empty name belongs to None, whose mark is hidden and gets no picture.
    constexpr const char* sprites[] = {"", "ui_progress_fill_red", "ui_progress_fill_orange",
                                       "ui_progress_fill_green", "ui_progress_fill_red"};
    Object& marks = button.Owner().NeedChild("ChestMarks");
    bool isReady = false;
    for (int place = 0; place < TimedChest::SlotCount; ++place) {
        const ChestState state = Chests().GetChestState(place);
        Object& mark = marks.NeedChild("Mark" + std::to_string(place));
        mark.SetActive(state != ChestState::None);
        if (state != ChestState::None) mark.Need<Image>().SetSprite(sprites[std::size_t(state)]);
        isReady = isReady || state == ChestState::Ready;
    }
    // One ready chest is enough for the badge; without any it is cleared again.
    button.SetBadge(isReady ? "!" : "");
}

} // namespace

void AddTimedChestsButton() {
    AddHudButton({.name = "TimedChests",
                  .place = HudPlace::Offers,
                  .order = 50,
                  .picture = "chest_3",
                  .open = [] { Service<IWindowManager>().Show<TimedChestsStorage>(); },
                  .isShown = [] { return Player().TotalCompletedLevelsCount >= levelsBeforeChests; },
                  .follow =
                      [](HudButton& button) {
                          // The marks have to be under the button before ShowMarks looks for them.
                          Service<Templates>().Instantiate("Windows/ChestMarks", &button.Owner());
                          ShowMarks(button);
                          // A chest becomes ready by the passing of time, so the marks are asked
                          // for once a second. The timer belongs to the button's Life because it
                          // holds the button by reference.
                          button.Life() +=
                              Service<Scheduler>().Every(RealSeconds{1}, [&button] { ShowMarks(button); });
                      }});
}

} // namespace Purrfold
