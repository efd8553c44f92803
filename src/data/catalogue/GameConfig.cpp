/*
 * Fills the game's one configuration from a table of key and value rows. Each key is looked up in
 * a fixed map of setters, and the setter found reads the value column and writes the member it
 * stands for. A member whose key has no row keeps its default from the header. Rows may come in
 * any order.
 */
#include "data/catalogue/GameConfig.h"

#include "data/catalogue/RecordReader.h"

namespace Purrfold {

namespace {

constexpr int VALUE = 1;

using SetGameValue = void (*)(GameConfig&, const RecordReader&);
// The rarity is a template argument, so one function body yields a separate plain function pointer
// for each colour key. A later row for the same rarity replaces the colour.
template <Rarity rarity> void SetColour(GameConfig& config, const RecordReader& row) {
    config.Rarities.insert_or_assign(rarity, RarityData(rarity, row.Color(VALUE)));
}
// The subscript makes the view on first use, so the picture and the icon of a booster may be read
// in either order.
template <BoosterName name> void SetPicture(GameConfig& config, const RecordReader& row) {
    config.BoosterViews[name].Image = row.Image(VALUE);
}
template <BoosterName name> void SetIcon(GameConfig& config, const RecordReader& row) {
    config.BoosterViews[name].Icon = row.Image(VALUE);
}

const std::map<std::string_view, SetGameValue> gameValues = {
    {"fps", [](auto& c, auto& row) { c.FPS = row.Int(VALUE); }},
    {"engine_log", [](auto& c, auto& row) { c.EnableEngineLog = row.Bool(VALUE); }},
    {"display_fps", [](auto& c, auto& row) { c.DisplayFps = row.Bool(VALUE); }},
    {"display_version", [](auto& c, auto& row) { c.DisplayAppVersion = row.Bool(VALUE); }},
    {"test_server", [](auto& c, auto& row) { c.UseRCServer = row.Bool(VALUE, true); }},
    {"failed_purchase_form", [](auto& c, auto& row) { c.FailedPurchaseFormUrl = row.String(VALUE); }},
    {"support_server", [](auto& c, auto& row) { c.SupportUrl = row.String(VALUE); }},
    {"coding_phrase", [](auto& c, auto& row) { c.CodingPhrase = row.String(VALUE); }},
    {"colour_common", SetColour<Rarity::COMMON>},
    {"colour_uncommon", SetColour<Rarity::UNCOMMON>},
    {"colour_rare", SetColour<Rarity::RARE>},
    {"colour_epic", SetColour<Rarity::EPIC>},
    {"colour_legendary", SetColour<Rarity::LEGENDARY>},
    {"colour_mythical", SetColour<Rarity::MYTHICAL>},
    {"picture_cat_speed", SetPicture<BoosterName::CAT_SPEED>},
    {"picture_player_power", SetPicture<BoosterName::PLAYER_POWER>},
    {"picture_player_max_money", SetPicture<BoosterName::PLAYER_MAX_MONEY>},
    {"icon_cat_speed", SetIcon<BoosterName::CAT_SPEED>},
    {"icon_player_power", SetIcon<BoosterName::PLAYER_POWER>},
    {"icon_player_max_money", SetIcon<BoosterName::PLAYER_MAX_MONEY>},
};

} // namespace

GameConfig::GameConfig() {
    std::size_t known = 0;
    ReadTable("game", [&](const RecordReader& row) {
        const auto set = gameValues.find(row.Text(0));
        // An unknown key returns here, before the count goes up, and changes no member.
        if (set == gameValues.end()) return ReportFault("nobody reads \"" + row.Text(0) + "\"");
        set->second(*this, row);
        ++known;
    });
    // The map has 20 keys, so 19 recognised rows are enough to bring this note.
    if (known < gameValues.size()) NoteFault("game.csv lacks a value that the game has a use for");
}

} // namespace Purrfold
