/*
 * Takes a typed promotional code, checks it after a short wait and gives its rewards. Submit
 * starts Check as a task held in _checking; Check looks the code up, asks CheckPromo for a
 * verdict, shows it and calls GivePromo on success. Refresh drops a running check, so an edit, a
 * new submit or hiding the page stops one that is still waiting.
 */
#include "device/settings/PromoView.h"

#include "data/catalogue/ShopLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/rewards/RewardCompiler.h"
#include "engine/motion/Tween.h"
#include "engine/net/HttpClient.h"
#include "engine/templates/ComponentRegistry.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/TextField.h"
#include "state/debts/Debts.h"
#include "state/outside/ProgressSaver.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/windows/ReceivedWindow.h"

namespace Purrfold {

namespace {

struct PromoAnswer {
    PromoCheckStatus status;
    std::string_view mark, text;
};
// Show looks a status up here and uses the row without a test for a miss, so each status passed to
// it needs one. FAIL has no row; CheckPromo never returns it.
constexpr PromoAnswer promoAnswers[] = {
    {PromoCheckStatus::SUCCESS, "ui_icon_check", "new_reward_wnd_video_title"},
    {PromoCheckStatus::NO_INTERNET, "ui_icon_cross", "internet_connection_error"},
    {PromoCheckStatus::FAIL_CODE_EXPIRE, "ui_icon_cross", "ui_promo_expired"},
    {PromoCheckStatus::FAIL_CODE_ACTIVATION_LIMIT, "ui_icon_cross", "ui_promo_limit"},
    {PromoCheckStatus::FAIL_CODE_ACTIVATED, "ui_icon_cross", "ui_promo_used"},
    {PromoCheckStatus::FAIL_CODE_INCORRECT, "ui_icon_cross", "ui_promo_wrong"},
};

bool IsDeviceOnline() {
    return Service<HttpClient>().Reach() != NetworkReach::None;
}

void GivePromo(const PromoCodeData& code) {
    RewardOptions options;
    options.Range = 100;
    StuffList goods;
    for (const RewardData* reward : code.GetRewards()) {
        options.RewardNames.push_back(reward->Name);
        // Drawn once and kept: the same goods are owed to the player and shown to him, so the
        // window can't promise something else.
        const StuffList drawn = StuffViewer::Fix(RewardCompiler::CompileRewardStuff(*reward));
        goods.insert(goods.end(), drawn.begin(), drawn.end());
    }
    // This entry is what makes CheckPromo answer FAIL_CODE_ACTIVATED when the same code comes
    // again.
    Player().ActivatedPromoCodes.push_back(code.Code);
    Service<ProgressSaver>().CountAsPlay();
    Owe(goods, RewardSource::PROMO_CODE, options);
    ShowReceived(goods, "PromoRewardWindow");
}

} // namespace

PromoCheckStatus CheckPromo(const PromoCodeData* code) {
    // The first reason that applies is the one shown. Being offline outranks the rest, and the
    // null test has to stand before the lines that read the code.
    if (!IsDeviceOnline()) return PromoCheckStatus::NO_INTERNET;
    if (!code) return PromoCheckStatus::FAIL_CODE_INCORRECT;
    if (!code->IsAvailable()) return PromoCheckStatus::FAIL_CODE_EXPIRE;
    if (code->UseCount <= 0) return PromoCheckStatus::FAIL_CODE_ACTIVATION_LIMIT;
    const auto& used = Player().ActivatedPromoCodes;
    return std::ranges::find(used, code->Code) == used.end() ? PromoCheckStatus::SUCCESS
                                                             : PromoCheckStatus::FAIL_CODE_ACTIVATED;
}

void PromoView::OnStarted() {
    auto& field = Owner().NeedChild("Code").Need<TextField>();
    Life() += field.changed.Connect([this](const std::string&) { Refresh(); });
    Life() += field.submitted.Connect([this](const std::string&) { Submit(); });
    Life() += Owner().NeedChild("Submit").Need<Button>().clicked.Connect([this] { Submit(); });
}

void PromoView::OnEnabled() {
    Owner().NeedChild("Code").Need<TextField>().SetText("");
    Refresh();
}

void PromoView::Refresh() {
    _checking.Disconnect();
    const bool isOnline = IsDeviceOnline();
    Owner().NeedChild("Submit").Need<Button>().SetInteractable(isOnline);
    ShowLine("", "");
    if (!isOnline) Show(PromoCheckStatus::NO_INTERNET);
}

void PromoView::Submit() {
    // Clears the last answer and cancels the last check, so two checks never run side by side.
    Refresh();
    const bool isReady = IsDeviceOnline() && !Owner().NeedChild("Code").Need<TextField>().Text().empty();
    if (isReady) _checking = Spawn(Check());
}

Task<> PromoView::Check() {
    // Stays off after the answer too; the next Refresh, after an edit for instance, turns it on
    // again if the device is online.
    Owner().NeedChild("Submit").Need<Button>().SetInteractable(false);
    std::string text = Translate("promo_processing");
    // Two steps of one real second each, with one dot and then two behind the text.
    for (int dots = 0; dots < 2; ++dots) {
        ShowLine("", text += ".");
        co_await Wait(RealSeconds{1});
    }
    // Read after the wait, yet still what was submitted, since an edit would have cancelled this
    // task. Upper case lets the player type \"cat5\" for CAT5.
    const std::string typed = UpperCase(Owner().NeedChild("Code").Need<TextField>().Text());
    const PromoCodeData* code = PromoCodesLoader::Instance().Get(typed);
    const PromoCheckStatus status = CheckPromo(code);
    Show(status);
    // There is no co_await between CheckPromo and this line, so what was checked still holds when
    // the rewards are given.
    if (status == PromoCheckStatus::SUCCESS) GivePromo(*code);
    // The status goes out as its number, so renumbering PromoCheckStatus would change what the
    // reports mean.
    Service<IGameLogging>().PromoEnabled(code ? code->Code : "", int(status));
}

void PromoView::Show(PromoCheckStatus status) {
    const auto* answer = std::ranges::find(promoAnswers, status, &PromoAnswer::status);
    ShowLine(answer->mark, Translate(answer->text));
    Tween::PunchScale(Settled(Owner().NeedChild("Mark")), {0.2f, 0.2f}, 1, 1);
}

void PromoView::ShowLine(std::string_view mark, const std::string& text) {
    Object& picture = Owner().NeedChild("Mark");
    picture.SetActive(!mark.empty());
    if (!mark.empty()) picture.Need<Image>().SetSprite(mark);
    SetText("Status", text);
}

void AddSettingsComponents(GameContext& context) {
    context.Get<ComponentRegistry>().Add<PromoView>("PromoView");
}

} // namespace Purrfold
