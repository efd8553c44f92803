/*
 * Draws the partners of a cat that was put down to their common middle and merges them there. The
 * cats are held during the tween, so they follow its points and not their own plans. The callbacks
 * run later, so they look up the agents and each cat anew.
 */
#include "agents/view/CatGathering.h"

#include "agents/CatMerging.h"
#include "agents/WorldAgents.h"
#include "board/view/BoardSpace.h"
#include "board/view/BoardView.h"
#include "engine/motion/Tween.h"
#include "engine/sound/Sounds.h"

namespace Purrfold {

void GatherAndMerge(BoardView& board, const Cat& putDown) {
    constexpr float gathering = 0.3f;
    WorldAgents& agents = *WorldAgents::Find();
    const auto ids = CatMerging::FindPartners(agents, putDown);
    if (ids.empty()) return;
    std::vector<Vec2> starts;
    Vec2 meeting;
    for (const auto id : ids) {
        Cat& cat = *agents.cats.Find(id);
        starts.push_back(cat.Place());
        cat.held = cat.Place(); // as if by a finger: nobody wanders off meanwhile
        cat.behavior.Send("Drag");
        // Adds up to the mean: cats at (2, 4) and (4, 4) meet at (3, 4).
        meeting += starts.back() / float(ids.size());
    }
    const auto move = [ids, starts, meeting](float part) {
        WorldAgents* now = WorldAgents::Find();
        for (std::size_t i = 0; now && i < ids.size(); ++i)
            if (Cat* cat = now->cats.Find(ids[i])) cat->held = Lerp(starts[i], meeting, part);
    };
    const auto merge = [&board, ids, meeting] {
        WorldAgents* now = WorldAgents::Find();
        if (!now) return;
        // Let go before the merge is tried, so the cats are free again even if it is refused.
        for (const auto id : ids)
            if (Cat* cat = now->cats.Find(id)) cat->held.reset();
        // Rounds down on both sides of zero: -0.3 belongs to cell -1, where a plain cast would
        // give 0.
        const CellCoords cell{int(std::floor(meeting.x)), int(std::floor(meeting.y))};
        if (!CatMerging::Merge(*now, ids, cell)) return;
        const Vec2 place = FromSaved(meeting.x, meeting.y);
        board.Effects().Flash(place, {1, 0.97f, 0.8f, 1}, 2.6f);
        board.Effects().Burst("merge", place, 1.3f);
        board.Effects().Burst("hearts", place);
        Service<Sounds>().Play("merge_big");
    };
    Tween::Make(board.Owner(), gathering, move).With(Ease::InQuad).OnComplete(merge);
}

} // namespace Purrfold
