/*
 * Lets the player take the reward of a won speed level once, or pay to have it twice. SetArgs
 * fills two equal blocks from Player().LevelResult, then either plays the opening, whose last step
 * enables the buttons, or goes straight to Settle. Both buttons end in Settle as well, which fixes
 * the outcome and moves the blocks to their final places. Only when that move is complete does a
 * tap close the window and call TakeLevelResult. _isSettled guards the decision, _canLeave the way
 * out.
 */
#include "screens/level/SpeedResultWindow.h"

#include "board/rewards/StuffGivers.h"
#include "data/catalogue/CatData.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "engine/ui/Button.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"
#include "level/LevelFinish.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {
constexpr float apart = 230;    // of the two from the middle
constexpr float height = 34;    // above it
constexpr float moving = 1.5f;  // seconds
constexpr float settling = 1.f; // seconds

// The first card that holds a cat decides, even if its GetData gives null; later cards are not
// looked at then. Null makes the callers do without a cat.
const CatData* FindCat() {
    for (const ResultCard& card : Player().LevelResult.Cards)
        if (const auto cat = As<StuffCat>(card.Stuff)) return cat->GetData();
    return nullptr;
}
} // namespace

void LevelResultDuplicateEffectWindow::SetArgs(const Args&) {
    const LevelResultState& result = Player().LevelResult;
    const SpeedLevelData* play = SpeedLevelLoader::Instance().Get(result.Level, result.Count);
    // The price is fixed once and kept, so the button, the question and the purchase all use the
    // same one. Without a play it stays empty, and the offer is skipped below.
    if (play) _price = FixPrice(play->DuplicateCost);
    for (const char* block : {"Window/Your", "Window/Bonus"})
        ShowReward(Owner().NeedChild(block));
    Owner().NeedChild("Window/Tap").SetActive(false);
    Owner().NeedChild("Window/Bonus").Need<AlphaGroup>().SetAlpha(0);
    SetText("Window/Text", "");
    SetText("Window/Buttons/Buy/Text", Translate("ui_take_two") + " " + StuffViewer::PrintMoney(_price));
    OnClick("Window/Buttons/Continue", [this] { OnClickContinue(); });
    OnClick("Window/Buttons/Buy", [this] { Run(OnClickBuy()); });
    // IsDoubled lives in the player's state, not in the window: a result that was doubled before
    // is shown with both blocks and is not offered for sale again.
    if (result.IsDoubled || _price.empty())
        Settle(result.IsDoubled);
    else
        PlayOpening();
}

// Mostly a cat; anything else is shown as the picture that it has.
void LevelResultDuplicateEffectWindow::ShowReward(Object& block) {
    const auto& cards = Player().LevelResult.Cards;
    const CatData* cat = FindCat();
    block.NeedChild("Figure").SetActive(cat != nullptr);
    block.NeedChild("Picture").SetActive(!cat);
    block.NeedChild("Power").SetActive(cat != nullptr);
    if (cat) {
        block.NeedChild("Figure").Need<Figure>().SetSkeleton(cat->Skeleton);
        SetText(block, "Name", Translate(cat->Label));
        SetText(block, "Power", Translate("cat_power") + " <sprite=0> " + std::to_string(cat->CatPower));
    } else if (!cards.empty()) {
        // Only the first card is shown here. If it can't be described, picture and name stay as
        // the template has them.
        const auto display = Describe(cards.front().Stuff);
        if (!display) return;
        ShowPicture(block.NeedChild("Picture"), *display);
        SetText(block, "Name", display->title);
    }
}

