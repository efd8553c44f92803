/*
 * Holds a whole table in memory and cuts it up once, in the constructor. _cells lists the cells of
 * all records one after another as views into _text, and _rows tells where each record's cells
 * begin, how many there are and on which line it starts. Row and both ForEach methods only slice
 * these lists, so _text must stay as it is once the cells are cut.
 */
#include "data/tables/CsvTable.h"

#include "data/DataReport.h"
#include "data/tables/FileLoader.h"
#include "engine/base/Log.h"

namespace Purrfold {

namespace {

// Cuts a text into cells. Quoted cells lose their quotes in place, so no cell needs memory of its own.
class CsvScanner {
public:
    CsvScanner(char* begin, char* end)
        : _at(begin)
        , _end(end) {}

    int Line() const { return _line; }
    // Moves to the next line that is not empty; false at the end.
    bool NextRecord() {
        // An empty line is no record but still counts as a line. A line with a lone comma is a
        // record of two empty cells.
        while (_at != _end && IsLineBreak(*_at))
            SkipLineBreak();
        return _at != _end;
    }
    // Reads a cell; false when it was the record's last.
    bool ReadCell(std::string_view& cell) {
        // The writing place never overtakes the reading place, so only letters already read are
        // overwritten. The cell "a""b"c comes out as a"bc: what follows the closing quote is added
        // up to the next comma or line break.
        char* const begin = _at;
        char* out = begin;
        if (_at != _end && *_at == '"') out = ReadQuoted();
        for (; _at != _end && *_at != ',' && !IsLineBreak(*_at); ++_at)
            *out++ = *_at;
        cell = {begin, out};
        // A comma promises another cell even when nothing follows, so "a," gives two cells.
        if (_at != _end && *_at == ',') {
            ++_at;
            return true;
        }
        if (_at != _end) SkipLineBreak();
        return false;
    }

private:
    static bool IsLineBreak(char letter) { return letter == '\n' || letter == '\r'; }
    void SkipLineBreak() {
        // \r\n is one line break; counting it as two would spoil the line numbers in error
        // messages.
        if (*_at == '\r' && _at + 1 != _end && _at[1] == '\n') ++_at;
        ++_at;
        ++_line;
    }
    char* ReadQuoted() {
        char* out = _at++;
        for (; _at != _end; ++_at) {
            if (*_at == '"') {
                // A quote ends the cell unless another follows; of such a pair the first is passed
                // over and the second written.
                if (_at + 1 == _end || _at[1] != '"') {
                    ++_at;
                    return out;
                }
                ++_at;
            } else if (*_at == '\n') {
                ++_line;
            }
            *out++ = *_at;
        }
        throw std::runtime_error("a quoted cell never ends");
    }

    char* _at;
    char* _end;
    int _line = 1;
};

} // namespace

CsvTable CsvTable::Load(std::string_view name, HeaderRow header) {
    return CsvTable(name, FileLoader::Load(name), header);
}

CsvTable::CsvTable(std::string_view name, std::string_view text, HeaderRow header)
    : _name(std::make_unique<TableName>(TableName{TableName::FileOf(name), {}}))
    , _text(text.begin(), text.end()) {
    CsvScanner scanner(_text.data(), _text.data() + _text.size());
    while (scanner.NextRecord()) {
        // The line is noted before the cells are read, so a record with line breaks inside quotes
        // is placed by its first line.
        RowPlace row{_cells.size(), 0, scanner.Line()};
        try {
            std::string_view cell;
            bool isMore = true;
            while (isMore) {
                isMore = scanner.ReadCell(cell);
                _cells.push_back(cell);
            }
        } catch (const std::exception& error) {
            throw DataError(TableRow(*_name, row.line, {}).Placed(error.what()));
        }
        row.cellCount = _cells.size() - row.firstCell;
        _rows.push_back(row);
    }
    // The names are copied and only the row's entry is erased. Its cells stay in _cells, since the
    // later rows' firstCell counts them too; index 0 is now the first row of data.
    if (header == HeaderRow::Skip && !_rows.empty()) {
        for (std::size_t i = 0; i < _rows[0].cellCount; ++i)
            _name->header.emplace_back(*_cells[i]);
        _rows.erase(_rows.begin());
    }
}

TableRow CsvTable::Row(std::size_t index) const {
    const RowPlace& row = _rows.at(index);
    return {*_name, row.line, std::span(_cells).subspan(row.firstCell, row.cellCount)};
}

// An exception from a row ends the walk, and the rows after it are not read.
void CsvTable::ForEach(const std::function<void(const TableRow&)>& read) const {
    for (std::size_t i = 0; i < _rows.size(); ++i)
        ReadRow(Row(i), read);
}

// Each row has a Guard of its own, so that a failure is handled for that row and not for the walk
// as a whole.
void CsvTable::ForEachGuarded(const std::function<void(const TableRow&)>& read) const {
    for (std::size_t i = 0; i < _rows.size(); ++i)
        Guard("Data", [&] { ReadRow(Row(i), read); });
}

} // namespace Purrfold
