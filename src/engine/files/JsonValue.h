// What a JSON text says. Members stand in the order of the text, and no number is ever wrapped around.
#pragma once

#include "engine/base/Result.h"

#include <cstdint>
#include <limits>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Purrfold {

class JsonValue {
public:
    struct Member;

    static Result<JsonValue> Parse(std::string_view text); // the reason says where the text breaks

    JsonValue() = default; // null
    JsonValue(std::vector<JsonValue> list);
    JsonValue(std::vector<Member> members);
    template <class Plain>
    requires(!std::is_base_of_v<JsonValue, Plain>) JsonValue(Plain value)
        : _value(std::move(value)) {}

    bool IsNull() const { return _value.index() == 0; }
    bool IsObject() const { return std::holds_alternative<std::vector<Member>>(_value); }
    bool IsList() const { return std::holds_alternative<std::vector<JsonValue>>(_value); }
    bool IsText() const { return std::holds_alternative<std::string>(_value); }

    // These throw when the value is of another kind.
    bool Bool() const;
    double Number() const;
    const std::string& Text() const;
    const std::vector<JsonValue>& List() const;
    const std::vector<Member>& Members() const;
    std::int64_t Integer(std::int64_t lowest, std::int64_t highest) const; // the nearest that fits
    template <class Whole> Whole Integer() const {
        using Limits = std::numeric_limits<Whole>;
        static_assert(sizeof(Whole) < 8 || std::is_signed_v<Whole>);
        return Whole(Integer(Limits::min(), Limits::max()));
    }

    // A null counts as absent.
    const JsonValue* Find(std::string_view name) const;

private:
    std::variant<std::monostate, bool, std::int64_t, double, std::string, std::vector<JsonValue>,
                 std::vector<Member>>
        _value;
};

struct JsonValue::Member {
    std::string name;
    JsonValue value;
};

} // namespace Purrfold
