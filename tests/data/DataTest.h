// A game that knows only the tables that the test writes.
#pragma once

#include "data/ConditionSources.h"
#include "engine/base/Connection.h"
#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/files/Resources.h"

#include <filesystem>
#include <fstream>

#include <unistd.h>

namespace Purrfold {

struct DataTest : testing::Test {
    GameContext context;
    std::filesystem::path folder;
    std::string errors; // logged, a line each
    Connection listening;

    DataTest() {
        const auto* test = testing::UnitTest::GetInstance()->current_test_info();
        folder = std::filesystem::temp_directory_path() / ("purrfold-" + std::to_string(getpid()) + "-" +
                                                           test->test_suite_name() + "." + test->name());
        std::filesystem::create_directories(folder);
        context.Bind(std::make_unique<Resources>(std::vector{folder}));
        Service<Random>().Seed(7);
        Service<LogHub>().SetConsole(false);
        listening = Service<LogHub>().Listen([this](const LogLine& line) {
            if (line.type != LogType::Log) errors += line.message + "\n";
        });
    }
    ~DataTest() override { std::filesystem::remove_all(folder); }

    // `Table("Levels/level_1/shop", ...)`, below `Data`.
    void Table(const std::string& name, std::string_view text) const {
        const auto path = folder / "Data" / (name + ".csv");
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path, std::ios::binary) << text;
    }
    // Plain items of one cell, all of one type, and nothing else in the catalogue.
    void ItemTables(const std::vector<std::string>& names) const {
        for (const char* table : {"shop_item_types", "cat_types", "cats", "cat_power", "enemies", "aviaries",
                                  "aviary_states", "reward_choosers"})
            if (!std::filesystem::exists(folder / "Data" / (std::string(table) + ".csv")))
                Table(table, "name\n");
        Table("collection_types", "name\nthing,-,-,picture,-,-,-,-\n");
        std::string items = "name\n";
        for (const auto& name : names) {
            items += name + ",-,-,-,thing,-,1,Common,1x1";
            for (int cell = 9; cell < 60; ++cell)
                items += ",-";
            items += "\n";
        }
        Table("items", items);
    }
    bool Logged(std::string_view text) const { return errors.find(text) != errors.npos; }
};

// How often something comes true in a thousand tries.
template <class Try> int OfThousand(Try attempt) {
    int hits = 0;
    for (int i = 0; i < 1000; ++i)
        hits += attempt() ? 1 : 0;
    return hits;
}

// What a call throws, in words; empty when it does not.
template <class Call> std::string ErrorOf(Call call) {
    try {
        call();
    } catch (const std::exception& error) {
        return error.what();
    }
    return "";
}

} // namespace Purrfold
