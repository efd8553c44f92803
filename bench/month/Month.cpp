// What the tables make of a player's life, on the real rules. For those who tune them.
//
//     month [days] [words]      three kinds of players, a line for each day; "words": what each did and has
//     month chances [N]         N players of each kind: the days without anything new, and what is left
//     month hours               the first two hours at home in one go, and the work that waits after a pause
//     month islands [NAME]      how long a newcomer plays each island, and stands there without a move
//     month festivals [visits]  how far each festival's pass goes by merging alone, at so many visits a day
//     month season [NAME]       on which day somebody who never pays completes each of a season's quests
//     month camps FOLDER        keeps the camp after 1, 7 and 30 days, for the workbench
//     month fetched FOLDER      how much the cats of camps that were kept bring home in five minutes
#include "app/IslandTurns.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/QuestLoader.h"
#include "data/catalogue/SeasonsLoader.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "engine/files/Packing.h"
#include "engine/files/SafeFile.h"
#include "month/FestivalVisits.h"
#include "month/Resident.h"
#include "quests/AimCounting.h"
#include "state/events/SeasonStateList.h"
#include "state/money/MaxMoney.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/save/SaveFile.h"

#include <cstdio>
#include <cstdlib>

using namespace Purrfold;

namespace {

// Set once in main, from the last word of the command line; PrintLine, LiveAMonth and LiveASeason
// read it.
bool isWordy = false;

// Each pair gets a space before it, so the text can follow a colon directly, and an empty map
// gives an empty text. {"": 3, "send cat": 2} becomes " nothing 3 send cat 2": the empty name is
// what HomeTurns::Act gives when he sees nothing to do.
std::string Joined(const std::map<std::string, int>& counts) {
    std::string text;
    for (const auto& [name, count] : counts)
        text += " " + (name.empty() ? "nothing" : name) + " " + std::to_string(count);
    return text;
}

// The widths must stay those of PrintLine, or the columns drift apart: there "%5d%%" fills the 6
// of "useful", and "%5d/%4d" the 10 of "purse".
void PrintHead(const char* first) {
    std::printf("%4s %6s %5s %-8s %11s %9s %10s %6s %6s %5s %5s %5s  %s\n", first, "useful", "idle", "work",
                "coins", "gems", "purse", "power", "land", "free", "cats", "isles", "new");
}

// Tells what the diary gathered since it was last emptied, then empties it, so the next line
// starts from nothing. The camp is entered for the figures of the board and closed again: the
// caller finds no board open afterwards.
void PrintLine(int number, Resident& player) {
    Diary& diary = player.diary;
    std::string waiting, news;
    // Adding a half before the cut rounds to the nearest minute: 2.4 becomes 2, 2.5 becomes 3.
    for (const double minutes : diary.waiting)
        waiting += std::to_string(int(minutes + 0.5)) + " ";
    for (const std::string& one : diary.news)
        news += (news.empty() ? "" : ", ") + one;
    const auto change = [&](MoneyName name) {
        return "+" + std::to_string(diary.earned[name]) + "-" + std::to_string(diary.spent[name]);
    };
    // Board() and Agents() need an entered board. `indexes` refers into that board, so Close has
    // to wait until its last use below.
    player.game.Enter("Camp");
    const MoneyState& money = *Player().Money;
    const BoardIndexes& indexes = player.game.Board().board.Indexes;
    // With 30 useful and 10 idle turns the line says 75%; without a single turn it says 0% instead
    // of dividing by zero. The idle turns are told in minutes, by the seconds that one turn takes.
    const int turns = diary.useful + diary.idle;
    const auto isles =
        std::ranges::count_if(Player().Levels, [](const auto& level) { return level->Count() > 0; });
    std::printf("%4d %5d%% %5.1f %-8s %11s %9s %5d/%4d %6d %6d %5d %5d %5d  %s\n", number,
                turns ? 100 * diary.useful / turns : 0, diary.idle * Resident::turnSeconds / 60,
                waiting.c_str(), change(MoneyName::COINS).c_str(), change(MoneyName::GEMS).c_str(),
                money.GetMoneyValue(MoneyName::COINS), money.GetMoneyValue(MoneyName::GEMS),
                Player().CatPower(), indexes.AliveFields.Count(), indexes.EmptyFields.Count(),
                int(player.game.Agents().cats.All().size()), int(isles), news.c_str());
    if (isWordy) {
        std::map<std::string, int> items;
        // A name whose cells are all gone is left out, so "has" lists what lies on the board now.
        for (const auto& [name, cells] : indexes.ItemsByName.All())
            if (!cells.empty()) items[name] = int(cells.size());
        std::printf("    did:%s\n    came:%s\n    has:%s\n", Joined(diary.acts).c_str(),
                    Joined(diary.came).c_str(), Joined(items).c_str());
    }
    // Output into a file or a pipe is held back in blocks; flushed, each line can be read while
    // the run goes on.
    std::fflush(stdout);
    player.game.Close();
    diary = {};
}

// Indexed with int(purse), so the order has to be that of Purse.
constexpr const char* titles[] = {"Never pays", "Watches films", "Pays a little"};

void LiveAMonth(Purse purse, int days) {
    std::printf("\n%s\n", titles[int(purse)]);
    PrintHead("day");
    Resident player(purse, 5);
    player.PlayTheLessons();
    const QuestMap story = QuestLoader::LoadPlayerQuests();
    std::map<std::string, int> doneOn;
    for (int number = 1; number <= days; ++number) {
        player.LiveADay(number);
        PrintLine(number, player);
        // The finished quests are walked whole after each day, but try_emplace leaves a name alone
        // that is already there: a quest first met on day 3 keeps its 3 when day 4 finds it again.
        for (const auto& [name, _] : Player().FinishedQuests)
            doneOn.try_emplace(name, number);
    }
    std::printf("%zu of the story's %zu quests are done%s\n", doneOn.size(), story.InOrder().size(),
                isWordy ? (", on these days:" + Joined(doneOn)).c_str() : "");
    int undone = 0;
    for (const auto& [name, times] : player.undoneErrands)
        undone += times;
    std::printf("%d errands of the day, %d left undone:%s\n", player.errands, undone,
                Joined(player.undoneErrands).c_str());
    for (const auto& [name, reached] : player.festivals)
        std::printf("%s: %s\n", name.c_str(), reached.c_str());
    if (const auto season = Player().SeasonStates->GetCurrent())
        std::printf("%s: %zu quests\n", season->Name.c_str(), season->FinishedQuests.Size());
}

// Lives 30 days and prints one line for them. The sums are taken from the diary after each day and
// the diary is then emptied, else day 2 would count the turns of day 1 once more.
void TellMonth(Purse purse, unsigned seed) {
    constexpr int days = 30;
    Resident player(purse, seed);
    player.PlayTheLessons();
    std::string dull;
    int fullPurse = 0, idle = 0, turns = 0;
    for (int number = 1; number <= days; ++number) {
        player.LiveADay(number);
        if (!player.HasSeenNews()) dull += " " + std::to_string(number);
        // The comparison adds 1 for a day that ends with as many coins as the purse can hold, and
        // 0 for another.
        fullPurse +=
            Player().Money->GetMoneyValue(MoneyName::COINS) >= MaxMoney::Instance().Get(MoneyName::COINS);
        idle += player.diary.idle;
        turns += player.diary.idle + player.diary.useful;
        player.diary = {};
    }
    // The idle share is cut to a whole number before it is taken from 100, so the useful share
    // rounds up: 1 idle turn of 3 gives 100 - 33 = 67%, where PrintLine would say 66%.
    std::printf("%-14s %4u %5d%% %6d %6d %6d %5d  %s\n", titles[int(purse)], seed, 100 - 100 * idle / turns,
                Player().CatPower(), Player().Money->GetMoneyValue(MoneyName::COINS),
                Player().Money->GetMoneyValue(MoneyName::GEMS), fullPurse,
                dull.empty() ? "none" : dull.c_str());
    std::fflush(stdout);
}

void LiveManyMonths(int players) {
    std::printf("%-14s %4s %6s %6s %6s %6s %5s  %s\n", "on day 30", "seed", "useful", "power", "coins",
                "gems", "full", "days without news");
    // Each kind of player gets the same seeds, 1 to `players`, so their lines can be compared seed
    // by seed; 5 players make 15 lines.
    for (const Purse purse : {Purse::NeverPays, Purse::WatchesFilms, Purse::PaysALittle})
        for (int seed = 1; seed <= players; ++seed)
            TellMonth(purse, unsigned(seed));
}

// The cats go on working. How much room is left then?
void LookAway() {
    std::printf("free cells before and after four minutes of looking away:");
    Resident player(Purse::NeverPays, 5);
    player.PlayTheLessons();
    // One player goes through all four visits, so each begins with what the visit before and its
    // four minutes of looking away have left.
    for (const int minutes : {3, 10, 20, 40}) {
        player.Visit(minutes, Resident::Afterwards::Waits);
        player.game.Enter("Camp");
        const BoardIndexes& indexes = player.game.Board().board.Indexes;
        const int before = indexes.EmptyFields.Count();
        // Play moves the clock, the board and the cats but takes no turn for the player, so the
        // difference between the two counts is not his doing.
        player.game.Play(4 * 60);
        std::printf(" %d %d;", before, indexes.EmptyFields.Count());
    }
    std::printf("\n");
}

void LiveTwoHours() {
    PrintHead("min");
    Resident player(Purse::NeverPays, 5);
    player.PlayTheLessons();
    // What the lessons wrote into the diary would otherwise stand in the first line.
    player.diary = {};
    // Twelve visits of 10 minutes make the two hours. A line bears the minute at which its part
    // ends: part 3 is told as 30.
    for (int part = 1; part <= 12; ++part) {
        player.Visit(10, Resident::Afterwards::Waits);
        PrintLine(part * 10, player);
    }
    // The first pair names its type because the list's type is deduced from it; the bare braces
    // after it could not give one.
    for (const auto& [hours, minutes] : {std::pair{1, 5}, {1, 5}, {10, 15}, {1, 5}, {10, 15}}) {
        player.game.Wait(hours * 3600.);
        // Emptied after the pause and before the visit, so the share below is that of this visit
        // alone.
        player.diary = {};
        player.Visit(minutes, Resident::Afterwards::Waits);
        const int turns = player.diary.useful + player.diary.idle;
        std::printf("the first %d minutes after %d hours away: %d%% useful\n", minutes, hours,
                    100 * player.diary.useful / turns);
    }
}

// As the workbench's backups are.
void KeepCamp(const std::filesystem::path& archive) {
    // The archive is put together from the files on the disk, so the save has to be finished
    // before they are listed.
    if (!PlayerPersistence::Instance().SaveAsync().Result())
        throw std::runtime_error("the player can't be saved");
    std::vector<PackedFile> files;
    for (const auto& entry : std::filesystem::directory_iterator(GetSaveFolder())) {
        const std::string name = entry.path().filename().string();
        if (!name.ends_with(".json") || name.find("RESERVE") != name.npos) continue;
        // The archive keeps the files under "Save/", and TakeOver unpacks it into the game's own
        // folder, so they come out in a Save folder there.
        files.push_back({"Save/" + name, *SafeFile(entry.path()).Read()});
    }
    if (const auto kept = SafeFile(archive).Write(*Zip(files)); !kept)
        throw std::runtime_error(kept.Reason());
    std::printf("%s\n", archive.c_str());
}

// A single player lives through all 30 days, so the three archives show the same camp growing
// older.
void KeepCamps(const std::filesystem::path& folder) {
    Resident player(Purse::NeverPays, 5);
    player.PlayTheLessons();
    for (int day = 1; day <= 30; ++day) {
        player.LiveADay(day);
        if (day != 1 && day != 7 && day != 30) continue;
        // Close writes the time of leaving into the player, and TakeOver later sets its clock by
        // it. Both come before KeepCamp, so that the stamp is in the save.
        player.game.Enter("Camp");
        player.game.Close();
        // The zero keeps the names in the order of the days, for TellFetched sorts them as text:
        // "day 07" comes before "day 30", while "day 7" would come after it.
        KeepCamp(folder / ((day < 10 ? "Camp, day 0" : "Camp, day ") + std::to_string(day) + ".zip"));
    }
}

void TellFetched(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> camps;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == ".zip") camps.push_back(entry.path());
    std::ranges::sort(camps);
    for (const auto& camp : camps) {
        // Each camp gets a game of its own with the same seed. It ends with this pass of the loop
        // and takes its folder along; the next game in this process uses the same folder name and
        // has to find nothing left of this camp.
        QuietGame game(5);
        game.TakeOver(camp);
        game.Enter("Camp");
        std::map<std::string, int> things;
        // Connected after Enter, so what appears while the board is opened is not counted. Of the
        // items that appear later, those with the entry Placed are.
        const Connection watching = game.Board().board.Happened.Connect([&](const BoardEvents& events) {
            for (const BoardEvent& event : events)
                if (const auto* one = std::get_if<ItemAppeared>(&event); one && one->how == ItemEntry::Placed)
                    ++things[one->name];
        });
        constexpr int minutes = 5;
        // Taken before Play, to be set against the cells still free after the five minutes.
        const int free = game.Board().board.Indexes.EmptyFields.Count();
        game.Play(minutes * 60);
        int sum = 0;
        for (const auto& [name, count] : things)
            sum += count;
        std::printf("%s: %d things by %d cats, %d of %d free cells left:%s\n", camp.stem().c_str(), sum,
                    int(game.Agents().cats.All().size()), game.Board().board.Indexes.EmptyFields.Count(),
                    free, Joined(things).c_str());
    }
}

