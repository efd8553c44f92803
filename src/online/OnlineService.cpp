/*
 * Keeps the offset between the device's clock and the server's, and whether the backend answered.
 * Initialize spawns Start, which waits for a first check, then listens to the focus and reports
 * ready. Check sends a ping and keeps its result open in _pending, which later callers share;
 * FinishPing takes the time from the answer and settles the waiters through Decide. Tick streams
 * the time to observers and asks again when the device's clock has jumped.
 */
#include "online/OnlineService.h"

#include "engine/net/Echo.h"
#include "engine/scene/Stage.h"
#include "online/LocalBackend.h"
#include "online/ServerData.h"

#include <charconv>
#include <cmath>

namespace Purrfold {

namespace {

// Granted to the ping and then again to the echo, so one check can last about 3 seconds.
constexpr RealSeconds RequestLimitSeconds{1.5};

Task<bool> AnswerOf(TaskSource<bool> source) {
    co_return co_await source;
}

TaskSource<bool> Decided(bool result) {
    TaskSource<bool> source;
    source.Complete(result);
    return source;
}

// The whole text has to be one number, apart from blanks and line ends behind it: "1700" with a
// newline gives 1700, "17x" and an empty text give nothing.
std::optional<std::int64_t> ParseTime(std::string_view text) {
    while (!text.empty() && text.back() <= ' ')
        text.remove_suffix(1);
    std::int64_t time = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), time);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    if (time < 0 || time > ServerTime::Never().unixMilliseconds) return std::nullopt;
    return time;
}

} // namespace

OnlineService::OnlineService() {
    // From now on, not from the start-up on: timers may be set before.
    _frames = Service<Stage>().everyFrame.Connect([this] { Tick(); });
}

OnlineService::~OnlineService() {
    Dispose();
    _timeStream.OnCompleted();
}

// Whoever still waits gets false instead of waiting on a ping that was cut. _frames stays
// connected, so that the next Tick can complete the time stream and then cut itself.
void OnlineService::Dispose() {
    if (std::exchange(_isDisposed, true)) return;
    for (Connection* connection : {&_start, &_ping, &_limit, &_focus})
        connection->Disconnect();
    Decide(false);
    _isOnlineChangesStream.OnCompleted();
}

void OnlineService::Initialize() {
    if (IsReady() || std::exchange(_isStarting, true)) return;
    _start = Spawn(Start());
}

Task<> OnlineService::Start() {
    co_await Check();
    _focus = Service<Stage>().focusChanged.Connect([this](bool hasFocus) {
        if (hasFocus && !_pending) Check();
    });
    SetReady();
}

Task<bool> OnlineService::CheckInternetConnection() {
    if (!IsReady()) throw std::logic_error("OnlineService isn't initialized.");
    if (!_isDisposed) return AnswerOf(Check());
    LogError("OnlineService already disposed.");
    return AnswerOf(Decided(false));
}

TaskSource<bool> OnlineService::Check() {
    const auto offline = [this] {
        SetOnline(false);
        return Decided(false);
    };
    // Comes before the look at _pending: without a network the caller hears false at once, even
    // while an earlier ping runs on for its own waiters.
    if (!CheckConnectionInternal()) return offline();
    if (_pending) return *_pending;
    const WallTime sent = Service<Clocks>().Wall();
    const HttpCall ping = Service<HttpClient>().Send(
        HttpRequest::Get(Service<ServerData>().Url + "/ping").With("Content-Type", "text/plain"));
    if (ping.IsDone()) return offline();
    // Set before FinishPing is spawned, which ends by completing it. The copy is what the caller
    // gets, since Decide empties the member.
    const TaskSource<bool> pending = _pending.emplace();
    _limit = Service<Scheduler>().After(RequestLimitSeconds, [ping] { ping.Abort(); });
    _ping = Spawn(FinishPing(ping, sent));
    return pending;
}

Task<> OnlineService::FinishPing(HttpCall ping, WallTime sent) {
    const HttpResponse answer = co_await ping;
    _limit.Disconnect();
    if (answer.outcome == HttpOutcome::ConnectionError) {
        Decide(co_await AskElsewhere());
        co_return;
    }
    // An outcome that is neither success nor a connection error counts as offline, without a try
    // elsewhere.
    const bool online = answer.outcome == HttpOutcome::Success;
    if (online) TakeServerTime(answer, sent);
    // Decided first: whoever hears of the change may ask again at once.
    Decide(online);
    SetOnline(online);
}

