// The kinds of stuff. Each says how it is written in tables; fields that are left out have the usual
// defaults, and chance, weight and conditions stand last.
#pragma once

#include "data/formats/StuffMoney.h"

namespace Purrfold {

// Only pointers to these are used below, so declarations do; code that looks inside needs their
// own headers.
struct BoosterData;
struct CatData;
struct ItemData;
struct Sprite;

// item:yarn_1:count:amount
class StuffItem final : public StuffKind<StuffItem, StuffNameCount> {
public:
    // This word becomes StuffBase::Type, which keeps a view and no copy, so it must point at text
    // that lasts, as a literal does. TrimCount and FirstLikeThis cast after comparing the word
    // alone, so no two classes may share one.
    static constexpr std::string_view TYPE = "item";
    explicit StuffItem(std::string name, IntRange count = 1, int amount = 0, StuffOdds odds = {})
        : StuffKind(TYPE, std::move(name), count, std::move(odds))
        , Amount(amount) {}

    // What a single item holds, apart from Count, which says how many such items there are.
    // Merging and multiplying change Count and leave this as it is.
    int Amount;

    // Amounts take part: a bag of 10 and one of 1,000 stay two values.
    std::string GetUniqueName() const override {
        // An amount of 0 leaves the plain "item:yarn_1", and 10 gives "item:yarn_1:10". TrimCount
        // compares these names: 3 bags of 10 and 2 bags of 10 become 5 bags of 10.
        return StuffNameCount::GetUniqueName() + (Amount == 0 ? "" : ":" + std::to_string(Amount));
    }
    bool RequireCamp() const override { return true; }
};

// cat:tabby_1:count
class StuffCat final : public StuffKind<StuffCat, StuffNameCount> {
public:
    static constexpr std::string_view TYPE = "cat";
    explicit StuffCat(std::string name, IntRange count = 1, StuffOdds odds = {})
        : StuffKind(TYPE, std::move(name), count, std::move(odds)) {}

    // Not part of the unique name, so a cat with a state counts as like any other cat of its name.
    std::int64_t CatStateID = 0; // a cat that lived already; only saved values have one

    const CatData* GetData() const; // logs a missing one
    bool RequireCamp() const override { return true; }

protected:
    // Trim and Multiply both end here, so even a single cat comes out of them with a CatStateID of
    // 0. Fix goes through Copy instead.
    std::shared_ptr<StuffCount> Renew(int count) const override;
};

// enemy:slime_1:count
class StuffEnemy final : public StuffKind<StuffEnemy, StuffNameCount> {
public:
    static constexpr std::string_view TYPE = "enemy";
    explicit StuffEnemy(std::string name, IntRange count = 1, StuffOdds odds = {})
        : StuffKind(TYPE, std::move(name), count, std::move(odds)) {}

    // Left out of the unique name and of the constructor; set it after the value was made, and
    // again after merging.
    std::int64_t EnemyStateID = 0;

protected:
    std::shared_ptr<StuffCount> Renew(int count) const override;
};

// event_point:event:count
class StuffEventPoint final : public StuffKind<StuffEventPoint, StuffNameCount> {
public:
    static constexpr std::string_view TYPE = "event_point";
    // The name is the event, so points are added up for each event apart.
    explicit StuffEventPoint(std::string name, IntRange count = 1, StuffOdds odds = {})
        : StuffKind(TYPE, std::move(name), count, std::move(odds)) {}
};

// portal:name:count
class StuffPortal final : public StuffKind<StuffPortal, StuffNameCount> {
public:
    static constexpr std::string_view TYPE = "portal";
    explicit StuffPortal(std::string name, IntRange count = 1, StuffOdds odds = {})
        : StuffKind(TYPE, std::move(name), count, std::move(odds)) {}
    bool RequireCamp() const override { return true; }
};

// heal:count
class StuffHeal final : public StuffKind<StuffHeal, StuffCount> {
public:
    static constexpr std::string_view TYPE = "heal";
    // There is no name, so all heals of a list are alike: "heal:2" and "heal:3" merge into 5.
    explicit StuffHeal(IntRange count = 1, StuffOdds odds = {})
        : StuffKind(TYPE, count, std::move(odds)) {}
    bool RequireCamp() const override { return true; }
};

// merge_point:count
class StuffMergePoint final : public StuffKind<StuffMergePoint, StuffCount> {
public:
    static constexpr std::string_view TYPE = "merge_point";
    explicit StuffMergePoint(IntRange count = 1, StuffOdds odds = {})
        : StuffKind(TYPE, count, std::move(odds)) {}
};

// point:count
class StuffPoint final : public StuffKind<StuffPoint, StuffCount> {
public:
    // The word alone tells these from merge points and stars, and so keeps the three sums apart.
    static constexpr std::string_view TYPE = "point";
    explicit StuffPoint(IntRange count = 1, StuffOdds odds = {})
        : StuffKind(TYPE, count, std::move(odds)) {}
};

// star:count
class StuffStar final : public StuffKind<StuffStar, StuffCount> {
public:
    // Not the same as money in stars, whose unique name starts with "money:"; the two do not
    // merge.
    static constexpr std::string_view TYPE = "star";
    explicit StuffStar(IntRange count = 1, StuffOdds odds = {})
        : StuffKind(TYPE, count, std::move(odds)) {}
};

// goods:name
class StuffGood final : public StuffKind<StuffGood, StuffCount> {
public:
    static constexpr std::string_view TYPE = "goods";
    explicit StuffGood(std::string dataKey, IntRange count = 1, StuffOdds odds = {})
        : StuffKind(TYPE, count, std::move(odds))
        , DataKey(std::move(dataKey)) {}

