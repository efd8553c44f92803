/*
 * Drives the panel that describes what is selected on the board: an item, a cat or an automerger.
 * A change of the selection runs ShowSelection, which picks the fitting Show; that fills texts and
 * picture and sets up the selling buttons. ShowSelection also moves the deadline _staysUntil, and
 * OnUpdate compares it with real time to raise or sink the panel. Folding is separate: its state
 * lives with the player. Sell and OpenInfo ask the selection anew at the click, so they need no
 * copy of what is shown.
 */
#include "screens/items/ItemInfo.h"

#include "board/Neighbours.h"
#include "board/World.h"
#include "data/catalogue/CatCoats.h"
#include "data/catalogue/CatData.h"
#include "data/catalogue/ItemData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "data/settings/AutomergerSettings.h"
#include "engine/motion/Tween.h"
#include "engine/time/Clocks.h"
#include "engine/ui/Button.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "framework/motion/MathExtension.h"
#include "framework/observe/Subscriptions.h"
#include "framework/windows/WindowManager.h"
#include "screens/cats/CatWindow.h"
#include "screens/helpers/AutomergerPopups.h"
#include "screens/items/ItemTexts.h"
#include "screens/items/ItemWindow.h"
#include "screens/items/SellConfirmWindow.h"
#include "state/entities/AutomergerState.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/settings/SettingsPreset.h"
#include "ui/hud/BetweenCorners.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

namespace {
constexpr float FullTextWidth = 490, PartTextWidth = 416; // beside the small and the large button
constexpr double firstLook = 5, lastLook = 0.9; // real seconds: to read what it is for; between two moves
} // namespace

void ItemInfo::OnCreated() {
    const auto onClick = [this](std::string_view path, void (ItemInfo::*action)()) {
        Life() +=
            Owner().NeedChild(path).Need<Button>().clicked.Connect([this, action] { (this->*action)(); });
    };
    onClick("Arrow", &ItemInfo::Toggle);
    // Both buttons lead to the same sale; SetSelling shows the first for a price and the second
    // for none.
    onClick("Container/Inside/SellButton", &ItemInfo::Sell);
    onClick("Container/Inside/Button", &ItemInfo::Sell);
    onClick("Container/Inside/Details", &ItemInfo::OpenInfo);
}

void ItemInfo::OnStarted() {
    _world = World::Find();
    // Without a world the panel turns itself off before anything is connected; the methods below
    // use _world unchecked.
    if (!_world) return Owner().SetActive(false);
    Life() += _world->selection.Changed.Connect([this] { ShowSelection(); });
    // A cat that leaves the level is taken out of the selection, or the panel would go on
    // describing it. The same goes for automergers below.
    Life() += _world->levelState.Cats.RemoveEvent.Connect(
        [this](const std::int64_t&, const std::shared_ptr<CatState>& cat) { _world->selection.Clear(cat); });
    Life() += _world->levelState.Automergers.RemoveEvent.Connect(
        [this](const std::int64_t&, const std::shared_ptr<AutomergerState>& automerger) {
            _world->selection.Clear(automerger);
        });
    PlayerJState& player = Player();
    Subscribe(player, *this, player.ItemInfoOpenedProperty, [this](ISubscription&) { UpdateView(); });
    UpdateView();
    ShowSelection();
    // Must come after ShowSelection, which with nothing chosen cuts the time to at most 0.9 s from
    // now.
    _staysUntil = Service<Clocks>().Real().value + firstLook;
}

void ItemInfo::OnUpdate() {
    constexpr float sunk = -112, perSecond = 12;
    const float rest = 6 + Need<BetweenCorners>().Lift();
    // As long as a window has been open since the start, each frame moves the deadline to five
    // seconds from now. The first frame without one clears _isNew, and later windows no longer
    // prolong it.
    const double now = Service<Clocks>().Real().value;
    // What it is for is read when nothing else is.
    if (_isNew && !Service<IWindowManager>().GetWindows().empty())
        _staysUntil = std::max(_staysUntil, now + firstLook);
    else
        _isNew = false;
    const bool isUp = now < _staysUntil && !_world->levelState.IsFinished; // then the result stands there
    const float wanted = isUp ? 1 : 0;
    // The exact comparison works because the step below snaps _risen to its goal once it is within
    // 0.01. A changed rest height also gets past this line, so a raised panel follows the lift.
    if (_risen == wanted && _rest == rest) return;
    _rest = rest;
    // The share of the remaining way grows with the frame time, so the speed doesn't depend on the
    // frame rate: at 1/60 s it is 1 - e^-0.2, about 0.18.
    const float way = 1 - std::exp(-Service<Clocks>().RealDelta() * perSecond);
    _risen = FastApproximately(_risen, wanted, 0.01f) ? wanted : Lerp(_risen, wanted, way);
    Area& panel = Area::Of(Owner());
    // Only the height moves. Halfway up with no lift it is the middle of -112 and 6, which is -53.
    panel.SetAnchoredPosition({panel.AnchoredPosition().x, Lerp(sunk, rest, _risen)});
}

