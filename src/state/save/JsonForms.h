// How containers, dates and pointers look in a save. Included by Json.h.
#pragma once

#include "data/formats/EnumParser.h"
#include "engine/base/OrderedMap.h"
#include "engine/time/ServerTime.h"
#include "framework/observe/EntityDictionary.h"
#include "framework/observe/EntityList.h"
#include "framework/observe/UniqueEntityList.h"
#include "state/save/Matrix.h"

#include <charconv>
#include <map>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

namespace Purrfold {

// Enumerations that are keys of maps list their names as in data/formats/EnumParser.h.
template <class Key> std::string KeyText(const Key& key) {
    // A value without a listed name is written as its number, which KeyFromText reads back. When
    // two names share a value, the first one listed is written.
    if constexpr (std::is_enum_v<Key>) {
        for (const auto& [name, value] : EnumNames(key))
            if (value == key) return std::string(name);
        return std::to_string(static_cast<long long>(key));
    } else if constexpr (std::is_integral_v<Key>) {
        return std::to_string(key);
    } else {
        return key;
    }
}

// Tells whether the number fits the key's type, for an enumeration its underlying one. A plain
// cast would wrap: 300 would become 44 in an unsigned byte.
template <class Key> bool InRange(long long number) {
    if constexpr (std::is_enum_v<Key>)
        return std::in_range<std::underlying_type_t<Key>>(number);
    else
        return std::in_range<Key>(number);
}

// Nothing when no key reads so: a later version of the game may know more names.
template <class Key> std::optional<Key> KeyFromText(const std::string& text) {
    if constexpr (std::is_enum_v<Key> || std::is_integral_v<Key>) {
        if constexpr (std::is_enum_v<Key>)
            for (const auto& [name, value] : EnumNames(Key{}))
                if (name == text) return value;
        // No name fitted, or the key is a plain integer. The whole text has to be one number: "12"
        // is a key, while "12a" stops at the letter and gives nothing.
        long long number = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
        return InRange<Key>(number) ? std::optional(static_cast<Key>(number)) : std::nullopt;
    } else {
        return text;
    }
}

namespace JsonDetail {

// An element that reads as an empty pointer was of an unknown kind: the list goes on without it.
template <class T> bool IsNothing(const T& value) {
    // Types that can't be compared with nullptr, such as int, are never nothing, so a zero stays
    // in its list.
    if constexpr (requires { value == nullptr; })
        return value == nullptr;
    else
        return false;
}

// Replaces the contents of the list. If an element throws, the list is left partly filled, so a
// record whose reading failed must not be used.
template <class List> void ReadList(const JsonValue& json, List& list) {
    const auto& elements = json.List();
    list.clear();
    list.reserve(elements.size());
    for (const JsonValue& element : elements) {
        typename List::value_type value{};
        // A null leaves the element at its default. In a list of numbers, [3, null, 5] gives 3, 0,
        // 5; in a list of pointers the null entry is dropped and the later ones move up.
        if (!element.IsNull()) JsonReader::Read(element, value);
        if (IsNothing(value))
            LogWarning("[Json] an entry of a list was empty or of an unknown kind and is left out");
        else
            list.push_back(std::move(value));
    }
}

// Entries are written in the map's own order, with keys as KeyText gives them.
template <class Map> void WriteMap(JsonWriter& writer, const Map& map) {
    writer.Object([&] {
        for (const auto& [key, value] : map) {
            writer.Key(KeyText(key));
            writer.Write(value);
        }
    });
}

// Calls put once for each entry that has a known key and a value that isn't an empty pointer. The
// caller empties its map beforehand.
template <class Key, class Value, class Put> void ReadMap(const JsonValue& json, Put put) {
    for (const auto& [name, element] : json.Members()) {
        auto key = KeyFromText<Key>(name);
        Value value{};
        // The value is read before the key is judged, so a value of a wrong kind throws even under
        // an unknown key.
        if (!element.IsNull()) JsonReader::Read(element, value);
        if (!key || IsNothing(value))
            LogWarning("[Json] \"" + name + "\" was empty or of an unknown kind and is left out");
        else
            put(*std::move(key), std::move(value));
    }
}

} // namespace JsonDetail

template <class T> struct JsonForm<std::vector<T>> {
    static void Write(JsonWriter& writer, const std::vector<T>& list) {
        writer.Array(list, [&](const T& element) { writer.Write(element); });
    }
    static void Read(const JsonValue& json, std::vector<T>& list) { JsonDetail::ReadList(json, list); }
};

// Observable lists and maps are filled without a word.
template <class List>
requires requires(List& list) {
    // This is what tells an observable list from an observable map: its Silent() has push_back and
    // front, while that of a map has Clear.
    list.Silent().push_back(list.Silent().front());
}
struct JsonForm<List> {
    static void Write(JsonWriter& writer, const List& list) { writer.Write(list.Items()); }
    static void Read(const JsonValue& json, List& list) { JsonDetail::ReadList(json, list.Silent()); }
};

template <class Map>
requires requires(Map& map) {
    map.Silent().Clear();
}
struct JsonForm<Map> {
    static void Write(JsonWriter& writer, const Map& map) { JsonDetail::WriteMap(writer, map); }
    // Silent() yields the container within, and the form of that container's own type does the
    // clearing and filling.
    static void Read(const JsonValue& json, Map& map) { JsonReader::Read(json, map.Silent()); }
};

template <class Key, class Value> struct JsonForm<OrderedMap<Key, Value>> {
    static void Write(JsonWriter& writer, const OrderedMap<Key, Value>& map) {
        JsonDetail::WriteMap(writer, map);
    }
    static void Read(const JsonValue& json, OrderedMap<Key, Value>& map) {
        map.Clear();
        // Entries are set in the order of the file.
        JsonDetail::ReadMap<Key, Value>(json, [&](Key key, Value value) { map.Set(key, std::move(value)); });
    }
};

template <class Key, class Value> struct JsonForm<std::map<Key, Value>> {
    static void Write(JsonWriter& writer, const std::map<Key, Value>& map) {
        JsonDetail::WriteMap(writer, map);
    }
    static void Read(const JsonValue& json, std::map<Key, Value>& map) {
        map.clear();
        // When two texts read as the same key, such as an enumeration's name and its number, the
        // later entry wins.
        JsonDetail::ReadMap<Key, Value>(
            json, [&](Key key, Value value) { map[std::move(key)] = std::move(value); });
    }
};

// The writing half for whatever may be empty: the value itself, or null. Reading differs by how
// the object is made, so each form below brings its own Read.
template <class Pointer> struct JsonPointerForm {
    static void Write(JsonWriter& writer, const Pointer& value) {
        if (value)
            writer.Write(*value);
        else
            writer.Null();
    }
};

template <class T> struct JsonForm<std::optional<T>> : JsonPointerForm<std::optional<T>> {
    static void Read(const JsonValue& json, std::optional<T>& value) {
        // emplace drops what was held and starts from a fresh value, so nothing of the old one
        // shows through where the file is silent.
        JsonReader::Read(json, value.emplace());
    }
};
// Pointers to kinds told apart by a code word specialise JsonForm themselves.
template <class T> struct JsonForm<std::shared_ptr<T>> : JsonPointerForm<std::shared_ptr<T>> {
    static void Read(const JsonValue& json, std::shared_ptr<T>& value) {
        // A new object is made each time. Others who share the former one keep it unchanged.
        value = std::make_shared<T>();
        JsonReader::Read(json, *value);
    }
};
template <class T> struct JsonForm<std::unique_ptr<T>> : JsonPointerForm<std::unique_ptr<T>> {
    static void Read(const JsonValue& json, std::unique_ptr<T>& value) {
        value = std::make_unique<T>();
        JsonReader::Read(json, *value);
    }
};

template <class T> struct JsonForm<Matrix<T>> {
    // The outer array runs over x and the inner ones over y: a matrix 2 wide and 3 high becomes
    // two arrays of three cells.
    static void Write(JsonWriter& writer, const Matrix<T>& matrix) {
        if (matrix.IsEmpty()) return writer.Null();
        // Array walks over a container, so the column numbers are put into one.
        std::vector<int> columns(std::size_t(matrix.Width()));
        for (int x = 0; x < matrix.Width(); ++x)
            columns[std::size_t(x)] = x;
        writer.Array(columns, [&](int x) {
            writer.Array(matrix.Column(x), [&](const T& cell) { writer.Write(cell); });
        });
    }
    static void Read(const JsonValue& json, Matrix<T>& matrix);
};

template <class T> void JsonForm<Matrix<T>>::Read(const JsonValue& json, Matrix<T>& matrix) {
    const auto& columns = json.List();
    // The first column sets the height for all. Without the test for zero width there would be no
    // columns[0] to ask.
    const int width = int(columns.size()), height = width == 0 ? 0 : int(columns[0].List().size());
    matrix = Matrix<T>(width, height);
    for (int x = 0; x < width; ++x) {
        const auto& column = columns[std::size_t(x)].List();
        // Has to be checked before the cells are read: a shorter column would be read past its
        // end, and a longer one would lose cells unnoticed.
        if (int(column.size()) != height) throw std::runtime_error("columns of unlike length");
        // A null cell keeps what the new matrix holds there.
        for (int y = 0; y < height; ++y)
            if (const JsonValue& cell = column[std::size_t(y)]; !cell.IsNull())
                JsonReader::Read(cell, matrix.At(x, y));
    }
}

// Dates: ISO 8601 in UTC, "2026-05-01T10:30:00.5Z". The earliest date stands for "never".
struct UtcDate {
    std::int64_t unixMilliseconds = Earliest;
    // Midnight of 1 January of year 1, which is 719162 days before 1970. A date that was never set
    // has this value and is written as "0001-01-01T00:00:00".
    static constexpr std::int64_t Earliest = -62135596800000;

