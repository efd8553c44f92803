/*
 * Turns a piece of stuff into the title, text, picture and count that cards and goods show, and
 * draws the picture or figure. The public Describe reads the count, then picks an overload by the
 * kind of stuff; each fills in what its kind has and returns false if its data is missing. A good
 * calls back into the public one for what it wraps. ShowPicture works on the finished display and
 * looks nothing up.
 */
#include "ui/stuff/StuffDisplay.h"

#include "data/catalogue/CatData.h"
#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/GoodsLoader.h"
#include "data/catalogue/ItemData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "data/formats/TextTemplate.h"
#include "data/rewards/BoostersLoader.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprites.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Image.h"
#include "state/events/EventStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

namespace {

void Describe(const StuffMoney& money, StuffDisplay& display) {
    display.picture = PictureOf(money.Name);
    display.title = Translate(MoneyView::GetMoneyName(money.Name));
}

bool Describe(const StuffItem& stuff, StuffDisplay& display) {
    const ItemData* item = FindItem(stuff.Name);
    // The comma lets one statement log and return false.
    if (!item) return LogError("Missing item: " + stuff.Name), false;
    display.picture = item->Image.GetSprite();
    display.title = Translate(item->Label);
    display.description = DescribeItem(*item);
    display.rarity = item->Rarity;
    return true;
}

bool Describe(const StuffCat& stuff, StuffDisplay& display) {
    const CatData* cat = stuff.GetData();
    if (!cat) return false;
    const std::string stamina = std::to_string(cat->MaxStamina);
    // A cat has a figure and no picture, and ShowPicture chooses by that.
    display.figure = cat->Skeleton;
    display.title = Translate(cat->Label);
    // Texts may use either placeholder, and both get the maximum: with a MaxStamina of 5, each
    // reads 5.
    display.description =
        TextTemplate::Tpl(Translate(cat->Description), {{"maxStamina", stamina}, {"stamina", stamina}});
    display.rarity = cat->Rarity;
    return true;
}

bool Describe(const StuffBooster& booster, StuffDisplay& display) {
    const BoosterData* proto = booster.Proto();
    if (!proto) return false;
    // Text keys are the booster's name in lower case with an ending: a name "Abc" would give
    // "abc_name" and "abc_description".
    std::string key(ToString(proto->BoosterName));
    std::ranges::transform(key, key.begin(), [](char c) { return char(std::tolower(c)); });
    display.picture = booster.Image();
    display.title = Translate(key + "_name");
    display.description = Translate(key + "_description");
    display.count = booster.ToValueString();
    // Overrides what the caller worked out, so a booster's value is written out even for a single
    // one.
    display.isSingle = false;
    return true;
}

bool Describe(const StuffEventPoint& points, StuffDisplay& display) {
    const EventData* event = EventsLoader::Instance().Get(points.Name);
    // This name stands for whichever event the player's states find. Its data replaces the
    // catalogue's entry; if neither exists, the points stay unknown.
    if (points.Name == EventHere)
        if (const auto here = Player().EventStates->FindForPoints(points.Name)) event = here->Proto();
    if (!event) return false;
    display.picture = event->ResourceImage.GetSprite();
    display.title = Translate(event->Name + "_title");
    return true;
}

// What it stands for, under its own name and picture where it has them.
bool Describe(const StuffGood& good, StuffDisplay& display) {
    const auto* data = dynamic_cast<const GoodsData*>(good.GetData());
    if (!data) return false;
    // Takes over the whole display, count included, so the good's own picture and texts have to be
    // applied afterwards to win. Fields that the good leaves empty keep those of the wrapped
    // stuff.
    if (const auto wrapped = Purrfold::Describe(data->Stuff)) display = *wrapped;
    if (const Sprite* picture = data->Image.GetSprite()) display.picture = picture;
    if (!data->Title.empty()) display.title = Translate(data->Title);
    if (!data->Description.empty()) display.description = Translate(data->Description);
    return true;
}

} // namespace

// The cost of opening is added only when the item drops something and that costs gems.
std::string DescribeItem(const ItemData& item) {
    const std::string text = Translate(item.Description);
    // A house has nothing to open: its price is that of waking.
    if (!item.DropReward || GetGemsCost(item.DropRewardCost) == 0) return text;
    return text + " " +
           TextTemplate::Tpl(Translate("shop_costs_to_open"),
                             {{"price", StuffViewer::PrintMoney(item.DropRewardCost)}});
}

std::optional<StuffDisplay> Describe(const StuffPointer& stuff) {
    if (!stuff) return {};
    StuffDisplay display;
    // Read before the kinds are told apart, so that boosters and goods can replace it. Stuff is
    // single only if it can't come in larger numbers: a range of 1 to 3 has a maximum of 3 and
    // isn't.
    if (const auto* counted = dynamic_cast<const StuffCount*>(stuff.get())) {
        display.count = counted->ToValueString();
        display.isSingle = counted->GetMaxCount() <= 1;
    }
    bool isKnown = false;
    if (const auto money = As<StuffMoney>(stuff))
        Describe(*money, display), isKnown = true;
    else if (const auto item = As<StuffItem>(stuff))
        isKnown = Describe(*item, display);
    else if (const auto cat = As<StuffCat>(stuff))
        isKnown = Describe(*cat, display);
    else if (const auto booster = As<StuffBooster>(stuff))
        isKnown = Describe(*booster, display);
    else if (const auto good = As<StuffGood>(stuff))
        isKnown = Describe(*good, display);
    else if (const auto points = As<StuffEventPoint>(stuff))
        isKnown = Describe(*points, display);
    // A display that was filled only in part is dropped, and so is stuff of a kind not listed
    // above.
    if (!isKnown) return {};
    return display;
}

const Sprite* PictureOf(MoneyName name) {
    return &Service<Sprites>().Get("currency_" + std::string(MoneyView::GetMoneyName(name)));
}

const Sprite* FrameOf(Rarity rarity) {
    // Indexed by the number of the rarity: 0 and 1 both give "ui_card_common", 2 gives
    // "ui_card_uncommon", 6 "ui_card_mythical". A rarity added beyond 6 needs a word here, or the
    // index runs past the end.
    constexpr std::string_view words[]{"common", "common",    "uncommon", "rare",
                                       "epic",   "legendary", "mythical"};
    return &Service<Sprites>().Get("ui_card_" + std::string(words[std::size_t(rarity)]));
}

void ShowPicture(Object& view, const StuffDisplay& display, float figureScale) {
    const bool isFigure = !display.figure.empty();
    // A figure wins over a picture, and the sprite is cleared so that an earlier one doesn't stay
    // behind it.
    view.Need<Image>().SetSprite(isFigure ? nullptr : display.picture);
    Object* place = view.Child("Figure");
    // A view without this child can show pictures only.
    if (!place) return;
    place->SetActive(isFigure);
    if (!isFigure) return;
    auto& figure = place->Need<Figure>();
    figure.SetSkeleton(display.figure);
    figure.SetClip("idle");
    // Each figure gets its own speed, between 0.9 and 1.1, so cats side by side drift out of step.
    figure.player.SetTimeScale(Service<Random>().Range(0.9f, 1.1f));
    place->SetScale(figureScale);
}

} // namespace Purrfold
