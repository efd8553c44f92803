/*
 * Writes a small set of game tables into the fixture's folder, spoils them in one way per case and
 * compares what CheckData reports with the expected text. The constructor leaves tables that yield
 * no fault, so whatever Check returns later stems from the test's own change. Check reads the
 * folder anew at each call, which lets a test rewrite a table and ask again. One test turns to
 * FindLostParts and FindCutTables instead, which look for tables that are missing or cut short.
 * Messages are matched word for word, so a new wording in the checker has to be repeated here.
 */
#include "data/check/CheckData.h"

#include "data/DataTest.h"
#include "engine/testing/GameContent.h"

namespace Purrfold {

namespace {

// The smallest game whose tables are in order. Each test breaks one of them.
struct DataCheck : DataTest {
    // The order counts: the loop gives each listed table a bare header, and later calls replace
    // some of them with real rows, as happens to shop_items. The rows lean on each other by name
    // (grid on items, terrains and died_lands, shop on items), so a change to one table can make
    // another one faulty.
    DataCheck() {
        for (const char* table : {"shop_item_types",
                                  "cat_types",
                                  "cats",
                                  "cat_power",
                                  "enemies",
                                  "aviaries",
                                  "aviary_states",
                                  "reward_choosers",
                                  "conditions",
                                  "constants",
                                  "presets",
                                  "shop_items",
                                  "social_networks",
                                  "collection_rewards",
                                  "calendar_rewards",
                                  "ads/ads_placements",
                                  "automerger_types",
                                  "automerger_levels",
                                  "automerger_views",
                                  "events",
                                  "Seasons/seasons",
                                  "Seasons/season_quests",
                                  "Seasons/season_rewards_preview",
                                  "Daily/daily_quests",
                                  "exit_notifications",
                                  "item_parts",
                                  "camp_items",
                                  "goods",
                                  "reports",
                                  "names",
                                  "isles",
                                  "promo_codes",
                                  "special_offers",
                                  "offer_groups/offer_groups",
                                  "offer_groups/offer_groups_conditions_priority",
                                  "offers_showcase",
                                  "subscriptions",
                                  "timed_chest",
                                  "choices",
                                  "boosters",
                                  "multi_stuff",
                                  "level_rewards",
                                  "level_cycle_rewards",
                                  "level_items",
                                  "speed_levels",
                                  "showcase_tags",
                                  "levels"})
            Table(table, "name\n");
        std::filesystem::copy(GameContent() / "Data/game.csv", folder / "Data/game.csv");
        Table("camp_old_to_new", "");
        Table("player", "money\ncoins:10\n");
        // The grid below uses s and d2, so both need a record here. A d3 on the grid would be
        // reported.
        Table("died_lands", "name\ns\nd2\n");
        std::ofstream(folder / "Data" / "terrains.json") << R"({"data": [{"textID": "grass"}]})";
        Table("rewards", "@,name,method,stuff,end\n@,coins,instant,money:coins:5,-\n");
        Table("collection_types", "name\nyarn,yarn,yarn,yarn_1,true,-\n");
        // yarn_1 merges into yarn_2, and yarn_2 into coins, which is a name from rewards and not
        // an item. Both kinds of merge result have to pass.
        Table("items",
              "name,label,description,picture,type,tags,level,rarity,size,collect,6,7,8,9,group,merge\n"
              "yarn_1,yarn,yarn,yarn_1,yarn,-,1,Common,1x1,-,-,-,-,-,-,yarn_2\n"
              "yarn_2,yarn,yarn,yarn_1,yarn,-,2,Common,1x1,-,-,-,-,-,-,coins\n");
        Texts("yarn", "yarn");
        Table("shop_items", "name,sells,a,b,cost,growth,c,d,top,stars,until,unlocks,tap,left\n"
                            "yarn_1,yarn_1,yarn_1,yarn_1,coins:20,-,-,-,-,0,0,-,false,2-4\n");
        Table("Translates/loading_tips", "key,ru,en,de,fr,es,it,ko,pt\ntip,a,a,a,a,a,a,a,a\n");
        Table("Levels/one/level", "key,value\n");
        for (const char* table : {"cats", "enemies", "shop"})
            Table("Levels/one/" + std::string(table), "name\n");
        // The header numbers the columns and the first cell of each line numbers the row. A filled
        // cell begins with a ground that terrains.json must know, while a bare dash names none.
        Table("Levels/one/grid", ",1,2\n1,grass-a-yarn_1,grass-d2c5\n2,-,grass-s\n");
    }
    // Rewrites the whole table of general texts with the given English and German text for yarn;
    // the other languages get x. The texts go in without quotes, so a comma in one of them would
    // shift the cells behind it.
    void Texts(const std::string& english, const std::string& german) const {
        std::string table = "key,ru,en,de,fr,es,it,ko,pt\nyarn,x," + english + "," + german + ",x,x,x,x,x\n";
        for (const char* key : {"short_days", "short_hours", "short_minutes", "short_seconds",
                                "rarity_common", "rarity_uncommon", "rarity_rare", "rarity_epic",
                                "rarity_legendary", "rarity_mythical", "stack_amount_description"})
            table += std::string(key) + ",я,a,a,a,a,a,a,a\n";
        // Each of the eight languages needs three plural forms in a single cell. Without the
        // quotes the commas would split them into three cells.
        table += "plural_days";
        for (int i = 0; i < 8; ++i)
            table += ",\"a,b,c\"";
        Table("Translates/general", table + "\n");
    }
    // Joins the faults in the order they are reported, each with a line break behind it. An empty
    // string thus means that nothing was found, and a test can compare the full list at once.
    std::string Check() const {
        std::string text;
        for (const auto& fault : CheckData(Resources({folder})))
            text += fault + "\n";
        return text;
    }
};

TEST_F(DataCheck, TablesThatLostTheirEndAreNamed) {
    std::filesystem::remove_all(folder / "Data");
    std::filesystem::create_directories(folder / "Data");
    std::ofstream(folder / "Data/constants.csv") << "key,value\npower_max,20\nmax_que";
    std::ofstream(folder / "Data/fewest_lines.csv")
        << "table,lines\nconstants.csv,2\nitems.csv,4\ncats.csv,4\nnames.csv,2\n";
    std::ofstream(folder / "Data/items.csv") << "name\none\ntwo\n";
    std::ofstream(folder / "Data/names.csv") << "name\none\n";
    const auto faults = FindLostParts(Resources({folder}));
    // Looks for a whole message, not a part of one, and does not care about the order of the
    // faults.
    const auto tells = [&](const char* fault) { return std::ranges::find(faults, fault) != faults.end(); };
    EXPECT_TRUE(tells("constants.csv:3: the table breaks off in the middle of a line"));
    EXPECT_TRUE(tells("items.csv: only 3 lines are left of at least 4"));
    EXPECT_TRUE(tells("cats.csv: the table is missing"));
    EXPECT_FALSE(tells("names.csv: only 2 lines are left of at least 2"));
    EXPECT_TRUE(tells("constants.csv: \"max_quests\" is missing"));
    EXPECT_FALSE(tells("constants.csv: \"power_max\" is missing"));
    EXPECT_EQ(FindLostParts(Resources({GameContent()})), std::vector<std::string>());
    // Opening the stream already empties the file. constants.csv is still cut at this point, yet
    // one fault in all is expected.
    std::ofstream(folder / "Data/fewest_lines.csv") << "";
    EXPECT_EQ(FindCutTables(Resources({folder})).size(), 1u) << "that list may be cut, too";
}

} // namespace

// The other tests rest on this one: if the untouched tables gave a fault, their exact comparisons
// would fail for a reason that has nothing to do with them.
TEST_F(DataCheck, FindsNothingWhereAllIsWell) {
    EXPECT_EQ(Check(), "");
}

TEST_F(DataCheck, NamesThePlaceOfEachFault) {
    // Cells 2 to 7 of an item row, shared by the cases that spoil a later cell.
    const std::string item = "yarn,yarn,yarn_1,yarn,-,1,";
    struct Case {
        std::string table, text, fault;
    };
    const Case cases[] = {
        {"items", "name\nyarn_1," + item + "Common,1x1,-,-,-,-,-,-,yarn_9\n",
         "items.csv:2: merge result \"yarn_9\" does not exist (cell 16)\n"},
        {"items",
         "name,l,d,p,type,t,level,rarity,size\nyarn_1," + item + "Common,1x1\nyarn_2," + item +
             "Common,huge\nyarn_3," + item + "Common,tiny\n",
         "items.csv:4: \"tiny\" is no size such as 2x3 (size)\n"},
        {"rewards",
         "@,name,method,stuff,end\n@,coins,instant,money:coins:5,-\n@,gift,instant,\"star:1\nitem:wool\",-\n",
         "rewards.csv:3: item \"wool\" does not exist (stuff)\n"},
        {"conditions", "name,text\nrich,user.resource_coins>5&&poor\n",
         "conditions.csv:2: condition \"poor\" does not exist (text)\n"},
        {"Levels/one/grid", ",1\n1,grass-d3\n2,sand-a-wool\n",
         "Levels/one/grid.csv:2: dead land d3 has no record in died_lands (1)\n"},
        {"Levels/one/grid", ",1\n1,grass-ac\n",
         "Levels/one/grid.csv:2: no number behind \"c\" in \"ac\" (1)\n"},
        {"Levels/one/grid", ",1\n1,grass-a-yarn_1-many\n",
         "Levels/one/grid.csv:2: \"many\" is no amount in \"grass-a-yarn_1-many\" (1)\n"},
        {"Levels/one/grid", ",1\n1,grass-a\n2,sand-a-wool\n",
         "Levels/one/grid.csv:3: item \"wool\" does not exist (1)\n"},
        {"calendar_rewards", "day,rewards\n1,\"coins\nsilver\"\n",
         "calendar_rewards.csv:2: reward \"silver\" does not exist (rewards)\n"},
        {"calendar_rewards", "day,rewards\n1,coins\n3,coins\n", "calendar_rewards.csv:3: day 2 is missing\n"},
        {"camp_items", "item,column,row,counter\nyarn_9,1,1,-\n",
         "camp_items.csv:2: item \"yarn_9\" does not exist (item)\n"},
        {"camp_items", "item,column,row,counter\nyarn_1,l,1,-\n", "camp_items.csv:2: "},
        {"presets", "id,store_id\n7,-,a,a,0.99,USD,coins:5,-,-,-,cons,0,true,true,0,-\n",
         "presets.csv:2: product 7 has no store id: nobody can buy it\n"},
        {"Levels/one/shop", "slot,goods,life_time,needs,type\nyarn,yarn_1:100:1,-,-,regular_shop\n",
         "Levels/one/shop.csv:2: \"yarn\" has a stock, but no lifetime after which it returns\n"},
        {"constants", "key,value\npower,5\n", "constants.csv:2: there is no constant \"power\""},
        {"conditions", "name,text\nfew,level.moves<5\n",
         "conditions.csv:2: nothing answers to \"moves\" with such a value: the condition fails (text)\n"},
        {"conditions", "name,text\ntidy,stat.dead<5&&stat.mud<1\n",
         "conditions.csv:2: nothing answers to \"mud\" with such a value: the condition fails (text)\n"},
        {"conditions", "name,text\nhen,!egg\negg,stat.dead>1||hen\n",
         "conditions.csv:3: condition \"egg\" refers to itself\n"},
    };
    for (const Case& broken : cases) {
        const auto file = folder / "Data" / (broken.table + ".csv");
        // The copy throws if the table does not exist or if kept is still there, so a case can
        // only replace a table that the constructor wrote.
        std::filesystem::copy_file(file, folder / "kept");
        Table(broken.table, broken.text);
        const std::string faults = Check();
        // Only a part of the output has to match, since one broken table may raise further faults.
        // The check does not end the test on failure, so the table is still put back.
        EXPECT_NE(faults.find(broken.fault), faults.npos) << broken.fault << "is not among\n" << faults;
        // Renaming replaces the broken table and removes kept in one step, which leaves sound
        // tables and a free name for the next case.
        std::filesystem::rename(folder / "kept", file);
    }
}

TEST_F(DataCheck, NamesABoardWhoseQuestsWouldCoverThePlayersOwn) {
    // Inside the loop, folder is this prefix and hides the fixture's path of the same name. The
    // empty prefix picks the name mine, the other one theirs.
    for (const char* folder : {"", "Levels/one/"}) {
        const std::string name = *folder ? "theirs" : "mine";
        Table(folder + std::string("quests"), name + ",story,yarn,yarn,yarn_1,auto," + name + "\n");
        Table(folder + std::string("quest_aims"), name + ",merge,yarn,yarn_1,,,,yarn_1,false,1\n");
        Table(folder + std::string("quest_marks"), "");
    }
    EXPECT_EQ(Check(), "Levels/one/quests.csv:1: group \"story\" of quest \"theirs\" is the player's own\n");
}

// That a reward holds it is not enough: somebody must give the reward.
TEST_F(DataCheck, FindsWhatTheAlbumShowsAndNothingGives) {
    const auto item = [](const std::string& name, const std::string& merge) {
        std::string between;
        // Fills the 25 cells between the merge result, which is cell 16, and the 42nd cell, whose
        // true puts the item in the album.
        for (int cell = 16; cell < 41; ++cell)
            between += ",-";
        return name + ",yarn,yarn,yarn_1,yarn,-,1,Common,1x1,-,-,-,-,-,-," + merge + between + ",true\n";
    };
    Table("items", "name\n" + item("yarn_1", "yarn_2") + item("yarn_2", "-") + item("yarn_3", "-"));
    Table("rewards",
          "@,name,method,stuff,end\n@,coins,instant,money:coins:5,-\n@,wool,instant,item:yarn_3,-\n");
    EXPECT_EQ(Check(), "items.csv:4: the album shows \"yarn_3\", and nothing gives it\n");
    // Now a calendar day hands out the reward wool, and with it yarn_3, so the fault goes away.
    Table("calendar_rewards", "day,rewards\n1,wool\n");
    EXPECT_EQ(Check(), "");
}

// Names in braces are compared with the English text. German has another name and the remaining
// languages have none, so all seven are reported, in the order of the columns.
TEST_F(DataCheck, WantsEveryTextInEveryLanguage) {
    Texts("{count} balls", "{number} Knäuel");
    EXPECT_EQ(
        Check(),
        "Translates/general.csv:2: the Russian text of \"yarn\" has other {names} than the English one (ru)\n"
        "Translates/general.csv:2: the German text of \"yarn\" has other {names} than the English one (de)\n"
        "Translates/general.csv:2: the French text of \"yarn\" has other {names} than the English one (fr)\n"
        "Translates/general.csv:2: the Spanish text of \"yarn\" has other {names} than the English one (es)\n"
        "Translates/general.csv:2: the Italian text of \"yarn\" has other {names} than the English one (it)\n"
        "Translates/general.csv:2: the Korean text of \"yarn\" has other {names} than the English one (ko)\n"
        "Translates/general.csv:2: the Portuguese text of \"yarn\" has other {names} than the English one "
        "(pt)\n");
    // An empty text counts as missing and gives a single fault.
    Texts("yarn", "");
    EXPECT_EQ(Check(), "Translates/general.csv:2: the German text of \"yarn\" is missing (de)\n");
}

// Pictures are checked against the list in the art folder. The constructor writes no such list,
// and the check of its tables says nothing about pictures. The list made here has each part of
// moss but the left border, so exactly that one is named.
TEST_F(DataCheck, TellsOfGroundThatHasNoPictures) {
    std::filesystem::create_directories(folder / "art");
    std::ofstream list(folder / "art/terrain.csv");
    list << "name,source\n";
    for (const char* known :
         {"yarn_1", "booster_cat_speed", "booster_player_power", "booster_player_max_money"})
        list << known << ",x\n";
    for (const char* part : {"Top", "Right", "Bottom", "Left", "Wall", "PlaneEven", "PlaneOdd"})
        list << "moss_" << part << ",x\nmoss_dead_" << part << ",x\n";
    for (const char* part : {"TopBorder", "RightBorder", "BottomBorder"})
        list << "moss_" << part << ",x\n";
    // The rows may still sit in the stream's buffer, so the file has to be closed before Check
    // reads it.
    list.close();
    // The ground glass has an empty prefab and must not lead to a fault; only grass asks for the
    // pictures of moss.
    std::ofstream(folder / "Data/terrains.json")
        << R"({"data": [{"textID": "grass", "prefab": "moss"}, {"textID": "glass", "prefab": ""}]})";
    EXPECT_EQ(Check(), "terrains.json: picture \"moss_LeftBorder\" does not exist\n");
}

// A table that is gone becomes a fault in the list instead of an exception that leaves Check. The
// message gives the path with a backslash and without the file's extension.
TEST_F(DataCheck, TellsOfAMissingTable) {
    std::filesystem::remove(folder / "Data" / "goods.csv");
    EXPECT_EQ(Check(), "No resource with path Data\\goods exists\n");
}

} // namespace Purrfold
