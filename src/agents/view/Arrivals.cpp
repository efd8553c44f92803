/*
 * Brings newly arrived cats in through a portal. OnUpdate waits for names in the queue of the
 * cats, for the last portal to be gone and for all windows to be closed; TakeCats then turns the
 * names into ids, and OpenPortal hides those cats and schedules a StepOut for each. Cats are
 * passed on as ids and looked up again, since one may be gone before its turn.
 */
#include "agents/view/Arrivals.h"

#include "agents/WorldAgents.h"
#include "board/World.h"
#include "board/view/BoardSpace.h"
#include "board/view/BoardView.h"
#include "board/view/WorldZoomDrag.h"
#include "data/catalogue/LevelData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "engine/draw/ParticleView.h"
#include "engine/motion/Tween.h"
#include "engine/sound/Sounds.h"
#include "engine/templates/Templates.h"
#include "framework/windows/WindowManager.h"

#include <ranges>

namespace Purrfold {

void Arrivals::OnUpdate() {
    // Names that come in while a portal stands stay in the queue for the next one.
    if (_agents.cats.CatsToShowPortalEffect.empty() || _portal) return;
    const auto* windows = GameContext::Current().Find<IWindowManager>();
    if (windows && !windows->GetWindows().empty()) return;
    if (auto cats = TakeCats(); !cats.empty()) OpenPortal(std::move(cats));
}

// Each name brings one cat, the one that came last; the others of that name were here before.
std::vector<std::int64_t> Arrivals::TakeCats() {
    // The queue is emptied at once, so a name without a visible cat is dropped and not tried
    // again.
    std::vector<std::string> names = std::exchange(_agents.cats.CatsToShowPortalEffect, {});
    std::vector<std::int64_t> cats;
    for (const auto& cat : std::views::reverse(_agents.cats.All())) {
        const auto name = std::ranges::find(names, cat->state->Name);
        if (name == names.end() || cat->isHidden) continue;
        names.erase(name);
        // The walk goes from the last cat to the first; inserting at the front restores their
        // order.
        cats.insert(cats.begin(), cat->Id());
    }
    if (cats.empty()) LogError("InstantiateCatMergePortalEffect no cats found");
    return cats;
}

void Arrivals::OpenPortal(std::vector<std::int64_t> ids) {
    const CellCoords center = _agents.world.levelData.Center, place{center.X - 1, center.Y};
    for (const std::int64_t id : ids)
        if (Cat* cat = _agents.cats.Find(id)) {
            cat->SetPlace(_agents.cats.GetCellPosition(place, 1));
            cat->isHidden = true;
        }
    _board.Camera().MoveCamera(center);
    Object& portal = Service<Templates>().Instantiate("Agents/Portal", &Owner());
    portal.SetPosition(PlaceOf(place));
    portal.SetScale(0);
    _portal = portal;
    constexpr float opening = 0.5f, first = 1.8f, between = 0.8f;
    // Two cats step out at 1.8 and 2.6 seconds; the portal begins to close at 3.4 and is destroyed
    // at 4.1.
    const float last = first + between * float(ids.size());
    Sequence show(portal);
    show.Insert(opening, Tween::Scale(portal, 1, 1.6f).With(Ease::OutElastic));
    for (std::size_t i = 0; i < ids.size(); ++i)
        show.CallAt(first + between * float(i), [this, id = ids[i]] { StepOut(id); });
    show.Insert(last, Tween::Scale(portal, 0, 0.7f).With(Ease::InBack));
    show.CallAt(last + 0.7f, [&portal] { portal.Destroy(); });
}

void Arrivals::StepOut(std::int64_t id) {
    Cat* cat = _agents.cats.Find(id);
    if (!cat) return;
    cat->isHidden = false;
    // The cat was moved while hidden, so its behavior starts afresh from the portal.
    cat->behavior.Reset(*cat);
    Service<Sounds>().Play("meow_1", {.volume = 0.7f, .minPitch = 0.9f, .maxPitch = 1.2f});
    _board.Effects().Burst("merge", FromSaved(cat->Place().x, cat->Place().y));
    if (cat->state->IsGuest)
        _agents.cats.Alert(
            TextTemplate::Tpl(Translate("cat_from_home"), {{"name", Translate(cat->state->Nick)}}));
}

} // namespace Purrfold
