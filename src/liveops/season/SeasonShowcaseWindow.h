// The gold and the platinum pass side by side, and the window that lists all that one of them brings.
#pragma once

#include "framework/windows/Popup.h"
#include "liveops/season/SeasonPass.h"

namespace Purrfold {

class SeasonShowcaseWindow final : public Popup<SeasonShowcaseWindow> {
public:
    static constexpr const char* Id = "SeasonShowcaseWindow";
    struct Args {
        std::shared_ptr<SeasonState> season;
    };
    void SetArgs(const Args& args);

private:
    void UpdateView(SeasonSubscriptionType current);
};

class SeasonShowcaseWindowItem final : public Component {
public:
    void Init(std::shared_ptr<SeasonState> season, SeasonSubscriptionType sold);

private:
    void ValidateData();

    std::shared_ptr<SeasonState> _season;
    SeasonSubscriptionType _sold{};
};

class SeasonBuyWindow final : public Popup<SeasonBuyWindow> {
public:
    static constexpr const char* Id = "SeasonBuyWindow";
    struct Args {
        std::shared_ptr<SeasonState> season;
        SeasonSubscriptionType sold{};
    };
    void SetArgs(const Args& args);

private:
    void ValidateData();

    Args _args;
};

void AddSeasonShowcase(ComponentRegistry& registry);

} // namespace Purrfold
