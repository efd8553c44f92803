/*
 * Gives the cats, enemies and automergers of the board their figures and keeps these in step with
 * them. `OnCreated` makes figures for those already there and then listens for who comes and goes;
 * `OnUpdate` moves the figures and hands them pace, load, speech and merge highlights. Touches
 * come in through `PickObject`, which names the figure meant, and the touch component on that
 * figure answers. Dragging a cat writes only to its `held` place, which the figure then follows,
 * and letting go sets the cat down and tries a merge.
 */
#include "agents/view/UnitsView.h"

#include "agents/WorldAgents.h"
#include "agents/view/Arrivals.h"
#include "agents/view/CatGathering.h"
#include "agents/view/HouseSigns.h"
#include "board/World.h"
#include "board/view/BoardEffects.h"
#include "board/view/BoardSpace.h"
#include "board/view/BoardView.h"
#include "board/view/WorldZoomDrag.h"
#include "data/catalogue/CatCoats.h"
#include "engine/draw/SkeletonView.h"
#include "engine/draw/SpriteView.h"
#include "engine/draw/WorldCamera.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Sounds.h"
#include "engine/templates/Templates.h"
#include "engine/time/Clocks.h"
#include "level/view/BoardScene.h"

namespace Purrfold {

namespace {

// Who stands where another one stands makes room for it.
Vec2 MakeRoom(const Cat& cat, const std::vector<std::unique_ptr<Cat>>& cats) {
    // Works on the places of the cats, not on their figures, so a push doesn't feed back into the
    // next frame. Walking and held cats are neither moved nor avoided.
    constexpr float room = 0.55f, most = 0.4f;
    Vec2 aside;
    if (cat.isWalking || cat.held) return aside;
    for (const auto& other : cats) {
        const Vec2 way = cat.Place() - other->Place();
        // The box test spares most pairs the square root, and the cat itself is skipped here as
        // well.
        if (std::abs(way.x) >= room || std::abs(way.y) >= room || other.get() == &cat) continue;
        if (other->isWalking || other->isHidden || other->held) continue;
        const float distance = way.Length();
        if (distance >= room) continue;
        const Vec2 direction =
            distance > 0.01f ? way / distance : Vec2{cat.Id() < other->Id() ? -1.f : 1.f, 0};
        // Each of the two gives way by half of what is missing: 0.25 apart in a row, both move
        // 0.15 and end 0.55 apart. On the very same spot there is no direction, so the smaller id
        // goes left and the other right.
        aside += Vec2{direction.x, -direction.y * 0.6f} * ((room - distance) / 2); // rows count downwards
    }
    const float length = aside.Length();
    // Among many neighbours the pushes add up; the cap keeps a figure near the place where its cat
    // really is.
    return length > most ? aside * (most / length) : aside;
}

// Legs go as fast as the ground passes below them.
float PaceOf(const Cat& cat) {
    constexpr float usual = 1.5f, slowest = 0.7f, fastest = 2.4f; // cells a second; times
    // A speed of 3 gives pace 2, a speed of 6 is cut from 4 to 2.4. Hurry comes after the limits,
    // so it can reach 3.84.
    const float pace = cat.isWalking ? cat.run.speed / usual : 1;
    return std::clamp(pace, slowest, fastest) * (cat.hurriesFor > 0 ? 1.6f : 1.f);
}

// Of what happens out of sight nothing is heard.
void PlayThere(const char* sound, Vec2 place, float volume, float pitch) {
    const WorldCamera* camera = Service<WorldView>().MainCamera();
    if (!camera || !camera->VisibleArea().Contains(place)) return;
    // The pitch varies by 7 percent either way, so that repeated sounds don't seem mechanical.
    Service<Sounds>().Play(sound, {.volume = volume, .minPitch = pitch * 0.93f, .maxPitch = pitch * 1.07f});
}

} // namespace

void UnitsView::OnCreated() {
    // Those who are there from the start get no `Appear` and no burst; these are for arrivals
    // only.
    for (const auto& cat : _agents.cats.All())
        AddCat(*cat);
    for (const auto& enemy : _agents.enemies.All())
        AddEnemy(*enemy);
    for (const auto& automerger : _agents.automergers.All())
        AddAutomerger(*automerger);
    Life() += _agents.cats.CatAdded.Connect([this](Cat& cat, WithEffect effect) {
        UnitFigure* figure = AddCat(cat);
        if (!figure) return;
        figure->Appear();
        if (effect == WithEffect::No || !HasRichEffects()) return;
        ParticleView& burst = _board.Effects().Burst("merge", figure->Owner().Position());
        // A colour with no alpha means that the catalogue sets none, and the burst keeps its own.
        if (cat.data.MergeEffectColor.a > 0) burst.SetColors(cat.data.MergeEffectColor, {1, 1, 1, 1});
    });
    Life() += _agents.cats.CatRemoved.Connect([this](Cat& cat) {
        // The selection lets go of the cat before its figure is destroyed.
        _board.GetWorld().selection.Clear(cat.state);
        Remove(cat.Id(), 0);
    });
    Life() += _agents.enemies.EnemyAdded.Connect([this](Enemy& enemy) {
        if (UnitFigure* figure = AddEnemy(enemy)) figure->Appear();
    });
    Life() += _agents.enemies.EnemyRemoved.Connect([this](Enemy& enemy) {
        if (UnitFigure* figure = Find(enemy.Id())) {
            // The place is taken from the figure, so it must be read before `Remove`.
            const Vec2 place = figure->Owner().Position() + Vec2{0, 0.2f};
            _board.Effects().Burst("smoke", place);
            PlayThere("drop", place, 0.7f, 0.7f);
        }
        Remove(enemy.Id(), 0.4f);
    });
    Life() +=
        _agents.automergers.AutomergerAdded.Connect([this](Automerger& added) { AddAutomerger(added); });
    Life() +=
        _agents.automergers.AutomergerRemoved.Connect([this](Automerger& gone) { Remove(gone.Id(), 0); });
    Life() += Service<Pointers>().AddPicker(*this, 1);
}

UnitFigure* UnitsView::Find(std::int64_t id) const {
    const auto found = _figures.find(id);
    return found == _figures.end() ? nullptr : found->second;
}

UnitFigure* UnitsView::Add(Unit& unit, std::int64_t id, const std::string& look,
                           const std::string& skeleton) {
    // A missing template costs only the figure: the unit lives on unseen, and callers must expect
    // null.
    if (!Service<Templates>().Exists(look)) {
        LogError("[UnitsView] there is no template " + look);
        return nullptr;
    }
    auto& figure = Service<Templates>().Make<UnitFigure>(look, &Owner());
    // The skeleton comes before `Show`, which sets the time and the flip and listens to the
    // player.
    if (!skeleton.empty()) figure.Need<SkeletonView>().SetSkeleton(skeleton);
    figure.Show(unit);
    // Cats, enemies and automergers share this map, so an id must be unique among all three; a
    // second unit with the same id would take the entry of the first.
    return _figures[id] = &figure;
}

UnitFigure* UnitsView::AddCat(Cat& cat) {
    UnitFigure* figure = Add(cat, cat.Id(), "Cats/Cat", CoatOf(cat.data, cat.Id()));
    if (!figure) return nullptr;
    // Level 1 gives 0.83, level 10 gives 1.55.
    figure->SetSize(0.75f + 0.08f * float(cat.data.Level));
    figure->Owner().Add<CatTouch>().SetCat(cat, _board);
    // The connection belongs to the figure and ends with it, as the cat is held by reference.
    figure->Life() += cat.Shot.Connect([this, &cat](Vec2 target, float seconds) {
        Throw(FromSaved(cat.Place().x, cat.Place().y) + Vec2{0, 0.2f}, FromSaved(target.x, target.y),
              seconds);
    });
    return figure;
}

UnitFigure* UnitsView::AddEnemy(Enemy& enemy) {
    UnitFigure* figure = Add(enemy, enemy.Id(), "Enemies/" + enemy.state->Name);
    if (!figure) return nullptr;
    figure->Owner().Add<EnemyTouch>();
    // At least 1, so that the division holds when the table has no health; 3 lives of 4 fill the
    // bar to 0.75.
    figure->Life() += enemy.Hurt.Connect([figure, most = float(std::max(1, enemy.data.HealthPower))](
                                             int lives) { figure->ShowLives(float(lives) / most); });
    figure->Life() += enemy.Bites.Connect([this](ItemId item) {
        if (ItemMotion* motion = _board.MotionOf(item)) motion->Shake();
    });
    return figure;
}

UnitFigure* UnitsView::AddAutomerger(Automerger& automerger) {
    const AutomergerViewSettings* view = automerger.state->GetViewData();
    if (!view) return nullptr;
    // Noted before the template is looked for: if that one is missing, `OnUpdate` sees no
    // difference and doesn't try again each frame.
    _looks[automerger.Id()] = view->AnimKey;
    UnitFigure* figure = Add(automerger, automerger.Id(), "Automergers/" + view->AnimKey);
    if (!figure) return nullptr;
    constexpr float unit = 100; // pixels, as the table has them
    // A radius of 50 in the table becomes 0.5 in the world.
    figure->SetTapArea(view->ColliderYPos / unit, view->ColliderRadius / unit);
    figure->Owner().Add<AutomergerTouch>().SetAutomerger(automerger.state, _board);
    return figure;
}

void UnitsView::Remove(std::int64_t id, float farewell) {
    UnitFigure* figure = Find(id);
    if (!figure) return;
    // Out of the map first: during its farewell the figure is no longer moved, picked or found,
    // and the id is free again.
    _figures.erase(id);
    if (const auto light = _highlights.find(id); light != _highlights.end()) {
        if (light->second.second) light->second.second->Destroy();
        _highlights.erase(light);
    }
    Object& object = figure->Owner();
    if (farewell <= 0) return object.Destroy();
    Sequence(object).Append(Tween::Scale(object, 0, farewell).With(Ease::InQuad)).Call([&object] {
        object.Destroy();
    });
}

void UnitsView::OnUpdate() {
    const float seconds = Service<Clocks>().GameDelta();
    // The figures move before the loops below, so a new step aside takes effect in the next frame.
    for (const auto& [id, figure] : _figures)
        figure->Follow(seconds);
    for (const auto& cat : _agents.cats.All()) {
        UnitFigure* figure = Find(cat->Id());
        // A hidden cat is passed over with its speech uncounted, so its latest words are shown
        // once it comes out.
        if (!figure || cat->isHidden) continue;
        figure->SetPace(PaceOf(*cat));
        figure->StepAside(MakeRoom(*cat, _agents.cats.All()));
        const auto carried = cat->state->ItemID() != 0 ? cat->state->Item() : nullptr;
        figure->SetCarried(carried ? carried->Name : std::string());
        // The count tells a new speech from the old one, even when the same words are said twice.
        // A cat not yet in the map starts from 0.
        if (std::exchange(_spoken[cat->Id()], cat->Said().count) != cat->Said().count)
            figure->Say(cat->Said().key);
    }
    for (const auto& enemy : _agents.enemies.All())
        if (UnitFigure* figure = Find(enemy->Id())) figure->SetCarried(enemy->Desire());
    for (const auto& automerger : _agents.automergers.All()) {
        HighLightForMerge(*automerger);
        const AutomergerViewSettings* view = automerger->state->GetViewData();
        if (view && _looks[automerger->Id()] != view->AnimKey) { // it has grown
            const UnitFigure* before = Find(automerger->Id());
            // Asked before `Remove`, since the camera can only be compared with a figure that
            // still exists. Afterwards the new figure takes over its place in the camera's eye.
            const bool isFollowed = before && _board.Camera().IsFollowing(before->Owner());
            // This drops the highlight entry too, so the next frame lights the cells anew.
            Remove(automerger->Id(), 0);
            UnitFigure* figure = AddAutomerger(*automerger);
            if (!figure) continue;
            figure->Appear();
            if (isFollowed) _board.Camera().FollowObject(figure->Owner());
        }
    }
}

Object* UnitsView::PickObject(Vec2 framePoint) {
    const WorldCamera* camera = Service<WorldView>().MainCamera();
    if (!camera) return nullptr;
    const Vec2 place = camera->ScreenToWorld(framePoint);
    // What floats above the board goes before all who live on it.
    if (_board.FloatingAt(place)) return nullptr;
    // They walk and sit before the things: whose middle is nearer is meant.
    float nearest = _board.IsThingAt(place) ? Distance(PlaceOf(CellAt(place)), place) : 100;
    UnitFigure* picked = nullptr;
    const auto consider = [&](std::int64_t id) {
        UnitFigure* figure = Find(id);
        if (!figure || !figure->IsAt(place)) return;
        const float distance = Distance(figure->Middle(), place);
        // With a thing below, the figure must be nearer than the middle of that cell: a finger 0.3
        // from the middle picks a cat at 0.2 but not one at 0.4. At equal distance the one
        // considered first wins, so cats go before automergers and these before enemies.
        if (distance >= nearest) return;
        picked = figure;
        nearest = distance;
    };
    for (const auto& cat : _agents.cats.All())
        consider(cat->Id());
    for (const auto& automerger : _agents.automergers.All())
        consider(automerger->Id());
    for (const auto& enemy : _agents.enemies.All())
        consider(enemy->Id());
    return picked ? &picked->Owner() : nullptr;
}

// A ball of yarn.
void UnitsView::Throw(Vec2 from, Vec2 to, float seconds) {
    // The ball is a child of the view and not of the cat, so it lands even if the cat is gone by
    // then.
    Object& ball = Owner().AddChild("Yarn");
    ball.SetPosition(from);
    ball.SetScale(0.34f);
    ball.Add<SpriteView>("yarn_2").SetSorting(SortingLayer("LowerDrag"), 40);
    Tween::Rotate(ball, from.x < to.x ? -540 : 540, seconds);
    // Ring and sound wait for the landing, and the ball destroys itself last, as the steps before
    // it still need the scene around it.
    Sequence(ball).Append(Tween::Jump(ball, to, 0.5f, 1, seconds)).Call([this, &ball, to] {
        _board.Effects().Ring(to, {1, 0.85f, 0.9f, 0.9f}, 0.8f);
        PlayThere("tap", to, 0.35f, 0.75f);
        ball.Destroy();
    });
}

namespace {

// A cell that an automerger is about to clear: warm rays, or a plain frame on a slow device.
void LightUp(Object& tile, CellCoords cell, const AutomergerTypeSettings& type) {
    if (HasRichEffects()) {
        auto& rays = tile.Add<ParticleView>("glow_rays");
        rays.SetSorting(SortingLayer("ItemsClouds"), ItemOrder(cell) - 5);
        const auto faint = [](Color color) { return Color{color.r, color.g, color.b, 0.35f}; }; // they add up
        rays.SetColors(faint(type.EffectColor1), faint(type.EffectColor2));
        return;
    }
    auto& frame = tile.Add<SpriteView>("cell_highlight");
    frame.SetSorting(SortingLayer("TileBorders"), 1);
    frame.SetTint(type.HighlightColor);
    Tween::Scale(tile, 1.08f, 0.5f).With(Ease::InOutSine).Loops(Endless, Loop::Yoyo);
}

// Rays that are in the air shine on for a while.
void PutOut(Object& light) {
    // Plain frames vanish at once, while rays only stop being emitted, and their tiles must live
    // on until the last have faded. The timer belongs to the light and ends with it.
    constexpr RealSeconds fading{4};
    for (Object* tile : light.Children())
        if (auto* rays = tile->Find<ParticleView>())
            rays->StopEmitting();
        else
            tile->SetActive(false);
    light.Life() += Service<Scheduler>().After(fading, [&light] { light.Destroy(); });
}

} // namespace

void UnitsView::HighLightForMerge(const Automerger& automerger) {
    auto& [shown, light] = _highlights[automerger.Id()];
    // Called each frame, but tiles are rebuilt only when the set of cells differs. The first call
    // makes an empty entry, so an automerger with nothing to clear ends here.
    if (shown == automerger.highlighted) return;
    shown = automerger.highlighted;
    if (light) PutOut(*light);
    // The old light now looks after its own end; the entry must forget it, or `Remove` would
    // destroy it a second time.
    light = nullptr;
    if (shown.empty()) return;
    light = &Owner().AddChild("MergeHighlight");
    const AutomergerTypeSettings* type = automerger.state->GetTypeData();
    for (const CellCoords cell : shown) {
        Object& tile = light->AddChild("Tile");
        tile.SetPosition(PlaceOf(cell));
        if (type) LightUp(tile, cell, *type);
    }
}

// ---- The player's finger

void AutomergerTouch::OnPointerClick(const Touch&) {
    Tween::PunchScale(Settled(Owner()), {0.08f, -0.08f}, 0.5f, 4);
    _board->GetWorld().selection.Select(_automerger);
}

void CatTouch::SetCat(Cat& cat, BoardView& board) {
    // Only the id is kept. The cat may be gone between two touches, so the handlers look it up
    // again each time.
    _id = cat.Id();
    _board = &board;
}

void CatTouch::Purr() {
    constexpr const char* voices[]{"meow_1", "meow_2", "meow_3"};
    // The id picks the voice, so a cat keeps its own: 7 leaves 1 and gets the second one.
    Service<Sounds>().Play(voices[_id % 3], {.volume = 0.7f, .minPitch = 0.95f, .maxPitch = 1.1f});
    _board->Effects().Burst("hearts", Owner().Position() + Vec2{0, 0.9f});
}

void CatTouch::OnPointerClick(const Touch&) {
    Purr();
    Tween::PunchScale(Settled(Owner()), {0.08f, -0.08f}, 0.5f, 4);
    // Only a cat that the level of this board counts among its own may be selected.
    if (const Cat* cat =
            _board->GetWorld().levelState.Cats.Contains(_id) ? WorldCats::Find()->Find(_id) : nullptr)
        _board->GetWorld().selection.Select(cat->state);
}

void CatTouch::OnBeginDrag(const Touch& touch) {
    Cat* cat = WorldCats::Find()->Find(_id);
    if (!cat) return;
    _board->Camera().StandStill();
    // Running tweens are finished and not just stopped, so a cat caught while appearing doesn't
    // stay half grown.
    Service<Tweens>().Kill(Owner(), Completing::Yes);
    // By its place, not by its figure, which stands a little below: else it would land there.
    _grip = FromSaved(cat->Place().x, cat->Place().y) -
            Service<WorldView>().MainCamera()->ScreenToWorld(touch.position);
    // From here on the cat counts as held: `OnDrag` acts only when this is set, and neighbours
    // stop making room for it.
    cat->held = cat->Place();
    cat->behavior.Send("Drag");
    Need<UnitFigure>().Lift(true);
    Service<Sounds>().Play("pick", {.volume = 0.6f});
}

void CatTouch::OnDrag(const Touch& touch) {
    Cat* cat = WorldCats::Find()->Find(_id);
    if (!cat || !cat->held) return;
    // The grip keeps the cat as far from the finger as it was when seized. Taken at (2, 1) by a
    // finger at (2.2, 1.5), it stays 0.2 left of it and 0.5 below.
    const Vec2 place = Service<WorldView>().MainCamera()->ScreenToWorld(touch.position) + _grip;
    cat->held = ToSaved(place);
    HighLightCell();
}

void CatTouch::OnEndDrag(const Touch&) {
    if (_highlight) _highlight->Destroy();
    Need<UnitFigure>().Lift(false);
    if (Cat* cat = WorldCats::Find()->Find(_id)) {
        // A quick hand is further than the last frame showed.
        if (const auto place = std::exchange(cat->held, {})) cat->SetPlace(*place);
        // `held` is emptied and the place set before this, so the merge looks for neighbours
        // around the spot where the cat was put.
        GatherAndMerge(*_board, *cat);
    }
    Tween::PunchScale(Settled(Owner()), {0.1f, -0.12f}, 0.4f, 3);
    Service<Sounds>().Play("drop", {.volume = 0.5f});
}

// It may merge while it is held.
void CatTouch::OnDestroyed() {
    if (_highlight) _highlight->Destroy();
}

// The cell on which it would land.
void CatTouch::HighLightCell() {
    // Taken from the figure, which trails the finger slightly, so the frame matches what is seen.
    const CellCoords cell = CellAt(Owner().Position());
    if (!_board->GetWorld().board.IsCell(cell)) {
        if (_highlight) _highlight->Destroy();
        return;
    }
    if (!_highlight) {
        // The frame hangs on the board so that it doesn't move with the cat. It doesn't vanish
        // with the cat either, which is why `OnDestroyed` removes it.
        Object& tile = _board->Owner().AddChild("CatCell");
        tile.Add<SpriteView>("cell_highlight").SetSorting(SortingLayer("TileBorders"), 2);
        _highlight = tile;
    }
    _highlight->SetPosition(PlaceOf(cell));
}

// ---- Every board shows who lives on it

namespace {

// Lives in the context, so the connection outlasts the call that makes it.
struct Onlookers {
    Connection arriving;
};

} // namespace

void BindAgentsView(GameContext& context) {
    context.Get<ComponentRegistry>().Add<UnitFigure>("UnitFigure", {{"size", &UnitFigure::SetSize}});
    // Runs for each board scene that is built. The agents are looked up only then and must exist
    // by that time.
    context.Get<Onlookers>().arriving = context.Get<BoardSceneBuilt>().Connect([](Scene&, BoardView& board) {
        WorldAgents& agents = *WorldAgents::Find();
        Object& units = board.Owner().AddChild("Units");
        units.Add<UnitsView>(board, agents);
        units.Add<HouseSigns>(agents);
        units.Add<Arrivals>(board, agents);
    });
}

} // namespace Purrfold
