/*
 * Shows a message window for each failed save that is told, with one text for a full disk and
 * another for any other trouble.
 */
#include "app/SaveNotice.h"

#include "data/formats/CatalogueLookups.h"
#include "framework/windows/ScreenLocker.h"
#include "framework/windows/WindowManager.h"
#include "state/save/Saves.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

Task<> Tell(Saves::Trouble trouble) {
    // A save may fail behind a loading screen, so the window waits until nothing is locked.
    while (Service<IScreenLockerManager>().IsLocked())
        co_await NextFrame();
    const bool isFull = trouble == Saves::Trouble::DiskIsFull;
    Service<IWindowManager>().Show<MessageWindow>(
        {Translate("save_trouble_title"), Translate(isFull ? "save_trouble_full" : "save_trouble_forbidden"),
         Translate("got_it"), std::string()});
}

struct SaveWires {
    Lifetime life;

    SaveWires() {
        auto& saves = Service<Saves>();
        saves.UseWorker();
        // The connection and each waiting Tell are kept in `life`, so they belong to this service.
        life += saves.failed.Connect([this](Saves::Trouble trouble) { life += Spawn(Tell(trouble)); });
    }
};

} // namespace

void WatchSaves() {
    Service<SaveWires>();
}

} // namespace Purrfold
