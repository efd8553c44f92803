// Sends the progress to the cloud, one upload at a time. It is packed beside the frames.
#pragma once

#include "cloud/save/CloudStore.h"
#include "engine/time/BackgroundWorker.h"

namespace Purrfold {

class CloudSaver {
public:
    explicit CloudSaver(const CloudStore& store)
        : _store(store) {}

    enum class Outcome {
        Sent,
        Dropped, // another upload is on its way, or nothing got through: the next save tries again
        Outrun,  // there is progress in the cloud that this device doesn't know
    };
    // With the revision that the cloud is known to have; it becomes the one that it has then.
    Task<Outcome> SaveToCloud(std::string reason, int& revision);

private:
    Task<Outcome> Send(std::string reason, int& revision);
    Task<CloudBlob> PackInBackground();

    const CloudStore& _store;
    bool _isWaiting = false;
    BackgroundWorker _worker;
};

} // namespace Purrfold
