/*
 * Lays out the rewards of a won level as cards and writes the player's choice back into his saved
 * result. Fill makes one entry in _cards for each saved card, in the same order, and KeepChoice
 * relies on that shared index to copy from view to save. A change comes in through AddRewardCount,
 * which saves first and then redraws the count from the save. Leave ends it all with
 * TakeLevelResult, after a question if free cards are there and none of them is chosen.
 */
#include "screens/level/LevelResultWindow.h"

#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "framework/windows/WindowManager.h"
#include "level/LevelFinish.h"
#include "state/outside/ProgressSaver.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

void ShowLevelResultWindow() {
    Service<Templates>().Instantiate("Level/Result").Add<LevelResult>().Fill();
}

// A button of its own leads to the settings.
void LevelResult::OnStarted() {
    // The scene may have no Hud, since the result can open anywhere.
    if (const Object* hud = OwnScene().FindByName("Hud")) hud->NeedChild("Corner").SetActive(false);
}

void LevelResult::Fill() {
    Object& grid = Owner().NeedChild("Window/Cards/Content");
    // A copy, so that the loop stays valid even if the saved list changes while the views are
    // made.
    const std::vector<ResultCard> cards = Player().LevelResult.Cards;
    for (const ResultCard& card : cards) {
        const bool isCollected = card.Recieved || card.Selected; // a chest: in its slot, or bought here
        PrintStuffOptions options;
        options.isFree = card.IsFree;
        options.isSelected = card.Selected;
        StuffCard* view = card.IsTimedChest
                              ? &PrintTimedChestCard(As<StuffItem>(card.Stuff), isCollected, grid)
                              : StuffViewer::PrintStuffAsCard(card.Stuff, grid, options);
        if (view && card.Recieved && !card.IsTimedChest) view->ShowReceived();
        // Money is given in any case.
        if (view && !card.IsTimedChest && !card.IsSelectable())
            view->Owner().NeedChild("Collected").SetActive(true);
        // A null goes in as well. Without it the later cards would move up, and KeepChoice would
        // write them into their neighbours' places.
        _cards.push_back(view);
    }
    // Counted in the grid, because a null in _cards takes up no room there.
    CenterCards(grid.Children().size());
    auto& hint = Owner().NeedChild("Window/Leave").Add<QuestHelper>();
    hint.name = "go_on";
    hint.SetHandPosition({112, 0}); // from the side: below it the frame ends
    hint.SetHandRotation(90);
    // The first card pops up after 0.5 s, each further one 0.08 s later. With five cards the last
    // starts at 0.82 and is done at 1.17; delay ends at 0.9, so the scrolling to a free card waits
    // until 1.5.
    float delay = 0.5f;
    for (Object* card : grid.Children()) {
        card->SetScale(0);
        Tween::Scale(*card, 1, 0.35f).With(Ease::OutBack).Delay(delay);
        delay += 0.08f;
    }
    _showingFree = Service<Scheduler>().After(GameSeconds{delay + 0.6f}, [this] { ShowFreeCards(); });
    Life() += Owner().NeedChild("Window/Leave").Need<Button>().clicked.Connect([this] { Leave(); });
    Life() += Owner().NeedChild("Window/Settings").Need<Button>().clicked.Connect([] {
        Service<Doors>().settings();
    });
    ShowCount();
}

// A few cards stand in the middle, more of them are smaller. Where they are too many, half a card at the edge
// says so.
void LevelResult::CenterCards(std::size_t count) {
    // Three cards need 3 * 210 + 34 = 664 and keep their size. Six need 1294, more than the widest
    // 1270, and shrink a little; eight need 1714 and shrink to about 0.74. From nine on the row is
    // 7.5 cards wide, 1609, at about 0.79, and the rest is reached by scrolling.
    constexpr float step = 196 + 14, edges = 34, widest = 1270, mostAtOnce = 8;
    const bool allFit = float(count) <= mostAtOnce;
    const float width = (allFit ? float(count) : mostAtOnce - 0.5f) * step + edges;
    Object& cards = Owner().NeedChild("Window/Cards");
    Area& row = Area::Of(cards);
    row.SetAnchor({0.5f, 0.5f});
    row.SetSize({width, row.Size().y});
    cards.SetScale(std::min(1.f, widest / width));
}

