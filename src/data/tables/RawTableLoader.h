// The catalogue's way with raw tables.
#pragma once

#include "data/DataReport.h"
#include "data/tables/NameMap.h"
#include "data/tables/RawTable.h"
#include "engine/base/Log.h"

namespace Purrfold {

// A raw table's records by name, each cut and read when it is first asked for, then kept.
template <class Data> class RawTableLoader {
public:
    virtual ~RawTableLoader() = default;

    const Data* Get(std::string_view name) const {
        if (const Data* found = _read.Find(name)) return found;
        const RawTable::Record* const* raw = _raw.Find(name);
        return raw ? ReadRecord(**raw) : nullptr;
    }
    // In table order. While checking, a bad record is taken down and left out.
    std::vector<const Data*> GetAll() const;
    std::vector<std::string> Names() const;

protected:
    // The title is logged with the number of records, unless it is empty.
    RawTableLoader(std::string_view resource, std::string_view title, std::string_view emptyNameError);

    // Nothing when the record makes no sense; it is read again at the next request.
    virtual std::optional<Data> Read(const std::string& name, const TableRow& row) const = 0;

private:
    const Data* ReadRecord(const RawTable::Record& record) const;

    RawTable _table;
    NameMap<const RawTable::Record*> _raw;
    mutable NameMap<Data> _read;
};

template <class Data>
RawTableLoader<Data>::RawTableLoader(std::string_view resource, std::string_view title,
                                     std::string_view emptyNameError)
    : _table(RawTable::Load(resource)) {
    for (const auto& record : _table.Records()) {
        if (!record.key.empty()) {
            _raw.Set(record.key, &record);
            continue;
        }
        const TableRow row(_table.Name(), record.line, {});
        const DataReport::Reading reading(row);
        ReportFault(emptyNameError);
    }
    if (!title.empty()) LogInfo(std::string(title) + "\nTotal: " + std::to_string(_raw.Size()) + "\n");
}

template <class Data> const Data* RawTableLoader<Data>::ReadRecord(const RawTable::Record& record) const {
    const auto texts = RawTable::Cut(record.text, _table.ColumnCount());
    const std::vector<Cell> cells(texts.begin(), texts.end());
    std::optional<Data> data;
    ReadRow(TableRow(_table.Name(), record.line, cells),
            [&](const TableRow& row) { data = Read(record.key, row); });
    return data ? &_read.Set(record.key, std::move(*data)) : nullptr;
}

template <class Data> std::vector<const Data*> RawTableLoader<Data>::GetAll() const {
    std::vector<const Data*> all;
    for (const auto* record : _raw.InOrder())
        all.push_back(Get((*record)->key));
    return all;
}

template <class Data> std::vector<std::string> RawTableLoader<Data>::Names() const {
    std::vector<std::string> names;
    for (const auto* record : _raw.InOrder())
        names.push_back((*record)->key);
    return names;
}

} // namespace Purrfold
