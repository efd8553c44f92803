// What the game has to say by itself: the day's gift, a festival, a season, an offer. One window opens, then
// the player has his peace for a while. It waits until he is at home, looks at nothing else and rests his
// hand for a moment. The most important one comes first; but who had a word on a former visit lets the others
// speak, or short visits would hear the same one for ever. The day's own news wait for nobody.
//
//     Service<News>().Tell("season", News::Rank::Season, [] { return windows.Show<SeasonAnnounceWindow>();
//     });
#pragma once

#include "engine/base/Connection.h"
#include "engine/time/Clocks.h"

#include <functional>
#include <string>
#include <vector>

namespace Purrfold {

class Window;

class News {
public:
    enum class Rank { Day, Festival, Season, Wish, Offer };
    // Opens the window; nullptr: by now there is nothing to say.
    using Teller = std::function<Window*()>;
    // Whoever tells the same thing again takes the place of what waits.
    void Tell(const std::string& what, Rank rank, Teller teller);
    static bool IsPlaceFor(Rank rank); // here, and for this player

    static constexpr RealSeconds Peace{600}; // a short visit hears one thing
    // What comes each day anew may not be all that a player of short visits ever hears.
    static constexpr RealSeconds PeaceAfterTheDay{120};

private:
    struct Message {
        std::string what;
        Rank rank;
        Teller teller;
    };
    void Look();
    std::vector<Message>::iterator FindNext();
    static bool IsDisturbing();

    std::vector<Message> _waiting; // in the order of their turn
    RealSeconds _quietSince, _peaceUntil, _peace;
    bool _isTold = false; // its window is open
    Connection _looking;
};

} // namespace Purrfold
