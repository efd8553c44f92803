// What an offer gives, on its card in a showcase: all for one place, with a heading that names it, or for the
// camp and the festival's island one above the other.
#pragma once

#include "data/formats/StuffBase.h"
#include "engine/scene/Component.h"

namespace Purrfold {

class Object;

class OffersShowcaseWindowItemView : public Component {
public:
    virtual void SetCampRewards(const StuffList& stuffs) = 0;
    virtual void SetEventLevelRewards(const StuffList& stuffs) = 0;

protected:
    static constexpr float ScalePercent = 0.85f; // of rows that are full
    static void Fill(Object& row, const StuffList& stuffs);
};

class OffersShowcaseWindowItemViewSingle final : public OffersShowcaseWindowItemView {
public:
    void SetCampRewards(const StuffList& stuffs) override { FillRewards("goes_to_camp", stuffs); }
    void SetEventLevelRewards(const StuffList& stuffs) override {
        FillRewards("goes_to_event_level", stuffs);
    }

private:
    void FillRewards(const char* heading, const StuffList& stuffs);
};

class OffersShowcaseWindowItemViewDouble final : public OffersShowcaseWindowItemView {
public:
    void SetCampRewards(const StuffList& stuffs) override { FillRewards("Camp", stuffs); }
    void SetEventLevelRewards(const StuffList& stuffs) override { FillRewards("EventLevel", stuffs); }

private:
    void FillRewards(const char* group, const StuffList& stuffs);
};

// How many of so many rewards stand in the upper of two rows; the others stand in the lower one.
std::size_t CountInFirstLine(std::size_t rewards);

class ComponentRegistry;
void AddOfferComponents(ComponentRegistry& registry);

} // namespace Purrfold
