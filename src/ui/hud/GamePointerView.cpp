#include "ui/hud/GamePointerView.h"

#include "data/catalogue/ConstantsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "framework/windows/WindowManager.h"
#include "state/money/MaxMoney.h"
#include "state/outside/Ads.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"

namespace Purrfold {

namespace {

struct VideoPointerSeen {
    bool wasTouched = false; // until the game ends
};

// What comes on top is lost. Only at home there is a shop to go to.
bool IsPurseNearlyFull(MoneyName money) {
    constexpr float threshold = 0.9f;
    return Service<Location>().IsCamp() &&
           float(Player().Money->GetMoneyValue(money)) >= threshold * float(MaxMoney::Instance().Get(money));
}

// Who has just come home has enough to look at: first an errand, then films.
bool DoesVideoWait() {
    const std::string& placement = ConstantsLoader::Instance().Constants.BankVideoPlacementName;
    return Service<Location>().IsCamp() && !Player().FinishedQuests.IsEmpty() &&
           !Service<VideoPointerSeen>().wasTouched && Service<IADManager>().ContentHasAvailable(placement);
}

} // namespace

GamePointerView& GamePointerView::Below(Object& target, const std::string& text,
                                        std::function<void()> follow) {
    Object& object = Service<Templates>().Instantiate("Hud/Pointer", &target, Active::No);
    SetText(object, "Words/Text", text);
    auto& pointer = object.Add<GamePointerView>();
    pointer.Life() += target.Need<Button>().clicked.Connect([&pointer] { pointer.OnTouched(); });
    pointer.Life() += object.Need<Button>().clicked.Connect([&pointer, follow = std::move(follow)] {
        pointer.OnTouched();
        follow();
    });
    return pointer;
}

void GamePointerView::OnTouched() {
    if (!Owner().IsSelfActive()) return;
    Hide();
    clicked();
}

void GamePointerView::Show() {
    if (Owner().IsSelfActive()) return; // the arrow goes on
    constexpr Vec2 home{0, -16}, away{0, -26};
    Owner().SetActive(true);
    Area& area = Area::Of(Owner());
    area.SetAnchoredPosition(home);
    _sway.Kill();
    _sway = Tween::MoveAnchored(area, away, 0.5f);
    _sway.With(Ease::InOutSine).Loops(Endless, Loop::Yoyo);
    _reading = Spawn(ShowWords());
}

// A window above them gives nobody time to read.
Task<> GamePointerView::ShowWords() {
    Object& words = Owner().NeedChild("Words");
    Service<Tweens>().Kill(words);
    words.SetScale(1);
    constexpr int reading = 8; // seconds
    for (int seen = 0; seen < reading; seen += Service<IWindowManager>().GetWindows().empty())
        co_await Wait(GameSeconds{1});
    Tween::Scale(words, 0, 0.3f).With(Ease::InBack);
}

void GamePointerView::Hide() {
    _sway.Kill();
    _reading.Disconnect();
    Owner().SetActive(false);
}

void PointAtFullPurse(Object& counter, MoneyName money) {
    // To what the money buys: the counter itself leads to where it is sold.
    const auto openShop = [] { Service<Doors>().shop(ShopTabType::None); };
    auto& pointer = GamePointerView::Below(counter, Translate("pointer_purse_full"), openShop);
    const auto validate = [&pointer, money] { IsPurseNearlyFull(money) ? pointer.Show() : pointer.Hide(); };
    counter.Life() += Player().Money->OnMoneyChanged.Connect([validate, money](MoneyName changed, int) {
        if (changed == money) validate();
    });
    counter.Life() +=
        MaxMoney::Instance().OnMaxMoneyChanged.Connect([validate, money](MoneyName changed, int) {
            if (changed == money) validate(); // a new house has made room
        });
    validate();
}

void PointAtVideo(Object& counter) {
    // There the film comes before what has a price.
    auto& pointer = GamePointerView::Below(counter, Translate("pointer_video"), [] {});
    counter.Life() += pointer.clicked.Connect([] {
        Service<VideoPointerSeen>().wasTouched = true;
        Service<Doors>().shop(ShopTabType::Real); // instead of the packs to which the counter leads
    });
    counter.Life() += Service<IADManager>().IsRewardedVideoAvailable().Subscribe(
        [&pointer](bool) { DoesVideoWait() ? pointer.Show() : pointer.Hide(); });
}

} // namespace Purrfold
