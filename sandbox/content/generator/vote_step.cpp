/*
 * Draws the pictures of a vote from the calendar in `data/vote_calendar.json`: the title, the
 * images of each period, two home buttons, and a poster for each member of the catalog. `MakeVote`
 * reads the calendar and makes one `Symbols` that the other functions share. They build SVG
 * fragments as strings, which `Rasterize` turns into pixels for `Output` to store. Fragments are
 * joined from back to front, so a later one paints over those before it. The posters alone also go
 * through a `Studio`, whose shot lies between two layers of drawing.
 */
#include <nlohmann/json.hpp>

#include "sandbox/content/generator/drawing.h"
#include "sandbox/content/generator/motion.h"
#include "sandbox/content/generator/sitting.h"
#include "sandbox/content/generator/steps.h"

namespace content {
namespace {

using Json = nlohmann::json;

const Rgb kInk = Hex("#14204a"), kGold = Hex("#ffd77a"), kPurple = Hex("#5a48b0");

// SVG centres a stroke on its outline, so the inset of 2 puts the outer edge of the 4 wide stroke
// right at the border. For 680 by 100 the rectangle is 676 by 96 from (2, 2), and nothing is cut
// off.
std::string Rim(Vec2 size, float cornerRadius, Rgb color = kGold) {
    return fmt::format(R"(<rect x="2" y="2" width="{}" height="{}" rx="{}" fill="none" stroke="{}" stroke-width="4"/>)",
                       size.x - 4, size.y - 4, cornerRadius, Css(color));
}

// The coordinates are fixed for the canvas of 780 by 144 that `MakeVote` rasterizes; a change of
// size there needs new ones here.
std::string Title(const Symbols& symbols, const std::string& title) {
    return fmt::format(
               R"(<path d="M4 22H776L748 76L776 130H4L32 76z" fill="{0}" stroke="{1}" stroke-width="5" stroke-linejoin="round"/>
<path d="M34 34H746M34 118H746" stroke="{1}" stroke-width="2" opacity=".6"/>)",
               Css(kPurple), Css(kGold)) +
           symbols.Colored("ballot", {118, 68}, 124, Hex("#e8a030")) + symbols.White("spark", {706, 58}, 40) +
           symbols.White("spark", {684, 98}, 22) +
           Lettering(title, {428, 100}, FittedSize(title, 66, 470), kWhite, kInk, "middle");
}

// Keys read with `at` are required and throw when they are missing; `room_contest` may be absent
// and then counts as false. A `half` of 1 gives the red shade, and whatever else it holds the blue
// one.
void WritePeriod(const Symbols& symbols, int groupId, const Json& period, const Output& output) {
    const std::string title = period.at("title");
    const Rgb color = Hex(period.at("half") == 1 ? "#c04878" : "#2f78c0");
    output.Picture("Banners/GP_IOS/" + period.at("banner").get<std::string>(),
                   *Rasterize(680, 100,
                              Glow({680, 100}, color, 14) + Rim({680, 100}, 12) +
                                  symbols.Colored(period.value("room_contest", false) ? "home" : "ballot", {66, 50}, 72,
                                                  Hex("#e8a030")) +
                                  symbols.White("spark", {630, 36}, 36) + symbols.White("spark", {602, 70}, 20) +
                                  Lettering(title, {124, 67}, FittedSize(title, 46, 460), kWhite, kInk)));

    // Group 3 and period 2 give `group_icon_3_2` and `group_icon_3_2_off`, so the ids of the
    // periods must differ within a calendar, or one icon takes the name of another.
    for (const bool closed : {false, true})
        output.Picture(
            fmt::format("VoteIcon/group_icon_{}_{}{}", groupId, period.at("id").get<int>(), closed ? "_off" : ""),
            *Rasterize(236, 72,
                       Glow({236, 72}, closed ? Hex("#56607c") : color, 14) +
                           Rim({236, 72}, 12, closed ? Hex("#98a2bc") : kGold) +
                           Lettering(title, {118, 47}, FittedSize(title, 30, 216), kWhite, kInk, "middle")));
}

engine::Picture CandidatePoster(const Catalog& catalog, const Symbols& symbols,
                                const std::map<std::string, Clip>& motions, const Member& member) {
    constexpr int kWidth = 360, kHeight = 540;
    const Vec2 size(kWidth, kHeight);
    const Rgb color = ElementColor(member.element);
    engine::Picture poster =
        *Rasterize(kWidth, kHeight, Glow(size, color) + symbols.Colored("rune", {180, 220}, 440, Lighten(color, 0.6f)));
    Studio studio;
    AddSitter(studio, catalog, motions, {member.defaultOutfit, "m_talk_3", "cheerful"}, Mat4(1));
    Overlay(poster, studio.Take({{0.7f, 1.4f, 3.6f}, {0, 1.3f, 0}, 16, kWidth, kHeight}));
    // Drawn after the figure, so that the band from y 420 to the bottom edge at 540 covers it and
    // keeps both names, at 456 and 514, readable.
    Overlay(poster, fmt::format(R"(<rect y="420" width="360" height="120" fill="{}" opacity=".9"/>)", Css(kInk)) +
                        Lettering("あなたの一票を！", {180, 52}, 34, kWhite, Darken(color, 0.8f), "middle") +
                        Lettering(member.nickname, {180, 456}, 22, kGold, kInk, "middle") +
                        Lettering(member.shortName, {180, 514}, 50, kWhite, kInk, "middle") + Rim(size, 0));
    return poster;
}

}  // namespace

void MakeVote(const Catalog& catalog, const Output& output) {
    const Json vote = ReadJson(catalog.source / "data/vote_calendar.json");
    const int groupId = vote.at("group_id");
    const Symbols symbols(catalog.source);
    output.Picture(fmt::format("VoteIcon/title_{}", groupId), *Rasterize(780, 144, Title(symbols, vote.at("title"))));
    for (const Json& period : vote.at("periods")) WritePeriod(symbols, groupId, period, output);

    for (const bool decided : {false, true})
        output.Picture(
            fmt::format("VoteIcon/home_{}{}", groupId, decided ? "_result" : ""),
            *Rasterize(360, 144,
                       Glow({360, 144}, kPurple, 24) + Rim({360, 144}, 22) +
                           symbols.Colored(decided ? "medal" : "ballot", {68, 72}, 100, Hex("#e8a030")) +
                           Lettering("人気投票", {234, 72}, 48, kWhite, kInk, "middle") +
                           Lettering(decided ? "結果発表！" : "開催中！", {240, 118}, 32, kGold, kInk, "middle")));

    // The client numbers the posters one higher than their vote.
    const auto motions = ReadMotions(catalog);
    // With a `group_id` of 3, member 12 gets `4_12.jpg`. The motions are read once, ahead of the
    // loop, as all posters use them.
    for (const Member& member : catalog.members)
        output.Asset(fmt::format("Prefab/Prefab10040_Texture/{}_{}", groupId + 1, member.id), ".jpg",
                     engine::EncodeJpeg(CandidatePoster(catalog, symbols, motions, member), 92));
}

}  // namespace content
