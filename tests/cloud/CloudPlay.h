// A device with its own folder, and servers that answer inside the program.
#pragma once

#include "cloud/login/AccountNetwork.h"
#include "cloud/login/SocialLogin.h"
#include "cloud/standin/StandInServers.h"
#include "engine/files/TestFolder.h"
#include "engine/scene/Stage.h"
#include "online/ServerData.h"

namespace Purrfold {

struct CloudPlay {
    GameContext context;
    TestFolder folder;
    StandInServers ownServers;
    StandInServers& servers;
    Connection serving;
    // What the player types when he is asked for his account; nothing: he changes his mind.
    std::vector<AccountNetwork::Credentials> typed{{"mia", "tuna"}};
    std::vector<std::string> reasons; // that he was given
    std::string log;
    Connection listening;
    SocialLogin* login = nullptr;

    // Two devices that share servers know each other's progress.
    explicit CloudPlay(StandInServers* shared = nullptr)
        : servers(shared ? *shared : ownServers) {
        Service<LogHub>().SetConsole(false);
        listening = Service<LogHub>().Listen([this](const LogLine& line) { log += line.message + "\n"; });
        serving = servers.ServeInside("https://cats.test");
        login = &context.Bind(std::make_unique<SocialLogin>(std::make_unique<AccountNetwork>(
            [this](std::string reason) { return Type(std::move(reason)); })));
        context.Lend<ISocialLogin>(login);
    }

    void Frames(int count, double seconds = 0.05) {
        for (int i = 0; i < count; ++i)
            Service<Stage>().Frame({seconds});
    }
    template <class T> T Await(Task<T> task) {
        for (int i = 0; i < 500 && !task.IsFinished(); ++i)
            Frames(1);
        return task.Result();
    }
    bool LogIn() {
        login->Initialize();
        Frames(2);
        return Await(login->LogIn());
    }

private:
    Task<std::optional<AccountNetwork::Credentials>> Type(std::string reason) {
        reasons.push_back(std::move(reason));
        co_await NextFrame();
        if (typed.empty()) co_return std::nullopt;
        auto answer = typed.front();
        typed.erase(typed.begin());
        co_return answer;
    }
};

} // namespace Purrfold
