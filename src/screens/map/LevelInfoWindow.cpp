/*
 * Shows a level's results, rewards and price on the map, on one board for ordinary levels and
 * another for those with a speed play at the current count. Show stores the progress and the level
 * data before the derived Fill reads them, and fits the height afterwards. Play reports the
 * choice, closes the board and hands the level's name to SceneInterface. Reports also go out when
 * the player closes the board, and on destruction if he did not.
 */
#include "screens/map/LevelInfoWindow.h"

#include "data/catalogue/CatData.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/LevelRewards.h"
#include "data/texts/TimeUtil.h"
#include "data/texts/TranslateManager.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "level/LevelResult.h"
#include "screens/items/ItemTexts.h"
#include "screens/level/SceneInterface.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {

// 75 seconds are 1:15.
std::string MinutesAndSeconds(int seconds) {
    // Seconds below ten get a zero in front: 65 gives 1:05.
    const std::string rest = std::to_string(seconds % 60);
    return std::to_string(seconds / 60) + ":" + (rest.size() < 2 ? "0" : "") + rest;
}

// 7200 seconds are 2:00:00, a day is 24:00:00.
std::string HoursMinutesSeconds(int seconds) {
    // MinutesAndSeconds doesn't pad its minutes, so a rest under 600 seconds gets the zero here:
    // 3725 leaves 125, that is 2:05, and becomes 1:02:05. Hours are not turned into days; 90000
    // gives 25:00:00.
    constexpr int hour = 3600;
    const int rest = seconds % hour;
    const std::string minutes = MinutesAndSeconds(rest);
    return std::to_string(seconds / hour) + ":" + (rest < 600 ? "0" : "") + minutes;
}

// Only items have a picture here. Other stuff, and items the catalogue doesn't know, give null,
// which FillCycle passes over.
const Sprite* PictureOf(const StuffPointer& stuff) {
    if (const auto item = As<StuffItem>(stuff)) {
        const ItemData* data = ItemLoader::Instance().Get(item->Name);
        return data ? data->Image.GetSprite() : nullptr;
    }
    return nullptr;
}

} // namespace

// The progress must not be null. Its count decides: if there is a speed play for it, the speed
// board opens, otherwise the ordinary one.
void ShowLevelInfoWindow(std::shared_ptr<LevelProgressState> progress) {
    if (SpeedLevelLoader::Instance().Get(progress->Name, progress->Count()))
        InfoBoard::Open<MapSpeedLevelInfoWindow>("Map/SpeedLevelInfo").Show(progress);
    else
        InfoBoard::Open<MapLevelInfoWindow>("Map/LevelInfo").Show(progress);
}

void CloseLevelInfoWindow() {
    // Asking for the common base finds either kind of board, but leaves a board about something
    // else open.
    if (auto* open = InfoBoard::Current<AbstractMapLevelInfoWindow>()) open->Close();
}

// ---- Both kinds

void AbstractMapLevelInfoWindow::Show(std::shared_ptr<LevelProgressState> progress) {
    // The parameter is empty after the move, so everything below reads the member.
    _progressData = std::move(progress);
    _levelData = LevelLoader::Instance().Get(_progressData->Name);
    _stay.Begin();
    SetText("Title/Text", Translate(_progressData->Name));
    Fill();
    FitHeight();
}

void AbstractMapLevelInfoWindow::OnFocus(bool hasFocus) {
    // Begins the stay again, the one whose seconds are reported as stepTime.
    if (hasFocus) _stay.Begin();
}

void AbstractMapLevelInfoWindow::OnClosedByPlayer() {
    // Keeps OnDestroyed from sending a second report for the same closing.
    _isClosedByPlayer = true;
    LogDlgLevelStart(DlgLevelStartExitType::Close);
}

// Also after "play", whose report came before it: whoever counts them knows.
void AbstractMapLevelInfoWindow::OnDestroyed() {
    if (!_isClosedByPlayer) LogDlgLevelStart(DlgLevelStartExitType::Unknown);
}

void AbstractMapLevelInfoWindow::Play(Start start) {
    LogDlgLevelStart(start == Start::Anew ? DlgLevelStartExitType::Replay : DlgLevelStartExitType::Play);
    const SceneInterface scenes{_progressData->Name};
    // Close only starts the fade and the object is destroyed at its end, so ContinuesFree can
    // still be asked below.
    Close();
    if (start == Start::Anew)
        scenes.ResetLevel();
    else
        scenes.LoadLevel(ContinuesFree() ? SceneInterface::Continuing::IsFree
                                         : SceneInterface::Continuing::Costs);
}

