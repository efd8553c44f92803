/*
 * Decides whether a text is the code of a known kind of aim, by a binary search in a fixed sorted
 * list. The reader of saved aims calls it once an aim's fields are read, and turns an aim with an
 * unknown code into a null pointer. A kind of aim that is missing from the list is therefore lost
 * when a save is loaded, even if it was written without trouble.
 */
#include "state/quests/QuestState.h"

#include <algorithm>

namespace Purrfold {

bool IsAimCode(std::string_view code) {
    // The codes must stay in byte order, or the search may miss some that are there. A digit comes
    // before an underscore and an underscore before small letters: so "merge5_tag" stands before
    // "merge_tag", and "quest_info" before "quests_complete". A code that begins another goes
    // first, as "buy" before "buy_tag".
    static constexpr std::string_view codes[] = {"buy",
                                                 "buy_tag",
                                                 "cat_drag_on",
                                                 "cat_drag_on_tag",
                                                 "cat_power",
                                                 "cat_sleep",
                                                 "collect",
                                                 "collect_tag",
                                                 "days_without_payments",
                                                 "die_collect",
                                                 "die_collect_tag",
                                                 "die_dead_merge",
                                                 "die_dead_merge_tag",
                                                 "die_timeout",
                                                 "die_timeout_tag",
                                                 "double_tap",
                                                 "dq_complete",
                                                 "event_points",
                                                 "have",
                                                 "have_tag",
                                                 "have_type",
                                                 "heal",
                                                 "heal_all",
                                                 "heal_field",
                                                 "heal_field_by_merge",
                                                 "item",
                                                 "item_tag",
                                                 "kill_enemies",
                                                 "kill_enemies_tag",
                                                 "level",
                                                 "merge",
                                                 "merge5",
                                                 "merge5_tag",
                                                 "merge_tag",
                                                 "money_cap",
                                                 "no_room",
                                                 "points",
                                                 "quest_info",
                                                 "quests_complete",
                                                 "resource_count",
                                                 "reveal",
                                                 "tap",
                                                 "tap_tag",
                                                 "unlock_key_clouds"};
    // Only a whole code in the same case matches: "merge" is found, while "Merge", "merge_" and an
    // empty text are not.
    return std::binary_search(std::begin(codes), std::end(codes), code);
}

} // namespace Purrfold
