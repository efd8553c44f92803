/*
 * Offers the stages that an aviary on the board has yet to gain, as a row of cards above the info
 * bar. ShowAviary rebuilds the row for one item and keeps listening to the board's selection, so
 * that the panel goes when another item is chosen. A card buys its stage when tapped or when
 * dropped on its own building, and both ways end in Buy. Only the next stage in order, with enough
 * stars, can be bought; the other cards shake their lock and may tell how many stars are missing.
 */
#include "screens/items/AviaryPanel.h"

#include "board/World.h"
#include "board/view/BoardSpace.h"
#include "data/catalogue/AviaryLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "engine/draw/WorldCamera.h"
#include "engine/draw/WorldView.h"
#include "engine/input/Pointers.h"
#include "engine/motion/Tween.h"
#include "engine/platform/Input.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "screens/items/ItemTexts.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/UIManager.h"
#include "ui/hud/BetweenCorners.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

void AviaryPanel::OnCreated() {
    Life() += Owner().NeedChild("Close").Need<Button>().clicked.Connect([this] { Hide(); });
}

void AviaryPanel::OnUpdate() {
    // Escape is left alone while something covers the board, so one press does not also close the
    // panel beneath.
    if (Service<Input>().WasPressed(Key::Escape) && !UIManager::IsBoardCovered()) Hide();
}

void AviaryPanel::Hide() {
    // Hiding keeps the cards; they are cleared when ShowAviary next finds an aviary to show.
    _item = ItemId::None;
    Owner().SetActive(false);
}

void AviaryPanel::ShowAviary(ItemId id) {
    World* world = World::Find();
    const BoardItem* item = world ? world->board.Find(id) : nullptr;
    const AviaryData* aviary = item && item->State->Aviary ? item->State->Aviary->Proto() : nullptr;
    // No world, an item no longer on the board and an item without an aviary all end here, so the
    // code below can follow these pointers.
    if (!aviary) return Hide();
    _item = id;
    Object& grid = Owner().NeedChild("ScrollView/Content");
    grid.DestroyChildren(); // also those of the same building: the player may have more stars now
    // Names of the stages already gained. With stages A, B and C and A and B owned, only C gets a
    // card; once all are owned the row is empty and the panel stays hidden.
    const auto& owned = item->State->Aviary->StateNames;
    // The first stage is how it begins.
    for (std::size_t i = 1; i < aviary->States.size(); ++i)
        if (const AviaryStateData& state = *aviary->States[i]; std::ranges::count(owned, state.Name) == 0)
            Service<Templates>().Make<AviaryCard>("ItemScreens/AviaryCard", &grid).SetState(*this, state, id);
    _choosing = world->selection.Changed.Connect([this, world] {
        if (world->selection.Item() != _item) Hide(); // he looks at something else, or it is gone
    });
    const std::size_t cards = grid.Children().size();
    FitTo(cards);
    StandAboveInfo();
    const bool hasCards = cards > 0;
    // Must be read before SetActive, or the panel would always seem to have been open and would
    // never pop up. A mere rebuild of an open panel skips the animation.
    const bool wasShown = Owner().IsSelfActive();
    Owner().SetActive(hasCards);
    if (!hasCards || wasShown) return;
    Owner().SetScale(0.6f);
    Tween::Scale(Owner(), 1, 0.35f).With(Ease::OutBack);
}

void AviaryPanel::StandAboveInfo() {
    constexpr float infoHeight = 112;
    const auto* info = Owner().Parent()->FindInChildren<BetweenCorners>();
    Area& panel = Area::Of(Owner());
    // Only the height is set and the sideways place is kept. A lift of 30 puts the panel at 142;
    // without a BetweenCorners nearby it stands at 112.
    panel.SetAnchoredPosition({panel.AnchoredPosition().x, infoHeight + (info ? info->Lift() : 0)});
}

// As wide as its cards; more of them are scrolled.
void AviaryPanel::FitTo(std::size_t cards) {
    constexpr float card = 172, edges = 34, most = 560;
    // Two cards need 34 + 344 = 378 and three need 550. Four would need 722, so from the fourth
    // card on the width stays at 560 and the row scrolls.
    Area::Of(Owner()).SetSize(Axis::X, std::min(most, edges + card * float(cards)));
}

void AviaryCard::SetState(AviaryPanel& panel, const AviaryStateData& state, ItemId id) {
    _panel = &panel;
    _state = &state;
    _item = id;
    _price = FixPrice(state.Cost);
    // Needs a world whose board still holds the item with its aviary, as ShowAviary has checked
    // before making the cards.
    const AviaryStateData* next = World::Find()->board.Find(id)->State->Aviary->NextStateProto();
    // Both conditions count: a later stage stays locked even with plenty of stars, and the next
    // one stays locked until its stars are there.
    _isNext = next && next->Name == state.Name && Player().StarCount() >= state.StarCount;
    Owner().NeedChild("Picture").Need<Image>().SetSprite(&Service<Sprites>().Get(state.Image.Name()));
    if (const ItemData* item = ItemLoader::Instance().Get(state.ItemName))
        SetText("Name", Translate(item->Label));
    Owner().NeedChild("Lock").SetActive(!_isNext);
    // One that only waits for the stage before it asks for nothing yet.
    const bool needsStars = Player().StarCount() < state.StarCount;
    // A stage that needs 12 stars shows 12 with the star icon to a player who has 10. With 12 or
    // more it shows its price if it is next, and nothing if another stage comes first.
    SetText("Price", _isNext      ? StuffViewer::PrintMoney(_price)
                     : needsStars ? "<sprite=3>" + std::to_string(state.StarCount)
                                  : "");
}

