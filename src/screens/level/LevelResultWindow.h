// What a won level gives, as cards. The player takes what he likes, and may buy more; whatever he does is in
// his save at once.
#pragma once

#include "ui/stuff/StuffCard.h"

namespace Purrfold {

// On any scene: the level may have been left before its rewards were taken.
void ShowLevelResultWindow();

class LevelResult final : public Component, public CardChooser {
public:
    void Fill();
    void OnStarted() override;
    void AddRewardCount(int change) override;

private:
    void KeepChoice();
    void ShowCount();
    void CenterCards(std::size_t count);
    void ShowFreeCards();
    void Leave();
    std::vector<StuffCard*> FreeCards() const;
    Task<> AskAboutGifts();

    std::vector<StuffCard*> _cards; // by place in the saved result; none where nothing can be shown
    Connection _showingFree;
    bool _isLeaving = false;
};

} // namespace Purrfold
