// The game's pages outside, by key: "Data\urls". A key may have variants by language, such as "news[de]".
#pragma once

#include "data/tables/NameMap.h"
#include "engine/scene/Component.h"

#include <string>
#include <string_view>

namespace Purrfold {

class UrlManager {
public:
    UrlManager();

    // Empty when there is none.
    std::string GetUrl(std::string_view key, bool localeSensitive = false) const;

private:
    NameMap<std::string> _urls;
};

// Opens the page of its key.
class UrlOpener final : public Component {
public:
    std::string manualKey; // from the layout; for when nobody gives another

    void Initialize(std::string key, bool localeSensitive);
    void OpenURL();

private:
    std::string _key;
    bool _localeSensitive = false;
};

} // namespace Purrfold
