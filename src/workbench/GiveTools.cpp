// What the player can have. All of it comes as from a cheat, for the reports.
#include "agents/WorldAgents.h"
#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "state/events/EventStateList.h"
#include "state/money/MaxMoney.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "workbench/Tool.h"

namespace Purrfold {

namespace {

void Cheat(const StuffPointer& stuff) {
    WorldRewards::Instance().GiveStuffsNoBubble({stuff}, RewardSource::CHEAT);
}

// Zero and negative amounts are dropped here, which lets FillPurse pass a plain difference.
void GiveMoney(MoneyName name, int amount) {
    if (amount > 0)
        WorldRewards::Instance().GiveStuff(std::make_shared<StuffMoney>(name, amount), RewardSource::CHEAT);
}

// Gives just what is missing: with a maximum of 500 and 480 in the purse it is 20, and with 500 or
// more nothing happens.
void FillPurse(MoneyName name) {
    GiveMoney(name, MaxMoney::Instance().Get(name) - Player().Money->GetMoneyValue(name));
}

// Outside a special level the amount is not kept for later; the tool only writes to the log.
void GiveCatPower(int amount) {
    if (Service<Location>().IsSpecialLevel())
        Player().IncreaseCatPower(amount);
    else
        LogInfo("cat power grows in the camp and the nursery only");
}

// The whole count goes to the first event in the list that is within its lifetime, and the return
// ends the search there. States without a Proto are passed over.
void GiveFestivalPoints(int count) {
    for (const auto& event : *Player().EventStates)
        if (event->Proto() && event->Proto()->WithinLifeTime())
            return Cheat(std::make_shared<StuffEventPoint>(event->Name, count));
    LogInfo("no festival runs today");
}

void RemoveChosen() {
    World* world = World::Find();
    if (!world) return;
    // A copy of the selection, so the pointers that get_if takes from it, and the cat it shares,
    // stay valid while the board removes the thing.
    const Selection::Thing thing = world->selection.Get();
    // The selection holds one of several kinds, and only items and cats can go. An item leaves
    // with SOLD as its source; a cat also needs WorldCats, and without that it ends in the same
    // message as an empty selection.
    if (const ItemId* item = std::get_if<ItemId>(&thing))
        world->board.Remove(*item, ItemRemoveSource::SOLD);
    else if (const auto* cat = std::get_if<std::shared_ptr<CatState>>(&thing); cat && WorldCats::Find())
        WorldCats::Find()->RemoveCat(**cat);
    else
        return LogInfo("nothing is chosen on the board");
    // Reached only after a removal, so that the selection does not go on naming something that has
    // left the board.
    world->selection.Clear();
}

// Works on the cats that have an agent in the world; without WorldAgents it does nothing.
void WakeCats() {
    WorldAgents* agents = WorldAgents::Find();
    if (!agents) return;
    for (const auto& cat : agents->cats.All()) {
        CatState& state = *cat->state;
        if (!state.IsSleeping()) continue;
        // House ID 0 counts as no house. A cat with another ID is taken out of its house first,
        // then gets full stamina, and is marked as awake last.
        if (state.CatHouseID() != 0) agents->houses.RemoveCat(state);
        state.SetStamina(cat->data.MaxStamina);
        state.SetSleeping(false);
    }
}

// A type that the manager already knows is activated again and not added a second time. Only a new
// one gets a random position, which is why WorldCats is needed as well.
void AddHelper(const AutomergerTypeSettings& type) {
    AutomergerManager* helpers = AutomergerManager::Find();
    const WorldCats* cats = WorldCats::Find();
    if (!helpers || !cats) return;
    if (const auto known = helpers->GetAutomergerByType(type.TypeName))
        helpers->ActivateAutomerger(*known);
    else
        helpers->AddAutomerger(type, AutomergerStatus::ACTIVE, cats->GetRandomPosition());
}

// Wraps an action on cats into the form that a tool's use has. WorldCats is looked up at each use
// and not when the list is built, so a tool made without a board works once there is one.
template <class Do> auto WithCats(Do act) {
    return [act](int count) {
        if (WorldCats* cats = WorldCats::Find())
            act(*cats, count);
        else
            LogInfo("cats live on boards");
    };
}

} // namespace

Tools GiveTools() {
    Tools tools;
    // The first entry spells out std::pair, and the braces of the others take their type from it.
    // The use copies the money name, because the list is gone after the loop.
    for (const auto& [name, picture] : {std::pair(MoneyName::COINS, "currency_coins"),
                                        {MoneyName::GEMS, "currency_gems"},
                                        {MoneyName::STONES, "currency_stones"},
                                        {MoneyName::CARROTS, "currency_carrots"}})
        tools.push_back({.name = std::string(ToString(name)),
                         .picture = picture,
                         .use = [money = name](int amount) { GiveMoney(money, amount); }});
    // Some of these ignore the number they are used with: "+1000 Gems" gives 1000 for any count,
    // and the tools that fill up give what is missing. The others pass it on as the amount.
    const Tools more = {
        {.name = "Stars",
         .picture = "currency_stars",
         .use = [](int count) { Cheat(std::make_shared<StuffStar>(count)); }},
        {.name = "Power",
         .picture = "booster_player_power",
         .use = [](int amount) { Player().IncreasePower(amount); }},
        {.name = "Cat power", .figure = "cat/ginger", .use = &GiveCatPower},
        {.name = "Festival points", .picture = "festival_party_money", .use = &GiveFestivalPoints},
        {.name = "+1000 Gems",
         .picture = "currency_gems",
         .use = [](int) { GiveMoney(MoneyName::GEMS, 1000); }},
        {.name = "Max Coins", .picture = "currency_coins", .use = [](int) { FillPurse(MoneyName::COINS); }},
        {.name = "Max Stones",
         .picture = "currency_stones",
         .use = [](int) { FillPurse(MoneyName::STONES); }},
        {.name = "Refill power", .picture = "booster_player_power", .use = [](int) {
             (void)Player().BuyIncreasePowerToMax({});
         }}};
    tools.insert(tools.end(), more.begin(), more.end());
    return tools;
}

// Puts the removal first, then one tool for each item of the catalogue. The number becomes the
// count of a single StuffItem, and the item is kept by name, not by pointer.
Tools ThingTools() {
    Tools tools{{.name = "Remove", .note = "what is chosen", .picture = "ui_icon_bin", .use = [](int) {
                     RemoveChosen();
                 }}};
    for (const ItemData* item : ItemLoader::Instance().GetAll())
        tools.push_back(
            {.name = item->Name,
             .note = Translate(item->Label),
             .picture = item->Image.Name(),
             .use = [name = item->Name](int count) { Cheat(std::make_shared<StuffItem>(name, count)); }});
    return tools;
}

// The house tools and the cats of the catalogue go through WithCats and so report a missing board
// in the log, while waking and helpers look for their managers themselves and stay silent without
// them.
Tools CatTools() {
    Tools tools{{.name = "Wake all", .picture = "ui_icon_timer", .use = [](int) { WakeCats(); }},
                {.name = "Into houses", .picture = "house_1", .use = WithCats([](WorldCats& cats, int count) {
                                                                  cats.TrySendSomeCatsInHouse(count);
                                                              })},
                {.name = "Out of houses",
                 .picture = "house_2",
                 .use = WithCats([](WorldCats& cats, int count) { cats.TrySendSomeCatsOutOfHouse(count); })}};
    // The use keeps the pointer to the settings, so these must outlive the list of tools.
    for (const AutomergerTypeSettings* type : Service<IAutomergerTypeSettingsProvider>().GetSettings())
        tools.push_back(
            {.name = type->TypeName, .note = "helper", .picture = "currency_carrots", .use = [type](int) {
                 AddHelper(*type);
             }});
    for (const CatData* cat : CatLoader::Instance().GetAll())
        tools.push_back({.name = cat->Name,
                         .note = Translate(cat->Label),
                         .figure = cat->Skeleton,
                         .use = WithCats([cat](WorldCats& cats, int count) {
                             // Each round picks a new random position: a count of 3 adds three
                             // cats, and zero or less adds none.
                             for (; count > 0; --count)
                                 cats.AddCatAtRandomPosition(*cat);
                         })});
    return tools;
}

} // namespace Purrfold
