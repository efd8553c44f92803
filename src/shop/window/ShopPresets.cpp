#include "shop/window/ShopPresets.h"

#include "board/rewards/WorldRewards.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/ItemData.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"
#include "state/debts/Debts.h"
#include "state/outside/Ads.h"
#include "state/outside/GameLogging.h"
#include "state/outside/Location.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/windows/ReceivedWindow.h"

namespace Purrfold {

namespace {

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
            text += (text.empty() ? "<sprite=3>" : " <sprite=3>") + one.ToValueString();
    return text;
}

std::string PromiseOf(const PresetData& preset) {
    const std::string money = PrintWithCarrots(preset.Money);
    if (preset.SubscriptionDuration <= 0) return money;
    const int days = preset.SubscriptionDuration;
    return TextTemplate::Tpl(
        Translate("preset_subscription"),
        {{"days", std::to_string(days) + " " + TextTemplate::Plural(days, Translate("plural_days"))},
         {"money", money}});
}

Task<> WatchForReward() {
    const std::string placement = ConstantsLoader::Instance().Constants.BankVideoPlacementName;
    if (!co_await WatchVideo(placement)) co_return;
    const RewardData* reward = RewardLoader::Instance().Get("reward_default");
    if (!reward) co_return;
    RewardOptions options;
    options.Color = BubbleColor::PINK;
    options.RewardNames = {reward->Name};
    if (Service<Location>().IsCamp()) options.Coords = CellCoords{22, 37};
    // Drawn here, so that the player is shown what comes.
    const StuffList goods = StuffViewer::Fix(RewardCompiler::CompileRewardStuff(*reward, options));
    Owe(goods, RewardSource::PRESET, options);
    Service<IGameLogging>().OnAnyEvent("[rewards] rewards", {{"id", reward->Name}});
    ReceivedWindow::Args received;
    received.title = Translate("new_reward_wnd_video_title");
    received.goods = goods;
    Service<IWindowManager>().Show<ReceivedWindow>(std::move(received));
}

} // namespace

void ShopPreset::SetPreset(const PresetData& preset) {
    _preset = &preset;
    auto& buy = Owner().NeedChild("Foot/Buy").Need<PurchaseButton>();
    buy.Sell(preset.StoreID);
    Life() += buy.ended.Connect([this](PurchaseStatus) { UpdateView(); });
    UpdateView();
}

void ShopPreset::UpdateView() {
    if (!_preset->InLimit()) return Owner().Destroy();
    Owner().NeedChild("Picture").Need<Image>().SetSprite(Service<Sprites>().Find(_preset->View));
    Write(Owner(), "Name", Translate(_preset->Description));
    Write(Owner(), "Promise", PromiseOf(*_preset));
    Write(Owner(), "Sticker", _preset->StickerMultiplier);
    Object& bonus = Owner().NeedChild("Bonus");
    bonus.DestroyChildren();
    PrintStuffOptions options;
    options.hideCountIfSingle = true;
    for (const StuffPointer& stuff : _preset->CurrentBonus())
        StuffViewer::PrintStuffImage(stuff, bonus, options);
}

void ShopAdPreset::OnStarted() {
    const auto follow = [this] {
        const auto& placement = ConstantsLoader::Instance().Constants.BankVideoPlacementName;
        Owner().SetActive(Service<IADManager>().ContentHasAvailable(placement));
    };
    Life() += Service<IADManager>().IsRewardedVideoAvailable().Subscribe([follow](bool) { follow(); });
    Life() += Service<Scheduler>().Every(RealSeconds{1}, follow); // the last one of the day was watched
    Life() += Owner().NeedChild("Foot/Watch").Need<Button>().clicked.Connect([] {
        Spawn(WatchForReward()).Release();
    });
}

void FillWithPresets(Object& list) {
    auto& templates = Service<Templates>();
    templates.Instantiate("Shop/Video", &list);
    for (const PresetData* preset : PresetsLoader::Instance().GetAll()) {
        if (!preset->InShop || !preset->InLimit()) continue;
        // Subscriptions hand out their gifts in the camp.
        if (preset->SubscriptionDuration > 0 && !Service<Location>().IsCamp()) continue;
        templates.Make<ShopPreset>("Shop/Preset", &list).SetPreset(*preset);
    }
}

} // namespace Purrfold
