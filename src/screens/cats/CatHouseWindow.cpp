/*
 * Shows how many cats sleep in a house, and wakes all of them for a price or one for a video. The
 * window keeps the item's id and looks the house up each time, since it may leave the board
 * meanwhile. A change among the sleepers renews the count and the price, or closes the window when
 * none is left. Both buttons ask MayWake first, and whatever they waited through is followed by a
 * fresh look at the house.
 */
#include "screens/cats/CatHouseWindow.h"

#include "agents/WorldAgents.h"
#include "board/World.h"
#include "board/rewards/StuffGivers.h"
#include "data/catalogue/ItemData.h"
#include "data/formats/TextTemplate.h"
#include "data/texts/TranslateManager.h"
#include "engine/base/JobLogger.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"
#include "state/outside/Ads.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/UIManager.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

constexpr const char* placement = "video_cat_house";

// So much for each level of each sleeper.
MoneyList PriceToWake(const MoneyList& costOfLevel, int levels) {
    // Each money of the cost gives one entry: 5 for a level and 3 levels make 15.
    MoneyList price;
    for (const StuffMoney& one : costOfLevel) {
        StuffMoney all(one.Name, 0);
        for (int i = 0; i < levels; ++i)
            all.Add(one.GetCount());
        // For no levels the list stays empty instead of holding zeros. ShowSleepers prints that as
        // 0, and the payment then skips its question.
        if (levels > 0) price.push_back(all);
    }
    return price;
}

} // namespace

const CatHouse* CatHouseWindow::House() const {
    const WorldAgents* agents = WorldAgents::Find();
    return agents ? agents->houses.FindByItem(_house) : nullptr;
}

bool CatHouseWindow::HasSleepers() const {
    const CatHouse* house = House();
    return house && !house->state->CatIDs.IsEmpty();
}

// Whoever wakes while enough are up stays inside, or another one goes to bed.
bool CatHouseWindow::MayWake() {
    const bool hasSleepers = HasSleepers();
    // HasSleepers has to be asked first: it is true only when the agents exist, and the next call
    // relies on that.
    if (hasSleepers && WorldAgents::Find()->cats.CanQuitHouseIdle()) return true;
    if (UIManager* ui = UIManager::Find())
        ui->ShowAlert(hasSleepers ? "enough_cats_awake" : "no_sleeping_cats");
    Close(); // it would cover the answer
    return false;
}

int CatHouseWindow::LevelsAsleep() const {
    if (!HasSleepers()) return 0;
    int levels = 0;
    // A cat that the level state doesn't know, or that has no data, adds nothing. Sleepers of
    // levels 2 and 3 give 5, and an unknown third leaves it at 5, though the text still counts
    // three.
    for (const std::int64_t id : House()->state->CatIDs)
        if (const auto* cat = World::Find()->levelState.Cats.Find(id); cat && (*cat)->GetProto())
            levels += (*cat)->GetProto()->Level;
    return levels;
}

void CatHouseWindow::ShowSleepers() {
    if (!House()) return;
    const MoneyList cost = PriceToWake(_costOfLevel, LevelsAsleep());
    SetText("Window/Body/Text",
            TextTemplate::Tpl(Service<ITranslateManager>().Get("cat_house_window_description"),
                              {{"count", std::to_string(House()->state->CatIDs.Count())}}));
    SetText("Window/Buttons/Pay/Text", cost.empty() ? "0" : StuffViewer::PrintMoney(cost));
}

