// Reads the template files of a folder and puts together what they include.
//
// A file holds one template, named after the file, or several inside <templates>, each with a name of its
// own:
//
//     <object name="Card" active="no">            components and children inside, in any order
//         <Image sprite="ui_panel"/>              a component with its settings
//         <object name="Title"> ... </object>
//         <include template="Common/Button" name="Ok">
//             <Area position="0 -80"/>            more settings for the included root, or another component
//             <at path="Text"> <Label text="OK"/> </at>
//             <fill slot="Icon"> <object> ... </object> </fill>
//         </include>
//         <slot name="Content"/>                  where others that include this one put what they fill in
//     </object>
//
// Objects placed directly in an include go to the slot "Content", or to the root's end if there is none.
#pragma once

#include "engine/templates/Blueprint.h"

#include <unordered_map>
#include <unordered_set>

namespace pugi {
class xml_node;
}

namespace Purrfold {

class TemplateFiles {
public:
    // "Common/Button"; nullptr when there is none. Faults are logged, each with its place.
    const Blueprint* Find(const std::string& name);
    // All names that a folder holds.
    std::vector<std::string> NamesIn(const std::string& folder);

private:
    struct File {
        std::shared_ptr<const std::string> name;
        std::vector<std::size_t> lineEnds;
        SourcePlace PlaceOf(const pugi::xml_node& node) const;
    };

    void ReadFolder(const std::string& folder);
    void ReadFile(const std::string& path, const std::string& shownAs, const std::string& folder,
                  const std::string& stem);
    Blueprint ReadObject(const File& file, const pugi::xml_node& node);
    Blueprint ReadInclude(const File& file, const pugi::xml_node& node);
    void ReadContent(const File& file, const pugi::xml_node& node, Blueprint& into, std::string_view slot);
    void AddChild(Blueprint child, Blueprint& into, std::string_view slot);

    struct Waiting {
        std::shared_ptr<const void> document;
        File file;
        const void* node;
    };
    std::unordered_map<std::string, Waiting> _unread; // parsed, but not put together yet
    std::unordered_map<std::string, Blueprint> _known;
    std::unordered_set<std::string> _folders, _beingRead;
};

} // namespace Purrfold
