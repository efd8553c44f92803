// Quests, offers and rewards: what play leads to, without the play.
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/formats/CatalogueLookups.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "data/settings/DailySettings.h"
#include "framework/windows/WindowManager.h"
#include "level/LevelResult.h"
#include "quests/AimCounting.h"
#include "quests/QuestEnding.h"
#include "quests/WorldQuests.h"
#include "screens/quests/DailyFinishPopup.h"
#include "screens/quests/DailyWindow.h"
#include "state/events/SeasonStateList.h"
#include "state/offers/OffersShowcaseStateList.h"
#include "state/offers/SpecialOfferStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "workbench/BoardNotes.h"
#include "workbench/Tool.h"

namespace Purrfold {

namespace {

// Its next open aim.
void Advance(const QuestPointer& quest, int steps) {
    // Looks at the aim's status and not its count. The same test serves twice below, before the
    // step to find an aim and after it to see whether the quest is complete.
    const auto isDone = [](const auto& aim) { return aim->Status == QuestAimStatus::FINISHED; };
    // Takes the first unfinished aim in the order of the list. One use moves this aim alone; the
    // next aim has its turn at a later use, after this one is finished.
    const auto aim = std::ranges::find_if_not(quest->Aims, isDone);
    // The end of the list means that no aim is open, and has to be ruled out before aim is used
    // below. A quest that is not active is turned away with the same message.
    if (aim == quest->Aims.end() || quest->Status != QuestStatus::ACTIVE)
        return LogInfo("it is reached already");
    AimCounting::Advance(**aim, steps);
    // Told after the count has moved, so listeners find the new value in the aim.
    WorldQuests::Instance().aimAdvanced(quest, **aim);
    LogInfo(quest->Name + " " + std::to_string((*aim)->Count) + "/" + std::to_string((*aim)->Proto->Count));
    // Asked again because the step may have finished the last open aim. With two aims, the first
    // finished and the second reaching its goal now, the quest ends here; with a third still open
    // it goes on.
    if (std::ranges::all_of(quest->Aims, isDone)) QuestEnding::Finish(quest);
}

void PaySeason() {
    // Without a current season there is nothing to pay, and the log says so.
    if (const auto season = Player().SeasonStates->GetCurrent())
        season->TestRewards();
    else
        LogInfo("no season runs today");
}

} // namespace

// Two switches for the notes on the board, then one tool for each quest that WorldQuests holds at
// this moment. The list is not live: a quest that begins later appears when the tools are built
// again.
Tools QuestTools() {
    Tools tools{{.name = "Aims",
                 .note = "of hidden quests, too",
                 .picture = "hud_quests",
                 .use = [](int) { BoardNotes::ToggleAims(); },
                 .then = Tool::Then::Closes},
                {.name = "Cells",
                 .note = "their numbers",
                 .picture = "ui_icon_info",
                 .use = [](int) { BoardNotes::ToggleCells(); },
                 .then = Tool::Then::Closes}};
    // The use keeps its own QuestPointer, and the number it is given becomes the steps for
    // Advance.
    for (const QuestPointer& quest : WorldQuests::Instance().Quests())
        tools.push_back({.name = quest->Name,
                         .note = Translate(quest->Proto->Title),
                         .picture = quest->Proto->Image.Name(),
                         .use = [quest](int steps) { Advance(quest, steps); }});
    return tools;
}

// Offers are added to the player's own state here, while the two errand tools only show windows.
Tools OfferTools() {
    using enum Tool::Then;
    Tools tools{
        {.name = "Reset shop",
         .note = "what a tap opened",
         .picture = "hud_shop",
         .use = [](int) { Player().ShopTaps.clear(); }},
        {.name = "Errand is done",
         .note = "window",
         .picture = "hud_quests",
         .use =
             [](int) {
                 // Shows the window for the first errand in the settings. If there are none, no
                 // window comes up.
                 const auto& errands = Service<IDailyQuestSettingsProvider>().GetSettings();
                 if (!errands.empty())
                     Service<IWindowManager>().Show<DailyQuestFinishPopupWindow>(
                         {errands.front()->QuestData});
             },
         .then = Closes},
        {.name = "Errands of today",
         .note = "window",
         .picture = "hud_calendar",
         .use =
             [](int) {
                 Service<IWindowManager>().Show<DailyQuestCalendarRewardWindow>({TabType::DailyQuests, true});
             },
         .then = Closes}};
    // The player's list takes the offer by name, but the use reads that name through the pointer,
    // so the catalogue entry must outlive the tool.
    for (const SpecialOfferData* offer : SpecialOfferLoader::Instance().GetAll())
        tools.push_back({.name = offer->Name,
                         .note = Translate(offer->Label),
                         .picture = offer->Image.Name(),
                         .use = [offer](int) { Player().SpecialOffers->Add(offer->Name); }});
    // Each use makes a new state from the catalogue's entry and hands it to the player's list,
    // unlike the special offers above, which go in by name.
    for (const OffersShowcaseData* showcase : OffersShowcaseLoader::Instance().GetAll())
        tools.push_back(
            {.name = showcase->Id, .note = "showcase", .picture = "hud_offer", .use = [showcase](int) {
                 Player().OffersShowcaseStates->Add(std::make_shared<OffersShowcaseState>(*showcase));
             }});
    return tools;
}

// The season's tool pays through the player's state. The levels and rewards below it ignore the
// count and end with Tells, where the travelling tools end with Closes.
Tools RewardTools() {
    using enum Tool::Then;
    Tools tools{
        {.name = "Season", .note = "pay what was not claimed", .picture = "hud_season", .use = [](int) {
             PaySeason();
         }}};
    // The same level names as in PlaceTools, but here a use tests the reward of a finish and does
    // not load the level.
    for (const std::string& level : LevelLoader::Instance().GetAllLevels())
        tools.push_back({.name = level,
                         .note = "what a win would give",
                         .picture = "map_cup_gold",
                         .use = [level](int) { TestFinishReward(level); },
                         .then = Tells});
    // The name is copied into the use, so the tool does not lean on the list that Names()
    // returned.
    for (const std::string& reward : RewardLoader::Instance().Names())
        tools.push_back({.name = reward,
                         .picture = "chest_1",
                         .use = [reward](int) { RewardCompiler::TestReward(reward); },
                         .then = Tells});
    return tools;
}

} // namespace Purrfold