void OnlineService::TakeServerTime(const HttpResponse& answer, WallTime sent) {
    const auto time = answer.status == 200 ? ParseTime(answer.text) : std::nullopt;
    // A text that can't be read leaves the old offset in place; the backend did answer, so
    // FinishPing still counts it as online.
    if (!time) {
        LogError("Wrong Server time received. Error code: " + std::to_string(answer.status));
        return;
    }
    const std::int64_t received = Service<Clocks>().Wall().unixMilliseconds;
    // Half of the way there and back; halves of a millisecond go to the even neighbour.
    const auto half = std::int64_t(std::nearbyint(double(received - sent.unixMilliseconds) * 0.5));
    // Sent at 1000, received at 1200, and the server says 5100: half is 100, the offset 5100 + 100
    // - 1200 = 4000, and the clock now reads 5200.
    _offset = *time + half - received;
    // The clock inside the program sets the offset but not _told, on which HasServerTime and the
    // repeated question in Tick depend.
    if (Service<ServerData>().Url != Service<LocalBackend>().Url)
        _told = {Service<Clocks>().Wall(), Service<Clocks>().Real()};
}

Task<bool> OnlineService::AskElsewhere() {
    const auto isAnswered = SendEcho();
    if (!isAnswered) co_return false;
    const RealSeconds end = Service<Clocks>().Real() + RequestLimitSeconds;
    while (!isAnswered()) {
        if (Service<Clocks>().Real() >= end) co_return false;
        co_await NextFrame();
    }
    LogWarning("ATTENTION: the backend " + Service<ServerData>().Url +
               " is unavailable. Server time synchronization isn't work properly.");
    co_return true;
}

std::function<bool()> OnlineService::SendEcho() {
    const std::string& address = Service<ServerData>().AlterPingAddr;
    if (address.empty()) return nullptr;
    // The echo lies in a shared pointer because std::function must be able to copy what it holds;
    // it lives as long as the function does.
    return [echo = std::make_shared<Echo>(address)] { return echo->IsAnswered(); };
}

void OnlineService::SetOnline(bool online) {
    // The flag starts as false, so a first check that fails announces nothing.
    if (std::exchange(_isOnline, online) != online) _isOnlineChangesStream.OnNext(online);
}

void OnlineService::Decide(bool result) {
    // Emptied before it is completed: a waiter who asks again at once starts a new ping instead of
    // joining the one that is over.
    if (const auto pending = std::exchange(_pending, std::nullopt)) pending->Complete(result);
}

ServerTime OnlineService::ServerTime() const {
    return {Service<Clocks>().Wall().unixMilliseconds + _offset};
}

// Who sets the device's clock moves this one, too, until the server is asked again.
bool OnlineService::HasServerTime() const {
    constexpr double unnoticed = 60; // seconds
    if (!_told) return false;
    const Clocks& clocks = Service<Clocks>();
    const auto passed = double(clocks.Wall().unixMilliseconds - _told->wall.unixMilliseconds) / 1000;
    // Both clocks should have moved alike since the answer. If the device's clock is set an hour
    // ahead and 10 seconds pass, the difference is 3610 - 10 = 3600, far from below 60.
    return std::abs(passed - (clocks.Real() - _told->real).value) < unnoticed;
}

void OnlineService::Tick() {
    if (_isDisposed) {
        _timeStream.OnCompleted();
        _frames.Disconnect();
        return;
    }
    // Somebody has set the device's clock, and the game's with it.
    if (_told && !HasServerTime() && !_pending && IsReady() && Service<Clocks>().Real() >= _askAgainAt) {
        // One such question a minute at most; otherwise a backend that stays silent would be asked
        // again in frame after frame.
        _askAgainAt = Service<Clocks>().Real() + RealSeconds{60};
        Check();
    }
    if (_told && _pending && !HasServerTime()) return; // nothing ends by a time that is in doubt
    if (!_timeStream.HasObservers()) return;
    const auto now = ServerTime();
    // Any difference counts, so a clock that was corrected backwards is streamed too.
    if (std::exchange(_lastStreamed, now) != now) _timeStream.OnNext(now);
}

} // namespace Purrfold
