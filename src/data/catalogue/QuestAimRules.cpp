// Which reports count for which aim, and what an aim says of itself in the log.
#include "data/ConditionSources.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/QuestAims.h"
#include "data/formats/CellParsers.h"
#include "engine/base/GameContext.h"

#include <algorithm>

namespace Purrfold {

namespace {

using Step = std::optional<int>;

// None means that the report does not concern the aim; a number is the progress it brings.
Step Once(bool counts) {
    return counts ? Step(1) : std::nullopt;
}
// An empty filter takes everything.
bool Accepts(std::string_view filter, std::string_view name) {
    return IsNothing(filter) || filter == name;
}

constexpr std::string_view catPrefix = "cat_";

// Takes names with and without the prefix. "cat_tom" is first sought as "tom" and, if there is
// none, as "cat_tom", so a cat whose own name begins that way is found too.
const CatData* FindCat(std::string_view name) {
    const CatLoader& cats = CatLoader::Instance();
    const CatData* cat = name.starts_with(catPrefix) ? cats.Get(name.substr(catPrefix.size())) : nullptr;
    return cat ? cat : cats.Get(name);
}

// If either is missing, the answer is no. Levels compare only within one type: against level 2,
// level 3 of the same type passes, while level 1 or another type does not.
template <class Data> bool IsSameOrGreater(const Data* one, const Data* least) {
    return one && least && one->GetTypeName() == least->GetTypeName() && one->Level >= least->Level;
}

} // namespace

Step QuestAimItemBase::StepFor(const AimParameters& report) const {
    const auto* reported = Detail<std::string>(report);
    if (!reported) return std::nullopt;
    std::string_view name = *reported;
    // The full name is compared before the prefix goes, so a report of "cat_tom" serves both an
    // aim for "cat_tom" and one for "tom".
    if (name == Item) return 1;
    if (name.starts_with(catPrefix)) name.remove_prefix(catPrefix.size());
    if (name == Item) return 1;
    if (!IsAnyGreater) return std::nullopt;
    const ItemLoader& items = ItemLoader::Instance();
    // Items come first: once the reported name is an item, cats are not tried, and an aim that
    // names no item gets nothing.
    if (const ItemData* item = items.Get(name)) return Once(IsSameOrGreater(item, items.Get(Item)));
    // The reported name has lost its prefix by now, but Item may still carry one, hence FindCat
    // for it alone.
    return Once(IsSameOrGreater(CatLoader::Instance().Get(name), FindCat(Item)));
}

Step QuestAimItemTagBase::StepFor(const AimParameters& report) const {
    const auto* tags = Detail<std::vector<std::string>>(report);
    // One report brings one step, however often the tag stands in it.
    return Once(tags && std::ranges::find(*tags, Tag) != tags->end());
}

Step QuestAimAmount::StepFor(const AimParameters& report) const {
    const int* amount = Detail<int>(report);
    // A report without a number counts as 1; a reported 5 brings 5 steps.
    return amount ? *amount : 1;
}

Step QuestAimCatPower::StepFor(const AimParameters& report) const {
    const int* power = Detail<int>(report);
    // The power is a minimum: an aim for 10 takes 10 and 12, but not 9.
    return Once(power && *power >= CatPower);
}

Step QuestAimEventPoints::StepFor(const AimParameters& report) const {
    const auto* event = Detail<std::string>(report);
    if (!event || !Accepts(EventName, *event)) return std::nullopt;
    // The points are the second detail, after the name of the event; without them the report
    // counts as 1.
    const int* points = Detail<int>(report, 1);
    return points ? *points : 1;
}

Step QuestAimKeyCloudReveal::StepFor(const AimParameters& report) const {
    const int* group = Detail<int>(report);
    // A group of 0 or less in the aim takes every cloud, but the report must still name a group.
    return Once(group && (CloudGroup <= 0 || CloudGroup == *group));
}

Step QuestAimLevel::StepFor(const AimParameters& report) const {
    const auto* level = Detail<std::string>(report);
    return Once(level && Accepts(Level, *level));
}

Step QuestAimMoneyCap::StepFor(const AimParameters& report) const {
    // Inside this method the field MoneyName hides the type of the same name, so the type needs
    // Purrfold:: in front.
    const auto* money = Detail<Purrfold::MoneyName>(report);
    return Once(money && *money == MoneyName);
}

Step QuestAimQuestInfo::StepFor(const AimParameters& report) const {
    const auto* quest = Detail<std::string>(report);
    return Once(quest && Accepts(Quest, *quest));
}

Step QuestAimQuestsComplete::StepFor(const AimParameters& report) const {
    const auto* source = Detail<QuestSource>(report);
    // ANY is satisfied even by a report without a source; any other value needs a source that is
    // equal.
    const bool isWanted = Source == QuestSource::ANY || (source && *source == Source);
    // The level does not come from the report: it is where the player is at the moment of
    // reporting.
    return Once(isWanted && Accepts(LevelName, Service<CurrentLocation>().Name()));
}

Step QuestAimResourceCount::StepFor(const AimParameters& report) const {
    const auto* money = Detail<Purrfold::MoneyName>(report);
    const int* value = Detail<int>(report, 1);
    if (!money || *money != MoneyName || !value) return std::nullopt;
    // Sign 1 asks for more, 2 for less and 3 for exactly the value; with another sign the aim
    // never moves. For 1 and a value of 100, 101 counts and 100 does not.
    const bool isReached = Sign == 1   ? *value > MoneyValue
                           : Sign == 2 ? *value < MoneyValue
                                       : Sign == 3 && *value == MoneyValue;
    return isReached ? Step(Count) : std::nullopt; // all at once
}

Step QuestAimReveal::StepFor(const AimParameters& report) const {
    const int* power = Detail<int>(report);
    // A power of 0 takes all; otherwise it must match exactly, whereas QuestAimCatPower takes
    // greater ones too.
    return Once(power && (Power == 0 || Power == *power));
}

// ---- For the log

std::string QuestAim::ToString() const {
    return Describe(std::string(LogName) + " aim");
}
// The text is the given head, then the fields that aims share, then Details(). A missing image or
// mark leaves its label with nothing behind it.
std::string QuestAim::Describe(std::string_view head) const {
    return std::string(head) + ", description: " + Description + ", image: " + (Image ? Image.Name() : "") +
           ", mark: " + (Mark ? Mark->Name : "") + Details();
}

std::string QuestAim::Details() const {
    // Aims with this code leave the count out of the log.
    return Code == "dq_complete" ? "" : ", count: " + std::to_string(Count);
}
std::string QuestAimItemBase::Details() const {
    // Kinds that log their count add it by calling QuestAim::Details() at the end; those that do
    // not call it, such as QuestAimCatPower, show none.
    return ", item: " + Item + ", isAnyGreater: " + (IsAnyGreater ? "True" : "False") + QuestAim::Details();
}
std::string QuestAimItemTagBase::Details() const {
    return ", tag: " + Tag + QuestAim::Details();
}
std::string QuestAimBoardCount::ToString() const {
    // This code gets a head of its own instead of the one made from LogName; the rest of the text
    // is built the same way.
    return Code == "no_room" ? Describe("no room") : QuestAim::ToString();
}
std::string QuestAimBoardCount::Details() const {
    // The tag is optional here, so its label appears only when there is one.
    return (Tag.empty() ? "" : ", tag: " + Tag) + QuestAim::Details();
}
std::string QuestAimCatPower::Details() const {
    return ", catPower: " + std::to_string(CatPower);
}
std::string QuestAimEventPoints::Details() const {
    return ", level: " + EventName;
}
std::string QuestAimKeyCloudReveal::Details() const {
    return ", cloud group: " + std::to_string(CloudGroup);
}
std::string QuestAimLevel::Details() const {
    return ", level: " + Level;
}
std::string QuestAimMoneyCap::Details() const {
    return ", money: " + std::string(Purrfold::ToString(MoneyName)) + QuestAim::Details();
}
std::string QuestAimQuestInfo::Details() const {
    return ", quest: " + Quest;
}
std::string QuestAimQuestsComplete::Details() const {
    return ", level: " + LevelName;
}
std::string QuestAimReveal::Details() const {
    return ", power: " + std::to_string(Power) + QuestAim::Details();
}

} // namespace Purrfold