// The hand, too, finds what is his for nothing.
void LevelResult::ShowFreeCards() {
    const auto free = FreeCards();
    // Goes to the first free card not yet chosen; if all are chosen, the row stays where it is.
    const auto open = std::ranges::find_if(free, [](const auto* card) { return !card->State().Selected; });
    if (open != free.end())
        Owner().NeedChild("Window/Cards").Need<ScrollView>().CenterToItem((*open)->Owner(), 0.6f);
}

void LevelResult::AddRewardCount(int) {
    // With three cards saved and two laid out, a report from the third one ends here. Otherwise
    // views still being built would overwrite the saved choice.
    if (_cards.size() < Player().LevelResult.Cards.size()) return; // they are being laid out
    KeepChoice();
    ShowCount();
}

// Copies the state of each view to the saved card with the same index, then asks for one save for
// them all. Selected is taken over only where the card can be chosen or is a timed chest. For such
// a chest Recieved stays as saved, because Fill showed it by both flags together and the view
// can't tell them apart.
void LevelResult::KeepChoice() {
    auto& saved = Player().LevelResult.Cards;
    for (std::size_t i = 0; i < std::min(_cards.size(), saved.size()); ++i) {
        if (!_cards[i]) continue;
        const StuffState& state = _cards[i]->State();
        if (saved[i].IsSelectable()) saved[i].Selected = state.Selected;
        if (saved[i].IsTimedChest)
            saved[i].Selected |= state.Selected; // bought, and so it stays
        else
            saved[i].Recieved = state.Recieved;
    }
    Service<ProgressSaver>().Ask();
}

// Reads the saved result and not the views, so KeepChoice has to run before it. With a RewardCount
// of 0 the line is hidden.
void LevelResult::ShowCount() {
    const LevelResultState& result = Player().LevelResult;
    Object& chosen = Owner().NeedChild("Window/Chosen");
    chosen.SetActive(result.RewardCount > 0);
    chosen.Need<Label>().SetText(Translate("level_reward_selected") + " " +
                                 std::to_string(result.SelectedCount()) + "/" +
                                 std::to_string(result.RewardCount));
}

// Gathered anew at each call, so the answer fits the choice at that moment. Chests and cards
// already received don't count as free ones.
std::vector<StuffCard*> LevelResult::FreeCards() const {
    std::vector<StuffCard*> free;
    for (StuffCard* card : _cards)
        if (card && !card->IsChest() && card->State().CanBeDeselect && !card->State().Recieved)
            free.push_back(card);
    return free;
}

void LevelResult::Leave() {
    // A second press does nothing while the question is open or the result is being taken. Only
    // the cross in AskAboutGifts sets the flag back.
    if (std::exchange(_isLeaving, true)) return;
    const auto free = FreeCards();
    // One chosen free card is enough to go on without the question, and so is having no free
    // cards.
    const bool takesNone =
        !free.empty() && std::ranges::none_of(free, [](const auto* card) { return card->State().Selected; });
    if (takesNone)
        Run(AskAboutGifts());
    else
        TakeLevelResult();
}

// Who only wants to go on may not have seen that these are his.
Task<> LevelResult::AskAboutGifts() {
    const MessageWindow::Args question{.title = Translate("gifts_left_title"),
                                       .text = Translate("gifts_left_text"),
                                       .yes = Translate("gifts_left_take"),
                                       .no = Translate("gifts_left_leave"),
                                       .figure = "cat/ginger"};
    auto* window = Service<IWindowManager>().Show<MessageWindow>(question);
    // If the question can't be shown it counts as No, so the player still gets on.
    const DialogButtonType answer = window ? co_await window->Closed() : DialogButtonType::No;
    // The cards are selected before TakeLevelResult, so that the gifts are part of what is taken.
    if (answer == DialogButtonType::Yes)
        for (StuffCard* card : FreeCards())
            card->Select(true);
    if (answer == DialogButtonType::Yes || answer == DialogButtonType::No)
        TakeLevelResult();
    else
        _isLeaving = false; // the cross: he wants to look again
}

} // namespace Purrfold
