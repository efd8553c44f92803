/*
 * Lets a ParticleView live on the object but paints it with the interface, enlarged from world
 * units to interface units.
 */
#include "engine/ui/Effect.h"

namespace Purrfold {

ParticleView& Effect::Particles() {
    if (!_particles) _particles = &Owner().Add<Inside>();
    return *_particles;
}

void Effect::SetEffect(const std::string& name) {
    auto settings = ParticleSettings::Load(name);
    if (!settings) throw std::runtime_error(settings.Reason());
    Particles().SetSettings(std::move(*settings));
}

void Effect::Paint(Brush& brush, const Transform& toFrame) {
    if (!_particles) return;
    constexpr float scale = InterfaceUnitsPerWorldUnit;
    // Of the brush's tint only the alpha reaches the particles.
    _particles->Paint(brush.painter, toFrame * Transform{scale, 0, 0, scale, {}}, brush.tint.a);
}

} // namespace Purrfold
