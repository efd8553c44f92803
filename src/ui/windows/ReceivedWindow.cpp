/*
 * Shows goods the player already has, as a row of cards with a line on where to find them.
 * ShowReceived picks that line from the place the player is in and from the kind of goods, and
 * SetArgs lays the window out. TellOfGifts shows the same window at once if there is a UIManager,
 * and otherwise leaves it to News to open later.
 */
#include "ui/windows/ReceivedWindow.h"

#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "engine/ui/Image.h"
#include "framework/windows/WindowManager.h"
#include "state/outside/Location.h"
#include "ui/News.h"
#include "ui/UIManager.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/widgets/CardShelf.h"

namespace Purrfold {

void ReceivedWindow::SetArgs(const Args& args) {
    SetText("Window/Title/Text", args.title);
    SetText("Window/Body/Text", args.text);
    Object& goods = Owner().NeedChild("Window/Body/Goods");
    if (args.text.empty()) Area::Of(goods).SetMargins(0, 0, 0, 0);
    SetText("Window/Buttons/Ok/Text", Translate("win_great"));
    OnClick("Window/Buttons/Ok", [this] { Close(); });
    Object& row = goods.Need<CardShelf>().PlaceFor(args.goods.size());
    bool isAnyShown = false;
    // `|=` calls PrintStuffLarge for each of the goods; `||` would stop drawing after the first
    // card that succeeds. One card is enough to keep the picture away.
    for (const StuffPointer& stuff : args.goods)
        isAnyShown |= StuffViewer::PrintStuffLarge(stuff, row) != nullptr;
    Object& picture = goods.NeedChild("Picture");
    picture.SetActive(!isAnyShown && args.picture);
    picture.Need<Image>().SetSprite(args.picture);
}

Window* ShowReceived(const StuffList& goods, const std::string& windowId) {
    ReceivedWindow::Args args;
    args.title = Translate("new_reward_wnd_video_title");
    const auto belongsToCamp = [](const StuffPointer& stuff) { return stuff->RequireCamp(); };
    const auto floats = [](const StuffPointer& stuff) { return As<StuffItem>(stuff) != nullptr; };
    const bool isAtHome = Service<Location>().IsCamp();
    // One matching thing decides for the whole list. Goods that fit neither case leave the text
    // empty, and SetArgs then gives the text's room to the goods.
    if (!isAtHome && std::ranges::any_of(goods, belongsToCamp))
        args.text = Translate("purchase_waits_at_home");
    else if (isAtHome && std::ranges::any_of(goods, floats))
        args.text = Translate("received_in_bubble");
    args.goods = goods;
    return Service<IWindowManager>().ShowWindow(windowId, args, {});
}

void TellOfGifts(const StuffList& goods) {
    if (UIManager::Find()) {
        ShowReceived(goods);
        return;
    }
    // The list is captured by copy, since the caller's may be gone by the time News opens the
    // window.
    Service<News>().Tell("gifts", News::Rank::Day, [goods] { return ShowReceived(goods); });
}

} // namespace Purrfold