// ---- Folding

void ItemInfo::Toggle() {
    // Only the player's setting is changed here; the subscription made in OnStarted then runs
    // UpdateView.
    Player().SetItemInfoOpened(!Player().ItemInfoOpened());
}
void ItemInfo::UpdateView() {
    const bool isOpen = Player().ItemInfoOpened();
    Owner().NeedChild("Container").SetActive(isOpen);
    Owner().NeedChild("Arrow/ArrowImage").SetRotation(isOpen ? 0.f : 180.f);
}

// ---- What is shown

void ItemInfo::ShowSelection() {
    // These handlers hold references to the cat or automerger shown before. Left connected, they
    // would write its texts over those of the new one.
    _stamina.Disconnect();
    _upgrade.Disconnect();
    const auto& thing = _world->selection.Get();
    // An item is looked up on the board by its id, while cats and automergers are held by the
    // selection itself.
    const BoardItem* item = _world->board.Find(_world->selection.Item());
    const auto* cat = std::get_if<std::shared_ptr<CatState>>(&thing);
    const auto* automerger = std::get_if<std::shared_ptr<AutomergerState>>(&thing);
    if (item)
        Show(*item);
    else if (cat && *cat && (*cat)->GetProto())
        Show(**cat);
    else if (automerger && *automerger && (*automerger)->GetViewData())
        Show(**automerger);
    const bool isChosen = item || cat || automerger;
    // A chosen thing keeps the panel up without end. When it is let go, min turns the infinity
    // into 0.9 s from now, but leaves a deadline that is nearer as it is.
    _staysUntil = isChosen ? std::numeric_limits<double>::infinity()
                           : std::min(_staysUntil, Service<Clocks>().Real().value + lastLook);
    Owner().NeedChild("Container/Empty").SetActive(!isChosen);
    Owner().NeedChild("Container/Inside").SetActive(isChosen);
}

void ItemInfo::Show(const BoardItem& item) {
    SetTexts(Translate(item.Data->Label), item.Data->Level, DescribeItem(*item.Data, item.State->Amount));
    SetPicture(PictureOf(*item.Data));
    SetSelling(*item.Data, "[ItemInfo] item ");
    SetSellingWord("sell");
}

void ItemInfo::Show(CatState& cat) {
    const CatData& data = *cat.GetProto();
    // Run once now and again at each change of stamina. The picture stays outside, so it doesn't
    // jump each time.
    const auto fill = [this, &cat, &data] {
        SetTexts(Translate(cat.Nick), data.Level,
                 TextTemplate::Tpl(Translate(data.Description),
                                   {{"stamina", std::to_string(ShownStamina(cat))},
                                    {"maxStamina", std::to_string(data.MaxStamina)}}));
    };
    fill();
    _stamina = cat.OnStaminaChangedEvent.Connect([fill](CatState&) { fill(); });
    SetPicture(nullptr, CoatOf(data, cat.ID));
    SetSelling(data, "[ItemInfo] cat ");
    SetSellingWord("cat_farewell_title"); // nobody sells a cat
}

void ItemInfo::Show(AutomergerState& automerger) {
    // View and level data are read anew on each run, because an upgrade may change them; here the
    // picture is part of it. Without level data level 1 is shown.
    const auto fill = [this, &automerger] {
        const AutomergerViewSettings& view = *automerger.GetViewData();
        const auto* level = automerger.GetLevelData();
        SetTexts(Translate(view.Label), level ? level->Level : 1, Translate(view.Description));
        SetPicture(nullptr, view.Skeleton());
    };
    fill();
    _upgrade = automerger.UpgradeEvent.Connect([fill](AutomergerState&) { fill(); });
    CannotSell();
}

