// What leads out of the game and back: social networks and rewarded videos.
#pragma once

#include "data/catalogue/ShopData.h"
#include "data/settings/Settings.h"

namespace Purrfold {

class ISocialNetworkSettingsProvider : public ISettings {
public:
    virtual const NameMap<SocialNetworkData>& Settings() const = 0;
};

class CSVResourceSocialNetworkSettingsProvider final
    : public SettingsProvider<ISocialNetworkSettingsProvider> {
public:
    const NameMap<SocialNetworkData>& Settings() const override { return _settings; }

protected:
    void Load() override;

private:
    NameMap<SocialNetworkData> _settings;
};

// A place in the game that offers a rewarded video.
struct ADSettings {
    std::string Name;
    MoneyList MoneyReward;
    int PowerReward = 0;
};

class IADSettingsProvider : public ISettings {
public:
    virtual const NameMap<ADSettings>& Settings() const = 0;
};

class CSVResourceADSettingsProvider final : public SettingsProvider<IADSettingsProvider> {
public:
    const NameMap<ADSettings>& Settings() const override { return _settings; }

protected:
    void Load() override;

private:
    NameMap<ADSettings> _settings;
};

} // namespace Purrfold
