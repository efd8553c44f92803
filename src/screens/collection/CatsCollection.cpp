/*
 * Runs the cats' window, with families on one grid and the cards of the open family on another.
 * Grid keys are bare addresses of a family, a placeholder, a book entry or a shop slot, and the
 * fill callbacks tell them apart by comparing. Signals from the board only set _isStale; OnUpdate
 * then reads the book and changes the grids, though not while a merge is gathering. Merge lets the
 * cards glide together, FinishMerge merges them and notes the place, and a following OnUpdate puts
 * the newcomers there until _sorting brings back the usual order.
 */
#include "screens/collection/CatsCollection.h"

#include "agents/WorldCats.h"
#include "board/World.h"
#include "board/view/WorldZoomDrag.h"
#include "data/catalogue/CatLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/draw/Sprites.h"
#include "engine/scene/Stage.h"
#include "engine/sound/Sounds.h"
#include "engine/time/Scheduler.h"
#include "engine/ui/Button.h"
#include "engine/ui/LazyGrid.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "framework/observe/Subscriptions.h"
#include "screens/collection/CatCard.h"
#include "state/settings/SettingsPreset.h"

namespace Purrfold {

namespace {

// Families that the player has yet to meet.
constexpr std::array<char, 5> emptyTabs{};
// The chars are never read: their five addresses serve as keys that no family can share.
bool IsEmptyTab(LazyGrid::Key key) {
    return key >= emptyTabs.data() && key < emptyTabs.data() + emptyTabs.size();
}

// The order is the catalogue's, not the book's. A family present only in bubbles gets no tab,
// since HasType passes bubbles over.
std::vector<const CollectionTypeData*> ShownTypes(const CatsBook& book) {
    std::vector<const CollectionTypeData*> types = CatLoader::Instance().GetCollectionTypes();
    std::erase_if(types, [&](const auto* type) { return !book.HasType(type); });
    return types;
}

} // namespace

void CatsCollection::SetArgs(const Args& args) {
    _tabs = &Owner().NeedChild("Book/Tabs/Content").Need<LazyGrid>();
    _cards = &Owner().NeedChild("Book/Cards/Content").Need<LazyGrid>();
    OnClick("Book/Close", [this] { Close(); });
    _book.Read();
    ShowTabs();
    // Bubbled things and cats still on their way home carry the id 0, so 0 must not be searched
    // for.
    const auto opened = std::ranges::find_if(
        _book.Entries(), [&](const CatEntry* entry) { return args.id != 0 && entry->id == args.id; });
    const auto types = ShownTypes(_book);
    // With no family to show, _type stays null, and OnUpdate opens the first one that turns up.
    if (opened != _book.Entries().end())
        OpenTab((*opened)->Type());
    else if (!types.empty())
        OpenTab(types.front());
    if (opened != _book.Entries().end()) _cards->CenterTo(*opened);
    _tabs->CenterTo(_type);
    ShowTotals();

    const auto changed = [this](const auto&) { BoardChanged(); };
    if (World* world = World::Find()) {
        Life() += world->bubbles.OnBubbleAdded.Connect(changed);
        Life() += world->bubbles.OnBubbleRemoved.Connect(changed);
    }
    if (WorldCats* cats = WorldCats::Find()) {
        Subscribe(*cats, *this, WorldCats::AddProperty, changed);
        Subscribe(*cats, *this, WorldCats::RemoveProperty, changed);
    }
    Life() += Service<SignalBus>().Subscribe<PreferCatFiveMergesSettingChanged>(changed);
}

// ---- Tabs

void CatsCollection::ShowTabs() {
    std::vector<LazyGrid::Key> keys;
    for (const CollectionTypeData* type : ShownTypes(_book))
        keys.push_back(type);
    // Fills up to five tabs: two known families are followed by the placeholders 2, 3 and 4, while
    // five or more families get none.
    for (std::size_t i = keys.size(); i < emptyTabs.size(); ++i)
        keys.push_back(&emptyTabs[i]);
    // The fill callback is handed over only the first time; afterwards new keys and a refresh are
    // enough.
    if (!_tabs->Keys().empty()) {
        _tabs->Change(std::move(keys));
        return _tabs->Refresh();
    }
    _tabs->Show(std::move(keys), [this](Object& tab, LazyGrid::Key key) {
        FillTab(tab, IsEmptyTab(key) ? nullptr : static_cast<const CollectionTypeData*>(key));
    });
}

void CatsCollection::FillTab(Object& tab, const CollectionTypeData* type) {
    auto& button = tab.Need<CatTab>();
    button.onTap = type ? [this, type] { OpenTab(type); } : std::function<void()>();
    tab.Need<Button>().SetEnabled(type != nullptr);
    tab.Need<Image>().SetSprite(type && type == _type ? "ui_tab_active" : "ui_tab");
    tab.Need<Image>().SetAlpha(type ? 1 : 0.4f);
    for (const char* part : {"Power", "Paw"})
        tab.NeedChild(part).SetActive(type != nullptr);
    tab.NeedChild("Badge").SetActive(type && _book.CanMerge(type));
    auto& picture = tab.NeedChild("Picture").Need<Image>();
    constexpr Color unmet{0.35f, 0.28f, 0.32f, 0.5f};
    picture.SetSprite(type ? type->Image.GetSprite() : &Service<Sprites>().Get("tabby"));
    picture.SetTint(type ? Color{} : unmet);
    SetText(tab, "Name", type ? Translate(type->Label) : "???");
    if (type) SetText(tab, "Power", std::to_string(_book.TotalPower(type)));
}

// Lets go of a gathering merge and a waiting sort, as both belong to the cards of the old tab. The
// tabs are refreshed after _type is set, because FillTab marks the open one by it.
void CatsCollection::OpenTab(const CollectionTypeData* type) {
    _type = type;
    _merging = {};
    _sorting = {};
    _resultPlace = -1;
    _tabs->Refresh();
    _cards->Show(WithOffer(CardsOfTab()), [this](Object& card, LazyGrid::Key key) {
        if (key == _offer.get()) return card.Need<CatCard>().ShowOffer(_offer, [this] { BoardChanged(); });
        FillCard(card, *static_cast<const CatEntry*>(key));
    });
}

// ---- Cards

// What waits in bubbles comes first, then the weaker ones.
std::vector<const void*> CatsCollection::CardsOfTab() const {
    std::vector<const CatEntry*> cards = _book.Entries();
    std::erase_if(cards, [this](const CatEntry* entry) { return entry->Type() != _type; });
    // Bubbled things have power 0 and are read first, so a stable sort keeps them ahead even of
    // cats with power 0.
    std::ranges::stable_sort(cards, {}, &CatEntry::Power);
    return {cards.begin(), cards.end()};
}

// The key is the address of the slot that _offer holds, and the fill callback compares with
// _offer. Both must therefore change together, here.
std::vector<const void*> CatsCollection::WithOffer(std::vector<const void*> cards) {
    _offer = OfferOf(_type);
    if (_offer) cards.insert(cards.begin(), _offer.get());
    return cards;
}

void CatsCollection::FillCard(Object& card, const CatEntry& entry) {
    // A plan changes nothing, so it can be made just to learn the size; 0 hides the button. The
    // handlers hold the entry by reference, which works because the book keeps its entries while
    // it lives.
    const int size = int(PlanCatMerge(_book, entry).taken.size());
    auto& view = card.Need<CatCard>();
    view.Show(entry, size);
    view.onMerge = [this, &entry] { Merge(entry); };
    view.onTap = [this, &entry] { FindOnBoard(entry); };
}

// The book closes, and the camera goes to where it is.
void CatsCollection::FindOnBoard(const CatEntry& entry) {
    // A bubbled thing has no place, and neither has a cat that left; the tap then does nothing and
    // the book stays open.
    const auto place = entry.Place();
    auto* camera = Owner().OwnScene().FindComponent<WorldZoomDrag>();
    if (!place || !camera) return;
    camera->MoveCamera(*place, {}, WorldZoomDrag::OnTheWay::TakeOver);
    Close();
}

void CatsCollection::ShowTotals() {
    // The first number counts kinds met since the book was opened, so it doesn't fall when a merge
    // takes the last cat of a kind.
    SetText("Book/Totals/Cats", Translate("cc_open_cats") + std::to_string(_book.SeenCats()) + "/" +
                                    std::to_string(CatLoader::Instance().GetAll().size()));
    SetText("Book/Totals/Power", Translate("cc_total_catpower") + std::to_string(_book.TotalPower()));
    Owner().NeedChild("Book/Empty").SetActive(ShownTypes(_book).empty());
}

// Once a frame, however many come and go in it.
void CatsCollection::BoardChanged() {
    _isStale = true;
}

// _merging is asked before the flag is cleared, so a change during the gathering stays marked and
// is dealt with afterwards.
void CatsCollection::OnUpdate() {
    // Cards that glide together are left in peace.
    if (_merging.IsConnected() || !std::exchange(_isStale, false)) return;
    _book.Read();
    ShowTabs();
    ShowTotals();
    const auto types = ShownTypes(_book);
    // A merge can take the last of a family before its result is there; a set _resultPlace keeps
    // the tab open meanwhile.
    const bool hasLeft = _type && !_book.HasType(_type) && _resultPlace < 0;
    if (hasLeft || (!_type && !types.empty())) return OpenTab(types.empty() ? nullptr : types.front());
    auto before = _cards->Keys();
    // This has to come before WithOffer, which may replace _offer and with it the address to look
    // for. The places are then counted without the offer, as _resultPlace is.
    std::erase(before, static_cast<const void*>(_offer.get()));
    auto now = CardsOfTab();
    std::vector<const void*> arrived;
    if (_resultPlace >= 0) {
        // Newcomers of a merge take the place of the tapped card, the others keep theirs.
        const auto isOld = [&](const void* card) { return std::ranges::find(before, card) != before.end(); };
        std::ranges::copy_if(now, std::back_inserter(arrived),
                             [&](const void* card) { return !isOld(card); });
        std::vector<const void*> kept;
        std::ranges::copy_if(before, std::back_inserter(kept),
                             [&](const void* card) { return std::ranges::find(now, card) != now.end(); });
        // From A, B, C, D, with A, B and C merged by a tap on C, the place is 2 but only D is
        // kept. The place is cut to 1, and the newcomer X follows: D, X.
        const auto place = std::min(std::size_t(_resultPlace), kept.size());
        kept.insert(kept.begin() + std::ptrdiff_t(place), arrived.begin(), arrived.end());
        now = std::move(kept);
    }
    _cards->Change(WithOffer(std::move(now)));
    _cards->Refresh();
    // With no newcomer yet, _resultPlace stays set, so one found by a later reading still gets its
    // place.
    if (arrived.empty()) return;
    constexpr RealSeconds admiring{2};
    _cards->CenterTo(arrived.front()); // out of view they have no cells
    for (const void* card : arrived)
        if (Object* object = _cards->CellOf(card)) object->Need<CatCard>().Welcome();
    // Clearing _resultPlace lets later changes use the usual order again. The cards are sorted
    // from the last reading, without asking the board.
    _sorting = Service<Scheduler>().After(admiring, [this, newcomer = arrived.front()] {
        _resultPlace = -1;
        _cards->Change(WithOffer(CardsOfTab()));
        _cards->CenterTo(newcomer); // its place may be far along the row
    });
}

// ---- Merging

void CatsCollection::Merge(const CatEntry& tapped) {
    if (_merging.IsConnected()) return;
    const CatMerge merge = PlanCatMerge(_book, tapped);
    if (merge.taken.empty()) return;
    // A sort still waiting from the last merge would move the cards while they gather.
    _sorting = {};
    _cards->Gather({merge.taken.begin(), merge.taken.end()}, &tapped);
    Service<Sounds>().Play("merge_2");
    constexpr GameSeconds gathering{1.3};
    // The plan goes along by value, but its pointers and the tapped entry lie in _book, which must
    // outlive the wait.
    _merging = Service<Scheduler>().After(gathering, [this, merge, &tapped] { FinishMerge(merge, tapped); });
}

// The place is taken from the grid's keys, where an offer stands first and is not counted: with
// offer, A, B and a tap on B it is 2 - 1 = 1. A merge that fails leaves -1, so OnUpdate lays the
// cards out in the usual order.
void CatsCollection::FinishMerge(const CatMerge& merge, const CatEntry& tapped) {
    const auto place =
        std::ranges::find(_cards->Keys(), static_cast<const void*>(&tapped)) - _cards->Keys().begin();
    const int before = _offer ? 1 : 0;
    _resultPlace = MergeEntries(merge, tapped) ? int(place) - before : -1;
    BoardChanged(); // those that could not merge go back
}

} // namespace Purrfold
