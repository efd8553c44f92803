/*
 * Fills two maps from tables, one of social networks and one of rewarded video places, each keyed
 * by the name in the first cell. Both loads begin with an empty map, and the first row of a name
 * wins: a repeated one is reported and skipped.
 */
#include "data/settings/LinkSettings.h"

#include "data/catalogue/RecordReader.h"
#include "data/texts/UrlManager.h"
#include "engine/base/GameContext.h"

namespace Purrfold {

void CSVResourceSocialNetworkSettingsProvider::Load() {
    _settings = {};
    ReadTable("social_networks", [this](const RecordReader& row) {
        SocialNetworkData network;
        network.Title = row.String(0);
        // The title is the map's key, so an empty or repeated one ends the row before its other
        // cells are read.
        if (network.Title.empty()) {
            ReportFault("Social network Settings has no key.");
            return;
        }
        if (_settings.Contains(network.Title)) {
            ReportFault("Social network Settings already contains Settings with the key " + network.Title +
                        ".");
            return;
        }
        network.Image = row.Image(1);
        network.Url = row.String(2);
        // The cell holds a page name that UrlManager turns into an address. The lookup is made
        // only while the tables are being checked, and a page without an address is noted but the
        // network is kept.
        if (Service<DataReport>().IsChecking() && !network.Url.empty() &&
            Service<UrlManager>().GetUrl(network.Url).empty())
            NoteFault("page \"" + network.Url + "\" does not exist");
        network.NotReceivedTranslationKey = row.OptionalTextKey(3);
        network.ReceivedTranslationKey = row.OptionalTextKey(4);
        network.ReceivedWindowTranslationKey = row.OptionalTextKey(5);
        network.Reward = row.Stuff(6);
        network.LocaleSensitive = row.Bool(7);
        _settings.Set(network.Title, network);
    });
}

void CSVResourceADSettingsProvider::Load() {
    _settings = {};
    ReadTable("ads\\ads_placements", [this](const RecordReader& row) {
        const std::string name = row.String(0);
        if (_settings.Contains(name)) {
            ReportFault("AD with the place name " + name + " already exists.");
            return;
        }
        _settings.Set(name, ADSettings{name, row.Money(1), row.Int(2)});
    });
}

} // namespace Purrfold
