// The settings' page for promotional codes: a code is checked against the game's own table, and gives its
// rewards once.
#pragma once

#include "engine/scene/Component.h"
#include "engine/time/Task.h"

namespace Purrfold {

struct PromoCodeData;

enum class PromoCheckStatus {
    SUCCESS = 0,
    NO_INTERNET = 1,
    FAIL = 2,
    FAIL_CODE_EXPIRE = 3,
    FAIL_CODE_ACTIVATION_LIMIT = 4,
    FAIL_CODE_ACTIVATED = 5,
    FAIL_CODE_INCORRECT = 6,
};

// Whether the player can have what the code gives; an unknown code is none.
PromoCheckStatus CheckPromo(const PromoCodeData* code);

class PromoView final : public Component {
public:
    void OnStarted() override;
    void OnEnabled() override; // with an empty field
    void OnDisabled() override { _checking.Disconnect(); }

private:
    void Refresh();
    void Submit();
    Task<> Check();
    void Show(PromoCheckStatus status);
    void ShowLine(std::string_view mark, const std::string& text);

    Connection _checking;
};

class GameContext;
void AddSettingsComponents(GameContext& context);

} // namespace Purrfold
