/*
 * Turns text with style tags into positioned lines. `ParseRichText` decodes the text into styled
 * characters, while a `TagReader` keeps track of the open tags. The `TextLayout` constructor then
 * takes line after line from `PlaceLine`, which fills `places` and tells where the line ends, and
 * adds the line's top, font size and width. `FitsIn`, `LineAt` and `CaretX` read these results, so
 * they need a layout made by that constructor; a default one has no lines.
 */
#include "engine/ui/text_layout.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/scene/layout.h"
#include "engine/ui/font.h"
#include "engine/ui/literal.h"

namespace engine {
namespace {

constexpr std::u32string_view kNeverFirst =
    U"、。，．・：；？！゛゜ヽヾゝゞ々ー～〜…‥）］｝」』】〕〉》’”％ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ｡､｣)]},"
    U".!?:;%";
constexpr std::u32string_view kNeverLast = U"（［｛「『【〔〈《‘“｢([{";
constexpr char32_t kFirstWideCharacter = 0x2E80;
constexpr float kTabStop = 1;
constexpr float kTolerance = 0.01f;
// In bytes, with both brackets. A `<` without a `>` within this reach does not start a tag.
constexpr std::size_t kLongestTag = 32;

std::optional<Color> TagColor(std::string_view value) {
    if (value == "red" || value == "lime") return ThemeColor(value);
    return Color::Parse(value);
}

// Colours and sizes have a stack each, bold and italic a depth each, so tags of different kinds
// need not close in the reverse order of opening.
class TagReader {
public:
    explicit TagReader(const StyledCharacter& base) : base_(base) {}

    /// Takes what stands between the brackets; false when that is no tag.
    bool Read(std::string_view tag) {
        const std::size_t equals = tag.find('=');
        if (equals != tag.npos) return Open(tag.substr(0, equals), Replace(tag.substr(equals + 1), "\"", ""));
        if (tag == "b" || tag == "/b") return Count(bold_, tag);
        if (tag == "i" || tag == "/i") return Count(italic_, tag);
        if (tag == "/color" && !colors_.empty()) colors_.pop_back();
        if (tag == "/size" && !sizes_.empty()) sizes_.pop_back();
        return tag == "/color" || tag == "/size";
    }

    StyledCharacter Styled(char32_t code) const {
        return {code, sizes_.empty() ? base_.size : sizes_.back(), base_.bold || bold_ > 0, base_.italic || italic_ > 0,
                colors_.empty() ? base_.color : colors_.back()};
    }

private:
    static bool Count(int& depth, std::string_view tag) {
        // Stops at 0, so that a stray `</b>` does not cancel a `<b>` that comes later.
        depth = std::max(0, depth + (tag.front() == '/' ? -1 : 1));
        return true;
    }

    bool Open(std::string_view name, const std::string& value) {
        const StyledCharacter now = Styled(0);
        if (name == "color") {
            const auto color = TagColor(value);
            // An unreadable colour repeats the present one, so that its closing tag has an entry
            // of its own to remove.
            colors_.push_back(color ? color : now.color);
        }
        if (name == "size") sizes_.push_back(Clamp(ParseFloat(value).value_or(now.size), 1, ui::kLargestFontSize));
        return name == "color" || name == "size";
    }

