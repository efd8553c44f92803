// Where faults of the tables are gathered, each with its file, row and cell.
//
// In play a fault is logged and the game goes on, or the table ends (see CsvTable). While the tables are
// being checked, reading goes on behind a bad row, and every name that a cell mentions is noted and looked up
// at the end.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

class TableRow;

// What a name in a cell may stand for.
enum class NameKind {
    Item,
    Cat,
    Enemy,
    Reward,
    RewardChooser,
    MultiStuff,
    Goods,
    Booster,
    Choice,
    Preset,
    SpecialOffer,
    OfferGroup,
    OffersShowcase,
    TimedChest,
    Level,
    LevelItem,
    Event,
    Season,
    Quest,
    Condition,
    Text,
    Sprite,
    Aviary,
    Template,
    Unit,        // an item, or a cat or enemy with its prefix
    MergeResult, // an item, cat or reward
    ItemOrReward,
    Tag,
    CollectionType,
    ShopItem,
    ShopItemData, // an item, cat or good
};
std::string_view ToString(NameKind kind);

// An error that already tells its place: `items.csv:14: "x" is not a whole number (Width)`.
class DataError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

class DataReport {
public:
    void StartChecking() { _isChecking = true; }
    bool IsChecking() const { return _isChecking; }

    // Takes down a fault at the cell that is being read.
    void Add(std::string_view reason);
    void AddPlaced(std::string fault);
    const std::vector<std::string>& Faults() const { return _faults; }

    // Notes, while checking, that the cell being read needs this name to exist. `what` is how the fault calls
    // it, such as "merge result"; the kind's own word when empty.
    void Expect(NameKind kind, std::string_view name, std::string_view what = {});
    using Exists = std::function<bool(const std::string& name)>;
    // Looks up what was expected of a kind; each name that does not exist becomes a fault. Lookups may read
    // further records, which expect further names: ask until HasExpected is false.
    void Resolve(NameKind kind, const Exists& exists);
    bool HasExpected() const { return !_expected.empty(); }

    // Everything that was expected, and the record that named it.
    struct Mention {
        std::string table, record; // "items.csv", "yarn_1"
        NameKind kind{};
        std::string name;
    };
    const std::vector<Mention>& Mentions() const { return _mentions; }

    // The reason with the place of the cell that is being read, if any.
    std::string Placed(std::string_view reason) const;

    // For as long as it lives, the row is the one being read.
    class Reading {
    public:
        explicit Reading(const TableRow& row);
        ~Reading();
        Reading(const Reading&) = delete;
        Reading& operator=(const Reading&) = delete;

    private:
        DataReport& _report;
        const TableRow* _outer;
    };

private:
    struct Expected {
        std::string name, fault;
    };
    bool _isChecking = false;
    const TableRow* _row = nullptr;
    std::vector<std::string> _faults;
    std::set<std::string> _known; // a fault is told once
    std::map<NameKind, std::vector<Expected>> _expected;
    std::vector<Mention> _mentions;
};

// A fault that the game can live with: logged with its place, or taken down while the tables are being
// checked.
void ReportFault(std::string_view reason);
// Shorthand for the report's Expect.
void ExpectName(NameKind kind, std::string_view name, std::string_view what = {});

} // namespace Purrfold
