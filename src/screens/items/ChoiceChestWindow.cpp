/*
 * Lays out the items drawn for a chest as cards, lets the player mark a set number of them and
 * closes with those as its result. SetArgs leads to Reset, which has Draw settle the contents and
 * then builds the cards anew; a reroll goes through Reset again. The drawn list is kept in the
 * chest's state and not in the window, so it outlasts a closing. The price is only checked here,
 * while a reroll is paid through Buy.
 */
#include "screens/items/ChoiceChestWindow.h"

#include "board/rewards/StuffGivers.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "data/formats/TextTemplate.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "screens/items/ItemTexts.h"
#include "state/entities/ItemState.h"
#include "state/outside/ProgressSaver.h"
#include "state/outside/Reporting.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

void ChoiceChestWindow::SetArgs(const Args& args) {
    // The other methods use both pointers without asking again.
    if (!args.reward || !args.chest)
        throw std::invalid_argument("[ChoiceChestWindow] opened without a chest");
    _reward = args.reward;
    _chest = args.chest;
    _price = args.price;
    OnClick("Window/Buttons/Reroll", [this] { Run(AskAndReroll()); });
    OnClick("Window/Buttons/Confirm", [this] { Confirm(); });
    SetText("Window/Buttons/Confirm/Text",
            StuffViewer::IsPrintable(_price) ? StuffViewer::PrintMoney(_price) : Translate("win_get_reward"));
    Reset();
}

// Closing and opening it again shows the same things: others have their price.
void ChoiceChestWindow::Draw() {
    // Compiled even when the kept items replace the new ones below, since Count and RerollCost
    // come from it too.
    _choice = RewardCompiler::CompileChoiceStuff(*_reward).value_or(RewardCompiler::Choice());
    // A reference into the chest: the assignment at the end writes the new list there. One unknown
    // item is enough to give up the whole kept list.
    StuffList& drawn = _chest->DrawnChoice;
    if (!drawn.empty() && std::ranges::all_of(drawn, [](const auto& stuff) { return IsKnown(*stuff); })) {
        _choice.Items = drawn;
        return;
    }
    drawn = _choice.Items;
    Service<ProgressSaver>().Ask();
}

void ChoiceChestWindow::Reset() {
    Draw();
    _rerollCost = FixPrice(_choice.RerollCost);
    for (const Card& card : _cards)
        card.view->Destroy();
    _cards.clear();
    // One card for each piece: an item with a count of 3 gets three cards, each marked on its own.
    for (const auto& stuff : RewardCompiler::SplitStuff<StuffItem>(_choice.Items).Found)
        if (const ItemData* item = ItemLoader::Instance().Get(stuff->Name))
            for (int i = stuff->GetCount(); i > 0; --i)
                AddCard(*item);
    // With 3 to choose and only 2 cards the count becomes 2. Otherwise it could not be reached,
    // and Tap would not show the Confirm button.
    _choice.Count = std::min(_choice.Count, int(_cards.size()));
    Owner().NeedChild("Window/Buttons/Confirm").SetActive(false);
    SetText("Window/Buttons/Reroll/Text", Translate("reroll") + StuffViewer::PrintMoney(_rerollCost));
    SetText("Window/Title/Text", _choice.Count > 1
                                     ? TextTemplate::Tpl(Translate("choice_chest_more_than_1_title"),
                                                         {{"selected", std::to_string(_choice.Count)},
                                                          {"choice_count", std::to_string(_cards.size())}})
                                     : Translate("choice_chest_title"));
}

void ChoiceChestWindow::AddCard(const ItemData& item) {
    Object& view =
        Service<Templates>().Instantiate("ItemScreens/ChoiceCard", &Owner().NeedChild("Window/Body/Cards"));
    // Taken before the card is added, so it is the card's own place in _cards. The click keeps
    // this number and not a reference, which would dangle when the vector grows.
    const std::size_t index = _cards.size();
    _cards.push_back({&view, &item});
    view.Need<Image>().SetSprite(FrameOf(item.Rarity));
    SetText(view, "Name", Translate(item.Label));
    SetText(view, "Foot/Rarity", RarityText(item.Rarity));
    view.NeedChild("Picture").Need<Image>().SetSprite(PictureOf(item));
    view.NeedChild("Count").SetActive(false);
    Life() += view.Need<Button>().clicked.Connect([this, index] { Tap(index); });
    view.SetScale(0);
    // The cards pop up in turn: the one with index 3 starts after 0.24 s.
    Tween::Scale(view, 1, 0.35f).With(Ease::OutBack).Delay(0.08f * float(index));
}

void ChoiceChestWindow::Tap(std::size_t index) {
    Card& card = _cards.at(index);
    // When enough are marked, a further card is refused until one is unmarked; unmarking is always
    // allowed.
    if (!card.isSelected && CountSelected() >= _choice.Count) return;
    card.isSelected = !card.isSelected;
    card.view->NeedChild("Foot/Check").SetActive(card.isSelected);
    Tween::MoveAnchored(Area::Of(card.view->NeedChild("Picture")), {0, card.isSelected ? 20.f : 12.f}, 0.2f)
        .With(Ease::OutBack);
    Owner().NeedChild("Window/Buttons/Confirm").SetActive(CountSelected() == _choice.Count);
}

Task<> ChoiceChestWindow::AskAndReroll() {
    Message question{.title = Translate("choice_chest_title"),
                     .text = Translate("reroll_gems_question"),
                     .yes = Translate("reroll"),
                     .no = {}};
    if (const ItemData* chest = ItemLoader::Instance().Get(_chest->Name))
        question.picture = PictureOf(*chest);
    // The window may close while the question waits, so IsClosed is asked after the answer.
    if (co_await AgreesToPay(_rerollCost, std::move(question)) && !IsClosed()) Reroll();
}

void ChoiceChestWindow::Reroll() {
    const auto layOutOthers = [this] {
        // Draw keeps a list that isn't empty, so without this the same things would be laid out
        // again.
        _chest->DrawnChoice.clear();
        Reset();
        return true;
    };
    // Only a reroll that was sold is counted.
    if (Buy({_rerollCost, "chest_reroll", layOutOthers}) == SaleAnswer::Sold) ++_totalRerolled;
}

void ChoiceChestWindow::Confirm() {
    // Who can't pay keeps what he has chosen.
    if (CountSelected() != _choice.Count || !MayBuy(_price)) return;
    StuffList chosen;
    std::vector<std::string> names, all;
    for (const Card& card : _cards) {
        all.push_back(card.item->Name);
        if (!card.isSelected) continue;
        names.push_back(card.item->Name);
        chosen.push_back(std::make_shared<StuffItem>(card.item->Name));
    }
    // The gems are reported as the number of rerolls times the present cost: 3 rerolls at 10 gems
    // give 30.
    Service<IGameLogging>().OnChoiceChestCollected(std::move(names), std::move(all), _totalRerolled,
                                                   _totalRerolled * GetGemsCost(_choice.RerollCost));
    CloseWith(std::move(chosen));
}

} // namespace Purrfold
