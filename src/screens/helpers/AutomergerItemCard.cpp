/*
 * Draws one item of a helper's list and lets a tap forbid or allow merging it. UpdateView ties the
 * card to a helper's state and an item; a tap then edits ItemsDisabledFromMerge in that shared
 * state directly, so the check mark shows the opposite of membership in that list.
 */
#include "screens/helpers/AutomergerItemCard.h"

#include "data/catalogue/ItemData.h"
#include "data/settings/AutomergerSettings.h"
#include "data/texts/TranslateManager.h"
#include "engine/scene/Object.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Purrfold {

void AutomergerItemCard::UpdateView(std::shared_ptr<AutomergerState> automerger, const ItemData& item,
                                    Ability ability) {
    _automerger = std::move(automerger);
    // Only the address is kept, so the item's data has to outlive the card.
    _item = &item;
    const bool isNow = ability == Ability::Now, isKnown = item.IsKnown();
    Need<Image>().SetSprite(isNow ? "ui_card_uncommon" : "ui_card_common");
    Need<Button>().SetInteractable(isNow);
    // Call UpdateView once per card: each call adds a handler, and two of them would toggle the
    // item twice per tap.
    Life() += Need<Button>().clicked.Connect([this] { OnButtonClick(); });
    auto& picture = Owner().NeedChild("Picture").Need<Image>();
    picture.SetSprite(item.Image ? item.Image.Name() : item.Name);
    constexpr Color known{1, 1, 1, 1}, unknown{0.28f, 0.2f, 0.3f, 0.55f};
    picture.SetTint(isKnown ? known : unknown);
    Owner().NeedChild("Question").SetActive(!isKnown);
    Owner().NeedChild("Lock").SetActive(!isNow);
    const auto& disabled = _automerger->ItemsDisabledFromMerge;
    ShowCheck(isNow && std::ranges::find(disabled, item.Name) == disabled.end());

    auto& texts = Service<ITranslateManager>();
    std::string title = texts.Get(isKnown ? item.Label : "auto_merger_window_unknown_item_title");
    if (!isNow) {
        const int level = Service<IAutomergerLevelSettingsProvider>().GetLevelByTags(
            _automerger->GetLevelData()->LevelingModel, item.Tags);
        title = texts.Get("auto_merger_window_item_unlocks_at") + " " + std::to_string(level);
    }
    SetText("Name", title);
}

void AutomergerItemCard::ShowCheck(bool isShown) {
    Owner().NeedChild("Check").SetActive(isShown);
}

void AutomergerItemCard::OnButtonClick() {
    auto& disabled = _automerger->ItemsDisabledFromMerge;
    // The number of names erased tells which way to toggle: none erased means the item was
    // allowed, so it is added now.
    const bool wasDisabled = std::erase(disabled, _item->Name) > 0;
    if (!wasDisabled) disabled.push_back(_item->Name);
    ShowCheck(wasDisabled);
}

} // namespace Purrfold
