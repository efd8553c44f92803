// What keeps a listener, timer or running task going: it ends when its Connection does.
#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <utility>
#include <vector>

namespace Purrfold {

// One end of a connection. The other end (a signal, the scheduler) drops links that were cut.
class Link {
public:
    virtual ~Link() = default;
    bool IsConnected() const { return _connected; }
    void Cut() {
        if (std::exchange(_connected, false)) OnCut();
    }

protected:
    virtual void OnCut() {}

private:
    bool _connected = true;
};

class [[nodiscard]] Connection {
public:
    Connection() = default;
    explicit Connection(std::shared_ptr<Link> link)
        : _link(std::move(link)) {}
    Connection(Connection&& other) noexcept = default;
    Connection& operator=(Connection&& other) noexcept {
        if (this != &other) {
            Disconnect();
            _link = std::move(other._link);
        }
        return *this;
    }
    ~Connection() { Disconnect(); }

    void Disconnect() {
        if (const auto link = std::exchange(_link, nullptr)) link->Cut();
    }
    bool IsConnected() const { return _link && _link->IsConnected(); }
    // Lets it run on with nobody holding it.
    void Release() { _link.reset(); }

private:
    std::shared_ptr<Link> _link;
};

// Connections that end together, with their owner.
class Lifetime {
public:
    Lifetime() = default;
    Lifetime(Lifetime&&) noexcept = default;
    ~Lifetime() { Clear(); }

    void operator+=(Connection connection) {
        if (_connections.size() >= _sweepAt) Sweep();
        _connections.push_back(std::move(connection));
    }
    void Clear() {
        // Moved out first: what ends may add or clear once more.
        const auto ending = std::move(_connections);
        _connections.clear();
    }

private:
    void Sweep() {
        std::erase_if(_connections, [](const Connection& c) { return !c.IsConnected(); });
        _sweepAt = std::max<std::size_t>(16, _connections.size() * 2);
    }

    std::vector<Connection> _connections;
    std::size_t _sweepAt = 16;
};

} // namespace Purrfold
