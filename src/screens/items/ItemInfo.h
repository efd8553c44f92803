// The panel at the lower edge of a board: what the player chose there, in words, and a button that sells it.
// It sinks away while nothing is chosen.
#pragma once

#include "data/catalogue/CatalogueEntry.h"
#include "engine/scene/Component.h"

namespace Purrfold {

class World;
struct AutomergerState;
struct BoardItem;
struct CatState;

class ItemInfo final : public Component {
public:
    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;

    void Toggle(); // folds it open or shut; the player's state remembers it
    void Sell();
    void OpenInfo();

private:
    void UpdateView();
    void ShowSelection();
    void Show(const BoardItem& item);
    void Show(CatState& cat);
    void Show(AutomergerState& automerger);
    void SetTexts(const std::string& title, int level, const std::string& description);
    void SetPicture(const Sprite* picture, const std::string& figure = {});
    void SetSelling(const CatItemData& data, const std::string& prefix);
    void SetSellingWord(std::string_view key);
    void CannotSell();

    World* _world = nullptr;
    double _staysUntil = 0; // real seconds; while something is chosen, for ever
    float _risen = 1, _rest = 0;
    bool _isNew = true;
    Connection _stamina, _upgrade; // of the shown cat or helper
};

} // namespace Purrfold