void AbstractMapLevelInfoWindow::LogDlgLevelStart(DlgLevelStartExitType exitType) {
    // The report needs the level's power and the player's, so without level data or a loaded
    // player none is sent.
    if (!_levelData || !PlayerPersistence::Instance().IsLoaded()) return;
    DlgLevelStartReport report;
    report.exitType = exitType;
    report.stepTime = _stay.Seconds();
    report.levelId = _progressData->Name;
    report.powerSpent = _levelData->Power;
    report.power = Player().Power();
    Service<IGameLogging>().DlgLevelStart(report);
}

// ---- An ordinary level

void MapLevelInfoWindow::Fill() {
    FillButtons();
    FillBests();
    FillCycle();
    FillAlsoGet();
    FillChest();
}

void MapLevelInfoWindow::FillButtons() {
    // A paused level offers Continue and Restart, any other only Play. Play and Restart cost the
    // level's full power, while Continue has its own price. Play and Continue both mean GoOn; only
    // Restart resets the level.
    const bool isPaused = LevelPersistence::IsPaused(_progressData.get());
    const int price = _levelData->Power;
    const auto show = [this](const std::string& button, bool isShown, int cost, Start start) {
        Owner().NeedChild("Buttons/" + button).SetActive(isShown);
        ShowPrice("Buttons/" + button, cost);
        OnClick("Buttons/" + button, [this, start] { Play(start); });
    };
    show("Play", !isPaused, price, Start::GoOn);
    show("Continue", isPaused, SceneInterface::ContinuePrice(*_levelData), Start::GoOn);
    show("Restart", isPaused, price, Start::Anew);
    // The second and third are opened by people who have not read a word yet.
    const bool isEarly = _progressData->Name.ends_with('2') || _progressData->Name.ends_with('3');
    if (!isPaused && isEarly && !Player().IsCampEnabled)
        Tween::Scale(Owner().NeedChild("Buttons/Play"), 1.08f, 0.6f)
            .With(Ease::InOutQuad)
            .Loops(Endless, Loop::Yoyo);
}

void MapLevelInfoWindow::FillBests() {
    Object& stars = Owner().NeedChild("Content/Column/Stars");
    stars.SetActive(_progressData->MaxStarCount > 0);
    for (int i = 0; i < _progressData->MaxStarCount; ++i)
        Area::Of(Service<Templates>().Instantiate("Map/Star", &stars)).SetSize({42, 42});
    const int time = _progressData->MinTime;
    // Points and best time appear only when above zero, and the line break only when points came
    // first. With neither, the text for a level without a timer takes their place.
    std::string text;
    if (_progressData->MaxPoints > 0)
        text = Labelled(Translate("ui_points"), std::to_string(_progressData->MaxPoints));
    if (time > 0)
        text += (text.empty() ? "" : "\n") + Labelled(Translate("ui_best_time"), MinutesAndSeconds(time));
    SetText("Content/Column/Bests/Text", text.empty() ? Translate("map_no_timer") : text);
}

void MapLevelInfoWindow::FillCycle() {
    const CycleGift gift = NextCycleGift(*_progressData);
    Object& cycle = Owner().NeedChild("Content/Column/Cycle");
    cycle.SetActive(gift.reward != nullptr);
    if (!gift.reward) return;
    // At least 1, to keep the division below from being by zero. 2 wins of 5 fill the bar to 0.4
    // and read 2/5.
    const int wins = _progressData->CycleWinCount, total = std::max(1, gift.wins);
    cycle.NeedChild("Bar").Need<ProgressBar>().SetValue(float(wins) / float(total));
    SetText("Content/Column/Cycle/Bar/Text", std::to_string(wins) + "/" + std::to_string(total));
    // There is one picture for the whole gift: each stuff that has one replaces the one before, so
    // the last stays.
    for (const StuffPointer& stuff : gift.reward->Stuff)
        if (const Sprite* picture = PictureOf(stuff))
            cycle.NeedChild("Picture").Need<Image>().SetSprite(picture);
}