void AviaryCard::OnPointerClick(const Touch&) {
    if (_isNext)
        Run(Buy());
    else
        TellMissingStars();
}

// Sideways a finger moves the row, if that is longer than its window.
void AviaryCard::OnBeginDrag(const Touch& touch) {
    // The card has to sit inside a ScrollView. A pulled copy does not, but it takes no touches and
    // so never gets here.
    auto& row = *Owner().FindInParents<ScrollView>();
    const bool isLong = Area::Of(*row.Content()).Size().x > Area::Of(row.Owner()).Size().x;
    const bool isSideways = std::abs(touch.moved.x) > std::abs(touch.moved.y);
    // What another finger has begun ends here.
    DropPulled();
    if (const auto moved = std::exchange(_row, nullptr)) moved->OnEndDrag(touch);
    // A locked card can only move the row. A card for sale gives way to the row only if the row is
    // too long and the finger goes more sideways than up or down; otherwise the card itself is
    // pulled.
    if (!_isNext || (isLong && isSideways)) {
        _row = row;
        return row.OnBeginDrag(touch);
    }
    // What leaves the row would be cut off at its edge: a card before everything follows the finger.
    auto& pulled = Service<Templates>().Make<AviaryCard>("ItemScreens/AviaryCard", _panel->Owner().Parent());
    pulled.SetState(*_panel, *_state, _item);
    // The copy lies right under the finger, so if it caught touches, the release over a building
    // would count as being over the interface.
    pulled.Need<AlphaGroup>().SetBlocksTouches(false);
    pulled.Owner().SetWorldPosition(Owner().WorldPosition());
    _pulled = pulled.Owner();
    Need<AlphaGroup>().SetAlpha(0.4f);
}
void AviaryCard::OnDrag(const Touch& touch) {
    if (_row) _row->OnDrag(touch);
    if (_pulled) _pulled->SetWorldPosition(_pulled->WorldPosition() + touch.moved);
}
void AviaryCard::OnEndDrag(const Touch& touch) {
    // A drag that moved the row ends with the row and never buys.
    if (const auto moved = std::exchange(_row, nullptr)) return moved->OnEndDrag(touch);
    Need<AlphaGroup>().SetAlpha(1);
    const auto copy = std::exchange(_pulled, nullptr);
    if (!copy) return; // another finger has let go of it
    Object& pulled = *copy;
    // The copy flies back whether or not the drop buys anything. _pulled is already empty, so
    // DropPulled cannot destroy it a second time; the end of the flight does that.
    Tween::MoveWorld(pulled, Owner().WorldPosition(), 0.25f).With(Ease::OutQuad).OnComplete([&pulled] {
        pulled.Destroy();
    });
    const WorldCamera* camera = Service<WorldView>().MainCamera();
    const World* world = World::Find();
    if (!camera || !world || touch.isCancelled) return;
    if (Service<Pointers>().IsOverInterface(touch.position)) return; // the panel may hide the building
    const BoardItem* below = world->board.ItemAt(CellAt(camera->ScreenToWorld(touch.position)));
    // Only the building this card was made for accepts it; a drop on any other item or on an empty
    // cell does nothing.
    if (below && below->Id == _item) Run(Buy());
}

// The panel may go while a card is pulled: then nobody tells the card of the end.
void AviaryCard::OnDisabled() {
    // The copy hangs on the panel's parent, so it would stay on the screen after the panel is
    // hidden.
    DropPulled();
}

void AviaryCard::DropPulled() {
    if (const auto pulled = std::exchange(_pulled, nullptr)) pulled->Destroy();
    Need<AlphaGroup>().SetAlpha(1);
}

Task<> AviaryCard::Buy() {
    const Label& name = Owner().NeedChild("Name").Need<Label>();
    const Image& picture = Owner().NeedChild("Picture").Need<Image>();
    if (!co_await AgreesToGems(_price, name.Text(), picture.Shown())) co_return;
    // Looked up only after the answer, since the world may have gone while the player was
    // deciding.
    World* world = World::Find();
    if (!world) co_return;
    // Taken before the upgrade, so that hiding does not depend on this card, which a rebuild of
    // the row would destroy. If the upgrade is refused, the panel stays open.
    AviaryPanel& panel = *_panel;
    if (world->items.UpgradeAviary(_item, _price) == Refusal::None) panel.Hide();
}

void AviaryCard::TellMissingStars() {
    Object& lock = Owner().NeedChild("Lock");
    Tween::PunchRotation(Settled(lock), 15, 0.5f, 6);
    const World* world = World::Find();
    const BoardItem* item = world ? world->board.Find(_item) : nullptr;
    const AviaryStateData* next =
        item && item->State->Aviary ? item->State->Aviary->NextStateProto() : nullptr;
    // Counts for the next stage, even if a later card was tapped. If that stage needs 12 stars and
    // the player has 10, the alert speaks of 2; if the stars suffice, only the lock shakes.
    const int missing = next ? next->StarCount - Player().StarCount() : 0;
    UIManager* ui = UIManager::Find();
    if (missing <= 0 || !ui) return;
    const std::string stars =
        std::to_string(missing) + " " + TextTemplate::Plural(missing, Translate("plural_stars"));
    ui->ShowAlert(TextTemplate::Tpl(Translate("levels_to_aviary"), {{"stars", stars}}));
}

} // namespace Purrfold
