/*
 * Fills the shop's list with packs for real money and a card for watching a film. FillWithPresets
 * picks the presets that may be sold here, puts those with the wanted currency first, then the
 * film card, then the rest. Each ShopPreset sells through its PurchaseButton and redraws itself
 * when a purchase ends or its product is delivered. ShopAdPreset shows itself while a film is
 * available, and its button starts WatchForReward, which gives goods only after the film was
 * watched.
 */
#include "shop/window/ShopPresets.h"

#include "board/rewards/RewardWindows.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffExt.h"
#include "data/formats/StuffKinds.h"
#include "data/formats/TextTemplate.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "data/settings/StoreProducts.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "state/debts/Debts.h"
#include "state/outside/Ads.h"
#include "state/outside/GameWindows.h"
#include "state/outside/Location.h"
#include "state/outside/Reporting.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

namespace {

// An empty text hides the whole place with its frame, not just the label, so callers pass "" for
// what a card lacks.
void Write(const Object& card, std::string_view path, const std::string& text) {
    Object& place = card.NeedChild(path);
    place.SetActive(!text.empty());
    place.FindInChildren<Label>()->SetText(text);
}

// Carrots have their picture only here: nothing else that costs or gives money prints them.
std::string PrintWithCarrots(const MoneyList& money) {
    std::string text = StuffViewer::PrintMoney(money);
    for (const StuffMoney& one : money)
        if (one.Name == MoneyName::CARROTS)
            text += (text.empty() ? "<sprite=4>" : " <sprite=4>") + one.ToValueString();
    return text;
}

// A one-time pack promises its money alone. With a duration of 30 the text is filled with "30",
// the plural word for 30 and the money.
std::string PromiseOf(const PresetData& preset) {
    const std::string money = PrintWithCarrots(preset.Money);
    if (preset.SubscriptionDuration <= 0) return money;
    const int days = preset.SubscriptionDuration;
    return TextTemplate::Tpl(
        Translate("preset_subscription"),
        {{"days", std::to_string(days) + " " + TextTemplate::Plural(days, Translate("plural_days"))},
         {"money", money}});
}

// What comes day by day needs more words than a card has; its reward opens them.
void TellOfSubscription(int presetId) {
    const SubscriptionData* subscription = SubscriptionsLoader::Instance().Get(presetId);
    const RewardData* reward = subscription ? RewardNamed(subscription->RewardId) : nullptr;
    // A preset without subscription data, or whose reward is not known, opens nothing.
    if (!reward) return;
    RewardOptions options;
    options.RewardNames = {reward->Name};
    WorldRewards::Instance().GiveAndForget({reward}, RewardSource::PRESET, {}, options);
}

// Takes nothing from the card that started it, so it can go on after that card is gone.
Task<> WatchForReward() {
    // A copy, which stays valid while the film runs.
    const std::string placement = ConstantsLoader::Instance().Constants.BankVideoPlacementName;
    if (!co_await WatchVideo(placement)) co_return;
    const RewardData* reward = RewardLoader::Instance().Get("reward_default");
    if (!reward) co_return;
    RewardOptions options;
    options.Color = BubbleColor::PINK;
    options.RewardNames = {reward->Name};
    // Outside the camp the coordinates stay unset.
    if (Service<Location>().IsCamp()) options.Coords = CellCoords{22, 37};
    // Drawn here, so that the player is shown what comes.
    const StuffList goods = StuffViewer::Fix(RewardCompiler::CompileRewardStuff(*reward, options));
    // The list compiled above is the one that is owed and shown. Compiling it again for the window
    // could show other goods than the player gets.
    Owe(goods, RewardSource::PRESET, options);
    Service<IGameLogging>().OnGetReward(reward->Name);
    const auto items = RewardCompiler::SplitStuff<StuffItem>(goods).Found;
    // Only the first item among the goods gets the film's own window. Goods without an item, or a
    // window that is not connected, fall back to the list of gifts.
    const ItemData* first = items.empty() ? nullptr : ItemLoader::Instance().Get(items.front()->Name);
    const auto& show = Service<RewardWindows>().showFilmReward;
    if (first && show)
        show(*first, options.Coords);
    else
        Service<GameWindows>().ShowGifts(goods);
}

} // namespace

