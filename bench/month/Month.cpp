// A player who lives in the game for a month, three visits of ten minutes a day, on the real rules.
//
//     month [days] [words]   the three kinds of players, a table each, a line for each day
//     month hours            the first two hours at home in one go, a line for each ten minutes
//     month islands [NAME]   how long each island takes, and how long a newcomer stands before it without a
//     move
#include "app/IslandTurns.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ItemData.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/rewards/RewardLoader.h"
#include "month/HomeTurns.h"
#include "month/QuietGame.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <set>

using namespace Purrfold;

namespace {

constexpr int lessons = 7;         // islands, before the camp opens
constexpr int usualCatPower = 150; // of who sails on from there
constexpr double turnSeconds = 2, minute = 60, hour = 3600, day = 24 * hour;

bool isWordy = false; // what he did and has, too

enum class Purse { NeverPays, WatchesFilms, PaysALittle };

struct Diary {
    int useful = 0, idle = 0;
    std::map<std::string, int> acts;
    std::map<MoneyName, int> earned, spent;
    std::vector<double> waiting; // minutes of work that each visit found
    std::vector<std::string> news;
};

class Resident {
public:
    Resident(Purse purse, unsigned seed)
        : _purse(purse)
        , game(seed) {
        game.watchesFilms = purse == Purse::WatchesFilms;
        _life += Player().Money->OnMoneyGiven.Connect(
            [this](MoneyName name, int amount, const ItemState*) { diary.earned[name] += amount; });
        _life += Player().Money->OnMoneyTaken.Connect(
            [this](MoneyName name, int amount) { diary.spent[name] += amount; });
        game.Open();
    }

    // Errands of the day that were given, and how often each was not done by its evening.
    std::map<std::string, int> undoneErrands;
    int errands = 0;
    void EndDay() {
        const DailyQuestState& today = Player().DailyQuests;
        errands += int(today.FinishedQuests.Size() + today.Quests.size());
        for (const QuestPointer& quest : today.Quests)
            ++undoneErrands[quest->Name];
    }

    // True: he has won it.
    bool PlayIsland(const std::string& name, double mostMinutes = 20) {
        const int power = LevelLoader::Instance().Get(name)->Power;
        game.Enter(name, power);
        IslandTurns turns;
        const auto progress = Player().GetLevelByName(name);
        const int before = progress->Count();
        islandTurns = islandIdle = longestWait = 0;
        for (int wait = 0; islandTurns < int(mostMinutes * minute / turnSeconds); ++islandTurns) {
            if (game.HasLeft() || progress->Count() > before || game.Board().levelState.IsFailed) break;
            const bool isUseful = game.Board().IsStarted() && turns.Act(game.Board());
            wait = isUseful ? 0 : wait + 1;
            islandIdle += !isUseful;
            longestWait = std::max(longestWait, wait);
            Count(isUseful, "island");
            game.Play(turnSeconds);
        }
        const bool hasWon = progress->Count() > before;
        for (int i = 0; i < 30 && hasWon && !game.HasLeft(); ++i)
            game.Play(1);
        if (hasWon && before == 0) diary.news.push_back(name);
        return hasWon;
    }

    // At home as long as there is work, and then to an island, if he has the power.
    void Visit(double minutes) {
        game.Open();
        game.Enter("Camp");
        if (_purse == Purse::WatchesFilms) WatchAFilm();
        turns.Reset();
        const double begun = game.Now(), end = begun + minutes * minute;
        constexpr int lull = 8;
        for (int idleInARow = 0; game.Now() < end && (staysHome || idleInARow < lull);) {
            const std::string act = turns.Act(game.Board(), game.Agents());
            if (act == "improve") diary.news.push_back("a landmark");
            const bool isUseful = !act.empty() && act != HomeTurns::waits;
            Count(isUseful, act);
            idleInARow = isUseful ? 0 : idleInARow + 1;
            game.Play(turnSeconds);
        }
        diary.waiting.push_back((game.Now() - begun) / minute);
        if (!staysHome && GoToAnIsland()) game.Enter("Camp");
        Learn();
        game.Close();
    }