void CatHouseWindow::SetArgs(const Args& args) {
    _house = args.house;
    const CatHouse* house = House();
    // The caller must name a house that stands on the board; later on its absence is tolerated.
    if (!house) throw std::invalid_argument("CatHouseWindow was opened without a house");
    const World& world = *World::Find();
    const BoardItem& item = *world.board.Find(_house);
    JobLogger::Log("Sleeping cats: ", house->state->CatIDs.Count(),
                   ", Idling cats: ", house->state->IdleCatIDs.Count(),
                   ", Space left: ", house->GetFreeSpots());
    // Copied, so that a price can still be worked out when the item is no longer at hand.
    _costOfLevel = item.Data->DropRewardCost;
    SetText("Window/Title/Text", Service<ITranslateManager>().Get(item.Data->Label));
    ShowSleepers();
    // Kept in its own member and not in Life(), because the payment has to cut it while the window
    // is still open.
    _following = house->state->CatIDs.ChangeEvent.Connect([this](const auto&) {
        if (HasSleepers())
            ShowSleepers();
        else
            Close();
    });
    Owner().NeedChild("Window/Body/Picture").Need<Image>().SetSprite(item.Data->Image.Name());
    OnClick("Window/Buttons/Pay", [this] { Run(OnPayButtonClick()); });
    OnClick("Window/Buttons/Video", [this] { Spawn(OnMovieButtonClick()).Release(); });
    // The flag only says that something about videos changed; whether one can be had for this
    // placement is asked anew. The call by hand below sets the button before the first change.
    const auto followVideos = [this](bool) {
        Owner()
            .NeedChild("Window/Buttons/Video")
            .Need<Button>()
            .SetInteractable(Service<IADManager>().ContentHasAvailable(placement));
    };
    Life() += Service<IADManager>().IsRewardedVideoAvailable().Subscribe(followVideos);
    followVideos(true);
}

Task<> CatHouseWindow::OnPayButtonClick() {
    // Taken before any waiting, since this is what the player is going to agree to.
    const int levels = LevelsAsleep();
    const MoneyList shown = PriceToWake(_costOfLevel, levels);
    if (!ArePurchasesOn()) {
        ShowRefusal(SaleAnswer::GemsLocked, shown);
        co_return;
    }
    if (!MayWake()) co_return;
    const auto textAt = [this](const char* path) { return Owner().NeedChild(path).Need<Label>().Text(); };
    // The question repeats the title, text and picture that the window shows at this moment.
    const Message question{.title = textAt("Window/Title/Text"),
                           .text = textAt("Window/Body/Text"),
                           .yes = {},
                           .no = {},
                           .picture = Owner().NeedChild("Window/Body/Picture").Need<Image>().Shown()};
    if (!shown.empty() && !co_await AgreesToPay(shown, question, ServerTime::Never(), this)) co_return;
    // Less when one has woken during the question, and never more than he agreed to.
    const MoneyList cost = PriceToWake(_costOfLevel, std::min(levels, LevelsAsleep()));
    const auto wakeAll = [this] {
        if (!MayWake()) return false; // cats woke up meanwhile
        // Cut before the waking: the list of sleepers empties as they go idle, and the handler
        // would close the window in the middle of the purchase.
        _following.Disconnect();
        WorldAgents::Find()->houses.ConvertAllCatsFromSleepToIdle(*House());
        return true;
    };
    if (Buy({cost, "cat_wake", wakeAll}) != SaleAnswer::Sold) co_return;
    Close();
    Service<IGameLogging>().OnCampPetAlarmAll(cost);
}

// The reward is the player's, also when this window or the house is gone by then.
Task<> CatHouseWindow::OnMovieButtonClick() {
    if (!MayWake()) co_return;
    // The house is remembered by the id of its state, in a local, because the window's members
    // can't be relied on after the video.
    const std::int64_t houseId = House()->StateID();
    // Becomes empty when the window goes. After the wait only this and the other locals may be
    // used.
    const Ref<CatHouseWindow> window = *this;
    std::string video = placement;
    if (!co_await WatchVideo(std::move(video))) co_return;
    // Agents and house are both looked up again; if either is gone, no cat is woken, but the
    // window is still closed.
    if (WorldAgents* agents = WorldAgents::Find())
        if (const CatHouse* still = agents->houses.Find(houseId))
            agents->houses.RemoveBestSleepingCat(*still);
    if (window) window->Close();
}

} // namespace Purrfold
