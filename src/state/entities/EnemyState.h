// One enemy on a board.
#pragma once

#include "state/entities/CatState.h"

namespace Purrfold {

struct EnemyCollectionItemData;
struct EnemyData;

enum class EnemyStatus { SEARCH_TARGET = 1, ATTACK_TARGET = 2 };

struct EnemyState final : ISubscription, IFactoryState {
    std::string Name; // in the catalogue
    EnemyStatus Status = EnemyStatus::SEARCH_TARGET;
    BoardPosition Position;
    int HealthPower = 0;
    Ref<Mortal> Script;

    // A new one joins the board in play at once.
    static std::shared_ptr<EnemyState> Create(std::string name, EnemyStatus status, BoardPosition position,
                                              int healthPower, Ref<Mortal> script = {});

    const EnemyData* GetProto() const;
    StuffPointer AsStuff() const;
    const std::shared_ptr<EnemyCollectionItemData>& GetEnemyCollectionItem(); // the same for its whole life
    void ProceedRemove() override; // the quests count it as defeated

    template <class Archive> void Fields(Archive& a);

private:
    mutable const EnemyData* _proto = nullptr;
    std::shared_ptr<EnemyCollectionItemData> _collectionItem;
};

} // namespace Purrfold
