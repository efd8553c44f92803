#include "app/LoadingScenery.h"

#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/SeasonsLoader.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Image.h"
#include "framework/windows/ScreenLocker.h"
#include "state/Clock.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

std::optional<LoadingDecor> FindLoadingDecor() {
    const ServerTime now = Now();
    std::optional<LoadingDecor> decor;
    for (const SeasonData* season : SeasonsLoader::Instance().GetAll())
        if (!decor && season->StartDate <= now && season->EndDate > now)
            decor = {season->Name, &Service<Sprites>().Get(season->Icon), Color{}};
    for (const EventData* event : EventsLoader::Instance().GetAll())
        if (event->AnnounceDate <= now && event->EndDate > now)
            return LoadingDecor{event->Name, event->ResourceImage.GetSprite(), event->CampTimerColor,
                                event->AnnounceImage.GetSprite()};
    return decor;
}

void DecorateLoading() {
    for (const LockerType type : {LockerType::GameLoader, LockerType::SceneLoader}) {
        Object* cover = Service<Stage>().Lasting().FindByName(NameOf(type));
        Object* scenery = cover ? cover->Child("Scenery") : nullptr;
        if (scenery && !scenery->Find<LoadingScenery>()) scenery->Add<LoadingScenery>();
    }
}

void LoadingScenery::OnStarted() {
    Run(Decorate());
}

Task<> LoadingScenery::Decorate() {
    Object& decor = Owner().NeedChild("Decor");
    decor.SetActive(false);
    // The first picture of a start stands before the tables are read.
    while (!PlayerPersistence::Instance().IsLoaded())
        co_await NextFrame();
    const auto found = FindLoadingDecor();
    if (!found || !found->picture) co_return;
    if (found->scene) {
        Object& scene = Owner().NeedChild("Scene");
        scene.SetActive(true);
        auto& picture = scene.Need<Image>();
        picture.SetSprite(found->scene);
        picture.SetAlpha(0);
        Tween::Fade(picture, 1, 0.4f).Unscaled();
        co_return;
    }
    decor.SetActive(true);
    std::vector<Image*> pictures;
    decor.CollectInChildren(pictures);
    for (Image* image : pictures)
        image->SetSprite(found->picture);
    auto& group = decor.Need<AlphaGroup>();
    group.SetAlpha(0);
    Tween::Fade(group, 1, 0.4f).Unscaled();
    constexpr float share = 0.35f; // of the event's own colour in the sky
    auto& sky = Need<Image>();
    Tween::Color(sky, Lerp(sky.Tint(), found->sky, found->sky == Color{} ? 0 : share), 0.4f).Unscaled();
}

} // namespace Purrfold
