/*
 * Fills `ConstantsSettings` from a table of keys and values, where each known key brings its own
 * `toSettings` to write its field.
 */
#include "data/settings/ConstantsProvider.h"

#include "data/catalogue/KnownConstants.h"
#include "data/catalogue/RecordReader.h"

namespace Purrfold {

void CSVResourceConstantsProvider::Load() {
    // Back to the defaults, which stay for keys that the table lacks.
    _constants = {};
    ReadTable("constants", [this](const RecordReader& row) {
        const std::string key = row.Text(0);
        // Rows without a value are skipped before the key is looked up, so their key may be
        // unknown.
        if (key.empty() || row.Text(1).empty()) return;
        const KnownConstant* constant = FindConstant(key);
        if (!constant) throw std::invalid_argument("there is no constant \"" + key + "\"");
        constant->toSettings(_constants, row);
    });
}

} // namespace Purrfold
