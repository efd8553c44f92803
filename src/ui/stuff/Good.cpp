/*
 * Fills a large view of goods by writing to named children of its template. Stuff is first turned
 * into a StuffDisplay, while islands take the overload with a ready title and picture. Write hides
 * each child that has nothing to say. GoodIsland instead builds one tappable child per island.
 */
#include "ui/stuff/Good.h"

#include "data/catalogue/CatData.h"
#include "data/catalogue/GoodsLoader.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/catalogue/ShopLoader.h"
#include "data/formats/StuffKinds.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "ui/Doors.h"
#include "ui/stuff/StuffDisplay.h"

namespace Purrfold {

namespace {

// Sets visibility both ways, so a view that is filled again shows a child that was empty before.
Label& Write(const Object& good, std::string_view child, const std::string& text) {
    Object& place = good.NeedChild(child);
    place.SetActive(!text.empty());
    auto& label = place.Need<Label>();
    label.SetText(text);
    return label;
}

// A colour of four zeros means that none was given, and the label keeps its own.
void Paint(Label& label, Color color) {
    if (color != Color{0, 0, 0, 0}) label.SetColor(color);
}

// One of it goes without saying.
std::string AmountOf(const StuffBase& stuff, const StuffDisplay& display) {
    // A count of 5 reads "+5" for money and event points, "x5" for an item, and plain "5" for a
    // booster.
    if (stuff.Type == StuffMoney::TYPE || stuff.Type == StuffEventPoint::TYPE) return "+" + display.count;
    if (display.isSingle) return {};
    return (stuff.Type == StuffBooster::TYPE ? "" : "x") + display.count;
}

} // namespace

void Good::UpdateView(const StuffPointer& stuff, const PrintStuffOptions& options, const PresetData* preset) {
    if (const auto island = As<StuffIsland>(stuff)) {
        if (!preset) return LogError("Preset variable for stuff island: " + stuff->ToString() + " is null");
        return UpdateView("", Service<Sprites>().Find(preset->View));
    }
    const auto display = Describe(stuff);
    // Stuff that can't be described leaves the view as it was.
    if (!display) return;
    Init(stuff, options);
    ShowPicture(Owner().NeedChild("Picture"), *display);
    Label& title = Write(Owner(), "Title", display->title);
    const auto good = As<StuffGood>(stuff);
    // A good is judged by what it wraps: one that holds money gets the "+" of money.
    const StuffPointer inside = good && good->GetData() ? good->GetData()->Stuff : stuff;
    Write(Owner(), "Amount", inside ? AmountOf(*inside, *display) : "");
    if (const auto cat = As<StuffCat>(inside); cat && cat->GetData())
        Write(Owner(), "Description", "<sprite=0> " + std::to_string(cat->GetData()->CatPower));
    else
        Write(Owner(), "Description", good ? display->description : "");
    if (const auto* data = good ? dynamic_cast<const GoodsData*>(good->GetData()) : nullptr) {
        Paint(title, data->TitleColor);
        Paint(Owner().NeedChild("Description").Need<Label>(), data->DescColor);
    }
}

void Good::UpdateView(const std::string& title, const Sprite* picture, const std::string& description) {
    // An empty display has no figure, so ShowPicture also puts away one shown earlier.
    StuffDisplay display;
    display.picture = picture;
    ShowPicture(Owner().NeedChild("Picture"), display);
    Write(Owner(), "Title", title);
    Write(Owner(), "Description", description);
    Write(Owner(), "Amount", "");
}

void GoodIsland::UpdateView(const std::vector<std::string>& storeIds) {
    // Filling the view again replaces the islands instead of adding to them. An unknown id is
    // logged and passed over, and the rest still appear.
    Owner().DestroyChildren();
    for (const std::string& id : storeIds) {
        const IsleData* isle = IsleLoader::Instance().Get(id);
        if (!isle) {
            LogError("[GoodIsland] there is no island \"" + id + "\"");
            continue;
        }
        Object& view = Service<Templates>().Instantiate("Stuff/Island", &Owner());
        view.Need<Image>().SetSprite(isle->Sprite.GetSprite());
        view.Life() += view.Need<Button>().clicked.Connect([isle] { Service<Doors>().island(*isle); });
    }
}

} // namespace Purrfold
