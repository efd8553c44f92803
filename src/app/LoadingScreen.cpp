/*
 * Shows the percentage of the loading as it changes, and a new tip every four seconds.
 */
#include "app/LoadingScreen.h"

#include "data/LoadProgress.h"
#include "data/texts/TranslateManager.h"

#include <cmath>

namespace Purrfold {

std::string LoadPercent::Show(float progress) {
    // A fall begins the second half for good: 0.4 shows 20%, a fall to 0 shows 50%, and 1 then
    // shows 100%. After the -1 at the start, the first value is no fall.
    _isSecondHalf = _isSecondHalf || progress < _previous;
    _previous = progress;
    return std::to_string(int(std::nearbyint(progress * 50)) + (_isSecondHalf ? 50 : 0)) + "%";
}

void LoadingScreen::OnStarted() {
    Life() += Service<IProgressManager>().Progress().Subscribe(
        [this](float progress) { SetText("Percent", _percent.Show(progress)); });
    Run(ChangeTips());
}

Task<> LoadingScreen::ChangeTips() {
    constexpr RealSeconds each{4};
    while (true) {
        SetText("Tip", Service<ITranslateManager>().GetRandomTip());
        co_await Wait(each);
    }
}

} // namespace Purrfold
