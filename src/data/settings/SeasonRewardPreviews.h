// What the season pass window shows of the rewards of each subscription.
#pragma once

#include "data/catalogue/CellTypes.h"
#include "data/settings/Settings.h"

namespace Purrfold {

enum class SeasonSubsViewType { GOLD, PLATINUM, UPGRADE };
enum class SeasonShowcaseViewType { NONE, COIN, STONE, BOOSTER, SHOWCASE, INFO };

// One row of the table. Load fills it, and afterwards it is handed out only as a pointer to const.
struct SeasonRewardPreviewSettings {
    std::string SeasonName;
    // The field bears the name of its type, hence the qualified type. The braces give the first
    // enumerator, GOLD here and NONE below.
    Purrfold::SeasonSubsViewType SeasonSubsViewType{};
    Purrfold::SeasonShowcaseViewType SeasonShowcaseViewType{};
    int CatpowerRequirement = 0;
    std::string Title;
    SpriteHolder InfoImage;
    std::string InfoDescription;
    SpriteHolder ShowcaseImage;
    std::string ShowcaseDescription;
};

class ISeasonRewardPreviewSettingsProvider : public ISettings {
public:
    using List = std::vector<const SeasonRewardPreviewSettings*>;
    // The provider keeps ownership of the records in both lists.
    virtual const List& GetSettings() const = 0;
    virtual const List* GetSettingsBySeasonName(std::string_view seasonName) const = 0; // none without rows
};

class CSVResourceSeasonRewardPreviewSettingsProvider final
    : public SettingsProvider<ISeasonRewardPreviewSettingsProvider> {
public:
    const List& GetSettings() const override { return _all; }
    // Test the result before walking the list: a season without rows gives null, not an empty
    // list.
    const List* GetSettingsBySeasonName(std::string_view seasonName) const override {
        return _bySeason.Find(seasonName);
    }

protected:
    void Load() override;

private:
    // The pointers in _all and _bySeason lead to these records, so clearing this alone would leave
    // them dangling.
    std::vector<std::unique_ptr<SeasonRewardPreviewSettings>> _owned;
    List _all;
    NameMap<List> _bySeason;
};

} // namespace Purrfold
