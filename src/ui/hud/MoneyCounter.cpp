/*
 * Keeps a counter in step with one currency of the wallet. Signals about money, caps and boosters
 * end in UpdateMoney, which reads the wallet anew and leaves out what the TokenFlight still has on
 * its way. A gain with a source waits for its tokens if rich effects are on; other gains and
 * losses go through Change, which shows the new number at once. A counter that shows itself just
 * on changes is faded in for some seconds by ShowFor.
 */
#include "ui/hud/MoneyCounter.h"

#include "board/view/BoardEffects.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Groups.h"
#include "state/money/MaxMoney.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/hud/Counter.h"
#include "ui/hud/TokenFlight.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffInfo.h"

namespace Purrfold {

namespace {
constexpr float fading = 0.3f;
} // namespace

void MoneyCounter::OnStarted() {
    MoneyState& wallet = *Player().Money;
    _counter = &Need<Counter>();
    _counter->SetPicture(PictureOf(_currency));
    // Has to exist before the first UpdateMoney below, which asks it for OnTheWay.
    _tokens = &Owner().Add<TokenFlight>();
    Life() += _tokens->missed.Connect([this](int by) { Change(by); });
    Life() += _tokens->landed.Connect([this] {
        UpdateMoney();
        _counter->Bounce();
    });
    // Not through Change, so the first reading does not fade in a hidden counter.
    UpdateMoney();
    Life() += wallet.OnMoneyTaken.Connect([this](MoneyName name, int by) {
        if (name == _currency) Change(-by);
    });
    Life() += wallet.OnMoneyGiven.Connect([this](MoneyName name, int by, const ItemState* source) {
        if (name != _currency) return;
        if (source && HasRichEffects())
            _tokens->Await(by, GameSeconds{3});
        else
            Change(by);
    });
    Life() += MaxMoney::Instance().OnMaxMoneyChanged.Connect([this](MoneyName name, int) {
        if (name == _currency) UpdateMoney();
    });
    Life() += Service<BoosterSums>().ChangeEvent.Connect([this] { UpdateMoney(); });
    Life() += Service<RewardGoals>().moneySetsOut.Connect([this](MoneyName name, Vec2 from, int amount) {
        // A hidden counter ignores tokens unless a gain is still awaited or in flight. One that is
        // always shown lets them fly even when nothing is awaited; they then carry a share of 0.
        if (name != _currency || (_isHidden && _tokens->OnTheWay() == 0)) return;
        ShowFor(3);
        _tokens->Fly(from, amount);
    });
    if (!_isHidden) return;
    auto& group = Need<AlphaGroup>();
    group.SetAlpha(0);
    group.SetBlocksTouches(false); // the board below is there to be played on
}

// Meant to be called once: each call connects another click handler and adds another StuffInfo.
void MoneyCounter::SetPlus() {
    Object& plus = Owner().NeedChild("Plus");
    plus.SetActive(true);
    Area::Of(Owner()).SetSize(Axis::X, 182);
    Area::Of(Owner().NeedChild("Text")).SetMargins(38, 6, 40, 4);
    Life() += Need<Button>().clicked.Connect([this] { Service<Doors>().packs(_currency); });
    // Its picture tells what it is good for.
    Object& icon = Owner().NeedChild("Icon");
    icon.Need<Image>().SetCatchesTouch(true);
    icon.Add<StuffInfo>().Init(std::make_shared<StuffMoney>(_currency, 1));
}

void MoneyCounter::Change(int by) {
    ShowFor(2);
    UpdateMoney(by);
}

void MoneyCounter::UpdateMoney(int by) {
    // With 120 in the wallet and 30 on the way, 90 is shown. Money may be spent while tokens still
    // fly: 20 in the wallet and 30 on the way would give -10, hence the lower bound of 0.
    const int amount = std::max(0, Player().Money->GetMoneyValue(_currency) - _tokens->OnTheWay());
    // The divisor is at least 1, so a cap of 0 does not divide by zero.
    if (HasCap(_currency))
        _counter->SetFill(float(amount) / float(std::max(1, MaxMoney::Instance().Get(_currency))));
    if (by)
        _counter->ChangeTo(amount, by);
    else
        _counter->Show(amount);
}

void MoneyCounter::ShowFor(float seconds) {
    if (!_isHidden) return;
    auto& group = Need<AlphaGroup>();
    // A fade-out that is still running would otherwise work against the new fade-in.
    Service<Tweens>().Kill(group);
    Tween::Fade(group, 1, fading);
    _hiding = Service<Scheduler>().After(GameSeconds{seconds}, [&group] { Tween::Fade(group, 0, fading); });
}

} // namespace Purrfold
