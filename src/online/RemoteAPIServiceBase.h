// Base of the services that talk to a server.
#pragma once

#include "engine/net/HttpClient.h"

namespace Purrfold {

class RemoteAPIServiceBase {
protected:
    // Whether the device has any network. Sends nothing and proves nothing about a server; a service that
    // gets `false` gives up without a request.
    static bool CheckConnectionInternal() { return Service<HttpClient>().Reach() != NetworkReach::None; }

    // Waits for an operation and hands its result to the callback, if there is one.
    template <class Operation, class Callback = std::nullptr_t>
    static Task<> ApplyAsyncOperation(Operation operation, Callback callback = nullptr) {
        auto result = co_await operation;
        if constexpr (!std::is_same_v<Callback, std::nullptr_t>) callback(std::move(result));
    }
};

} // namespace Purrfold
