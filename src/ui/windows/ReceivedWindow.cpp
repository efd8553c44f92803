#include "ui/windows/ReceivedWindow.h"

#include "data/formats/CatalogueLookups.h"
#include "engine/ui/Image.h"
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
    for (const StuffPointer& stuff : args.goods)
        isAnyShown |= StuffViewer::PrintStuffLarge(stuff, row) != nullptr;
    Object& picture = goods.NeedChild("Picture");
    picture.SetActive(!isAnyShown && args.picture);
    picture.Need<Image>().SetSprite(args.picture);
}

} // namespace Purrfold
