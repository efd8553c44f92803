/*
 * Shows what is about to be sold and, once the player agrees, sells it. SetArgs keeps the chosen
 * thing, either an item's id or a shared pointer to a cat, and fills the window by its kind. Sell
 * later reads the same thing to pick the way of selling.
 */
#include "screens/items/SellConfirmWindow.h"

#include "board/Neighbours.h"
#include "board/World.h"
#include "data/catalogue/CatCoats.h"
#include "data/catalogue/CatData.h"
#include "data/catalogue/ItemData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Image.h"
#include "screens/items/ItemTexts.h"
#include "state/entities/CatState.h"
#include "state/outside/Location.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

void SellConfirmWindow::SetArgs(const Args& args) {
    _thing = args.thing;
    const World* world = World::Find();
    Object& body = Owner().NeedChild("Window/Body");
    const ItemId* id = std::get_if<ItemId>(&_thing);
    // An item that is gone, or a missing world, gives null here. The thing is then no cat either,
    // so the last branch throws.
    if (const BoardItem* item = id && world ? world->board.Find(*id) : nullptr) {
        body.NeedChild("Picture").Need<Image>().SetSprite(PictureOf(*item->Data));
        Ask(Translate(item->Data->Label), item->Data->SellCost, DescribeStack(item->State->Amount));
        TellLostPower(item->Data->CatPower);
    } else if (const auto* cat = std::get_if<std::shared_ptr<CatState>>(&_thing)) {
        // The template has two places for a picture: items use the flat one, cats a figure with a
        // skeleton.
        body.NeedChild("Picture").SetActive(false);
        body.NeedChild("Figure").SetActive(true);
        // The coat depends on the cat's ID as well as its kind.
        body.NeedChild("Figure").Need<Figure>().SetSkeleton(CoatOf(*(*cat)->GetProto(), (*cat)->ID));
        AskForCat(**cat);
        TellLostPower((*cat)->GetProto()->CatPower);
    } else {
        throw std::invalid_argument("[SellConfirmWindow] there is nothing to sell");
    }
    OnClick("Window/Buttons/Sell", [this] { Sell(); });
}

// At home everything counts.
void SellConfirmWindow::TellLostPower(int power) {
    // A loss of 5 is shown as "-5" with an icon. In the other cases the empty text clears the
    // label.
    const bool isLost = power > 0 && Service<Location>().IsSpecialLevel();
    SetText("Window/Body/Power", isLost ? "-" + std::to_string(power) + "<sprite=0>" : "");
}

// Nobody sells a cat: it finds another home.
void SellConfirmWindow::AskForCat(const CatState& cat) {
    SetText("Window/Title/Text", Translate("cat_farewell_title"));
    SetText("Window/Buttons/Sell/Text", Translate("cat_farewell_yes"));
    SetText("Window/Body/Description",
            TextTemplate::Tpl(Translate("cat_farewell_text"),
                              {{"item_name", Translate(cat.Nick)},
                               {"sell_cost", StuffViewer::PrintMoney(cat.GetProto()->SellCost)}}));
}

// The first currency decides the words: above 0 it is a sale, otherwise the thing is discarded.
// The content follows without a gap because DescribeStack brings its own space.
void SellConfirmWindow::Ask(const std::string& name, const MoneyList& cost, const std::string& content) {
    const int price = cost.empty() ? 0 : cost.front().GetCount();
    const std::string act = Translate(price > 0 ? "sell" : "discard");
    SetText("Window/Title/Text", act + " " + name);
    SetText("Window/Buttons/Sell/Text", act);
    SetText("Window/Body/Description",
            TextTemplate::Tpl(
                Translate(price > 0 ? "item_sell_window_description" : "item_discard_window_description"),
                {{"item_name", name}, {"sell_cost", StuffViewer::PrintMoney(cost)}}) +
                content);
}

// The world is looked up again, as time has passed since SetArgs. The item goes by id, so no
// pointer into the board was kept meanwhile.
void SellConfirmWindow::Sell() {
    World* world = World::Find();
    if (const ItemId* item = std::get_if<ItemId>(&_thing); item && world)
        world->items.Sell(*item);
    else if (const auto* cat = std::get_if<std::shared_ptr<CatState>>(&_thing))
        Service<CatsOnBoard>().SellCat(**cat);
    CloseWith(DialogButtonType::Ok);
}

} // namespace Purrfold