    // The key to look the record up by; GetUniqueName replaces it with the record's name when
    // there is one.
    std::string DataKey;

    const StuffWrappedData* GetData() const; // a GoodsData
    std::string GetUniqueName() const override;
    // The number of givings is ignored and the odds stay, unlike with other counted stuff. Trim is
    // still the shared one and adds up the counts of like goods.
    StuffPointer Multiply(int) const override { return Copy(); }
    bool RequireCamp() const override;
};

// booster:id:(not read):conditions
class StuffBooster final : public StuffKind<StuffBooster, StuffBase> {
public:
    static constexpr std::string_view TYPE = "booster";
    // A chance of 100 passes every roll and a weight of 0 keeps it out of the weighted pick, so
    // only the conditions can hold it back.
    explicit StuffBooster(std::string protoId, ConditionPointer conditions = nullptr)
        : StuffKind(TYPE, StuffOdds{100, 0, std::move(conditions)})
        , ProtoID(std::move(protoId)) {}

    std::string ProtoID;

    // May be nullptr for an unknown id. Image, Icon and ToValueString then fall back to an empty
    // view or a value of 0, and other callers must check.
    const BoosterData* Proto() const;
    const Sprite* Image() const;
    const Sprite* Icon() const;
    std::string ToValueString() const; // "+20%"
    // Also false when the id is unknown.
    bool CanAdd() const;               // until the booster expires

    // Two calls on the very same booster differ as well, so compare ProtoID to find out whether
    // two boosters are alike.
    std::string GetUniqueName() const override; // never the same twice: boosters never merge
    // Enough here, since no name repeats: TrimStuff asks each booster of the list and keeps a copy
    // of each, conditions included.
    StuffPointer Trim(const StuffList&) const override { return Copy(); }
    std::string ToString() const override;
};

// A thing that needs no more than its name: choice:chest_1
class StuffNamed : public StuffBase {
public:
    std::string Name;

protected:
    StuffNamed(std::string_view type, std::string name, StuffOdds odds)
        : StuffBase(type, std::move(odds))
        , Name(std::move(name)) {}

    // The first of the list with this one's type and name.
    StuffPointer FirstLikeThis(const StuffList& source) const;
};

// Has no amount, so likes collapse instead of adding up: two choices of chest_1 in a list leave
// one, without odds.
class StuffChoice final : public StuffKind<StuffChoice, StuffNamed> {
public:
    static constexpr std::string_view TYPE = "choice";
    explicit StuffChoice(std::string name, StuffOdds odds = {})
        : StuffKind(TYPE, std::move(name), std::move(odds)) {}

    std::string GetUniqueName() const override { return "choice" + Name; }
    StuffPointer Trim(const StuffList& source) const override { return FirstLikeThis(source); }
    std::string ToString() const override { return "clew choice " + Name; }
};

class StuffSpecialOffer final : public StuffKind<StuffSpecialOffer, StuffNamed> {
public:
    static constexpr std::string_view TYPE = "special_offer";
    explicit StuffSpecialOffer(std::string name, StuffOdds odds = {})
        : StuffKind(TYPE, std::move(name), std::move(odds)) {}

    std::string GetUniqueName() const override { return std::string(TYPE) + ":" + Name; }
    // Offers of one name become one without odds; those of different names stay side by side.
    StuffPointer Trim(const StuffList& source) const override { return FirstLikeThis(source); }
};

class StuffOffersShowcase final : public StuffKind<StuffOffersShowcase, StuffNamed> {
public:
    static constexpr std::string_view TYPE = "offers_showcase";
    explicit StuffOffersShowcase(std::string name, StuffOdds odds = {})
        : StuffKind(TYPE, std::move(name), std::move(odds)) {}

    std::string GetUniqueName() const override { return std::string(TYPE) + ":" + Name; }
    // TrimStuff asks only the first showcase of each name, and the copy keeps that one's chance,
    // weight and conditions, which FirstLikeThis would clear.
    StuffPointer Trim(const StuffList&) const override { return Copy(); }
};

// Of a whole list only the first group offer is given.
class StuffGroupOffer final : public StuffKind<StuffGroupOffer, StuffNamed> {
public:
    static constexpr std::string_view TYPE = "group_offer";
    explicit StuffGroupOffer(std::string name, StuffOdds odds = {})
        : StuffKind(TYPE, std::move(name), std::move(odds)) {}