    StyledCharacter base_;
    std::vector<std::optional<Color>> colors_;
    std::vector<float> sizes_;
    int bold_ = 0, italic_ = 0;
};

float AdvanceOf(const StyledCharacter& character, float scale, float x) {
    const float size = character.size * scale;
    // Goes to the next stop: at size 20 and x = 50 it advances 10, to 60. The tolerance counts an
    // x that rounding left just short of a stop as being on it. Tested before `IsInvisible`, which
    // would give a tab no width.
    if (character.code == U'\t') return (std::floor(x / (kTabStop * size) + kTolerance) + 1) * kTabStop * size - x;
    return IsInvisible(character.code) ? 0 : ui::MeasureGlyph(character.code, character.bold).advance * size;
}

}  // namespace

std::vector<StyledCharacter> ParseRichText(std::string_view text, const StyledCharacter& base, bool readTags) {
    std::vector<StyledCharacter> characters;
    TagReader tags(base);
    for (std::size_t position = 0; position < text.size();) {
        if (readTags && text[position] == '<') {
            // Also the distance to the closing bracket: for `<b>` it is 2, so the tag's text has 1
            // byte and 3 are skipped.
            const std::size_t length = text.substr(position, kLongestTag).find('>');
            if (length != text.npos && tags.Read(ToLower(text.substr(position + 1, length - 1)))) {
                position += length + 1;
                continue;
            }
            if (text.substr(position + 1).starts_with(kNoTagMark)) {
                // The bracket is kept and the mark dropped, so what follows is read as ordinary
                // text.
                characters.push_back(tags.Styled(U'<'));
                position += 1 + kNoTagMark.size();
                continue;
            }
        }
        characters.push_back(tags.Styled(NextCharacter(text, position)));
    }
    return characters;
}

bool MayBreakBetween(char32_t before, char32_t after) {
    // These bans come first, for wide characters would otherwise allow a break on either side. A
    // space stays on the line that it follows.
    if (after == U' ' || kNeverFirst.find(after) != kNeverFirst.npos || kNeverLast.find(before) != kNeverLast.npos)
        return false;
    return IsWhiteSpace(before) || before >= kFirstWideCharacter || after >= kFirstWideCharacter;
}

TextLayout::TextLayout(const std::vector<StyledCharacter>& characters, const Options& options)
    : places(characters.size()), scale(options.scale) {
    const int count = static_cast<int>(characters.size());
    float top = 0;
    // Includes `count` itself, so that empty text gives one line and a final line feed gives an
    // empty line after it.
    for (int first = 0; first <= count;) {
        Line line{first, PlaceLine(characters, first, options.maxWidth), top};
        for (int i = line.first; i < line.end; ++i) {
            line.fontSize = std::max(line.fontSize, characters[i].size * scale);
            // Spaces at the end of a line do not widen it.
            if (characters[i].code != U' ') line.width = places[i].x + places[i].advance;
        }
        if (line.first == line.end) line.fontSize = (first < count ? characters[first].size : options.fontSize) * scale;
        lines.push_back(line);
        // Line spacing moves the next top but is not added below the last line: two equal lines at
        // spacing 1.5 are 2.5 line heights tall.
        size = {std::max(size.x, line.width), top + line.fontSize * ui::kLineHeight};
        top += line.fontSize * ui::kLineHeight * options.lineSpacing;
        // Skips the line feed; a wrapped line goes on with the very character that did not fit.
        first = line.end == count || characters[line.end].code == U'\n' ? line.end + 1 : line.end;
    }
}

// Returns the end of the line that starts at `first`. With advances of 10 and a width of 35, "ab
// cd" overflows at `c` and goes back to the break before it, so 3 is returned. Places already
// written past that end are written again by the next line's call.
int TextLayout::PlaceLine(const std::vector<StyledCharacter>& characters, int first, float maxWidth) {
    float x = 0;
    int lastBreak = first, i = first;
    for (; i < static_cast<int>(characters.size()) && characters[i].code != U'\n'; ++i) {
        if (i > first && MayBreakBetween(characters[i - 1].code, characters[i].code)) lastBreak = i;
        places[i] = {x, AdvanceOf(characters[i], scale, x)};
        x += places[i].advance;
        // A line takes at least one character, however narrow the room, or the constructor's loop
        // would never advance. Spaces may hang over the edge.
        if (x > maxWidth + kTolerance && i > first && characters[i].code != U' ')
            return lastBreak > first ? lastBreak : i;
    }
    return i;
}

bool TextLayout::FitsIn(Vec2 room) const {
    constexpr float kSlack = 0.5f;
    // Half of the extra line height of the first line and half of that of the last.
    const float leading = (lines.front().fontSize + lines.back().fontSize) * (ui::kLineHeight - 1) / 2;
    return size.x <= room.x + kSlack && size.y - leading <= room.y + kSlack;
}

const TextLayout::Line& TextLayout::LineAt(int position) const {
    // A position where a line wraps belongs to the later line: with lines starting at 0 and 3,
    // position 3 is on the second.
    const auto after = std::ranges::upper_bound(lines, position, {}, &Line::first);
    return after == lines.begin() ? *after : *(after - 1);
}

float TextLayout::CaretX(const Line& line, int position) const {
    position = std::min(position, line.end);
    return position <= line.first ? 0 : places[position - 1].x + places[position - 1].advance;
}

}  // namespace engine
