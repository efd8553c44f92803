/*
 * Draws a type's tab from its page and runs the action that came with the page when it is tapped.
 * The button is connected once, while Show() may be called again and again on the same tab and
 * replaces both look and action.
 */
#include "screens/collection/CollectionTab.h"

#include "data/formats/CatalogueLookups.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace Purrfold {

void CollectionTab::OnCreated() {
    Life() += Need<Button>().clicked.Connect([this] {
        // It fills the tabs anew, and with them this very action.
        if (const auto act = _onTap) act();
    });
}

void CollectionTab::Show(const CollectionPage& page, std::function<void()> onTap, bool isOpen) {
    _onTap = std::move(onTap);
    const bool isUnknown = page.IsUnknown();
    // The open tab's frame goes before all others. Unknown is asked before complete, since a page
    // without models would be both: 0 known of 0.
    Need<Image>().SetSprite(isOpen              ? "ui_card_rare"
                            : isUnknown         ? "ui_panel_inset"
                            : page.IsComplete() ? "ui_card_legendary"
                                                : "ui_panel_plain");
    SetText("Name", isUnknown ? "???" : Translate(page.type->Label));
    SetText("Count",
            isUnknown ? "???" : std::to_string(page.known) + "/" + std::to_string(page.models.size()));
    auto& picture = Owner().NeedChild("Picture").Need<Image>();
    picture.SetSprite(page.type->Image.GetSprite());
    picture.SetTint(isUnknown ? Color{0.35f, 0.28f, 0.32f, 0.35f} : Color{});
    Object& badge = Owner().NeedChild("Badge");
    badge.SetActive(page.waiting > 0);
    SetText(badge, "Text", std::to_string(page.waiting));
}

} // namespace Purrfold
