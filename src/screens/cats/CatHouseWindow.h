// Wakes the cats of a house before their time: all for a price, the best one for a video.
#pragma once

#include "board/BoardItem.h"
#include "data/formats/StuffMoney.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

struct CatHouse;

class CatHouseWindow final : public Popup<CatHouseWindow> {
public:
    static constexpr const char* Id = "CatHouseWindow";
    struct Args {
        ItemId house{};
    };
    void SetArgs(const Args& args);

private:
    const CatHouse* House() const; // none: it has left the board
    bool HasSleepers() const;
    bool MayWake(); // else he is told why not
    int LevelsAsleep() const;
    void ShowSleepers();
    Task<> OnPayButtonClick();
    Task<> OnMovieButtonClick();

    ItemId _house{};
    MoneyList _costOfLevel;
    Connection _following; // cats wake and come while it is open
};

} // namespace Purrfold
