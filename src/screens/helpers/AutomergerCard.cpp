/*
 * Runs the card of one helper type through its three faces: locked, paused and active. While
 * _automerger is null the type is locked; buying it sets the pointer, and from then on the card
 * follows that helper's events. Buttons change the helper through its manager, and the faces
 * change when its events come back, so taps on start and stop don't touch the view. UpdateView
 * fills in the texts and figure, and ActivateStatus then fades from one face to the other.
 */
#include "screens/helpers/AutomergerCard.h"

#include "agents/WorldAgents.h"
#include "agents/view/UnitsView.h"
#include "board/rewards/StuffGivers.h"
#include "board/view/BoardView.h"
#include "board/view/WorldZoomDrag.h"
#include "data/texts/TranslateManager.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "framework/observe/Subscriptions.h"
#include "screens/helpers/AutomergerViews.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

namespace {

struct Face {
    const char *name, *background;
};
// Indexed by Status, so the order here must stay that of its values. The names are those of the
// child objects.
constexpr Face faces[]{
    {"Paused", "ui_card_common"}, {"Active", "ui_card_uncommon"}, {"Locked", "ui_card_rare"}};

// Stands in for the level of a helper that the player doesn't have yet. Null when the model has no
// levels.
const AutomergerLevelSettings* FirstLevel(const AutomergerTypeSettings& type) {
    const auto* levels = Service<IAutomergerLevelSettingsProvider>().GetSettingsByModel(type.LevelingModel);
    return levels && !levels->empty() ? levels->front() : nullptr;
}

} // namespace

// A null automerger means that the type is still locked. The type is kept by address and must
// outlive the card.
void AutomergerCard::Init(const AutomergerTypeSettings& type, std::shared_ptr<AutomergerState> automerger) {
    _type = &type;
    _automerger = std::move(automerger);
    const auto on = [this](const char* path, void (AutomergerCard::*action)()) {
        Life() +=
            Owner().NeedChild(path).Need<Button>().clicked.Connect([this, action] { (this->*action)(); });
    };
    on("Locked/Buy", &AutomergerCard::OnClickBuy);
    on("Paused/Start", &AutomergerCard::OnClickStart);
    on("Active/Follow", &AutomergerCard::OnClickFollow);
    // The buttons are connected here even for a locked type. They read _automerger when tapped,
    // not now, so they work after a purchase without being connected again.
    Life() += Owner().NeedChild("Active/Stop").Need<Button>().clicked.Connect([this] {
        AutomergerManager::Find()->DeactivateAutomerger(*_automerger);
    });
    for (const char* settings : {"Paused/Settings", "Active/Settings"})
        Life() += Owner().NeedChild(settings).Need<Button>().clicked.Connect(
            [this] { settingsAsked(_automerger); });
    if (_automerger) Follow();
    Subscribe(Player(), *this, PlayerJState::CatPowerLevelProperty, [this](ISubscription&) {
        // Cat power matters just for the lock, so a helper that is already owned ignores it.
        if (_automerger) return;
        // A question about the price may still be open. With 10 needed, the step from 9 to 10
        // makes it pointless, and dropping the task keeps the player from paying for what is now
        // free.
        if (Player().CatPower() >= _type->UnlockCatPower) _asking.Disconnect(); // it costs nothing any more
        ShowLocked();
    });
    UpdateView(!_automerger                                        ? Status::LOCKED
               : _automerger->Status() == AutomergerStatus::ACTIVE ? Status::ACTIVE
                                                                   : Status::PAUSED);
    if (!_automerger) ShowLockedAnimation();
}

// Needs _automerger to be set, and is meant to run once for a card: from Init for an owned helper,
// or after the purchase.
void AutomergerCard::Follow() {
    _following += _automerger->StatusChangedEvent.Connect([this](AutomergerStatus status) {
        UpdateView(status == AutomergerStatus::ACTIVE ? Status::ACTIVE : Status::PAUSED);
    });
    _following += _automerger->UpgradeEvent.Connect(
        [this](AutomergerState& state) { UpdateView(state.IsSleeping() ? Status::PAUSED : Status::ACTIVE); });
    _following += _automerger->ExperienceChangedEvent.Connect([this](int) { ShowExperience(); });
}

void AutomergerCard::ShowExperience() {
    // Both faces get the text, so the hidden one is right when it fades in.
    for (const char* face : {"Paused", "Active"})
        SetText(Owner().NeedChild(face), "Experience", PrintExperience(*_automerger));
}

