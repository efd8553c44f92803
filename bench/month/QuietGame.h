// The whole game on its real rules, without a screen: boards, cats, quests, shop and purse; a month passes in
// seconds. Who plays it stands in `Resident.h`.
#pragma once

#include "agents/WorldAgents.h"
#include "board/World.h"
#include "engine/base/GameContext.h"
#include "state/Clock.h"
#include "state/outside/Ads.h"
#include "state/outside/GameScene.h"

#include <filesystem>

namespace Purrfold {

class QuietGame {
public:
    static constexpr ServerTime usualStart{1'800'000'000'000}; // a morning, 08:00

    explicit QuietGame(unsigned seed, ServerTime start = usualStart);
    ~QuietGame();

    void Open(); // the game starts: the day's errands, what is owed, festival and season
    void Close();
    void TakeOver(const std::filesystem::path& backup);  // another player's game, at the moment it was kept
    void Enter(const std::string& board, int power = 0); // leaves the one before
    // The board's result was taken, or something else led away from it.
    bool HasLeft() const { return _hasLeft; }
    World& Board() const { return *World::Find(); }
    WorldAgents& Agents() const { return *_agents; }

    void Play(double seconds);          // on the board
    void Wait(double seconds);          // with the game closed
    double Now() const { return _now; } // seconds since the first start

    int films = 0; // watched
    bool watchesFilms = false;

private:
    struct Clock;
    class Places;
    class Cinema;
    class Screens;
    class Stay;
    void BindAll();
    void Frame(double seconds);

    std::filesystem::path _folder;
    GameContext _context;
    Clock* _clock = nullptr;
    WorldAgents* _agents = nullptr;
    double _now = 0;
    bool _hasLeft = false;
    Lifetime _life;
};

} // namespace Purrfold
