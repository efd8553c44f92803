/*
 * Gives the kinds of stuff that are not plain items: enemies and cats that arrive, islands, event
 * points, hints and offers. Each giver takes its own kind out of the gift and passes it to the
 * board, the player's state or a window. Enemies, portals, event points and offers answer
 * IMPOSSIBLE when nothing fitting is found, and hints and subscriptions answer SUCCESS even when
 * no window is set. Group offers and paid-back islands go round through WorldRewards again, as
 * rewards of their own.
 */
#include "board/rewards/OfferGivers.h"

#include "board/Neighbours.h"
#include "board/World.h"
#include "board/rewards/RewardWindows.h"
#include "board/rewards/StuffGivers.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/EnemiesLoader.h"
#include "data/catalogue/EventData.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/ShopLoader.h"
#include "data/formats/StuffKinds.h"
#include "engine/base/Random.h"
#include "state/events/EventStateList.h"
#include "state/money/BoughtCloudRegions.h"
#include "state/offers/OffersShowcaseStateList.h"
#include "state/offers/SpecialOfferStateList.h"
#include "state/outside/Location.h"
#include "state/outside/ProgressSaver.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {
constexpr auto SUCCESS = RewardCheckResult::SUCCESS;
constexpr auto IMPOSSIBLE = RewardCheckResult::IMPOSSIBLE;

} // namespace

// ---- Somebody comes

RewardCheckResult GiveEnemy(const Gift& gift) {
    const auto& enemy = Stuff<StuffEnemy>(gift);
    const EnemyData* data = EnemiesLoader::Instance().Get(enemy.Name);
    if (!data) return IMPOSSIBLE;
    // The place of arrival is asked for again for each enemy.
    for (int i = enemy.GetCount(); i > 0; --i)
        Service<CatsOnBoard>().AddEnemyAtCell(*data, ArrivalOf(gift));
    return SUCCESS;
}

namespace {
// A cat of the camp that is not here yet comes by its own name.
struct PortalGuest {
    const CatData* data = nullptr;
    std::string nick;
};
// Looks for a camp cat of this type whose nick nobody on the present board has. The nick is
// copied, so the guest does not lean on the camp state after the return.
std::optional<PortalGuest> FindGuest(const std::string& type, const LevelJState& here) {
    const auto camp =
        LevelPersistence::GetInstanceAsync("Camp").Result(); // read only when somebody is called
    for (const auto& [id, cat] : camp->State().Cats) {
        const CatData* data = cat->GetProto();
        const bool isHere = std::any_of(here.Cats.begin(), here.Cats.end(),
                                        [&](const auto& other) { return other.second->Nick == cat->Nick; });
        if (data && !isHere && data->GetTypeName() == type) return PortalGuest{data, cat->Nick};
    }
    return std::nullopt;
}
} // namespace

RewardCheckResult GivePortal(const Gift& gift) {
    const auto& portal = Stuff<StuffPortal>(gift);
    const std::string& usual = ConstantsLoader::Instance().Get().DefaultCatTypeFromPortals;
    // Three tries: a camp cat of the type that the portal names, then a camp cat of the usual
    // type, then any catalogue cat of the usual type.
    auto guest = FindGuest(portal.Name, gift.world->levelState);
    if (!guest) guest = FindGuest(usual, gift.world->levelState);
    std::vector<const CatData*> anybody;
    for (const CatData* cat : CatLoader::Instance().GetAll())
        if (cat->GetTypeName() == usual) anybody.push_back(cat);
    // Past this line there is a guest or at least one cat to draw from, so the random pick below
    // never meets an empty list.
    if (!guest && anybody.empty()) return IMPOSSIBLE;
    for (int i = portal.GetCount(); i > 0; --i) {
        // Without a guest every round draws anew, so a count of 3 can bring three different cats.
        // These come with an empty nick.
        const CatData& cat =
            guest ? *guest->data : *anybody[std::size_t(Service<Random>().Range(0, int(anybody.size())))];
        Service<CatsOnBoard>().AddCatAtCell(cat, ArrivalOf(gift), guest ? guest->nick : "");
        Service<CatsOnBoard>().AddCatNamesToShowPortalEffect({cat.Name});
    }
    return SUCCESS;
}

// ---- Islands

namespace {

// What is paid back for an island whose cloud is gone already.
int GiveIsle(const IsleData& isle) {
    // Added up from the reward data, not from what was really given. Only the first stuff of each
    // reward counts: money of 50 in one reward and an item in the next make 50.
    int gems = 0;
    for (const RewardData* reward : isle.Rewards()) {
        if (!reward) continue;
        RewardOptions options;
        // Narrows the options to this one reward, as each is given by itself.
        options.RewardNames = {reward->Name};
        WorldRewards::Instance().GiveAndForget({reward}, RewardSource::SPECIAL_OFFER, nullptr, options);
        const auto money = reward->Stuff.empty() ? nullptr : As<StuffMoney>(reward->Stuff.front());
        if (money) gems += money->GetCount();
    }
    return gems;
}

// A region without cells has been opened already and is passed over. So -1 means either that or an
// unknown id, and GiveIsland then turns to the isle catalogue.
int FindRegion(const Clouds& clouds, const std::string& storeId) {
    for (int i = 0; i < int(clouds.Regions().size()); ++i) {
        const PresetData* preset =
            clouds.CellsOf(i).empty() ? nullptr : clouds.Regions()[std::size_t(i)].Preset();
        if (preset && preset->StoreID == storeId) return i;
    }
    return -1;
}

} // namespace

