/*
 * Turns a save in the older form, a graph of objects that refer to each other by number, into
 * today's player or board state. ObjectGraph reads the file and resolves the references;
 * OlderBoard walks the graph and registers each cat and item once, with the address of its JSON
 * object as its identity. TryImport turns a failure in either step into a logged text, which the
 * two import functions report. The files themselves are only read.
 */
#include "state/save/OlderSaves.h"

#include "engine/files/SafeFile.h"
#include "state/board/LevelJState.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/Json.h"
#include "state/save/SaveFile.h"

#include <functional>

namespace Purrfold {

namespace {

// The map points into _root, so a graph must stay where it was built: a copy would still point
// into the first one.
class ObjectGraph {
public:
    // Without a root when there is no such file, or it can't be read.
    explicit ObjectGraph(const std::string& name) {
        // SaveFile refuses a name that isn't plain by throwing. The stem takes off its ".json", so
        // "player" leads to "player.dat".
        const SafeFile file(GetSaveFolder() / (SaveFile(name).Path().stem().string() + ".dat"));
        if (!file.Exists()) return;
        const auto bytes = file.Read();
        auto parsed = bytes ? Service<OlderSaveReader>().Read(*bytes) : Failure{bytes.Reason()};
        if (!parsed || !parsed->IsObject()) {
            _fault = "Can't load: " + name + ".dat: " + (parsed ? "no object" : parsed.Reason());
            return;
        }
        // First the move, then the numbering: the addresses are those of objects inside _root.
        _root = std::move(*parsed);
        Number(_root);
    }
    explicit operator bool() const { return _root.IsObject(); }
    const JsonValue& Root() const { return _root; }
    const std::string& Fault() const { return _fault; } // of a file that is there

    // The object itself, wherever it is written; nothing for a null.
    const JsonValue* Object(const JsonValue* place) const {
        if (!place || !place->IsObject()) return nullptr;
        const JsonValue* reference = place->Find("$ref");
        if (!reference) return place;
        // A reference to a number that no object has counts as a null.
        const auto found = _byNumber.find(reference->Integer<int>());
        return found == _byNumber.end() ? nullptr : found->second;
    }
    std::vector<const JsonValue*> Objects(const JsonValue* holder, const char* list) const {
        std::vector<const JsonValue*> objects;
        const JsonValue* found = holder->Find(list);
        if (!found) return objects;
        for (const JsonValue& place : found->List())
            if (const JsonValue* object = Object(&place)) objects.push_back(object);
        return objects;
    }

private:
    // Goes through the whole tree before any reference is looked up, so a "$ref" may stand before
    // the object it means.
    void Number(const JsonValue& value) {
        if (value.IsList()) std::ranges::for_each(value.List(), [this](auto& one) { Number(one); });
        if (!value.IsObject()) return;
        if (const JsonValue* number = value.Find("$id")) _byNumber[number->Integer<int>()] = &value;
        for (const auto& [name, member] : value.Members())
            Number(member);
    }

    JsonValue _root;
    std::string _fault;
    std::map<int, const JsonValue*> _byNumber;
};

template <class State> std::shared_ptr<State> Make(const JsonValue& json) {
    auto state = std::make_shared<State>();
    JsonReader::Read(json, *state);
    return state;
}

bool Says(const JsonValue& object, const char* name) {
    const JsonValue* member = object.Find(name);
    return member && member->Bool();
}

// Once all belonged to the cell that it stood on; now the board knows its things, and all else points at
// them.
class OlderBoard {
public:
    explicit OlderBoard(const ObjectGraph& graph)
        : _graph(graph) {}

    // Can be called once, since it gives the board away. Cats and ForgottenItems are held back
    // because they need registering; FieldMatrix is read with the rest, before ReadItems puts
    // items into its cells. ForgottenItems come last, as they are looked up among the items that
    // ReadItems found, and one that lies on no cell is dropped.
    std::unique_ptr<LevelJState> Read() {
        std::vector<JsonValue::Member> same;
        for (const auto& member : _graph.Root().Members())
            if (member.name != "Cats" && member.name != "ForgottenItems") same.push_back(member);
        JsonReader::Read(JsonValue(std::move(same)), *_board);
        _board->EverInitialized = true;
        for (const JsonValue* cat : _graph.Objects(&_graph.Root(), "Cats"))
            Register(*cat);
        ReadItems();
        for (const JsonValue* item : _graph.Objects(&_graph.Root(), "ForgottenItems"))
            if (const auto known = _items.find(item); known != _items.end())
                _board->ForgottenItems.push_back(known->second);
        return std::move(_board);
    }

private:
    // A cat may be listed by the board and again by a house. The first call makes its state, the
    // later ones find it by the address of its JSON object.
    std::shared_ptr<CatState> Register(const JsonValue& json) {
        auto& cat = _cats[&json];
        if (!cat) StateFactory::RegisterState(cat = Make<CatState>(json), _board->Cats);
        return cat;
    }

