#include "screens/map/WorldMap.h"

#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layouts.h"
#include "state/outside/GameScene.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

void BuildMapScene(Scene& scene) {
    Object& map = scene.AddObject("Map");
    map.Add<Canvas>();
    auto& grid = map.Add<GridLayout>();
    grid.SetCell({210, 72});
    grid.SetSpacing({20, 20});
    grid.SetPadding({60, 60, 60, 120});
    const auto add = [&](const std::string& text, std::function<void()> go) {
        Object& button = Service<Templates>().Instantiate("Common/Button", &map);
        button.NeedChild("Text").Need<Label>().SetText(text);
        button.Life() += button.Need<Button>().clicked.Connect(std::move(go));
    };
    for (const auto& level : Player().Levels)
        add(level->Name, [name = level->Name] { Service<GameScene>().LoadLevel(name); });
    if (Player().IsCampEnabled) add("Camp", [] { Service<GameScene>().LoadCamp(); });
}

} // namespace Purrfold
