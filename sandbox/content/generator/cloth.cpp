/*
 * Paints 512 by 512 outfit textures and supplies the functions that point a mesh at their regions.
 * PaletteOf picks the colours, PaintOutfit turns them into a style sheet plus SVG patterns and
 * rasterizes the whole, and TorsoUv, SkirtUv, CapeUv and Dip map into the same layout. The
 * constants at the top tie both sides together: when a region moves in the picture, its mapping
 * has to move with it.
 */
#include "sandbox/content/generator/figure.h"

/// Outfit textures: from the top, the torso (its front in the middle), the skirt, the cape and the swatches.
namespace content {
namespace {

constexpr int kSide = 512;
constexpr float kSkirtTop = 196, kCapeTop = 372, kSwatchTop = 472, kSwatchWidth = 40;
// Less is mapped than is painted. The skirt, for instance, is drawn from 196 to 370 but read only
// from 198 to 366, so filtering at its border does not pick up a neighbouring region.
constexpr float kTorsoHeight = 192, kSkirtHeight = 170, kCapeHeight = 94;

// The order counts twice: Dip finds a swatch by its index in Swatch, and StyleSheet pairs the same
// index with a letter. A new colour has to enter the enum, kClasses and this list at the same
// place.
std::array<Rgb, static_cast<int>(Swatch::Count)> SwatchColors(const Palette& p) {
    return {p.main,         Darken(p.main, 0.42f),
            p.second,       p.trim,
            Hex("#7a5238"), glm::mix(Hex("#33304a"), p.main, 0.12f),
            Hex("#d5dcec"), p.skin,
            p.gem,          Hex("#a8763f"),
            Hex("#fbf8f2"), p.skin * Rgb(0.97f, 0.87f, 0.86f)};
}

std::string Swatches(const Palette& palette) {
    std::string svg;
    float x = 0;
    for (const Rgb& color : SwatchColors(palette)) {
        // Each rectangle is twice as wide as its step, and the next one covers its right half, so
        // no gap shows between neighbours. The one at 440 runs to 520, past the picture's edge.
        svg += fmt::format(R"(<rect x="{}" y="{}" width="{}" height="40" fill="{}"/>)", x, kSwatchTop, kSwatchWidth * 2,
                           Css(color));
        x += kSwatchWidth;
    }
    return svg;
}

/// Patterns name their colours as classes: lower case fills, upper case strokes.
std::string StyleSheet(const Palette& palette) {
    constexpr std::string_view kClasses = "mdstlkeigowh";
    std::string css = "<style>*{stroke-linejoin:round}";
    const auto colors = SwatchColors(palette);
    // The first letter gives ".m" as a fill and ".M" as a stroke, both in the main colour. A shape
    // may carry one of each: "m D" is filled with main and outlined in its darker shade.
    for (std::size_t i = 0; i < colors.size(); ++i)
        css += fmt::format(".{0}{{fill:{2}}}.{1}{{stroke:{2}}}", kClasses[i], char(std::toupper(kClasses[i])),
                           Css(colors[i]));
    return css + "</style>";
}

std::string Repeat(std::string_view motif, int count, float y) {
    std::string svg;
    // This draws count + 1 copies. With 12 they stand 42.7 units apart from 0 to 512, and the
    // halves cut off at the two edges complete each other where those edges meet.
    for (int i = 0; i <= count; ++i)
        svg += fmt::format(R"svg(<g transform="translate({} {})">{}</g>)svg", float(kSide) * i / count, y, motif);
    return svg;
}

/// One half of the torso, from the middle of the front at x = 0 to the back at 256. The waist is at y = 128.
std::string_view TorsoHalf(std::string_view style) {
    // Outlined pieces at the middle begin at x = -3. Half of a stroke 4 wide is 2, so their
    // closing edge lies outside the clipped half and draws no line down the front.
    if (style == "armor")
        return R"(<path class="m" d="M0 0h256v196H0z"/><path class="k" d="M0 0h256v22H0z"/>
<path class="e T" stroke-width="4" d="M-3 26L50 18L92 42L104 88L60 104L-3 118z"/><path class="e T" stroke-width="4" d="M260 22H190L166 50V94L260 108z"/>
<path fill="none" stroke="#8f9ab8" stroke-width="2" d="M0 96L56 86L94 70M0 60V116"/><path class="t" d="M0 30L20 46L0 70z"/><path class="g" d="M0 38L10 47L0 60z"/>
<path fill="none" class="D" stroke-width="3" d="M40 110V196M128 50V196"/>)";
    if (style == "robe")
        return R"(<path class="m" d="M0 0h256v196H0z"/><path class="s T" stroke-width="4" d="M-3 0H46L34 70L24 128L30 200H-3z"/>
<path fill="none" class="T" stroke-width="2.500" d="M0 62L12 72L0 82L12 92L0 102"/><path class="d" d="M0 112h256v84H0z"/><path fill="none" class="T" stroke-width="3" d="M0 112h256"/>)";
    if (style == "coat")
        return R"(<path class="m" d="M0 0h256v196H0z"/><path class="w" d="M0 0H40L0 76z"/><path class="k" d="M0 140H22L34 196H0z"/>
<path class="s T" stroke-width="3" d="M30 0H62L74 30L54 36L62 48L0 92V70z"/><path class="g" d="M0 16L9 22L6 42L0 50z"/>
<g class="t"><circle cx="24" cy="90" r="4.500"/><circle cx="23" cy="107" r="4.500"/></g><path fill="none" class="D" stroke-width="2.500" d="M0 92V140M62 70L54 128L66 196M200 20L208 128L200 196"/>)";
    if (style == "tunic")
        return R"(<path class="m" d="M0 0h256v196H0z"/><path class="s" d="M0 0H44L18 70H0z"/><path fill="none" class="T" stroke-width="3" d="M44 0L18 70H0"/>
