// The whole game on the days of a festival: a player with a camp, and a clock that the test moves.
#pragma once

#include "app/RoadGame.h"
#include "data/catalogue/EventsLoader.h"
#include "data/texts/TranslateManager.h"
#include "framework/windows/WindowManager.h"
#include "state/events/EventStateList.h"
#include "state/outside/Location.h"

namespace Purrfold {

struct FestivalGame : RoadGame {
    std::string name;

    // An hour after a moment of the festival. With what another game left behind, if anything.
    enum class Day { LongBefore, Announced, Begun, Over, LongOver };
    explicit FestivalGame(Day day, const std::filesystem::path& leftBehind = {},
                          std::string festival = "lanterns_2026_26")
        : RoadGame(leftBehind)
        , name(std::move(festival)) {
        MoveTo(day);
        Start("Camp");
        if (!leftBehind.empty()) return;
        PlayerJState& player = Player();
        player.IsCampEnabled = true;
        player.SetStarCount(25);
        player.SetCatPower(20); // the calendar, with presents of its own, comes later
        player.EventStates->UpdateStates();
        Settle();
    }
    const EventData& Data() const { return *EventsLoader::Instance().Get(name); }
    std::shared_ptr<EventState> Event() { return Player().EventStates->FindByName(name); }
    void MoveTo(Day day) {
        constexpr std::int64_t hour = 3'600'000;
        const EventData& data = Data();
        const ServerTime moment = day <= Day::Announced ? data.AnnounceDate
                                  : day == Day::Begun   ? data.StartDate
                                                        : data.EndDate;
        const std::int64_t hours = day == Day::LongBefore ? -1000 : day == Day::LongOver ? 1000 : 1;
        Service<Clocks>().SetWall({moment.unixMilliseconds + hours * hour});
    }
    Window* Open(std::string_view id) { return Service<IWindowManager>().GetWindow(id); }
    void CloseAll() {
        for (int i = 0; i < 8; ++i) { // others wait for their turn
            for (Window* window : Service<IWindowManager>().GetWindows())
                window->Close();
            Play(1);
        }
    }
    void AgreeToPay() {
        Tap("MessageWindow/Window/Buttons/Yes");
        Play(1);
    }
    int Gems() { return Player().Money->GetMoneyValue(MoneyName::GEMS); }
};

} // namespace Purrfold