    void Buy(std::string_view product) {
        const PresetData* preset = PresetsLoader::Instance().Get(product);
        if (!preset) return;
        Player().RegisterPurchase(preset->Price);
        StuffList goods = ToStuffList(preset->Money);
        for (const RewardData* reward : preset->Rewards())
            goods.insert(goods.end(), reward->Stuff.begin(), reward->Stuff.end());
        Player().OwedToCamp.insert(Player().OwedToCamp.end(), goods.begin(), goods.end());
        diary.news.push_back("[bought " + std::string(product) + "]");
    }

    // What he has seen for the first time.
    void Learn() {
        for (const std::string& name : Player().KnownItemsAndCats) {
            if (!_known.insert(name).second) continue;
            const ItemData* item = ItemLoader::Instance().Get(name);
            const auto has = [&](const char* tag) { return item && std::ranges::count(item->Tags, tag) > 0; };
            if (!item || has("Houses") || has("Sources") || has("Stores") || has("Wonders") ||
                item->Width > 1)
                diary.news.push_back(name);
        }
        for (const auto& helper : game.Agents().automergers.All())
            if (const std::string look = helper->state->GetLevelData()->AnimKey; _known.insert(look).second)
                diary.news.push_back(look);
        const int clouds = Player().CloudsUnlockedTotalCount();
        if (clouds > _clouds) diary.news.push_back(std::to_string(clouds - _clouds) + " cloud(s)");
        _clouds = clouds;
    }

    Diary diary;
    HomeTurns turns;
    int islandTurns = 0, islandIdle = 0, longestWait = 0;
    bool staysHome = false;

private:
    void Count(bool isUseful, const std::string& act) {
        ++(isUseful ? diary.useful : diary.idle);
        ++diary.acts[act];
    }

    void WatchAFilm() {
        ++game.films;
        if (const RewardData* gift = RewardLoader::Instance().Get("reward_default"))
            WorldRewards::Instance().GiveAndForget({gift}, RewardSource::SHOP);
    }

    // The next one that he has not won; later on one after another again.
    bool GoToAnIsland() {
        Player().UpdateLastLevel();
        const auto& levels = Player().Levels;
        std::string name;
        for (const auto& level : levels)
            if (level->Count() == 0) {
                name = level->Name;
                break;
            }
        if (name.empty()) name = levels[_next++ % levels.Count()]->Name;
        const LevelData* data = LevelLoader::Instance().Get(name);
        if (!data || Player().Power() < data->Power) return false;
        PlayIsland(name);
        return true;
    }

