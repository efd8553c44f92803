/*
 * Runs clips along tracks and turns them into a pose only when somebody asks. Playing, stopping
 * and advancing change the tracks and mark the pose stale; painting and the questions about bounds
 * and bones call MakePose, which starts from the resting pose, lays the tracks over it from the
 * lowest up and works out where the bones are and the drawing order. Tracks hold bare pointers
 * into the clips of `_data`, so whatever replaces the data has to relink them.
 */
#include "engine/draw/SkeletonPlayer.h"

#include "engine/draw/WorldView.h"

#include <numeric>

namespace Purrfold {

namespace {

float Eased(SkeletonData::Ease ease, float t) {
    switch (ease) {
    case SkeletonData::Ease::Linear:
        return t;
    case SkeletonData::Ease::In:
        return t * t;
    case SkeletonData::Ease::Out:
        return t * (2 - t);
    case SkeletonData::Ease::Step:
        return 0;
    default:
        return t * t * (3 - 2 * t);
    }
}

} // namespace

// Clips are found again by name and keep their time, so a figure can change its skin in mid-step.
// A clip that the new data lacks leaves its track empty.
void SkeletonPlayer::SetData(std::shared_ptr<const SkeletonData> data) {
    if (data == _data) return;
    const auto old = std::exchange(_data, std::move(data)); // its clips' names are read below
    const auto same = [&](const SkeletonData::Clip* clip) {
        return clip && _data ? _data->FindClip(clip->name) : nullptr;
    };
    for (Track& track : _tracks) {
        track.clip = same(track.clip);
        track.next = same(track.next);
        // This clip belongs to the former data, which may be freed on return, so a running mix is
        // cut short.
        track.before = nullptr;
    }
    _isStale = true;
}

// Makes missing tracks up to this number, which must not be negative. Growing may move the tracks,
// so a reference from an earlier call doesn't outlast this one.
SkeletonPlayer::Track& SkeletonPlayer::TrackAt(int track) {
    if (track >= int(_tracks.size())) _tracks.resize(std::size_t(track) + 1);
    return _tracks[std::size_t(track)];
}

// The present clip is saved as the one to mix from before it is overwritten. A null `clip` fades
// the track out; an empty track has nothing to mix from, so its new clip shows fully at once.
void SkeletonPlayer::Start(Track& track, const SkeletonData::Clip* clip, Looping looping) {
    track.before = track.clip;
    track.beforeLooping = track.looping;
    track.beforeTime = track.time;
    track.mixed = 0;
    track.clip = clip;
    track.looping = looping;
    track.next = nullptr;
    track.time = 0;
    track.hasEnded = false;
}

bool SkeletonPlayer::Play(std::string_view clip, Looping looping, int track) {
    const SkeletonData::Clip* found = _data ? _data->FindClip(clip) : nullptr;
    if (!found) return false;
    Start(TrackAt(track), found, looping);
    _isStale = true;
    return true;
}

// A waiting clip is replaced by a later call. On an empty or ended track nothing would ever bring
// it on, so it starts right away.
bool SkeletonPlayer::PlayNext(std::string_view clip, Looping looping, int track) {
    Track& at = TrackAt(track);
    if (!at.clip || at.hasEnded) return Play(clip, looping, track);
    const SkeletonData::Clip* found = _data ? _data->FindClip(clip) : nullptr;
    if (!found) return false;
    at.next = found;
    at.nextLooping = looping;
    return true;
}

void SkeletonPlayer::Stop(int track) {
    Start(TrackAt(track), nullptr, Looping::No);
    _isStale = true;
}

// The view points into the clip's own name and lasts as long as the data. A clip that has ended
// and holds its last pose still counts as playing.
std::string_view SkeletonPlayer::Playing(int track) const {
    const auto index = std::size_t(track);
    return index < _tracks.size() && _tracks[index].clip ? std::string_view(_tracks[index].clip->name) : "";
}

void SkeletonPlayer::SetTime(float seconds, int track) {
    Track& at = TrackAt(track);
    if (at.clip) at.time = std::fmod(seconds, at.clip->length);
    _isStale = true;
}

void SkeletonPlayer::Advance(float seconds) {
    if (!_data) return;
    // By index: who hears an event may start another clip.
    for (std::size_t i = 0; i < _tracks.size(); ++i)
        Move(_tracks[i], int(i), seconds * _timeScale);
    _isStale = true;
}

// Moves the track on first and tells listeners last, because they may call Play and so make
// `_tracks` grow.
void SkeletonPlayer::Move(Track& track, int number, float seconds) {
    if (track.before) {
        track.beforeTime += seconds;
        track.mixed += seconds;
        if (track.mixed >= _data->mixTime) track.before = nullptr;
    }
    // Comes after the mixing above, so that a stopped or ended track still finishes its fade.
    if (!track.clip || track.hasEnded) return;
    const SkeletonData::Clip& clip = *track.clip;
    const float from = track.time, to = from + seconds;
    std::vector<const std::string*> told;
    // The end is left out: a moment exactly there is told by the next step, not twice.
    const auto collect = [&](float start, float end) {
        for (const auto& moment : clip.events)
            if (moment.time >= start && moment.time < end) told.push_back(&moment.name);
    };
    bool isOver = false;
    if (to < clip.length) {
        collect(from, to);
        track.time = to;
    } else {
        isOver = true;
        // The extra 1 takes in moments at the very end. With length 1, a step from 0.9 to 1.1
        // tells those from 0.9 on, then after the wrap those before 0.1.
        collect(from, clip.length + 1);
        // Asked before the looping, so a waiting clip also relieves one that would go round for
        // ever.
        if (track.next) {
            Start(track, track.next, track.nextLooping);
        } else if (track.looping == Looping::Yes) {
            track.time = std::fmod(to, clip.length);
            collect(0, track.time);
        } else {
            track.time = clip.length;
            track.hasEnded = true;
        }
    }
    // A listener may put in other data; this keeps the names alive. `track` may be gone from here on.
    const auto data = _data;
    for (const std::string* name : told)
        event(*name);
    if (isOver) ended(number);
}

// Draws the pose towards the clip's values by `weight` and leaves alone what no timeline names.
// Each timeline needs at least one key, and its keys sorted by time.
void SkeletonPlayer::Apply(const SkeletonData::Clip& clip, float time, Pose& pose, float weight) {
    using Part = SkeletonData::Part;
    for (const SkeletonData::Timeline& timeline : clip.timelines) {
        const auto& keys = timeline.keys;
        const auto after =
            std::upper_bound(keys.begin(), keys.end(), time,
                             [](float t, const SkeletonData::Key& key) { return t < key.time; });
        // Before the first key its value holds already, after the last one that value stays. In
        // between, `after` is strictly later than `from`, so the division below never meets zero.
        const SkeletonData::Key& from = after == keys.begin() ? *after : *(after - 1);
        Vec2 value = from.value;
        if (after != keys.end() && after != keys.begin())
            value = Lerp(from.value, after->value,
                         Eased(from.ease, (time - from.time) / (after->time - from.time)));
        const auto target = std::size_t(timeline.target);
        switch (timeline.part) {
        case Part::Turn:
            pose.bones[target].turn = Lerp(pose.bones[target].turn, value.x, weight);
            break;
        case Part::Move:
            pose.bones[target].move = Lerp(pose.bones[target].move, value, weight);
            break;
        case Part::Scale:
            pose.bones[target].scale = Lerp(pose.bones[target].scale, value, weight);
            break;
        case Part::Alpha:
            pose.slots[target].alpha = Lerp(pose.slots[target].alpha, value.x, weight);
            break;
        case Part::Sprite:
            // Sprites and orders can't be blended; they switch at half weight.
            if (weight >= 0.5f) pose.slots[target].sprite = from.sprite;
            break;
        case Part::Order:
            if (weight >= 0.5f) pose.slots[target].order = int(from.value.x);
            break;
        }
    }
}

// Bones get no change at all here, since their resting places are added only in MakePose.
void SkeletonPlayer::Rest(Pose& pose) const {
    pose.bones.assign(_data->bones.size(), {});
    pose.slots.clear();
    for (const SkeletonData::Slot& slot : _data->slots)
        pose.slots.push_back({1, 0, slot.sprite});
}

// Needs `_data`; the callers check it first.
void SkeletonPlayer::MakePose() const {
    if (!std::exchange(_isStale, false)) return;
    Rest(_pose);
    for (const Track& track : _tracks) {
        const float mix = track.before ? track.mixed / std::max(_data->mixTime, 1e-3f) : 1;
        if (track.before) {
            const float length = track.before->length;
            const float time = track.beforeLooping == Looping::Yes ? std::fmod(track.beforeTime, length)
                                                                   : std::min(track.beforeTime, length);
            // The lowest track mixes from the whole old pose; the others fade out of what they overrule.
            Apply(*track.before, time, _pose, &track == &_tracks.front() ? 1 : 1 - mix);
        }
        if (!track.clip && &track != &_tracks.front()) continue;
        // Both clips are posed whole and then mixed. Laying the new clip over the old pose would
        // leave bones that only the old one moves where they are, until they jump at the end.
        if (mix < 1 && &track == &_tracks.front()) {
            Pose& next = _mixedIn;
            Rest(next);
            if (track.clip) Apply(*track.clip, track.time, next, 1);
            for (std::size_t i = 0; i < next.bones.size(); ++i) {
                BonePose& bone = _pose.bones[i];
                // From 350 to 10 degrees the difference of -340 becomes 20.
                const float turn = std::remainder(next.bones[i].turn - bone.turn, 360.f); // the short way
                bone = {bone.turn + turn * mix, Lerp(bone.move, next.bones[i].move, mix),
                        Lerp(bone.scale, next.bones[i].scale, mix)};
            }
            for (std::size_t i = 0; i < next.slots.size(); ++i) {
                // Worked out first, as the next line may overwrite the old alpha.
                const float alpha = Lerp(_pose.slots[i].alpha, next.slots[i].alpha, mix);
                if (mix >= 0.5f) _pose.slots[i] = next.slots[i];
                _pose.slots[i].alpha = alpha;
            }
        } else if (track.clip) {
            Apply(*track.clip, track.time, _pose, mix);
        }
    }

    _places.resize(_data->bones.size());
    for (std::size_t i = 0; i < _places.size(); ++i) {
        const SkeletonData::Bone& bone = _data->bones[i];
        const BonePose& pose = _pose.bones[i];
        const Transform own =
            Transform::Make(bone.position + pose.move, bone.turn + pose.turn, bone.scale * pose.scale);
        // The parent's place is ready because parents come before children.
        _places[i] = bone.parent < 0 ? own : _places[std::size_t(bone.parent)] * own;
    }
    _order.resize(_pose.slots.size());
    std::iota(_order.begin(), _order.end(), 0);
    if (std::any_of(_pose.slots.begin(), _pose.slots.end(), [](const SlotPose& s) { return s.order != 0; }))
        std::stable_sort(_order.begin(), _order.end(), [&](int a, int b) {
            // An order is a shift in places. Of three slots, the first with order 2 gets 2 against
            // 1 and 2: it passes the second, but on the tie stays behind the third.
            return a + _pose.slots[std::size_t(a)].order < b + _pose.slots[std::size_t(b)].order;
        });
}

Rect SkeletonPlayer::Bounds() const {
    if (!_data) return {};
    MakePose();
    Rect all;
    for (std::size_t i = 0; i < _pose.slots.size(); ++i) {
        const SlotPose& slot = _pose.slots[i];
        if (!slot.sprite || slot.alpha <= 0) continue;
        const Rect part = BoundsOf(slot.sprite->trimmed, _places[std::size_t(_data->slots[i].bone)]);
        // The first visible part replaces the empty rectangle, which would otherwise draw the
        // origin into the bounds.
        if (all.width <= 0) {
            all = part;
            continue;
        }
        const float left = std::min(all.x, part.x), bottom = std::min(all.y, part.y);
        all = {left, bottom, std::max(all.Right(), part.Right()) - left,
               std::max(all.Top(), part.Top()) - bottom};
    }
    return all;
}

std::optional<Transform> SkeletonPlayer::BoneAt(std::string_view bone) const {
    const int found = _data ? _data->FindBone(bone) : -1;
    if (found < 0) return std::nullopt;
    MakePose();
    return _places[std::size_t(found)];
}

void SkeletonPlayer::Paint(Painter& painter, const Transform& toFrame, Color tint, Ink ink) const {
    if (!_data) return;
    MakePose();
    for (const int index : _order) {
        const SlotPose& pose = _pose.slots[std::size_t(index)];
        const SkeletonData::Slot& slot = _data->slots[std::size_t(index)];
        if (!pose.sprite || pose.alpha <= 0) continue;
        Color color = tint * slot.tint;
        color.a *= pose.alpha;
        painter.Draw(*pose.sprite, toFrame * _places[std::size_t(slot.bone)], color, ink);
    }
}

} // namespace Purrfold
