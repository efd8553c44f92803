// The table of named conditions, `Data\conditions`.
#pragma once

#include "data/formats/Conditions.h"
#include "data/tables/CatalogueLoader.h"
#include "data/tables/NameMap.h"

namespace Purrfold {

class ConditionCacheData final : public ConditionCompiledData {
public:
    ConditionCacheData(std::string name, ConditionGroups conditions)
        : ConditionCompiledData(std::move(conditions))
        , Name(std::move(name)) {}

    // A condition that leads back to itself is logged and false.
    bool Check(const RewardOptions* options = nullptr) const override;

    const std::string Name;

private:
    mutable bool _isChecking = false;
};

class ConditionsLoader : public CatalogueLoader<ConditionsLoader> {
public:
    ConditionsLoader();

    const ConditionCacheData* Get(std::string_view name) const { return _cache.Find(name); }
    const std::vector<ConditionCacheData*>& GetAll() const { return _cache.InOrder(); }

private:
    NameMap<ConditionCacheData> _cache;
};

} // namespace Purrfold
