/*
 * Checks how startup tasks are chained: a queue runs its tasks one after the other, a group starts
 * them together and is complete when all are. Workers stand in for services and write their name
 * into a shared string when they are initialized, so the order of starts can be read from it.
 * Follow adds a "!" for completion and the reason in brackets for a failure, which puts the whole
 * course of events into one line.
 */
#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "framework/startup/GameService.h"
#include "framework/startup/GameTask.h"

using namespace Purrfold;

namespace {

struct StartupTest : testing::Test {
    GameContext context;
    std::string told;
    StartupTest() { Service<LogHub>().SetConsole(false); }

    // Ready at once, later, or never.
    struct Worker : GameService<> {
        Worker(std::string& t, std::string n)
            : told(t)
            , name(std::move(n)) {}
        std::string& told;
        std::string name;
        bool atOnce = false;
        std::string fault;
        // The name is written before the fault is thrown, so a failed start leaves its trace too.
        void Initialize() override {
            told += name;
            if (!fault.empty()) throw std::runtime_error(fault);
            if (atOnce) SetReady();
        }
        using GameService::SetFailed;
        using GameService::SetReady;
    };
    Worker a{told, "a"}, b{told, "b"}, c{told, "c"};

    static std::shared_ptr<IGameTask> Init(Worker& worker) {
        return std::make_shared<GameTaskInitService>(worker);
    }
    static void Follow(IGameTask& task, std::string& told) {
        // Released subscriptions outlive this call, and they keep a reference to told, which
        // therefore has to live as long as the task can still speak.
        task.CompletedChangesStream().Subscribe([&](bool) { told += "!"; }).Release();
        task.FailedStream()
            .Subscribe([&](const std::string& reason) { told += "(" + reason + ")"; })
            .Release();
    }
};

TEST_F(StartupTest, AQueueWaitsForEachAndAGroupForAll) {
    GameTaskQueue queue;
    const auto group = std::make_shared<GameTaskConcurent>();
    group->Add(Init(a));
    group->Add(Init(b));
    queue.Add(group);
    queue.Add(Init(c));
    Follow(queue, told);
    a.atOnce = true;
    queue.Start();
    // A second Start changes nothing, or the names would appear twice.
    queue.Start();
    EXPECT_EQ(told, "ab");
    // a is ready but b isn't, so the group still runs. Once started it takes no further tasks.
    EXPECT_THROW(group->Add(Init(c)), std::logic_error);
    b.SetReady();
    EXPECT_EQ(told, "abc");
    c.SetReady();
    EXPECT_EQ(told, "abc!");
    EXPECT_TRUE(queue.Completed());
}

TEST_F(StartupTest, AFaultIsToldInsteadOfSilenceHoweverLateItComes) {
    GameTaskQueue queue;
    queue.Add(Init(a));
    queue.Add(Init(b));
    queue.Add(Init(c));
    Follow(queue, told);
    b.fault = "no table";
    queue.Start();
    a.SetReady(); // b is started from within this call, where nobody could catch its error
    // The fault ends the queue: c is not started, and no "!" follows.
    EXPECT_EQ(told, "ab(no table)");
    EXPECT_FALSE(queue.Completed());

    GameTaskInitService slow(c);
    Follow(slow, told);
    slow.Start();
    // This failure comes after Initialize has returned normally, so it can reach the listener only
    // through the stream.
    c.SetFailed("offline");
    EXPECT_EQ(told, "ab(no table)c(offline)");
}

TEST_F(StartupTest, NothingToDoIsCompleteAtTheStart) {
    GameTaskQueue queue;
    queue.Start();
    GameTaskConcurent group;
    group.Start();
    EXPECT_TRUE(queue.Completed() && group.Completed());
}

} // namespace
