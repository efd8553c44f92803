// Announces a present: its picture, a title and a text. When the present lies on the board, closing brings
// the camera there.
#pragma once

#include "data/RewardOptions.h"
#include "engine/motion/Tween.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

struct Sprite;

class ItemCollectionRewardWindow final : public Popup<ItemCollectionRewardWindow> {
public:
    static constexpr const char* Id = "ItemCollectionRewardWindow";
    enum class Source { Plain, Fish, InBubble };
    struct Args {
        const Sprite* picture = nullptr;
        std::string title, description = {}; // ready to show
        Source source = Source::Plain;
        int fish = 1; // of `Source::Fish`
        std::optional<CellCoords> cell = {};
        std::string figure = {}; // of a cat, in place of the picture
    };
    ItemCollectionRewardWindow();
    void SetArgs(const Args& args);
    void OnStarted() override;
    void TurnAway() override { PressCross("Window/Buttons/Ok"); } // it has no other button

private:
    void CloseUp();
    void GoToPresent();

    Args _args;
};

} // namespace Purrfold
