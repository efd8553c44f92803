// Videos for players without an ads service: a short picture with a cat. It can be closed early, which pays
// nothing, and each placement is used up for the day after so many. Tests let it fail or run dry.
#pragma once

#include "engine/scene/Object.h"
#include "shop/ads/AdsService.h"

namespace Purrfold {

class LocalAds final : public AdsService {
public:
    static constexpr int ShowingsADay = 20; // of one placement

    void Initialize(const std::string&, const std::string&) override {}
    bool IsAvailable() const override { return true; }
    bool IsCapped(std::string_view placement) const override;
    int Show(const std::string& placement) override;

    int errorOfNext = 0; // the next video fails to show with this

private:
    int _showings = 0;
    Lifetime _life;
};

// The picture itself, above everything else. "Bar" fills up; then the reward is
// there, and soon after the film closes by itself.
class PretendVideo final : public Component {
public:
    static constexpr float Length = 6; // seconds

    Signal<> rewarded, closed;

    void OnCreated() override;
    void OnUpdate() override;

private:
    void Close();

    float _shown = 0;
    bool _isRewarded = false;
};

class ComponentRegistry;
void AddAdsComponents(ComponentRegistry& registry);

} // namespace Purrfold
