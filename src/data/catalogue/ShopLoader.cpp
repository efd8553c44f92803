/*
 * Reads shop slots level by level, and islands and promotional codes in one go each. Slots are
 * kept in a map of their own for each level, so Load has to run for a level before Get can find
 * its slots. Islands and codes keep the names of their rewards and look the rewards up at each
 * call.
 */
#include "data/catalogue/ShopLoader.h"

#include "data/ConditionSources.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/RecordReader.h"
#include "data/rewards/RewardLoader.h"

namespace Purrfold {

namespace {

// One entry for each name, none where no reward has it.
RewardList FindRewards(const std::vector<std::string>& names) {
    RewardList rewards;
    // Unknown names keep their place, so entry 2 here is always name 2 of the list; callers must
    // test each entry.
    for (const auto& name : names)
        rewards.push_back(RewardLoader::Instance().Get(name));
    return rewards;
}

} // namespace

std::vector<const ShopSlotData*> ShopLoader::Load(const std::string& levelName) {
    NameMap<ShopSlotData> slots;
    // Pointers to the stored slots, not to the local one, which ends with its row.
    std::vector<const ShopSlotData*> inOrder;
    ReadTable("Levels\\" + levelName + "\\shop", [&](const RecordReader& row) {
        ShopSlotData slot;
        slot.Name = row.Text(0);
        if (slot.Name.empty()) {
            ReportFault("Empty shop item name");
            return;
        }
        slot.Items = row.MergeResult(1, NameKind::ShopItem, "shop item");
        slot.LifeTime = row.Int(2);
        slot.RequiredSlots = StringParser::ParseStringToInt(row.Row()[3], 1);
        slot.Type = ItemLoader::Instance().GetShopType(row.Text(4));
        // The slot is kept all the same, with a null Type, so whoever reads Type must expect none.
        if (!slot.Type) NoteFault("shop item type \"" + row.Text(4) + "\" does not exist");
        inOrder.push_back(&slots.Set(slot.Name, slot));
    });
    // Waits until all rows are read, because a slot may require one that stands further down.
    for (const ShopSlotData* slot : inOrder)
        for (const auto& [required, _] : slot->RequiredSlots)
            if (!slots.Contains(required))
                NoteFault("shop slot \"" + slot->Name + "\" of " + levelName + " requires the unknown \"" +
                          required + "\"");
    // inOrder was filled before this move, so its pointers count on NameMap keeping each slot at
    // its address.
    _levels.Set(levelName, std::move(slots));
    return inOrder;
}

const ShopSlotData* ShopLoader::Get(std::string_view levelName, std::string_view slotName) const {
    // An unread level and an unknown slot both give null.
    const auto* slots = _levels.Find(levelName);
    return slots ? slots->Find(slotName) : nullptr;
}

IsleLoader::IsleLoader() {
    ReadTable("isles", [this](const RecordReader& row) {
        IsleData isle;
        isle.StoreID = row.String(0);
        isle.Sprite = row.Image(1);
        isle.SpriteWithoutBg = row.Image(2);
        isle.Title = row.OptionalTextKey(3);
        isle.Description = row.OptionalTextKey(4);
        isle.DetailedDescription = row.OptionalTextKey(5);
        isle.Tape = row.OptionalTextKey(6);
        isle.CatPower = row.Int(7);
        isle.RewardIds = row.Names(8, NameKind::Reward);
        _isles.Set(isle.StoreID, isle);
    });
}

RewardList IsleData::Rewards() const {
    return FindRewards(RewardIds);
}

PromoCodesLoader::PromoCodesLoader() {
    ReadTable("promo_codes", [this](const RecordReader& row) {
        PromoCodeData code;
        code.Code = row.Text(0);
        if (code.Code.empty()) {
            ReportFault("Empty code name");
            return;
        }
        // Only noted: the code is still stored as the table spells it.
        if (code.Code != UpperCase(code.Code)) NoteFault("code \"" + code.Code + "\" is not in upper case");
        code.StartDate = row.Date(1);
        code.EndDate = row.Date(2);
        code.UseCount = row.Int(3);
        code.Rewards = row.Names(4, NameKind::Reward);
        _codes.Set(code.Code, code);
    });
}

bool PromoCodeData::IsAvailable() const {
    const ServerTime now = Service<ServerClock>().Now();
    // The start counts and the end doesn't. UseCount plays no part here, so a caller has to
    // compare it with the uses itself.
    return StartDate <= now && now < EndDate;
}
RewardList PromoCodeData::GetRewards() const {
    return FindRewards(Rewards);
}

} // namespace Purrfold
