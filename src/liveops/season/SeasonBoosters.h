// The season's boosters: how strong each is now, and what it does.
#pragma once

#include "data/rewards/BoostersLoader.h"
#include "state/events/SeasonState.h"
#include "ui/windows/InstantPopup.h"

namespace Purrfold {

class ComponentRegistry;

// <SeasonWindowBooster booster="CAT_SPEED"/>
class SeasonWindowBooster final : public Component {
public:
    std::string booster;
    void OnStarted() override;

private:
    void UpdateValue();
    BoosterName _name{};
};

class BoosterInfoWindow final : public InstantPopup<BoosterInfoWindow> {
public:
    static constexpr const char* Id = "BoosterInfoWindow";
    struct Args {
        BoosterName booster{};
        std::shared_ptr<SeasonState> season;
    };
    void SetArgs(const Args& args);

private:
    void UpdateView();
    Args _args;
};

void ShowBoosterInfo(BoosterName booster); // while there is a season
void AddSeasonBoosters(ComponentRegistry& registry);

} // namespace Purrfold
