/*
 * Simulates a player over many days, so that diary, errands and festivals show afterwards how the
 * game paced him. LiveADay makes three visits; each opens the game, works at home through
 * HomeTurns, may sail to an island, notes what is new and closes the game again. Islands and
 * festivals are played by IslandTurns in steps of islandSeconds. All of them act on the one
 * QuietGame and move its clock, so the order of calls is also the order of game time.
 */
#include "month/Resident.h"

#include "app/IslandTurns.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/rewards/RewardLoader.h"
#include "quests/QuestEnding.h"
#include "state/debts/Debts.h"
#include "state/events/EventStateList.h"
#include "state/events/SeasonStateList.h"
#include "state/offers/OffersShowcaseStateList.h"
#include "state/offers/SpecialOfferStateList.h"
#include "state/outside/SeasonQuests.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

Resident::Resident(Purse purse, unsigned seed, ServerTime start)
    : game(seed, start)
    , _purse(purse) {
    game.watchesFilms = purse == Purse::WatchesFilms;
    auto& money = *Player().Money;
    // Connected before game.Open(), so that money which moves while the game opens is in the diary
    // too. The handlers write into diary; _life is declared after it and so is destroyed first.
    _life += money.OnMoneyGiven.Connect(
        [this](MoneyName name, int amount, const ItemState*) { diary.earned[name] += amount; });
    _life += money.OnMoneyTaken.Connect([this](MoneyName name, int amount) { diary.spent[name] += amount; });
    game.Open();
}

// An idle turn is counted in acts as well. During a visit it stands there under an empty name or
// HomeTurns::waits, so the sum of acts equals useful + idle.
void Resident::Count(bool isUseful, const std::string& act) {
    ++(isUseful ? diary.useful : diary.idle);
    ++diary.acts[act];
}

// Plays until he wins, fails, leaves or runs out of time. A win shows as a higher Count() than
// before, which also works for islands that he has won already. Twenty minutes are 1200 / 1.5 =
// 800 turns at most.
IslandStay Resident::PlayIsland(const std::string& name, double mostMinutes) {
    game.Enter(name, LevelLoader::Instance().Get(name)->Power);
    IslandTurns turns;
    IslandStay stay;
    const auto progress = Player().GetLevelByName(name);
    const int before = progress->Count();
    for (int wait = 0; stay.turns * islandSeconds < mostMinutes * 60; ++stay.turns) {
        if (game.HasLeft() || progress->Count() > before || game.Board().levelState.IsFailed) break;
        // Until the board has started nothing is tried, and the turn counts as idle.
        const bool isUseful = game.Board().IsStarted() && turns.Act(game.Board());
        // The run of idle turns up to now; a useful one ends it. Idle, idle, useful, idle gives
        // idle = 3 but longestWait = 2.
        wait = isUseful ? 0 : wait + 1;
        stay.idle += !isUseful;
        stay.longestWait = std::max(stay.longestWait, wait);
        Count(isUseful, "island");
        game.Play(islandSeconds);
    }
    stay.hasWon = progress->Count() > before;
    stay.drops = progress->Run.AllStepsCount;
    constexpr int mostSecondsToCelebrate = 30;
    // After a win the game goes on in steps of a second until it has left the island by itself,
    // for 30 seconds at most. These seconds are not in stay.turns.
    for (int i = 0; i < mostSecondsToCelebrate && stay.hasWon && !game.HasLeft(); ++i)
        game.Play(1);
    // Only the first win is news; a repeated one finds before > 0.
    if (stay.hasWon && before == 0) diary.news.push_back(name);
    return stay;
}

void Resident::PlayTheLessons() {
    for (int number = 1; number <= lessons; ++number)
        PlayIsland("level_" + std::to_string(number));
}

