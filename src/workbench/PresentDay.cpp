/*
 * Keeps the game's wall clock at a chosen distance from the device's clock. Set stores the
 * distance through TimeUtil; Follow applies it at once and again on every frame, and answers the
 * server's ping with the shifted time. PlayOn and PlayToday do the same from within a reload of
 * the game.
 */
#include "workbench/PresentDay.h"

#include "data/texts/TimeUtil.h"
#include "engine/net/HttpClient.h"
#include "engine/scene/Stage.h"
#include "online/ServerData.h"
#include "state/outside/GameScene.h"

#include <chrono>

namespace Purrfold {

namespace {

WallTime DeviceTime() {
    using namespace std::chrono;
    return {duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count()};
}

void ShiftClock() {
    // The offset is in seconds and the clock in milliseconds: 86400 puts it 86400000 ahead, one
    // day.
    Service<Clocks>().SetWall({DeviceTime().unixMilliseconds + TimeUtil::PresentTimeOffset() * 1000});
}

} // namespace

PresentDay::PresentDay() {
    // An offset of zero means the real date, and then nothing is connected at the start.
    if (TimeUtil::PresentTimeOffset() != 0) Follow();
}

void PresentDay::Set(WallTime present) {
    Service<Clocks>().SetWall(DeviceTime()); // the choice is kept as the distance from it
    TimeUtil::SetPresentTime(present);
    Follow();
}
void PresentDay::SetToday() {
    Set(DeviceTime());
}

void PresentDay::Follow() {
    ShiftClock();
    _frames = Service<Stage>().everyFrame.Connect(&ShiftClock);
    // A server would tell the real date: it is not asked.
    _ping = Service<HttpClient>().Serve(Service<ServerData>().Url + "/ping", [](const HttpRequest&) {
        return HttpAnswer{.text = std::to_string(Service<Clocks>().Wall().unixMilliseconds)};
    });
}

bool PresentDay::PlayOn(WallTime present) {
    // The date is copied into the callback, which doesn't depend on this call's arguments.
    return Service<GameScene>().ReloadGame([present] { Service<PresentDay>().Set(present); });
}
bool PresentDay::PlayToday() {
    return Service<GameScene>().ReloadGame([] { Service<PresentDay>().SetToday(); });
}

} // namespace Purrfold