// Plays one island with a new player. He gets there without playing those before it: the last
// level he has is marked as done once, and UpdateLastLevel is relied on to bring the next, until
// the island is among his levels. The name must be that of a real level, or the loop finds no end.
IslandStay PlayAnIsland(const std::string& name, unsigned seed) {
    constexpr int usualCatPower = 150; // of who has a home
    Resident player(Purse::NeverPays, seed);
    while (!Player().GetLevelByName(name)) {
        Player().Levels[Player().Levels.Count() - 1]->SetCount(1);
        Player().UpdateLastLevel();
    }
    // Beyond the lessons a player would have gathered some cat power at home, which the skipped
    // islands did not give him. Up to there he keeps what he starts with.
    if (Player().Levels.Count() > Resident::lessons) Player().SetCatPower(usualCatPower);
    const IslandStay stay = player.PlayIsland(name, 40);
    // The seed is told along with the defeat, so the same try can be played again.
    if (!stay.hasWon) std::printf("%s, try %u: NOT WON%s\n", name.c_str(), seed, WhatIsLeft().c_str());
    return stay;
}

// How long he may take for a move on an island against the clock, at each of his plays.
void TellClock(const std::string& name, int turns) {
    // The tables are read through services, which need a context; the games of PlayIsland are gone
    // by now. The time allowed is shared among the usual number of moves: 300 seconds and 60 moves
    // give 5.0. The play whose name ends with ":1" opens the text, the others follow after commas,
    // and an island without such plays adds nothing.
    GameContext tables;
    Service<LogHub>().SetConsole(false);
    for (const SpeedLevelData* play : SpeedLevelLoader::Instance().GetAll(name))
        std::printf("%s %.1f", play->LevelName.ends_with(":1") ? "  seconds for a move:" : ",",
                    double(play->Timeout) / turns);
}

