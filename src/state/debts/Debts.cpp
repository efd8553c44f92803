/*
 * Pays the player what he is owed and keeps a ledger of what cannot be given yet. Owe tries to pay
 * into the camp at once and writes the remainder on one of two player pages, while OweToBoard only
 * writes on a board's own page. SettleDebts tries the pages again and puts back whatever is still
 * left. Goods go through Fix once, when they enter the book, and not again when a page is settled.
 */
#include "state/debts/Debts.h"

#include "data/formats/StuffKinds.h"
#include "state/board/LevelJState.h"
#include "state/outside/Location.h"
#include "state/outside/ProgressSaver.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <algorithm>

namespace Purrfold {

namespace {

// Bags are filled up: many small ones, as an island brings them, would fill the camp.
bool FillBag(StuffList& page, const StuffPointer& stuff) {
    // Only a single bag with a positive amount is merged. A bag of 20 meeting a bag of 30 of the
    // same name becomes one bag of 50. The entry is replaced by a new object, so others who hold
    // the old one do not see its amount change.
    const auto bag = As<StuffItem>(stuff);
    if (!bag || bag->Amount <= 0 || bag->GetCount() != 1) return false;
    for (StuffPointer& written : page)
        if (const auto same = As<StuffItem>(written);
            same && same->Name == bag->Name && same->Amount > 0 && same->GetCount() == 1) {
            written = std::make_shared<StuffItem>(bag->Name, 1, same->Amount + bag->Amount);
            return true;
        }
    return false;
}

void Write(StuffList& page, const StuffList& goods) {
    for (const StuffPointer& stuff : goods)
        if (!FillBag(page, stuff)) page.push_back(stuff);
}

// What a full purse leaves of a payment is owed anew meanwhile.
void Settle(StuffList& page, PaidTo place, RewardSource why) {
    if (page.empty()) return;
    // The page is emptied before paying, so a debt that Pay writes on it meanwhile is not lost.
    // The remainder then goes in front of it, which keeps older debts first.
    const StuffList owed = std::exchange(page, {});
    const StuffList left = Service<Rewards>().Pay(owed, place, why, {});
    page.insert(page.begin(), left.begin(), left.end());
    if (left.size() != owed.size()) Service<ProgressSaver>().Ask();
}

} // namespace

void Owe(const StuffList& goods, RewardSource why, const RewardOptions& options) {
    if (goods.empty()) return;
    StuffList drawn;
    for (const StuffPointer& stuff : goods)
        drawn.push_back(stuff->Fix());
    const StuffList left = Service<Rewards>().Pay(drawn, PaidTo::Camp, why, options);
    // The reason itself is not kept; the page stands for it, and SettleDebts later pays each page
    // with one fixed reason.
    Write(IsPaidFor(why) ? Player().BoughtForCamp : Player().OwedToCamp, left);
    // He can see how many gifts are on their way home.
    const auto gifts = std::ranges::count_if(left, [](const auto& stuff) { return !As<StuffHint>(stuff); });
    // Counted before bags are merged and without hints: three entries left over, one of them a
    // hint, add 2.
    if (!Service<Location>().IsCamp()) Player().SetOrbCount(Player().OrbCount() + int(gifts));
    Service<ProgressSaver>().Ask();
}

void OweToBoard(LevelJState& board, const StuffList& goods) {
    for (const StuffPointer& stuff : goods)
        board.PendingRewards.push_back(stuff->Fix());
}

// A cat entry whose count is 0 or less still stands for one cat; entries without catalogue data
// are skipped.
std::vector<const CatData*> CatsOwedAtHome(const LevelJState& home) {
    std::vector<const CatData*> cats;
    const PlayerJState& player = Player();
    for (const StuffList* page : {&home.PendingRewards, &player.OwedToCamp, &player.BoughtForCamp})
        for (const StuffPointer& stuff : *page)
            if (const auto cat = As<StuffCat>(stuff); cat && cat->GetData())
                cats.insert(cats.end(), std::size_t(std::max(1, cat->GetCount())), cat->GetData());
    return cats;
}

void CountAsRead(const StuffHint& lesson) {
    const auto isIt = [&](const StuffPointer& stuff) {
        const auto hint = As<StuffHint>(stuff);
        return hint && hint->Hints == lesson.Hints;
    };
    for (StuffList* page : {&Player().OwedToCamp, &Player().BoughtForCamp})
        std::erase_if(*page, isIt);
    Service<ProgressSaver>().Ask();
}

void SettleDebts() {
    const auto& location = Service<Location>();
    if (location.LevelState)
        Settle(location.LevelState->PendingRewards, PaidTo::Board, RewardSource::LEVEL_RESULT);
    // With no board loaded at all, the camp's pages are still tried.
    if (location.LevelState && !location.IsCamp()) return; // points for the camp are none for an island
    Settle(Player().OwedToCamp, PaidTo::Camp, RewardSource::LEVEL_RESULT);
    Settle(Player().BoughtForCamp, PaidTo::Camp, RewardSource::PRESET);
}

} // namespace Purrfold
