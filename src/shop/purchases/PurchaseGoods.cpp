/*
 * Finds out what a store product is and gives its goods in one step without waiting. GrantPurchase
 * notes the transaction, then asks the kinds in turn; the first that gives an answer settles it,
 * and an empty answer passes the product on. Most presets go through GivePreset, which calls Give
 * for the goods and RecordPurchase for the books. The shared Grant collects what was drawn and
 * whether the point is passed after which a failure no longer takes the purchase back. The payload
 * written by NoteWhatWasShown comes back here to choose the gift and the chest.
 */
#include "shop/purchases/PurchaseGoods.h"

#include "board/World.h"
#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/ItemData.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/catalogue/SeasonsLoader.h"
#include "data/catalogue/ShopLoader.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "state/Clock.h"
#include "state/debts/Debts.h"
#include "state/events/EventStateList.h"
#include "state/events/SeasonStateList.h"
#include "state/money/BoughtCloudRegions.h"
#include "state/offers/OffersShowcaseStateList.h"
#include "state/offers/SpecialOfferStateList.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {

// What the kinds work on for one sale. The grant is a reference to the one in GrantPurchase, so
// what Begin sets is still there when a kind throws.
struct Delivery {
    const PurchaseResult& bought;
    Purrfold::Grant& grant;
    const std::string& ProductId() const { return bought.Bought.Id; }
    // From here on the player has something of it: whatever fails later, it isn't given again.
    void Begin() const { grant.outcome = GrantOutcome::Granted; }
};

constexpr char placeMark = '@'; // "2@Camp": the third gift, bought in the camp
// The name must come out the same at buying and at delivery, as RemoveChest compares the two as
// text.
std::string PlaceNow() {
    return Service<Location>().IsMap() ? "Map" : Service<Location>().Level();
}

// A board that has not started yet isn't saved: what is put there could be lost.
bool IsInCamp() {
    const World* world = World::Find();
    return Service<Location>().IsCamp() && world && world->IsStarted();
}

// ---- Goods

// Things for a board go to the camp, now or at the next visit; the rest is the player's at once.
void Give(const StuffList& goods, const Delivery& sale, std::vector<std::string> rewardNames) {
    // Each thing is fixed once, and the same result is both owed to the player and reported in the
    // grant. Fixing it a second time for the report could show something other than what was
    // given.
    StuffList drawn;
    for (const StuffPointer& stuff : goods) {
        drawn.push_back(stuff->Fix());
        sale.grant.isPartForCamp |= stuff->RequireCamp() && !IsInCamp();
    }
    // Added to what is there, since one sale may call Give several times: for money, gift and
    // extra goods.
    sale.grant.goods.insert(sale.grant.goods.end(), drawn.begin(), drawn.end());
    RewardOptions options;
    options.StoreId = sale.ProductId();
    options.RewardNames = std::move(rewardNames);
    Owe(drawn, RewardSource::PRESET, options);
}

// Called after the goods in every kind: a failure here then comes after Begin and leaves the
// purchase granted.
void RecordPurchase(const Delivery& sale, const IAPSettings& preset) {
    PlayerJState& player = Player();
    player.CountPreset(preset.ProductId);
    player.RegisterPurchase(preset.PresetPrice);
    Service<IGameLogging>().UserPurchase(sale.bought.Bought.TransactionId, preset);
}

// The one that was shown when the player bought; of a purchase that nobody remembers, that of the moment.
const RewardData* PromisedGift(const Delivery& sale, const IAPSettings& preset) {
    const std::string& gift = sale.bought.Payload; // begins with its number
    // Reading stops at the mark: "2@Camp" gives 2, the third of RewardIds. With only two gifts
    // left in the preset, 2 is out of range and the current reward is taken. An empty payload is
    // given the list's size, to be out of range too.
    const std::size_t index = gift.empty() ? preset.RewardIds.size() : std::size_t(std::atoi(gift.c_str()));
    return index < preset.RewardIds.size() ? RewardLoader::Instance().Get(preset.RewardIds[index])
                                           : preset.GetCurrentReward();
}

