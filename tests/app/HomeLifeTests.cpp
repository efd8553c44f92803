// Days at home on the real tables: there is work, there is news, and nobody gets stuck.
#include "month/Resident.h"

namespace Purrfold {

TEST(HomeLifeTest, TheFirstDaysAreFullOfWorkAndNews) {
    Resident player(Purse::NeverPays, 5);
    player.PlayTheLessons();
    for (int day = 1; day <= 4; ++day) {
        player.diary = {};
        player.LiveADay(day);
        const Diary& diary = player.diary;
        EXPECT_GT(diary.useful, 4 * diary.idle) << "day " << day;
        EXPECT_FALSE(diary.news.empty()) << "day " << day;
        EXPECT_GT(diary.earned.at(MoneyName::COINS), 0) << "day " << day;
    }
    int undone = 0;
    for (const auto& [name, times] : player.undoneErrands)
        undone += times;
    EXPECT_LT(undone, player.errands / 2);

    // Weeds and slimes call at night, too, and each that the cats clear away leaves something behind.
    player.game.Enter("Camp");
    player.game.Play(9 * 3600);
    const Board& home = player.game.Board().board;
    EXPECT_GT(home.Indexes.EmptyFields.Count(), home.CountLand() / 5);
}

} // namespace Purrfold
