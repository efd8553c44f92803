/*
 * Weighs several loads into one figure, counting each by its weight from the moment it is added
 * until the next reset.
 */
#include "app/ProgressManager.h"

#include <algorithm>

namespace Purrfold {

void ProgressManager::AddProgressive(std::shared_ptr<const IProgressive> progressive) {
    const IProgressive* key = progressive.get();
    if (!key || key->Percent().Value() >= 1 || _open.contains(key)) return;
    _weight += key->Weight();
    _open[key].progressive = std::move(progressive);
    // It tells its present value inside the call; the connection is there only after it.
    Connection listening = key->Percent().Subscribe([this, key](float percent) { Follow(*key, percent); });
    // The entry is looked up again because Follow, which runs inside Subscribe, may have erased
    // it.
    if (const auto found = _open.find(key); found != _open.end())
        found->second.listening = std::move(listening);
}

void ProgressManager::Follow(const IProgressive& progressive, float percent) {
    const auto found = _open.find(&progressive);
    if (found == _open.end()) return;
    if (percent >= 1) {
        // A finished load stays in both sums: after one of weight 1, a second of weight 1 begins
        // at 0.5, not at 0.
        _reach += progressive.Weight();
        const Open over = std::move(found->second); // ends with this call
        _open.erase(found);
    }
    Recompute();
}

void ProgressManager::Recompute() {
    if (_open.empty()) return _progress.Set(1);
    // With weights 1 and 3, the first over and the second half done, this gives (1 + 1.5) / 4 =
    // 0.625.
    float reached = _reach;
    for (const auto& [key, open] : _open)
        reached += key->Weight() * key->Percent().Value();
    _progress.Set(_weight > 0 ? std::clamp(reached / _weight, 0.f, 1.f) : 0.f);
}

void ProgressManager::Reset() {
    _open.clear();
    _weight = _reach = 0;
    _progress.SetAndTell(0);
}

} // namespace Purrfold
