// The whole game in a winter season: a player with a camp, and a clock that the test moves.
#pragma once

#include "app/RoadGame.h"
#include "data/catalogue/SeasonsLoader.h"
#include "engine/net/HttpClient.h"
#include "framework/windows/WindowManager.h"
#include "online/IOnlineService.h"
#include "quests/WorldQuests.h"
#include "state/events/SeasonStateList.h"
#include "state/money/MoneyState.h"
#include "ui/UIManager.h"

namespace Purrfold {

struct SeasonGame : RoadGame {
    enum class Day { Before, Second, Tenth, Twentieth, After };

    // With what another game left behind, if anything.
    explicit SeasonGame(Day day = Day::Second, const std::filesystem::path& leftBehind = {})
        : RoadGame(leftBehind) {
        _opening = Service<IWindowManager>().WindowOpenedStream().Subscribe(
            [this](Window* window) { // from the start
                _seen.insert(window->WindowId());
            });
        MoveTo(day);
        Service<HttpClient>().PretendReach(NetworkReach::LocalNetwork);
        Service<IOnlineService>().Initialize();
        Play(1);
        Start("Camp");
        if (leftBehind.empty()) {
            Player().SetCatPower(25);
            Player().SetStarCount(25);
            Player().Money->SetMoneyValue(MoneyName::GEMS, 200);
        }
        Play(2);
    }
    // Others may have something to say first.
    bool WaitForNews(const std::string& window) {
        for (int i = 0; i < 5 && !_seen.contains(window); ++i) {
            CloseWindows();
            PassPeace();
        }
        Play(1);
        return _seen.contains(window);
    }
    static void MoveTo(Day day) {
        const SeasonData& winter = *SeasonsLoader::Instance().Get("winter_2026");
        const ServerTime moment = day == Day::Before      ? winter.StartDate.PlusDays(-9)
                                  : day == Day::Second    ? winter.StartDate.PlusDays(1)
                                  : day == Day::Tenth     ? winter.StartDate.PlusDays(9)
                                  : day == Day::Twentieth ? winter.StartDate.PlusDays(19)
                                                          : winter.EndDate.PlusDays(1);
        Service<Clocks>().SetWall({moment.unixMilliseconds});
    }
    static SeasonState& Season() { return *Player().SeasonStates->GetCurrent(); }
    static SeasonState& Winter() {
        return **Player().SeasonStates->Find(
            [](const auto& season) { return season->Name == "winter_2026"; });
    }
    // The aims of the first and of the third quest.
    void FinishQuest() {
        const QuestPointer quest = Season().Quests.at(0);
        for (int i = 0; i < 500 && quest->Status == QuestStatus::ACTIVE; ++i) {
            WorldQuests::Instance().ProgressAim("merge_tag", {std::vector<std::string>{"yarn"}});
            WorldQuests::Instance().ProgressAim("tap_tag", {std::vector<std::string>{"Chests"}});
        }
        Play(0.5);
    }
    // The first quest stands at the end of the road.
    Object& Step(int number) {
        const auto& steps = Need("SeasonWindow/Window/Body/Right/Road/Content").Children();
        return *steps[steps.size() - std::size_t(number)];
    }
    static int Gems() { return Player().Money->GetMoneyValue(MoneyName::GEMS); }
    static int Coins() { return Player().Money->GetMoneyValue(MoneyName::COINS); }
    void CloseWindows() {
        for (Window* window : Service<IWindowManager>().GetWindows())
            window->Close(Immediately::Yes);
        Play(1);
        if (CommonWindow::Open().empty()) return;
        UIManager::Find()->CloseWindows(); // a festival's end has a second one
        Play(1);
    }

private:
    std::set<std::string> _seen; // the windows of this run
    Connection _opening;
};

} // namespace Purrfold
