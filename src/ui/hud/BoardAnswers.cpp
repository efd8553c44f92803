/*
 * Listens to the board, its view and the cats, and answers with lines of text, windows or a camera
 * flight. All connections are made at the start and hang on the component's Life; in a scene
 * without a BoardView none is made. Hints about merging are counted in the preferences, known
 * wonders only in memory.
 */
#include "ui/hud/BoardAnswers.h"

#include "agents/WorldAgents.h"
#include "board/World.h"
#include "board/view/BoardEffects.h"
#include "board/view/BoardView.h"
#include "board/view/ItemMotion.h"
#include "board/view/WorldZoomDrag.h"
#include "data/catalogue/ItemLoader.h"
#include "engine/files/Preferences.h"
#include "engine/input/Pointers.h"
#include "engine/scene/Stage.h"
#include "engine/time/Clocks.h"
#include "state/outside/GameSounds.h"
#include "ui/UIManager.h"
#include "ui/windows/EmptyPlaceholderWindow.h"
#include "ui/windows/InfoWindows.h"
#include "ui/windows/WonderCreatedEffect.h"

#include <algorithm>

namespace Purrfold {

void BoardAnswers::OnStarted() {
    _view = OwnScene().FindComponent<BoardView>();
    if (!_view) return;
    Life() += _view->superDeadLandTapped.Connect([](CellCoords) { ShowInfo("SuperDeadWindow"); });

    Life() += _view->allLandAlive.Connect([this] {
        // A won island tells that itself.
        if (!_view->GetWorld().levelState.IsFinished) UIManager::Find()->ShowAlert("all_fields_alive");
    });

    Board& board = _view->GetWorld().board;
    Life() += board.Happened.Connect([this](const BoardEvents& events) { RemindOfMerging(events); });
    Life() += _view->cloudsLeave.Connect(&KeepPopupsAway);
    if (WorldAgents* agents = WorldAgents::Find())
        Life() +=
            agents->cats.Alert.Connect([](const std::string& text) { UIManager::Find()->ShowAlert(text); });
    // Wonders that stand here already are noted before the index is heard, so only one that comes
    // later is celebrated.
    for (const auto& [id, item] : board.State().Items)
        if (ItemLoader::Instance().IsWonder(item->Name)) _wonders.insert(id);
    Life() += board.Indexes.ItemsByTag.Update.Connect([this](CellCoords cell) { LookForWonders(cell); });
}

// At home only a drop right onto a like thing merges, while the islands have taught "beside".
void BoardAnswers::RemindOfMerging(const BoardEvents& events) {
    constexpr double pause = 25;       // real seconds
    constexpr std::int64_t enough = 4; // then the player does it on purpose
    constexpr const char* timesKey = "merge_reminders";
    const World& world = _view->GetWorld();
    const double now = Service<Clocks>().Real().value;
    for (const BoardEvent& event : events) {
        const auto* moved = std::get_if<ItemMoved>(&event);
        // Only the item that the player dropped himself counts, not those pushed aside. After a
        // hint at second 100 nothing is said before 125, which also skips the other moves of the
        // same batch.
        if (!moved || moved->how != ItemMove::Dropped || now < _remindedUntil) continue;
        const BoardItem* item = world.board.Find(moved->item);
        if (!item || !world.merging.RulesFor(*item).onlyOnto) continue;
        // No group of three came about, so he missed no merge and there is nothing to explain.
        if (PlanMerge(world.board, *item, MergeMinimum::Three).empty()) continue;
        // Two like ones changed places: he did drop one right onto another.
        const bool isOnto = std::ranges::any_of(events, [&](const BoardEvent& other) {
            const auto* pushed = std::get_if<ItemMoved>(&other);
            const BoardItem* neighbour =
                pushed && pushed->how == ItemMove::Pushed ? world.board.Find(pushed->item) : nullptr;
            return neighbour && neighbour->Data == item->Data;
        });
        if (isOnto) continue;
        auto& stored = Service<Preferences>();
        const std::int64_t times = stored.GetInt(timesKey);
        // The count is kept between visits and only grows here: hints come at 0, 1, 2 and 3, and
        // from 4 on never again. So the rest of the batch needs no look either.
        if (times >= enough) return;
        stored.Set(timesKey, times + 1);
        _remindedUntil = now + pause;
        UIManager::Find()->ShowAlert("camp_merge_hint", 5);
    }
}

void BoardAnswers::KeepPopupsAway() {
    auto& windows = Service<IWindowManager>();
    // Closes the others, then puts up an empty window. While that one is open
    // UIManager::IsNothingOpen says no, and news that wait for quiet go on waiting.
    windows.CloseAll({EmptyPlaceholderWindow::Id});
    windows.Show<EmptyPlaceholderWindow>();
}

void BoardAnswers::LookForWonders(CellCoords cell) {
    const BoardItem* item = _view->GetWorld().board.ItemAt(cell);
    // The insertion comes last, so only wonders get into the set. It fails for a known ID: a
    // wonder that is merely moved to another cell is not celebrated again.
    if (!item || !ItemLoader::Instance().IsWonder(item->Name()) || !_wonders.insert(item->State->ID).second)
        return;
    Service<GameSounds>().Play(GameSound::MiracleCreated);
    if (HasRichEffects())
        Celebrate(*item);
    else
        UIManager::Find()->ShowAlert("status_text_wonder_created");
}

// The steps follow one another through callbacks: the camera flies there, zooms in, and only then
// the effect opens. A touch at the end of the flight leaves it at a line of text.
void BoardAnswers::Celebrate(const BoardItem& wonder) {
    if (ItemMotion* motion = _view->MotionOf(wonder.Id)) motion->Punch(0.2f);
    WorldZoomDrag& camera = _view->Camera();
    // The flight may outlast the camera's scene, so the callback holds a Ref and asks it before
    // the zoom.
    const Ref<WorldZoomDrag> there = camera;
    camera.MoveCamera(CellCoords{wonder.Cell.X + 1, wonder.Cell.Y + 1}, [there] {
        // He goes on already, and has stopped the flight.
        if (!Service<Pointers>().Touches().empty())
            UIManager::Find()->ShowAlert("status_text_wonder_created");
        else if (there)
            there->ZoomInCamera(0.5f, [] {
                auto& windows = Service<IWindowManager>();
                // Two wonders in quick succession share one effect.
                if (!windows.GetWindow(WonderCreatedEffect::Id)) windows.Show<WonderCreatedEffect>();
            });
    });
}

} // namespace Purrfold
