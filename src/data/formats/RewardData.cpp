/*
 * Looks up the pools and presets that rewards refer to, and writes rewards and pools as short
 * texts.
 */
#include "data/formats/RewardData.h"

#include "data/formats/CatalogueLookups.h"
#include "data/rewards/RewardLoader.h"
#include "engine/base/Log.h"

namespace Purrfold {

namespace {

template <class Entry, class Print> std::string Joined(const std::vector<Entry>& entries, Print print) {
    std::string text;
    for (const Entry& entry : entries)
        text += (text.empty() ? "" : ",") + print(entry);
    return text;
}

std::string Joined(const StuffList& stuffs) {
    return Joined(stuffs, [](const StuffPointer& stuff) { return stuff->ToString(); });
}

} // namespace

// The pool is looked up at each call. A missing one gives nullptr, which the caller has to check.
const MultiStuffData* MultiStuffListItem::Get() const {
    const auto* pool = MultiStuffLoader::Instance().Get(MultiStuff);
    if (!pool) LogError("Missing multi_stuff: " + MultiStuff);
    return pool;
}

std::string MultiStuffData::ToString() const {
    return Name + " (" + Joined(Stuff) + ")";
}

const PresetData* RewardData::Preset() const {
    return FindPreset(PresetId);
}

std::string RewardData::ToString() const {
    // When both lists are filled, only Stuff is shown; the pools appear for a reward without stuff
    // of its own.
    const std::string gives =
        !Stuff.empty() ? Joined(Stuff)
                       : Joined(MultiStuff, [](const MultiStuffListItem& item) { return item.MultiStuff; });
    const std::string preset = PresetId == 0 ? "" : "; preset " + std::to_string(PresetId);
    // The qualified name is needed, since the member ToString hides the free one inside this
    // class.
    return Name + " (" + std::string(Purrfold::ToString(Method)) + " : " + gives + preset + ")";
}

} // namespace Purrfold