// `more` comes on top of what the preset itself holds.
void GivePreset(const Delivery& sale, const IAPSettings& preset, const StuffList& more = {}) {
    const RewardData* bonus = PromisedGift(sale, preset);
    // Compiled before Begin on purpose: if it throws, nothing was handed out yet and the purchase
    // can wait for another try. After Begin the same failure would cost the player the goods. A
    // preset without a reward simply has no gift.
    const StuffList gift = bonus ? RewardCompiler::CompileRewardStuff(*bonus) : StuffList();
    sale.Begin();
    Give(ToStuffList(preset.Money), sale, {});
    if (bonus) Give(gift, sale, {bonus->Name});
    Give(more, sale, {});
    if (preset.SubscriptionDuration > 0)
        Player().AddSubscription({preset.ProductId, preset.Id, preset.SubscriptionDuration});
    RecordPurchase(sale, preset);
}

// ---- The kinds of things that are sold. Each answers for its own products and leaves others alone.

template <class Records, class Test> auto FindRecord(const Records& records, Test test) {
    const auto found = std::ranges::find_if(records, [&](const auto* record) { return test(*record); });
    return found == records.end() ? nullptr : *found;
}

using Answer = std::optional<GrantOutcome>;

// An offer is known by its product, and is given in the started camp or at an event. Elsewhere it
// answers WaitsForCamp rather than nothing, so that no later kind sells the same product without
// closing the offer.
Answer SellSpecialOffer(const Delivery& sale) {
    const SpecialOfferData* offer =
        FindRecord(SpecialOfferLoader::Instance().GetAll(), [&](const SpecialOfferData& one) {
            return IsProduct(one.IAPSettings(), sale.ProductId());
        });
    if (!offer) return {};
    if (!IsInCamp() && !Service<Location>().IsEvent()) return GrantOutcome::WaitsForCamp;
    GivePreset(sale, *offer->IAPSettings());
    PlayerJState& player = Player();
    player.SpecialOffers->TakeBought(*offer);
    // Only the first showcase that holds the offer is changed. The loop ends right after it, so it
    // doesn't walk on over a list that the removal may have altered.
    for (const auto& showcase : *player.OffersShowcaseStates) {
        const OffersShowcaseData* proto = showcase->Proto();
        if (!proto || std::ranges::find(proto->OffersIds, offer->Name) == proto->OffersIds.end()) continue;
        const auto state = showcase;
        state->ProceedRemove(*offer);
        state->IncrementOfferPurchasesCount(offer->Name);
        break;
    }
    return GrantOutcome::Granted;
}

// Has no condition on the place: goods for a board are owed like the rest, and Give marks them as
// coming in the camp.
Answer SellShopPreset(const Delivery& sale) {
    const IAPSettings* preset =
        FindRecord(Service<IIAPSettingsProvider>().GetSettings(true),
                   [&](const IAPSettings& one) { return one.InShop && one.ProductId == sale.ProductId(); });
    if (!preset) return {};
    GivePreset(sale, *preset);
    return GrantOutcome::Granted;
}

// An island of the camp.
Answer SellGoldCloud(const Delivery& sale) {
    const PresetData* preset = PresetsLoader::Instance().Get(sale.ProductId());
    if (!preset) return {};
    // Without the camp's board nobody can tell whether the cloud is still there. An island
    // therefore waits, while a preset that is no island goes on to the next kinds.
    if (!IsInCamp())
        return IsleLoader::Instance().ContainsKey(sale.ProductId()) ? Answer(GrantOutcome::WaitsForCamp)
                                                                    : Answer();
    Clouds& clouds = World::Find()->clouds;
    const auto& regions = clouds.Regions();
    const auto region = std::ranges::find_if(regions, [&](const CloudRegion& one) {
        return one.PresetID == preset->NumID && !one.Matrix.IsEmpty();
    });
    // No closed cloud is left for this preset. The empty answer lets the product go on, and an
    // island that is already open ends at SellOwnedIsland.
    if (region == regions.end()) return {};
    sale.Begin();
    // Clouds are opened by their place in the list, so the found position is turned into an index:
    // the third region gives 2.
    clouds.Open(int(region - regions.begin()));
    BoughtCloudRegions::Instance().OnIsleGiven(sale.ProductId());
    const auto offers = Player().SpecialOffers->Items(); // a copy: those that end go
    for (const auto& offer : offers)
        if (offer->SellsWhatHeOwns()) offer->ProceedRemove();
    RecordPurchase(sale, *FindIAPSettings(preset->NumID));
    return GrantOutcome::Granted;
}

