// A cat explains something, page by page. Hints that come while she talks are told afterwards.
//
//     ShowHint(stuffHint.Hints, [] { StartLevel(); });
#pragma once

#include "data/formats/StuffKinds.h"
#include "engine/input/Touch.h"
#include "ui/windows/InstantPopup.h"

#include <deque>

namespace Purrfold {

class HintWindow final : public InstantPopup<HintWindow>, public IPointerClick {
public:
    static constexpr const char* Id = "HintWindow";
    using Args = NoArgs;
    void SetArgs(const Args&) {}

    // Pages that it has already are not told twice.
    void Add(const std::vector<HintData>& hints, std::function<void()> onComplete);

    void OnStarted() override;
    void OnPointerClick(const Touch&) override { Next(); }
    void TurnAway() override { Next(); }

private:
    void ShowNext();
    Task<> LetRead();
    void Next(); // when the page was long enough there to be read

    std::deque<HintData> _hints;
    std::optional<HintData> _currentHint;
    std::vector<std::function<void()>> _onCompleteActions;
    bool _canTap = false;
    Connection _reading;
};

// Without pages `onComplete` runs at once.
void ShowHint(const std::vector<HintData>& hints, std::function<void()> onComplete = {});

} // namespace Purrfold