// Waits 0.5 s, grows the first block for 0.5 s, waits 0.8 s, moves both blocks apart for 1.5 s
// while the second fades in to 0.75, then fades the buttons in for 0.6 s. They take taps after
// about 3.9 s.
void LevelResultDuplicateEffectWindow::PlayOpening() {
    Object &yours = Owner().NeedChild("Window/Your"), &bonus = Owner().NeedChild("Window/Bonus");
    auto& buttons = Owner().NeedChild("Window/Buttons").Need<AlphaGroup>();
    buttons.SetAlpha(0);
    buttons.SetInteractable(false); // what nobody sees yet takes no taps, and no gems
    yours.SetScale(0);
    Sequence steps(*this);
    steps.Interval(0.5f)
        .Append(Tween::Scale(yours, 1.15f, 0.5f).With(Ease::OutBack))
        .Interval(0.8f)
        .Append(Tween::MoveAnchored(Area::Of(yours), {-apart, height}, moving).With(Ease::InOutQuad))
        .Join(Tween::MoveAnchored(Area::Of(bonus), {apart, height}, moving).With(Ease::InOutQuad))
        .Join(Tween::Fade(bonus.Need<AlphaGroup>(), 0.75f, moving))
        .Append(Tween::Fade(buttons, 1, 0.6f))
        .Call([&buttons] { buttons.SetInteractable(true); });
    // Kept so that Settle can stop it.
    _opening = steps;
}

void LevelResultDuplicateEffectWindow::OnClickContinue() {
    if (!_isSettled) Settle(false);
}

Task<> LevelResultDuplicateEffectWindow::OnClickBuy() {
    if (_isSettled) co_return;
    const CatData* cat = FindCat();
    Message question{.title = Translate("ui_take_two"),
                     .text = Translate("card_buy_text"),
                     .yes = Translate("ui_buy") + " ",
                     .no = {},
                     .figure = cat ? cat->Skeleton : ""};
    // The answer comes later, so _isSettled is looked at again: if the window was settled in the
    // meantime, nothing may be bought any more.
    if (!co_await AgreesToPay(_price, std::move(question)) || _isSettled) co_return;
    // Sets the flag and tells whether it was still unset. A second run returns false, so one
    // result can't be doubled twice.
    const auto doubleIt = [] { return !std::exchange(Player().LevelResult.IsDoubled, true); };
    if (Buy({_price, "double_reward", doubleIt}) != SaleAnswer::Sold) co_return;
    // Reached only after a sale. With any other answer the window stays undecided and both buttons
    // can still be used.
    Service<IGameLogging>().OnDoubleCatBought(CountGems(_price));
    Settle(true);
}

void LevelResultDuplicateEffectWindow::Settle(bool isDoubled) {
    // Set before anything else, so that later clicks and a question still waiting for its answer
    // find the decision made.
    _isSettled = true;
    // Steps of the opening that were still to come would pull at the same blocks and enable the
    // buttons again.
    _opening.Kill();
    SetText("Window/Text", Translate(isDoubled ? "speed_level_reward_wnd_subtitle_double"
                                               : "speed_level_reward_wnd_subtitle_single"));
    Object &yours = Owner().NeedChild("Window/Your"), &bonus = Owner().NeedChild("Window/Bonus");
    bonus.NeedChild("Caption").SetActive(false); // it is his, or gone
    auto& buttons = Owner().NeedChild("Window/Buttons").Need<AlphaGroup>();
    buttons.SetInteractable(false);
    buttons.SetBlocksTouches(false);
    Tween::Fade(buttons, 0, settling / 2);
    // The second block was a preview at 0.75; it becomes solid when bought and vanishes when not.
    Tween::Fade(bonus.Need<AlphaGroup>(), isDoubled ? 1.f : 0.f, settling);
    Tween::Scale(yours, 1.15f, settling);
    if (isDoubled) Tween::Scale(bonus, 1.15f, settling).With(Ease::OutBack);
    // The places are given here too, because without the opening nothing has moved the blocks yet.
    // Bought, they end at -230 and 230; otherwise the first one goes back to the middle, at 0.
    Tween::MoveAnchored(Area::Of(bonus), {apart, height}, settling);
    Tween::MoveAnchored(Area::Of(yours), {isDoubled ? -apart : 0, height}, settling).OnComplete([this] {
        Owner().NeedChild("Window/Tap").SetActive(true);
        _canLeave = true;
    });
}

void LevelResultDuplicateEffectWindow::OnPointerClick(const Touch&) {
    // Clears the flag while reading it, so a second tap during the closing can't call
    // TakeLevelResult again.
    if (!std::exchange(_canLeave, false)) return;
    Close();
    TakeLevelResult();
}

} // namespace Purrfold
