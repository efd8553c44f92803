/*
 * Ties the board on screen to the windows and panels that speak of its items. BindItemScreens
 * registers components and window templates, hands the chest and reward questions to RewardWindows
 * and Doors as callbacks, and makes the ItemScreensLife that listens for loaded scenes. When a
 * scene has a BoardView, ShowBoardScreens adds the info template with a BoardScreens, which turns
 * taps and board events into windows and alerts. The chest questions are coroutines: they show a
 * window and answer when it closes.
 */
#include "screens/items/ItemScreens.h"

#include "board/World.h"
#include "board/view/BoardView.h"
#include "data/catalogue/ItemData.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "framework/windows/WindowManager.h"
#include "level/LevelScreens.h"
#include "screens/items/AviaryPanel.h"
#include "screens/items/ChestWindow.h"
#include "screens/items/ChoiceChestWindow.h"
#include "screens/items/CloudWindows.h"
#include "screens/items/GiveBubbleReward.h"
#include "screens/items/ItemInfo.h"
#include "screens/items/ItemTexts.h"
#include "screens/items/ItemWindow.h"
#include "screens/items/SellConfirmWindow.h"
#include "screens/items/UpgradeWindow.h"
#include "ui/Doors.h"
#include "ui/UIManager.h"
#include "ui/windows/GemChestWindow.h"
#include "ui/windows/ItemCollectionRewardWindow.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

// What the player hears when something can't be done; the rest is plain to see.
std::string_view AlertFor(Refusal why) {
    // The default is an empty key, which Alert takes as silence. A new refusal therefore stays
    // unheard until it gets a case here.
    switch (why) {
    case Refusal::NoRoom:
        return "no_room";
    case Refusal::NotEnoughMoney:
        return "no_money";
    case Refusal::WalletIsFull:
        return "max_money_limit";
    case Refusal::TooManyStones:
        return "max_stone_limit";
    case Refusal::NobodySleeps:
        return "no_sleeping_cats";
    default:
        return "";
    }
}

// Opens what taps on the board ask for.
class BoardScreens final : public Component {
public:
    // The connections go into this component's Life(), so they last as long as it does. The
    // handlers hold the world by reference, so it must outlive them.
    void Follow(BoardView& view) {
        World& world = view.GetWorld();
        Life() += view.itemTapped.Connect(
            [this, &world](ItemId item, TapResult result) { Open(world, item, result); });
        Life() += view.cloudTapped.Connect(
            [&world](int region, CloudTap why) { TellWhyClosed(world, region, why); });
        // Events come in batches and every one is looked at, so a batch with two refusals can
        // raise two alerts.
        Life() += world.board.Happened.Connect([](const BoardEvents& events) {
            for (const BoardEvent& event : events)
                if (const auto* refused = std::get_if<Refused>(&event)) {
                    Alert(AlertFor(refused->why));
                    // AlertFor has no text for this refusal, so the alert above stays silent and
                    // the failed window is the whole answer.
                    if (refused->why == Refusal::NoMergePoints) Service<LevelScreens>().ShowFailed();
                } else if (std::get_if<MoneyBecamePoints>(&event))
                    Alert("resource_to_points_converted");
        });
        // Open uses this pointer unchecked, so it must be set before the first tap arrives.
        _aviary = &Owner().NeedChild("Aviary").Need<AviaryPanel>();
        _aviary->Hide();
    }

private:
    static void Alert(std::string_view key) {
        // An empty key skips the search for the UIManager. Without a UIManager the alert is
        // dropped, not kept for later.
        if (UIManager* ui = key.empty() ? nullptr : UIManager::Find()) ui->ShowAlert(std::string(key));
    }
    void Open(World& world, ItemId id, TapResult result) {
        // A tap carries only the id, so the item is looked up now; if it has left the board,
        // nothing opens.
        const BoardItem* item = world.board.Find(id);
        if (!item) return;
        auto& windows = Service<IWindowManager>();
        // The two checks are independent: the panel goes by the item's state and the window by the
        // tap's result, so one tap may open both.
        if (item->State->Aviary) _aviary->ShowAviary(id);
        if (result == TapResult::OpenUpgrade) windows.Show<UpgradeWindow>({id});
    }

    AviaryPanel* _aviary = nullptr;
};

// What a chest for gems may hold; empty for any other.
std::vector<TextImage> ContentsToShow(const ItemData& chest) {
    // The empty list is a signal, not an error: AskToOpenChest then takes the ordinary chest
    // window.
    if (GetGemsCost(chest.DropRewardCost) == 0) return {};
    // Tags are tried in their order and the first with a showcase wins. With two tags of which
    // only the second is known, the second's contents are shown.
    for (const std::string& tag : chest.Tags)
        if (const auto* contents = ShowcaseTagsLoader::Instance().Get(tag)) return *contents;
    return {};
}

