/*
 * Lays out an offer's rewards on its card, as pictures with a title, a count and an info button's
 * data. The single view splits one list over two lines under a heading, while the double view
 * gives each destination a row of its own. Both hand their rows to the shared Fill and shrink them
 * when they get crowded.
 */
#include "shop/offers/OffersShowcaseWindowItemView.h"

#include "data/formats/CatalogueLookups.h"
#include "engine/templates/ComponentRegistry.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Layouts.h"
#include "shop/offers/OffersShowcaseWindowItem.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffInfo.h"

namespace Purrfold {

// One or two rewards stay in one line. Beyond that the lower line is never the shorter one: 3
// split into 1 and 2, 4 into 2 and 2, 5 into 2 and 3, 7 into 3 and 4.
std::size_t CountInFirstLine(std::size_t rewards) {
    return rewards <= 2 ? rewards : rewards <= 4 ? rewards - 2 : rewards / 2;
}

void OffersShowcaseWindowItemView::Fill(Object& row, const StuffList& stuffs) {
    // Old rewards go first, so filling a row again replaces its content.
    row.DestroyChildren();
    for (const StuffPointer& stuff : stuffs) {
        Object& view = Service<Templates>().Instantiate("Offers/Reward", &row);
        const auto display = Describe(stuff);
        if (!display) {
            LogError("Unsupported Item view type.");
            continue;
        }
        ShowPicture(view.NeedChild("Picture"), *display);
        SetText(view, "Description", display->title);
        // A count of "1" is hidden, as is any count of a thing marked as single.
        const bool isMore = !display->isSingle && display->count != "1";
        view.NeedChild("Count").SetActive(isMore);
        SetText(view, "Count/Text", display->count);
        view.Need<StuffInfo>().Init(stuff);
    }
}

void OffersShowcaseWindowItemViewSingle::FillRewards(const char* heading, const StuffList& stuffs) {
    SetText("Title", Translate(heading));
    Object& lines = Owner().NeedChild("Lines");
    // The iterator parts the list in two. For one or two rewards it equals end(), so the second
    // line is switched off and filled with nothing.
    const auto middle = stuffs.begin() + std::ptrdiff_t(CountInFirstLine(stuffs.size()));
    lines.NeedChild("Second").SetActive(middle != stuffs.end());
    Fill(lines.NeedChild("First"), {stuffs.begin(), middle});
    Fill(lines.NeedChild("Second"), {middle, stuffs.end()});
    const bool isFull = stuffs.size() >= 5;
    constexpr float closer = -20;
    if (isFull) lines.Need<ColumnLayout>().SetSpacing(closer);
    constexpr float alone = 1.6f;
    // A lone reward is enlarged to 1.6, five or more shrink to 0.85, and two to four keep their
    // size.
    for (const char* line : {"First", "Second"})
        lines.NeedChild(line).SetScale(stuffs.size() == 1 ? alone : isFull ? ScalePercent : 1);
}

// The group is the name of a child object here, not a text to translate. Three rewards or more
// shrink the row.
void OffersShowcaseWindowItemViewDouble::FillRewards(const char* group, const StuffList& stuffs) {
    Object& row = Owner().NeedChild(group).NeedChild("Rewards");
    row.SetScale(stuffs.size() > 2 ? ScalePercent : 1);
    Fill(row, stuffs);
}

// The abstract base is left out, since it can't be instantiated.
void AddOfferComponents(ComponentRegistry& registry) {
    registry.Add<OffersShowcaseWindowItem>("OffersShowcaseWindowItem");
    registry.Add<OffersShowcaseWindowItemViewSingle>("OffersShowcaseWindowItemViewSingle");
    registry.Add<OffersShowcaseWindowItemViewDouble>("OffersShowcaseWindowItemViewDouble");
}

} // namespace Purrfold
