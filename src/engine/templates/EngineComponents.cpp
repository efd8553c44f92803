// The engine's components, as templates know them: a line for each.
#include "engine/draw/ParticleView.h"
#include "engine/draw/SkeletonView.h"
#include "engine/draw/SpriteView.h"
#include "engine/draw/WorldCamera.h"
#include "engine/templates/ComponentRegistry.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/Effect.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/LazyGrid.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"

namespace Purrfold {

namespace {

// Takes one value, as a Setting needs, and spreads it over a setter with two. The text "top"
// arrives as min and max both at (0.5, 1).
void SetAnchors(Area& area, Anchors anchors) {
    area.SetAnchors(anchors.min, anchors.max);
}
// Padding's shorter forms are filled in by then: "10 20" arrives as 10 left and right, 20 bottom
// and top.
void SetMargins(Area& area, Padding p) {
    area.SetMargins(p.left, p.bottom, p.right, p.top);
}
// Written for Drawable, so one function serves the world canvas, sprites, skeletons and particles
// below.
void SetLayer(Drawable& drawable, const std::string& name) {
    drawable.SetSortingLayer(SortingLayer(name));
}
// "0 10" becomes SetRange(0, 10). A lone number fills both halves of a Vec2, so "5" gives a range
// from 5 to 5.
void SetRange(Slider& slider, Vec2 range) {
    slider.SetRange(range.x, range.y);
}
// The clip is played through the view's player, a field, which a pointer to a setter of
// SkeletonView couldn't reach.
void SetClip(SkeletonView& figure, const std::string& clip) {
    figure.player.Play(clip);
}
// Reading this setting just copies the name; the effect is loaded when the setting is applied. A
// wrong name therefore throws at that point, later than a wrong number or sprite would.
void SetEffect(ParticleView& particles, const std::string& name) {
    auto settings = ParticleSettings::Load(name);
    if (!settings) throw std::runtime_error(settings.Reason());
    particles.SetSettings(std::move(*settings));
}

} // namespace

// Each Add ties a name used in templates to a class and its settings. How a text is read follows
// from the type in the setter's signature. Prepare casts the component to the setter's class by
// static_cast, unchecked, so a setter must belong to the class added or to a base of it. Adding a
// name a second time replaces the first entry.
ComponentRegistry::ComponentRegistry() {
    // clang-format off
    Add<Area>("Area", {{"anchors", SetAnchors}, {"pivot", &Area::SetPivot}, {"size", &Area::SetSizeDelta}, {"position", &Area::SetAnchoredPosition}, {"margins", SetMargins}});
    Add<Canvas>("Canvas", {{"order", &Canvas::SetSortingOrder}, {"needed-width", &Canvas::SetNeededWidth}});
    Add<WorldCanvas>("WorldCanvas", {{"layer", SetLayer}, {"order", &Drawable::SetSortingOrder}});
    Add<AlphaGroup>("AlphaGroup", {{"alpha", &AlphaGroup::SetAlpha}, {"interactable", &AlphaGroup::SetInteractable}, {"blocks-touches", &AlphaGroup::SetBlocksTouches}});
    Add<ClipMask>("ClipMask");

    // SetSprite has several overloads, so SettingOf names the parameter type; a bare pointer would
    // be ambiguous.
    Add<Image>("Image", {SettingOf<const Sprite*>("sprite", &Image::SetSprite), {"color", &Image::SetTint}, {"alpha", &Image::SetAlpha}, {"keeps-aspect", &Image::SetKeepsAspect}, {"flipped", &Image::SetFlip}, {"grey", &Image::SetGrey}, {"fill-method", &Image::SetFillMethod}, {"fill", &Image::SetFill}, {"catches-touch", &Image::SetCatchesTouch}});
    // Settings are applied in the order listed, so the text is set when style, size and wrapping
    // already stand.
    Add<Label>("Label", {{"style", &Label::SetStyle}, {"size", &Label::SetSize}, {"smallest-size", &Label::SetSmallestSize}, {"color", &Label::SetColor}, {"outline", &Label::SetOutline}, {"bold", &Label::SetBold}, {"align", &Label::SetAlign}, {"vertical", &Label::SetVertical}, {"line-spacing", &Label::SetLineSpacing}, {"wraps", &Label::SetWraps}, {"sprites", &Label::SetSprites}, {"catches-touch", &Label::SetCatchesTouch}, {"text", &Label::SetText}});
    Add<Figure>("Figure", {{"skeleton", &Figure::SetSkeleton}, {"clip", &Figure::SetClip}, {"fits", &Figure::SetFits}, {"flipped", &Figure::SetFlip}, {"color", &Figure::SetTint}});
    Add<Effect>("Effect", {{"effect", &Effect::SetEffect}});

    // These setters belong to Pressable, so Button and Toggle must both stay derived from it.
    Add<Button>("Button", {{"interactable", &Pressable::SetInteractable}, {"sound", &Pressable::SetSound}, {"pressed-scale", &Pressable::SetPressedScale}});
    Add<Toggle>("Toggle", {{"interactable", &Pressable::SetInteractable}, {"sound", &Pressable::SetSound}, {"pressed-scale", &Pressable::SetPressedScale}, {"on", &Toggle::SetOn}});
    Add<TextLinks>("TextLinks");
    Add<ProgressBar>("ProgressBar", {{"value", &ProgressBar::SetValue}});
    // Range before step before value: the value is set on a slider that already has its ends.
    Add<Slider>("Slider", {{"range", SetRange}, {"step", &Slider::SetStep}, {"value", &Slider::SetAmount}});
    Add<DropDown>("DropDown", {{"option", &DropDown::SetOptionTemplate}});
    Add<TextField>("TextField", {{"longest", &TextField::SetLongest}, {"hidden", &TextField::SetHidden}, {"many-lines", &TextField::SetManyLines}, {"text", &TextField::SetText}});
    Add<ScrollView>("ScrollView", {{"horizontal", &ScrollView::SetHorizontal}, {"vertical", &ScrollView::SetVertical}, {"inertia", &ScrollView::SetInertia}, {"elastic", &ScrollView::SetElastic}, {"wheel-step", &ScrollView::SetScrollStep}, {"tap-speed", &ScrollView::SetTapSpeed}});
    Add<LazyGrid>("LazyGrid", {{"template", &LazyGrid::SetCellTemplate}, {"cell", &LazyGrid::SetCell}, {"spacing", &LazyGrid::SetSpacing}, {"padding", &LazyGrid::SetPadding}});

    // One list for rows and columns, copied into both entries by Add, so a setting added here
    // reaches the two of them. It names setters of Layout and LineLayout, so both classes have to
    // derive from these.
    const std::vector<Setting> line{{"padding", &Layout::SetPadding}, {"align", &Layout::SetAlign}, {"spacing", &LineLayout::SetSpacing}, {"child-width", &LineLayout::SetChildWidth}, {"child-height", &LineLayout::SetChildHeight}, {"reversed", &LineLayout::SetReversed}};
    Add<RowLayout>("Row", line);
    Add<ColumnLayout>("Column", line);
    Add<GridLayout>("Grid", {{"padding", &Layout::SetPadding}, {"align", &Layout::SetAlign}, {"cell", &GridLayout::SetCell}, {"spacing", &GridLayout::SetSpacing}, {"columns", &GridLayout::SetColumns}, {"rows", &GridLayout::SetRows}, {"corner", &GridLayout::SetCorner}});
    Add<LayoutElement>("LayoutElement", {{"preferred", &LayoutElement::SetPreferred}, {"flexible", &LayoutElement::SetFlexible}, {"ignored", &LayoutElement::SetIgnored}});
    Add<TextFitter>("TextFitter", {{"most", &TextFitter::SetMost}});
    Add<ContentFitter>("ContentFitter", {{"width", &ContentFitter::SetWidth}, {"height", &ContentFitter::SetHeight}});
    Add<AspectFitter>("AspectFitter", {{"ratio", &AspectFitter::SetRatio}, {"rule", &AspectFitter::SetRule}});

    Add<SpriteView>("Sprite", {SettingOf<const Sprite*>("sprite", &SpriteView::SetSprite), {"color", &SpriteView::SetTint}, {"alpha", &SpriteView::SetAlpha}, {"layer", SetLayer}, {"order", &Drawable::SetSortingOrder}});
    // Skeleton stands before clip, so the player is asked for a clip after the skeleton has been
    // set.
    Add<SkeletonView>("Skeleton", {{"skeleton", &SkeletonView::SetSkeleton}, {"clip", SetClip}, {"color", &SkeletonView::SetTint}, {"flipped", &SkeletonView::SetFlip}, {"layer", SetLayer}, {"order", &Drawable::SetSortingOrder}});
    Add<ParticleView>("Particles", {{"effect", SetEffect}, {"layer", SetLayer}, {"order", &Drawable::SetSortingOrder}});
    Add<DrawGroup>("DrawGroup", {{"alpha", &DrawGroup::SetAlpha}});
    Add<WorldCamera>("WorldCamera", {{"size", &WorldCamera::SetOrthographicSize}});
    // clang-format on
}

} // namespace Purrfold
