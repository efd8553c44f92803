// What the cloud keeps of a player: his save files as texts, and the figures by which he chooses between two
// of them.
#pragma once

#include "data/formats/MoneyName.h"
#include "engine/base/Result.h"
#include "state/save/Json.h"

#include <map>
#include <string>

namespace Purrfold {

struct CloudSaveObject {
    struct File {
        std::string Key, Value; // its name, and its text
        template <class Archive> void Fields(Archive& a) {
            a("Key", Key);
            a("Value", Value);
        }
    };
    struct Wallet {
        std::map<MoneyName, int> amounts;
        template <class Archive> void Fields(Archive& a) { a("_storage", amounts); }
    };
    struct DeviceData {
        std::string id, name;
        template <class Archive> void Fields(Archive& a) {
            a("id", id);
            a("name", name);
        }
    };

    File jsonPlayer;
    std::map<std::string, std::string> jsonLevels; // texts by file name
    Wallet money;
    int stars = 0, fish = 0, catPower = 0;
    int score = 0; // always
    DeviceData deviceData;
    UtcDate utcTime;

    template <class Archive> void Fields(Archive& a) {
        a("jsonPlayer", jsonPlayer);
        a("jsonLevels", jsonLevels);
        a("money", money);
        a("stars", stars);
        a("fish", fish);
        a("catPower", catPower);
        a("score", score);
        a("deviceData", deviceData);
        a("utcTime", utcTime);
    }
};

// The progress as it was saved last. Boards that nobody goes on with stay at home.
CloudSaveObject ConstructCloudSave();

// All of the package takes the place of what is saved here, or nothing does. Boards that it doesn't name stay
// when they are of the same device; another device's island shares nothing with this one. The game has to be
// loaded anew then.
Result<Done> ReplaceSaves(const CloudSaveObject& package);

} // namespace Purrfold
