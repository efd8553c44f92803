/*
 * Turns a tactic's word into a CatAction and works out how large a skeleton is drawn in the UI.
 * The two scale methods differ: one fits the pose to a base size, the other keeps the wanted scale
 * unless the pose grows too wide.
 */
#include "data/catalogue/CatData.h"

#include "data/formats/EnumParser.h"

namespace Purrfold {

namespace {

constexpr auto catActions = std::to_array<EnumName<CatAction>>({
    {"NONE", CatAction::NONE},
    {"ATTACK_SLIMES", CatAction::ATTACK_SLIMES},
    {"ATTACK_OBJECTS", CatAction::ATTACK_OBJECTS},
    {"MOVE_NEAREST", CatAction::MOVE_NEAREST},
    {"MOVE_NEAREST_BUILDING", CatAction::MOVE_NEAREST_BUILDING},
    {"COLLECT", CatAction::COLLECT},
    {"BUILD", CatAction::BUILD},
    {"MOVE_TO_EMPTY_FIELD", CatAction::MOVE_TO_EMPTY_FIELD},
    {"PUT_ITEM", CatAction::PUT_ITEM},
    {"SLEEP", CatAction::SLEEP},
    {"HOUSE_ENTER_SLEEP", CatAction::HOUSE_ENTER_SLEEP},
    {"HOUSE_ENTER", CatAction::HOUSE_ENTER},
    {"HOUSE_MOVE_SLEEP", CatAction::HOUSE_MOVE_SLEEP},
    {"HOUSE_MOVE", CatAction::HOUSE_MOVE},
    {"CHANCE_IDLE", CatAction::CHANCE_IDLE},
    {"IDLE", CatAction::IDLE},
    {"SEARCH_TARGET", CatAction::SEARCH_TARGET},
    {"ATTACK_TARGET", CatAction::ATTACK_TARGET},
});

} // namespace

CatAction ParseCatAction(std::string_view word) {
    // The table holds capitals, so "sleep" finds SLEEP.
    const std::string wanted = UpperCase(word);
    for (const auto& [name, action] : catActions)
        if (name == wanted) return action;
    // Unknown words do not become NONE, which has to be written out. The message quotes the word
    // as it was given.
    throw std::invalid_argument("\"" + std::string(word) + "\" is no cat tactic");
}

float CatData::GetSkeletonUIScale(Vec2 poseSize, float scaleMultiplyer) {
    // A pose without extent cannot be divided by.
    if (poseSize.x <= 0 || poseSize.y <= 0) return scaleMultiplyer;
    // The smaller ratio lets both sides fit: a pose twice the base width and just the base height
    // gives min(0.5, 1) = 0.5, times the multiplier.
    return std::min(BASE_SKELETON_DIMENTION / poseSize.x, BASE_SKELETON_DIMENTION / poseSize.y) *
           scaleMultiplyer;
}

float CatData::GetSkeletonUIUniversalScale(Vec2 poseSize, float neededScale) {
    // Height plays no part. At half the base width, a scale of 1.5 is kept, while 3 would
    // overshoot and gives 1.
    return poseSize.x * neededScale > BASE_SKELETON_DIMENTION ? 1 : neededScale;
}

} // namespace Purrfold
