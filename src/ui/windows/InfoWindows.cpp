/*
 * Opens simple information windows from a table of translation keys. RegisterInfoWindows registers
 * the message template once for each row, and ShowInfo looks the row up by the same id, translates
 * its texts and shows them. A row may add a paragraph worked out at that moment, or a door that
 * opens when the player presses the button. The count of levels left until the camp opens is kept
 * here too, for one such paragraph.
 */
#include "ui/windows/InfoWindows.h"

#include "data/catalogue/LevelLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "engine/draw/Sprites.h"
#include "framework/windows/WindowManager.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

// Texts by their translation keys.
struct InfoWindow {
    std::string_view id, title, text, button, figure;
    std::string_view picture = {};
    // A pointer to a member, so the constant table can name a door while the Doors service itself
    // is asked for only at the press.
    Door<> Doors::*leadsTo = nullptr; // where the button takes the player
    std::string (*more)() = nullptr;  // a second paragraph, made when it opens
};

// An empty text when nothing is left; ShowInfo then adds neither the paragraph nor its line break.
std::string TellLevelsTillCamp() {
    const int left = IslandsTillCampOpens();
    return left == 0
               ? std::string()
               : TextTemplate::Tpl(Translate("closed_camp_hint"), {{"levels_left", std::to_string(left)}});
}

// The id serves both for registering and for opening, so a new window of this kind needs only a
// row here. Rows without leadsTo just close.
constexpr InfoWindow infoWindows[] = {
    {.id = "CannotPurchaseInfoWindow",
     .title = "ui_purchases",
     .text = "ui_cannot_purchase",
     .button = "ui_open_settings",
     .figure = "cat/tuxedo",
     .leadsTo = &Doors::settings},
    {.id = "CannotSpendGemsInfoWindow",
     .title = "gems",
     .text = "ui_cannot_spend_gems",
     .button = "ui_open_settings",
     .figure = {},
     .picture = "currency_gems",
     .leadsTo = &Doors::settings},
    {.id = "PurchaseInProcessWindow",
     .title = "ui_purchases",
     .text = "ui_purchase_in_process",
     .button = "got_it",
     .figure = "cat/siamese"},
    {.id = "ProductsReceiveProblemWindow",
     .title = "error_window_title",
     .text = "ui_products_problem",
     .button = "got_it",
     .figure = "cat/tuxedo"},
    {.id = "PurchasesDisabledInfoWindow",
     .title = "ui_purchases",
     .text = "ui_purchases_disabled",
     .button = "got_it",
     .figure = "cat/tabby"},
    {.id = "PurchasesEnabledInfoWindow",
     .title = "ui_purchases",
     .text = "ui_purchases_enabled",
     .button = "got_it",
     .figure = "cat/ginger"},
    {.id = "SuperDeadWindow",
     .title = "ui_thorny_land_title",
     .text = "ui_thorny_land_text",
     .button = "got_it",
     .figure = {},
     .picture = "dead_thorns"},
    {.id = "NoCampHintWindow",
     .title = "camp",
     .text = "ui_camp_closed_text",
     .button = "got_it",
     .figure = "cat/siamese",
     .more = &TellLevelsTillCamp},
    {.id = "CatPowerInfoWindow",
     .title = "cat_power",
     .text = "cat_power_text",
     .button = "got_it",
     .figure = {},
     .picture = "ui_power"},
    {.id = "ConnectionErrorWindow",
     .title = "internet_connection_error",
     .text = "internet_connection_error_annotation",
     .button = "got_it",
     .figure = "cat/tuxedo"},
};

} // namespace

std::string WhereGiftsWait(int count) {
    // Both texts get the same count; only the wording depends on whether the camp is open.
    const char* text = Player().IsCampEnabled ? "orbs_common_info_description_wnd" : "orbs_camp_closed";
    return TextTemplate::Tpl(Translate(text), {{"orbcount", std::to_string(count)}});
}

// Counts the levels not yet finished up to and including the first whose CampCountdown is 0. With
// countdowns 2, 1, 0 and only the first level finished, 2 are left. An enabled camp gives 0
// whatever the levels say.
int IslandsTillCampOpens() {
    if (Player().IsCampEnabled) return 0;
    int left = 0;
    auto& levels = LevelLoader::Instance();
    for (const std::string& name : levels.GetAllLevels()) {
        const auto progress = Player().GetLevelByName(name);
        // A level without any progress counts as unfinished; the condition adds 1 or 0.
        left += !progress || !progress->WasEverSuccessfullyFinished();
        // Checked after counting, since the level with countdown 0 has to be finished as well.
        // Later levels don't matter.
        if (levels.Get(name)->CampCountdown == 0) break;
    }
    return left;
}

void RegisterInfoWindows(WindowManager& windows) {
    for (const InfoWindow& info : infoWindows)
        windows.Register<MessageWindow>("Windows/Message", std::string(info.id));
}

MessageWindow* ShowInfo(std::string_view windowId) {
    const auto* info = std::ranges::find(infoWindows, windowId, &InfoWindow::id);
    // An unknown id is logged and gives null, as does a row whose window could not be shown, so
    // callers have to check.
    if (info == std::end(infoWindows)) {
        LogError("[InfoWindows] nothing is told by \"" + std::string(windowId) + "\"");
        return nullptr;
    }
    std::string text = Translate(info->text);
    // The paragraph is made at each opening, so its number fits the player's progress at that
    // time.
    if (const std::string more = info->more ? info->more() : std::string(); !more.empty())
        text += "\n" + more;
    // A row without a picture passes null rather than asking Sprites for an empty name.
    MessageWindow* window =
        ShowMessage(std::string(windowId),
                    {.title = Translate(info->title),
                     .text = std::move(text),
                     .yes = Translate(info->button),
                     .no = {},
                     .picture = info->picture.empty() ? nullptr : &Service<Sprites>().Get(info->picture),
                     .figure = std::string(info->figure)});
    // Keeping the pointer to the row is fine: the table is constant and outlives every window.
    if (window && info->leadsTo)
        window->Life() += window->CloseWindowStream().Subscribe([info](const WindowResult& result) {
            // Only the button itself leads on; a window closed without an answer counts as Cancel.
            if (result.ValueOr(DialogButtonType::Cancel) == DialogButtonType::Yes)
                (Service<Doors>().*info->leadsTo)();
        });
    return window;
}

} // namespace Purrfold