void AutomergerCard::UpdateView(Status status) {
    auto& texts = Service<ITranslateManager>();
    // An owned helper shows its present level, a locked one the first.
    const AutomergerLevelSettings* level = _automerger ? _automerger->GetLevelData() : FirstLevel(*_type);
    const auto* view =
        level ? Service<IAutomergerViewSettingsProvider>().GetSetting(level->AnimKey) : nullptr;
    if (view) {
        SetText("Name", texts.Get(view->Label));
        ShowAutomerger(Owner().NeedChild("Figure"), *view);
    }
    if (status == Status::LOCKED) {
        ShowLocked();
    } else {
        // The locked face has no level or experience, so this branch relies on a helper being
        // there.
        SetText(Owner().NeedChild(faces[std::size_t(status)].name), "Level", PrintLevel(level->Level));
        ShowExperience();
        SetText("Paused/Start/Text", texts.Get("auto_merger_window_start_button_text") + " <sprite=0>");
    }
    ActivateStatus(status);
}

// Free once the cat power is there; before that for a price.
void AutomergerCard::ShowLocked() {
    auto& texts = Service<ITranslateManager>();
    // With 20 needed, a power of 15 shows the price and the note on when it becomes free; at 20
    // both give way to the plain unlock text. A cost that can't be printed counts as no sale, too.
    const bool isForSale =
        Player().CatPower() < _type->UnlockCatPower && StuffViewer::IsPrintable(_type->UnlockCost);
    Object& unlocksAt = Owner().NeedChild("Locked/UnlocksAt");
    unlocksAt.SetActive(isForSale);
    unlocksAt.Need<Label>().SetText(texts.Get("auto_merger_window_type_unlocks_at") + " <sprite=0>" +
                                    std::to_string(_type->UnlockCatPower));
    SetText("Locked/Buy/Text", isForSale ? StuffViewer::PrintMoney(_type->UnlockCost) : texts.Get("unlock"));
}

void AutomergerCard::ActivateStatus(Status status) {
    constexpr float out = 0.3f, in = 0.5f;
    // True for the first call alone, which sets the face at once; later calls fade.
    const bool isFirst = std::exchange(_isFirstView, false);
    for (std::size_t i = 0; i < std::size(faces); ++i) {
        Object& face = Owner().NeedChild(faces[i].name);
        auto& group = face.Need<AlphaGroup>();
        // A fade still running from an earlier change could otherwise end later and switch off the
        // face that is now wanted.
        Service<Tweens>().Kill(group);
        // No face takes taps while it fades. The wanted one gets them back when it is fully there.
        group.SetInteractable(false);
        if (i == std::size_t(status)) {
            face.SetActive(true);
            group.SetAlpha(isFirst ? 1 : 0);
            Tween::Fade(group, 1, isFirst ? 0 : in).OnComplete([&group] { group.SetInteractable(true); });
        } else if (isFirst) {
            face.SetActive(false);
        } else {
            // The face stays active until it is invisible, or it would vanish at once.
            Tween::Fade(group, 0, out).OnComplete([&face] { face.SetActive(false); });
        }
    }
    auto& background = Need<Image>();
    Image& arriving = Owner().NeedChild("NextBackground").Need<Image>();
    const char* sprite = faces[std::size_t(status)].background;
    // The new background fades in on a second image above the old one. When it is opaque, the
    // sprite moves to the real background and the second image turns invisible again, ready for
    // the next change.
    Service<Tweens>().Kill(arriving);
    if (isFirst) return background.SetSprite(sprite);
    arriving.SetSprite(sprite);
    arriving.SetAlpha(0);
    Tween::Fade(arriving, 1, in).OnComplete([&background, &arriving, sprite] {
        background.SetSprite(sprite);
        arriving.SetAlpha(0);
    });
}

// ---- Buttons

void AutomergerCard::OnClickBuy() {
    if (!_automerger) _asking = Spawn(AskAndBuy()); // else a second tap while the locks still fly
}

