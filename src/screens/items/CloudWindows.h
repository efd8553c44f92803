// What closed clouds and bought islands say of themselves.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

struct IsleData;
struct PresetData;
class World;
enum class CloudTap;

// Tells why the region stays closed, or sells what lies below.
void TellWhyClosed(World& world, int region, CloudTap why);
void ShowIsleInfo(const IsleData& isle);
// Islands that were owned already, and the gems that were paid back for them.
void ShowCompensation(const std::vector<std::string>& storeIds, int gems);
// From the map to the camp, when it is open.
void ShowForceToCamp();

// The cats are not strong enough yet.
class CloudLockedWindow final : public Popup<CloudLockedWindow> {
public:
    static constexpr const char* Id = "CloudLockedWindow";
    struct Args {
        int catPower = 0, required = 0;
    };
    void SetArgs(const Args& args);
};

// An island behind a golden cloud. The purchase itself opens the cloud.
class GoldCloudWindow final : public Popup<GoldCloudWindow> {
public:
    static constexpr const char* Id = "GoldCloudWindow";
    struct Args {
        const PresetData* preset = nullptr; // none: it can't be had yet
    };
    void SetArgs(const Args& args);
};

} // namespace Purrfold
