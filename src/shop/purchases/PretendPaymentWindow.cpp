/*
 * Asks the player how a pretend purchase shall end. AskForPretendPayment opens the window and
 * waits until it closes; SetArgs fills it in and ties each button to the answer that it closes
 * with.
 */
#include "shop/purchases/PretendPaymentWindow.h"

#include "data/catalogue/PresetsLoader.h"
#include "data/texts/TranslateManager.h"
#include "engine/ui/Image.h"
#include "framework/windows/WindowManager.h"

namespace Purrfold {

void PretendPaymentWindow::SetArgs(const Args& args) {
    SetResult(PretendAnswer::Cancel); // also when it is closed or torn down
    SetText("Window/Body/Price", args.product.LocalizedPrice);
    if (const PresetData* preset = PresetsLoader::Instance().Get(args.product.Id))
        Owner().NeedChild("Window/Body/Picture").Need<Image>().SetSprite(preset->View);
    constexpr float withTroubles = 540, without = 460;
    const bool areOffered = Service<PretendTroubles>().areOffered;
    Owner().NeedChild("Window/Body/Others").SetActive(areOffered);
    // The height goes with the group above: 540 when the extra answers are shown, 460 when they
    // are hidden.
    Area::Of(Owner().NeedChild("Window")).SetSize(Axis::Y, areOffered ? withTroubles : without);
    for (const auto& [path, answer] :
         {std::pair("Window/Buttons/Pay", PretendAnswer::Pay),
          std::pair("Window/Buttons/Cancel", PretendAnswer::Cancel),
          std::pair("Window/Body/Others/Decline", PretendAnswer::Decline),
          std::pair("Window/Body/Others/Later", PretendAnswer::PayLater),
          std::pair("Window/Body/Others/Lost", PretendAnswer::PayAndLoseContact)})
        OnClick(path, [this, answer] { CloseWith(answer); });
}

Task<PretendAnswer> AskForPretendPayment(StoreCatalogueEntry product) {
    PretendPaymentWindow::Args args;
    args.product = std::move(product);
    ShowOptions options;
    options.group = StoreWindows;
    auto* window = Service<IWindowManager>().Show<PretendPaymentWindow>(std::move(args), options);
    // Without a window there is still an answer, so the sale that waits for it can end as
    // cancelled.
    if (!window) co_return PretendAnswer::Cancel;
    co_return co_await window->Closed();
}

} // namespace Purrfold
