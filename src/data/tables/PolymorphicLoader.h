// Makes one of several kinds by its code word, out of one explicit table:
//
//   static const PolymorphicLoader<QuestAim, const TableRow&> aims{{"merge", MergeAim::Load}, ...};
#pragma once

#include <initializer_list>
#include <memory>
#include <string_view>
#include <unordered_map>

namespace Purrfold {

template <class Base, class... Arguments> class PolymorphicLoader {
public:
    using Make = std::unique_ptr<Base> (*)(Arguments...);

    PolymorphicLoader(std::initializer_list<std::pair<const std::string_view, Make>> kinds)
        : _kinds(kinds) {}

    // None for a code that no kind has.
    std::unique_ptr<Base> Create(std::string_view code, Arguments... arguments) const {
        const auto kind = _kinds.find(code);
        return kind == _kinds.end() ? nullptr : kind->second(std::forward<Arguments>(arguments)...);
    }
    bool Knows(std::string_view code) const { return _kinds.contains(code); }

private:
    std::unordered_map<std::string_view, Make> _kinds;
};

} // namespace Purrfold
