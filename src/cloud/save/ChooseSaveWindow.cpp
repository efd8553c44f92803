#include "cloud/save/ChooseSaveWindow.h"

#include "cloud/save/IslandPicture.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "data/texts/TimeUtil.h"
#include "engine/ui/Label.h"
#include "state/Clock.h"
#include "state/board/LevelJState.h"
#include "state/save/SaveFile.h"

namespace Purrfold {

namespace {

void ShowPicture(IslandPicture& picture, const CloudSaveObject& save) {
    // Home, or as long as there is none the board that he is on.
    constexpr std::string_view prefix = "level_", home = "level_Camp.json";
    auto shown = save.jsonLevels.find(std::string(home));
    if (shown == save.jsonLevels.end()) shown = save.jsonLevels.begin();
    if (shown == save.jsonLevels.end()) return;
    const std::string_view name = std::string_view(shown->first).substr(prefix.size());
    LevelJState board;
    if (const auto read = FromJson(shown->second, board); !read)
        return LogWarning("[IslandPicture] " + read.Reason());
    Guard("IslandPicture", [&] {
        picture.Show(std::string(name.substr(0, name.size() - SaveFile::JSON_EXTENSION.size())), board);
    });
}

// "3 hours ago" needs no calendar of the player's country.
std::string Age(const CloudSaveObject& save) {
    const std::int64_t seconds =
        std::max<std::int64_t>(0, (Now().unixMilliseconds - save.utcTime.unixMilliseconds) / 1000);
    if (seconds < 60) return Translate("cloud_just_now");
    return TextTemplate::Tpl(
        Translate("cloud_ago"),
        {{"time", TimeUtil::Format(double(seconds), TimeUtil::TimeUtilFormat::SHORT_TEXT)}});
}

void ShowIsland(const Object& card, const CloudSaveObject& save) {
    const auto write = [&](const std::string& path, const std::string& text) {
        card.NeedChild(path).Need<Label>().SetText(text);
    };
    const auto money = [&](MoneyName name) {
        const auto found = save.money.amounts.find(name);
        return found == save.money.amounts.end() ? 0 : found->second;
    };
    const std::pair<const char*, int> figures[] = {{"Coins", money(MoneyName::COINS)},
                                                   {"Gems", money(MoneyName::GEMS)},
                                                   {"Stones", money(MoneyName::STONES)},
                                                   {"Stars", save.stars},
                                                   {"Fish", save.fish},
                                                   {"CatPower", save.catPower}};
    for (const auto& [name, value] : figures)
        write("Figures/" + std::string(name) + "/Text", std::to_string(value));
    ShowPicture(card.NeedChild("Frame/Picture").Need<IslandPicture>(), save);
}

} // namespace

void ChooseSaveWindow::SetArgs(const Args& args) {
    ShowIsland(Owner().NeedChild("Window/Body/Local"), args.local);
    ShowIsland(Owner().NeedChild("Window/Body/Cloud"), args.cloud);
    SetText("Window/Body/Cloud/When", Age(args.cloud));
    OnClick("Window/Body/Local/Choose", [this] { CloseWith(IslandChoice::Local); });
    OnClick("Window/Body/Cloud/Choose", [this] { CloseWith(IslandChoice::Cloud); });
}

} // namespace Purrfold