RewardCheckResult GiveIsland(const Gift& gift) {
    World& world = *gift.world;
    std::vector<std::string> owned;
    int gems = 0;
    const bool isInCamp = Service<Location>().IsCamp();
    bool hasOpened = false;
    for (const std::string& storeId : Stuff<StuffIsland>(gift).StoreIDs) {
        if (const int region = FindRegion(world.clouds, storeId); region >= 0) {
            BoughtCloudRegions::Instance().OnIsleGiven(storeId);
            // True for the first region opened in this gift and false for the rest, so the camera
            // makes one trip at most. With three ids, the second of them open already, the camera
            // follows the first, the second is paid back, and the third opens without it.
            const bool isFirst = !std::exchange(hasOpened, true);
            world.clouds.Open(region, isFirst && isInCamp ? Camera::Follows : Camera::Stays);
        } else if (const IsleData* isle = IsleLoader::Instance().Get(storeId)) {
            gems += GiveIsle(*isle);
            owned.push_back(storeId);
        }
    }
    // One save after the loop covers all the regions opened in it.
    if (hasOpened) Spawn(Service<ProgressSaver>().SaveAsync("Cloud unlocked")).Release();
    if (const auto& tell = Service<RewardWindows>().tellCompensation; tell && !owned.empty()) {
        // The player first sees which island has opened.
        const GameSeconds delay{hasOpened && isInCamp ? 3. : 0.};
        // Runs after this function has returned, so the window, the ids and the sum are captured
        // as copies.
        Service<Scheduler>().After(delay, [tell, owned, gems] { tell(owned, gems); }).Release();
    }
    return SUCCESS;
}

// ---- Events and offers

RewardCheckResult GiveEventPoint(const Gift& gift) {
    const auto& points = Stuff<StuffEventPoint>(gift);
    // The points name their event indirectly. Without a matching event that is available now they
    // are refused before any progress changes.
    const auto event = Player().EventStates->FindForPoints(points.Name);
    const EventData* data = event ? event->Proto() : nullptr;
    if (!data || !data->IsAvailable()) return IMPOSSIBLE;
    const int count = points.GetCount();
    event->SetProgress(event->Progress() + count);
    // Quests are told the event's own name, not that of the points, and only the amount added:
    // going from 7 to 12 reports 5.
    Service<QuestReports>().ProgressAim("event_points", {event->Name, count});
    return SUCCESS;
}

RewardCheckResult GiveHint(const Gift& gift) {
    if (const auto& show = Service<RewardWindows>().showHint) show(Stuff<StuffHint>(gift));
    return SUCCESS;
}

RewardCheckResult GiveSpecialOffer(const Gift& gift) {
    const std::string& name = Stuff<StuffSpecialOffer>(gift).Name;
    // Checked before adding, so that the player's list gets no name that the catalogue lacks.
    if (!SpecialOfferLoader::Instance().Get(name)) return IMPOSSIBLE;
    Player().SpecialOffers->Add(name);
    LogInfo("Player received special offer " + name);
    return SUCCESS;
}

RewardCheckResult GiveOffersShowcase(const Gift& gift) {
    const auto* data = OffersShowcaseLoader::Instance().Get(Stuff<StuffOffersShowcase>(gift).Name);
    if (!data) return IMPOSSIBLE;
    Player().OffersShowcaseStates->Add(std::make_shared<OffersShowcaseState>(*data));
    return SUCCESS;
}

// The one whose group stands highest with the player, else one without a group.
RewardCheckResult GiveGroupOffer(const Gift& gift) {
    const auto* group = OfferGroupsLoader::Instance().Get(Stuff<StuffGroupOffer>(gift).Name);
    if (!group) return IMPOSSIBLE;
    const auto& mine = Player().OfferGroups;
    const OfferGroupsContent* chosen = nullptr;
    // The end stands for "no group matched yet". A group that the player lacks is found at the end
    // too, so it never counts as better.
    auto best = mine.end();
    for (const OfferGroupsContent& content : group->Content) {
        const bool isKnown = SpecialOfferLoader::Instance().Get(content.EntityId) ||
                             OffersShowcaseLoader::Instance().Contains(content.EntityId);
        // An offer in neither catalogue must not win the place from one that can be given.
        if (!isKnown) continue;
        const auto place = std::ranges::find(mine, content.OfferGroup);
        // A smaller place stands higher. With the player's groups A, B and contents without a
        // group, then B, then A, the choice moves from the first to B at 1 and on to A at 0. On a
        // tie the earlier content stays.
        if (place < best) {
            best = place;
            chosen = &content;
        } else if (best == mine.end() && content.OfferGroup.empty()) {
            chosen = &content;
        }
    }
    if (!chosen) return IMPOSSIBLE;
    StuffPointer offer;
    if (chosen->EntityType == StuffSpecialOffer::TYPE)
        offer = std::make_shared<StuffSpecialOffer>(chosen->EntityId);
    else if (chosen->EntityType == StuffOffersShowcase::TYPE)
        offer = std::make_shared<StuffOffersShowcase>(chosen->EntityId);
    // Any other entity type leaves the offer empty and is refused. The source is passed on, so the
    // offer counts as coming from where the group came from.
    return offer ? WorldRewards::Instance().GiveStuff(offer, gift.source) : IMPOSSIBLE;
}

RewardCheckResult GiveSubscription(const Gift& gift) {
    const auto& subscription = Stuff<StuffSubscription>(gift);
    // SUCCESS says only that the offer was passed on, not that the player subscribed.
    if (const auto& offer = Service<RewardWindows>().offerSubscription)
        offer(subscription.presetId, subscription.itemData);
    return SUCCESS;
}

} // namespace Purrfold
