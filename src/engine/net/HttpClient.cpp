/*
 * Decides how each request is answered. Send refuses what makes no sense, then tries the pretended
 * lack of a network, then a server inside the program, and only then hands the request to the
 * worker thread. Each way ends by completing the answer that the returned HttpCall shares. Reach
 * looks at the same pretence and the same servers before it asks the system for its network
 * interfaces.
 */
#include "engine/net/HttpClient.h"

#include "engine/net/HttpWorker.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>

namespace Purrfold {

namespace {

HttpResponse NoConnection(std::string error) {
    // A fresh response already is a connection error with status 0, so only the words are missing.
    HttpResponse response;
    response.error = std::move(error);
    return response;
}

// Why a request cannot be sent at all; empty if it can.
std::string Nonsense(const HttpRequest& request) {
    const auto host = request.url.find("://");
    const std::string scheme = request.url.substr(0, host);
    if ((scheme != "http" && scheme != "https") || host + 3 >= request.url.size())
        return "\"" + request.url + "\" is no web address";
    // This comes before the search for a server inside the program, so the addresses given to
    // Serve must pass it too.
    if (!IsSafeFromOthers(request.url)) return "nothing is sent in the clear";
    // A line break would start a header that nobody meant to send.
    const auto breaks = [](const std::string& text) { return text.find_first_of("\r\n") != text.npos; };
    for (const auto& [name, value] : request.headers)
        if (name.empty() || breaks(name) || breaks(value)) return "the header \"" + name + "\" is malformed";
    return {};
}

NetworkReach ReachOf(const ifaddrs& address) {
    constexpr unsigned working = IFF_UP | IFF_RUNNING;
    if (!address.ifa_addr || (address.ifa_flags & working) != working || (address.ifa_flags & IFF_LOOPBACK))
        return NetworkReach::None;
    if (address.ifa_addr->sa_family == AF_INET6) {
        const auto* ip = reinterpret_cast<const sockaddr_in6*>(address.ifa_addr);
        if (IN6_IS_ADDR_LINKLOCAL(&ip->sin6_addr)) return NetworkReach::None; // there without any network
    } else if (address.ifa_addr->sa_family != AF_INET) {
        return NetworkReach::None;
    }
    // An interface tells its kind only by its name: rmnet0 is carrier data, and whatever matches
    // no prefix counts as a local network.
    for (const char* carrier : {"wwan", "ppp", "rmnet"})
        if (std::string_view(address.ifa_name).starts_with(carrier)) return NetworkReach::CarrierData;
    return NetworkReach::LocalNetwork;
}

} // namespace

// The flag is shared by all copies of the call and tells the worker's thread to drop the transfer.
// The answer is completed here without waiting for that.
void HttpCall::Abort() const {
    *_aborted = true;
    _answer.Complete(NoConnection("aborted"));
}

// Whether it is still connected decides if FindServer and Reach take it into account.
struct HttpClient::Served final : Link {
    Served(std::string url, HttpServer s)
        : baseUrl(std::move(url))
        , server(std::move(s)) {}
    const std::string baseUrl;
    const HttpServer server;
};

HttpClient::HttpClient()
    : _scheduler(Service<Scheduler>()) {}
// Stands here and not in the header because the worker's type must be complete where its
// unique_ptr is destroyed.
HttpClient::~HttpClient() = default;

HttpCall HttpClient::Send(HttpRequest request) {
    HttpCall call;
    if (const std::string nonsense = Nonsense(request); !nonsense.empty()) {
        call._answer.Complete(NoConnection(nonsense));
    } else if (_pretended == NetworkReach::None) {
        // Posted and not completed here, so that the caller has the call in hand before it is
        // done.
        _scheduler.Post([call] { call._answer.Complete(NoConnection("no network")); });
    } else if (const Served* served = FindServer(request.url)) {
        // The server and the request are copied, so the answer still comes if the server is
        // disconnected before the scheduler gets to it.
        _scheduler.Post([call, server = served->server, request] { AnswerInside(call, server, request); });
    } else {
        if (!_worker) _worker = std::make_unique<Worker>(_scheduler);
        _worker->Start(std::move(request), call);
    }
    return call;
}

Connection HttpClient::Serve(std::string baseUrl, HttpServer server) {
    return Connection(_servers.emplace_back(std::make_shared<Served>(std::move(baseUrl), std::move(server))));
}

const HttpClient::Served* HttpClient::FindServer(const std::string& url) const {
    // Servers are tried in the order they were added, and the first that fits wins.
    for (const auto& served : _servers) {
        if (!served->IsConnected() || !url.starts_with(served->baseUrl)) continue;
        const std::string_view rest = std::string_view(url).substr(served->baseUrl.size());
        // The match must end where a piece of the path ends: a base ending in /api takes /api,
        // /api/x and /api?x, but not /apix.
        if (rest.empty() || served->baseUrl.ends_with('/') || rest[0] == '/' || rest[0] == '?')
            return served.get();
    }
    return nullptr;
}

void HttpClient::AnswerInside(const HttpCall& call, const HttpServer& server, const HttpRequest& request) {
    // Aborted since it was posted, so the server is not even asked.
    if (call.IsDone()) return;
    // This 500 stays if the server fails before it returns an answer.
    HttpAnswer answer{.status = 500};
    Guard("HttpClient", [&] { answer = server(request); });
    const bool tooLate = request.timeLimit.value > 0 && answer.delay > request.timeLimit;
    HttpResponse response;
    // Both cases leave the outcome at a connection error and drop whatever the server gave.
    if (tooLate || answer.status == 0) {
        response.error = tooLate ? "too late" : "hung up";
    } else {
        response.outcome = answer.status >= 400 ? HttpOutcome::ProtocolError : HttpOutcome::Success;
        response.error = HttpResponse::WhyRefused(answer.status);
        response.status = answer.status;
        response.text = std::move(answer.text);
        response.headers = std::move(answer.headers);
    }
    // Lateness shows when the limit is over, not when the answer would have come: a limit of 5 and
    // a delay of 8 fail after 5 seconds.
    const RealSeconds delay = tooLate ? request.timeLimit : answer.delay;
    if (delay.value <= 0)
        call._answer.Complete(std::move(response));
    else
        Service<Scheduler>().After(delay, [call, response] { call._answer.Complete(response); }).Release();
}

NetworkReach HttpClient::Reach() const {
    if (_pretended) return *_pretended;
    auto reach = NetworkReach::None;
    for (const auto& served : _servers)
        if (served->IsConnected()) reach = NetworkReach::LocalNetwork;
    ifaddrs* addresses = nullptr;
    // If the system cannot list its interfaces, the servers inside the program still count.
    if (::getifaddrs(&addresses) != 0) return reach;
    // The largest wins, so NetworkReach must stay ordered from None to LocalNetwork: carrier data
    // beside a local network counts as the latter.
    for (const ifaddrs* address = addresses; address; address = address->ifa_next)
        reach = std::max(reach, ReachOf(*address));
    ::freeifaddrs(addresses);
    return reach;
}

} // namespace Purrfold
