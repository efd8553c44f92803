// The descriptions of cats and enemies.
#pragma once

#include "data/catalogue/CatalogueEntry.h"

namespace Purrfold {

struct RewardData;

// What a cat can decide to do, in the words of its type's tactics.
enum class CatAction {
    NONE,
    ATTACK_SLIMES,
    ATTACK_OBJECTS,
    MOVE_NEAREST,
    MOVE_NEAREST_BUILDING,
    COLLECT,
    BUILD,
    MOVE_TO_EMPTY_FIELD,
    PUT_ITEM,
    SLEEP,
    HOUSE_ENTER_SLEEP,
    HOUSE_ENTER,
    HOUSE_MOVE_SLEEP,
    HOUSE_MOVE,
    CHANCE_IDLE,
    IDLE,
    SEARCH_TARGET,
    ATTACK_TARGET,
};

// Throws for a word that is no tactic.
CatAction ParseCatAction(std::string_view word);

struct CatTypeData {
    std::string Name;
    std::vector<CatAction> Tactics;
    std::vector<const CollectionTypeData*> CollectPriority; // an unknown type leaves its place empty
    bool CollectWithoutPriority = false;
};

struct CatData final : CatItemData {
    const CatTypeData* CatType = nullptr;
    std::string Skeleton; // of its figure, as Skeletons::Get knows it
    float MoveSpeed = 0, CarrySpeed = 0, HarvestMultiplier = 0;
    int MaxStamina = 0, MergeStaminaBoost = 0;
    float SleepMultiplier = 1;
    int InteractionRange = 0;
    float RestDuration = 0;
    int AttackInitiationRange = 0;
    FloatRange AttackDistanceRange;
    int Damage = 0;
    Color MergeEffectColor;

    std::string GetTypeName() const override { return CatType->Name; }
    std::string GetTemplate() const override { return "Prefabs/Cats/" + Name; }

    // The size, in the skeleton's own units, that a cat is fitted to in the interface.
    static constexpr float BASE_SKELETON_DIMENTION = 4.7f;
    // The scale for a cat whose pose takes this much room; no pose (a zero size) keeps the multiplier.
    static float GetSkeletonUIScale(Vec2 poseSize, float scaleMultiplyer);
    static float GetSkeletonUIUniversalScale(Vec2 poseSize, float neededScale);
};

struct EnemyData {
    std::string Name, Description;
    int Level = 0;
    EnemyRarity Rarity = EnemyRarity::NONE;
    std::vector<std::string> Tags;
    StuffPointer AsStuff;
    int HealthPower = 0;
    const RewardData* DefeatedReward = nullptr;
    int AttackSpeed = 0;
    IntRange IdleTimeRange, AttackObjectRange;
    float BreakObjectChance = 0;
    int BreakObjectLevel = 0, Damage = 0;
    IntRange KillTileTime;
    int AttackInteractionRange = 0;
    float MoveSpeedNormal = 0, MoveSpeedFast = 0;

    std::string GetTypeName() const { return "enemy"; }
    std::string GetTemplate() const { return "Prefabs/Enemies/" + Name; }
};

// A cat or enemy that a new board starts with.
struct SpawnData {
    std::string Name;
    float X = 0, Y = 0, Z = 0;
};
using CatSpawnData = SpawnData;
using EnemySpawnData = SpawnData;

} // namespace Purrfold
