// What the panel offers: each tool is one cell of a page.
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Purrfold {

struct Tool {
    enum class Then {
        Stays,  // the panel
        Closes, // it would be in the way
        Tells,  // what was logged meanwhile
    };
    std::string name;
    std::string note{};              // below the name, and searched like it
    std::string picture{}, figure{}; // a sprite; a skeleton such as "cat/ginger"
    std::function<void(int number)> use;
    Then then = Then::Stays;
};
using Tools = std::vector<Tool>;

struct ToolPage {
    const char *title, *numberMeans;
    int number; // to begin with
    Tools (*tools)();
};

Tools GiveTools();
Tools ThingTools();
Tools CatTools();
Tools PlaceTools();
Tools DayTools();
Tools QuestTools();
Tools OfferTools();
Tools RewardTools();

inline constexpr ToolPage ToolPages[] = {{"Give", "how much", 100, &GiveTools},
                                         {"Things", "how many", 1, &ThingTools},
                                         {"Cats", "how many", 1, &CatTools},
                                         {"Places", "", 0, &PlaceTools},
                                         {"Days", "which day of it", 1, &DayTools},
                                         {"Quests", "steps", 1, &QuestTools},
                                         {"Offers", "", 0, &OfferTools},
                                         {"Rewards", "", 0, &RewardTools}};

} // namespace Purrfold
