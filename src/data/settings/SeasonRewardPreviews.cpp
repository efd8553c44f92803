/*
 * Turns the season preview table into records and lists them twice, all together and by season, in
 * the order they are read. View types are read strictly: an unknown word throws instead of falling
 * back to a default. Load empties the records and both lists together before it fills them again.
 */
#include "data/settings/SeasonRewardPreviews.h"

#include "data/catalogue/RecordReader.h"

namespace Purrfold {

namespace {

SeasonSubsViewType ReadSubsView(std::string_view word) {
    if (word == "gold") return SeasonSubsViewType::GOLD;
    if (word == "platinum") return SeasonSubsViewType::PLATINUM;
    if (word == "upgrade") return SeasonSubsViewType::UPGRADE;
    throw std::invalid_argument("Not supported Season Showcase View Type");
}

// Nothing in the cell means NONE. It is tested first because whatever matches no line below
// throws.
SeasonShowcaseViewType ReadShowcaseView(const std::string& word) {
    if (IsNothing(word)) return SeasonShowcaseViewType::NONE;
    if (word == "coin") return SeasonShowcaseViewType::COIN;
    if (word == "stone") return SeasonShowcaseViewType::STONE;
    if (word == "booster") return SeasonShowcaseViewType::BOOSTER;
    if (word == "showcase") return SeasonShowcaseViewType::SHOWCASE;
    if (word == "info") return SeasonShowcaseViewType::INFO;
    throw std::invalid_argument("Not supported season showcase view type " + word);
}

} // namespace

void CSVResourceSeasonRewardPreviewSettingsProvider::Load() {
    _owned.clear();
    _all.clear();
    _bySeason = {};
    ReadTable("Seasons\\season_rewards_preview", [this](const RecordReader& row) {
        SeasonRewardPreviewSettings preview;
        preview.SeasonName = row.OptionalName(0, NameKind::Season);
        // Only a cell without a value counts as "gold"; a misspelt word throws.
        preview.SeasonSubsViewType = ReadSubsView(row.Row()[1].value_or("gold"));
        preview.SeasonShowcaseViewType = ReadShowcaseView(row.Text(2));
        preview.CatpowerRequirement = row.Int(3);
        preview.Title = row.OptionalTextKey(4);
        preview.InfoImage = row.Image(5);
        preview.InfoDescription = row.OptionalTextKey(6);
        preview.ShowcaseImage = row.Image(7);
        preview.ShowcaseDescription = row.OptionalTextKey(8);

        // Each record has its own place on the heap, so the pointer stays good when _owned grows
        // and moves its elements.
        const auto* added = _owned.emplace_back(std::make_unique<SeasonRewardPreviewSettings>(preview)).get();
        _all.push_back(added);
        // The first row of a season makes its list and later rows find it.
        List* season = _bySeason.Find(preview.SeasonName);
        (season ? *season : _bySeason.Set(preview.SeasonName, List())).push_back(added);
    });
}

} // namespace Purrfold