void PlayIsland(const std::string& name) {
    // An odd number, so that the sorted lists have a true middle: tries / 2 is 12, the 13th of 25
    // values.
    constexpr unsigned tries = 25;
    std::vector<int> turns, drops;
    int idle = 0, longestWait = 0;
    for (unsigned seed = 1; seed <= tries; ++seed) {
        const IslandStay stay = PlayAnIsland(name, seed);
        turns.push_back(stay.turns);
        drops.push_back(stay.drops);
        idle += stay.idle;
        longestWait = std::max(longestWait, stay.longestWait);
    }
    std::ranges::sort(turns);
    std::ranges::sort(drops);
    const auto minutes = [](int count) { return count * Resident::islandSeconds / 60; };
    // Moves, minutes and drops are told by the middle try, which a single unlucky seed can't
    // shift. The idle time is the mean of all tries, the longest wait the worst of them. Being
    // sorted, the lists have their least value in front and their greatest at the back.
    std::printf("%-9s %5d %7.1f %4.1f to %4.1f %5.1f %9.0f %6d to %d", name.c_str(), turns[tries / 2],
                minutes(turns[tries / 2]), minutes(turns.front()), minutes(turns.back()),
                minutes(idle) / tries, longestWait * Resident::islandSeconds, drops[tries / 2], drops.back());
    TellClock(name, turns[tries / 2]);
    std::printf("\n");
    std::fflush(stdout);
}

