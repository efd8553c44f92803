// Boosters that last a while, `Data\boosters`.
#pragma once

#include "data/formats/EnumParser.h"
#include "data/tables/CatalogueLoader.h"
#include "data/tables/NameMap.h"
#include "engine/time/ServerTime.h"

namespace Purrfold {

enum class BoosterName { CAT_SPEED = 0, PLAYER_POWER = 1, PLAYER_MAX_MONEY = 2 };
// IsExpired turns on this when a booster has no date: NONE then never expires, and SEASON lasts as
// long as the current season.
enum class BoosterSource { NONE = 0, SEASON = 1 };

// The argument only selects the overload by its type; its value is not used. A new enumerator
// needs its pair in this list as well.
constexpr auto EnumNames(BoosterName) {
    return std::to_array<EnumName<BoosterName>>({{"CAT_SPEED", BoosterName::CAT_SPEED},
                                                 {"PLAYER_POWER", BoosterName::PLAYER_POWER},
                                                 {"PLAYER_MAX_MONEY", BoosterName::PLAYER_MAX_MONEY}});
}
constexpr auto EnumNames(BoosterSource) {
    return std::to_array<EnumName<BoosterSource>>(
        {{"NONE", BoosterSource::NONE}, {"SEASON", BoosterSource::SEASON}});
}

struct BoosterData {
    std::string ID;
    // The namespace is needed because the field has the same name as its type and hides it inside
    // the struct.
    Purrfold::BoosterName BoosterName{};
    BoosterSource Source{};
    float Value = 0;           // percent on top
    std::int64_t Duration = 0; // seconds; 0: none of its own
    ServerTime ExpireDate = ServerTime::Never();

    // A season's booster without a date ends with its season.
    bool IsExpired() const;
};

class BoostersLoader : public CatalogueLoader<BoostersLoader> {
public:
    BoostersLoader();
    // The pointer leads into the loader's own map, so the caller must not delete it.
    const BoosterData* Get(std::string_view id) const { return _boosters.Find(id); }
    const std::vector<BoosterData*>& GetAll() const { return _boosters.InOrder(); }

private:
    NameMap<BoosterData> _boosters;
};

} // namespace Purrfold
