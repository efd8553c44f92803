#pragma once

#include "cloud/models/Model.h"
#include "engine/base/Signal.h"
#include "online/RemoteAPIServiceBase.h"

namespace Purrfold {

// The backend's store of texts, for a player who is logged in. It connects by itself. A token that has
// expired is renewed; when that fails, too, nothing is asked again until the game is restarted.
class PFDatabase : private RemoteAPIServiceBase {
public:
    bool IsConnected() const { return _isConnected; }
    Signal<bool> isConnectedChanged;
    Signal<> tokenDiscredited;

    // Version 0 when there is no such document, or no way to it.
    Task<StoredText> Read(std::string collectionId);
    Task<bool> Write(std::string data, std::string collectionId, std::int64_t version);
    void Disconnect();

private:
    Task<HttpResponse> Ask(HttpRequest request, std::string failure);
    Task<bool> Connect();
    Task<bool> Refresh();
    Task<bool> LogIn();
    bool Take(const HttpResponse& answer, std::string_view failure);
    void SetConnected(bool isConnected);
    void Lock();

    std::string _token;
    int _lastStatus = 0; // of the way in; 0: nobody answered
    bool _isConnected = false, _isLocked = false;
};

} // namespace Purrfold