void ItemInfo::SetTexts(const std::string& title, int level, const std::string& description) {
    Object& block = Owner().NeedChild("Container/Inside/TextBlock");
    SetText(block, "Title", title);
    SetText(block, "Level", LevelLine(level));
    SetText(block, "Description", description);
}

void ItemInfo::SetPicture(const Sprite* picture, const std::string& figure) {
    Object& details = Owner().NeedChild("Container/Inside/Details");
    // Exactly one of the two is visible: a null picture means that the figure is shown.
    details.NeedChild("Picture").SetActive(picture != nullptr);
    details.NeedChild("Figure").SetActive(!picture);
    if (picture)
        details.NeedChild("Picture").Need<Image>().SetSprite(picture);
    else
        details.NeedChild("Figure").Need<Figure>().SetSkeleton(figure);
    // Quick changes may catch the last punch halfway. Scale and tweens are reset first, so that
    // the new one starts from the full size.
    details.SetScale(1);
    Service<Tweens>().Kill(details);
    Tween::PunchScale(details, {0.06f, 0.06f}, 0.3f, 3);
}

// ---- Selling

void ItemInfo::SetSelling(const CatItemData& data, const std::string& prefix) {
    // This is only logged; the buttons are still set up below.
    if (data.Sellable && data.SellCost.empty())
        LogError(prefix + data.Name + " has sellable flag but has no sellcost");
    // Things are sold in the camp alone; elsewhere even a sellable one gets the dead button.
    if (!data.Sellable || !Service<Location>().IsCamp()) return CannotSell();
    const int price = SellPriceOf(data);
    Object& inside = Owner().NeedChild("Container/Inside");
    inside.NeedChild("SellButton").SetActive(price > 0);
    inside.NeedChild("Button").SetActive(price == 0);
    // CannotSell may have turned this button off for the thing shown before.
    inside.NeedChild("Button").Need<Button>().SetInteractable(true);
    if (price > 0) SetText(inside, "SellButton/Text", StuffViewer::PrintMoney(data.SellCost.front(), "+"));
    Area::Of(inside.NeedChild("TextBlock")).SetSize(Axis::X, PartTextWidth);
}

void ItemInfo::SetSellingWord(std::string_view key) {
    SetText("Container/Inside/SellButton/Word", Translate(key));
}

void ItemInfo::CannotSell() {
    Object& inside = Owner().NeedChild("Container/Inside");
    inside.NeedChild("SellButton").SetActive(false);
    inside.NeedChild("Button").SetActive(true);
    // The plain button stays in view but can't be pressed, and the text gets the wider column
    // beside it.
    inside.NeedChild("Button").Need<Button>().SetInteractable(false);
    Area::Of(inside.NeedChild("TextBlock")).SetSize(Axis::X, FullTextWidth);
}

void ItemInfo::Sell() {
    // A copy, unlike in OpenInfo: selling a cat can remove it from the level, which clears the
    // selection. The copied pointer keeps the cat alive until the sale is done.
    const auto thing = _world->selection.Get();
    // The question needs both this setting and the thing's own SellConfirm; otherwise it is sold
    // at once.
    const bool mayAsk = SettingsPreset::GameSettings().sellConfirm;
    if (const BoardItem* item = _world->board.Find(_world->selection.Item())) {
        if (mayAsk && item->Data->SellConfirm)
            Service<IWindowManager>().Show<SellConfirmWindow>({thing});
        else
            _world->items.Sell(item->Id);
    } else if (const auto* cat = std::get_if<std::shared_ptr<CatState>>(&thing)) {
        if (mayAsk && (*cat)->GetProto()->SellConfirm)
            Service<IWindowManager>().Show<SellConfirmWindow>({thing});
        else
            Service<CatsOnBoard>().SellCat(**cat);
    }
}

void ItemInfo::OpenInfo() {
    const auto& thing = _world->selection.Get();
    // Items come first, as in ShowSelection and Sell. With nothing selected no window opens.
    if (const BoardItem* item = _world->board.Find(_world->selection.Item()))
        Service<IWindowManager>().Show<ItemWindow>({item->Data, item->State->Amount});
    else if (const auto* cat = std::get_if<std::shared_ptr<CatState>>(&thing))
        Service<IWindowManager>().Show<CatWindow>({*cat});
    else if (const auto* automerger = std::get_if<std::shared_ptr<AutomergerState>>(&thing))
        Service<IWindowManager>().Show<AutomergerInfoWindow>({*automerger});
}

} // namespace Purrfold
