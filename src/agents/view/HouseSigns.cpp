/*
 * Keeps a sign over each house where cats sleep, with a drifting dream and the time until the next
 * one wakes. Twice in a game second the signs are matched with the houses: those still wanted
 * stay, missing ones are built, and the rest are destroyed.
 */
#include "agents/view/HouseSigns.h"

#include "agents/WorldAgents.h"
#include "board/World.h"
#include "board/view/BoardSpace.h"
#include "data/texts/TimeUtil.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"

namespace Purrfold {

void HouseSigns::OnCreated() {
    Life() += Service<Scheduler>().Every(GameSeconds{0.5}, [this] { Draw(); });
    Draw();
}

void HouseSigns::Draw() {
    auto old = std::exchange(_signs, {});
    for (const CatHouse& house : _agents.houses.All()) {
        const BoardItem* item = _agents.world.board.Find(house.item);
        const std::int64_t seconds = _agents.houses.SecondsToWakeUp(house);
        if (!item || house.state->CatIDs.IsEmpty()) continue;
        // A sign that is still wanted goes from `old` to `_signs`, so its endless dream tween runs
        // on undisturbed. What remains in `old` has lost its house or its sleepers.
        Object*& sign = _signs[house.item] = old[house.item];
        old.erase(house.item);
        if (!sign) {
            sign = &Service<Templates>().Instantiate("Agents/Sleep", &Owner());
            Object& dream = sign->NeedChild("Dream");
            dream.SetPosition({0.1f, 0.5f * float(item->Height()) + 0.05f});
            sign->NeedChild("Timer").SetPosition({0, 0.12f - 0.5f * float(item->Height())});
            Tween::Move(dream, dream.Position() + Vec2{0.06f, 0.12f}, 1.2f)
                .With(Ease::InOutSine)
                .Loops(Endless, Loop::Yoyo);
        }
        sign->SetPosition(PlaceOf(item->Cell, item->Width(), item->Height()));
        SetText(*sign, "Timer/Text", TimeUtil::Format(double(seconds)));
    }
    for (const auto& [item, sign] : old)
        if (sign) sign->Destroy();
}

} // namespace Purrfold