// The card keeps a pointer to the preset, which therefore has to outlive it.
void ShopPreset::SetPreset(const PresetData& preset) {
    _preset = &preset;
    _buy = &Owner().NeedChild("Foot/Buy").Need<PurchaseButton>();
    // Comes before UpdateView, which asks the button for its state and its gift.
    _buy->Sell(preset.StoreID);
    Life() += _buy->ended.Connect([this](PurchaseStatus) { UpdateView(); });
    // It may be bought from another screen.
    Life() += Service<Purchases>().delivered.Connect([this](const std::string& id) {
        // The signal tells of each product delivered, so other cards' products are passed over.
        if (id == _preset->StoreID) UpdateView();
    });
    Life() += Owner().NeedChild("Foot/More").Need<Button>().clicked.Connect([this] {
        TellOfSubscription(_preset->NumID);
    });
    UpdateView();
}

void ShopPreset::UpdateView() {
    // A purchase can use up the limit; then the card goes away, and nothing may touch it after
    // this line.
    if (!_preset->InLimit()) return Owner().Destroy();
    // A subscription offers More in place of Buy only while its button is Ready; in other states
    // Buy returns and can show them.
    const bool isDaily =
        _preset->SubscriptionDuration > 0 && _buy->GetState() == PurchaseButton::State::Ready;
    Owner().NeedChild("Foot/Buy").SetActive(!isDaily);
    Owner().NeedChild("Foot/More").SetActive(isDaily);
    // More carries the price, since it stands where the Buy button would show it.
    SetText("Foot/More/Text", _preset->GetPrice());
    Owner().NeedChild("Picture").Need<Image>().SetSprite(Service<Sprites>().Find(_preset->View));
    Write(Owner(), "Name", Translate(_preset->Description));
    const bool hasWords = _preset->SubscriptionDuration > 0;
    // One of the two promises is always empty and so hidden: daily money has its own place on the
    // card.
    Write(Owner(), "Promise", hasWords ? "" : PromiseOf(*_preset));
    Write(Owner(), "DailyPromise", hasWords ? PromiseOf(*_preset) : "");
    Write(Owner(), "Sticker", _preset->StickerMultiplier);
    Write(Owner(), "Tape", _preset->Tape.empty() ? "" : Translate(_preset->Tape));
    Object& bonus = Owner().NeedChild("Bonus");
    // UpdateView runs repeatedly, and without this the pictures of the gift would pile up.
    bonus.DestroyChildren();
    PrintStuffOptions options;
    options.hideCountIfSingle = true;
    const StuffList gift = _preset->Gift(_buy->Gift());
    if (!gift.empty()) Service<Templates>().Instantiate("Shop/Plus", &bonus);
    for (const StuffPointer& stuff : gift)
        StuffViewer::PrintStuffImage(stuff, bonus, options);
}

void ShopAdPreset::OnStarted() {
    const auto follow = [this] {
        const auto& placement = ConstantsLoader::Instance().Constants.BankVideoPlacementName;
        Owner().SetActive(Service<IADManager>().ContentHasAvailable(placement));
    };
    // Availability is followed by signal and also asked each second, because the placement can
    // become unavailable without the signal changing.
    Life() += Service<IADManager>().IsRewardedVideoAvailable().Subscribe([follow](bool) { follow(); });
    Life() += Service<Scheduler>().Every(RealSeconds{1}, follow); // the last one of the day was watched
    Life() += Owner().NeedChild("Foot/Watch").Need<Button>().clicked.Connect([] {
        Spawn(WatchForReward()).Release();
    });
}

// Without a wanted currency nothing counts as wanted, and the film card comes first.
void FillWithPresets(Object& list, std::optional<MoneyName> wanted) {
    auto& templates = Service<Templates>();
    std::vector<const PresetData*> presets;
    for (const PresetData* preset : PresetsLoader::Instance().GetAll()) {
        if (!preset->InShop || !preset->InLimit()) continue;
        // A product the store does not know has nothing to sell under its ID, so it gets no card.
        if (!Service<StoreProducts>().Find(preset->StoreID)) continue;
        // Subscriptions hand out their gifts in the camp.
        if (preset->SubscriptionDuration > 0 && !Service<Location>().IsCamp()) continue;
        presets.push_back(preset);
    }
    const auto isWanted = [&](const PresetData* preset) {
        return wanted && preset->SubscriptionDuration <= 0 && FindCurrency(preset->Money, *wanted) != nullptr;
    };
    // Stable, so both groups keep the catalogue's order; the result begins at the first unwanted
    // preset. With coins, gems and a subscription, and gems wanted, the list reads gems, film,
    // coins, subscription.
    const auto others = std::ranges::stable_partition(presets, isWanted).begin();
    const auto add = [&](auto from, auto to) {
        for (; from != to; ++from)
            templates.Make<ShopPreset>("Shop/Preset", &list).SetPreset(**from);
    };
    add(presets.begin(), others);
    templates.Instantiate("Shop/Video", &list);
    add(others, presets.end());
}

} // namespace Purrfold
