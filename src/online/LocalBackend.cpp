/*
 * Answers the game's requests inside the program: the failure status if one is set, the server's
 * clock for a ping, 404 for other paths. Each answer carries the chosen delay.
 */
#include "online/LocalBackend.h"

namespace Purrfold {

LocalBackend::LocalBackend()
    : _serving(
          Service<HttpClient>().Serve(Url, [this](const HttpRequest& request) { return Answer(request); })) {}

HttpAnswer LocalBackend::Answer(const HttpRequest& request) const {
    HttpAnswer answer{.status = failure, .delay = delay};
    if (failure != 0) return answer;
    if (request.url == Url + "/ping") {
        answer.status = 200;
        answer.text = std::to_string(Service<Clocks>().Wall().unixMilliseconds + clockAheadMilliseconds);
    } else {
        answer.status = 404;
    }
    return answer;
}

} // namespace Purrfold