namespace {
// As the tray beside the board does.
void CloseEndedOffers() {
    const auto close = [](const auto& offers) {
        for (const auto& offer : offers)
            if (offer->IsExpired()) offer->ProceedRemove();
    };
    // Goes over a copy, because ProceedRemove() may change the list that is being walked.
    close(std::vector(Player().SpecialOffers->Items()));
    close(std::vector(Player().OffersShowcaseStates->Items()));
}
} // namespace

// With SailsOut or Leaves the visit ends early after eight idle turns in a row, that is 16
// seconds; with Waits it lasts the full time. Ten minutes allow 600 / 2 = 300 turns.
void Resident::Visit(double minutes, Afterwards afterwards) {
    game.Open();
    game.Enter("Camp");
    CloseEndedOffers();
    LookAtSeason();
    if (_purse == Purse::WatchesFilms) WatchAFilm();
    _turns.Reset();
    // Merged items are left out, so came counts what the home brought forth and not what he made
    // of it. The handler is bound to the camp's board and is cut before SailOut() enters another
    // level.
    Connection watching = game.Board().board.Happened.Connect([&](const BoardEvents& events) {
        for (const BoardEvent& event : events)
            if (const auto* one = std::get_if<ItemAppeared>(&event); one && one->how != ItemEntry::Merged)
                ++diary.came[one->name];
    });
    const double begun = game.Now(), end = begun + minutes * 60;
    constexpr int lull = 8;
    for (int idleInARow = 0; game.Now() < end && (afterwards == Afterwards::Waits || idleInARow < lull);) {
        const std::string act = _turns.Act(game.Board(), game.Agents());
        if (act == "improve") diary.news.push_back("a landmark");
        const bool isUseful = !act.empty() && act != HomeTurns::waits;
        Count(isUseful, act);
        idleInARow = isUseful ? 0 : idleInARow + 1;
        game.Play(turnSeconds);
    }
    // Taken before he sails, so island time is not in it; the idle turns that ended the visit are.
    diary.waiting.push_back((game.Now() - begun) / 60);
    watching.Disconnect();
    // SailOut() returns false without having left, and then the camp need not be entered again.
    if (afterwards == Afterwards::SailsOut && SailOut()) game.Enter("Camp");
    NoteNews();
    game.Close();
}

// Visits begin at hours 0, 5 and 12 of the day, counted from day 0: the second one of day 2 is due
// at (48 + 5) * 3600 = 190800 seconds. If the clock is past that already, there is no wait and the
// visit begins at once.
void Resident::LiveADay(int number) {
    constexpr double hour = 3600;
    if (_purse == Purse::PaysALittle) {
        if (number == 2) Buy("purrfold.welcome.1");
        // On days 5, 15, 25 and so on.
        if (number % 10 == 5) Buy("purrfold.gems.2");
    }
    for (const double at : {0., 5., 12.}) {
        const double pause = (24 * number + at) * hour - game.Now();
        if (pause > 0) game.Wait(pause);
        Visit(10);
    }
    PlayTheFestival(5);
    NoteErrands();
}

// An unknown product changes nothing. Otherwise the price is registered and the money and all
// rewards are owed as one list. The "[bought" prefix of the note is what HasSeenNews() goes by, so
// the two must change together.
void Resident::Buy(std::string_view product) {
    const PresetData* preset = PresetsLoader::Instance().Get(product);
    if (!preset) return;
    Player().RegisterPurchase(preset->Price);
    StuffList goods = ToStuffList(preset->Money);
    for (const RewardData* reward : preset->Rewards())
        goods.insert(goods.end(), reward->Stuff.begin(), reward->Stuff.end());
    Owe(goods);
    diary.news.push_back("[bought " + std::string(product) + "]");
}

bool Resident::HasSeenNews() const {
    return std::ranges::any_of(diary.news,
                               [](const std::string& one) { return !one.starts_with("[bought"); });
}

void Resident::WatchAFilm() {
    ++game.films;
    if (const RewardData* gift = RewardLoader::Instance().Get("reward_default"))
        WorldRewards::Instance().GiveAndForget({gift}, RewardSource::SHOP);
}

