// Shows what the player has just received: for money, for a film, for a promotional code. The goods come by
// themselves; this only shows them.
#pragma once

#include "data/formats/StuffBase.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

struct Sprite;

class ReceivedWindow final : public Popup<ReceivedWindow> {
public:
    static constexpr const char* Id = "ReceivedWindow";
    struct Args {
        std::string title, text;         // ready to show; the text may be empty
        StuffList goods = {};            // drawn already
        const Sprite* picture = nullptr; // when there are no goods to show
    };
    void SetArgs(const Args& args);
};

// Gifts that are the player's already, and where those wait that belong to his camp.
Window* ShowReceived(const StuffList& goods, const std::string& windowId = ReceivedWindow::Id);
// The same for what came without a touch of his: when there is nothing to show it on, it waits for its turn.
void TellOfGifts(const StuffList& goods);

} // namespace Purrfold
