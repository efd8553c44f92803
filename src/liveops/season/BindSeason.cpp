/*
 * Connects the season's screens to the rest of the game: window templates are registered under
 * ids, functions are put into the shared doors, and the signals of a season's start and end become
 * entries in the news. Such an entry is a name with a function that looks at the season's state
 * anew when its turn comes, and returns nullptr when there is nothing left to show. Single items,
 * cats and boosters open in windows that carry a strip, which is filled in right after the window
 * has opened.
 */
#include "liveops/season/BindSeason.h"

#include "data/catalogue/SeasonsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "engine/templates/ComponentRegistry.h"
#include "framework/windows/WindowManager.h"
#include "liveops/season/SeasonBoosters.h"
#include "liveops/season/SeasonNews.h"
#include "liveops/season/SeasonQuest.h"
#include "liveops/season/SeasonRoad.h"
#include "liveops/season/SeasonShowcaseWindow.h"
#include "liveops/season/SeasonWindow.h"
#include "screens/cats/CatWindow.h"
#include "screens/items/ItemWindow.h"
#include "state/events/SeasonStateList.h"
#include "state/outside/GameWindows.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"
#include "ui/News.h"
#include "ui/hud/HudButtons.h"
#include "ui/windows/BoosterWindow.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

// The usual windows about items, cats and boosters, with the pass that brings them below.
constexpr const char *seasonItem = "SeasonItemWindow", *seasonCat = "SeasonCatWindow";

// Neither a missing window nor one without the strip is an error: both end here quietly. Without a
// running season the strip is hidden, since Init needs a season to follow.
void OfferPass(Window* window, const PrintStuffOptions& look) {
    SeasonBottom* strip = window ? window->FindInChildren<SeasonBottom>() : nullptr;
    const auto season = Player().SeasonStates->GetRunning();
    if (!strip) return;
    strip->Owner().SetActive(season != nullptr);
    using enum SeasonSubscriptionType;
    if (season) strip->Init(season, look.asSeasonGold ? GOLD : PLATINUM);
}

// The kinds are tried in turn and the first that fits opens its window; stuff that is none of the
// three opens nothing.
void ShowSeasonStuff(const StuffPointer& stuff, const PrintStuffOptions& look) {
    auto& windows = Service<IWindowManager>();
    if (const auto item = As<StuffItem>(stuff))
        OfferPass(windows.ShowWindow(seasonItem, ItemWindow::Args{FindItem(item->Name)}, {}), look);
    else if (const auto cat = As<StuffCat>(stuff))
        OfferPass(windows.ShowWindow(seasonCat, CatWindow::Args{nullptr, cat->GetData()}, {}), look);
    else if (As<StuffBooster>(stuff))
        OfferPass(ShowBooster(stuff), look);
}

// By then the season may be over again.
Window* ShowAnnouncement(const std::string& season) {
    const auto current = Player().SeasonStates->GetCurrent();
    // AnnounceShown is set by the announcement's own button and by OpenSeason, so a player who has
    // already found the season isn't told of it again.
    if (current && current->AnnounceShown) return nullptr;
    const SeasonData* present = current ? current->Proto() : SeasonsLoader::Instance().GetAnnounced();
    // The signal's name carries a suffix: a season named "spring" matches only "spring_season". A
    // mismatch means that the news is about another season than the one present now.
    if (!present || present->Name + "_season" != season) return nullptr;
    return Service<IWindowManager>().Show<SeasonAnnounceWindow>({.isAuto = true});
}

// Whoever quits before its turn hears of it at the next start.
Window* TellEnd(const std::string& name) {
    const auto* found = Player().SeasonStates->Find([&](const auto& season) { return season->Name == name; });
    // The flag is read and cleared in one step, so the same end is told once even if its news was
    // queued twice.
    if (!found || !std::exchange((*found)->IsEndToTell, false)) return nullptr;
    return Service<IWindowManager>().Show<SeasonEndWindow>({name, std::exchange((*found)->SentHome, {})});
}

} // namespace

void RegisterSeasonWindows(WindowManager& windows) {
    windows.Register<SeasonWindow>("Season/Window");
    windows.Register<SeasonShowcaseWindow>("Season/Showcase");
    windows.Register<SeasonBuyWindow>("Season/Buy");
    windows.Register<SeasonAnnounceWindow>("Season/Announce");
    windows.Register<SeasonEndWindow>("Season/End");
    windows.Register<BoosterInfoWindow>("Season/BoosterInfo");
    windows.Register<ItemWindow>("Season/Item", seasonItem);
    windows.Register<CatWindow>("Season/Cat", seasonCat);
    // The id is given to another template right below, so whoever opens a window by it gets the
    // season's one without knowing. This belongs after the usual windows have been registered.
    windows.UnregisterWindow(boosterWindow); // the usual one offers no pass
    windows.Register<MessageWindow>("Season/AboutBooster", boosterWindow);
}

void BindSeason(GameContext& context) {
    auto& components = context.Get<ComponentRegistry>();
    AddSeasonPassComponents(components);
    AddSeasonShowcase(components);
    AddSeasonWindow(components);
    AddSeasonRoad(components);
    AddSeasonBoosters(components);
    auto& doors = context.Get<Doors>();
    doors.season = &OpenSeason;
    // ShowSeasonStuff is local to this file, so this door is the way to it from elsewhere.
    doors.seasonStuff = &ShowSeasonStuff;
    doors.booster = &ShowBoosterInfo;
    auto& windows = context.Get<GameWindows>();
    windows.ShowSeasonAnnounce
        .Connect([](std::string_view season) { // each is news of its own
            // Copied because the function below may run long after the text behind the view is
            // gone.
            const std::string name(season);
            Service<News>().Tell(name, News::Rank::Season, [name] { return ShowAnnouncement(name); });
        })
        .Release();
    windows.ShowSeasonEnd
        .Connect([](std::string_view season) {
            // This is the bare name, which TellEnd compares with the state's Name; the
            // announcement's signal has a suffix instead.
            const std::string name(season);
            Service<News>().Tell("end of " + name, News::Rank::Season, [name] { return TellEnd(name); });
        })
        .Release();
    // SeasonQuest is added to the button's own object and draws it from there. The condition here
    // asks only about the camp; whether there is a season to show is decided in
    // SeasonQuest::Update.
    AddHudButton({.name = "Season",
                  .place = HudPlace::Offers,
                  .order = 10,
                  .picture = "hud_season",
                  .open = &OpenSeason,
                  .isShown = [] { return Player().IsCampEnabled; },
                  .follow = [](HudButton& button) { button.Owner().Add<SeasonQuest>(); }});
}

} // namespace Purrfold
