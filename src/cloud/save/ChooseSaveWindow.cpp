/*
 * Fills two cards, one for the local save and one for the cloud's, with figures, age and a picture
 * of the island, and closes with the player's choice. SetArgs does it all from the two packages it
 * is given; ShowIsland fills one card the same way for either side.
 */
#include "cloud/save/ChooseSaveWindow.h"

#include "cloud/save/IslandPicture.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "data/texts/TimeUtil.h"
#include "state/Clock.h"
#include "state/board/LevelJState.h"
#include "state/save/SaveFile.h"

namespace Purrfold {

namespace {

// False when nobody has set foot there yet.
bool ShowBoard(IslandPicture& picture, const std::string& file, const std::string& json) {
    constexpr std::string_view prefix = "level_";
    LevelJState board;
    // A failed read only warns; whether the board has any fields decides what happens next.
    if (const auto read = FromJson(json, board); !read) LogWarning("[IslandPicture] " + read.Reason());
    if (board.FieldMatrix.IsEmpty()) return false;
    // Cuts the board's name out of the file name: "level_Camp.json" gives "Camp". The file must
    // have both prefix and extension, as neither is checked here.
    const std::string name =
        file.substr(prefix.size(), file.size() - prefix.size() - SaveFile::JSON_EXTENSION.size());
    Guard("IslandPicture", [&] { picture.Show(name, board); });
    return true;
}

// Home, or as long as there is none the board that he is on.
void ShowPicture(IslandPicture& picture, const CloudSaveObject& save) {
    const auto home = save.jsonLevels.find("level_Camp.json");
    if (home != save.jsonLevels.end() && ShowBoard(picture, home->first, home->second)) return;
    for (const auto& [file, json] : save.jsonLevels)
        if (ShowBoard(picture, file, json)) return;
    picture.ShowFirstShore();
}

// "3 hours ago" needs no calendar of the player's country.
std::string Age(const UtcDate& played) {
    // A save dated ahead of this clock counts as zero seconds old. The division cuts off: 59,999
    // ms are 59 seconds and still "just now", 60,000 ms are shown as a time.
    const std::int64_t seconds =
        std::max<std::int64_t>(0, (Now().unixMilliseconds - played.unixMilliseconds) / 1000);
    if (seconds < 60) return Translate("cloud_just_now");
    return TextTemplate::Tpl(
        Translate("cloud_ago"),
        {{"time", TimeUtil::Format(double(seconds), TimeUtil::TimeUtilFormat::SHORT_TEXT)}});
}

void ShowIsland(const Object& card, const CloudSaveObject& save) {
    const auto money = [&](MoneyName name) {
        const auto found = save.money.amounts.find(name);
        // A currency that the save doesn't list is shown as 0.
        return found == save.money.amounts.end() ? 0 : found->second;
    };
    const std::pair<const char*, int> figures[] = {{"Coins", money(MoneyName::COINS)},
                                                   {"Gems", money(MoneyName::GEMS)},
                                                   {"Stones", money(MoneyName::STONES)},
                                                   {"Stars", save.stars},
                                                   {"Fish", save.fish},
                                                   {"CatPower", save.catPower}};
    // Each name is also that of a child under "Figures" in the card, so the two must change
    // together.
    for (const auto& [name, value] : figures)
        Component::SetText(card, "Figures/" + std::string(name) + "/Text", std::to_string(value));
    Component::SetText(card, "When", Age(save.utcTime));
    ShowPicture(card.NeedChild("Frame/Picture").Need<IslandPicture>(), save);
}

} // namespace

void ChooseSaveWindow::SetArgs(const Args& args) {
    ShowIsland(Owner().NeedChild("Window/Body/Local"), args.local);
    ShowIsland(Owner().NeedChild("Window/Body/Cloud"), args.cloud);
    // With equal times the local island gets the mark, so exactly one card carries it.
    const bool isCloudNewer = args.cloud.utcTime.unixMilliseconds > args.local.utcTime.unixMilliseconds;
    Owner().NeedChild("Window/Body/Local/Newer").SetActive(!isCloudNewer);
    Owner().NeedChild("Window/Body/Cloud/Newer").SetActive(isCloudNewer);
    OnClick("Window/Body/Local/Choose", [this] { CloseWith(IslandChoice::Local); });
    OnClick("Window/Body/Cloud/Choose", [this] { CloseWith(IslandChoice::Cloud); });
}

} // namespace Purrfold
