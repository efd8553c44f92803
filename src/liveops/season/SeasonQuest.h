// The season beside the board: how far its quest is, when the next one comes, or how much cat power it still
// wants. It lives on a HudButton.
#pragma once

#include "engine/scene/Component.h"
#include "state/events/SeasonState.h"

namespace Purrfold {

struct SeasonData;
class HudButton;

class SeasonQuest final : public Component {
public:
    void OnCreated() override;
    void OnStarted() override;

private:
    void Update();
    void Draw(const SeasonData& season);
    void DrawCatPower(const SeasonData& season);
    void DrawQuest();
    void UpdateRibbonView(const SeasonData& season);
    HudButton& Button() const;

    std::shared_ptr<SeasonState> _season;
    Lifetime _following; // of this season
    int _count = 0;      // as it is shown
};

// The season's window, or the announcement of one that waits for cat power.
void OpenSeason();

} // namespace Purrfold
