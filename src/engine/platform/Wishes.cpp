#include "engine/platform/Wishes.h"

#include <csignal>
#include <initializer_list>

namespace Purrfold {

namespace {

// A signal can't ask the context for anything: these two are all that it may touch.
volatile std::sig_atomic_t isWishedToEnd = 0, isWishedToBeSeen = 0;

void Hear(int signal, void (*handler)(int), int more = 0) {
    struct sigaction action {};
    action.sa_handler = handler;
    action.sa_flags = SA_RESTART | more;
    ::sigaction(signal, &action, nullptr);
}

} // namespace

void HearWishes() {
    struct sigaction hangUp {};
    ::sigaction(SIGHUP, nullptr, &hangUp);
    for (const int signal : {SIGHUP, SIGINT, SIGTERM}) {
        // Whoever starts the game with nohup wants it to outlive the terminal.
        if (signal == SIGHUP && hangUp.sa_handler == SIG_IGN) continue;
        Hear(
            signal, [](int) { isWishedToEnd = 1; }, SA_RESETHAND); // a second one ends a game that hangs
    }
    Hear(SIGUSR1, [](int) { isWishedToBeSeen = 1; });
    Hear(SIGPIPE, SIG_IGN); // a terminal that is gone is no reason to lose the last save
}

bool IsWishedToEnd() {
    return isWishedToEnd != 0;
}

bool TakeWishToBeSeen() {
    const bool is = isWishedToBeSeen != 0;
    if (is) isWishedToBeSeen = 0;
    return is;
}

void WishToSee(int process) {
    if (process > 0) ::kill(process, SIGUSR1);
}

} // namespace Purrfold
