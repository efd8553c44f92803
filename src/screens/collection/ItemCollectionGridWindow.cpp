/*
 * Runs the large collection book, which shows either the page of types or the cards of one type,
 * with a bar for the way to the next present. Opening a card changes the player's waiting list;
 * the window hears of it, counts the book again and moves the bar. _opened holds the number of
 * opened cards that the bar has last heard of, and _nextSegment marks the pause in which a reached
 * present is celebrated. The presents themselves are given by OpenCard, not here.
 */
#include "screens/collection/ItemCollectionGridWindow.h"

#include "data/catalogue/ItemLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardLoader.h"
#include "engine/time/Scheduler.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/LazyGrid.h"
#include "framework/windows/WindowManager.h"
#include "screens/collection/CollectionCard.h"
#include "screens/collection/CollectionTab.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/widgets/CommonProgressBar.h"
#include "ui/windows/InfoWindows.h"
#include "ui/windows/ItemCollectionRewardWindow.h"

namespace Purrfold {

namespace {

constexpr float filling = 0.7f; // seconds

// The first thing that it gives.
StuffPointer PresentOf(const CollectionRewardSettings& row) {
    // Null for an unknown reward as well as for one without contents.
    const RewardData* reward = RewardLoader::Instance().Get(row.RewardName);
    return reward && !reward->Stuff.empty() ? reward->Stuff[0] : nullptr;
}

// Things come in a bubble at home, cats and money by themselves.
std::string TellOf(const StuffPointer& present, const StuffDisplay& look) {
    if (As<StuffItem>(present)) {
        const bool isHere = Service<Location>().IsCamp();
        return isHere ? Translate("new_reward_wnd_description") : WhereGiftsWait(1);
    }
    // A title of "Gems" with a count of 5 reads "Gems: +5"; a single thing needs no number.
    return look.isSingle ? look.title : look.title + ": +" + look.count;
}

template <class T> std::vector<LazyGrid::Key> KeysOf(const std::vector<T>& list) {
    return {list.begin(), list.end()};
}

} // namespace

void ItemCollectionGridWindow::SetArgs(const Args& args) {
    _types = &Owner().NeedChild("Book/Types/View/Content").Need<LazyGrid>();
    _cards = &Owner().NeedChild("Book/Cards/View/Content").Need<LazyGrid>();
    OnClick("Book/Close", [this] { Close(); });
    SetText("Book/Cards/Back/Text", "< " + Translate("button_back"));
    OnClick("Book/Cards/Back", [this] { ShowTypes(Scroll::Stays); });
    Life() += Player().ItemsAndCatsReadyForTap.RemoveEvent.Connect([this](const auto&) { OnCardOpened(); });

    // ShowSegment reads this number, and OnCardOpened later compares with it, so it is set before
    // either can run.
    _opened = OpenedCards();
    ShowSegment();
    // Also done when an item is asked for: it gives the grid of types its fill function, which the
    // way back from the cards relies on.
    ShowTypes(Scroll::ToWaiting);
    if (!args.item) return;
    const CollectionPage* page = _book.PageOf(args.item->Type);
    _types->CenterTo(page);
    // An item whose type has no page opens the first page of the catalogue.
    ShowCards(page ? *page : _book.Pages().front());
    _cards->CenterTo(args.item);
}

// ---- Pages

void ItemCollectionGridWindow::ShowTypes(Scroll scroll) {
    // Tells ShowTotals that there is no header of cards to write.
    _page = nullptr;
    Owner().NeedChild("Book/Types").SetActive(true);
    Owner().NeedChild("Book/Cards").SetActive(false);
    ShowTotals();
    // Change passes new keys without a fill function, so the branch below must have run once
    // before. The order is worked out anew from the current counts.
    if (scroll == Scroll::Stays) return _types->Change(KeysOf(_book.Sorted()));
    _types->Show(KeysOf(_book.Sorted()), [this](Object& tab, LazyGrid::Key key) {
        const auto& page = *static_cast<const CollectionPage*>(key);
        tab.Need<CollectionTab>().Show(page, [this, &page] { OnTabTapped(page); });
    });
    _types->CenterTo(_book.FirstWaiting());
}

void ItemCollectionGridWindow::ShowCards(const CollectionPage& page) {
    _page = &page;
    Owner().NeedChild("Book/Types").SetActive(false);
    Owner().NeedChild("Book/Cards").SetActive(true);
    ShowTotals();
    _cards->Show(KeysOf(page.models), [](Object& card, LazyGrid::Key key) {
        card.Need<CollectionCard>().Show(*static_cast<const ICollectionItemData*>(key));
    });
}

void ItemCollectionGridWindow::OnTabTapped(const CollectionPage& page) {
    if (page.IsUnknown())
        TellUndiscovered();
    else
        ShowCards(page);
}

void ItemCollectionGridWindow::TellUndiscovered() {
    constexpr float moving = 0.7f, staying = 2.5f;
    Object& notice = Owner().NeedChild("Book/Notices/Notice");
    Area& area = Area::Of(notice);
    // The notice slides by its own height: at 80 high it goes from 40 to -40, stays, and goes
    // back, 3.9 seconds in all.
    const float height = area.Size().y;
    // Ends a run that is still going, or its last step would hide the notice in the middle of the
    // new one.
    Service<Tweens>().Kill(notice);
    // A notice still in view moves on from where it is instead of jumping back to its start.
    if (!notice.IsSelfActive()) area.SetAnchoredPosition({0, height / 2});
    notice.SetActive(true);
    Sequence(notice)
        .Append(Tween::MoveAnchored(area, {0, -height / 2}, moving).With(Ease::OutQuad))
        .Interval(staying)
        .Append(Tween::MoveAnchored(area, {0, height / 2}, moving).With(Ease::InQuad))
        .Call([&notice] { notice.SetActive(false); });
}

void ItemCollectionGridWindow::ShowTotals() {
    SetText("Book/Totals/Types", CountText("ic_types_found", _book.KnownTypes(), int(_book.Pages().size())));
    SetText("Book/Totals/Finds", CountText("ic_items_found", _book.KnownModels(), _book.AllModels()));
    if (_page)
        SetText("Book/Cards/Header", Translate(_page->type->Label) + " " + std::to_string(_page->known) +
                                         "/" + std::to_string(_page->models.size()));
}

void ItemCollectionGridWindow::OnCardOpened() {
    // Comes before the refresh, because the tabs show the counters of the pages.
    _book.Count();
    _types->Refresh();
    // Takes the old number and stores the new one in a single step, so a present is reached once
    // and not again with the next card.
    const int before = std::exchange(_opened, OpenedCards());
    const auto reached = ReachedBetween(CollectionRewards(), before, _opened);
    // When several presents are reached at once, the last of them is the one celebrated.
    if (!reached.empty())
        Celebrate(*reached.back());
    else if (!_nextSegment.IsConnected())
        ShowSegment();
}

// ---- The bar

AgileProgressBar& ItemCollectionGridWindow::Bar() const {
    return Owner().NeedChild("Book/Progress").Need<AgileProgressBar>();
}

void ItemCollectionGridWindow::ShowSegment() {
    const CollectionSegment segment = SegmentAt(CollectionRewards(), _opened);
    auto& bar = Bar();
    // Within a stretch the bar fills smoothly, as from 2 to 3 of 10. Equal length alone doesn't
    // prove the same stretch: after a full 10 of 10, the next may be 0 of 10, and since that is no
    // step forward the bar is set up afresh.
    const bool isSame = bar.IsInitialized() && bar.TotalValue() == segment.length;
    if (isSame && bar.CurrentValue() < float(segment.position))
        bar.UpdateValues(float(segment.position), 0, filling);
    else
        bar.Init(segment.length, float(segment.position), 0);
    Object& prize = Owner().NeedChild("Book/Progress/Prize");
    // The last stretch has no present, so its prize is hidden, as is one that can't be described.
    const auto look = segment.next ? Describe(PresentOf(*segment.next)) : std::nullopt;
    prize.SetActive(look.has_value());
    if (look) ShowPicture(prize, *look);
}

// The full bar and its present are seen for a moment before the next stretch begins.
void ItemCollectionGridWindow::Celebrate(const CollectionRewardSettings& reached) {
    const StuffPointer present = PresentOf(reached);
    const StuffDisplay look = Describe(present).value_or(StuffDisplay());
    Service<IWindowManager>().Show<ItemCollectionRewardWindow>(
        {.picture = look.picture,
         .title = Translate("new_reward_wnd_collection_title"),
         .description = TellOf(present, look),
         .figure = look.figure});
    // Fills to the end of the old stretch, whatever position the opened cards have in the new one.
    Bar().UpdateValues(float(Bar().TotalValue()), 0, filling);
    // Waits until the bar is full before the prize jumps.
    Tween::PunchScale(Owner().NeedChild("Book/Progress/Prize"), {0.2f, 0.2f}, 1, 3, 1).Delay(filling);
    constexpr RealSeconds pause{2.5};
    // The pause must be longer than the 0.7 seconds of filling, or the new stretch would cut off
    // the old one.
    _nextSegment = Service<Scheduler>().After(pause, [this] { ShowSegment(); });
}

} // namespace Purrfold
