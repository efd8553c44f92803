/*
 * Turns stuff values into JSON objects and back through the table `kinds`, which ties the word in
 * "Type" to one function that writes and one that reads. Writing looks the word up from the value,
 * reading from the JSON; reading then makes a blank object of that type and fills it. The Own and
 * AllFields lists are templates over the archive, so one list of fields serves JsonWriter and
 * JsonReader alike and the two can't drift apart.
 */
#include "state/save/StuffForm.h"

#include "data/catalogue/ItemLoader.h"
#include "data/formats/StuffKinds.h"
#include "engine/draw/Sprites.h"

namespace Purrfold {

template <> struct JsonForm<IntRange> {
    static void Write(JsonWriter& writer, const IntRange& range) {
        writer.Array(std::array{range.Min, range.Max}, [&](int end) { writer.Integer(end); });
    }
    // Takes the first and the last number, however many there are: [5] reads as 5 to 5, and [1, 2,
    // 3] as 1 to 3.
    static void Read(const JsonValue& json, IntRange& range) {
        const auto& ends = json.List();
        if (ends.empty()) throw std::runtime_error("a range without numbers");
        range = {ends.front().Integer<int>(), ends.back().Integer<int>()};
    }
};

template <> struct JsonForm<HintData> {
    static void Write(JsonWriter& writer, const HintData& hint) {
        writer.Object([&] {
            writer("title", hint.title);
            writer("text", hint.text);
            writer("image", hint.image ? hint.image->name : std::string());
        });
    }
    // The image is saved by its name, so reading has to look the sprite up again.
    static void Read(const JsonValue& json, HintData& hint) {
        JsonReader reader(json);
        std::string image;
        reader("title", hint.title);
        reader("text", hint.text);
        reader("image", image);
        hint.image = Service<Sprites>().Find(image);
    }
};

namespace {

// What each kind adds. The most derived list wins.
template <class A> void Own(A&, StuffBase&) {}
// Overload resolution picks one list and does not join it with that of a base, so "Name" is
// repeated wherever it is needed. A type without a list of its own falls back to its nearest base,
// in the end to the empty list above. A new list has to stand above KindOf, or the calls there
// won't find it.
template <class A> void Own(A& a, StuffNamed& s) {
    a("Name", s.Name);
}
template <class A> void Own(A& a, StuffNameCount& s) {
    a("Name", s.Name);
}
template <class A> void Own(A& a, StuffMoney& s) {
    a("Name", s.Name);
}
template <class A> void Own(A& a, StuffItem& s) {
    a("Name", s.Name);
    a("Amount", s.Amount);
}
template <class A> void Own(A& a, StuffCat& s) {
    a("Name", s.Name);
    a("CatStateID", s.CatStateID);
}
template <class A> void Own(A& a, StuffEnemy& s) {
    a("Name", s.Name);
    a("EnemyStateID", s.EnemyStateID);
}
template <class A> void Own(A& a, StuffGood& s) {
    a("DataKey", s.DataKey);
}
template <class A> void Own(A& a, StuffBooster& s) {
    a("ProtoID", s.ProtoID);
}
template <class A> void Own(A& a, StuffPreset& s) {
    a("Id", s.Id);
}
template <class A> void Own(A& a, StuffCounter& s) {
    a("counter", s.counter);
    a("operationType", s.operationType);
    a("value", s.value);
}
template <class A> void Own(A& a, StuffHint& s) {
    a("Hints", s.Hints);
}
template <class A> void Own(A& a, StuffIsland& s) {
    a("StoreIDs", s.StoreIDs);
}
template <class A> void Own(A& a, StuffTimedChest& s) {
    a("Name", s.Name);
}
template <class A> void Own(A& a, StuffSubscription& s) {
    a("presetId", s.presetId);
    std::string item = s.itemData ? s.itemData->Name : "";
    a("itemData", item);
    // Only reading may set the pointer: Write passes in a value that was const, and relies on the
    // lists leaving it as it is.
    if constexpr (A::IsReading) s.itemData = item.empty() ? nullptr : ItemLoader::Instance().Get(item);
}

// Conditions decided when the value was drawn; none of them is saved.
template <class A> void AllFields(A& a, StuffBase& stuff) {
    a("Weight", stuff.Weight, 0.f);
    a("Chance", stuff.Chance, 100.f);
}

// `write` casts the value down to its real type unchecked, so it may only get stuff whose Type is
// this `word`. FindKind ensures that.
struct Kind {
    std::string_view word;
    void (*write)(JsonWriter&, StuffBase&);
    StuffPointer (*read)(JsonReader&);
};

// Only the types of the arguments count, not their values: the lambdas have to become plain
// function pointers and so can't capture anything. For StuffCounter the blank object is made from
// an empty string, a zero MathType and 0, and then filled.
template <class T, class... Blank> constexpr Kind KindOf(Blank...) {
    return {T::TYPE,
            [](JsonWriter& a, StuffBase& stuff) {
                if constexpr (std::is_base_of_v<StuffCount, T>) a("Count", static_cast<T&>(stuff).Count);
                Own(a, static_cast<T&>(stuff));
            },
            [](JsonReader& a) -> StuffPointer {
                auto stuff = std::make_shared<T>(Blank{}...);
                if constexpr (std::is_base_of_v<StuffCount, T>) a("Count", stuff->Count, 1);
                AllFields(a, *stuff);
                Own(a, *stuff);
                return stuff;
            }};
}

// A type that is not listed here is written as null, so its values are gone after the next load.
// The arguments have to fit a constructor of the type.
const Kind kinds[] = {
    KindOf<StuffMoney>(MoneyName{}),
    KindOf<StuffItem>(std::string()),
    KindOf<StuffCat>(std::string()),
    KindOf<StuffEnemy>(std::string()),
    KindOf<StuffEventPoint>(std::string()),
    KindOf<StuffPortal>(std::string()),
    KindOf<StuffHeal>(),
    KindOf<StuffMergePoint>(),
    KindOf<StuffPoint>(),
    KindOf<StuffStar>(),
    KindOf<StuffGood>(std::string()),
    KindOf<StuffBooster>(std::string()),
    KindOf<StuffChoice>(std::string()),
    KindOf<StuffSpecialOffer>(std::string()),
    KindOf<StuffOffersShowcase>(std::string()),
    KindOf<StuffGroupOffer>(std::string()),
    KindOf<StuffPreset>(int()),
    KindOf<StuffCounter>(std::string(), MathType{}, int()),
    KindOf<StuffHint>(std::vector<HintData>()),
    KindOf<StuffIsland>(std::vector<std::string>()),
    KindOf<StuffSubscription>(int(), static_cast<const ItemData*>(nullptr)),
    KindOf<StuffTimedChest>(std::string()),
};

const Kind* FindKind(std::string_view word) {
    for (const Kind& kind : kinds)
        if (kind.word == word) return &kind;
    return nullptr;
}

} // namespace

void JsonForm<StuffPointer>::Write(JsonWriter& writer, const StuffPointer& stuff) {
    const Kind* kind = stuff ? FindKind(stuff->Type) : nullptr;
    if (!kind) return writer.Null();
    writer.Object([&] {
        writer.Key("Type");
        writer.String(stuff->Type);
        // The lists of fields serve both ways; writing changes nothing.
        auto& fields = const_cast<StuffBase&>(*stuff);
        AllFields(writer, fields);
        // The key is kept with a null; Read never asks for it.
        writer.Key("Conditions");
        writer.Null();
        kind->write(writer, fields);
    });
}

void JsonForm<StuffPointer>::Read(const JsonValue& json, StuffPointer& stuff) {
    stuff = nullptr;
    const JsonValue* type = json.IsObject() ? json.Find("Type") : nullptr;
    const Kind* kind = type && type->IsText() ? FindKind(type->Text()) : nullptr;
    if (!kind) return;
    // The catch keeps one broken value from ending the reading of what surrounds it. `stuff` is
    // assigned only after kind->read has returned, so after an error it is still the null from
    // above, not a half-filled object.
    try {
        JsonReader reader(json);
        stuff = kind->read(reader);
    } catch (const std::exception& error) {
        LogError(std::string("[StuffConverter] ReadError: ") + error.what());
    }
}

} // namespace Purrfold
