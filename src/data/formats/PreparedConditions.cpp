/*
 * Maps codes to built-in tests and wraps the one found in a condition term. The term keeps only a
 * function pointer, so the test runs afresh at each check and BooleanConditionData applies the
 * inversion.
 */
#include "data/formats/PreparedConditions.h"

#include "data/ConditionSources.h"
#include "engine/base/GameContext.h"
#include "engine/base/Log.h"

#include <unordered_map>

namespace Purrfold {

namespace {

using Test = bool (*)();

class PreparedConditionData final : public BooleanConditionData {
public:
    PreparedConditionData(Test test, bool inversion)
        : BooleanConditionData(inversion)
        , _test(test) {}

protected:
    bool InnerCheck(const RewardOptions*) const override { return _test(); }

private:
    const Test _test;
};

const std::unordered_map<std::string_view, Test> tests{
    {"is_camp", [] { return Service<CurrentLocation>().IsCamp(); }},
    {"is_event", [] { return Service<CurrentLocation>().IsEvent(); }},
    {"is_level", [] { return Service<CurrentLocation>().IsLevel(); }},
    // Holds while purchases are allowed, in spite of its name: tables rely on it.
    {"no_purchases",
     [] {
         // Written on each check, not once when the condition is made.
         LogInfo("No purchases condition working");
         return Service<PlayerFigures>().ArePurchasesOn();
     }},
    {"is_season_subscribed",
     [] {
         const auto season = Service<PlayerFigures>().CurrentSeason();
         // Without a current season the answer is false, and the pointer-like value is not read.
         return season && season->Subscribed;
     }},
};

} // namespace

// The caller must look for null before putting the result into a group, since CheckList calls its
// terms without asking.
std::shared_ptr<const BaseConditionData> MakePreparedCondition(std::string_view code, bool inversion) {
    const auto test = tests.find(code);
    return test == tests.end() ? nullptr : std::make_shared<PreparedConditionData>(test->second, inversion);
}

} // namespace Purrfold