    constexpr UtcDate() = default;
    // Conversion is implicit both ways, so a date can be handed to code that works with
    // ServerTime. Neither direction changes the milliseconds.
    constexpr UtcDate(ServerTime time)
        : unixMilliseconds(time.unixMilliseconds) {}
    constexpr operator ServerTime() const { return {unixMilliseconds}; }
    bool operator==(const UtcDate&) const = default;
};
// A date that is written with its distance from UTC, which is none: "2026-05-01T10:30:00+00:00".
struct OffsetDate : UtcDate {
    using UtcDate::UtcDate;
};
std::string ToIso8601(UtcDate date);
// The overload is chosen by the static type: an OffsetDate passed on as a UtcDate would be written
// with "Z".
std::string ToIso8601(OffsetDate date);
Result<UtcDate> ParseIso8601(std::string_view text);

template <class Date>
requires std::is_base_of_v<UtcDate, Date>
struct JsonForm<Date> {
    static void Write(JsonWriter& writer, const Date& date) { writer.String(ToIso8601(date)); }
    // Either written form is accepted for either type. A text that is no date throws, which
    // FromJson turns into a Failure.
    static void Read(const JsonValue& json, Date& date) {
        const auto parsed = ParseIso8601(json.Text());
        if (!parsed) throw std::runtime_error(parsed.Reason());
        // Only the milliseconds are taken over, since the parser gives a UtcDate and Date may be
        // derived from it.
        date.unixMilliseconds = parsed->unixMilliseconds;
    }
};

} // namespace Purrfold
