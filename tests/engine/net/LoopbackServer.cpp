/*
 * Serves HTTP on a loopback port from a thread of its own, passing requests to a handler one
 * connection at a time. The constructor opens the port and starts Run, which accepts connections
 * and lets Serve read one request and write one answer before the connection is closed. The
 * handler runs on that thread, so state it shares with a test needs care.
 */
#include "engine/net/LoopbackServer.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Purrfold {

LoopbackServer::LoopbackServer(HttpServer server)
    : _server(std::move(server)) {
    _socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // The port stays 0, which lets the system pick a free one; getsockname then tells which.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    if (::bind(_socket, plain, size) != 0 || ::listen(_socket, 16) != 0 ||
        ::getsockname(_socket, plain, &size) != 0)
        throw std::runtime_error("[LoopbackServer] no port");
    _port = ntohs(address.sin_port);
    // Started last, because Run needs the listening socket.
    _thread = std::thread([this] { Run(); });
}

LoopbackServer::~LoopbackServer() {
    // The flag comes before the join, or Run would not end; the socket is closed after it, while
    // nobody polls it any more.
    _ending = true;
    _thread.join();
    ::close(_socket);
}

void LoopbackServer::Run() {
    while (!_ending) {
        pollfd waiting{_socket, POLLIN, 0};
        // Waking every 20 ms lets an idle thread notice the flag.
        if (::poll(&waiting, 1, 20) <= 0) continue;
        const int connection = ::accept(_socket, nullptr, nullptr);
        if (connection < 0) continue;
        Serve(connection);
        ::close(connection);
    }
}

void LoopbackServer::Serve(int connection) const {
    std::string received;
    char block[4096];
    const auto more = [&] {
        const ssize_t count = ::recv(connection, block, sizeof block, 0);
        if (count > 0) received.append(block, std::size_t(count));
        return count > 0;
    };
    while (received.find("\r\n\r\n") == received.npos)
        if (!more()) return;
    const std::size_t bodyAt = received.find("\r\n\r\n") + 4;

    HttpRequest request;
    std::size_t line = received.find("\r\n");
    const std::size_t space = received.find(' ');
    request.method = received.substr(0, space);
    // In "GET /api HTTP/1.1" the spaces are at 3 and 8, so 4 characters from 4 on give /api.
    request.url = received.substr(space + 1, received.find(' ', space + 1) - space - 1);
    // line stands on the break before a header; at the last break, bodyAt is just 4 further and
    // the loop ends.
    while (line + 4 < bodyAt) {
        const std::size_t end = received.find("\r\n", line + 2), colon = received.find(':', line);
        request.headers.push_back(
            {received.substr(line + 2, colon - line - 2), received.substr(colon + 2, end - colon - 2)});
        line = end;
    }
    const std::string length = HttpResponse::FindHeader(request.headers, "Content-Length");
    while (!length.empty() && received.size() < bodyAt + std::stoul(length))
        if (!more()) return;
    request.body = received.substr(bodyAt);

    HttpAnswer answer = _server(request);
    // Sleeps in steps of 10 ms, so that the destructor need not wait out a long delay.
    for (double waited = 0; waited < answer.delay.value && !_ending; waited += 0.01)
        ::usleep(10'000);
    if (answer.status == 0) return;
    // A length set by the handler is kept, even one that doesn't fit the text.
    if (HttpResponse::FindHeader(answer.headers, "Content-Length").empty())
        answer.headers.push_back({"Content-Length", std::to_string(answer.text.size())});
    std::string text = "HTTP/1.1 " + std::to_string(answer.status) + " Answer\r\nConnection: close\r\n";
    for (const auto& [name, value] : answer.headers)
        text += name + ": " + value + "\r\n";
    // An answer to HEAD keeps the length of the text but leaves the text out.
    text += "\r\n" + (request.method == "HEAD" ? "" : answer.text);
    ::send(connection, text.data(), text.size(), MSG_NOSIGNAL);
}

} // namespace Purrfold
