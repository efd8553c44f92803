/*
 * Shows a number that is either set at once or runs to its new value, while the icon bounces and
 * the difference floats by. _shown is what stands on screen at this moment, so a run that is
 * interrupted goes on from there.
 */
#include "ui/hud/Counter.h"

#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"

namespace Purrfold {

void Counter::OnCreated() {
    _text = &Owner().NeedChild("Text").Need<Label>();
}

void Counter::SetPicture(const Sprite* picture) {
    Owner().NeedChild("Icon").Need<Image>().SetSprite(picture);
}
void Counter::SetFill(float part) {
    Object& fill = Owner().NeedChild("Fill");
    // Some counters of the HUD start with the bar hidden; the first value brings it out.
    fill.SetActive(true);
    fill.Need<ProgressBar>().SetValue(std::clamp(part, 0.f, 1.f));
}

void Counter::Show(int amount) {
    // A run still under way would write its own numbers over this one.
    Service<Tweens>().Kill(*this);
    Write(amount);
}
void Counter::Write(int amount) {
    _shown = amount;
    _text->SetText(std::to_string(amount));
}

void Counter::ChangeTo(int amount, int by) {
    Service<Tweens>().Kill(*this);
    // From 10 to 15, stopped at 12 by a change to 20, it counts from 12 to 20.
    Tween::Value<float>(*this, float(_shown), float(amount), 0.4f,
                        [this](float now) { Write(int(std::lround(now))); });
    Bounce();
    if (by != 0) FloatAway(by);
}

void Counter::Bounce() {
    Object& icon = Owner().NeedChild("Icon");
    Service<Tweens>().Kill(icon);
    // Back to full size first, or a bounce cut short would leave the icon too large or small.
    icon.SetScale(1);
    Tween::PunchScale(icon, {0.25f, 0.25f}, 0.4f, 4, 0.5f);
}

void Counter::FloatAway(int by) {
    Object& object = Owner().AddChild("Change");
    Area& area = Area::Of(object);
    area.SetAnchor({0.5f, 0});
    area.SetSize({160, 36});
    // What comes rises into the number, what goes sinks away from it.
    constexpr Vec2 near{0, -10}, far{0, -50};
    area.SetAnchoredPosition(by > 0 ? far : near);
    auto& label = object.Add<Label>();
    label.SetStyle(TextLook::Count);
    label.SetAlign(TextAlign::Center);
    label.SetColor(by > 0 ? Color::FromBytes(214, 255, 168) : Color::FromBytes(255, 190, 170));
    // A negative number brings its own sign.
    label.SetText((by > 0 ? "+" : "") + std::to_string(by));
    Tween::MoveAnchored(area, by > 0 ? near : far, 1).With(Ease::OutQuad);
    // Gone after 1.16 seconds, when the move of one second is over. Each change has its own
    // object, so several may float at once.
    Tween::Fade(label, 0, 0.5f).Delay(0.66f).OnComplete([&object] { object.Destroy(); });
}

} // namespace Purrfold
