// Records by name, in the order in which the names came. Records never move, so pointers to them stay good
// for the map's life, also when a later record of the same name takes an earlier one's place.
#pragma once

#include "engine/base/NameHash.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Purrfold {

template <class Data> class NameMap {
public:
    Data* Find(std::string_view name) const {
        const auto place = _places.find(name);
        return place == _places.end() ? nullptr : _inOrder[place->second];
    }
    bool Contains(std::string_view name) const { return _places.contains(name); }
    Data& Set(std::string_view name, std::unique_ptr<Data> data) {
        Data& record = *_owned.emplace_back(std::move(data));
        const auto [place, isNew] = _places.try_emplace(std::string(name), _inOrder.size());
        if (isNew) {
            _inOrder.push_back(&record);
        } else {
            _inOrder[place->second] = &record;
        }
        return record;
    }
    Data& Set(std::string_view name, Data data) requires std::is_move_constructible_v<Data> {
        return Set(name, std::make_unique<Data>(std::move(data)));
    }
    const std::vector<Data*>& InOrder() const { return _inOrder; }
    std::size_t Size() const { return _inOrder.size(); }

private:
    std::vector<std::unique_ptr<Data>> _owned;
    std::vector<Data*> _inOrder;
    std::unordered_map<std::string, std::size_t, NameHash, std::equal_to<>> _places;
};

} // namespace Purrfold
