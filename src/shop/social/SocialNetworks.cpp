/*
 * Gives a gift for visiting a social network and shows the two windows around it. A counter of the
 * player, one per network, tells whether the gift was received; the list of entries and the giving
 * both go by it. A visit from the list opens the gift window and then the network's page. Taking
 * the gift raises the counter and puts the reward among the debts, and when the gift window closes
 * the list is built anew.
 */
#include "shop/social/SocialNetworks.h"

#include "data/catalogue/ShopData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "data/settings/LinkSettings.h"
#include "data/texts/UrlManager.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "framework/windows/WindowManager.h"
#include "state/debts/Debts.h"
#include "state/money/MoneyState.h"
#include "state/outside/GameWindows.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/News.h"
#include "ui/stuff/StuffDisplay.h"

namespace Purrfold {

namespace {

// The counter's name, such as "discord_social_reward_received". With another ending, gifts already
// received would look new and could be taken again.
std::string CounterOf(const std::string& network) {
    return network + "_social_reward_received";
}

// The reward's name for the report. It is empty for a reward that is neither money nor an item.
std::string NameOf(const StuffBase& reward) {
    if (const auto* money = dynamic_cast<const StuffMoney*>(&reward))
        return std::string(ToString(money->Name));
    const auto* item = dynamic_cast<const StuffItem*>(&reward);
    return item ? item->Name : "";
}

// The entries appear in this order. The same names find the settings and form the counters' names.
constexpr const char* networks[] = {"facebook", "instagram", "discord"};

// Null, with a line in the log, when there are no settings: the list then skips the entry, and no
// gift is given.
const SocialNetworkData* NetworkData(const std::string& network) {
    const auto* data = Service<ISocialNetworkSettingsProvider>().Settings().Find(network);
    if (!data) LogError("Has no Settings for social network " + network + ".");
    return data;
}

} // namespace

bool HasSocialReward(const std::string& network) {
    return Player().Counters.GetCounterValue(CounterOf(network)) > 0;
}

bool ReceiveSocialReward(const std::string& network) {
    const SocialNetworkData* data = NetworkData(network);
    if (!data || !data->Reward || HasSocialReward(network)) return false;
    // The debt and both reports use this one result, so they speak of the same reward.
    const StuffPointer reward = data->Reward->Fix();
    // Counted before it is owed, so a second call finds the gift received and gives nothing.
    Player().Counters.Increment(CounterOf(network));
    Owe({reward}, RewardSource::SOCIAL_NETWORK);
    if (const auto money = As<StuffMoney>(reward))
        Service<IGameLogging>().BalanceGet(BalanceText({*money}), "social_reward");
    // A reward without a count is reported as an amount of 1.
    const auto* counted = dynamic_cast<const StuffCount*>(reward.get());
    Service<IGameLogging>().OnAnyEvent("[settings] click_on_social_network",
                                       {{"source", network},
                                        {"reward", NameOf(*reward)},
                                        {"amount", std::int64_t(counted ? counted->GetCount() : 1)}});
    return true;
}

// ---- The invitation

void SocialNetworkPopup::SetArgs(const Args&) {
    SetText("Window/Title/Text", Translate("social_title"));
    SetText("Window/Body/Text", Translate("social_description"));
    ShowEntries();
}

void SocialNetworkPopup::ShowEntries() {
    Object& list = Owner().NeedChild("Window/Body/Entries");
    // Runs again after a gift window closes; without this the entries would stand there twice.
    list.DestroyChildren();
    for (const std::string network : networks) {
        const SocialNetworkData* found = NetworkData(network);
        if (!found) continue;
        const SocialNetworkData& data = *found;
        Object& entry = Service<Templates>().Instantiate("Social/Entry", &list);
        const bool isReceived = HasSocialReward(network);
        entry.NeedChild("Picture").Need<Image>().SetSprite(data.Image.GetSprite());
        SetText(entry, "Text",
                Translate(isReceived ? data.ReceivedTranslationKey : data.NotReceivedTranslationKey));
        entry.NeedChild("Visit").SetActive(!isReceived);
        entry.NeedChild("Received").SetActive(isReceived);
        // Empty when there is no gift or it can't be described; the gift's part of the entry is
        // then hidden.
        const auto display = data.Reward ? Describe(data.Reward) : std::nullopt;
        entry.NeedChild("Gift").SetActive(!isReceived && display);
        if (display) {
            ShowPicture(entry.NeedChild("Gift/Picture"), *display);
            SetText(entry, "Gift/Count", "+" + display->count);
        }
        // The handler has its own copy of the name, but only a pointer to the settings, which must
        // live as long as this window.
        Life() += entry.NeedChild("Visit").Need<Button>().clicked.Connect(
            [this, network, found] { Visit(network, *found); });
    }
}

void SocialNetworkPopup::Visit(const std::string& network, const SocialNetworkData& data) {
    // The gift opens above the invitation, which is still there when the gift closes.
    ShowOptions above;
    above.overlap = true;
    if (auto* gift = Service<IWindowManager>().Show<SocialRewardPopup>({network, &data}, above))
        gift->Life() += gift->CloseWindowStream().Subscribe([self = Ref(*this)](const WindowResult&) {
            if (self) self->ShowEntries();
        });
    // The page opens after the gift window was shown, so the gift is waiting when the player comes
    // back.
    auto& opener = Need<UrlOpener>();
    opener.Initialize(data.Url, data.LocaleSensitive);
    opener.OpenURL();
}

// ---- The gift

void SocialRewardPopup::SetArgs(const Args& args) {
    // The texts and pictures below read the data without asking again, so a missing gift stops
    // here.
    if (!args.data || !args.data->Reward)
        throw std::invalid_argument("SocialRewardPopup was opened without a gift");
    SetText("Window/Title/Text", Translate("social_title"));
    SetText("Window/Body/Text", Translate(args.data->ReceivedWindowTranslationKey));
    Owner().NeedChild("Window/Body/Network").Need<Image>().SetSprite(args.data->Image.GetSprite());
    if (const auto display = Describe(args.data->Reward)) {
        ShowPicture(Owner().NeedChild("Window/Body/Picture"), *display);
        SetText("Window/Body/Count", "x " + display->count);
    }
    SetText("Window/Buttons/Take/Text", Translate("win_get_reward"));
    // The gift is given by this button and not by closing: whoever leaves in another way can still
    // take it later. The name is copied, as the arguments needn't outlive SetArgs.
    OnClick("Window/Buttons/Take", [this, network = args.network] {
        ReceiveSocialReward(network);
        Close();
    });
}

void BindSocialNetworks(GameContext& context) {
    // Register is called on the concrete manager; a manager of another class makes the cast throw
    // std::bad_cast.
    auto& windows = dynamic_cast<WindowManager&>(context.Get<IWindowManager>());
    windows.Register<SocialNetworkPopup>("Social/Invitation");
    windows.Register<SocialRewardPopup>("Social/Reward");
    auto& wishes = context.Get<GameWindows>();
    wishes.InviteFriends
        .Connect([] {
            // The window isn't opened at once: News gets a function that shows it when its turn
            // comes.
            Service<News>().Tell("friends", News::Rank::Wish, []() -> Window* {
                return Service<IWindowManager>().Show<SocialNetworkPopup>();
            });
        })
        .Release();
    wishes.Show
        .Connect([](std::string_view id) {
            // Other ids can pass through this signal too; they are ignored here.
            if (id == SocialNetworkPopup::Id) Service<IWindowManager>().Show<SocialNetworkPopup>();
        })
        .Release();
}

} // namespace Purrfold
