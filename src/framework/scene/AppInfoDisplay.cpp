/*
 * Keeps one display through all scenes and shows only the parts that the settings ask for. The
 * first one created registers itself as the instance. Any other is destroyed when it starts, as is
 * the registered one if both settings are off. The version is written once, the frame rate with
 * each published value.
 */
#include "framework/scene/AppInfoDisplay.h"

#include "engine/device/Device.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Label.h"
#include "framework/scene/PerformanceManager.h"

namespace Purrfold {

namespace {
struct TheDisplay {
    Ref<AppInfoDisplay> instance;
};
} // namespace

void AppInfoDisplay::OnCreated() {
    auto& instance = Service<TheDisplay>().instance;
    // A later copy leaves here unregistered, which OnStarted recognises.
    if (instance) return;
    instance = *this;
    Service<Stage>().KeepAcrossScenes(Owner());
}

void AppInfoDisplay::OnStarted() {
    const auto& settings = Service<AppInfoSettings>();
    if (!(Service<TheDisplay>().instance == this) || !(settings.displayAppVersion || settings.displayFps))
        return Owner().Destroy();
    FindInChildren<AppVersion>()->Owner().SetActive(settings.displayAppVersion);
    FindInChildren<FpsCounter>()->Owner().SetActive(settings.displayFps);
}

void AppVersion::OnCreated() {
    Need<Label>().SetText(Service<Device>().Info().appVersion);
}

void FpsCounter::OnStarted() {
    Life() += Service<IPerformanceManager>().FPS().Subscribe(
        [this](int fps) { Need<Label>().SetText(std::to_string(fps)); });
}

} // namespace Purrfold