    void ReadItems() {
        const JsonValue* matrix = _graph.Root().Find("FieldMatrix");
        if (!matrix) return;
        const auto& columns = matrix->List();
        // The file lists columns, each with its cells by y. The walk goes row by row, so an item
        // that covers several cells is registered at the first of them in its lowest y.
        for (int y = 0; y < _board->FieldMatrix.Height(); ++y)
            for (int x = 0; x < _board->FieldMatrix.Width(); ++x)
                if (const JsonValue* cell = _graph.Object(&columns[std::size_t(x)].List()[std::size_t(y)]))
                    ReadItem(*cell, _board->FieldMatrix.At(x, y));
    }

    void ReadItem(const JsonValue& json, FieldState& cell) {
        const JsonValue *item = _graph.Object(json.Find("Item")), *status = json.Find("Status");
        const JsonValue* name = item ? item->Find("Name") : nullptr;
        const bool isAlive = status && HasAll(FieldStatus(status->Integer<int>()), FieldStatus::ALIVE);
        // A cell that isn't both alive and changed, or whose item has no name, gets no item.
        if (!isAlive || !Says(json, "Changed") || !name || name->Text().empty()) return;
        if (const auto known = _items.find(item); known != _items.end()) { // it covers several cells
            cell.SetItem(_board->Items.At(known->second));
            return;
        }
        const auto state = Make<ItemState>(*item);
        _items[item] = StateFactory::RegisterState(state, _board->Items);
        cell.SetItem(state);
        if (const JsonValue* house = _graph.Object(item->Find("CatHouse"))) ReadHouse(*house, *state);
    }

    void ReadHouse(const JsonValue& json, ItemState& item) {
        const auto house = Make<CatHouseState>(json);
        // Registered before the cats are tied to it, because they keep its ID.
        StateFactory::RegisterState(house, _board->CatHouses);
        item.SetCatHouse(house);
        for (const char* list : {"Cats", "IdleCats"})
            for (const JsonValue* cat : _graph.Objects(&json, list))
                Register(*cat)->SetCatHouseID(house->ID);
    }

    const ObjectGraph& _graph;
    std::unique_ptr<LevelJState> _board = std::make_unique<LevelJState>();
    std::map<const JsonValue*, std::shared_ptr<CatState>> _cats;
    std::map<const JsonValue*, std::int64_t> _items;
};

// A level that was left in the middle.
bool IsOlderBoardInPlay(const std::string& name) {
    // No file means not in play; a file that lacks both marks counts as in play, since Says takes
    // a missing member for false.
    const ObjectGraph board("level_" + name);
    return board && !Says(board.Root(), "IsFailed") && !Says(board.Root(), "IsFinished");
}

// Why nothing came of it, also in the log; empty when all is well or there is no file.
std::string TryImport(const ObjectGraph& graph, const std::function<void()>& import) {
    std::string fault = graph.Fault();
    try {
        if (graph) import();
    } catch (const std::exception& error) {
        fault = std::string("[OlderSaves] ") + error.what();
    }
    if (!fault.empty()) LogError(fault);
    return fault;
}

} // namespace

std::unique_ptr<PlayerJState> ImportOlderPlayer() {
    const ObjectGraph graph("player");
    auto player = std::make_unique<PlayerJState>();
    const std::string fault = TryImport(graph, [&] { JsonReader::Read(graph.Root(), *player); });
    if (!fault.empty()) Service<IGameLogging>().OnErrorPlayerLoad(fault, "");
    if (!graph || !fault.empty()) return nullptr;
    // The name is checked first, because SaveFile would throw for a bad one and nothing here
    // catches it.
    for (const auto& level : player->Levels)
        if (IsPlainFileName(level->Name) && IsOlderBoardInPlay(level->Name))
            level->Status = LevelProgressStatus::ACTIVE;
    LogInfo("[OlderSaves] the player of an earlier version was taken over");
    return player;
}

std::unique_ptr<LevelJState> ImportOlderBoard(const std::string& name) {
    const ObjectGraph graph("level_" + name);
    std::unique_ptr<LevelJState> board;
    // An exception inside Read comes before the assignment, so a half-read board is never
    // returned.
    const std::string fault = TryImport(graph, [&] { board = OlderBoard(graph).Read(); });
    if (!fault.empty()) Service<IGameLogging>().OnErrorLevelLoad(fault, "");
    if (board) LogInfo("[OlderSaves] " + name + " of an earlier version was taken over");
    return board;
}

} // namespace Purrfold
