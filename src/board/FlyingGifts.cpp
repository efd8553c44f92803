/*
 * Keeps the gifts in flight, from the launch until they are caught or fly away. What a gift
 * carries is drawn at the launch and handed over by Catch, in two steps: first the stuff, which
 * can be refused, then the rewards, which can't. A refused gift goes back under its old id.
 */
#include "board/FlyingGifts.h"

#include "board/World.h"
#include "data/catalogue/ItemData.h"
#include "data/catalogue/LevelData.h"
#include "engine/base/Random.h"

namespace Purrfold {

namespace {
DropReward DrawWhatItCarries(const ItemData& item) {
    if (!item.DropReward) return {};
    return WorldRewards::Instance().CompileDropReward(item.DropReward->Get(), nullptr, {});
}
} // namespace

void FlyingGifts::Launch(const ItemData& item, const RewardOptions& options) {
    Gift gift{&item, {}};
    gift.Drop = DrawWhatItCarries(item);
    gift.From = options.Coords;
    if (const AutoAddData* add = options.AutoAdd) {
        // At least 1, so that a drawn speed of 0 still moves the gift.
        gift.Speed = std::max(1, Service<Random>().Range(add->MinSpeed, add->MaxSpeed));
        gift.Wiggles = add->Wiggle;
    }
    const GiftId id{++_lastGift};
    // Stored before it is announced, so that a listener can find it by its id.
    _gifts[id] = std::move(gift);
    _world.board.Tell(GiftLaunched{id});
}

const FlyingGifts::Gift* FlyingGifts::Find(GiftId id) const {
    const auto gift = _gifts.find(id);
    return gift == _gifts.end() ? nullptr : &gift->second;
}

// All of it, or nothing.
Refusal FlyingGifts::GiveStuff(const Gift& gift, CellCoords below) {
    if (gift.Drop.Stuff.empty()) return Refusal::None;
    RewardOptions options = NearCell(below);
    options.RewardNames = gift.Drop.Options.RewardNames;
    // Without room the stuff must be refused, not put into a bubble, or Catch couldn't let the
    // gift fly on.
    options.DoNotUseBubble = true;
    switch (
        WorldRewards::Instance().GiveStuffsNoBubble(gift.Drop.Stuff, RewardSource::TAP, nullptr, options)) {
    case RewardCheckResult::NO_ROOM:
        return Refusal::NoRoom;
    case RewardCheckResult::OVERFLOW:
        return Refusal::WalletIsFull;
    default:
        return Refusal::None;
    }
}

Refusal FlyingGifts::Catch(GiftId id, CellCoords below) {
    const auto found = _gifts.find(id);
    if (found == _gifts.end()) return Refusal::NoItem;
    const Board::Act act(_world.board);
    Gift gift = std::move(found->second);
    _gifts.erase(found); // first: what it gives may ask for a catch again
    // Nothing fitted into the wallet when it took off; it may now.
    if (gift.Drop.Why != Refusal::None) gift.Drop = DrawWhatItCarries(*gift.Item);
    if (const Refusal why = gift.Drop.Why != Refusal::None ? gift.Drop.Why : GiveStuff(gift, below);
        why != Refusal::None) {
        // A fresh draw is kept as well, and the next try starts from it.
        _gifts[id] = std::move(gift);
        return _world.Refuse(why);
    }
    // From here on it is caught: what finds no room waits in a bubble.
    RewardOptions options = NearCell(below);
    options.RewardNames = gift.Drop.Options.RewardNames;
    // Only after the stuff was accepted; given earlier, the rewards would be paid again at each
    // new try.
    WorldRewards::Instance().GiveAndForget(gift.Drop.Rewards, RewardSource::TAP, nullptr, options);
    _world.board.Tell(GiftCaught{id});
    _world.items.CountTap(*gift.Item);
    return Refusal::None;
}

} // namespace Purrfold