    const Purse _purse;

public:
    QuietGame game;

private:
    Lifetime _life;
    std::set<std::string> _known;
    int _clouds = 0, _next = 7;
};

int Purse_(MoneyName name) {
    return Player().Money->GetMoneyValue(name);
}

void PrintHead() {
    std::printf("%4s %6s %5s %-15s %13s %11s %9s %6s %7s %6s %5s %5s  %s\n", "day", "useful", "idle",
                "work found, min", "coins +/-", "gems +/-", "purse", "power", "alive", "free", "cats",
                "isles", "new");
}

void PrintDay(int number, Resident& player) {
    Diary& diary = player.diary;
    std::string waiting, news;
    for (const double minutes : diary.waiting) {
        char text[16];
        std::snprintf(text, sizeof text, "%.0f ", minutes);
        waiting += text;
    }
    for (const std::string& one : diary.news)
        news += (news.empty() ? "" : ", ") + one;
    const auto change = [&](MoneyName name) {
        return std::to_string(diary.earned[name]) + "/" + std::to_string(diary.spent[name]);
    };
    player.game.Enter("Camp");
    const BoardIndexes& indexes = player.game.Board().board.Indexes;
    const int all = diary.useful + diary.idle;
    int isles = 0;
    for (const auto& level : Player().Levels)
        isles += level->Count() > 0;
    std::printf("%4d %5d%% %5.1f %-15s %13s %11s %4d/%4d %6d %7d %6d %5d %5d  %s\n", number,
                all ? 100 * diary.useful / all : 0, diary.idle * turnSeconds / minute, waiting.c_str(),
                change(MoneyName::COINS).c_str(), change(MoneyName::GEMS).c_str(), Purse_(MoneyName::COINS),
                Purse_(MoneyName::GEMS), Player().CatPower(), indexes.AliveFields.Count(),
                indexes.EmptyFields.Count(), int(player.game.Agents().cats.All().size()), isles,
                news.c_str());
    if (isWordy) {
        std::string acts;
        for (const auto& [name, count] : diary.acts)
            acts += " " + (name.empty() ? "nothing" : name) + " " + std::to_string(count);
        std::printf("     %s\n", acts.c_str());
        std::string items;
        for (const auto& [name, cells] : indexes.ItemsByName.All())
            if (!cells.empty()) items += " " + name + " " + std::to_string(cells.size());
        std::printf("     %s\n", items.c_str());
    }
    std::fflush(stdout);
    player.game.Close();
    diary = {};
}

void PlayTheRoad(Resident& player) {
    for (int number = 1; number <= lessons; ++number) {
        const std::string name = "level_" + std::to_string(number);
        for (int i = 0; i < 5 && !player.PlayIsland(name); ++i)
            std::printf("%s is not won\n", name.c_str());
    }
}

void LiveAMonth(Purse purse, int days) {
    static constexpr const char* titles[] = {"Never pays", "Watches films", "Pays a little"};
    std::printf("\n%s\n", titles[int(purse)]);
    PrintHead();
    Resident player(purse, 5);
    PlayTheRoad(player);
    for (int number = 1; number <= days; ++number) {
        if (purse == Purse::PaysALittle) {
            if (number == 2) player.Buy("purrfold.welcome.1");
            if (number % 10 == 5) player.Buy("purrfold.gems.2");
        }
        const double morning = day * number;
        for (const double at : {0., 5., 12.}) {
            const double pause = morning + at * hour - player.game.Now();
            if (pause > 0) player.game.Wait(pause);
            player.Visit(10);
        }
        player.EndDay();
        PrintDay(number, player);
    }
    int undone = 0;
    std::string names;
    for (const auto& [name, times] : player.undoneErrands) {
        undone += times;
        names += " " + name + " " + std::to_string(times);
    }
    std::printf("%d errands of the day, %d not done:%s\n", player.errands, undone, names.c_str());
}

void LiveTwoHours() {
    PrintHead();
    Resident player(Purse::NeverPays, 5);
    PlayTheRoad(player);
    player.diary = {};
    player.staysHome = true;
    for (int part = 1; part <= 12; ++part) {
        player.Visit(10);
        PrintDay(part * 10, player);
    }
}

void MeasureIslands(const char* only) {
    std::printf("%-9s %7s %8s %8s %s\n", "island", "turns", "minutes", "idle", "longest without a move, s");
    for (const std::string& name : LevelLoader::Instance().GetAllLevels()) {
        if (only && name != only) continue;
        constexpr int tries = 8;
        for (int seed = 1; seed <= tries; ++seed) {
            Resident player(Purse::NeverPays, unsigned(seed));
            for (int i = 0; i < 20 && !Player().GetLevelByName(name); ++i) {
                Player().Levels[Player().Levels.Count() - 1]->SetCount(1);
                Player().UpdateLastLevel();
            }
            Player().SetPower(20);
            if (Player().Levels.Count() > lessons) Player().SetCatPower(usualCatPower);
            const bool hasWon = player.PlayIsland(name, 40);
            std::printf("%-9s %7d %8.1f %8d %8.0f%s\n", name.c_str(), player.islandTurns,
                        player.islandTurns * turnSeconds / minute, player.islandIdle,
                        player.longestWait * turnSeconds, hasWon ? "" : ("  NOT WON" + WhatIsLeft()).c_str());
            std::fflush(stdout);
        }
    }
}

} // namespace

int main(int count, char** words) {
    const std::string_view what = count > 1 ? words[1] : "30";
    isWordy = std::string_view(words[count - 1]) == "words";
    if (what == "islands") {
        GameContext tables;
        Service<LogHub>().SetConsole(false);
        MeasureIslands(count > 2 ? words[2] : nullptr);
    } else if (what == "hours") {
        LiveTwoHours();
    } else {
        for (const Purse purse : {Purse::NeverPays, Purse::WatchesFilms, Purse::PaysALittle})
            LiveAMonth(purse, std::max(1, std::atoi(what.data())));
    }
}
