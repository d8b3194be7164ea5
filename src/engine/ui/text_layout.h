#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

namespace engine {

/// Private to the UI: text as styled characters, and those broken into lines.
struct StyledCharacter {
    char32_t code = 0;
    float size = 0;
    bool bold = false, italic = false;
    std::optional<Color> color;
};

/// `base` gives the style outside all tags. A tag that is never closed lasts to the end, a closing tag that was never
/// opened is dropped, and anything else in angle brackets is text.
std::vector<StyledCharacter> ParseRichText(std::string_view text, const StyledCharacter& base, bool readTags);

/// Control characters and joiners, which take no room and are not drawn.
inline bool IsInvisible(char32_t c) { return c < 0x20 || (c >= 0x200B && c <= 0x200D) || c == 0xFE0F || c == 0xFEFF; }

/// Whether a line may break between two characters, by the rules of Japanese and of spaced words.
bool MayBreakBetween(char32_t before, char32_t after);

struct TextLayout {
    struct Line {
        /// Its characters, without the line feed that ends it.
        int first = 0, end = 0;
        /// Downward from the top of the text.
        float top = 0;
        float fontSize = 0, width = 0;
    };
    struct Place {
        float x = 0, advance = 0;
    };
    struct Options {
        /// Of an empty last line.
        float fontSize = 0;
        float lineSpacing = 1;
        float maxWidth = INFINITY;
        /// Applies to every size.
        float scale = 1;
    };

    TextLayout() = default;
    TextLayout(const std::vector<StyledCharacter>& characters, const Options& options);

    /// The room above the first line's ink and below the last one's may stick out.
    bool FitsIn(Vec2 room) const;
    /// The line that a caret position is on.
    const Line& LineAt(int position) const;
    float CaretX(const Line& line, int position) const;

    std::vector<Place> places;
    /// At least one.
    std::vector<Line> lines;
    Vec2 size{0};
    float scale = 1;

private:
    int PlaceLine(const std::vector<StyledCharacter>& characters, int first, float maxWidth);
};

}  // namespace engine
