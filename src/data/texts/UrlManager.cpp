/*
 * Keeps a table of page addresses by key and opens them on request. The table is read once, in the
 * constructor of UrlManager. UrlOpener asks it for the address of its key and hands that to the
 * device; a missing address or a failed opening ends in the log.
 */
#include "data/texts/UrlManager.h"

#include "data/catalogue/RecordReader.h"
#include "data/texts/TranslateManager.h"
#include "engine/device/Device.h"

namespace Purrfold {

UrlManager::UrlManager() {
    ReadTable("urls", [this](const RecordReader& row) {
        const std::string key = row.String(0);
        if (_urls.Contains(key)) NoteFault("page \"" + key + "\" stands here twice");
        _urls.Set(key, row.String(1));
    });
}

std::string UrlManager::GetUrl(std::string_view key, bool localeSensitive) const {
    if (localeSensitive) {
        const std::string_view code = Service<ITranslateManager>().GetCurrentCulture().Code;
        // For "news" under the culture code "de" this tries "news[de]". A variant that is missing
        // or blank falls through to plain "news".
        const std::string* url = _urls.Find(std::string(key) + "[" + std::string(code) + "]");
        if (url && !url->empty()) return *url;
    }
    const std::string* url = _urls.Find(key);
    return url ? *url : "";
}

void UrlOpener::Initialize(std::string key, bool localeSensitive) {
    _key = std::move(key);
    _localeSensitive = localeSensitive;
}

void UrlOpener::OpenURL() {
    // The layout's key counts as long as Initialize has given none, or an empty one.
    const std::string& key = _key.empty() ? manualKey : _key;
    const std::string url = Service<UrlManager>().GetUrl(key, _localeSensitive);
    if (url.empty()) return LogError("Can't find URL for the key " + key + ".");
    if (const auto opened = Service<Device>().OpenUrl(url); !opened)
        LogError("[UrlOpener] " + opened.Reason());
}

} // namespace Purrfold
