/*
 * Shows one cat, either a living one with its state or a kind from the catalogue. SetArgs fills
 * the window once from what it is given and follows no later change. A living cat adds its nick,
 * its coat, its present stamina and perhaps the way to the collection.
 */
#include "screens/cats/CatWindow.h"

#include "agents/WorldAgents.h"
#include "data/catalogue/CatCoats.h"
#include "data/catalogue/GameConfig.h"
#include "data/formats/TextTemplate.h"
#include "data/texts/TranslateManager.h"
#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"
#include "screens/collection/CatsCollection.h"
#include "state/outside/Location.h"
#include "ui/stuff/StuffDisplay.h"

namespace Purrfold {

int ShownStamina(const CatState& cat) {
    const CatData* data = cat.GetProto();
    // With a maximum of 20, a stamina above 2000 counts as tireless and is shown as 20. Below that
    // the real value is shown, so 25 stays 25, and a negative one becomes 0.
    const bool isTireless = data && cat.Stamina() > 100 * data->MaxStamina;
    return isTireless ? data->MaxStamina : std::max(0, cat.Stamina());
}

void CatWindow::SetArgs(const Args& args) {
    SetVanishes();
    // A state goes before the data. If it has no data of its own, the window throws even when the
    // caller passed some.
    const CatData* data = args.state ? args.state->GetProto() : args.data;
    if (!data) throw std::invalid_argument("CatWindow was opened without a cat");
    auto& texts = Service<ITranslateManager>();
    SetText("Window/Title/Text",
            args.state && !args.state->Nick.empty() ? args.state->Nick : texts.Get(data->Label));
    SetText("Window/Body/Level", texts.Get("level") + " " + std::to_string(data->Level));
    // A rarity that the configuration lacks leaves the label as it was.
    if (const auto& rarities = GameConfig::Instance().Rarities; rarities.contains(data->Rarity))
        SetText("Window/Body/Quality", rarities.at(data->Rarity).ToString());
    SetText("Window/Body/Power/Text", std::to_string(data->CatPower));

    const int stamina = args.state ? ShownStamina(*args.state) : data->MaxStamina;
    // The larger of the two, so that 25 with a maximum of 20 reads 25/25 and not 25/20.
    const std::string most = std::to_string(std::max(stamina, data->MaxStamina)); // a new cat has some more
    SetText("Window/Body/Description",
            TextTemplate::Tpl(texts.Get(data->Description),
                              {{"maxStamina", most}, {"stamina", std::to_string(stamina)}}));
    SetText("Window/Body/Stamina/Text", std::to_string(stamina) + "/" + most);
    if (auto display = Describe(data->AsStuff)) {
        // The coat follows from the cat's ID; a kind without a state keeps its usual figure.
        if (args.state) display->figure = CoatOf(*data, args.state->ID);
        ShowPicture(Owner().NeedChild("Window/Body/Picture"), *display);
    }

    Owner().NeedChild("Window/Body/Collection").SetActive(args.state && LeadsToCollection(*data));
    // The ID is copied because the click comes later, when the state may be gone.
    OnClick("Window/Body/Collection", [this, cat = args.state ? args.state->ID : 0] {
        Close(Immediately::Yes);
        Service<IWindowManager>().Show<CatsCollection>({cat});
    });
}

bool CatWindow::LeadsToCollection(const CatData& data) const {
    // The way is offered only in the camp, for a known cat of which at least one is there, and
    // only if no window is listed at that moment.
    const WorldCats* cats = WorldCats::Find();
    return Service<Location>().IsCamp() && data.IsKnown() && cats && cats->GetCountByName(data.Name) > 0 &&
           Service<IWindowManager>().GetWindows().empty();
}

} // namespace Purrfold
