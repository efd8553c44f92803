// The shop of one board: its slots, each with the item that it offers at the moment.
#pragma once

#include "data/catalogue/ShopData.h"
#include "engine/base/Signal.h"
#include "framework/observe/Subscriptions.h"

namespace Purrfold {

struct ShopItemSettings;

class ShopSlotState : public ISubscription {
public:
    static constexpr PropertyName IsRequiresSlotsProperty{"IsRequiresSlots"};

    ShopSlotState() = default; // to be read
    // Its lifetime began at that server second.
    ShopSlotState(const ShopSlotData& data, std::int64_t timestamp);

    static Signal<>& OnBuy(); // something was bought in any slot

    std::string Name;
    std::int64_t CreateTimestamp = 0;
    std::string ShopItemName; // empty: nothing to offer
    int Count = 0;            // purchases left, when they are counted
    bool Countable = false;
    std::map<std::string, int> RequiredSlots; // purchases still needed there before this one opens

    int Bought() const { return _bought; }
    void SetBought(int count);
    bool IsRequiresSlots() const { return _isRequiresSlots; }
    void SetIsRequiresSlots(bool requires_);

    const ShopSlotData* GetData() const { return _data; }
    void SetData(const ShopSlotData* data) { _data = data; } // the table's slot of the same name
    const ShopItemSettings* GetItem() const;
    std::int64_t GetExpireTimestamp() const; // 0: never
    bool CanBeRendered(int starCount) const;
    bool CanBeRendered() const;
    bool IsVisible(int starCount) const;
    bool IsVisible() const;
    bool IsSoldOut() const { return Countable && Count < 1; }
    bool NeedTap() const; // the player must open it with a tap first

    void UpdateItem();
    void UpdateCount();

    template <class Archive> void Fields(Archive& a);

private:
    const ShopSlotData* _data = nullptr;
    int _bought = 0;
    bool _isRequiresSlots = false;
};

class ShopState {
public:
    ShopState() = default; // to be read
    explicit ShopState(const std::vector<const ShopSlotData*>& slots);

    std::vector<std::shared_ptr<ShopSlotState>> States;

    // Gives the slots their table records after reading.
    void Bind(const std::vector<const ShopSlotData*>& slots);
    // Brings the slots in line with the table: kept by name, new ones added, others dropped.
    void Update(const std::vector<const ShopSlotData*>& slots);
    // Renews what has run out, and rolls hidden slots again. True when one was renewed.
    bool Update();
    void ItemBought(const ShopSlotState& slot);

    template <class Archive> void Fields(Archive& a) { a("States", States); }
};

} // namespace Purrfold
