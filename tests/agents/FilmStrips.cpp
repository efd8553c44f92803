// Film strips: the frames of each clip side by side, for looking at.
#include "engine/draw/SkeletonView.h"
#include "engine/testing/PlayTest.h"

using namespace Purrfold;

namespace {

// Draws animation clips as rows of still frames and saves each set as a picture. Film lays out the
// grid, and the tests only hand it skeletons and clip names. A skeleton or clip that can't be
// found fails the test, but how the frames look is left to the viewer.
constexpr int framesInStrip = 8;

// One row a clip, from its beginning to its end.
void Film(const std::string& skeleton, std::vector<std::string> clips, float size = 1) {
    PlayTest play({1280, 110 + 110 * float(clips.size())});
    play.OpenCamera();
    const auto data = Service<Skeletons>().Get(skeleton);
    ASSERT_TRUE(data);
    // Rows lie 1.25 apart from the top down, centred a little below the middle: four clips start
    // at 1.36 and end at -2.39.
    float y = 0.62f * float(clips.size() - 1) - 0.5f;
    for (const std::string& name : clips) {
        const SkeletonData::Clip* clip = data->FindClip(name);
        ASSERT_TRUE(clip) << skeleton << " " << name;
        for (int i = 0; i < framesInStrip; ++i) {
            Object& object = play.CurrentScene().AddObject("Frame");
            // Centred around zero: eight frames reach from -5.25 to 5.25.
            object.SetPosition({1.5f * (float(i) - float(framesInStrip - 1) / 2), y});
            object.SetScale(size);
            auto& figure = object.Add<SkeletonView>(skeleton);
            figure.player.Play(name);
            // Holds the pose while the scene runs on to the picture.
            figure.player.SetTimeScale(0);
            // Divided by 8 and not by 7, so the last frame stands at 7/8 of the clip and a loop
            // doesn't show its start twice.
            figure.player.SetTime(clip->length * float(i) / float(framesInStrip));
        }
        y -= 1.25f;
    }
    play.Frames(2);
    // Only the part before the slash and the first clip go into the name: cat/ginger with walk
    // first gives film_cat_walk.
    play.SavePicture(
        "film_" + (skeleton.find('/') == skeleton.npos ? skeleton : skeleton.substr(0, skeleton.find('/'))) +
        "_" + clips.front());
}

TEST(FilmStrips, EveryClipMoves) {
    Film("butterfly", {"fly"});
    Film("gull", {"fly"});
    Film("cat/ginger", {"walk", "carry", "collects_energy", "throw"});
    Film("cat/tabby", {"cheer", "play", "going_sleep", "sleep"});
    Film("cat/calico", {"idle", "cat_idle01", "cat_idle02", "cat_flying_cloud"});
    Film("cat/tuxedo", {"player_moves_cloud", "death"});
    Film("enemy_slime/queen", {"idle", "walk", "death"});
    Film("enemy_mouse", {"idle", "walk", "death"});
    Film("enemy_raven", {"idle", "walk", "death"});
    Film("automerger/bunny/2", {"idle", "cat_flying_cloud", "collects_energy", "sleep"});
}

TEST(FilmStrips, PastimesAndMischief) {
    Film("cat/siamese", {"yawn", "stretch", "butterfly"});
    Film("enemy_mouse", {"attack"});
    Film("enemy_raven", {"attack"});
}

} // namespace