    // GetUniqueName is left as the bare type word, so TrimStuff takes a second group offer for a
    // repeat whatever its name. Adding the name there would let one through for each name.
    StuffPointer Trim(const StuffList&) const override { return Copy(); }
};

// preset:12
class StuffPreset final : public StuffKind<StuffPreset, StuffBase> {
public:
    static constexpr std::string_view TYPE = "preset";
    explicit StuffPreset(int id, StuffOdds odds = {})
        : StuffKind(TYPE, std::move(odds))
        , Id(id) {}

    int Id;

    std::string GetUniqueName() const override { return std::string(TYPE) + ":" + std::to_string(Id); }
    StuffPointer Trim(const StuffList& source) const override;
};

// What a counter value does with its number; StuffCounter::ToString shows the three as +, - and =.
enum class MathType { PLUS = 0, MINUS = 1, EQUATING = 2 };

// counter:name:operation:value:conditions
class StuffCounter final : public StuffKind<StuffCounter, StuffBase> {
public:
    static constexpr std::string_view TYPE = "counter";
    // As with boosters, the full chance and zero weight leave the conditions as the only thing
    // that can hold it back.
    StuffCounter(std::string name, MathType operation, int amount, ConditionPointer conditions = nullptr)
        : StuffKind(TYPE, StuffOdds{100, 0, std::move(conditions)})
        , counter(std::move(name))
        , operationType(operation)
        , value(amount) {}

    std::string counter;
    MathType operationType;
    int value;

    std::string GetUniqueName() const override; // never the same twice
    // Operations must not be merged or reordered: "= 5" and then "+ 1" ends at 6, the other way
    // round at 5. As no name repeats, TrimStuff keeps each of them in list order.
    StuffPointer Trim(const StuffList&) const override { return Copy(); }
    std::string ToString() const override;
};

struct HintData {
    std::string title, text; // the text is a translation key
    // Not owned, so the sprite has to outlive the page; nullptr means no picture is set.
    const Sprite* image = nullptr;
    // Compares the image by address, so equal pictures at two places make unequal pages.
    bool operator==(const HintData&) const = default;
};

// hint:title:text:sprite, repeated for each page
class StuffHint final : public StuffKind<StuffHint, StuffBase> {
public:
    static constexpr std::string_view TYPE = "hint";
    // Takes no odds, so a hint has the full chance and no conditions, and merging has none to
    // lose.
    explicit StuffHint(std::vector<HintData> hints)
        : StuffKind(TYPE)
        , Hints(std::move(hints)) {}

    std::vector<HintData> Hints;

    StuffPointer Trim(const StuffList& source) const override; // all pages in one
    std::string ToString() const override;
};

// island:store_id:store_id...
class StuffIsland final : public StuffKind<StuffIsland, StuffBase> {
public:
    static constexpr std::string_view TYPE = "island";
    explicit StuffIsland(std::vector<std::string> storeIds)
        : StuffKind(TYPE)
        , StoreIDs(std::move(storeIds)) {}

    std::vector<std::string> StoreIDs;

    // Two islands with the same store ids still get different names, so both survive TrimStuff.
    std::string GetUniqueName() const override; // never the same twice
    StuffPointer Trim(const StuffList&) const override { return Copy(); }
    bool RequireCamp() const override { return true; }
};

// subs:preset_id:item
class StuffSubscription final : public StuffKind<StuffSubscription, StuffBase> {
public:
    static constexpr std::string_view TYPE = "subs";
    StuffSubscription(int preset, const ItemData* item)
        : StuffKind(TYPE)
        , presetId(preset)
        , itemData(item) {}

    int presetId;
    // Not owned: the record must live as long as this value and its copies, which share the
    // pointer.
    const ItemData* itemData;

    // The bare type word is the unique name here, so TrimStuff keeps a copy of the first
    // subscription of a list, whatever its preset.
    StuffPointer Trim(const StuffList&) const override { return Copy(); }
};

// Has no form in tables: only code makes one.
class StuffTimedChest final : public StuffKind<StuffTimedChest, StuffBase> {
public:
    static constexpr std::string_view TYPE = "chest";
    // Takes conditions but no chance or weight, so a roll on it passes every time.
    explicit StuffTimedChest(std::string name, ConditionPointer conditions = nullptr)
        : StuffKind(TYPE, StuffOdds{100, 0, std::move(conditions)})
        , Name(std::move(name)) {}

    std::string Name;

    std::string GetUniqueName() const override { return std::string(TYPE) + ":" + Name; }
    // Chests have no amount to add up: of several with one name TrimStuff keeps a copy of the
    // first, with that one's conditions.
    StuffPointer Trim(const StuffList&) const override { return Copy(); }
};

} // namespace Purrfold
