#include "engine/net/Echo.h"

#include <arpa/inet.h>
#include <netinet/ip_icmp.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Purrfold {

Echo::Echo(const std::string& ipv4Address) {
    sockaddr_in target{};
    target.sin_family = AF_INET;
    if (::inet_pton(AF_INET, ipv4Address.c_str(), &target.sin_addr) != 1) return;
    // The datagram kind needs no rights; the system numbers the request and hands us only its own answers.
    _socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, IPPROTO_ICMP);
    if (_socket < 0) return;
    icmphdr request{};
    request.type = ICMP_ECHO;
    ::sendto(_socket, &request, sizeof request, 0, reinterpret_cast<const sockaddr*>(&target), sizeof target);
}

Echo::~Echo() {
    if (_socket >= 0) ::close(_socket);
}

bool Echo::IsAnswered() {
    icmphdr answer{};
    while (!_answered && _socket >= 0 && ::recv(_socket, &answer, sizeof answer, 0) >= ssize_t(sizeof answer))
        _answered = answer.type == ICMP_ECHOREPLY;
    return _answered;
}

} // namespace Purrfold
