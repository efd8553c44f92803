// Named counters: the player, each board and each event have a list of them.
#pragma once

#include "framework/observe/EntityDictionary.h"

#include <cstdint>
#include <string>

namespace Purrfold {

struct CommonCounter {
    CommonCounter() = default;
    CommonCounter(std::string name, int count);

    std::string Name;
    int Count = 0;
    std::int64_t CreateTimestamp = 0; // server seconds

    template <class Archive> void Fields(Archive& a) {
        a("Name", Name);
        a("Count", Count);
        a("CreateTimestamp", CreateTimestamp);
    }
};

class CounterList : public EntityDictionary<std::string, CommonCounter> {
public:
    Signal<const CommonCounter&> ValueChangedEvent;

    const CommonCounter& Get(const std::string& name); // made with 0 when it is new
    void Increment(const std::string& name, int count = 1) { SetValue(name, Get(name).Count + count); }
    void SetValue(const std::string& name, int count);
    int GetCounterValue(const std::string& name) const; // 0 when there is none
};

struct ICounterContainer {
    CounterList Counters;
};

} // namespace Purrfold
