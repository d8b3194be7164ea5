/*
 * Lays out styled text in its rectangle and turns it into quads, with support for carets,
 * selection and scrolling while it is edited. The fields are parsed into characters, which are
 * laid out for the present room, and carets, hit positions and quads are all derived from that
 * layout. Each stage is kept in the cache and redone when its inputs change, so fields can be set
 * freely without a call to refresh.
 */
#include "engine/ui/text.h"

#include "engine/scene/fields.h"
#include "engine/ui/atlas.h"
#include "engine/ui/font.h"
#include "engine/ui/text_layout.h"

namespace engine {
namespace {

constexpr float kCaretWidth = 2;
constexpr Color kSelectionColor{0.3f, 0.65f, 1, 0.5f};

// Spare width times the alignment's share: a line of 140 in a room of 200 starts at 30 with a
// share of 0.5. A line wider than the room gives a negative start.
float LineX(const TextLayout::Line& line, float roomWidth, Alignment align) {
    return (roomWidth - line.width) * AlignmentShare(align).x;
}

}  // namespace

ENGINE_COMPONENT(Text);

/// What has been worked out from the fields, each part when first asked for.
struct Text::Cache {
    // The inputs of the layout, in the order in which FreshCache ties them. A new field that
    // affects the layout has to join both lists, or changing it would leave an old layout in use.
    // The room is tracked apart, in layoutIsFor.
    std::tuple<std::string, int, bool, bool, bool, bool, bool, int, float, float> fields;
    std::vector<StyledCharacter> characters;
    TextLayout::Options options;
    std::optional<float> naturalWidth, heightIsFor;
    float height = 0;
    std::optional<Vec2> layoutIsFor;
    TextLayout layout;
    std::uint64_t layoutVersion = 0;

    TextLayout Lay(float maxWidth, float share = 1) const {
        return {characters, {options.fontSize, options.lineSpacing, maxWidth, options.scale * share}};
    }

