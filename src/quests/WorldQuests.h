// Who has quests, what play reports to them, and what becomes of them. One serves the whole game.
//
//     Service<QuestReports>().ProgressAim("collect", {tree});      // from anywhere, at once
//     life += WorldQuests::Instance().completed.Connect([](const QuestPointer& quest) { ... });
#pragma once

#include "framework/observe/Subscriptions.h"
#include "quests/QuestsSM.h"
#include "state/outside/QuestReports.h"

#include <cstdint>
#include <memory>

namespace Purrfold {

class GameContext;
class World;

class WorldQuests final : public QuestReports, public StateSubscriber {
public:
    WorldQuests();
    static WorldQuests& Instance() { return Service<WorldQuests>(); }

    Signal<const QuestPointer&> activated, finished, completed;
    Signal<const QuestPointer&, const QuestAimState&> aimAdvanced;
    Signal<> boardEnded; // its quests are gone

    // A container that was registered before begins anew, with these quests.
    QuestsSM& Register(IQuestStateContainer& container, QuestsSM::Models quests,
                       QuestsSM::Options options = {});
    void Remove(const IQuestStateContainer& container); // it keeps its quests
    QuestsSM* Find(const IQuestStateContainer& container) const;

    void ProgressAim(std::string_view code, const AimParameters& parameters = {}) override;
    void OpenPlayerQuests() override;
    Task<> EndBoardQuests() override;

    std::vector<QuestPointer> Quests() const; // of all containers
    QuestPointer CurrentOfGroup(std::string_view group) const;

    // What a moving hand should point at now: a mark, and under which name its target is known. What waits
    // to be claimed comes first; but the claim that ends an island last while a star can still be won there.
    struct Hint {
        const QuestMark* mark;
        std::string target;
        bool leavesStar = false;
    };
    std::vector<Hint> Hints() const;

    // ---- The quests' own calls

    void TellActivated(const QuestPointer& quest);
    void TakeCompleted(const QuestPointer& quest, const MoneyList& spent, std::int64_t seconds);

private:
    struct Registered {
        const IQuestStateContainer* container;
        std::shared_ptr<QuestsSM> quests;
    };
    void ChangePlayer();
    void OpenBoard(World& world);
    void FollowBoard(World& world);
    void CompleteFinished();
    void ReportEventQuest(const QuestState& quest, const MoneyList& spent, std::int64_t seconds) const;

    std::vector<Registered> _managers;
    QuestMap _playerQuests;
    Lifetime _life, _board;
    Connection _reopening;
};

// The composition root's call.
void BindQuests(GameContext& context);

} // namespace Purrfold
