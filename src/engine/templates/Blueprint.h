// A template as its file has it, with everything included put in place and not yet checked.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

// Where something stands: file:line.
struct SourcePlace {
    std::shared_ptr<const std::string> file;
    int line = 0;
    std::string Text() const { return (file ? *file : std::string("?")) + ":" + std::to_string(line); }
};

struct Blueprint {
    struct Value {
        std::string name, text;
        SourcePlace place;
    };
    struct Part { // a component
        std::string kind;
        SourcePlace place;
        std::vector<Value> values;
        void Set(const Value& value);
    };

    std::string name;
    SourcePlace place;
    std::vector<Value> attributes; // active, tag, position, rotation, scale
    std::vector<Part> parts;
    std::vector<Blueprint> children;
    bool isSlot = false;   // content of that name goes in front of it; it makes no object itself
    bool isBroken = false; // shows a placeholder

    void Set(const Value& attribute);
    Part& PartOf(const std::string& kind, const SourcePlace& where);
    Blueprint* Child(std::string_view path);
    // The slot of this name, with the one whose child it is.
    std::pair<Blueprint*, std::size_t> FindSlot(std::string_view slot);
};

} // namespace Purrfold