Answer SellSeasonPass(const Delivery& sale) {
    const SeasonData* season = FindRecord(SeasonsLoader::Instance().GetAll(), [&](const SeasonData& one) {
        return one.HasProductId(sale.ProductId());
    });
    if (!season) return {};
    // A pass can be given on any board, but not on the map.
    if (Service<Location>().IsMap()) return GrantOutcome::WaitsForCamp;
    const auto* held =
        Player().SeasonStates->Find([&](const auto& state) { return state->Name == season->Name; });
    // The season is in the catalogue but the player has no state for it, so there is nothing to
    // subscribe. Unless a later kind takes the product, it ends as Unknown.
    if (!held) return {};
    const auto state = *held;
    const auto [preset, type] = season->GetIAPDataByProductId(sale.ProductId());
    // Needed before ChangeSubscription, which already gives the player something. GivePreset calls
    // Begin again, which changes nothing.
    sale.Begin();
    state->ChangeSubscription(true, type);
    GivePreset(sale, *preset);
    Service<IGameLogging>().OnSeasonPassBought(*state, type);
    return GrantOutcome::Granted;
}

// Works in every place, as it only changes the event's state. It doesn't use GivePreset: no money
// or gift is given, and the grant lists no goods.
Answer SellEventPass(const Delivery& sale) {
    const EventData* event = FindRecord(EventsLoader::Instance().GetAll(), [&](const EventData& one) {
        const PresetData* preset = one.Preset();
        return preset && preset->StoreID == sale.ProductId();
    });
    if (!event) return {};
    const auto* held =
        Player().EventStates->Find([&](const auto& state) { return state->Name == event->Name; });
    if (!held) return {};
    const auto state = *held;
    sale.Begin();
    state->SetSubscribed(true);
    state->UpdatePremiumRewardsOnSubscription();
    RecordPurchase(sale, *FindIAPSettings(event->PresetID));
    return GrantOutcome::Granted;
}

bool Drops(const BoardItem& item, const std::string& rewardName) {
    const auto& drop = item.Data->DropReward;
    return drop && std::ranges::any_of(drop->List, [&](const auto& one) { return one.Result == rewardName; });
}

// The chest that the player has just tapped, or else any of its kind. One that was bought on another board
// went there.
void RemoveChest(const std::string& rewardName, const std::string& payload) {
    World* world = World::Find();
    // With "0@Map" the text after the mark is "Map", and on a board that differs from PlaceNow, so
    // no chest is taken away. A payload without a mark counts as bought here.
    const std::size_t mark = payload.find(placeMark);
    const bool wasElsewhere = mark != payload.npos && payload.substr(mark + 1) != PlaceNow();
    if (!world || wasElsewhere) return;
    // The first chest that fits is kept as a fallback, and each later one that has a user replaces
    // it. With several in use the last of them goes; with none, the first found.
    const BoardItem* chest = nullptr;
    for (const BoardItem* item : world->board.Items())
        if (Drops(*item, rewardName) && (!chest || item->User != ItemUser::Nobody)) chest = item;
    if (chest) world->board.Remove(chest->Id, ItemRemoveSource::REWARDGIVEN);
}

