#pragma once

#include <filesystem>

#include "engine/ui/graphic.h"

namespace engine {

struct TextLayout;

ENGINE_ENUM(Alignment, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
            LowerCenter, LowerRight)

/// The share of spare room that goes to the left of and above what is aligned.
inline Vec2 AlignmentShare(Alignment alignment) {
    return Vec2(static_cast<int>(alignment) % 3, static_cast<int>(alignment) / 3) / 2.f;
}

/// Opens the font, as the first use of any text does. Throws `LoadError`, which says what to install, without one.
void RequireFont();
/// Looks for the font below this folder instead of the system's, until the next reset.
void SetFontFolder(const std::filesystem::path& folder);

/// Text with nested `<color=…>`, `<size=…>`, `<b>` and `<i>` tags. Unlike other graphics it takes no touches at first.
class Text : public Graphic {
public:
    Text();
    ~Text() override;

    std::string text;
    int fontSize = 22;
    Alignment align = Alignment::MiddleCenter;
    bool bold = false;
    bool italic = false;
    bool richText = true;
    /// Breaks lines at the rectangle's width.
    bool wrap = true;
    /// Lowers the size, down to `minFontSize`, until the text fits its rectangle.
    bool shrinkToFit = false;
    int minFontSize = 10;
    /// Applies to every size, also to those of tags.
    float scale = 1;
    float lineSpacing = 1;
    /// Both are off while their colour is transparent.
    Color outline = Color::Clear();
    float outlineWidth = 2;
    Color shadow = Color::Clear();
    Vec2 shadowOffset{0, -2};

    /// What the player reads: the text without its tags.
    std::string PlainText() const;
    int LineCount() const;
    /// Whether it reaches beyond its rectangle.
    bool Overflows() const;
    /// Whether it has a character that the font lacks.
    bool LacksGlyph() const;
    /// Sets `scale` as `shrinkToFit` would, and leaves it so: for a text that is yet to type itself out.
    void ScaleToFit();

    float PreferredWidth() const override;
    float PreferredHeight() const override;
    void Bind(Fields& f) override;

    /// What an input field shows on top of the text. Positions count characters.
    struct Editing {
        int caret = 0, selectionStart = 0, compositionLength = 0;
        bool caretShown = false;
        bool operator==(const Editing&) const = default;
    };
    /// While set, the text is moved so that the caret stays inside the rectangle.
    std::optional<Editing> editing;
    /// Makes that move now, instead of when the text is next drawn. `editing` must be set.
    void FollowCaret();
    /// The caret position that is nearest to a point of the node's own space, and the reverse.
    int CaretAt(Vec2 local) const;
    Rect CaretRect(int position) const;

private:
    struct Cache;
    bool TakeChange() override;
    void Build(Rect area, std::vector<Quad>& quads) override;
    Cache& FreshCache() const;
    const TextLayout& Laid() const;
    float LeastSize() const;
    Vec2 Origin() const;

    std::unique_ptr<Cache> cache_;
    Vec2 scroll_{0};
    std::tuple<std::uint64_t, Alignment, Color, float, Color, Vec2, std::optional<Editing>> seen_;
};

}  // namespace engine
