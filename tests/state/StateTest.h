// A game with the real tables, some of them replaced by the test, a clock that the test moves, and a save
// folder of its own. What the states report is written down.
#pragma once

#include "data/catalogue/ConstantsLoader.h"
#include "data/settings/AllSettings.h"
#include "data/settings/Settings.h"
#include "engine/base/Log.h"
#include "engine/files/Resources.h"
#include "engine/files/TestFolder.h"
#include "engine/testing/GameContent.h"
#include "framework/observe/SignalBus.h"
#include "state/Clock.h"
#include "state/money/MaxMoney.h"
#include "state/outside/Location.h"
#include "state/outside/QuestReports.h"
#include "state/outside/Reporting.h"
#include "state/outside/Rewards.h"
#include "state/player/PlayerJState.h"
#include "state/player/SavedPlayerFigures.h"
#include "state/save/PlayerPersistence.h"

#include <filesystem>
#include <fstream>

namespace Purrfold {

// Time stands still unless a test sets now or calls Wait.
struct TestClock final : ServerClock {
    ServerTime now = ServerTime::FromUnixSeconds(1'800'000'000); // 15.1.2027, 08:00
    bool isTold = true;                                          // by the server
    ServerTime Now() const override { return now; }
    bool IsTold() const override { return isTold; }
};

struct TestReports final : IGameLogging, QuestReports {
    std::vector<std::string> aims, events;
    LogValues properties;
    // Called after the code has been added to aims, so a handler already finds it there; left
    // empty, it is skipped.
    std::function<void(std::string_view)> onAim;

    void ProgressAim(std::string_view code, const AimParameters&) override {
        aims.emplace_back(code);
        if (onAim) onAim(code);
    }
    void SetUserProperties(const LogValues& values) override {
        for (const auto& [name, value] : values)
            properties[name] = value;
    }
    void OnAnyEvent(std::string_view name, const LogValues&) override { events.emplace_back(name); }
};

struct TestRewards final : Rewards {
    std::string given;
    bool isCampOpen = true;
    // Returns what could not be paid: everything while the camp is closed, nothing while it is
    // open. Paid goods are appended to given with no separator between calls.
    StuffList Pay(const StuffList& goods, PaidTo, RewardSource, const RewardOptions&) override {
        if (!isCampOpen) return goods;
        given += StuffBase::ToString(goods);
        return {};
    }
};

struct StateTest : testing::Test {
    GameContext context;
    TestFolder folder;
    std::string errors; // logged, a line each
    // Declared after errors, so errors outlives it; the listener writes there.
    Connection listening;
    // Refers to the object that context owns once the constructor has bound it.
    TestClock& clock;
    TestReports reports;
    TestRewards rewards;

    StateTest()
        : clock(*new TestClock) {
        // The test's folder comes before the real content, so a table written there is found
        // first.
        context.Bind(
            std::make_unique<Resources>(std::vector<std::filesystem::path>{folder.path, GameContent()}));
        context.Bind<ServerClock>(std::unique_ptr<ServerClock>(&clock));
        context.Lend<IGameLogging>(&reports);
        context.Lend<QuestReports>(&reports);
        context.Lend<Rewards>(&rewards);
        Service<LogHub>().SetConsole(false);
        listening = Service<LogHub>().Listen([this](const LogLine& line) {
            // Ordinary lines are left out, so an empty errors means that nothing worse than plain
            // logging was reported.
            if (line.type != LogType::Log) errors += line.message + "\n";
        });
        BindSavedState(context);
        // The quoted cell holds three lines: caps of 100 coins, 1000 gems and 60 stones. The
        // player starts with 50 coins. Tests count on these numbers.
        Table("player", "money,max,cat,power,stars,play,camp,nursery,sound\n"
                        "coins:50,\"coins:100\ngems:1000\nstones:60\",5,20,0,true,true,false,true\n");
    }

    void Table(const std::string& name, std::string_view text) const {
        const auto path = folder / "Data" / (name + ".csv");
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path, std::ios::binary) << text;
    }
    // Tests that open a board call this first; the constructor does not.
    void StartSettings() {
        BindSettings(context);
        for (ISettings* settings : AllSettings(context))
            settings->Initialize();
    }
    // PlayerPersistence takes over the new player, and the reference returned is to the current
    // one, so use it only until another state is set or loaded.
    PlayerJState& NewPlayer() {
        MaxMoney::Instance().InitBaseValues();
        PlayerPersistence::Instance().SetState(
            std::make_unique<PlayerJState>(PlayerLoader::Instance().Get()));
        return Player();
    }
    // Moves the clock only; no scheduled work is run by this.
    void Wait(std::int64_t seconds) { clock.now = clock.now.PlusSeconds(seconds); }
    bool Logged(std::string_view text) const { return errors.find(text) != errors.npos; }
};

} // namespace Purrfold
