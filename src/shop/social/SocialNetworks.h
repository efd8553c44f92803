// The pages where players meet. Whoever visits one gets its gift, once.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

class GameContext;
struct SocialNetworkData;

bool HasSocialReward(const std::string& network); // it was received
// False when it was received before: nothing is given then.
bool ReceiveSocialReward(const std::string& network);

class SocialNetworkPopup final : public Popup<SocialNetworkPopup> {
public:
    static constexpr const char* Id = "SocialNetworkPopup";
    using Args = NoArgs;
    void SetArgs(const Args&);
    void ShowEntries();

private:
    void Visit(const std::string& network, const SocialNetworkData& data);
};

class SocialRewardPopup final : public Popup<SocialRewardPopup> {
public:
    static constexpr const char* Id = "SocialRewardPopup";
    struct Args {
        std::string network;
        const SocialNetworkData* data = nullptr;
    };
    void SetArgs(const Args& args);
};

void BindSocialNetworks(GameContext& context);

} // namespace Purrfold
