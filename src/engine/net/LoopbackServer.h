// A small web server on this machine's loopback address: for tests, and for playing with servers of one's
// own.
#pragma once

#include "engine/net/HttpClient.h"

#include <atomic>
#include <string>
#include <thread>

namespace Purrfold {

// Says that it is "localhost", to whoever trusts it. PEM texts.
struct LoopbackIdentity {
    std::string certificate, privateKey;
    static LoopbackIdentity Make();
};

class LoopbackServer {
public:
    // Answers like a server inside the program, but over a real connection and on its own thread. The url
    // that it sees is the path; a header "Content-Length" in the answer may lie. With an identity it speaks
    // TLS only. Port 0 is any that is free.
    explicit LoopbackServer(HttpServer server, int port = 0, const LoopbackIdentity* identity = nullptr);
    ~LoopbackServer();
    std::string Url(const std::string& path = "") const;

private:
    struct Talk;
    void Run();
    void Serve(Talk& talk) const;

    HttpServer _server;
    int _socket = -1;
    int _port = 0;
    void* _tls = nullptr;
    std::atomic<bool> _ending = false;
    std::thread _thread;
};

} // namespace Purrfold
