// The named rewards, `Data\rewards`, and the pools they draw from, `Data\multi_stuff`.
#pragma once

#include "data/formats/RewardData.h"
#include "data/tables/CatalogueLoader.h"
#include "data/tables/RawTableLoader.h"

namespace Purrfold {

class RewardLoader final : public CatalogueLoader<RewardLoader>, public RawTableLoader<RewardData> {
public:
    RewardLoader();

protected:
    std::optional<RewardData> Read(const std::string& name, const TableRow& row) const override;
};

// The reward that another table names; none, with a log line, when there is no such reward.
const RewardData* RewardNamed(const std::string& name);

class MultiStuffLoader final : public CatalogueLoader<MultiStuffLoader>,
                               public RawTableLoader<MultiStuffData> {
public:
    MultiStuffLoader();

protected:
    std::optional<MultiStuffData> Read(const std::string& name, const TableRow& row) const override;
};

} // namespace Purrfold
