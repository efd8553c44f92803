// Loads that a change of location waits for.
#pragma once

#include "framework/observe/Property.h"

#include <memory>

namespace Purrfold {

class IProgressive {
public:
    virtual ~IProgressive() = default;
    virtual float Weight() const = 0;                   // its share among all loads
    virtual const Property<float>& Percent() const = 0; // 0 to 1; at 1 it is over, loaded or not
};

// Sums up the loads that report to it; the application binds one.
class IProgressManager {
public:
    virtual ~IProgressManager() = default;
    virtual void AddProgressive(std::shared_ptr<const IProgressive> progressive) = 0;
    virtual const Property<float>& Progress() const = 0;
    virtual void Reset() = 0;
};

} // namespace Purrfold