    /// Lays it at the first size, from the full one down to `least`, that fits the room. On a plate, which is less
    /// than three lines high, a letter or two would look lost on the second: the text rather stays on one, unless that
    /// makes it much smaller.
    TextLayout Fit(float maxWidth, Vec2 room, float least) const {
        constexpr float kMuchSmaller = 0.8f;
        // Goes down one unit at a time and ends at the least size even if the text still does not
        // fit, so there is always a layout to return. When `least` equals the font size, there is
        // just one round.
        for (float size = options.fontSize;; --size) {
            TextLayout fitting = Lay(maxWidth, size / options.fontSize);
            if (size > least && !fitting.FitsIn(room)) continue;
            // At size 30 in a room 80 high, two lines count as a plate, since 80 is below 90. One
            // line is then tried at sizes 30 down to 24, or down to `least` if that is larger; if
            // none fits, the two lines stay.
            const bool isPlate = fitting.lines.size() == 2 && room.y < 3 * size;
            for (float lower = size; isPlate && lower >= std::max(least, kMuchSmaller * size); --lower)
                if (TextLayout single = Lay(INFINITY, lower / options.fontSize); single.FitsIn(room)) return single;
            return fitting;
        }
    }
};

Text::Text() : cache_(std::make_unique<Cache>()) { raycastTarget = false; }
// Defined here because Cache must be a complete type where its unique_ptr is destroyed.
Text::~Text() = default;

void Text::Bind(Fields& f) {
    Graphic::Bind(f);
    f("text", text);
    f("fontSize", fontSize);
    f("align", align);
    f("bold", bold);
    f("italic", italic);
    f("richText", richText);
    f("wrap", wrap);
    f("shrinkToFit", shrinkToFit);
    f("minFontSize", minFontSize);
    f("lineSpacing", lineSpacing);
    f("outline", outline);
    f("outlineWidth", outlineWidth);
    f("shadow", shadow);
    f("shadowOffset", shadowOffset);
}

Text::Cache& Text::FreshCache() const {
    Cache& cache = *cache_;
    if (Remember(cache.fields, std::tie(text, fontSize, bold, italic, richText, wrap, shrinkToFit, minFontSize, scale,
                                        lineSpacing))) {
        // The lower bound of 1 also keeps Fit from dividing by zero.
        const float size = static_cast<float>(Clamp(fontSize, 1, ui::kLargestFontSize));
        cache.characters = ParseRichText(text, {0, size, bold, italic}, richText);
        cache.options = {.fontSize = size, .lineSpacing = lineSpacing, .scale = scale};
        // Everything measured from the old characters is dropped; each part is measured again when
        // next asked for.
        cache.naturalWidth = cache.heightIsFor = std::nullopt;
        cache.layoutIsFor = std::nullopt;
    }
    return cache;
}

const TextLayout& Text::Laid() const {
    Cache& cache = FreshCache();
    const Vec2 room = GetRect().Size();
    // A new size of the rectangle needs a new layout but no new parsing.
    if (cache.layoutIsFor == room) return cache.layout;
    cache.layout = cache.Fit(wrap ? room.x : INFINITY, room, shrinkToFit ? LeastSize() : cache.options.fontSize);
    cache.layoutIsFor = room;
    // Lets TakeChange notice a new layout by comparing one number.
    ++cache.layoutVersion;
    return cache.layout;
}

float Text::LeastSize() const { return static_cast<float>(std::max(minFontSize, 1)); }

void Text::ScaleToFit() {
    // Starts from the full size, or an earlier result would shrink the text further with each
    // call. Font size 40 that fits at 30 gives a scale of 0.75. As scale is one of the remembered
    // fields, the next layout uses it.
    scale = 1;
    const Vec2 room = GetRect().Size();
    scale = FreshCache().Fit(wrap ? room.x : INFINITY, room, LeastSize()).scale;
}

std::string Text::PlainText() const {
    std::string plain;
    for (const auto& character : FreshCache().characters) AppendCharacter(plain, character.code);
    return plain;
}

int Text::LineCount() const { return static_cast<int>(Laid().lines.size()); }

// Text being edited scrolls with its caret instead, so it does not count as overflowing.
bool Text::Overflows() const { return !text.empty() && !editing && !Laid().FitsIn(GetRect().Size()); }

bool Text::LacksGlyph() const {
    return std::ranges::any_of(FreshCache().characters, [](const StyledCharacter& character) {
        return !IsInvisible(character.code) && ui::MeasureGlyph(character.code, character.bold).IsMissing();
    });
}

float Text::PreferredWidth() const {
    Cache& cache = FreshCache();
    // Rounded up so that a rectangle given this width is not a fraction too narrow for the line.
    if (!cache.naturalWidth) cache.naturalWidth = std::ceil(cache.Lay(INFINITY).size.x);
    return *cache.naturalWidth;
}

float Text::PreferredHeight() const {
    Cache& cache = FreshCache();
    // Wrapped text depends on the present width, so the width has to be settled before the height
    // is asked for. The height is for the size before any shrinking to fit.
    const float width = wrap ? GetRect().Size().x : INFINITY;
    if (cache.heightIsFor != width) cache.height = std::ceil(cache.Lay(width).size.y);
    cache.heightIsFor = width;
    return cache.height;
}

/// The top of the text at the left edge of the rectangle.
Vec2 Text::Origin() const {
    const Rect area = GetRect().LocalRect();
    // The share of the spare height that goes above the text. It turns negative when the text is
    // taller than the rectangle, and the text then starts above the top edge.
    const float above = (area.height - Laid().size.y) * AlignmentShare(align).y;
    return Vec2(area.x, area.Max().y - above) + (editing ? scroll_ : Vec2(0));
}

Rect Text::CaretRect(int position) const {
    const TextLayout& layout = Laid();
    const auto& line = layout.LineAt(position);
    const float height = line.fontSize * ui::kLineHeight;
    const Vec2 origin = Origin();
    // Line tops count downward from the origin while y points up, so the rectangle's lower edge is
    // the origin less the top and the height.
    return {origin.x + LineX(line, GetRect().Size().x, align) + layout.CaretX(line, position),
            origin.y - line.top - height, kCaretWidth, height};
}

int Text::CaretAt(Vec2 local) const {
    const TextLayout& layout = Laid();
    const Vec2 origin = Origin();
    // Takes the last line that starts at or above the point. A point above the text gets the first
    // line and one below it the last. The layout must have at least one line.
    const auto* line = &layout.lines.front();
    for (const auto& next : layout.lines)
        if (next.top <= origin.y - local.y) line = &next;
    const float x = local.x - origin.x - LineX(*line, GetRect().Size().x, align);
    // Passes each character whose middle lies left of the point: for one at 20 with an advance of
    // 10, x = 24 puts the caret before it and x = 26 after it.
    int position = line->first;
    while (position < line->end && layout.places[position].x + layout.places[position].advance / 2 < x) ++position;
    return position;
}

void Text::FollowCaret() {
    const Rect area = GetRect().LocalRect();
    // Text that has become shorter moves back into the room that it left.
    const Vec2 excess = glm::max(Laid().size + Vec2(kCaretWidth, 0) - area.Size(), 0.f);
    // Has to come before CaretRect, whose origin includes the scroll. Text 300 wide in an area of
    // 200 may shift by 102 at most, the caret's width included.
    scroll_ = glm::clamp(scroll_, -excess, excess);
    const Rect caret = CaretRect(editing->caret);
    // Shifts just enough to bring the caret inside, and not at all when it is there already.
    scroll_ += glm::max(area.Min() - caret.Min(), 0.f) + glm::min(area.Max() - caret.Max(), 0.f);
}

bool Text::TakeChange() {
    // Brings layoutVersion up to date before it is compared.
    Laid();
    return Remember(seen_,
                    std::tie(cache_->layoutVersion, align, outline, outlineWidth, shadow, shadowOffset, editing));
}

void Text::Build(Rect area, std::vector<Quad>& quads) {
    const TextLayout& layout = Laid();
    // Before Origin, which adds the scroll that this may change.
    if (editing) FollowCaret();
    const Vec2 origin = Origin();

    const auto addGlyphs = [&](Vec2 offset, float stroke, std::optional<Color> flat) {
        for (const auto& line : layout.lines) {
            const Vec2 start = origin + Vec2(LineX(line, area.width, align), -line.top - line.fontSize * ui::kBaseline);
            for (int i = line.first; i < line.end; ++i) {
                const StyledCharacter& c = cache_->characters[i];
                if (IsInvisible(c.code)) continue;
                // A flat colour, as for shadow and outline, overrides the character's own. With
                // neither, the glyph is white and ownColor stays off, which tells such quads from
                // those with a colour of their own.
                const auto own = flat ? flat : c.color;
                const Vec2 pen = start + offset + Vec2(layout.places[i].x, 0);
                if (Quad* quad = ui::AddGlyph(quads, c.code, {c.size * layout.scale, c.bold, c.italic, stroke}, pen,
                                              own.value_or(Color::White())))
                    quad->ownColor = own.has_value();
            }
        }
    };
    // Marks the characters from `first` to `end`, from the foot of their lines up to a share of the lines' height.
    const auto addMark = [&](int first, int end, float share, Color markColor) {
        // The bounds keep a composition or selection that reaches past the text within the
        // characters that have places.
        for (int i = std::max(first, 0); i < std::min(end, static_cast<int>(layout.places.size())); ++i) {
            const Rect caret = CaretRect(i);
            const Rect mark{caret.x, caret.y, layout.places[i].advance, caret.height * share};
            quads.push_back(ui::MakeQuad(mark, ui::Atlas::White(), markColor));
        }
    };

    if (editing) {
        const auto [first, end] = std::minmax(editing->caret, editing->selectionStart);
        addMark(first, end, 1, kSelectionColor);
        // The composition is the run just before the caret; the small share makes its mark a thin
        // underline.
        addMark(editing->caret - editing->compositionLength, editing->caret, 0.06f, Color::White());
    }
    // A transparent outline counts as no stroke, so the shadow is then cast by the bare glyphs;
    // otherwise it is as wide as the outlined ones.
    const float stroke = outline.a > 0 ? outlineWidth : 0;
    if (shadow.a > 0) addGlyphs(ui::Atlas::Snap(shadowOffset), stroke, shadow);
    if (stroke > 0) addGlyphs({}, stroke, outline);
    // The quads go in from back to front: marks, shadow, outline, the glyphs themselves, then the
    // caret.
    addGlyphs({}, 0, std::nullopt);
    if (editing && editing->caretShown) quads.push_back(ui::MakeQuad(CaretRect(editing->caret), ui::Atlas::White()));
}

}  // namespace engine
