/*
 * Lays two developer overlays over the current scene, each switched on and off by ToggleNotes.
 * CellNotes puts a label on each board cell the camera sees and renews them with each late update.
 * ActiveHiddenQuests writes the aims of hidden quests and of the daily ones into a single text.
 * Both read the world and the player anew each time and change neither.
 */
#include "workbench/BoardNotes.h"

#include "board/World.h"
#include "board/view/BoardSpace.h"
#include "data/catalogue/ItemData.h"
#include "data/catalogue/QuestData.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/draw/WorldCamera.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Label.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <map>

namespace Purrfold {

namespace {

// "yarn_1\nMain Reserved"
std::string TextAt(const Board& board, CellCoords cell) {
    // Counted from 1, as the table's header and its rows are.
    std::string text = std::to_string(cell.X + 1) + "," + std::to_string(cell.Y + 1);
    const BoardItem* item = board.ItemAt(cell);
    if (!item) return text;
    text += "\n" + item->Data->Name + "\n";
    // An item larger than one cell is found from the others it covers too; "Main" marks the cell
    // that the item itself names as its own.
    if (item->Cell == cell) text += "Main ";
    if (item->Data->Size > 1) text += "Multitiled ";
    if (board.At(cell).ItemReserve) text += "Reserved ";
    return text;
}

// A label for each cell in view: a camp has thousands.
class CellNotes final : public Component {
public:
    void OnLateUpdate() override {
        const World* world = World::Find();
        const auto* camera = Owner().OwnScene().FindComponent<WorldCamera>();
        // Without a world or a camera the labels stay as they were last.
        if (!world || !camera) return;
        const Rect seen = camera->VisibleArea();
        // Labels are used again by their order, not by cell: the n-th cell in view takes the n-th
        // label, and new ones are made when they run out. The list never shrinks.
        std::size_t used = 0;
        for (const CellCoords cell : world->board.Cells()) {
            const Vec2 place = PlaceOf(cell);
            if (!seen.Contains(place)) continue;
            if (used == _labels.size())
                _labels.push_back(&Service<Templates>().Make<Label>("Workbench/CellNote", &Owner()));
            Label& label = *_labels[used++];
            label.Owner().SetActive(true);
            label.SetText(TextAt(world->board, cell));
            PlaceOnScreen(label.Owner(), camera->WorldToViewport(place));
        }
        // With 40 labels made and 25 cells in view, the last 15 are hidden here; they would
        // otherwise keep showing old cells.
        for (; used < _labels.size(); ++used)
            _labels[used]->Owner().SetActive(false);
    }

private:
    void PlaceOnScreen(Object& label, Vec2 viewport) const {
        const Vec2 canvas = Area::Of(Owner()).Size();
        // The viewport place is a fraction of the canvas: 0.5 across a canvas 1920 wide gives 960.
        Area::Of(label).SetAnchoredPosition({viewport.x * canvas.x, viewport.y * canvas.y});
    }
    std::vector<Label*> _labels;
};

void Describe(std::string& text, const char* prefix, const std::vector<QuestPointer>& quests,
              bool onlyHidden) {
    for (const QuestPointer& quest : quests) {
        // Quests and aims without a Proto are passed over, because the flag, the wanted count and
        // the description are read from it.
        if (!quest->Proto || (onlyHidden && !quest->Proto->IsHidden)) continue;
        for (const auto& aim : quest->Aims)
            if (aim->Proto)
                text += prefix + quest->Name + " " + std::to_string(aim->Count) + "/" +
                        std::to_string(aim->Proto->Count) + " " + Translate(aim->Proto->Description) + "\n";
    }
}

class ActiveHiddenQuests final : public Component {
public:
    void OnStarted() override { _text = &Owner().NeedChild("Text").Need<Label>(); }
    void OnUpdate() override {
        const World* world = World::Find();
        std::string text;
        if (world) Describe(text, "", world->levelState.Quests, true);
        Describe(text, "Global: ", Player().Quests, true);
        // Daily quests are listed whether hidden or not, unlike the two lists above.
        Describe(text, "Daily: ", Player().DailyQuests.Quests, false);
        if (text.empty()) text = "No quest is hidden, and there are no errands today.";
        // The text is built with each update but handed to the label only when it differs.
        if (text != _text->Text()) _text->SetText(text);
    }

private:
    Label* _text = nullptr;
};

// The component's type tells whether the notes are open, so each layout needs a type of its own.
// Destroying the owner takes the labels made under it along.
template <class Notes> void ToggleNotes(const char* layout) {
    if (auto* shown = Service<Stage>().Current().FindComponent<Notes>())
        shown->Owner().Destroy();
    else
        Service<Templates>().Instantiate(layout).Add<Notes>();
}

} // namespace

void BoardNotes::ToggleCells() {
    ToggleNotes<CellNotes>("Workbench/Cells");
}
void BoardNotes::ToggleAims() {
    ToggleNotes<ActiveHiddenQuests>("Workbench/Aims");
}

} // namespace Purrfold