<path class="l" d="M0 92L40 86L110 98H256V146H60L0 156z"/><path fill="none" class="S" stroke-width="2.500" d="M0 96L11 102L0 108L11 114L0 120"/><path fill="none" class="K" stroke-width="2" d="M50 88V146M100 96V146"/>)";
    if (style == "work")
        return R"(<path class="s" d="M0 0h256v196H0z"/><path class="m D" stroke-width="3" d="M-3 50H54L64 100L100 112H200L214 70H260V200H-3z"/>
<path fill="none" class="L" stroke-width="14" d="M44 56L78 0M224 74L180 0"/><circle class="t" cx="44" cy="58" r="7"/><path class="d T" stroke-width="2" d="M-3 70H26V94L-3 102z"/>)";
    // An unknown style stops here. Skirt and Cape have no such check and fall back to their plain
    // form.
    throw std::runtime_error(fmt::format("There is no outfit style \"{}\"", style));
}

std::string Skirt(std::string_view style) {
    std::string svg = R"(<path class="m" d="M0-2h512v176H0z"/>)" +
                      Repeat(R"(<path class="d" opacity=".5" d="M0 10L6 170H-6z"/>)", 12, 0);
    svg +=
        R"(<path class="s" d="M0 146h512v28H0z"/><path fill="none" class="T" stroke-width="4" d="M0 146h512M0 168h512"/>)";
    svg += Repeat(R"(<path class="t" d="M0-9L6 0L0 9L-6 0z"/>)", 24, 133);
    if (style == "robe")
        return svg +
               R"(<path class="s T" stroke-width="4" d="M234-4H278L304 168H208z"/><path class="t" d="M256 92l6 16 14 6-14 6-6 18-6-18-14-6 14-6z"/><circle class="g" cx="256" cy="114" r="4"/>)";
    if (style == "coat") return svg + R"(<path class="s T" stroke-width="4" d="M-4-4H16V172H-4zM496-4h20V172H496z"/>)";
    if (style == "armor")
        return svg +
               R"(<path class="s T" stroke-width="4" d="M228-4H284L292 168H220z"/><path class="m" d="M256 70l16 26-16 34-16-34z"/>)";
    return svg;
}

