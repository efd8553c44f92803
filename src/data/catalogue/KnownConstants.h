// The keys that "Data\constants" may hold. Its two readers keep the values in records of their own.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

class RecordReader;
struct ConstantsData;
struct ConstantsSettings;

struct KnownConstant {
    // Of one function that suits both.
    template <class Set>
    KnownConstant(Set set)
        : toCatalogue(set)
        , toSettings(set) {}

    void (*toCatalogue)(ConstantsData&, const RecordReader&);
    void (*toSettings)(ConstantsSettings&, const RecordReader&);
};

std::vector<std::string> ConstantNames();
// None for a key that nobody knows.
const KnownConstant* FindConstant(std::string_view key);

} // namespace Purrfold
