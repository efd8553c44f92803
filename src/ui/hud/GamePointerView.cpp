#include "ui/hud/GamePointerView.h"

#include "data/catalogue/ConstantsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "state/money/MaxMoney.h"
#include "state/outside/Ads.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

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

bool DoesVideoWait() {
    const std::string& placement = ConstantsLoader::Instance().Constants.BankVideoPlacementName;
    return Service<Location>().IsCamp() && !Service<VideoPointerSeen>().wasTouched &&
           Service<IADManager>().ContentHasAvailable(placement);
}

} // namespace

GamePointerView& GamePointerView::Below(Object& target, const std::string& text) {
    Object& object = Service<Templates>().Instantiate("Hud/Pointer", &target, Active::No);
    object.NeedChild("Words/Text").Need<Label>().SetText(text);
    auto& pointer = object.Add<GamePointerView>();
    auto& button = target.Need<Button>();
    pointer.Life() += button.clicked.Connect([&pointer] { pointer.OnTouched(); });
    pointer.Life() += object.Need<Button>().clicked.Connect([&button] { button.clicked(); });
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
    Object& words = Owner().NeedChild("Words");
    Service<Tweens>().Kill(words);
    words.SetScale(1);
    constexpr float reading = 8;
    Tween::Scale(words, 0, 0.3f).With(Ease::InBack).Delay(reading);
}

void GamePointerView::Hide() {
    _sway.Kill();
    Owner().SetActive(false);
}

void PointAtFullPurse(Object& counter, MoneyName money) {
    auto& pointer = GamePointerView::Below(counter, Translate("pointer_purse_full"));
    const auto validate = [&pointer, money] { IsPurseNearlyFull(money) ? pointer.Show() : pointer.Hide(); };
    counter.Life() += Player().Money->OnMoneyChanged.Connect([validate, money](MoneyName changed, int) {
        if (changed == money) validate();
    });
    validate();
}

void PointAtVideo(Object& counter) {
    auto& pointer = GamePointerView::Below(counter, Translate("pointer_video"));
    counter.Life() += pointer.clicked.Connect([] { Service<VideoPointerSeen>().wasTouched = true; });
    counter.Life() += Service<IADManager>().IsRewardedVideoAvailable().Subscribe(
        [&pointer](bool) { DoesVideoWait() ? pointer.Show() : pointer.Hide(); });
}

} // namespace Purrfold
