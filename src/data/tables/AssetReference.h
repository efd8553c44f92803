// An asset that is loaded when it is first wanted, and let go at the end of the scene.
#pragma once

#include "engine/time/Task.h"

#include <functional>
#include <memory>
#include <optional>
#include <set>

namespace Purrfold {

class AnyAssetReference {
public:
    virtual ~AnyAssetReference() = default;
    virtual bool IsRequested() const = 0;
    // Forgets the asset; the next request loads it again.
    virtual void Release() = 0;
};

// Shared by all holders of the asset, so that it is loaded once.
template <class T> class AssetReference final : public AnyAssetReference {
public:
    using Asset = std::shared_ptr<const T>;
    using Load = std::function<Task<Asset>()>;
    explicit AssetReference(Load load)
        : _load(std::move(load)) {}

    bool IsRequested() const override { return _request.has_value(); }
    void Release() override { _request.reset(); }

    TaskSource<Asset> Request() {
        if (_request) return *_request;
        const TaskSource<Asset> request = _request.emplace();
        // Whoever asked may go away; others may be waiting too.
        Spawn(Run(_load, request)).Release();
        return request;
    }

private:
    static Task<> Run(Load load, TaskSource<Asset> request) {
        try {
            request.Complete(co_await load());
        } catch (...) {
            request.Fail(std::current_exception());
        }
    }

    const Load _load;
    std::optional<TaskSource<Asset>> _request;
};

// The references that the present scene loaded.
class LoadedAssets {
public:
    // False when it is remembered already.
    bool Add(std::shared_ptr<AnyAssetReference> reference) {
        return _loaded.insert(std::move(reference)).second;
    }
    bool Remove(const std::shared_ptr<AnyAssetReference>& reference) { return _loaded.erase(reference) > 0; }
    void ReleaseAll() {
        for (const auto& reference : std::exchange(_loaded, {}))
            reference->Release();
    }

private:
    std::set<std::shared_ptr<AnyAssetReference>> _loaded;
};

} // namespace Purrfold
