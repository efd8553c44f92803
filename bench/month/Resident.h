// Somebody who lives in the game: he comes several times a day, works at home as long as there is something
// to do, and then sails to an island. His diary tells how it was.
#pragma once

#include "month/HomeTurns.h"
#include "month/QuietGame.h"
#include "state/money/MoneyState.h"

#include <set>

namespace Purrfold {

enum class Purse { NeverPays, WatchesFilms, PaysALittle };

struct Diary {
    int useful = 0, idle = 0; // turns
    std::map<std::string, int> acts;
    std::map<std::string, int> came; // what lies at home and was not merged
    std::map<MoneyName, int> earned, spent;
    std::vector<double> waiting;   // minutes of work that each visit found
    std::vector<std::string> news; // clouds, cats, helpers, islands and buildings that he never had before
};

struct IslandStay {
    int turns = 0, idle = 0, longestWait = 0; // in turns
    int drops = 0;                            // what a number of moves is counted in
    bool hasWon = false;
};

class Resident {
public:
    static constexpr double turnSeconds = 2;     // at home, where he looks around
    static constexpr double islandSeconds = 1.5; // one thing after another
    static constexpr int lessons = 7;            // islands, before the camp opens

    Resident(Purse purse, unsigned seed, ServerTime start = QuietGame::usualStart);

    IslandStay PlayIsland(const std::string& name, double mostMinutes = 20);
    void PlayTheLessons();

    enum class Afterwards { SailsOut, Leaves, Waits /* at home, until his time is over */ };
    void Visit(double minutes, Afterwards afterwards = Afterwards::SailsOut);
    void LiveADay(int number); // of three visits; ends in the evening
    void Buy(std::string_view product);
    bool HasSeenNews() const;             // since the diary was begun; what he bought for money doesn't count
    void PlayTheFestival(double minutes); // if there is one

    QuietGame game;
    Diary diary;
    // Errands of the days so far, and how often each was left undone in the evening.
    int errands = 0;
    std::map<std::string, int> undoneErrands;
    std::map<std::string, std::string> festivals; // how far he came in each

private:
    void Count(bool isUseful, const std::string& act);
    void WatchAFilm();
    bool SailOut();
    void NoteNews();
    void NoteErrands();
    void LookAtSeason();

    const Purse _purse;
    HomeTurns _turns;
    Lifetime _life;
    std::set<std::string> _known;
    int _clouds = 0, _nextAgain = lessons;
};

} // namespace Purrfold
