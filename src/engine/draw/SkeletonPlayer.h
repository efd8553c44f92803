// Plays a skeleton's clips and paints the pose, in the world or in the interface.
#pragma once

#include "engine/base/Signal.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Skeleton.h"

#include <optional>

namespace Purrfold {

enum class Looping { No, Yes };

class SkeletonPlayer {
public:
    Signal<const std::string&> event; // a moment that the clip names
    Signal<int> ended;                // the clip of this track came to its end, or began anew

    SkeletonPlayer() = default;
    explicit SkeletonPlayer(std::shared_ptr<const SkeletonData> data) { SetData(std::move(data)); }

    // Another figure at any time; it goes on with the clips that it has as well.
    void SetData(std::shared_ptr<const SkeletonData> data);
    const SkeletonData* Data() const { return _data.get(); }

    bool Has(std::string_view clip) const { return _data && _data->FindClip(clip); }
    // Higher tracks overrule lower ones in what they move. False when there is no such clip: the old one goes
    // on.
    bool Play(std::string_view clip, Looping looping = Looping::Yes, int track = 0);
    // After the present one has ended, or at the end of its round.
    bool PlayNext(std::string_view clip, Looping looping = Looping::Yes, int track = 0);
    void Stop(int track);
    std::string_view Playing(int track = 0) const;

    void SetTimeScale(float scale) { _timeScale = scale; }
    void SetTime(float seconds, int track = 0); // so that a crowd doesn't breathe as one
    void Advance(float seconds);

    // Around what is seen of the present pose, in the skeleton's units.
    Rect Bounds() const;
    std::optional<Transform> BoneAt(std::string_view bone) const;
    void Paint(Painter& painter, const Transform& toFrame, Color tint = {}, Ink ink = Ink::Plain) const;

private:
    struct BonePose {
        float turn = 0;
        Vec2 move, scale{1, 1};
    };
    struct SlotPose {
        float alpha = 1;
        int order = 0;
        const Sprite* sprite = nullptr;
    };
    struct Pose {
        std::vector<BonePose> bones;
        std::vector<SlotPose> slots;
    };
    struct Track {
        const SkeletonData::Clip* clip = nullptr;
        const SkeletonData::Clip* next = nullptr;
        Looping looping = Looping::Yes, nextLooping = Looping::Yes;
        float time = 0;
        // What it comes from, while they mix.
        const SkeletonData::Clip* before = nullptr;
        Looping beforeLooping = Looping::No;
        float beforeTime = 0, mixed = 0;
        bool hasEnded = false;
    };
    Track& TrackAt(int track);
    static void Start(Track& track, const SkeletonData::Clip* clip, Looping looping);
    void Move(Track& track, int number, float seconds);
    static void Apply(const SkeletonData::Clip& clip, float time, Pose& pose, float weight);
    void Rest(Pose& pose) const;
    void MakePose() const;

    std::shared_ptr<const SkeletonData> _data;
    std::vector<Track> _tracks;
    float _timeScale = 1;
    // Made when first asked for after a change.
    mutable bool _isStale = true;
    mutable Pose _pose, _mixedIn;
    mutable std::vector<Transform> _places; // of the bones
    mutable std::vector<int> _order;        // of the slots, back to front
};

} // namespace Purrfold
