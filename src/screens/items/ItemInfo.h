// The panel at the lower edge of a board: what the player chose there, in words, and a button that sells it.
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
    void CannotSell();

    World* _world = nullptr;
    Connection _stamina, _upgrade; // of the shown cat or helper
};

} // namespace Purrfold