// True comes only from the Ok button; any other way of closing, or no window at all, gives false.
// The window keeps the address of the reward, so the caller must hold the reward until the answer
// is there.
Task<bool> AskToOpenChest(const RewardData& reward, ItemStatePointer chest, const MoneyList& price) {
    const ItemData* data = chest->GetProto();
    // A chest without catalogue data gets an empty list here as well, so data is sure to be set
    // inside this branch.
    if (auto contents = data ? ContentsToShow(*data) : std::vector<TextImage>(); !contents.empty()) {
        GemChestWindow::Args gems;
        gems.chest = data;
        gems.price = price;
        gems.contents = std::move(contents);
        auto* window = Service<IWindowManager>().Show<GemChestWindow>(std::move(gems));
        co_return window&& co_await window->Closed() == DialogButtonType::Ok;
    }
    ChestWindow::Args args;
    args.reward = &reward;
    args.chest = std::move(chest);
    args.price = price;
    auto* window = Service<IWindowManager>().Show<ChestWindow>(std::move(args));
    co_return window&& co_await window->Closed() == DialogButtonType::Ok;
}

// Here the window's own result is the answer: the chosen goods. If no window could be shown, the
// list is empty. The reward must live until then, as in AskToOpenChest.
Task<StuffList> AskToChoose(const RewardData& reward, ItemStatePointer chest, const MoneyList& price) {
    ChoiceChestWindow::Args args;
    args.reward = &reward;
    args.chest = std::move(chest);
    args.price = price;
    auto* window = Service<IWindowManager>().Show<ChoiceChestWindow>(std::move(args));
    if (!window) co_return StuffList();
    co_return co_await window->Closed();
}

// Returns as soon as the window is shown; nobody waits for it to close. The cell may be missing
// and is passed on as it is.
void ShowFilmReward(const ItemData& item, std::optional<CellCoords> cell) {
    ItemCollectionRewardWindow::Args args;
    args.picture = PictureOf(item);
    args.title = Translate("new_reward_wnd_video_title");
    args.description = Translate("new_reward_wnd_description");
    args.source = ItemCollectionRewardWindow::Source::InBubble;
    args.cell = cell;
    Service<IWindowManager>().Show<ItemCollectionRewardWindow>(std::move(args));
}

Task<> TellCampMoved() {
    co_await Wait(GameSeconds{1}); // the board is only being built
    // The lambda is handed over uncalled, so the texts are translated when the queue runs it. It
    // captures nothing and can outlive this coroutine.
    const auto tell = [] {
        return &SceneMessage::Show({.title = Translate("camp_moved_title"),
                                    .text = Translate("camp_moved_description"),
                                    .yes = Translate("win_great"),
                                    .no = {},
                                    .figure = "cat/ginger"});
    };
    // Looked up only after the wait, as the scene may have changed in that second.
    if (UIManager* ui = UIManager::Find()) ui->QueueWindow(CommonWindowType::WINDOWS, tell);
}

// Holds the connection to sceneLoaded; when this object goes, new boards no longer get their
// screens by themselves.
struct ItemScreensLife {
    Lifetime life;
    ItemScreensLife() { life += Service<Stage>().sceneLoaded.Connect(&ShowBoardScreens); }
};

} // namespace

// Scenes without a BoardView are passed over. Each call adds another copy of the template and
// doesn't look for an earlier one, so a board needs just one call.
void ShowBoardScreens() {
    auto* view = Service<Stage>().Current().FindComponent<BoardView>();
    if (view) Service<Templates>().Instantiate("ItemScreens/Info").Add<BoardScreens>().Follow(*view);
}

void BindItemScreens(GameContext& context) {
    auto& components = context.Get<ComponentRegistry>();
    components.Add<ItemInfo>("ItemInfo");
    components.Add<AviaryPanel>("AviaryPanel");
    components.Add<AviaryCard>("AviaryCard");
    components.Add<GiveBubbleReward>("GiveBubbleReward", {{"items", &GiveBubbleReward::SetItems}});

    // Register belongs to the concrete manager. Were another kind bound to the interface, this
    // cast would throw std::bad_cast.
    auto& windows = dynamic_cast<WindowManager&>(Service<IWindowManager>());
    windows.Register<ItemWindow>("ItemScreens/Item");
    windows.Register<SellConfirmWindow>("ItemScreens/Sell");
    windows.Register<UpgradeWindow>("ItemScreens/Upgrade");
    windows.Register<ChestWindow>("ItemScreens/Chest");
    windows.Register<ChoiceChestWindow>("ItemScreens/Choice");
    windows.Register<CloudLockedWindow>("ItemScreens/CloudLocked");
    windows.Register<GoldCloudWindow>("ItemScreens/GoldCloud");

    // One class and one template serve several messages; the id tells them apart.
    for (const char* id : {"GoldCloudInfoWindow", "ForceToCampWindow"})
        windows.Register<MessageWindow>("Windows/Message", id);

    auto& asks = context.Get<RewardWindows>();
    asks.openChest = &AskToOpenChest;
    asks.chooseFromChest = &AskToChoose;
    asks.showFilmReward = &ShowFilmReward;
    asks.tellCompensation = &ShowCompensation;
    // The caller gets no task to wait for; the delay and the message run on by themselves.
    asks.tellCampMoved = [] { Spawn(TellCampMoved()).Release(); };
    context.Get<Doors>().island = &ShowIsleInfo;
    // Only the item is given, so the amount stays 0 and the description says nothing of what it
    // holds.
    context.Get<Doors>().item = [](const ItemData& item) {
        Service<IWindowManager>().Show<ItemWindow>({&item});
    };
    windows.Register<MessageWindow>("Windows/Message", "UpdateCheckWindow");
    // The result isn't needed: asking for the object makes it, and its constructor subscribes.
    context.Get<ItemScreensLife>();
}

} // namespace Purrfold
