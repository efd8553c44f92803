/*
 * Reads the tables of offers, offer groups, showcases, subscriptions and timed chests, each in the
 * constructor of its loader, after which the loaders only answer lookups. They build on each
 * other: groups point to records of the priority loader, and showcases ask the special offers,
 * which ask the presets, so asking for one may first build another. What runs now is not stored
 * but worked out from the server clock at each question.
 */
#include "data/catalogue/OfferLoaders.h"

#include "data/ConditionSources.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/catalogue/RecordReader.h"
#include "data/formats/ConditionsLoader.h"
#include "data/settings/IAPSettingsProvider.h"

namespace Purrfold {

namespace {

// Things that start at a date and last so many seconds; without a date they never start by themselves.
bool RunsNow(ServerTime start, int seconds) {
    // The clock is read once, so both ends are compared with the same moment.
    const ServerTime now = Service<ServerClock>().Now();
    // Both ends are excluded: a start at 1000 with 60 seconds runs at 1030, but neither at 1000
    // nor at 1060. A length of 0 never runs.
    return !start.IsNever() && start < now && now < start.PlusSeconds(seconds);
}

// Identifiers may bring a stray line break along.
std::string ReadId(const RecordReader& row, int cell) {
    return std::string(Trim(row.String(cell), "\r\n"));
}

// Cells are taken by position, so a column put into the table shifts all numbers after it. Columns
// 8 and 9 belong to a purchase, 10 and 11 to an end without one.
SpecialOfferData ReadOffer(const RecordReader& row) {
    SpecialOfferData offer;
    offer.Name = row.Text(0);
    offer.Label = row.TextKey(1);
    offer.Description = row.TextKey(2);
    offer.Image = row.Image(3);
    offer.PresetID = row.Preset(4);
    offer.TimeToLive = row.Int(5);
    offer.DateToStart = row.Moment(6);
    offer.IsEvent = row.Bool(7);
    offer.BuyCooldown = row.Int(8);
    offer.BonusBuyReward = row.Reward(9);
    offer.EndCooldown = row.Int(10);
    offer.BonusEndReward = row.Reward(11);
    offer.ChainName = row.Text(12);
    return offer;
}

} // namespace

SpecialOfferLoader::SpecialOfferLoader() {
    ReadTable("special_offers", [this](const RecordReader& row) {
        const std::string name = row.Text(0);
        if (name.empty()) {
            ReportFault("Empty special offer name");
            return;
        }
        // Stored before the texts are checked, so an offer without label or description is
        // reported but can still be found.
        const SpecialOfferData& offer = _offers.Set(name, ReadOffer(row));
        if (offer.Label.empty() || offer.Description.empty())
            ReportGap("Missing descriptive parameters of special offer " + name);
    });
}

std::vector<std::string> SpecialOfferLoader::GetStartToDateOfferNames() const {
    std::vector<std::string> names;
    for (const SpecialOfferData* offer : _offers.InOrder())
        if (!offer->IsEvent && RunsNow(offer->DateToStart, offer->TimeToLive)) names.push_back(offer->Name);
    return names;
}

// Looked up at each call; none when the preset is unknown or not active, since PresetsLoader
// leaves inactive rows out.
const PresetData* SpecialOfferData::Preset() const {
    return PresetsLoader::Instance().Get(PresetID);
}
// The return type stands before the scope of the class opens and so still means the struct. Inside
// the class the method of the same name hides it, which is why the header writes Purrfold:: there.
const IAPSettings* SpecialOfferData::IAPSettings() const {
    return FindIAPSettings(PresetID);
}

OfferGroupsConditionsPriorityLoader::OfferGroupsConditionsPriorityLoader() {
    ReadTable("offer_groups\\offer_groups_conditions_priority", [this](const RecordReader& row) {
        const ConditionPriorityData condition{ReadId(row, 0), row.Int(1)};
        ExpectName(NameKind::Condition, condition.ConditionId);
        // Both tests come before anything is stored, so a row that repeats a condition or a
        // priority throws and leaves neither container half filled.
        if (_conditions.Contains(condition.ConditionId))
            throw std::runtime_error("condition " + condition.ConditionId + " stands here twice");
        const auto isSame = [&](const auto* other) { return other->Priority == condition.Priority; };
        if (std::ranges::any_of(_byPriority, isSame))
            throw std::runtime_error("priority " + std::to_string(condition.Priority) + " stands here twice");
        // The list points to the records inside _conditions, so these must not move while more are
        // added.
        _byPriority.push_back(&_conditions.Set(condition.ConditionId, condition));
    });
    // No two priorities are equal here, so a plain sort gives just one possible order.
    std::ranges::sort(_byPriority, {}, &ConditionPriorityData::Priority);
}

bool ConditionPriorityData::Check(const RewardOptions* options) const {
    const auto* condition = ConditionsLoader::Instance().Get(ConditionId);
    // A condition that the loader does not find counts as fulfilled.
    return !condition || condition->Check(options);
}

OfferGroupsLoader::OfferGroupsLoader() {
    ReadTable("offer_groups\\offer_groups", [this](const RecordReader& row) {
        OfferGroupsData group;
        group.Id = ReadId(row, 0);
        for (const auto& line : row.List(1)) {
            const auto parts = Split(line, ':');
            // The size is tested first, because parts[2] exists only in a full entry such as
            // "special_offer:name:condition". A wrong form and a condition without priority both
            // end as none and share one message; the other entries of the group still count.
            const auto* condition =
                parts.size() == 3 ? OfferGroupsConditionsPriorityLoader::Instance().Get(parts[2]) : nullptr;
            if (!condition) {
                NoteFault("\"" + line + "\" is not type:name:condition with a condition that has a priority");
                continue;
            }
            // Any type other than "special_offer" is checked as the name of a showcase, and the
            // type itself is stored as written.
            ExpectName(parts[0] == "special_offer" ? NameKind::SpecialOffer : NameKind::OffersShowcase,
                       parts[1]);
            group.Content.push_back(
                {std::string(parts[0]), std::string(parts[1]), condition, std::string(parts[2])});
        }
        // A group without a usable entry is not stored, so Get finds none. As this comes first, an
        // empty repeat of a known group does not throw.
        if (group.Content.empty()) return;
        if (_groups.Contains(group.Id)) throw std::runtime_error("group " + group.Id + " stands here twice");
        // Entries under the same condition have equal priority and must keep the order of the
        // table: 2, 1, 2 becomes 1, 2, 2 with both 2s in their old order.
        std::ranges::stable_sort(group.Content, {},
                                 [](const auto& entry) { return entry.ConditionPriority->Priority; });
        _groups.Set(group.Id, group);
    });
}

namespace {
// A card shows all gifts of its offer, and the store hands over one.
void ExpectOneGift(const std::string& name) {
    ExpectName(NameKind::SpecialOffer, name);
    // An unknown offer, or one whose preset is not on sale, has no gifts to count and passes this
    // test.
    const SpecialOfferData* offer = SpecialOfferLoader::Instance().Get(name);
    const PresetData* preset = offer ? offer->Preset() : nullptr;
    if (preset && preset->RewardIds.size() > 1)
        NoteFault(name + " promises " + std::to_string(preset->RewardIds.size()) +
                  " gifts, and the store hands over one: join them in one reward");
}
} // namespace

OffersShowcaseLoader::OffersShowcaseLoader() {
    ReadTable("offers_showcase", [this](const RecordReader& row) {
        OffersShowcaseData showcase;
        showcase.Id = ReadId(row, 0);
        showcase.Title = row.TextKey(1);
        showcase.Description = row.TextKey(2);
        showcase.OffersIds = ListParser::Parse(row.Text(3));
        // This only checks: the showcase is stored with its full list of offers, whatever is noted
        // here.
        for (const auto& offer : showcase.OffersIds)
            ExpectOneGift(offer);
        showcase.ViewBgItemSpriteName = row.Image(4).Name();
        showcase.ViewBgSpriteName = row.Image(5).Name();
        showcase.AvailPurcahessCount = row.Int(6);
        showcase.Duration = row.Int(7);
        showcase.Image = ReadId(row, 8);
        // The picture may be left out, so only a name that is given has to be a known sprite.
        if (!showcase.Image.empty()) ExpectName(NameKind::Sprite, showcase.Image);
        showcase.DateToStart = row.Moment(9);
        _showcases.Set(showcase.Id, showcase);
    });
}

// Unlike the special offers, showcases have no mark for events, so date and length alone decide.
std::vector<const OffersShowcaseData*> OffersShowcaseLoader::GetStartToDateShowcases() const {
    std::vector<const OffersShowcaseData*> running;
    for (const OffersShowcaseData* showcase : _showcases.InOrder())
        if (RunsNow(showcase->DateToStart, showcase->Duration)) running.push_back(showcase);
    return running;
}

SubscriptionsLoader::SubscriptionsLoader() {
    ReadTable("subscriptions", [this](const RecordReader& row) {
        const SubscriptionData subscription{row.Preset(0), row.Name(1, NameKind::Reward)};
        // Get searches the rows read so far, so the first row of a preset stays and later ones are
        // reported and dropped.
        if (Get(subscription.PresetId)) {
            ReportFault("File Data\\subscriptions contains identical preset ids. "
                        "Only the first occurence will be stored");
        } else {
            _subscriptions.push_back(subscription);
        }
    });
}

// The pointer leads into the vector; it stays valid because only the constructor adds to it.
const SubscriptionData* SubscriptionsLoader::Get(int presetId) const {
    const auto found = std::ranges::find(_subscriptions, presetId, &SubscriptionData::PresetId);
    return found == _subscriptions.end() ? nullptr : &*found;
}

TimedChestLoader::TimedChestLoader() {
    ReadTable("timed_chest", [this](const RecordReader& row) {
        const std::string name = row.Text(0);
        if (name.empty()) {
            ReportFault("Empty timed_chest name");
        } else {
            _chests.Set(name, TimedChestData{name, row.Int(1), row.Int(2)});
        }
    });
}

// A chest "wood" with 3600 seconds and 10 gems gives "wood : 3600 : 10".
std::string TimedChestData::ToString() const {
    return Name + " : " + std::to_string(TimeToUnlock) + " : " + std::to_string(BasicCost);
}

} // namespace Purrfold