void Resident::PlayTheFestival(double minutes) {
    const auto& all = *Player().EventStates;
    const auto* running = all.Find([](const auto& one) {
        return one->Proto() && one->Proto()->IsAvailable() && one->Proto()->IsEnoughCatPower();
    });
    if (!running) return;
    // Holds the state by itself, since the pointer from Find() leads into a list that may change
    // while he plays.
    const std::shared_ptr<EventState> festival = *running;
    game.Enter(festival->Proto()->LevelName);
    festival->SetEntered();
    IslandTurns turns;
    for (int turn = 0; turn * islandSeconds < minutes * 60; ++turn) {
        Count(turns.Act(game.Board()), "festival");
        game.Play(islandSeconds);
    }
    // Overwrites the entry of an earlier day, so the last result of each festival remains.
    festivals[festival->Name] = std::to_string(festival->Progress()) + " points, " +
                                std::to_string(festival->GetReceivedRewardsCount()) + " gifts";
    game.Close();
}

// To the next island that he has not won; later on to one after another again.
bool Resident::SailOut() {
    Player().UpdateLastLevel();
    const auto& levels = Player().Levels;
    std::string name;
    // An empty name means that none is found yet, so the first level without a win is kept.
    for (const auto& level : levels)
        if (name.empty() && level->Count() == 0) name = level->Name;
    // All are won: take them in turn. _nextAgain starts behind the lessons, so with 20 levels the
    // indices are 7, 8 ... 19, 0, 1. It moves on even if his power turns out too low below.
    if (name.empty()) name = levels[_nextAgain++ % levels.Count()]->Name;
    const LevelData* data = LevelLoader::Instance().Get(name);
    if (!data || Player().Power() < data->Power) return false;
    PlayIsland(name);
    return true;
}

void Resident::NoteNews() {
    for (const std::string& name : Player().KnownItemsAndCats) {
        // insert() tells whether the name is new, so each becomes news once at most.
        if (!_known.insert(name).second) continue;
        const ItemData* item = ItemLoader::Instance().Get(name);
        const auto has = [&](const char* tag) { return std::ranges::count(item->Tags, tag) > 0; };
        // What the item catalogue does not know, such as a helper's type, is news too. The test
        // for null must stay first, because has() reads the item's tags.
        if (!item || has("Houses") || has("Sources") || has("Stores") || has("Wonders"))
            diary.news.push_back(name);
    }
    for (const auto& helper : game.Agents().automergers.All())
        if (const std::string look = helper->state->GetLevelData()->AnimKey; _known.insert(look).second)
            diary.news.push_back(look);
    const int clouds = Player().CloudsUnlockedTotalCount();
    if (clouds > _clouds) diary.news.push_back(std::to_string(clouds - _clouds) + " cloud(s)");
    _clouds = clouds;
}

// Opening its window completes a quest; the next one may begin then.
void Resident::LookAtSeason() {
    const auto season = Player().SeasonStates->GetCurrent();
    if (!season) return;
    // A copy, because claiming a quest may change season->Quests. Quests are claimed before
    // InitQuests(), so that those which follow can begin in the same visit.
    for (const QuestPointer& quest : std::vector(season->Quests))
        if (quest->Status == QuestStatus::FINISHED) (void)QuestEnding::Claim(quest).Result();
    Service<SeasonQuests>().InitQuests(); // a start of the game does that
    for (const auto& [quest, _] : season->FinishedQuests)
        season->Claim(SeasonTrack::Free, quest);
}

// Counts the day's errands, done or not. With 3 finished and 2 open, errands grows by 5 and two
// names in undoneErrands by 1 each.
void Resident::NoteErrands() {
    const DailyQuestState& today = Player().DailyQuests;
    errands += int(today.FinishedQuests.Size() + today.Quests.size());
    for (const QuestPointer& quest : today.Quests)
        ++undoneErrands[quest->Name];
}

} // namespace Purrfold
