// What a season tells by itself: it has begun, or it is over and these rewards went to the camp.
#pragma once

#include "data/formats/StuffBase.h"
#include "framework/windows/Popup.h"
#include "ui/windows/WindowStay.h"

namespace Purrfold {

struct SeasonData;

class SeasonAnnounceWindow final : public Popup<SeasonAnnounceWindow> {
public:
    static constexpr const char* Id = "SeasonAnnounceWindow";
    struct Args {
        bool isAuto = false; // it opened by itself
    };
    void SetArgs(const Args& args);
    void OnFocus(bool hasFocus) override;

private:
    void GoOn();
    void Report(std::string_view how);

    const SeasonData* _season = nullptr;
    Args _args;
    WindowStay _stay;
};

class SeasonEndWindow final : public Popup<SeasonEndWindow> {
public:
    static constexpr const char* Id = "SeasonEndWindow";
    struct Args {
        std::string season;
        StuffList sent; // to the camp
    };
    void SetArgs(const Args& args);

private:
    Task<> ShowInTurn(std::vector<const Sprite*> pictures);
};

} // namespace Purrfold
