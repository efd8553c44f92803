// What an offer or a shop sells, large: picture, name, and what is to be said of it.
#pragma once

#include "ui/stuff/StuffInfo.h"

namespace Purrfold {

struct PresetData;
struct Sprite;

class Good final : public StuffInfo {
public:
    // Islands show the picture of the store product that sells them.
    void UpdateView(const StuffPointer& stuff, const PrintStuffOptions& options = {},
                    const PresetData* preset = nullptr);
    void UpdateView(const std::string& title, const Sprite* picture, const std::string& description = {});
};

// The islands that a product opens, each with its picture; a tap tells about it.
class GoodIsland final : public Component {
public:
    void UpdateView(const std::vector<std::string>& storeIds);
};

} // namespace Purrfold
