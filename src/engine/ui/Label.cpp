/*
 * Keeps a text and its style, measures it for the layout and paints it. The setters here end in
 * Changed, which marks the laid-out block as stale and reports to the area. Wish then tells the
 * size the text would like, and Lay makes the block for the size it got, just before Paint or
 * LinkAt needs it. Without a TextLayout nothing is measured.
 */
#include "engine/ui/Label.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprites.h"
#include "engine/draw/WorldView.h"
#include "engine/ui/CommonSprites.h"

namespace Purrfold {

namespace {

// A row of the table below. SetStyle finds it by the number of a TextLook and WordsOf turns the
// row back into one, so a new look needs the same place in both.
struct Look {
    std::string_view name;
    float size;
    bool bold;
    Color color, outline;
};
constexpr Color cream = Color::FromBytes(255, 250, 235), brown = Color::FromBytes(110, 68, 48);
// As TextLook counts them.
constexpr Look looks[] = {
    {"Title", 36, true, cream, Color::FromBytes(96, 52, 40)},
    {"Button", 28, true, cream, Color::FromBytes(60, 50, 44, 170)},
    {"Heading", 28, true, brown, {0, 0, 0, 0}},
    {"Body", 24, false, brown, {0, 0, 0, 0}},
    {"Note", 20, false, Color::FromBytes(158, 120, 96), {0, 0, 0, 0}},
    {"Count", 24, true, cream, Color::FromBytes(74, 46, 40)},
};

std::vector<const Sprite*> FindSprites(std::string_view names) {
    std::vector<const Sprite*> found;
    while (!names.empty()) {
        // At the last word find gives npos, cut here to the length, and the second min keeps
        // remove_prefix inside the view. "a  b" gives two sprites: the empty word between the
        // spaces is skipped.
        const auto space = std::min(names.find(' '), names.size());
        if (space > 0) found.push_back(&Service<Sprites>().Get(names.substr(0, space)));
        names.remove_prefix(std::min(space + 1, names.size()));
    }
    return found;
}

const std::vector<const Sprite*>& PicturesOfAll() {
    auto& common = Service<CommonSprites>();
    // Looked up on first use. Styles point to the vector itself, which stays in the shared
    // CommonSprites.
    if (common.sprites.empty()) common.sprites = FindSprites(common.names);
    return common.sprites;
}

} // namespace

void Label::Changed() {
    _isStale = true;
    OwnArea().LayoutChanged();
}

void Component::SetText(const Object& above, std::string_view path, std::string text) {
    const Object* object = above.Child(path);
    if (Label* label = object ? object->Find<Label>() : nullptr)
        label->SetText(std::move(text));
    else
        LogError("[" + above.name + "] has no text \"" + std::string(path) + "\"");
}

void Label::SetText(std::string text) {
    // Setting the same text again costs no new layout.
    if (text == _text) return;
    _text = std::move(text);
    Changed();
}

void Label::SetStyle(TextLook name) {
    const Look& look = looks[std::size_t(name)];
    // Pictures given earlier by SetSprites stay. Alignment, wrapping and spacing are also left as
    // they were.
    if (!_style.sprites) _style.sprites = &PicturesOfAll();
    _style.size = look.size;
    _style.bold = look.bold;
    _style.outline = look.outline;
    _style.color = look.color;
    Changed();
}

void Label::SetSize(float size) {
    _style.size = size;
    Changed();
}
void Label::SetBold(bool bold) {
    _style.bold = bold;
    Changed();
}
void Label::SetColor(Color color) {
    // The colour is part of the style handed to TextLayout, so it takes a new block; _tint is
    // applied only when drawing.
    _style.color = color;
    Changed();
}
void Label::SetAlign(TextAlign align) {
    _style.align = align;
    Changed();
}
void Label::SetVertical(TextVertical vertical) {
    _style.vertical = vertical;
    Changed();
}
void Label::SetLineSpacing(float spacing) {
    _style.lineSpacing = spacing;
    Changed();
}
void Label::SetOutline(Color outline) {
    _style.outline = outline;
    Changed();
}
void Label::SetSmallestSize(float size) {
    _style.smallestSize = size;
    Changed();
}
void Label::SetWraps(bool wraps) {
    _style.wraps = wraps;
    Changed();
}
void Label::SetSprites(std::string_view names) {
    _sprites = FindSprites(names);
    // Points into this label, so the style must not outlive it.
    _style.sprites = &_sprites;
    Changed();
}

void Label::Wish(Axis axis, SizeWish& wish) const {
    auto* texts = GameContext::Current().Find<TextLayout>();
    if (!texts) return;
    // The height of a wrapping text depends on the width its area already has, which is why
    // Interface::Arrange does the X axis first.
    const float width = _style.wraps && axis == Axis::Y ? OwnArea().Size().x : 0;
    // Rounded up, 41.2 to 42, so the area isn't a fraction too small for its text.
    wish.preferred =
        std::max(wish.preferred, std::ceil(Along(texts->Lay(_text, _style, {width, 0}).size, axis)));
}

void Label::Lay() const {
    auto* texts = GameContext::Current().Find<TextLayout>();
    const Vec2 size = OwnArea().Size();
    // Keeps the block while text, style, size and the version of the TextLayout are unchanged. The
    // flag covers text and style, which aren't compared here.
    if (!texts || (!_isStale && _laidFor == size && _version == texts->Version())) return;
    _block = texts->Lay(_text, _style, size);
    _laidFor = size;
    _version = texts->Version();
    _isStale = false;
}

void Label::Paint(Brush& brush, const Transform& toFrame) {
    const Rect area = OwnArea().Local();
    if (_text.empty() || !BoundsOf(area, toFrame).Overlaps(brush.clip)) return;
    Lay();
    // A shifted text can reach beyond its area and is cut there. The condition must match the one
    // at PopClip.
    if (_shift != 0) brush.painter.PushClip(BoundsOf(area, toFrame));
    const Transform place = toFrame * Transform{1, 0, 0, 1, area.Min() + Vec2{_shift, 0}};
    brush.painter.DrawText(_block, place, _tint * brush.tint);
    if (_shift != 0) brush.painter.PopClip();
}

float Label::WidthOf(const std::string& text) const {
    auto* texts = GameContext::Current().Find<TextLayout>();
    if (!texts || text.empty()) return 0;
    // The bar puts spaces at the end of the text inside the measured line; its own width is then
    // taken off: 34 - 4 = 30.
    return texts->Lay(text + "|", _style, {}).size.x - texts->Lay("|", _style, {}).size.x;
}

float Label::LineHeight() const {
    auto* texts = GameContext::Current().Find<TextLayout>();
    // Two lines less one leave the step from line to line: 58 - 26 = 32. Without a TextLayout the
    // font size stands in.
    return texts ? texts->Lay("|\n|", _style, {}).size.y - texts->Lay("|", _style, {}).size.y : _style.size;
}

std::string Label::LinkAt(Vec2 framePoint) const {
    // The links belong to the block, so it has to be up to date before they are searched.
    Lay();
    // Link areas count from the corner of the area, not from the object's origin.
    const Vec2 point = Owner().WorldTransform().Inverse().Apply(framePoint) - OwnArea().Local().Min();
    for (const auto& link : _block.links)
        if (link.area.Contains(point)) return link.id;
    return {};
}

const std::vector<std::pair<std::string_view, TextLook>>& WordsOf(TextLook) {
    // Built once from the table, where the distance from its start is the TextLook: "Button" gives
    // 1.
    static const auto words = [] {
        std::vector<std::pair<std::string_view, TextLook>> all;
        for (const Look& look : looks)
            all.emplace_back(look.name, TextLook(&look - looks));
        return all;
    }();
    return words;
}
const std::vector<std::pair<std::string_view, TextAlign>>& WordsOf(TextAlign) {
    static const std::vector<std::pair<std::string_view, TextAlign>> words{
        {"left", TextAlign::Left}, {"center", TextAlign::Center}, {"right", TextAlign::Right}};
    return words;
}
const std::vector<std::pair<std::string_view, TextVertical>>& WordsOf(TextVertical) {
    static const std::vector<std::pair<std::string_view, TextVertical>> words{
        {"top", TextVertical::Top}, {"middle", TextVertical::Middle}, {"bottom", TextVertical::Bottom}};
    return words;
}

} // namespace Purrfold
