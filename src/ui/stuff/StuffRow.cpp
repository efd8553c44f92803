/*
 * Turns a list of row items into child objects. SetStuff replaces the stored list and Show
 * rebuilds the children from it, so the two stay in step. Types above Text become a full entry,
 * filled by FillEntry; the others become a bare picture, a bare text, or a picture followed by its
 * text.
 */
#include "ui/stuff/StuffRow.h"

#include "data/catalogue/CatData.h"
#include "data/formats/StuffKinds.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Label.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffInfo.h"

namespace Purrfold {

namespace {

// The text is set even when it is empty, so a hidden child keeps no words from its template.
void WriteEntry(const Object& entry, std::string_view child, const std::string& text) {
    Object& place = entry.NeedChild(child);
    place.SetActive(!text.empty());
    place.Need<Label>().SetText(text);
}

void ShowPictureOf(const StuffRowItem& item, Object& view) {
    StuffDisplay display;
    display.picture = item.ItemImage;
    display.figure = item.CatSkeletonData;
    ShowPicture(view, display);
}

void FillEntry(const StuffRowItem& item, Object& entry) {
    ShowPictureOf(item, entry.NeedChild("StuffImage"));
    WriteEntry(entry, "StuffTitle", item.ItemText);
    // A single one needs no number: 3 gives "x3", while 1 or 0 hides the child.
    WriteEntry(entry, "Count", item.ItemCount > 1 ? "x" + std::to_string(item.ItemCount) : "");
    const auto cat = As<StuffCat>(item.Stuff);
    const CatData* data = cat && item.ItemType == StuffRowItemTypes::UpgradeBonus ? cat->GetData() : nullptr;
    WriteEntry(entry, "CatPower", data ? "<sprite=0>" + std::to_string(data->CatPower) : "");
    entry.Need<StuffInfo>().Init(item.Stuff);
}

} // namespace

void StuffRow::SetStuff(std::vector<StuffRowItem> items) {
    _items = std::move(items);
    Show();
}

void StuffRow::Show() {
    Owner().DestroyChildren();
    auto& templates = Service<Templates>();
    for (const StuffRowItem& item : _items) {
        // Leans on the order of the enum: UpgradeBonus (3) and QuestReward (4) lie above Text (2),
        // and a new value above them would be drawn as an entry too.
        if (item.ItemType > StuffRowItemTypes::Text) {
            FillEntry(item, templates.Instantiate("Stuff/RowEntry", &Owner()));
            continue;
        }
        if (item.ItemType == StuffRowItemTypes::Image)
            ShowPictureOf(item, templates.Instantiate("Stuff/RowImage", &Owner()));
        if (!item.ItemText.empty()) templates.Make<Label>("Stuff/RowText", &Owner()).SetText(item.ItemText);
    }
}

} // namespace Purrfold
