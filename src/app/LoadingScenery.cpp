/*
 * Puts a picture of the current festival or season onto the covers that hide a change of place.
 * DecorateLoading gives a cover that has a scenery its LoadingScenery component; once started,
 * this waits for the player's data, asks FindLoadingScene for a sprite and shows it, or leaves the
 * cover as it is when there is none.
 */
#include "app/LoadingScenery.h"

#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/SeasonsLoader.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "framework/windows/ScreenLocker.h"
#include "state/Clock.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

const Sprite* FindLoadingScene() {
    const ServerTime now = Now();
    // The first that fits wins. A festival without a picture is passed over, so that a season can
    // still show.
    for (const EventData* event : EventsLoader::Instance().GetAll())
        if (event->AnnounceDate <= now && now < event->EndDate && event->AnnounceImage)
            return event->AnnounceImage.GetSprite();
    for (const SeasonData* season : SeasonsLoader::Instance().GetAll())
        if (season->StartDate <= now && now < season->EndDate)
            return Service<Sprites>().Find(season->WindowImage);
    return nullptr;
}

void DecorateLoading() {
    for (const LockerType type : {LockerType::GameLoader, LockerType::SceneLoader}) {
        Object* cover = Service<Stage>().Lasting().FindByName(NameOf(type));
        Object* scenery = cover ? cover->Child("Scenery") : nullptr;
        // A cover may be decorated again while it stands; a second component would run the same
        // fade twice.
        if (scenery && !scenery->Find<LoadingScenery>()) scenery->Add<LoadingScenery>();
    }
}

void LoadingScenery::OnStarted() {
    Run(Decorate());
}

Task<> LoadingScenery::Decorate() {
    // The first picture of a start stands before the tables are read.
    const bool isSeenAlready = !PlayerPersistence::Instance().IsLoaded();
    while (!PlayerPersistence::Instance().IsLoaded())
        co_await NextFrame();
    const Sprite* found = FindLoadingScene();
    if (!found) co_return;
    Object& scene = Owner().NeedChild("Scene");
    scene.SetActive(true);
    auto& picture = scene.Need<Image>();
    picture.SetSprite(found);
    if (isSeenAlready) {
        picture.SetAlpha(0);
        // Unscaled, so that the fade doesn't depend on the speed of the game's time.
        co_await Tween::Fade(picture, 1, 0.4f).Unscaled();
    }
    // The cover fades as a whole: what lies below the scene would shine through.
    for (Object* part : Owner().Children())
        if (part->SiblingIndex() < scene.SiblingIndex()) part->SetActive(false);
}

} // namespace Purrfold
