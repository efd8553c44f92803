/*
 * Fills the map's board about the camp: cat power, points, the share of healed land and up to
 * three of the strongest cats. Opening, placing and closing are left to InfoBoard. FitHeight has
 * to come last in Fill, because it measures the column whose parts FillBestCats switches on and
 * off.
 */
#include "screens/map/CampInfoWindow.h"

#include "data/catalogue/CatData.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/texts/TranslateManager.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Slider.h"
#include "screens/items/ItemTexts.h"
#include "screens/level/SceneInterface.h"
#include "state/board/LevelJState.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/hud/CatPowerBar.h"

namespace Purrfold {

void ShowCampInfoWindow() {
    // While the camp's board is open a second call does nothing; its numbers are not filled in
    // again.
    if (!InfoBoard::Current<CampInfoWindow>()) InfoBoard::Open<CampInfoWindow>("Map/CampInfo").Fill();
}
void CloseCampInfoWindow() {
    if (auto* open = InfoBoard::Current<CampInfoWindow>()) open->Close();
}

void CampInfoWindow::Fill() {
    const PlayerJState& player = Player();
    const LevelJState& camp = *Service<Location>().LevelState;
    SetText("Title/Text", Translate("camp"));
    SetText("Content/Column/CatPower/Text",
            Labelled(Translate("cat_power"), std::to_string(ShownCatPower())));
    SetText("Content/Column/Points/Text", Labelled(Translate("ui_points"), std::to_string(camp.Points())));
    // The total is at least 1, so the division below can't be by zero. With 30 of 120 fields
    // healed the bar stands at 0.25 and the text ends in 30/120.
    const int healed = player.GetHealedFieldsCount(),
              total = std::max(1, ConstantsLoader::Instance().Get().CampTotalCellsCount);
    Owner().NeedChild("Content/Column/Land").Need<ProgressBar>().SetValue(float(healed) / float(total));
    SetText("Content/Column/Land/Text",
            Labelled(Translate("camp_land"), std::to_string(healed) + "/" + std::to_string(total)));
    OnClick("Buttons/Play", [] { SceneInterface().LoadCamp(); });
    FillBestCats();
    FitHeight();
}

void CampInfoWindow::FillBestCats() {
    constexpr std::size_t most = 3;
    std::vector<const CatData*> cats;
    // Cats without a prototype have neither power nor skeleton to show and are left out.
    for (const auto& [id, cat] : Service<Location>().LevelState->Cats)
        if (const CatData* data = cat->GetProto()) cats.push_back(data);
    Owner().NeedChild("Content/Column/Cats").SetActive(!cats.empty());
    Owner().NeedChild("Content/Column/NoCats").SetActive(cats.empty());
    // Stable, so cats of equal power keep the order they have in Cats.
    std::ranges::stable_sort(cats, std::greater(), &CatData::CatPower);
    // Powers of 9, 7 and 5 become 7, 9, 5. With one or two cats there is no middle, and the
    // strongest stays first.
    if (cats.size() >= most) std::swap(cats[0], cats[most / 2]); // the strongest sits in the middle
    cats.resize(std::min(cats.size(), most));
    for (const CatData* cat : cats) {
        Object& view =
            Service<Templates>().Instantiate("Map/BestCat", &Owner().NeedChild("Content/Column/Cats"));
        view.NeedChild("Figure").Need<Figure>().SetSkeleton(cat->Skeleton);
        SetText(view, "Rarity", RarityText(cat->Rarity));
        SetText(view, "Power", std::to_string(cat->CatPower));
    }
}

} // namespace Purrfold
