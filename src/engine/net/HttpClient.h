// Sends requests. A thread of its own does the waiting; answers arrive on the main thread.
//
//     HttpResponse answer = co_await Service<HttpClient>().Send(HttpRequest::Get(url));
#pragma once

#include "engine/net/Http.h"
#include "engine/time/Task.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

namespace Purrfold {

// A request on its way. Letting go of it doesn't end it.
class HttpCall {
public:
    bool IsDone() const { return _answer.IsFinished(); }
    std::int64_t Received() const { return *_received; } // bytes of the answer so far
    // Ends it at once as a connection error.
    void Abort() const;
    auto operator co_await() const { return _answer.operator co_await(); }

private:
    friend class HttpClient;
    TaskSource<HttpResponse> _answer;
    std::shared_ptr<std::atomic<bool>> _aborted = std::make_shared<std::atomic<bool>>(false);
    std::shared_ptr<std::atomic<std::int64_t>> _received = std::make_shared<std::atomic<std::int64_t>>(0);
};

// What a server inside the program gives back. Status 0 hangs up without an answer.
struct HttpAnswer {
    int status = 200;
    std::string text = {};
    std::vector<HttpHeader> headers = {};
    RealSeconds delay = {};
};
using HttpServer = std::function<HttpAnswer(const HttpRequest&)>;

// How the device is connected; tells nothing about any server.
enum class NetworkReach { None, CarrierData, LocalNetwork };

class HttpClient {
public:
    HttpClient();
    ~HttpClient(); // drops what is on its way

    // Only https, but for this machine itself; certificates must hold. A request that makes no sense is done
    // when this returns.
    HttpCall Send(HttpRequest request);

    // Requests below this address stay in the program and go to this server.
    Connection Serve(std::string baseUrl, HttpServer server);

    // Sends nothing. A server in the program counts as a local network.
    NetworkReach Reach() const;
    // For tests: as if the device were connected so. With `None` every request fails.
    void PretendReach(std::optional<NetworkReach> reach) { _pretended = reach; }

private:
    struct Served;
    class Worker;
    const Served* FindServer(const std::string& url) const;
    static void AnswerInside(const HttpCall& call, const HttpServer& server, const HttpRequest& request);

    Scheduler& _scheduler;
    std::vector<std::shared_ptr<Served>> _servers;
    std::unique_ptr<Worker> _worker; // started by the first request that leaves the program
    std::optional<NetworkReach> _pretended;
};

} // namespace Purrfold
