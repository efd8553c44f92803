// A loop of decisions: tries its actions in order until one starts, and waits for its end. When none can
// start it thinks for a second.
#pragma once

#include "data/catalogue/CatData.h"

#include <functional>
#include <vector>

namespace Purrfold {

class FiniteMachine {
public:
    virtual ~FiniteMachine() = default;

    struct Action {
        CatAction code;
        std::function<bool()> start; // false: it cannot be done now
    };

    void SetupFiniteMachine(std::function<bool()> returnCondition, std::vector<Action> actions);
    void Update(float seconds);

    CatAction CurrentAction = CatAction::NONE;
    CatAction ForcedNextAction = CatAction::NONE; // tried before the others, once
    bool IsThinking() const { return _thinksFor > 0; }

    // The next decision comes with the next update.
    virtual void CompleteAction() { CurrentAction = CatAction::NONE; }

private:
    void Analyze();
    bool TryToStart(CatAction code);

    std::function<bool()> _returnCondition; // while it holds, nothing is decided
    std::vector<Action> _actions;
    float _thinksFor = 0;
};

} // namespace Purrfold
