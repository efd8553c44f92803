// Saved records as JSON. A record lists its fields once; the same list writes, reads and gives defaults:
//
//     struct CatState {
//         std::string Name;
//         int Level = 1;
//         template <class Archive> void Fields(Archive& a) {
//             a("Name", Name);
//             a("Level", Level, 1);   // 1 when the file does not say
//         }
//         void AfterLoad();           // optional: what loading must cause, once the whole state stands
//     };
//
// The form: compact, every member written, numbers for enumerations but their names as keys of maps, dates in
// ISO 8601, two-dimensional arrays as an array of columns. A null in a file counts as absent.
// A kind of value with a form of its own specialises JsonForm<T>.
// A moment at which something happened is listed as `a.Past("StartTime", StartTime)`: a clock that was once
// set ahead must not make anything wait for it.
#pragma once

#include "engine/base/Result.h"
#include "engine/files/JsonValue.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <type_traits>

namespace Purrfold {

// Appends to one text: saving a full board has to fit into a frame.
class JsonWriter {
public:
    explicit JsonWriter(std::string& text)
        : _text(text) {}

    // A field of a record. Defaults matter only to the reader.
    template <class T> void operator()(std::string_view name, T& value) {
        Field(name);
        Write(value);
    }
    template <class T, class Default> void operator()(std::string_view name, T& value, const Default&) {
        (*this)(name, value);
    }
    template <class Moment> void Past(std::string_view name, Moment& moment) { (*this)(name, moment); }
    static constexpr bool IsReading = false;

    template <class T> void Write(const T& value);

    void Null() { _text += "null"; }
    void Bool(bool value) { _text += value ? "true" : "false"; }
    void Integer(long long value);
    void Unsigned(unsigned long long value);
    void Number(double value); // what is no number is written as null
    void String(std::string_view value);
    void Raw(std::string_view json) { _text += json; }

    void Key(std::string_view name) {
        Separate();
        String(name);
        _text += ':';
    }
    void Separate() {
        if (_text.back() != '{' && _text.back() != '[') _text += ',';
    }
    template <class Body> void Object(Body body) {
        _text += '{';
        body();
        _text += '}';
    }
    template <class List, class Body> void Array(const List& list, Body writeOne) {
        _text += '[';
        for (const auto& element : list) {
            Separate();
            writeOne(element);
        }
        _text += ']';
    }

private:
    // A field's name is a word of ours: nothing in it needs a second look.
    void Field(std::string_view name) {
        Separate();
        Quote(name);
        _text += ':';
    }
    void Quote(std::string_view plain);

    std::string& _text;
};

struct UtcDate;
void NotAfterNow(std::int64_t& serverSeconds);
void NotAfterNow(UtcDate& date);

// A number in a file may be anything, and the game goes on counting from it: some room is left to do so.
template <class Number> constexpr Number LargestSaved() {
    using Limits = std::numeric_limits<Number>;
    if constexpr (std::is_floating_point_v<Number>)
        return Number(sizeof(Number) < 8 ? 1e9 : 1e15);
    else if constexpr (std::is_same_v<Number, bool> || sizeof(Number) < 4)
        return Limits::max();
    else
        return sizeof(Number) < 8 ? Limits::max() / 2 : Limits::max() / 1000; // seconds become milliseconds
}

class JsonReader {
public:
    explicit JsonReader(const JsonValue& object)
        : _object(object) {}

    template <class T> void operator()(std::string_view name, T& value) {
        if (const JsonValue* found = Find(name))
            Read(*found, value);
        else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
            value = T{};
    }
    // The default counts when the file has no such member, or a null.
    template <class T, class Default>
    void operator()(std::string_view name, T& value, const Default& absent) {
        if (const JsonValue* found = Find(name))
            Read(*found, value);
        else
            value = T(absent);
    }
    template <class Moment> void Past(std::string_view name, Moment& moment) {
        (*this)(name, moment);
        NotAfterNow(moment);
    }
    static constexpr bool IsReading = true;

    // Throws when the object has none of these members: it is some other kind of record.
    void ExpectAny(std::initializer_list<std::string_view> names) const {
        if (std::none_of(names.begin(), names.end(), [&](auto name) { return Find(name) != nullptr; }))
            throw std::runtime_error("this is a file of another kind");
    }

    // Throws with the member's name when the value is of another kind.
    template <class T> static void Read(const JsonValue& json, T& value);

    const JsonValue* Find(std::string_view name) const { return _object.Find(name); }

private:
    const JsonValue& _object;
};

// How a type that is no record looks in a file: `Write(JsonWriter&, const T&)` and `Read(const JsonValue&,
// T&)`.
template <class T> struct JsonForm;

template <class T>
concept HasFields = requires(T& value, JsonWriter& writer) {
    value.Fields(writer);
};

template <class T> void JsonWriter::Write(const T& value) {
    using Plain = std::remove_cv_t<T>;
    if constexpr (std::is_same_v<Plain, bool>)
        Bool(value);
    else if constexpr (std::is_enum_v<Plain>)
        Integer(static_cast<long long>(value));
    else if constexpr (std::is_integral_v<Plain> && std::is_unsigned_v<Plain>)
        Unsigned(value);
    else if constexpr (std::is_integral_v<Plain>)
        Integer(value);
    else if constexpr (std::is_same_v<Plain, float>)
        Number(double(value));
    else if constexpr (std::is_floating_point_v<Plain>)
        Number(double(value));
    else if constexpr (std::is_convertible_v<const Plain&, std::string_view>)
        String(value);
    else if constexpr (HasFields<Plain>)
        // One list serves both ways, so it cannot be const; writing changes nothing.
        Object([&] { const_cast<Plain&>(value).Fields(*this); });
    else
        JsonForm<Plain>::Write(*this, value);
}

template <class T> void JsonReader::Read(const JsonValue& json, T& value) {
    if constexpr (std::is_same_v<T, bool>)
        value = json.Bool();
    else if constexpr (std::is_same_v<T, std::string>)
        value = json.Text();
    else if constexpr (std::is_enum_v<T>)
        value = static_cast<T>(json.Integer<std::underlying_type_t<T>>());
    else if constexpr (std::is_integral_v<T>)
        value =
            T(json.Integer(std::is_signed_v<T> ? -std::int64_t(LargestSaved<T>()) : 0, LargestSaved<T>()));
    else if constexpr (std::is_floating_point_v<T>)
        value = T(std::clamp(json.Number(), -double(LargestSaved<T>()), double(LargestSaved<T>())));
    else if constexpr (HasFields<T>) {
        JsonReader reader(json);
        value.Fields(reader);
    } else
        JsonForm<T>::Read(json, value);
}

template <class T> std::string ToJson(const T& value) {
    std::string text;
    JsonWriter(text).Write(value);
    return text;
}

// The reason of a failure says where the text breaks, or which value is of a wrong kind.
template <class T> Result<Done> FromJson(std::string_view text, T& value) {
    const auto json = JsonValue::Parse(text);
    if (!json) return Failure{json.Reason()};
    try {
        JsonReader::Read(*json, value);
        return Done{};
    } catch (const std::exception& error) {
        return Failure{error.what()};
    }
}

} // namespace Purrfold

#include "state/save/JsonForms.h"
