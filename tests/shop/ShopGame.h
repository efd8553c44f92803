// A game with a small camp and the store inside the game, on a data folder that outlives it: the next one
// made on the same folder is the same player after a restart.
#pragma once

#include "board/BoardTest.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/rewards/RewardLoader.h"
#include "engine/net/HttpClient.h"
#include "engine/scene/Stage.h"
#include "online/IOnlineService.h"
#include "shop/purchases/LocalStore.h"
#include "shop/purchases/PurchaseController.h"
#include "state/outside/ProgressSaver.h"

namespace Purrfold {

struct TestOnline final : GameService<IOnlineService> {
    explicit TestOnline(const TestClock& c)
        : clock(c) {}
    void Initialize() override { SetReady(); }
    Task<bool> CheckInternetConnection() override {
        // Needs the flag and the network, while IsOnline looks at the flag alone. A test can
        // therefore cut the network and leave the game believing it is online.
        const bool answers = isOnline && Service<HttpClient>().Reach() != NetworkReach::None;
        co_return answers;
    }
    bool IsOnline() const override { return isOnline; }
    IObservable<bool>& IsOnlineChangesStream() override { return changes; }
    Purrfold::ServerTime ServerTime() const override { return clock.now; }
    bool HasServerTime() const override { return true; }
    IObservable<Purrfold::ServerTime>& UnixTimeMillisecondsStream() override { return times; }

    // The flag and the network change before the news goes out, so a listener that checks at once
    // sees the new state.
    void SetOnline(bool online) {
        isOnline = online;
        Service<HttpClient>().PretendReach(online ? NetworkReach::LocalNetwork : NetworkReach::None);
        changes.OnNext(online);
    }

    const TestClock& clock;
    bool isOnline = true;
    ObservableImpl<bool> changes;
    ObservableImpl<Purrfold::ServerTime> times;
};

// Used as a plain object rather than run as a test. The constructor binds the services, and Begin
// must come before any purchase: it loads the player, opens the place, starts the store and runs
// eight frames in which older payments can be settled.
struct ShopGame : BoardTest {
    void TestBody() override {}

    // Belongs to the context, which takes it over in the constructor.
    TestOnline& online;
    // Belongs to the IAPManager; this pointer is taken before the store is moved into it.
    LocalStore* store = nullptr;
    PretendAnswer answer = PretendAnswer::Pay;
    RealSeconds thinking; // before the player answers
    // Results in the order in which purchases ended, not in which they were started.
    std::vector<PurchaseStatus> ended;

    explicit ShopGame(const std::filesystem::path& data, const std::string& place = "Camp")
        : online(*new TestOnline(clock)) {
        level = place;
        context.Bind(std::make_unique<DataFolder>(data));
        context.Bind<IOnlineService>(std::unique_ptr<IOnlineService>(&online));
        online.SetOnline(true);
        context.Bind<ProgressSaver>(std::make_unique<LocalProgressSaver>());
        StartSettings();
        Draw({". . . . . .", ". . . chest_gem . .", ". . . . . g101", ". . . . . g101"});
        // Plays the player in front of the payment window. The answer is read only after the
        // thinking time, so a test can still change it while the question is open.
        auto local = std::make_unique<LocalStore>([this](StoreCatalogueEntry) -> Task<PretendAnswer> {
            co_await NextFrame();
            co_await Purrfold::Wait(thinking);
            co_return answer;
        });
        store = local.get();
        auto client = std::make_unique<IAPManager>(std::move(local));
        // One object serves both interfaces, and it has to be lent before the move leaves client
        // empty.
        context.Lend<StoreProducts>(client.get());
        context.Bind<IIAPManager>(std::move(client));
        context.Bind<Purchases>(std::make_unique<PurchaseControllers>());
    }
    // No table has a chest that is sold for money: the one on this board becomes one.
    void SellTheChest() {
        // Changes the loader's own entry, not a copy. Doing it at each Begin just sets the same
        // value again.
        auto* reward = const_cast<RewardData*>(RewardLoader::Instance().Get("open_chest_gem"));
        reward->PresetId = PresetsLoader::Instance().Get("isle_lagoon")->NumID;
    }
    // The saved player, or a new one; then the place, and the store.
    void Begin() {
        (void)PlayerPersistence::Instance().LoadAsync();
        SellTheChest();
        Open();
        Service<PurchaseDelivery>();
        Service<IIAPManager>().Initialize();
        Service<Stage>().sceneLoaded();
        Frames(8);
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i)
            Service<Stage>().Frame({0.05});
    }
    void StartBuying(const std::string& productId, int gift = 0) {
        // The values come in as parameters, not captures: the lambda is gone after this statement,
        // while the coroutine still needs them. The game itself is a reference and has to outlive
        // the purchase.
        Spawn([](ShopGame& game, std::string id, int shown) -> Task<> {
            const PurchaseStatus status = co_await Service<Purchases>().Buy(id, shown);
            game.ended.push_back(status);
        }(*this, productId, gift))
            .Release();
    }
    PurchaseStatus Buy(const std::string& productId, int gift = 0) {
        ended.clear();
        StartBuying(productId, gift);
        // One second of frames. A purchase still open after it gives Undefined, goes on, and adds
        // its result to ended later.
        Frames(20);
        return ended.empty() ? PurchaseStatus::Undefined : ended.front();
    }
    int Paid() const { return int(store->Payments().size()); }
    int Confirmed() const {
        return int(std::ranges::count_if(store->Payments(), &LocalStore::Payment::IsConfirmed));
    }
    int Gems() const { return Player().Money->GetMoneyValue(MoneyName::GEMS); }
};

} // namespace Purrfold
