// Who a cat is: how it looks, what it can do, and the way to the others of its kind.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

struct CatData;
struct CatState;

class CatWindow final : public Popup<CatWindow> {
public:
    static constexpr const char* Id = "CatWindow";
    // One of the board, or any of the catalogue.
    struct Args {
        std::shared_ptr<CatState> state;
        const CatData* data = nullptr;
    };
    void SetArgs(const Args& args);

private:
    bool LeadsToCollection(const CatData& data) const;
};

// Some cats never tire; they are shown rested.
int ShownStamina(const CatState& cat);

} // namespace Purrfold