void PlayIslands(const char* only) {
    std::printf("%-9s %5s %7s %12s %5s %s\n", "island", "moves", "minutes", "from, to", "idle",
                "longest without a move, s; drops");
    std::vector<std::string> names;
    {
        // The context is needed for the names alone. The braces end it before PlayIsland makes
        // games that bring contexts of their own.
        GameContext tables;
        Service<LogHub>().SetConsole(false);
        names = LevelLoader::Instance().GetAllLevels();
    }
    // Without a name all islands are played; a name that is not in the list plays none.
    for (const std::string& name : names)
        if (!only || name == only) PlayIsland(name);
}

void TellSeason(int day) {
    const auto season = Player().SeasonStates->GetCurrent();
    std::printf("\n  day %d, %d stars, cat power %d:", day, Player().StarCount(), Player().CatPower());
    // The cast lets a function without a result leave in the same statement that prints.
    if (!season) return (void)std::printf(" no season");
    // A quest is told by its first aim alone, even if it has more.
    for (const QuestPointer& quest : season->Quests)
        std::printf(" %s %d of %d", quest->Name.c_str(), AimCounting::GetCount(*quest->Aims.front()),
                    AimCounting::GetTarget(*quest->Aims.front()));
}

// Lives through one season from its first day and prints, for each quest completed, the day on
// which that happened. It stops early once ten are done.
void LiveASeason(const std::string& name, ServerTime start, ServerTime end) {
    constexpr std::int64_t hour = 3'600'000;
    // Eight hours after the season's start, 28,800,000 milliseconds, so he begins on its first day
    // and not on the stroke of its opening.
    Resident player(Purse::NeverPays, 5, {start.unixMilliseconds + 8 * hour});
    player.PlayTheLessons();
    std::printf("%s:", name.c_str());
    std::size_t told = 0; // quests
    const int days = int((end.unixMilliseconds - start.unixMilliseconds) / (24 * hour));
    // The last day is left out: a season of 28 days is lived through from day 1 to day 27.
    for (int day = 1; day < days && told < 10; ++day) {
        player.LiveADay(day);
        const auto season = Player().SeasonStates->GetCurrent();
        // Prints the day once for each quest that is new since the day before: with 2 told and 4
        // finished on day 5 it adds " 5 5". Without a current season nothing is added.
        for (; season && told < season->FinishedQuests.Size(); ++told)
            std::printf(" %d", day);
        std::fflush(stdout);
        if (isWordy) TellSeason(day);
    }
    std::printf(" (%zu of 10 in %d days)\n", told, days);
    // If quests are left, the state of each shows how far he was from completing it.
    if (told < 10) TellSeason(days);
    std::printf("\n");
}

