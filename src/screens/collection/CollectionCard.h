// One model in the collection book, in one of three faces: not found yet, waiting for a tap, opened.
#pragma once

#include "data/catalogue/CatalogueEntry.h"
#include "engine/scene/Component.h"

namespace Purrfold {

class CollectionCard final : public Component {
public:
    void Show(const ICollectionItemData& model);
    void OnTap();

    void OnCreated() override;

private:
    void ShowWaiting();
    void ShowOpened();
    void ShowFace(std::string_view face);

    const ICollectionItemData* _model = nullptr;
};

// "Level 3", "Wonder", or nothing.
std::string LevelText(int level);
// Into a label: its name in its colour.
void ShowRarity(Object& label, Rarity rarity);
// A small burst of light behind a picture, which jumps.
void Celebrate(Object& picture);

} // namespace Purrfold
