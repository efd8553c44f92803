/*
 * Fills the chest window with its texts, price and possible contents, and closes it with Ok once
 * the player may pay.
 */
#include "ui/windows/GemChestWindow.h"

#include "data/catalogue/ItemData.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

void GemChestWindow::SetArgs(const Args& args) {
    // A chest has to be given, though the field is null by default.
    const ItemData& chest = *args.chest;
    SetText("Window/Title/Text", Translate(chest.Label));
    SetText("Window/Body/Text", Translate(chest.Description));
    SetText("Window/Buttons/Open/Text", Translate("win_open") + " " + StuffViewer::PrintMoney(args.price));
    Owner().NeedChild("Window/Body/Picture").Need<Image>().SetSprite(chest.Image.GetSprite());
    constexpr std::size_t shownAtOnce = 4; // more of them are scrolled
    // Four contents go into the plain row, five into the scrolled one; the scrolled part is hidden
    // when it isn't used.
    const bool scrolls = args.contents.size() > shownAtOnce;
    Owner().NeedChild("Window/Body/Slots").SetActive(scrolls);
    Object& slots = Owner().NeedChild(scrolls ? "Window/Body/Slots/Content" : "Window/Body/Few");
    for (const TextImage& content : args.contents) {
        Object& slot = Service<Templates>().Instantiate("Windows/GemChestSlot", &slots);
        slot.NeedChild("Picture").Need<Image>().SetSprite(content.image);
        SetText(slot, "Text", content.text);
    }
    // The price is copied, since the click comes long after args may be gone. When MayBuy says no,
    // the window stays open.
    OnClick("Window/Buttons/Open", [this, price = args.price] {
        if (MayBuy(price)) CloseWith(DialogButtonType::Ok);
    });
}

} // namespace Purrfold
