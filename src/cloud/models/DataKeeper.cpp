/*
 * Adds the remote database to the places models are restored from and saved to, and ties it to the
 * login: logging in restores silently, and logging out disconnects the database.
 */
#include "cloud/models/DataKeeper.h"

#include "cloud/models/DataSources.h"
#include "cloud/models/PFDatabase.h"
#include "state/outside/Account.h"

namespace Purrfold {

namespace {

Task<> RestoreModels() {
    co_await Service<PersistManager>().Restore({}, Silent::Yes);
}

} // namespace

void DataKeeper::Initialize() {
    if (!IsReady() && !_start.IsConnected()) _start = Spawn(Start());
}

Task<> DataKeeper::Start() {
    auto& manager = Service<PersistManager>();
    manager.AddRestoreDataSource(RemoteDBDataSource::Name, DataBehaviour::Append);
    manager.AddSaveDataSource(RemoteDBDataSource::Name);
    _life += Service<ISocialLogin>().loggedInChanged.Connect([this](bool isLoggedIn) {
        if (isLoggedIn)
            _restoring = Spawn(RestoreModels());
        else
            Service<PFDatabase>().Disconnect();
    });
    // The listener above hears only later changes, so a login that already stands is restored
    // here, and readiness waits for it.
    if (Service<ISocialLogin>().IsLoggedIn()) co_await manager.Restore({}, Silent::Yes);
    SetReady();
}

} // namespace Purrfold
