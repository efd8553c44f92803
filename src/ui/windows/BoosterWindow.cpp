/*
 * Tells about a booster in a message window, filled from what Describe knows of it.
 */
#include "ui/windows/BoosterWindow.h"

#include "data/formats/CatalogueLookups.h"
#include "framework/windows/WindowManager.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

MessageWindow* ShowBooster(const StuffPointer& booster) {
    const auto display = Describe(booster);
    // The caller gets null here and has to be ready for it.
    if (!display) {
        LogError("[BoosterWindow] nothing is known of this booster");
        return nullptr;
    }
    return ShowMessage(boosterWindow, {.title = display->title + " " + display->count,
                                       .text = display->description,
                                       .yes = Translate("got_it"),
                                       .no = {},
                                       .picture = display->picture});
}

void RegisterBoosterWindow(WindowManager& windows) {
    // The common message template under an id of its own: ShowBooster opens it by this id, so the
    // registration has to come first.
    windows.Register<MessageWindow>("Windows/Message", boosterWindow);
}

} // namespace Purrfold
