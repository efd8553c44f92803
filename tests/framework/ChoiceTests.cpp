/*
 * Checks that a choice by weight passes over zero weights and gives null when nothing has weight.
 */
#include "framework/scene/Choice.h"

using namespace Purrfold;

TEST(ChoiceTest, WhatWeighsNothingIsNeverChosen) {
    GameContext context;
    const auto choose = [](std::vector<int> weights) {
        const int* chosen = RandomElementByWeight(weights, [](int weight) { return weight; });
        return chosen ? *chosen : -1;
    };
    int heavy = 0;
    for (int i = 0; i < 400; ++i) {
        const int weight = choose({0, 1, 0, 3});
        ASSERT_GT(weight, 0);
        heavy += weight == 3;
    }
    // 3 of 4 parts of 400 draws are 300.
    EXPECT_NEAR(heavy, 300, 60);
    EXPECT_EQ(choose({0, 0}), -1);
    EXPECT_EQ(choose({}), -1);
}
