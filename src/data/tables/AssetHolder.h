// One asset, at hand already or loaded at the first request.
#pragma once

#include "data/LoadProgress.h"
#include "data/tables/AssetReference.h"

namespace Purrfold {

enum class AssetLife { Scene, WholeRun };

template <class T> class AssetHolder {
public:
    using Asset = std::shared_ptr<const T>;

    explicit AssetHolder(Asset asset)
        : _asset(std::move(asset)) {}
    AssetHolder(std::shared_ptr<AssetReference<T>> reference, IProgressManager* progressManager,
                AssetLife life)
        : _reference(std::move(reference))
        , _progressManager(progressManager)
        , _life(life) {}

    bool IsPermanent() const { return _life == AssetLife::WholeRun; }
    const IProgressive& Progress() const { return *_progress; }

    // Fails when the load does. Holders of one asset share its load; only the one that began it reports
    // progress.
    Task<Asset> GetAsset() const {
        if (_asset || !_reference) return AtHand(_asset);
        const bool isFirst = !_reference->IsRequested();
        if (isFirst) {
            _progress->percent.Set(0);
            if (_progressManager) _progressManager->AddProgressive(_progress);
        }
        const auto request = _reference->Request();
        if (isFirst) Spawn(Report(request, _progress, _reference, _life)).Release();
        return Await(request);
    }

    // False when nothing was loaded, or nothing that this holder may let go.
    bool Release() const {
        if (!_reference || !_reference->IsRequested()) return false;
        if (!IsPermanent() && !Service<LoadedAssets>().Remove(_reference)) return false;
        _reference->Release();
        return true;
    }

private:
    struct LoadProgress final : IProgressive {
        Property<float> percent{0};
        float Weight() const override { return 1; }
        const Property<float>& Percent() const override { return percent; }
    };

    static Task<Asset> AtHand(Asset asset) { co_return asset; }
    static Task<Asset> Await(TaskSource<Asset> request) { co_return co_await request; }
    // A failed load is over too: a loading screen must not wait for it for ever.
    static Task<> Report(TaskSource<Asset> request, std::shared_ptr<LoadProgress> progress,
                         std::shared_ptr<AssetReference<T>> reference, AssetLife life) {
        try {
            co_await request;
            if (life == AssetLife::Scene) Service<LoadedAssets>().Add(reference);
        } catch (...) {
            reference->Release(); // the next request tries again
        }
        progress->percent.Set(1);
    }

    const Asset _asset;
    const std::shared_ptr<AssetReference<T>> _reference;
    IProgressManager* const _progressManager = nullptr;
    const AssetLife _life = AssetLife::Scene;
    const std::shared_ptr<LoadProgress> _progress = std::make_shared<LoadProgress>();
};

} // namespace Purrfold