void LiveSeasons(const char* only) {
    std::vector<SeasonData> seasons;
    {
        GameContext tables;
        Service<LogHub>().SetConsole(false);
        // The seasons are copied, since the tables they come from end with this context. The year
        // is part of the name and one year is enough, so a name asked for has to end with 2027 as
        // well.
        for (const SeasonData* season : SeasonsLoader::Instance().GetAll())
            if (season->Name.ends_with("2027") && (!only || season->Name == only)) seasons.push_back(*season);
    }
    for (const SeasonData& season : seasons)
        LiveASeason(season.Name, season.StartDate, season.EndDate);
}

} // namespace

int main(int count, char** words) {
    // Without any word it is as if 30 had been asked for. The view covers a whole word or literal,
    // so its data() ends with a zero and can go to atoi below.
    const std::string_view what = count > 1 ? words[1] : "30";
    isWordy = std::string_view(words[count - 1]) == "words";
    if (what == "islands") {
        PlayIslands(count > 2 ? words[2] : nullptr);
    } else if (what == "season") {
        LiveSeasons(count > 2 ? words[2] : nullptr);
    } else if (what == "festivals") {
        VisitFestivals(count > 2 ? std::atoi(words[2]) : 3);
    } else if (what == "camps" && count > 2) {
        // Without a folder, "camps" and "fetched" are not taken here and fall through to the last
        // branch.
        KeepCamps(words[2]);
    } else if (what == "fetched" && count > 2) {
        TellFetched(words[2]);
    } else if (what == "chances") {
        LiveManyMonths(count > 2 ? std::atoi(words[2]) : 5);
    } else if (what == "hours") {
        LookAway();
        LiveTwoHours();
    } else {
        // Whatever is no known word is read as a number of days. "7 words" gives 7 wordy days; a
        // word that is no number makes atoi give 0, which is raised to 1 day.
        for (const Purse purse : {Purse::NeverPays, Purse::WatchesFilms, Purse::PaysALittle})
            LiveAMonth(purse, std::max(1, std::atoi(what.data())));
    }
}
