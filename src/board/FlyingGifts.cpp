#include "board/FlyingGifts.h"

#include "board/World.h"
#include "data/catalogue/ItemData.h"
#include "data/catalogue/LevelData.h"
#include "engine/base/Random.h"

namespace Purrfold {

void FlyingGifts::Launch(const ItemData& item, const RewardOptions& options) {
    Gift gift{&item, {}};
    if (item.DropReward)
        gift.Drop = WorldRewards::Instance().CompileDropReward(item.DropReward->Get(), nullptr, {});
    gift.From = options.Coords;
    if (const AutoAddData* add = options.AutoAdd) {
        gift.Speed = std::max(1, Service<Random>().Range(add->MinSpeed, add->MaxSpeed));
        gift.Wiggles = add->Wiggle;
    }
    const GiftId id{++_lastGift};
    _gifts[id] = std::move(gift);
    _world.board.Tell(GiftLaunched{id});
}

const FlyingGifts::Gift* FlyingGifts::Find(GiftId id) const {
    const auto gift = _gifts.find(id);
    return gift == _gifts.end() ? nullptr : &gift->second;
}

Refusal FlyingGifts::Catch(GiftId id, CellCoords below) {
    const auto found = _gifts.find(id);
    if (found == _gifts.end()) return Refusal::NoItem;
    const Board::Act act(_world.board);
    const Gift gift = std::move(found->second);
    _gifts.erase(found); // first: what it gives may ask for a catch again
    RewardOptions options = NearCell(below);
    options.RewardNames = gift.Drop.Options.RewardNames;
    options.DoNotUseBubble = true;
    auto& rewards = WorldRewards::Instance();
    const bool isEmpty = gift.Drop.Stuff.empty();
    if (!isEmpty && rewards.GiveStuffsNoBubble(gift.Drop.Stuff, RewardSource::TAP, nullptr, options) ==
                        RewardCheckResult::NO_ROOM) {
        _gifts[id] = gift;
        return _world.Refuse(Refusal::NoRoom);
    }
    rewards.GiveAndForget(gift.Drop.Rewards, RewardSource::TAP, nullptr, options);
    _world.board.Tell(GiftCaught{id});
    _world.board.ProgressAim("tap", {gift.Item->Name});
    _world.board.ProgressAim("tap_tag", {gift.Item->Tags});
    return Refusal::None;
}

} // namespace Purrfold
