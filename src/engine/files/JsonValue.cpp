/*
 * Builds a tree of values from the events of nlohmann's JSON reader and gives typed access to it.
 * Containers that are still open stand on a stack; a finished one is taken off and put into the
 * one below, or into the root when none is left. The typed readers throw on a wrong kind, while a
 * whole number out of range is brought to the nearest bound.
 */
#include "engine/files/JsonValue.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

namespace Purrfold {

namespace {

// Nothing of ours goes deeper; a file made to exhaust the stack does.
constexpr std::size_t DeepestNesting = 100;

// Receives the reader's events; returning false stops the parse. For {"a":[1]} the object opens,
// the key adds a member "a" holding null, the list opens and takes 1, then closes into "a", and
// the object closes into `root`.
class JsonTreeBuilder final : public nlohmann::json_sax<nlohmann::json> {
public:
    JsonValue root;
    std::string fault;

    bool null() override { return Put({}); }
    bool boolean(bool value) override { return Put(value); }
    bool number_integer(std::int64_t value) override { return Put(value); }
    bool number_unsigned(std::uint64_t value) override {
        // 9223372036854775807 is the last number kept whole; the next one becomes a double, which
        // is less exact but does not turn negative.
        return value <= std::uint64_t(std::numeric_limits<std::int64_t>::max()) ? Put(std::int64_t(value))
                                                                                : Put(double(value));
    }
    bool number_float(double value, const std::string&) override { return Put(value); }
    bool string(std::string& value) override { return Put(std::move(value)); }
    bool binary(nlohmann::json::binary_t&) override { return false; }
    bool start_object(std::size_t) override { return Open(); }
    bool end_object() override {
        return Close([](Level& level) { return JsonValue(std::move(level.members)); });
    }
    bool start_array(std::size_t) override { return Open(); }
    bool end_array() override {
        return Close([](Level& level) { return JsonValue(std::move(level.list)); });
    }
    bool key(std::string& name) override {
        _open.back().members.push_back({std::move(name), {}});
        return true;
    }
    bool parse_error(std::size_t, const std::string&, const nlohmann::json::exception& error) override {
        fault = error.what();
        return false;
    }

private:
    // Serves lists and objects alike. Only an object gets keys, so a level with members is an
    // object.
    struct Level {
        std::vector<JsonValue> list;
        std::vector<JsonValue::Member> members;
    };

    bool Open() {
        // A hundred containers may be open at once; the next one ends the parse.
        if (_open.size() == DeepestNesting) {
            fault = "too many values inside each other";
            return false;
        }
        _open.emplace_back();
        return true;
    }
    template <class Make> bool Close(Make make) {
        // The value takes over the level's contents, so it must be made before the level is
        // popped.
        JsonValue value = make(_open.back());
        _open.pop_back();
        return Put(std::move(value));
    }
    bool Put(JsonValue value) {
        // In an object the key always comes before its value, so the last member is the one that
        // waits for it.
        if (_open.empty())
            root = std::move(value);
        else if (auto& [list, members] = _open.back(); !members.empty())
            members.back().value = std::move(value);
        else
            list.push_back(std::move(value));
        return true;
    }

    std::vector<Level> _open;
};

template <class Kind, class Value> const Kind& Expect(const Value& value, const char* name) {
    // The reference points into the value itself and is good only as long as that lives unchanged.
    if (const Kind* found = std::get_if<Kind>(&value)) return *found;
    throw std::runtime_error(std::string(name) + " was expected");
}

} // namespace

JsonValue::JsonValue(std::vector<JsonValue> list)
    : _value(std::move(list)) {}
JsonValue::JsonValue(std::vector<Member> members)
    : _value(std::move(members)) {}

Result<JsonValue> JsonValue::Parse(std::string_view text) {
    JsonTreeBuilder builder;
    if (!nlohmann::json::sax_parse(text, &builder)) return Failure{builder.fault};
    // `root` is a member of a local object, so without std::move the whole tree would be copied.
    return std::move(builder.root);
}

bool JsonValue::Bool() const {
    return Expect<bool>(_value, "yes or no");
}
const std::string& JsonValue::Text() const {
    return Expect<std::string>(_value, "a text");
}
const std::vector<JsonValue>& JsonValue::List() const {
    return Expect<std::vector<JsonValue>>(_value, "a list");
}
const std::vector<JsonValue::Member>& JsonValue::Members() const {
    return Expect<std::vector<Member>>(_value, "an object");
}

double JsonValue::Number() const {
    // Whole numbers are held apart from doubles, so both kinds have to be accepted here.
    if (const auto* whole = std::get_if<std::int64_t>(&_value)) return double(*whole);
    return Expect<double>(_value, "a number");
}

std::int64_t JsonValue::Integer(std::int64_t lowest, std::int64_t highest) const {
    // Integer<std::uint8_t>() gives 255 for 300 and 0 for -5.
    if (const auto* whole = std::get_if<std::int64_t>(&_value)) return std::clamp(*whole, lowest, highest);
    const double number = Number();
    // The bounds are checked before the cast, which is undefined for a double out of range.
    // Equality counts as too large because double(highest) may be rounded up: the greatest 64-bit
    // number becomes 2^63. Fractions are cut off, so 2.9 gives 2.
    if (number >= double(highest)) return highest;
    if (number <= double(lowest)) return lowest;
    return std::int64_t(number);
}

const JsonValue* JsonValue::Find(std::string_view name) const {
    const auto& members = Members();
    // A name that stands twice means its last value.
    const auto found = std::find_if(members.rbegin(), members.rend(),
                                    [&](const Member& member) { return member.name == name; });
    // The last value decides even when it is null: an earlier one of the same name is not used
    // instead.
    return found == members.rend() || found->value.IsNull() ? nullptr : &found->value;
}

} // namespace Purrfold
