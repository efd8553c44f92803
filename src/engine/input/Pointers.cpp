/*
 * Turns the raw pointer events of a frame into presses, clicks, drags, drops, pinches and
 * scrolling, and tells the handlers on the objects concerned. Run works through the events in
 * order and keeps two lists: _records says where each finger is, even while input is locked, and
 * _presses holds what each finger is doing to an object or the world. Down creates a press, Move
 * may make a drag or pinch of it, and Up or Cancel ends it. Handlers may change these lists while
 * they run, so presses are shared pointers and loops that call handlers often walk over a copy.
 */
#include "engine/input/Pointers.h"

#include "engine/scene/Stage.h"
#include "engine/ui/Interface.h"

namespace Purrfold {

namespace {
const Object* RootOf(const Object* object) {
    while (object && object->Parent())
        object = object->Parent();
    return object;
}
} // namespace

Pointers::Pointers()
    : _frames(Service<Stage>().input.Connect([this] { Run(); })) {}

// Pickers with a higher order are asked first, and those of equal order in the order they were
// added. The list and the returned Connection share the link; At sweeps out links that are no
// longer connected.
Connection Pointers::AddPicker(WorldPicker& picker, int order) {
    const auto link = std::make_shared<Picker>(picker, order);
    const auto place =
        std::find_if(_pickers.begin(), _pickers.end(), [&](const auto& p) { return p->order < order; });
    _pickers.insert(place, link);
    return Connection(link);
}

bool Pointers::IsOverInterface(Vec2 framePoint) const {
    return Service<Interface>().At(framePoint) != nullptr;
}

// The interface lies above the world, so the pickers are asked only when it has nothing at this
// point. An object at or below butNotBelow doesn't count, which lets a drag see what is under the
// thing it carries.
Object* Pointers::At(Vec2 framePoint, const Object* butNotBelow) {
    if (Object* touched = Service<Interface>().At(framePoint, butNotBelow)) return touched;
    std::erase_if(_pickers, [](const auto& picker) { return !picker->IsConnected(); });
    // A picker may be disconnected by one asked before it, so the copy is checked again at each
    // step.
    for (const auto& picker : std::vector(_pickers)) {
        Object* found = nullptr;
        if (picker->IsConnected()) Guard("Pointers", [&] { found = picker->picker->PickObject(framePoint); });
        for (const Object* above = found; above; above = above->Parent())
            if (above == butNotBelow) found = nullptr;
        if (found) return found;
    }
    return nullptr;
}

Pointers::Press* Pointers::Find(int id) {
    for (const auto& press : _presses)
        if (press->touch.id == id) return press.get();
    return nullptr;
}

void Pointers::Run() {
    // Ended and cancelled touches stay in the list until the next run, so that others can see the
    // end for one frame.
    std::erase_if(_records, [](const TouchRecord& r) {
        return r.phase == TouchPhase::Ended || r.phase == TouchPhase::Cancelled;
    });
    for (TouchRecord& record : _records) {
        record.phase = TouchPhase::Stationary;
        record.moved = {};
    }
    const auto events = Service<Input>().events; // a handler may run a frame of its own
    for (const InputEvent& any : events) {
        const auto* focus = std::get_if<FocusEvent>(&any);
        const bool isLeaving = focus && !focus->hasFocus; // elsewhere a finger's end may go unheard
        if (isLeaving)
            for (TouchRecord& record : _records)
                record.phase = TouchPhase::Cancelled;
        // The list is emptied before the handlers hear of it, so whatever they call finds no press
        // that is already being cancelled.
        if (_isLocked || isLeaving)
            for (const auto& press : std::exchange(_presses, {}))
                Cancel(*press);
        if (const auto* wheel = std::get_if<WheelEvent>(&any); wheel && !_isLocked) Wheel(*wheel);
        const auto* event = std::get_if<PointerEvent>(&any);
        if (!event) continue;
        // Recorded before the lock is looked at: touches remain visible while no object is told of
        // them.
        Record(*event);
        if (_isLocked) continue;
        if (event->phase == PointerPhase::Down) {
            Down(*event);
        } else if (event->phase == PointerPhase::Move) {
            for (const auto& press : std::vector(_presses))
                if (press->touch.id == event->id) Move(*press, event->position);
        } else {
            Up(*event);
        }
    }
    // Catches a lock set by the last event's handlers, or one set in a frame without events.
    if (_isLocked)
        for (const auto& press : std::exchange(_presses, {}))
            Cancel(*press);
}

void Pointers::Record(const PointerEvent& event) {
    const auto known = std::find_if(_records.begin(), _records.end(),
                                    [&](const TouchRecord& r) { return r.id == event.id; });
    if (event.phase == PointerPhase::Down) {
        if (known != _records.end()) _records.erase(known);
        _records.push_back({event.id, TouchPhase::Began, event.position, {}});
        return;
    }
    if (known == _records.end()) return; // the mouse moves without being pressed
    // Movement adds up over the frame: down at 10, then moves to 14 and 20, give a moved of 10.
    // The phase stays Began, because only a stationary touch turns into Moved; a touch that also
    // ends in this frame shows only Ended.
    known->moved += event.position - known->position;
    known->position = event.position;
    if (event.phase == PointerPhase::Up) known->phase = TouchPhase::Ended;
    if (event.phase == PointerPhase::Cancelled) known->phase = TouchPhase::Cancelled;
    if (event.phase == PointerPhase::Move && known->phase == TouchPhase::Stationary)
        known->phase = TouchPhase::Moved;
}

void Pointers::Down(const PointerEvent& event) {
    if (Press* lost = Find(event.id)) { // its end was never told
        const auto kept =
            std::find_if(_presses.begin(), _presses.end(), [&](const auto& p) { return p.get() == lost; });
        const auto press = *kept;
        _presses.erase(kept);
        Cancel(*press);
    }
    const auto press = std::make_shared<Press>();
    Touch& touch = press->touch;
    touch.id = event.id;
    touch.position = touch.pressedAt = event.position;
    Object* target = At(event.position);
    touch.target = target;
    // Anything of the interface under the finger, with a handler or not, keeps the press from
    // belonging to the world.
    press->isOnWorld = !IsOverInterface(event.position);
    press->up = NearestWith<IPointerUp>(target);
    press->click = NearestWith<IPointerClick>(target);
    Object* drag = target;
    // Either interface is enough to be dragged, and the nearest object upwards wins. It may be
    // another one than the click's, as with a button inside a list that scrolls.
    while (drag && !drag->Find<IDrag>() && !drag->Find<IBeginDrag>())
        drag = drag->Parent();
    press->drag = drag;

    if (press->isOnWorld && CountPinching() > 1) { // the world moves: a third finger takes nothing of it
        press->up = press->click = press->drag = nullptr;
        _presses.push_back(press);
        return;
    }
    for (const auto& other : _presses)
        if (StartsPinch(*press, *other)) {
            // The first finger has perhaps pressed or dragged something already, so its handlers
            // hear of a cancelled end before both fingers move the world.
            Cancel(*other);
            other->isPinching = press->isPinching = true;
            press->up = press->click = nullptr; // it was never told to be down
            _presses.push_back(press);
            return;
        }
    _presses.push_back(press);
    pressed(touch);
    // Such a press loses its click and its down, but keeps its drag: the finger that stops a
    // gliding list can go on to pull it.
    if (StopsGliding(target) || IsSlip(*press)) {
        press->up = press->click = nullptr;
        return;
    }
    TellHandlers<IPointerDown>(NearestWith<IPointerDown>(touch.target.Get()),
                               [&](IPointerDown& h) { h.OnPointerDown(touch); });
}

// Players tap twice, and the second tap is meant for what they saw. What the first one has brought under the
// finger, or uncovered there, answers only after a pause.
bool Pointers::IsSlip(const Press& press) const {
    constexpr float sameButton = 32; // units of its canvas
    const Object* target = press.click.Get();
    if (!target) return false;
    // Things of the world may lie close to each other.
    const Transform& place = RootOf(target)->WorldTransform();
    // Interface distances grow with the canvas: with a = 1.5 and b = 0, the 32 units become 48 in
    // the frame. Two taps on the world have to be as close as a press that is not yet a drag.
    const float near = press.isOnWorld && _lastTap.isOnWorld ? DragStartsAfter
                       : press.isOnWorld                     ? sameButton
                                                             : sameButton * std::hypot(place.a, place.b);
    if (Distance(press.touch.pressedAt, _lastTap.place) > near) return false;
    const RealSeconds since = Service<Clocks>().Real() - _lastTap.moment;
    // After a spent tap even the same target has to wait. Otherwise a second tap on the same
    // object, or on one with IQuickTaps, is let through at once.
    if (_lastTap.hasSpent) return since < SlipPause;
    if (target == _lastTap.target.Get() || target->Find<IQuickTaps>()) return false;
    // What already lay behind the tapped canvas has its own pause, DoubleTap; anything else that
    // turns up under the finger waits for SlipPause.
    return since < (target == _lastTap.behind.Get() ? DoubleTap : SlipPause);
}

bool Pointers::StopsGliding(Object* target) {
    bool hasStopped = false;
    // Goes on through the parents after the first hit, so that nested lists all come to rest.
    for (Object* object = NearestWith<IGlide>(target); object; object = NearestWith<IGlide>(object->Parent()))
        hasStopped |= object->Find<IGlide>()->StopGliding();
    return hasStopped;
}

// Two fingers move the world together, unless one of them holds something else. When one of them leaves, a
// new one may join the other.
bool Pointers::StartsPinch(const Press& a, const Press& b) const {
    if (!a.isOnWorld || !b.isOnWorld) return false;
    // Down has already turned away a third finger, so a pinching b is alone here and may be
    // joined. With nobody pinching, b must not be dragging, unless it drags the very object that a
    // would drag.
    return b.isPinching || (CountPinching() == 0 && (!b.isDragging || b.drag == a.drag));
}

std::ptrdiff_t Pointers::CountPinching() const {
    return std::ranges::count_if(_presses, [](const auto& press) { return press->isPinching; });
}

void Pointers::LeavePressed(Press& press) {
    press.click = nullptr;
    // Taken out before the handler runs, so that a press tells its up only once, whether a drag, a
    // pinch or the release ends it.
    const auto up = std::exchange(press.up, nullptr);
    TellHandlers<IPointerUp>(up, [&](IPointerUp& h) { h.OnPointerUp(press.touch); });
}

void Pointers::Move(Press& press, Vec2 position) {
    if (press.isPinching) return Pinch(press, position);
    Touch& touch = press.touch;
    if (!press.isDragging) {
        // Up to and including this distance the press remains a possible click. Without something
        // to drag it remains one however far the finger goes, and Up decides.
        if (!press.drag || Distance(position, touch.pressedAt) <= DragStartsAfter) {
            touch.moved = position - touch.position;
            touch.position = position;
            return;
        }
        BeginDrag(press, position);
    }
    // BeginDrag has put the position back to where the press began, so the first OnDrag covers the
    // whole way: pressed at 100, last seen at 104 and now at 140, it gets 40 and not 36.
    touch.moved = position - touch.position;
    touch.position = position;
    touch.target = At(position, press.drag.Get());
    TellHandlers<IDrag>(press.drag, [&](IDrag& h) { h.OnDrag(touch); });
}

void Pointers::BeginDrag(Press& press, Vec2 position) {
    // The drag counts from where the finger came down, so that what is dragged keeps its place under it.
    press.isDragging = true;
    press.touch.moved = position - press.touch.pressedAt;
    press.touch.position = press.touch.pressedAt;
    press.touch.dragged = press.drag;
    LeavePressed(press);
    TellHandlers<IBeginDrag>(press.drag, [&](IBeginDrag& h) { h.OnBeginDrag(press.touch); });
}

void Pointers::Up(const PointerEvent& event) {
    const auto found = std::find_if(_presses.begin(), _presses.end(),
                                    [&](const auto& p) { return p->touch.id == event.id; });
    if (found == _presses.end()) return;
    const auto press = *found;
    // The end may bring a new place with it. A quick flick can become a drag only here, and so
    // still gets its begin before the drop.
    if (event.phase == PointerPhase::Up && event.position != press->touch.position)
        Move(*press, event.position);
    std::erase(_presses, press);
    if (press->isPinching) return; // the other finger goes on moving the world
    if (event.phase == PointerPhase::Cancelled) return Cancel(*press);

    Touch& touch = press->touch;
    // Copied because LeavePressed clears the click of the press.
    const Ref<Object> click = press->click, drag = press->drag;
    if (press->isDragging) {
        Object* below = At(touch.position, drag.Get());
        touch.target = below;
        // The drop comes before the end of the drag, so the receiver acts while the dragged object
        // still counts as carried.
        TellHandlers<IDrop>(NearestWith<IDrop>(below), [&](IDrop& h) { h.OnDrop(touch); });
        TellHandlers<IEndDrag>(drag, [&](IEndDrag& h) { h.OnEndDrag(touch); });
        return;
    }
    Object* below = At(touch.position);
    touch.target = below;
    // A cat walks on below the finger, and a button shrinks away from it: they are meant all the same, unless
    // something has opened above them.
    const Object* above = Service<Interface>().At(touch.pressedAt);
    // For an object of the world, any interface now lying over the place of the press covers it.
    const bool isCovered = above && RootOf(above) != RootOf(click.Get());
    const bool isClick =
        click && ((Distance(touch.position, touch.pressedAt) <= DragStartsAfter && !isCovered) ||
                  NearestWith<IPointerClick>(below) == click.Get());
    LeavePressed(*press);
    // Asked again because the up handlers have run since and may have removed the object.
    if (!isClick || !click) return;
    const Object* canvas = RootOf(click.Get());
    // Looked up before the click is told, since its handler may close this canvas. IsSlip then
    // recognizes what was uncovered.
    Object* behind = NearestWith<IPointerClick>(At(touch.position, canvas));
    _lastTap = {touch.position, Service<Clocks>().Real(), click, behind, press->isOnWorld};
    TellHandlers<IPointerClick>(click, [&](IPointerClick& h) { h.OnPointerClick(touch); });
}

void Pointers::Cancel(Press& press) {
    press.touch.isCancelled = true;
    LeavePressed(press);
    // No OnDrop comes here: handlers get OnEndDrag with isCancelled set. The flag is cleared again
    // afterwards because the press may live on as half of a pinch.
    if (std::exchange(press.isDragging, false))
        TellHandlers<IEndDrag>(press.drag, [&](IEndDrag& h) { h.OnEndDrag(press.touch); });
    press.touch.isCancelled = false;
    press.touch.dragged = nullptr;
}

void Pointers::Pinch(Press& moving, Vec2 position) {
    const Press* other = nullptr;
    for (const auto& press : _presses)
        if (press->isPinching && press.get() != &moving) other = press.get();
    const Vec2 before = moving.touch.position, still = other ? other->touch.position : before;
    moving.touch.position = position;
    // With one finger left the world is only pushed, at a zoom of 1.
    if (!other) return gesture({position, position - before, 1});
    constexpr float closest = 20; // fingers that nearly meet would zoom wildly
    Gesture both;
    both.center = (position + still) / 2;
    // Only one finger moves per event, so the middle goes half as far. With one still at 0 and the
    // other going from 100 to 150, the center is 75, moved is 25 and the zoom 1.5. Below 20 both
    // distances count as 20, which gives a zoom of 1.
    both.moved = (position - before) / 2;
    both.zoom = std::max(closest, Distance(position, still)) / std::max(closest, Distance(before, still));
    gesture(both);
}

void Pointers::Wheel(const WheelEvent& event) {
    Object* target = At(event.position);
    if (Object* scrolls = NearestWith<IScroll>(target))
        return TellHandlers<IScroll>(scrolls, [&](IScroll& h) { h.OnScroll(event.steps); });
    // Over the interface a wheel that nothing scrolls with does nothing. Over the world two steps
    // zoom by 1.21, and one step back by about 0.91.
    if (!IsOverInterface(event.position)) gesture({event.position, {}, std::pow(1.1f, event.steps.y)});
}

} // namespace Purrfold
