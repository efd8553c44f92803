/*
 * Brings the inhabitants of a board to life with its scene and passes time and requests on to
 * them. BindAgents makes each board scene built afterwards receive an AgentsHub, which owns a
 * WorldAgents and drives its Update with the game's time. The constructor mends saved places, then
 * lets houses, cats, enemies and automergers take up their saved state. Tenants is the way in for
 * the board: it looks the agents up through Find at each call, since they come and go with the
 * scene.
 */
#include "agents/WorldAgents.h"

#include "board/Neighbours.h"
#include "board/World.h"
#include "board/view/BoardView.h"
#include "data/catalogue/LevelData.h"
#include "engine/scene/Scene.h"
#include "engine/time/Clocks.h"
#include "level/view/BoardScene.h"
#include "state/player/BoosterStateList.h"

#include <limits>

namespace Purrfold {

WorldAgents* WorldAgents::Find() {
    return GameContext::Current().Find<WorldAgents>();
}

namespace {
// A damaged save may put somebody where no way leads back from.
void BringBackOntoTheBoard(World& world) {
    // On a board ten columns wide X ends up between 0 and 9.5, so the cell it falls into is 9 at
    // the most.
    constexpr float inside = 0.5f; // of the last cell
    const auto bringBack = [&](const auto& all) {
        for (const auto& [id, one] : all) {
            one->Position.X = std::clamp(one->Position.X, 0.f, float(world.board.ColumnCount()) - inside);
            one->Position.Y = std::clamp(one->Position.Y, 0.f, float(world.board.RowCount()) - inside);
        }
    };
    bringBack(world.levelState.Cats);
    bringBack(world.levelState.Enemies);
    bringBack(world.levelState.Automergers);
}
} // namespace

WorldAgents::WorldAgents(World& board)
    : world(board)
    , isKnownBoard(!world.isFirstLoad)
    , random(unsigned(Service<Random>().Range(0, std::numeric_limits<int>::max())))
    , enemies(*this)
    , cats(*this)
    , houses(*this)
    , automergers(*this) {
    // By now all members exist, `_announcement` as the last of them, so Find already gives this
    // object while the Init calls run.
    const Board::Act act(world.board);
    // Comes before the Init calls, so that they meet everybody at a place on the board.
    BringBackOntoTheBoard(world);
    houses.Init();
    cats.Init();
    enemies.Init();
    automergers.Init();
}

WorldAgents::Announcement::Announcement(WorldAgents& announced)
    : agents(announced) {
    GameContext::Current().Lend<WorldAgents>(&agents);
}
WorldAgents::Announcement::~Announcement() {
    // Another WorldAgents may have announced itself meanwhile; its announcement must stay.
    if (Find() == &agents) GameContext::Current().Lend<WorldAgents>(nullptr);
}

void WorldAgents::Update(float seconds) {
    if (!world.IsStarted()) return; // the player still reads what it is all about
    // The lower bound keeps cats moving even if the boosters multiply to 0 or less.
    _catSpeed = std::max(0.1f, Service<BoosterSums>().GetMultiplier(BoosterName::CAT_SPEED));
    if ((_untilHousekeeping -= seconds) <= 0) {
        // The wait begins at 0, so the first update after the start does this at once. It is set
        // anew rather than added to: after a frame of three seconds the work is done once, not
        // three times.
        _untilHousekeeping = 1;
        houses.Update();
        cats.Recount(); // who could not go home before may now
    }
    cats.Update(seconds);
    enemies.Update(seconds);
    automergers.Update(seconds);
}

// The tables count from the board's middle, upwards.
Vec2 WorldAgents::PlaceOf(const SpawnData& spawn) const {
    // On a board of 10 columns and 8 rows a spawn of (150, 100) lands at 5 + 1.5 = 6.5 and 4 - 1 =
    // 3. Y is subtracted because rows run downwards.
    return {float(world.board.ColumnCount()) / 2 + spawn.X / UNITS_PER_CELL,
            float(world.board.RowCount()) / 2 - spawn.Y / UNITS_PER_CELL};
}

namespace {

// What the board asks of those who live on it.
class Tenants final : public CatsOnBoard {
public:
    void AddCatAtCell(const CatData& data, CellCoords cell, const std::string& nick) override {
        if (WorldCats* cats = WorldCats::Find())
            cats->AddCatAtCell(data, cell, WithEffect::Yes, nick);
        else
            CatsOnBoard::AddCatAtCell(data, cell, nick); // received when they move in
    }
    void RemoveCat(CatState& cat) override {
        // Unlike adding, removing, selling and the requests below do nothing while no agents are
        // there.
        if (WorldCats* cats = WorldCats::Find()) cats->RemoveCat(cat);
    }
    void SellCat(CatState& cat) override {
        if (WorldCats* cats = WorldCats::Find()) cats->SellCat(cat);
    }
    void AddEnemyAtCell(const EnemyData& data, CellCoords cell) override {
        if (WorldEnemies* enemies = WorldEnemies::Find())
            enemies->AddEnemyAtCell(data, cell);
        else
            CatsOnBoard::AddEnemyAtCell(data, cell);
    }
    void RequestCollect(CellCoords cell) override {
        if (WorldCats* cats = WorldCats::Find()) cats->RequestCollect(cell);
    }
    void RequestBuild(CellCoords cell) override {
        if (WorldCats* cats = WorldCats::Find()) cats->RequestBuild(cell);
    }
    void RequestGoFaster(std::int64_t cat) override {
        if (WorldCats* cats = WorldCats::Find()) cats->RequestGoFaster(cat);
    }
    void AddCatNamesToShowPortalEffect(const std::vector<std::string>& names) override {
        // Names are added to those still waiting, repeats included.
        if (WorldCats* cats = WorldCats::Find())
            cats->CatsToShowPortalEffect.insert(cats->CatsToShowPortalEffect.end(), names.begin(),
                                                names.end());
    }
};

// Owns them while the board's scene lives, and lets their time pass.
class AgentsHub final : public Component {
public:
    explicit AgentsHub(World& world)
        : _agents(world) {}
    void OnUpdate() override { _agents.Update(Service<Clocks>().GameDelta()); }

private:
    // Held by value: when the component goes, the agents go too, and Find gives them no more.
    WorldAgents _agents;
};

// Kept in the context, so that the connection has an owner after BindAgents returns.
struct Settlers {
    Connection arriving;
};

} // namespace

void BindAgents(GameContext& context) {
    context.Bind<CatsOnBoard>(std::make_unique<Tenants>());
    context.Get<Settlers>().arriving = context.Get<BoardSceneBuilt>().Connect(
        [](Scene& scene, BoardView& board) { scene.AddObject("Agents").Add<AgentsHub>(board.GetWorld()); });
}

} // namespace Purrfold
