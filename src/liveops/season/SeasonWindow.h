// The season: on the left what it is, which pass the player has and the quest of the moment. On the right
// lies its road (`SeasonRoad.h`).
#pragma once

#include "framework/windows/Popup.h"
#include "state/events/SeasonState.h"
#include "ui/windows/WindowStay.h"

namespace Purrfold {

class ComponentRegistry;

class SeasonWindow final : public Popup<SeasonWindow> {
public:
    static constexpr const char* Id = "SeasonWindow";
    struct Args {
        std::shared_ptr<SeasonState> season;
        bool isAuto = false; // it opened by itself
    };
    void SetArgs(const Args& args);
    void OnFocus(bool hasFocus) override;

private:
    Task<> Open();
    Task<> CompleteFinished();
    Task<> CompleteSoon();
    void Report();

    Args _args;
    WindowStay _stay;
};

class SeasonWindowLeft final : public Component {
public:
    void Init(std::shared_ptr<SeasonState> season);

private:
    void UpdateView(SeasonSubscriptionType current);

    std::shared_ptr<SeasonState> _season;
};

// The quest that runs, or what the player waits for.
class SeasonWindowLeftQuestSection final : public Component {
public:
    void Init(std::shared_ptr<SeasonState> season);

private:
    void Draw();
    void DrawQuest(const QuestState& quest);
    void DrawWaiting();
    void ShowText(const std::string& title, const std::string& text);
    void Skip();

    Connection _lookingUp; // after a skip
    std::shared_ptr<SeasonState> _season;
};

void AddSeasonWindow(ComponentRegistry& registry);

} // namespace Purrfold
