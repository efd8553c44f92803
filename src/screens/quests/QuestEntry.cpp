/*
 * Keeps one card of the quest list in step with its quest, from picture and count to the flag that
 * folds out on progress. Show binds a quest and either draws it at once or lets Change dissolve
 * the old picture first. Signals from WorldQuests then lead to UpdateCount, which goes back to
 * Draw when another aim is shown or more aims are reached. The card remembers the aim, count and
 * reached aims it last showed, and tells real progress from a mere redraw by them.
 */
#include "screens/quests/QuestEntry.h"

#include "board/view/BoardEffects.h"
#include "data/catalogue/QuestData.h"
#include "data/texts/TranslateManager.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"
#include "quests/AimCounting.h"
#include "quests/QuestStars.h"
#include "quests/WorldQuests.h"
#include "screens/quests/DissolvingPicture.h"
#include "screens/quests/QuestInfoWindow.h"
#include "state/outside/GameSounds.h"
#include "state/outside/Location.h"
#include "ui/widgets/QuestHelper.h"

namespace Purrfold {

namespace {
constexpr float flagSeconds = 2;

int CountReached(const QuestState& quest) {
    return int(std::ranges::count(quest.Aims, QuestAimStatus::FINISHED, &QuestAimState::Status));
}
} // namespace

std::string QuestEntry::CountText(int count, int target) {
    // Capped at the target: 12 of 10 reads "10/10".
    return std::to_string(std::min(count, target)) + "/" + std::to_string(target);
}

void QuestEntry::OnCreated() {
    Owner().NeedChild("Flag").SetActive(false);
    Life() += Need<Button>().clicked.Connect([this] { OpenInfo(); });
    auto& quests = WorldQuests::Instance();
    Life() += quests.aimAdvanced.Connect([this](const QuestPointer& quest, const QuestAimState&) {
        if (quest == _quest) UpdateCount();
    });
    Life() += quests.finished.Connect([this](const QuestPointer& quest) {
        if (quest != _quest) return;
        // Played here and not in Finish, because Draw also calls Finish for a quest that was
        // already over.
        Service<GameSounds>().Play(GameSound::QuestComplete);
        Finish();
    });
    Owner().SetScale(0);
    Tween::Scale(Owner(), 1, 0.45f).With(Ease::OutBack);
}

void QuestEntry::Show(const QuestPointer& quest) {
    // The list calls this for its cards at every refresh, so a card that keeps its quest must not
    // be drawn or animated anew.
    if (quest == _quest) return;
    _quest = quest;
    auto& helper = Need<QuestHelper>();
    helper.name = quest->Name;
    helper.tapCounter = quest->Name + "_counter";
    const Sprite* old = Owner().NeedChild("Plate/Picture").Need<Image>().Shown();
    // Without an old picture, or with the same one, there is nothing to dissolve.
    const bool isOther = old && old->name != AimCounting::ShownAim(*quest).Proto->Image.Name();
    if (isOther && HasRichEffects()) return Change();
    Draw();
}

// The old picture dissolves while its count slides away; then the next ones come in the same way.
void QuestEntry::Change() {
    constexpr float dissolveSeconds = 2, slideSeconds = 1.5f, away = -160;
    auto& picture = Owner().NeedChild("Plate/Picture").Need<DissolvingPicture>();
    auto& count = Area::Of(Owner().NeedChild("Plate/Count"));
    // Only the height is kept. The count's resting place is at x = 0, so a change that breaks into
    // an earlier slide still ends there.
    const float height = count.AnchoredPosition().y;
    // Few specks are missing for most of the time, so that the card is hardly ever empty.
    const auto dissolve = [&picture](float to, Ease ease) {
        return Tween::To<float>(
                   picture, [&picture] { return picture.DissolveAmount(); },
                   [&picture](float amount) { picture.SetDissolveAmount(amount); }, to, dissolveSeconds)
            .With(ease);
    };
    _change.Kill();
    // Until the swap UpdateCount does nothing, or the new quest's numbers would appear under the
    // old picture.
    _isLeaving = true;
    Owner().NeedChild("Plate/Check").SetActive(false);
    FoldFlag();
    const Sequence change(*this);
    // The slide runs beside the dissolve: 2 seconds out, the swap, then 2 seconds in.
    change.Append(dissolve(DissolvingPicture::Gone, Ease::InCubic))
        .Join(Tween::MoveAnchored(count, {away, height}, slideSeconds).With(Ease::InBack))
        .Call([this] {
            // Cleared before Draw, which fills the count through UpdateCount.
            _isLeaving = false;
            Draw();
        })
        .Append(dissolve(0, Ease::OutCubic))
        .Join(Tween::MoveAnchored(count, {0, height}, slideSeconds).With(Ease::OutBack));
    _change = change;
}

void QuestEntry::MoveTo(int place) {
    Area& area = Area::Of(Owner());
    // Places count downwards from 0 and the position is the card's middle: place 2 with a card 100
    // high gives -204 - 50 = -254.
    const Vec2 to{area.AnchoredPosition().x, -float(place) * Height - area.Size().y / 2};
    // The place is -1 until the first call, so a new card jumps to its place and later ones slide.
    if (std::exchange(_place, place) < 0)
        area.SetAnchoredPosition(to);
    else
        Tween::MoveAnchored(area, to, 0.4f).With(Ease::InOutQuad);
}

void QuestEntry::Leave() {
    // Taps and the hand are shut off first, because the card lives on until it has shrunk.
    Need<Button>().SetInteractable(false);
    Need<QuestHelper>().SetEnabled(false);
    Tween::Scale(Owner(), 0, 0.3f).With(Ease::InBack).OnComplete([this] { Owner().Destroy(); });
}

void QuestEntry::Draw() {
    _shownAim = &AimCounting::ShownAim(*_quest);
    const QuestAim& aim = *_shownAim->Proto;
    if (aim.Image) Owner().NeedChild("Plate/Picture").Need<Image>().SetSprite(aim.Image.Name());
    const int stars = StarsFor(*_quest->Proto);
    Owner().NeedChild("Plate/Crown").SetActive(stars > 0);
    // The crown alone means one star; a number is written from two on.
    SetText("Plate/Crown/Text", stars > 1 ? std::to_string(stars) : "");
    ShowSteps();
    // Has to be set, like the shown aim, before UpdateCount: it compares both and would call Draw
    // again without end.
    _reached = CountReached(*_quest);
    // Zero tells UpdateCount that this is a first showing, so the count appears without a flag or
    // a jolt.
    _count = 0;
    FoldFlag();
    UpdateCount();
    if (_quest->Status == QuestStatus::FINISHED) Finish();
}

// One dot for each aim, where there are several.
void QuestEntry::ShowSteps() {
    Object& steps = Owner().NeedChild("Plate/Steps");
    steps.DestroyChildren();
    if (_quest->Aims.size() < 2) return;
    for (const auto& aim : _quest->Aims)
        if (aim->Status == QuestAimStatus::FINISHED)
            Service<Templates>().Instantiate("Quests/DotReached", &steps);
        else
            Service<Templates>().Instantiate("Quests/Dot", &steps);
}

void QuestEntry::UpdateCount() {
    if (_isLeaving) return;
    const QuestAimState& aim = AimCounting::ShownAim(*_quest);
    // The aim is compared by address, so another aim counts as new even if it reads the same.
    if (const int reached = CountReached(*_quest); &aim != _shownAim || reached != _reached) {
        Draw();
        // A finished quest has its own flag from Finish, which this one would overwrite.
        if (_quest->Status == QuestStatus::ACTIVE)
            ShowFlag("<sprite=0> " + CountText(reached, int(_quest->Aims.size())));
        // Draw has already been through the rest of this method.
        return;
    }
    const int count = AimCounting::GetCount(aim), target = AimCounting::GetTarget(aim),
              before = std::exchange(_count, count);
    const bool isReached = count >= target;
    auto& label = Owner().NeedChild("Plate/Count").Need<Label>();
    label.SetText(CountText(count, target));
    label.SetColor(isReached ? Color::FromBytes(190, 255, 150) : Color{});
    Owner().NeedChild("Plate/Check").SetActive(_quest->Status == QuestStatus::FINISHED);
    // Going from 3 to 4 of 10 jolts the picture and shows "4/10". A first count, a fall or a
    // reached target changes only what is written above.
    if (before == 0 || count <= before || isReached) return;
    Tween::PunchScale(Settled(Owner().NeedChild("Plate/Picture")), {0.2f, 0.2f}, 0.5f, 4, 0.6f);
    ShowFlag(CountText(count, target));
}

void QuestEntry::Finish() {
    Owner().NeedChild("Plate/Check").SetActive(true);
    Owner().NeedChild("Plate/Steps").DestroyChildren();
    ShowFlag(Service<ITranslateManager>().Get("ms_quest_complete"));
}

void QuestEntry::ShowFlag(const std::string& text) {
    Object& flag = Owner().NeedChild("Flag");
    SetText(flag, "Text", text);
    // A flag that is already out keeps its width and just changes its words; a folded one opens
    // from zero width.
    if (!flag.IsSelfActive()) {
        flag.SetActive(true);
        flag.SetScale({0, 1});
    }
    // Stops a fold that is under way, which would otherwise work against the opening and hide the
    // flag at its end.
    Service<Tweens>().Kill(flag);
    Tween::Scale(flag, 1, 0.35f).With(Ease::OutBack);
    _folding = Service<Scheduler>().After(GameSeconds{flagSeconds}, [this] {
        // The status is read when the time is up, so a quest finished meanwhile keeps its flag
        // out.
        if (_quest->Status != QuestStatus::FINISHED) FoldFlag();
    });
}

void QuestEntry::FoldFlag() {
    Object& flag = Owner().NeedChild("Flag");
    if (!flag.IsSelfActive()) return;
    Service<Tweens>().Kill(flag);
    Tween::Scale(flag, {0, 1}, 0.25f).With(Ease::InQuad).OnComplete([&flag] { flag.SetActive(false); });
}

void QuestEntry::OpenInfo() {
    auto& windows = Service<IWindowManager>();
    const char* id = Service<Location>().IsEvent() ? QuestInfoWindow::EventId : QuestInfoWindow::Id;
    // While the window exists a further tap neither opens another nor counts for the aim below.
    if (windows.GetWindow(id)) return;
    // The card's position is where the window flies out from.
    windows.ShowWindow(id, QuestInfoWindow::Args{_quest, Owner().WorldPosition()}, {});
    WorldQuests::Instance().ProgressAim("quest_info", {_quest->Name});
}

} // namespace Purrfold
