#include "ui/hud/MoneyCounter.h"

#include "board/view/BoardEffects.h"
#include "engine/base/Random.h"
#include "engine/motion/Tween.h"
#include "engine/sound/Sounds.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Groups.h"
#include "state/money/MaxMoney.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/hud/Counter.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffDisplay.h"

namespace Purrfold {

namespace {
constexpr int MAX_PARTICLES_AMOUNT = 10;
constexpr float CURRENCY_APPEAR_TIME = 0.3f, CURRENCY_MOVE_TO_ICON_TIME = 0.8f;
constexpr float fading = 0.3f;
} // namespace

void MoneyCounter::OnStarted() {
    MoneyState& wallet = *Player().Money;
    _counter = &Need<Counter>();
    _counter->SetPicture(PictureOf(_currency));
    UpdateMoney();
    Life() += wallet.OnMoneyTaken.Connect([this](MoneyName name, int by) {
        if (name == _currency) Change(-by);
    });
    Life() += wallet.OnMoneyGiven.Connect([this](MoneyName name, int by, const ItemState* source) {
        if (name != _currency) return;
        if (source && HasRichEffects())
            Await(by);
        else
            Change(by);
    });
    Life() += MaxMoney::Instance().OnMaxMoneyChanged.Connect([this](MoneyName name, int) {
        if (name == _currency) UpdateMoney();
    });
    Life() += Service<BoosterSums>().ChangeEvent.Connect([this] { UpdateMoney(); });
    Life() += Service<RewardGoals>().moneySetsOut.Connect([this](MoneyName name, Vec2 from, int amount) {
        if (name == _currency) Fly(from, amount);
    });
    if (!_isHidden) return;
    auto& group = Need<AlphaGroup>();
    group.SetAlpha(0);
    group.SetBlocksTouches(false); // the board below is there to be played on
}

void MoneyCounter::SetPlus(ShopTabType tabs) {
    Object& plus = Owner().NeedChild("Plus");
    plus.SetActive(true);
    Area::Of(Owner()).SetSize(Axis::X, 182);
    Area::Of(Owner().NeedChild("Text")).SetMargins(38, 6, 40, 4);
    Life() += Need<Button>().clicked.Connect([tabs] { Service<Doors>().shop(tabs); });
}

void MoneyCounter::Change(int by) {
    ShowFor(2);
    UpdateMoney(by);
}

void MoneyCounter::Await(int amount) {
    _awaited += amount;
    // The board may be left, or show something else.
    constexpr GameSeconds patience{3};
    _givingUp = Service<Scheduler>().After(patience, [this] {
        if (const int missed = std::exchange(_awaited, 0)) Change(missed);
    });
}

void MoneyCounter::UpdateMoney(int by) {
    const int amount = std::max(0, Player().Money->GetMoneyValue(_currency) - _awaited - _inFlight);
    if (HasCap(_currency))
        _counter->SetFill(float(amount) / float(std::max(1, MaxMoney::Instance().Get(_currency))));
    if (by)
        _counter->ChangeTo(amount, by);
    else
        _counter->Show(amount);
}

void MoneyCounter::Fly(Vec2 from, int amount) {
    ShowFor(3);
    // What the number shows already flies for the looks of it only.
    const int counted = std::min(_awaited, amount);
    _awaited -= counted;
    _inFlight += counted;
    Object& goal = Owner().NeedChild("Landing");
    const int tokens = std::clamp(amount, 1, MAX_PARTICLES_AMOUNT);
    for (int i = 0; i < tokens; ++i) {
        const int share = i < tokens - 1 ? counted / tokens : counted - (tokens - 1) * (counted / tokens);
        Object& token = goal.AddChild("Token");
        auto& image = token.Add<Image>();
        image.SetSprite(PictureOf(_currency));
        image.SetKeepsAspect(true);
        image.SetCatchesTouch(false);
        image.OwnArea().SetSize({44, 44});
        token.SetWorldPosition(from);
        token.SetScale(0.3f);
        auto& random = Service<Random>();
        const float angle = random.Range(0.f, 2 * Pi), radius = 50 * std::sqrt(random.Range(0.f, 1.f));
        const Vec2 out = token.Position() + Vec2{std::cos(angle), std::sin(angle)} * radius;
        Sequence(token)
            .Append(Tween::Move(token, out, CURRENCY_APPEAR_TIME).With(Ease::OutCirc))
            .Join(Tween::Scale(token, 1.15f, CURRENCY_APPEAR_TIME))
            .Interval(0.1f * float(i))
            .Append(Tween::Move(token, {}, CURRENCY_MOVE_TO_ICON_TIME).With(Ease::InCubic))
            .Join(Tween::Scale(token, 0.9f, CURRENCY_MOVE_TO_ICON_TIME).With(Ease::InCubic))
            .Call([this, &token, share] {
                token.Destroy();
                Land(share);
            });
    }
}

void MoneyCounter::Land(int share) {
    _inFlight -= share;
    UpdateMoney();
    _counter->Bounce();
    Service<Sounds>().Play("coin", {.volume = 0.35f, .minPitch = 0.95f, .maxPitch = 1.15f});
}

void MoneyCounter::ShowFor(float seconds) {
    if (!_isHidden) return;
    auto& group = Need<AlphaGroup>();
    Service<Tweens>().Kill(group);
    Tween::Fade(group, 1, fading);
    _hiding = Service<Scheduler>().After(GameSeconds{seconds}, [&group] { Tween::Fade(group, 0, fading); });
}

} // namespace Purrfold
