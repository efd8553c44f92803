/*
 * Loads the game's data in a context of its own and returns the faults found on the way. The
 * DataReport is switched to checking before the settings, the catalogue and the level folders are
 * loaded, since loading is already part of the check. The checks between tables follow, with
 * ResolveNames behind the steps that mention names. Nearly every step runs inside Try, which turns
 * an exception into a fault and lets the next step go on.
 */
#include "data/check/CheckData.h"

#include "data/catalogue/AviaryLoader.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/EnemiesLoader.h"
#include "data/catalogue/EventShopLoader.h"
#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/ExitNotificationsLoader.h"
#include "data/catalogue/GameConfig.h"
#include "data/catalogue/GoodsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/ItemParts.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/catalogue/QuestLoader.h"
#include "data/catalogue/ReportsLoader.h"
#include "data/catalogue/SeasonQuestLoader.h"
#include "data/catalogue/SeasonsLoader.h"
#include "data/catalogue/ShopLoader.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "data/catalogue/TerrainLoader.h"
#include "data/check/CheckParts.h"
#include "data/formats/ConditionsLoader.h"
#include "data/rewards/BoostersLoader.h"
#include "data/rewards/ChoicesLoader.h"
#include "data/rewards/LevelRewards.h"
#include "data/rewards/RewardChooserLoader.h"
#include "data/rewards/RewardLoader.h"
#include "data/settings/AllSettings.h"
#include "data/settings/Settings.h"
#include "data/tables/FileLoader.h"
#include "engine/base/Log.h"

namespace Purrfold {

namespace {

// One broken table must not hide the faults of the next.
template <class Step> void Try(Step&& step) {
    // What the step had done before it threw stays as it is; the rest of that step is skipped.
    try {
        step();
    } catch (const std::exception& error) {
        Service<DataReport>().AddPlaced(error.what());
    }
}

// The fold runs from left to right and gives each loader its own Try, so one that throws does not
// stop those behind it.
template <class... Loaders> void Open() {
    (Try([] { Loaders::Instance(); }), ...);
}
// These read a record only when somebody asks for it.
template <class... Loaders> void OpenWithRecords() {
    (Try([] { Loaders::Instance().GetAll(); }), ...);
}

void OpenCatalogue() {
    Open<ConditionsLoader, ItemLoader, ItemPartsLoader, EnemiesLoader, CatPowerLoader, GoodsLoader,
         NamesLoader, AviaryLoader, ExitNotificationsLoader, ConstantsLoader, PlayerLoader, GameConfig,
         TerrainLoader, DiedLandLoader, ReportsLoader, PresetsLoader, IsleLoader, PromoCodesLoader,
         EventsLoader, SeasonsLoader, SeasonQuestLoader, SpecialOfferLoader,
         OfferGroupsConditionsPriorityLoader, OfferGroupsLoader, OffersShowcaseLoader, SubscriptionsLoader,
         TimedChestLoader, RewardChooserLoader, ChoicesLoader, BoostersLoader, LevelLoader>();
    OpenWithRecords<RewardLoader, MultiStuffLoader, LevelRewardLoader, LevelCycleRewardLoader,
                    LevelItemLoader, SpeedLevelLoader>();
    // Get is called for each tag because the list of names alone would not look at what stands
    // behind them. One Try covers the loop, so an exception ends it for the remaining tags.
    Try([] {
        auto& tags = ShowcaseTagsLoader::Instance();
        for (const auto& tag : tags.Names())
            tags.Get(tag);
    });
    Try([] { QuestLoader::LoadPlayerQuests(); });
}

void OpenLevels(const std::vector<std::string>& levels) {
    for (const auto& level : levels) {
        Try([&] { LevelLoader::Instance().Get(level); });
        // The event shop is optional: a level without that table is no fault.
        if (FileLoader::Exists("Data\\Levels\\" + level + "\\event_shop"))
            Try([&] { EventShopLoader::Instance().Load(level); });
    }
}

} // namespace

std::vector<std::string> CheckData(const Resources& resources) {
    GameContext context;
    // The resources are bound first, as FindLevelFolders and others fetch them through Service.
    context.Bind(std::make_unique<Resources>(resources));
    context.Get<LogHub>().SetConsole(false); // every line of interest becomes a fault
    auto& report = context.Get<DataReport>();
    report.StartChecking();

    BindSettings(context);
    for (ISettings* settings : AllSettings(context))
        Try([&] { settings->Initialize(); });
    OpenCatalogue();
    // The folders on disk decide which levels are opened, not the level list; CheckBoards compares
    // the two.
    const auto levels = FindLevelFolders();
    OpenLevels(levels);
    Try([&] { CheckBoards(levels); });
    Try([&] { CheckTexts(); });
    Try([&] { CheckRules(levels); });
    // Comes after the boards, because CheckCell adds item names that have to be looked up here.
    Try([&] { ResolveNames(levels); });
    Try([&] { CheckAlbum(); });
    // The result is made before the context, and the report in it, is destroyed.
    return report.Faults();
}

} // namespace Purrfold
