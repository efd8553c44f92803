// An emitter of small sprites that fly, turn, grow and fade.
#pragma once

#include "engine/base/Result.h"
#include "engine/draw/WorldView.h"

#include <optional>
#include <random>
#include <string>
#include <vector>

namespace Purrfold {

struct Sprite;

// Chosen anew for each particle, between the two.
struct ParticleRange {
    float from = 0, to = 0;
};

struct ParticleSettings {
    std::vector<const Sprite*> sprites; // one of them for each particle
    float rate = 10;                    // a second
    int burst = 0;                      // at once, at the start
    float duration = 0;                 // seconds of emitting; 0: until told to stop
    ParticleRange life{1, 1};
    ParticleRange speed{1, 1};
    float direction = 90, spread = 360; // degrees
    Vec2 area;                          // where they start, around the emitter
    Vec2 gravity;
    float drag = 0; // part of the speed lost in a second
    ParticleRange size{1, 1}, turn{0, 360}, spin{0, 0};
    float startSize = 1, endSize = 0;    // over the life, times the size
    Color color1, color2;                // each starts with a colour between the two
    Color endColor;                      // times the start colour, at the end of the life
    float fadeIn = 0.1f, fadeOut = 0.4f; // parts of the life
    bool isLight = false;                // adds to what lies below
    bool staysBehind = false;            // a trail: the emitter moves away from them

    // Reads `content/Effects/<name>.json`.
    static Result<ParticleSettings> Load(const std::string& name);
};

class ParticleView : public Drawable {
public:
    ParticleView() = default;
    explicit ParticleView(const std::string& effect);
    explicit ParticleView(ParticleSettings settings) { SetSettings(std::move(settings)); }

    void SetSettings(ParticleSettings settings);
    void SetColors(Color color1, Color color2);
    // Those in the air live on.
    void StopEmitting() { _isEmitting = false; }
    void StartEmitting();
    bool IsOver() const { return !_isEmitting && _particles.empty(); }
    // The object goes when the last particle has gone.
    void DestroyWhenOver() { _destroysItself = true; }

    void OnUpdate() override;

protected:
    void Paint(Painter& painter, const Transform& toFrame, float alpha) override;

private:
    struct Particle {
        const Sprite* sprite;
        Vec2 position, velocity;
        float age, life, size, turn, spin;
        Color color;
    };
    float Pick(ParticleRange range);
    void Emit();

    ParticleSettings _settings;
    std::vector<Particle> _particles;
    std::minstd_rand _chance{std::random_device{}()}; // looks never disturb the game's own chance
    float _emittingFor = 0, _due = 0;
    std::optional<Vec2> _place; // of the emitter, in the last frame
    bool _isEmitting = true, _destroysItself = false;
};

} // namespace Purrfold
