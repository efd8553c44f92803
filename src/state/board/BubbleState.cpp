/*
 * Saves and loads a bubble through one template for both directions, and still reads the older
 * form that held a single item.
 */
#include "state/board/BubbleState.h"

#include "state/save/Json.h"

namespace Purrfold {

template <class Archive> void BubbleState::Fields(Archive& a) {
    // Bubbles once held a single item, in members of their own.
    std::optional<std::string> name;
    BubbleItemData single;
    if constexpr (Archive::IsReading) {
        if (!a.Find("Items")) {
            a("Name", single.Name);
            a("Amount", single.Amount);
            a("ItemId", single.ItemId);
            // An old bubble without a name had no item, so Items is left alone.
            if (!single.Name.empty()) Items = {single};
        } else {
            a("Items", Items);
        }
    } else {
        a("Items", Items);
        // The old members are still written, but blank; reading passes over them once it finds
        // Items.
        a("Name", name);
        a("Amount", single.Amount);
        a("ItemId", single.ItemId);
    }
    a("X", X);
    a("Y", Y);
    a("Z", Z);
    a("BubbleColor", BubbleColor);
}
template void BubbleState::Fields(JsonWriter&);
template void BubbleState::Fields(JsonReader&);

} // namespace Purrfold
