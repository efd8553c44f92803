/*
 * Asks the same question three times and checks that the awaited answer fits the way in which the
 * window was shut.
 */
#include "ui/UiPlay.h"
#include "ui/windows/MessageWindow.h"

using namespace Purrfold;

namespace {

TEST(MessageWindowTest, AsksAndGivesTheAnswer) {
    UiPlay play;
    std::string answers;
    // The coroutine reaches answers through this lambda, so ask must outlive every run that it
    // starts.
    const auto ask = [&]() -> Task<> {
        const MessageWindow::Args question{
            .title = "Sell it?", .text = "It will be gone.", .yes = "Yes", .no = "No"};
        auto* window = Service<IWindowManager>().Show<MessageWindow>(question);
        const DialogButtonType answer = co_await window->Closed();
        // Whatever is neither Yes nor No counts as none, which Close must give.
        answers += answer == DialogButtonType::Yes  ? "yes "
                   : answer == DialogButtonType::No ? "no "
                                                    : "none ";
    };
    for (const char* button : {"Buttons/Yes", "Buttons/No", "Close"}) {
        const Connection asking = Spawn(ask());
        play.Play(1);
        EXPECT_EQ(play.TextAt("MessageWindow/Window/Body/Text"), "It will be gone.");
        play.Tap(std::string("MessageWindow/Window/") + button);
        play.Play(1);
    }
    EXPECT_EQ(answers, "yes no none ");
}

} // namespace
