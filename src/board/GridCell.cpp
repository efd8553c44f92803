/*
 * Reads the text of one grid cell into terrain, ground and contents. ParseGridCell splits the text
 * and lets ReadSetup turn the flags into a status; Flags remembers a missing number on the way, so
 * that the reading runs through and the fault is reported at the end.
 */
#include "board/GridCell.h"

#include "data/formats/Cell.h"

namespace Purrfold {

namespace {

class Flags {
public:
    explicit Flags(std::string_view text)
        : _text(text) {}

    bool Has(char letter) const { return _text.find(letter) != _text.npos; }
    int NumberOf(char letter) {
        // A missing letter is no fault and counts as 0; a letter without its number is one.
        if (!Has(letter)) return 0;
        const auto number = FlagNumber(_text, letter);
        if (!number) _fault = std::string("no number behind \"") + letter + "\"";
        return number.value_or(0);
    }
    const std::string& Fault() const { return _fault; }

private:
    std::string_view _text;
    std::string _fault;
};

FieldSetup ReadSetup(Flags& flags) {
    FieldSetup setup;
    // Alive unless told otherwise, so the letter a is never looked up. Dead flags take ALIVE away,
    // while blocks and clouds add to it: "ac12" is alive and under a cloud.
    FieldStatus status = FieldStatus::ALIVE;
    const auto add = [&](FieldStatus flag) { status = status | flag; };
    if (flags.Has('d')) {
        status = Without(status, FieldStatus::ALIVE);
        add(FieldStatus::DEAD);
        setup.DeadCount = setup.DeadMax = flags.NumberOf('d');
    }
    if (flags.Has('s')) {
        status = Without(status, FieldStatus::ALIVE);
        add(FieldStatus::SUPER_DEAD);
    }
    if (flags.Has('b')) {
        add(FieldStatus::BLOCKED);
        setup.Blocked = true;
    }
    if (flags.Has('c') || flags.Has('g') || flags.Has('l')) add(FieldStatus::CLOUD);
    setup.CloudPower = flags.NumberOf('c');
    setup.Preset = flags.NumberOf('g');
    setup.KeyCloudGroup = flags.NumberOf('l');
    setup.Status = status;
    return setup;
}

} // namespace

Result<std::optional<GridCell>> ParseGridCell(std::string_view text) {
    const auto parts = Split(text, '-');
    // No failure: text without flags means that there is no cell.
    if (IsNothing(text) || parts.size() < 2 || parts[1].empty()) return std::optional<GridCell>();

    GridCell cell;
    cell.Terrain = parts[0];
    Flags flags(parts[1]);
    cell.Setup = ReadSetup(flags);
    // With k the third part is the key, and the cell gets neither item nor amount.
    if (parts.size() > 2 && flags.Has('k')) {
        cell.KeyItem = parts[2];
        cell.KeyGroup = flags.NumberOf('k');
    } else if (parts.size() > 2) {
        cell.Item = parts[2];
        if (parts.size() > 3 && !parts[3].empty()) {
            const auto amount = LeadingNumber(parts[3]);
            if (!amount) return Failure{"\"" + std::string(parts[3]) + "\" is no amount"};
            cell.Amount = *amount;
        }
    }
    // Asked only now, as the number behind k is read through the same flags.
    if (!flags.Fault().empty()) return Failure{flags.Fault()};
    return std::optional(std::move(cell));
}

} // namespace Purrfold
