// Tells the tables' conditions what the player's saved state says.
#pragma once

#include "data/ConditionSources.h"

namespace Purrfold {

class GameContext;

class SavedPlayerFigures final : public PlayerFigures {
public:
    int CatPower() const override;
    int StarCount() const override;
    int Money(MoneyName name) const override;
    double SpentUSD() const override;
    double MaxUSDPayment() const override;
    int UniqueCompletedLevels() const override;
    int CompletedLevels() const override;
    int CloudsUnlockedTotalCount() const override;
    int DaysAsPayer() const override;
    int DaysAsNonPayer() const override;
    int ActiveDaysAfterPayment() const override;
    int LastDailyQuestDay() const override;
    int Counter(std::string_view name) const override;
    int PresetCounter(std::string_view storeId) const override;
    bool IsQuestFinished(std::string_view quest) const override;
    bool IsInOfferGroup(std::string_view group) const override;
    bool IsIslandBought(std::string_view storeId) const override;
    bool IsCampEnabled() const override;
    bool Knows(std::string_view name) const override;
    bool ArePurchasesOn() const override;
    std::optional<LevelFigures> Level(std::string_view name) const override;
    std::optional<SeasonFigures> CurrentSeason() const override;
};

// Lets the tables see the player and the place where he is. The composition root calls it before anything is
// loaded.
void BindSavedState(GameContext& context);

} // namespace Purrfold
