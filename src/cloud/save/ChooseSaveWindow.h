// Two devices have played on: the player sees both islands, and says which one goes on.
#pragma once

#include "framework/windows/Popup.h"
#include "state/save/CloudPackage.h"

namespace Purrfold {

// None: the place was left before he chose.
enum class IslandChoice { None, Local, Cloud };

class ChooseSaveWindow final : public Popup<ChooseSaveWindow, IslandChoice> {
public:
    static constexpr const char* Id = "ChooseSaveWindow";
    struct Args {
        CloudSaveObject local, cloud;
    };
    void SetArgs(const Args& args);
    void TurnAway() override {} // there is no third way
};

} // namespace Purrfold
