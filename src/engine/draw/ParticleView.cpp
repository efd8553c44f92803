/*
 * Reads an effect's settings and runs its particles. StartEmitting puts the burst into _due,
 * OnUpdate moves and removes particles and then emits as many as are due, and Paint derives size
 * and colour from each one's age. Positions are relative to the emitter.
 */
#include "engine/draw/ParticleView.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/draw/JsonValues.h"
#include "engine/draw/Painter.h"
#include "engine/files/Resources.h"
#include "engine/scene/Object.h"
#include "engine/time/Clocks.h"

#include <nlohmann/json.hpp>

namespace Purrfold {

// Fields that are absent keep their defaults; only "sprites" must be there. Whatever throws on the
// way becomes a Failure that names the file.
Result<ParticleSettings> ParticleSettings::Load(const std::string& name) {
    const auto text = Service<Resources>().LoadText("Effects/" + name, "json");
    if (!text) return Failure{text.Reason()};
    try {
        // The last argument lets the file contain comments.
        const auto json = nlohmann::json::parse(*text, nullptr, true, true);
        ParticleSettings settings;
        const auto number = [&](const char* field, float& value) { value = json.value(field, value); };
        // A single number sets both ends, so 2 means exactly 2, and a pair such as [1, 3] sets a
        // range.
        const auto range = [&](const char* field, ParticleRange& value) {
            if (!json.contains(field)) return;
            const auto& found = json.at(field);
            if (found.is_number())
                value.from = value.to = found.get<float>();
            else
                value = {found.at(0).get<float>(), found.at(1).get<float>()};
        };
        const auto color = [&](const char* field, Color& value) {
            if (json.contains(field)) value = ReadColor(json.at(field));
        };
        for (const auto& sprite : json.at("sprites"))
            settings.sprites.push_back(&Service<Sprites>().Get(sprite.get<std::string>()));
        settings.burst = json.value("burst", settings.burst);
        number("rate", settings.rate);
        number("duration", settings.duration);
        range("life", settings.life);
        range("speed", settings.speed);
        number("direction", settings.direction);
        number("spread", settings.spread);
        if (json.contains("area")) settings.area = ReadVec2(json.at("area"));
        if (json.contains("gravity")) settings.gravity = ReadVec2(json.at("gravity"));
        number("drag", settings.drag);
        range("size", settings.size);
        range("turn", settings.turn);
        range("spin", settings.spin);
        number("startSize", settings.startSize);
        number("endSize", settings.endSize);
        color("color1", settings.color1);
        // Must stand between the two reads: a file with color1 alone then gets particles of one
        // colour.
        settings.color2 = settings.color1;
        color("color2", settings.color2);
        color("endColor", settings.endColor);
        number("fadeIn", settings.fadeIn);
        number("fadeOut", settings.fadeOut);
        settings.isLight = json.value("isLight", false);
        settings.staysBehind = json.value("staysBehind", false);
        return settings;
    } catch (const std::exception& error) {
        return Failure{"Effects/" + name + ".json: " + error.what()};
    }
}

ParticleView::ParticleView(const std::string& effect) {
    auto settings = ParticleSettings::Load(effect);
    if (settings) {
        SetSettings(std::move(*settings));
    } else {
        LogError("[ParticleView] " + settings.Reason());
        // With nothing emitted and nothing in the air, IsOver holds at once, so an object waiting
        // for the end isn't kept forever.
        _isEmitting = false;
    }
}

// Particles in the air stay, but fade, shrink and fall by the new settings from now on.
void ParticleView::SetSettings(ParticleSettings settings) {
    _settings = std::move(settings);
    StartEmitting();
}

// Only particles emitted later get these; the others carry their own colour.
void ParticleView::SetColors(Color color1, Color color2) {
    _settings.color1 = color1;
    _settings.color2 = color2;
}

void ParticleView::StartEmitting() {
    _isEmitting = true;
    _emittingFor = 0;
    // The burst isn't emitted here but by the next OnUpdate.
    _due = float(_settings.burst);
}

float ParticleView::Pick(ParticleRange range) {
    // Maps a chance from 0 to 1 onto the range: 0.25 in 2 to 6 gives 3.
    return std::uniform_real_distribution<float>(0, 1)(_chance) * (range.to - range.from) + range.from;
}

void ParticleView::Emit() {
    if (_settings.sprites.empty()) return;
    // The spread is centred on the direction: 90 with a spread of 60 gives 60 to 120 degrees.
    const float angle = (_settings.direction + Pick({-0.5f, 0.5f}) * _settings.spread) * Pi / 180;
    const float part = Pick({0, 1});
    // Cutting off the fraction gives the index: with 3 sprites, 2.7 picks the last. The limit
    // covers a float that is rounded up to the full count.
    const auto sprite =
        std::min(std::size_t(Pick({0, float(_settings.sprites.size())})), _settings.sprites.size() - 1);
    // The life is at least 0.01 seconds, because Paint divides by it.
    _particles.push_back({_settings.sprites[sprite],
                          Vec2{Pick({-0.5f, 0.5f}), Pick({-0.5f, 0.5f})} * _settings.area,
                          Vec2{std::cos(angle), std::sin(angle)} * Pick(_settings.speed), 0,
                          std::max(Pick(_settings.life), 0.01f), Pick(_settings.size), Pick(_settings.turn),
                          Pick(_settings.spin), Lerp(_settings.color1, _settings.color2, part)});
}

void ParticleView::OnUpdate() {
    const float delta = Service<Clocks>().GameDelta();
    // The way since the last update. In the first one there is no earlier place, so it is zero.
    const Vec2 place = Owner().WorldPosition(), way = place - std::exchange(_place, place).value_or(place);
    for (Particle& particle : _particles) {
        // Undoes the emitter's move: when it goes 3 to the right, its particles go 3 to the left
        // of it.
        if (_settings.staysBehind) particle.position -= way;
        particle.age += delta;
        particle.velocity += _settings.gravity * delta;
        // Never below 0, or a long frame would turn the particle round: a drag of 2 gives 0.8 for
        // 0.1 seconds and 0 for a whole one.
        particle.velocity *= std::max(0.f, 1 - _settings.drag * delta);
        particle.position += particle.velocity * delta;
        particle.turn += particle.spin * delta;
    }
    std::erase_if(_particles, [](const Particle& p) { return p.age >= p.life; });
    if (_isEmitting) {
        _emittingFor += delta;
        // The fraction stays for later frames: at a rate of 10 and 0.016 seconds a frame, 0.16 is
        // added, and the seventh frame emits one.
        _due += _settings.rate * delta;
        for (; _due >= 1; --_due)
            Emit();
        // Without a rate the burst is all there is, and it has just been emitted.
        const bool wasOnlyBurst = _settings.rate <= 0;
        if (wasOnlyBurst || (_settings.duration > 0 && _emittingFor >= _settings.duration))
            _isEmitting = false;
    }
    if (_destroysItself && IsOver()) Owner().Destroy();
}

void ParticleView::Paint(Painter& painter, const Transform& toFrame, float alpha) {
    for (const Particle& particle : _particles) {
        // Below 1, since OnUpdate removes particles that reach their life.
        const float age = particle.age / particle.life;
        const float size = particle.size * Lerp(_settings.startSize, _settings.endSize, age);
        Color color = Lerp(particle.color, particle.color * _settings.endColor, age);
        // With a fadeIn of 0.1 the particle is half visible at age 0.05; a fadeOut of 0.4 halves
        // it at 0.8. Zero means no fading, and would divide by zero.
        if (_settings.fadeIn > 0) color.a *= std::min(1.f, age / _settings.fadeIn);
        if (_settings.fadeOut > 0) color.a *= std::min(1.f, (1 - age) / _settings.fadeOut);
        color.a *= alpha;
        painter.Draw(*particle.sprite,
                     toFrame * Transform::Make(particle.position, particle.turn, {size, size}), color,
                     _settings.isLight ? Ink::Light : Ink::Plain);
    }
}

} // namespace Purrfold