void MapLevelInfoWindow::FillAlsoGet() {
    const LevelRewardData* reward = LevelRewardLoader::Instance().Get(_progressData->Name);
    std::vector<std::string> names;
    if (reward) {
        for (const StuffPointer& stuff : reward->LevelCountMultiStuff)
            if (const auto item = As<StuffItem>(stuff); item && names.size() < 2) names.push_back(item->Name);
        // The reward's own item goes into second place, or first if the list is empty: A, B and
        // the item C become A, C, B. So at most three names are listed.
        if (!reward->Item.empty())
            names.insert(names.begin() + std::min<std::ptrdiff_t>(1, std::ssize(names)), reward->Item);
    }
    Owner().NeedChild("Content/Column/AlsoGet").SetActive(!names.empty());
    Object& list = Owner().NeedChild("Content/Column/AlsoGet/Items");
    for (const std::string& name : names) {
        const ItemData* item = ItemLoader::Instance().Get(name);
        if (!item) continue;
        Object& entry = Service<Templates>().Instantiate("Map/AlsoGetItem", &list);
        entry.NeedChild("Icon").Need<Image>().SetSprite(item->Image.GetSprite());
        SetText(entry, "Title", RarityText(item->Rarity));
    }
}

void MapLevelInfoWindow::FillChest() {
    const LevelRewardData* reward = LevelRewardLoader::Instance().Get(_progressData->Name);
    // Reward, chest item and opening times are looked up one after the other, and a gap at any
    // step leaves times null and hides the box. Once times is set, item is set too, which the
    // lines below rely on.
    const std::string chest = reward ? reward->TimedChestPreview : "";
    const ItemData* item = chest.empty() ? nullptr : ItemLoader::Instance().Get(chest);
    const TimedChestData* times = item ? TimedChestLoader::Instance().Get(chest) : nullptr;
    Owner().NeedChild("Content/Column/Chest").SetActive(times != nullptr);
    if (!times) return;
    Owner().NeedChild("Content/Column/Chest/Picture").Need<Image>().SetSprite(item->Image.GetSprite());
    SetText("Content/Column/Chest/Text", Translate(item->Label) + ", " + Translate("ui_chest_takes") + " " +
                                             HoursMinutesSeconds(int(times->TimeToUnlock)));
}

// ---- Against the clock

void MapSpeedLevelInfoWindow::Fill() {
    const auto plays = SpeedLevelLoader::Instance().GetAll(_progressData->Name);
    // Used in two ways: as the index of the play that comes next, and as the number of plays
    // already done, which marks the steps below it.
    const auto next = std::size_t(_progressData->Count());
    if (next < plays.size())
        SetText("Content/Column/Limit/Text",
                Labelled(Translate("ui_time_limit"), TimeUtil::Format(plays[next]->Timeout)));
    const bool isPaused = LevelPersistence::IsPaused(_progressData.get());
    // A paused speed level shows no price, which fits ContinuesFree: going on costs nothing here.
    ShowPrice("Buttons/Play", isPaused ? 0 : _levelData->Power);
    OnClick("Buttons/Play", [this] { Play(Start::GoOn); });

    struct Step {
        const char *cup, *title;
    };
    constexpr Step steps[]{
        {"map_cup_bronze", "cup_bronze"}, {"map_cup_silver", "cup_silver"}, {"map_cup_gold", "cup_gold"}};
    Object& list = Owner().NeedChild("Content/Column/Rewards");
    for (std::size_t i = 0; i < plays.size(); ++i) {
        Object& step = Service<Templates>().Instantiate("Map/SpeedReward", &list);
        // Plays beyond the third get the gold cup too: index 4 is cut to 2.
        const auto& [cup, title] = steps[std::min(i, std::size(steps) - 1)];
        step.NeedChild("Cup").Need<Image>().SetSprite(cup);
        SetText(step, "Title", Translate(title));
        step.NeedChild("Done").SetActive(i < next);
        // Only the first stuff of a play is looked at. If it isn't a cat, the row keeps its cup,
        // title and done mark, and the rest is skipped.
        const auto stuff = plays[i]->Stuff.empty() ? nullptr : As<StuffCat>(plays[i]->Stuff.front());
        const CatData* cat = stuff ? stuff->GetData() : nullptr;
        step.NeedChild("Cat").SetActive(cat != nullptr);
        if (!cat) continue;
        step.NeedChild("Cat").Need<Figure>().SetSkeleton(cat->Skeleton);
        SetText(step, "SubTitle", Translate(cat->Label));
        // The cat's power is the text for steps still ahead. A finished step shows the time it
        // took instead, unless that is NaN; then the power stays.
        std::string about = Labelled(Translate("cat_power"), std::to_string(cat->CatPower));
        if (const double time = _progressData->GetTimeOnLevel(int(i)); i < next && !std::isnan(time))
            about = TimeUtil::Format(time);
        SetText(step, "Power", about);
    }
}

} // namespace Purrfold
