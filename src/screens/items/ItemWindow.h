// All that is known of one item, with a way into the album.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

struct ItemData;

class ItemWindow final : public Popup<ItemWindow> {
public:
    static constexpr const char* Id = "ItemWindow";
    struct Args {
        const ItemData* item = nullptr;
        int amount = 0; // what this one holds
    };
    ItemWindow() { SetVanishes(); }
    void SetArgs(const Args& args);

private:
    void OpenItemsCollection(const ItemData& item);
};

} // namespace Purrfold
