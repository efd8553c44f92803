/*
 * Gives the kinds of stuff their own ways to be named, merged and shown where the shared ones do
 * not fit, and parses, orders and prints money. Unique names steer the merging: TrimStuff asks one
 * value for each name, so kinds that must stay apart add a running suffix to theirs. Records of
 * cats, goods and boosters are looked up by name at each call, and a missing one has to be
 * expected.
 */
#include "data/formats/StuffKinds.h"

#include "data/catalogue/GameConfig.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/Cell.h"
#include "data/rewards/BoostersLoader.h"
#include "engine/base/GameContext.h"
#include "engine/base/Log.h"

#include <cmath>
#include <stdexcept>

namespace Purrfold {

namespace {

// Makes a name unlike any other of this game.
struct UniqueSuffix {
    unsigned count = 0;
    // Counts on at each call, so asking the same value twice gives "#1" and then "#2".
    std::string Next() { return "#" + std::to_string(++count); }
};

int SortWeight(MoneyName name) {
    switch (name) {
    case MoneyName::COINS:
        return 1;
    case MoneyName::GEMS:
        return 100;
    case MoneyName::STONES:
        return 5;
    case MoneyName::STARS:
    case MoneyName::CARROTS:
        break;
    }
    return 0;
}

// Place among the currency sprites of rich texts.
int SpriteIndex(MoneyName name) {
    switch (name) {
    case MoneyName::COINS:
        return 0;
    case MoneyName::GEMS:
        return 1;
    case MoneyName::STONES:
        return 2;
    case MoneyName::STARS:
        return 3;
    case MoneyName::CARROTS:
        return 4;
    }
    return 0;
}

} // namespace

// The word must be in lower case already, since only the names of the table are lowered before
// comparing.
MoneyName StuffMoney::ParseName(std::string_view word) {
    for (const auto& [name, money] : EnumNames(MoneyName{}))
        if (LowerCase(name) == word) return money;
    throw std::invalid_argument("Unknown money name " + std::string(word));
}

StuffMoney StuffMoney::MultiplyByFloat(float factor) const {
    // The amount is drawn first and the product rounded up: 5 with a factor of 0.5 gives 3.
    return StuffMoney(Name, int(std::ceil(float(GetCount()) * factor)));
}

// The amount is part of the name: 3 and 5 of one currency have different names, while two values
// of 3 share one.
std::string StuffMoney::GetUniqueName() const {
    return "money:" + std::string(Purrfold::ToString(Name)) + ":" + ToValueString();
}

// Makes mixed prices comparable by one number: 5 gems and 30 coins give 5 * 100 + 30 = 530, and
// stars or carrots add nothing. The upper end of a range is used, so nothing is drawn and the
// order holds between calls.
int GetOrderValue(const MoneyList& price) {
    int value = 0;
    for (const StuffMoney& money : price)
        value += SortWeight(money.Name) * money.GetMaxCount();
    return value;
}

// Draws the amount of a range, so two calls may differ, unlike GetOrderValue.
int GetGemsCost(const MoneyList& price) {
    int gems = 0;
    for (const StuffMoney& money : price)
        if (money.Name == MoneyName::GEMS) gems += money.GetCount();
    return gems;
}

std::string PrintAsRichText(const StuffMoney& money) {
    return "<sprite=" + std::to_string(SpriteIndex(money.Name)) + ">" + std::to_string(money.GetCount());
}

std::string PrintAsRichText(const MoneyList& price) {
    std::string text;
    for (const StuffMoney& money : price)
        text += PrintAsRichText(money);
    return text;
}

StuffList ToStuffList(const MoneyList& money) {
    StuffList list;
    for (const StuffMoney& one : money)
        list.push_back(std::make_shared<StuffMoney>(one));
    return list;
}

const CatData* StuffCat::GetData() const {
    const CatData* cat = FindCat(Name);
    if (!cat) LogError("[StuffCat] can't find data for cat with name " + Name);
    return cat;
}

// A cat that lived already is given once, as it is; more of its kind are new ones.
std::shared_ptr<StuffCount> StuffCat::Renew(int count) const {
    return std::make_shared<StuffCat>(Name, count);
}
// Built anew rather than copied, so EnemyStateID is back at 0 once amounts were merged or
// multiplied.
std::shared_ptr<StuffCount> StuffEnemy::Renew(int count) const {
    return std::make_shared<StuffEnemy>(Name, count);
}

const StuffWrappedData* StuffGood::GetData() const {
    return FindGoods(DataKey);
}

// The record's own name is preferred, so two keys that lead to one record merge; a key without a
// record stands for itself.
std::string StuffGood::GetUniqueName() const {
    const auto* data = GetData();
    return std::string(TYPE) + ":" + (data ? data->Name : DataKey);
}

// Goods need the camp when the stuff they stand for does; without a record or stuff they do not.
bool StuffGood::RequireCamp() const {
    const auto* data = GetData();
    return data && data->Stuff && data->Stuff->RequireCamp();
}

const BoosterData* StuffBooster::Proto() const {
    return BoostersLoader::Instance().Get(ProtoID);
}

namespace {

const BoosterView& ViewOf(const StuffBooster& booster) {
    // Lasts as long as the program, so the returned reference stays valid when the booster or its
    // view is missing.
    static const BoosterView none;
    const BoosterData* proto = booster.Proto();
    if (!proto) return none;
    const auto& views = GameConfig::Instance().BoosterViews;
    const auto view = views.find(proto->BoosterName);
    return view == views.end() ? none : view->second;
}

} // namespace

const Sprite* StuffBooster::Image() const {
    return ViewOf(*this).Image.GetSprite();
}
const Sprite* StuffBooster::Icon() const {
    return ViewOf(*this).Icon.GetSprite();
}

std::string StuffBooster::ToValueString() const {
    const BoosterData* proto = Proto();
    return "+" + NumberText(proto ? proto->Value : 0.f) + "%";
}

bool StuffBooster::CanAdd() const {
    const BoosterData* proto = Proto();
    return proto && !proto->IsExpired();
}

std::string StuffBooster::GetUniqueName() const {
    return ToString() + Service<UniqueSuffix>().Next();
}
std::string StuffBooster::ToString() const {
    return ProtoID + " : " + ToValueString();
}

StuffPointer StuffNamed::FirstLikeThis(const StuffList& source) const {
    for (const auto& stuff : source) {
        if (!stuff || stuff->Type != Type || static_cast<const StuffNamed&>(*stuff).Name != Name) continue;
        // Copies this value rather than the one found: both agree in type and name, and the odds
        // are cleared anyway.
        const auto found = Copy();
        // The cast is needed because the language allows a protected member of the base to be
        // reached only through this class.
        static_cast<StuffNamed&>(*found).ForgetOdds();
        return found;
    }
    return nullptr;
}

// Makes a new value from the id alone, so chance, weight and conditions are gone after merging.
StuffPointer StuffPreset::Trim(const StuffList& source) const {
    for (const auto& stuff : source)
        if (const auto preset = As<StuffPreset>(stuff); preset && preset->Id == Id)
            return std::make_shared<StuffPreset>(Id);
    return nullptr;
}

std::string StuffCounter::GetUniqueName() const {
    return ToString() + Service<UniqueSuffix>().Next();
}

std::string StuffCounter::ToString() const {
    const char* sign = operationType == MathType::PLUS    ? " + "
                       : operationType == MathType::MINUS ? " - "
                                                          : " = ";
    return counter + sign + std::to_string(value);
}

// Hints have no name of their own, so one call stands for all hints of a list and gathers their
// pages in list order. Without a single page nothing remains.
StuffPointer StuffHint::Trim(const StuffList& source) const {
    std::vector<HintData> pages;
    for (const auto& stuff : source)
        if (const auto hint = As<StuffHint>(stuff))
            pages.insert(pages.end(), hint->Hints.begin(), hint->Hints.end());
    return pages.empty() ? nullptr : std::make_shared<StuffHint>(std::move(pages));
}

std::string StuffHint::ToString() const {
    std::string text(TYPE);
    for (const HintData& hint : Hints)
        text += " " + hint.text;
    return text;
}

// The ids are joined by spaces before the suffix: a and b may give "island:a b#1".
std::string StuffIsland::GetUniqueName() const {
    std::string ids;
    for (const std::string& id : StoreIDs)
        ids += (ids.empty() ? "" : " ") + id;
    return "island:" + ids + Service<UniqueSuffix>().Next();
}

} // namespace Purrfold