Task<> AutomergerCard::AskAndBuy() {
    // Power and price are fixed before the question, so the price that is asked is the one that is
    // charged, even if the power changes meanwhile. An empty list stands for free.
    const int catPower = Player().CatPower();
    const MoneyList price = catPower < _type->UnlockCatPower ? FixPrice(_type->UnlockCost) : MoneyList();
    if (!co_await AgreesToGems(price, Owner().NeedChild("Name").Need<Label>().Text())) co_return;
    // Handed to Buy as the thing sold. It reports whether a helper was really made, and it sets
    // _automerger, which the lines after the sale need.
    const auto unlock = [this] {
        _automerger = AutomergerManager::Find()->AddAutomerger(*_type, AutomergerStatus::SLEEP,
                                                               WorldCats::Find()->GetRandomPosition());
        return _automerger != nullptr;
    };
    if (Buy({price, "automerger_open", unlock}) != SaleAnswer::Sold) co_return;
    Follow();
    ShowLockBreakAnimation();
    // The face changes half a second later, so that the locks are seen flying off first. Until
    // then the buy button is still there, which is why OnClickBuy checks for a helper.
    Life() += Service<Scheduler>().After(RealSeconds{0.5}, [this] { UpdateView(Status::PAUSED); });
    Service<IGameLogging>().OnNewAutomergerLearned(_type->TypeName, catPower, GetGemsCost(price));
}

void AutomergerCard::OnClickStart() {
    // A helper needs at least one carrot to start. The card doesn't change its face here; that
    // comes with the status event.
    if (Player().Money->GetMoneyValue(MoneyName::CARROTS) > 0)
        AutomergerManager::Find()->ActivateAutomerger(*_automerger);
    else
        ShowNoMoney(MoneyName::CARROTS);
}

void AutomergerCard::OnClickFollow() {
    Scene& scene = Service<Stage>().Current();
    auto* units = scene.FindComponent<UnitsView>();
    auto* board = scene.FindComponent<BoardView>();
    // Without a figure or a board in this scene the camera stays where it is, but followed is
    // still called.
    if (UnitFigure* figure = units ? units->Find(_automerger->ID) : nullptr; figure && board)
        board->Camera().FollowObject(figure->Owner());
    followed();
}

// ---- Three locks are juggled behind what is still locked

void AutomergerCard::ShowLockedAnimation() {
    constexpr int lockNumber = 3;
    // One round takes 6 seconds: 3 over the arc from left to right, 3 straight back. On the way
    // out a lock grows to 1.5 and shrinks to 1 again, as if it came nearer; on the way back it
    // goes down to 0.5 and up to 1, as if it passed behind.
    constexpr float duration = 6, height = 60, width = 100, curviness = 35, half = duration / 2;
    Object& locks = Owner().NeedChild("Locks");
    for (int i = 0; i < lockNumber; ++i) {
        Object& lock = Service<Templates>().Instantiate("Helpers/Lock", &locks);
        _locks.push_back(&lock);
        lock.SetPosition({-width, 0});
        Sequence juggling(lock);
        juggling
            .Insert(0, Tween::Path(lock,
                                   {{-width, curviness},
                                    {-curviness, height},
                                    {0, height},
                                    {curviness, height},
                                    {width, curviness},
                                    {width, 0}},
                                   half)
                           .With(Ease::InOutQuad))
            .Insert(0, Tween::Rotate(lock, -30, half).With(Ease::InOutQuad))
            .Insert(0, Tween::Scale(lock, 1.5f, half / 2).With(Ease::InOutQuad))
            .Insert(half / 2, Tween::Scale(lock, 1, half / 2).With(Ease::InOutQuad))
            .Insert(half, Tween::Move(lock, {-width, 0}, half).With(Ease::InOutQuad))
            .Insert(half, Tween::Rotate(lock, 30, half).With(Ease::InOutQuad))
            .Insert(half, Tween::Scale(lock, 0.5f, half / 2).With(Ease::InOutQuad))
            .Insert(half * 1.5f, Tween::Scale(lock, 1, half / 2).With(Ease::InOutQuad));
        // The delays are 0, -2 and -4 seconds, so the second and third lock start that far into
        // the round.
        juggling.Delay(-duration / lockNumber * float(i)).Loops(Endless); // spread over the circle
    }
}

void AutomergerCard::ShowLockBreakAnimation() {
    // Emptying the list first leaves no pointers to locks that are about to be destroyed, and a
    // second call finds nothing to do.
    for (Object* lock : std::exchange(_locks, {})) {
        // The endless juggling must stop first, or it would pull against the jump.
        Service<Tweens>().Kill(*lock);
        const Vec2 place = lock->Position();
        // Scaling the place sends each lock outwards from the middle: one at (100, 0) lands at
        // (210, 0), one at (0, 60) at (0, 150).
        Tween::Jump(*lock, {place.x * 2.1f, place.y * 2.5f}, 1, 1, 1).OnComplete([lock] { lock->Destroy(); });
    }
}

} // namespace Purrfold