std::string Cape(std::string_view style) {
    // The ground overshoots the mapped 94 units on both sides. Placed at 372 it covers 369 to 471,
    // which ends just above the swatches.
    return fmt::format(R"(<path class="{}" d="M0-3h512v102H0z"/>)", style == "robe" ? 's' : 'd') +
           R"(<path fill="none" class="T" stroke-width="7" d="M0 90h512M2 0v94M510 0v94"/><path fill="none" class="T" stroke-width="2" d="M0 79h512"/>)";
}

}  // namespace

void Dip(Sculptor& sculptor, Swatch swatch) {
    // This is the middle of the swatch: index 2 gives (100, 492) out of 512, about (0.195, 0.961).
    // The paint function stays in force until another is assigned.
    const Vec2 uv = Vec2((static_cast<int>(swatch) + 0.5f) * kSwatchWidth, (kSwatchTop + kSide) / 2) / float(kSide);
    sculptor.paint = [uv](Vertex& vertex) { vertex.uv = uv; };
}

Vec2 TorsoUv(Vec2 parameters) { return {parameters.x, (1 + parameters.y * (kTorsoHeight - 1)) / kSide}; }
Vec2 SkirtUv(Vec2 parameters) { return {parameters.x, (kSkirtTop + 2 + parameters.y * (kSkirtHeight - 2)) / kSide}; }
Vec2 CapeUv(Vec2 parameters) { return {parameters.x, (kCapeTop + parameters.y * kCapeHeight) / kSide}; }

Palette PaletteOf(const Member& member, const Outfit& outfit) {
    return {outfit.main, outfit.second, Hex("#e8bf62"), member.skin, Lighten(ElementColor(member.element), 0.15f)};
}

Palette PaletteOf(const Member& member, const Outfit& outfit, const Card& card) {
    constexpr int kPlain = 1, kFirstGilded = 3, kFinest = 5;
    Palette palette = PaletteOf(member, outfit);
    if (card.rarity == kPlain) return palette;
    const Rgb element = ElementColor(card.element);
    // The gem follows the card's element rather than the member's, and keeps the element's own
    // colour even where the cloth gets a substitute dye.
    palette.gem = Lighten(element, 0.25f);
    // Warm whites and earth's ochre could be taken for skin.
    constexpr int kEarth = 3;
    const Rgb dye = card.element == kEarth ? Hex("#6f7d34") : element, white = Hex("#dfe9fb");
    // Rarity 2 darkens the dye by 0.16, 3 by 0.24 and 4 by 0.32. At 5 the roles swap: white
    // becomes the main colour and the dye the second.
    palette.main = card.rarity == kFinest ? white : Darken(dye, 0.08f * card.rarity);
    palette.second = card.rarity == kFinest ? Darken(dye, 0.12f) : white;
    if (card.rarity < kFirstGilded) palette.trim = Hex("#c5ccda");
    return palette;
}

// The layout is that of a full outfit texture, so coordinates set by Dip hit the same colours
// here, but the regions above the swatches stay unpainted.
Texture PaintSwatches(const Palette& palette) { return Rasterize(kSide, kSide, Swatches(palette), 0.125f); }

Texture PaintOutfit(std::string_view style, const Palette& palette) {
    // The second copy of the half is mirrored by x -> 256 - x, so both have their x = 0 at 256,
    // the middle of the front, and the back meets at the edges. The nested svg elements clip what
    // the patterns draw beyond their region.
    return Rasterize(kSide, kSide,
                     fmt::format(R"svg({0}<svg x="256" width="256" height="196">{1}</svg>
<g transform="translate(256) scale(-1 1)"><svg width="256" height="196">{1}</svg></g>
<svg y="{2}" width="512" height="174">{3}</svg><g transform="translate(0 {4})">{5}</g>{6})svg",
                                 StyleSheet(palette), TorsoHalf(style), kSkirtTop, Skirt(style), kCapeTop, Cape(style),
                                 Swatches(palette)));
}

}  // namespace content