Answer SellChest(const Delivery& sale) {
    const PresetData* preset = PresetsLoader::Instance().Get(sale.ProductId());
    if (!preset) return {};
    // A preset is a chest only if some reward names it and has a chest method. The place is asked
    // after that, so other presets don't wait for the camp here.
    for (const RewardData* reward : RewardLoader::Instance().GetAll()) {
        const bool isChest =
            reward && reward->IsPreset() && reward->PresetId == preset->NumID &&
            (reward->Method == RewardMethod::CHEST || reward->Method == RewardMethod::IAPCHEST);
        if (!isChest) continue;
        if (!IsInCamp()) return GrantOutcome::WaitsForCamp;
        // The chest's content is compiled before GivePreset is entered, and so before Begin: if it
        // throws, the purchase stays open. The chest leaves the board only after its content was
        // given.
        GivePreset(sale, *FindIAPSettings(preset->NumID), RewardCompiler::CompileRewardStuff(*reward));
        RemoveChest(reward->Name, sale.bought.Payload);
        return GrantOutcome::Granted;
    }
    return {};
}

// Its cloud was gone before this payment arrived: the player gets what the island is worth.
Answer SellOwnedIsland(const Delivery& sale) {
    // Must be asked after SellGoldCloud, which opens a cloud that is still there and makes islands
    // wait outside the camp. Asked earlier, it would pay out the worth of an island the player
    // doesn't own yet.
    const PresetData* preset = PresetsLoader::Instance().Get(sale.ProductId());
    if (!preset || !IsleLoader::Instance().ContainsKey(sale.ProductId())) return {};
    sale.Begin();
    Give({std::make_shared<StuffIsland>(std::vector{sale.ProductId()})}, sale, {});
    RecordPurchase(sale, *FindIAPSettings(preset->NumID));
    return GrantOutcome::Granted;
}

// A product that is several of these is the first of them, wherever it was bought.
constexpr Answer (*kinds[])(const Delivery&) = {SellSpecialOffer, SellShopPreset, SellGoldCloud,
                                                SellSeasonPass,   SellEventPass,  SellChest,
                                                SellOwnedIsland};

} // namespace

// Gift 1 on the map gives "1@Map". PromisedGift reads the number at the front, RemoveChest the
// place after the mark, so the order and the mark must stay.
std::string NoteWhatWasShown(int gift) {
    return std::to_string(gift) + placeMark + PlaceNow();
}

bool IsGranted(std::string_view transactionId) {
    const auto& granted = Player().GrantedPurchases;
    return std::ranges::find(granted, transactionId, &GrantedPurchase::TransactionId) != granted.end();
}

Grant GrantPurchase(const PurchaseResult& bought) {
    Grant grant;
    auto& entries = Player().GrantedPurchases;
    // Noted before any goods are given, and taken back below unless the purchase is granted. The
    // kinds must not add to this list themselves, as the last entry is the one removed.
    GrantedPurchase& entry = entries.emplace_back();
    entry.TransactionId = bought.Bought.TransactionId;
    entry.ProductId = bought.Bought.Id;
    entry.Timestamp = NowSeconds();
    // Lives until the function returns, so that whatever the kinds do to the board falls within
    // one act. Where there is no board there is none.
    std::optional<Board::Act> act;
    if (World* world = World::Find()) act.emplace(world->board);
    try {
        for (const auto sell : kinds)
            if (const Answer answer = sell({bought, grant})) {
                grant.outcome = *answer;
                break;
            }
    } catch (const std::exception& error) {
        LogError("[PurchaseGoods] " + bought.Bought.Id + ": " + error.what());
        // A failure before Begin becomes WaitsForCamp, so the entry goes and the purchase is tried
        // again. After Begin it stays Granted, even if a part of the goods is missing, so that
        // nothing is given twice.
        if (grant.outcome != GrantOutcome::Granted) grant.outcome = GrantOutcome::WaitsForCamp;
    }
    if (grant.outcome != GrantOutcome::Granted) entries.pop_back();
    return grant;
}

} // namespace Purrfold
