// A small web server on this machine's loopback address, for one test.
#pragma once

#include "engine/net/HttpClient.h"

#include <atomic>
#include <string>
#include <thread>

namespace Purrfold {

class LoopbackServer {
public:
    // Answers like a server inside the program, but over a real connection and on its own thread. The url
    // that it sees is the path; a header "Content-Length" in the answer may lie.
    explicit LoopbackServer(HttpServer server);
    ~LoopbackServer();
    std::string Url(const std::string& path = "") const {
        return "http://127.0.0.1:" + std::to_string(_port) + path;
    }

private:
    void Run();
    void Serve(int connection) const;

    HttpServer _server;
    int _socket = -1;
    int _port = 0;
    std::atomic<bool> _ending = false;
    std::thread _thread;
};

} // namespace Purrfold
