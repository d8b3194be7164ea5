/*
 * Draws icons and name plates as SVG text, rasterizes them and writes them as pictures. An icon is
 * a string of layers, where later ones cover earlier ones: Tile gives the ground and frame,
 * SkillIcon or ItemIcon adds the symbols, and WriteEmblems chooses the path and scale. WriteNames
 * works apart from this and sets only lettering.
 */
#include "sandbox/content/generator/drawing.h"
#include "sandbox/content/generator/steps.h"

namespace content {
namespace {

constexpr int kSide = 128;
constexpr Vec2 kMiddle{kSide / 2, kSide / 2};

// The frame's numbers are written for a side of 128: 4 + 120 leaves 4 free at each edge. If kSide
// changes, they must change with it.
std::string Tile(Rgb color) {
    return Glow(Vec2(kSide), color, 18) +
           R"(<rect x="4" y="4" width="120" height="120" rx="15" fill="none" stroke="#fff" stroke-opacity=".55" stroke-width="3"/>)";
}

// The dark copy comes first and 3 units lower, so the white symbol covers all but its lower rim.
std::string Shadowed(const Symbols& symbols, std::string_view symbol, Vec2 center, float size, Rgb ground) {
    return symbols.Colored(symbol, center + Vec2(0, 3), size, Darken(ground, 0.6f)) +
           symbols.White(symbol, center, size, Lighten(ground, 0.3f));
}

// An element of 0 means no badge. The order of the layers matters: ground, ring, symbol, arrow,
// then the badge over everything in the top left corner.
std::string SkillIcon(const Symbols& symbols, const Emblem& skill, int element = 0) {
    const Rgb ground = Darken(skill.color, 0.12f);
    std::string svg = Tile(ground);
    if (skill.wide) svg += symbols.Colored("rune", kMiddle, 116, Lighten(ground, 0.6f));
    // The symbol moves 8 to the left to make room for an arrow, and shrinks from 84 to 68 when the
    // ring surrounds it.
    svg += Shadowed(symbols, skill.symbol, kMiddle - Vec2(skill.arrow ? 8 : 0, 0), skill.wide ? 68 : 84, ground);
    // The arrow's value is its vertical scale, so -1 mirrors it to point the other way. The larger
    // dark copy beneath leaves a border round the coloured one.
    if (skill.arrow)
        svg += fmt::format(R"svg(<g transform="translate(98 92) scale(1 {})">{}{}</g>)svg", skill.arrow,
                           symbols.Colored("arrow", {}, 58, Darken(ground, 0.8f)),
                           symbols.Colored("arrow", {}, 44, Hex(skill.arrow > 0 ? "#ffe45c" : "#8fe8ff")));
    if (element)
        svg += fmt::format(R"(<circle cx="28" cy="28" r="22" fill="{}" stroke="#fff" stroke-width="3"/>)",
                           Css(ElementColor(element))) +
               symbols.White(ElementSymbol(element), {28, 28}, 30, ElementColor(element));
    return svg;
}

std::string ItemIcon(const Symbols& symbols, const Emblem& item) {
    constexpr std::array kGrounds{"#44547c", "#44547c", "#38608c", "#54489c", "#8c5c48", "#9c4468"};
    // Rarity must be 0 to 5; for any other value `at` throws, which ends the step.
    std::string svg =
        Tile(Darken(Hex(kGrounds.at(item.rarity)), 0.15f)) + symbols.Colored(item.symbol, kMiddle, 92, item.color);
    if (item.rarity >= 3) svg += symbols.White("spark", {102, 26}, 28) + symbols.White("spark", {24, 100}, 16);
    return svg;
}

void WriteEmblems(const Symbols& symbols, const Catalog& catalog, const Output& output) {
    // The drawing always uses 128 units; `scale` applies only when it is rasterized, so small
    // icons need no layout of their own.
    const auto write = [&](const std::string& path, const std::string& svg, float scale = 1) {
        output.Picture(path, *Rasterize(kSide, kSide, svg, scale));
    };
    // Only the small icon's number is padded: id 7 gives skill_7 and skill_S_007.
    const auto writeSkill = [&](int id, const std::string& svg) {
        write(fmt::format("SkillIconL/skill_{}", id), svg, 0.75f);
        write(fmt::format("SkillIconS/skill_S_{:03}", id), svg, 0.375f);
    };
    for (const Emblem& item : catalog.items)
        write(fmt::format("ItemIcon/icon_item_{:03}", item.id), ItemIcon(symbols, item));
    write("ItemIcon/icon_item_000", ItemIcon(symbols, {.symbol = "gift", .color = Hex("#8fa4d0")}));
    for (const Emblem& skill : catalog.skills)
        if (!skill.symbol.empty()) writeSkill(skill.id, SkillIcon(symbols, skill));
    // Runs from 0, the icon without a badge, up to and including kElementCount. Condition 12 with
    // element 3 becomes skill 123, so these numbers must stay clear of the ids of the skills
    // written above, which go to the same folders.
    for (int element = 0; element <= kElementCount; ++element) {
        for (const Emblem& condition : catalog.conditions)
            writeSkill(condition.id * 10 + element, SkillIcon(symbols, condition, element));
        for (const Emblem& condition : catalog.panelConditions)
            write(fmt::format("Conditions/cond_{}_{}", condition.id, element), SkillIcon(symbols, condition, element),
                  0.375f);
    }

    constexpr std::array kGenres{"spark", "sword", "star", "flower", "crystal", "key", "burst", "shield", "book"};
    constexpr std::array kStages{"spark", "sword", "burst", "book", "wind", "fire", "crystal", "key", "star"};
    // One index serves both lists, so kStages needs at least as many entries as kGenres.
    for (int id = 0; id < std::ssize(kGenres); ++id) {
        // Id 0 takes element 0's colour; the rest cycle through 1 to kElementCount.
        const Rgb color = ElementColor(id == 0 ? 0 : id % kElementCount + 1);
        write(fmt::format("QuestIcon/quest_genre_{}", id), SkillIcon(symbols, {.symbol = kGenres[id], .color = color}));
        write(fmt::format("StageIcon/stageicon_{}", id), SkillIcon(symbols, {.symbol = kStages[id], .color = color}));
    }
    // The quest top's categories while the first vote of the first group runs.
    for (const int category : {2, 4, 5})
        write(fmt::format("VoteIcon/mission_1_1_{:02}", category),
              SkillIcon(symbols, {.symbol = "ticket", .color = ElementColor(category)}));
}

void WriteNames(const Catalog& catalog, const Output& output) {
    const Rgb ink = Hex("#14204a"), gold = Hex("#ffd77a");
    for (const Member& member : catalog.members) {
        // Rasterized once and written to two places. The names pad the id to two digits and the
        // title does not: name03 but title3.
        const auto name =
            Rasterize(400, 96,
                      Lettering(member.nickname, {200, 28}, 22, gold, ink, "middle") +
                          Lettering(member.name, {200, 78}, FittedSize(member.name, 42, 380), kWhite, ink, "middle"));
        output.Picture(fmt::format("Tutorial/CharaName/startselect_name{:02}", member.id), *name);
        output.Picture(fmt::format("MemberPanel/ui_member_name{:02}", member.id), *name);
        output.Picture(
            fmt::format("MemberPanel/ui_member_title{}", member.id),
            *Rasterize(240, 48, Lettering(fmt::format("第{}小隊", member.id), {120, 35}, 30, gold, ink, "middle")));
    }
}

}  // namespace

void MakeIcons(const Catalog& catalog, const Output& output) {
    // The symbols are loaded once and live until WriteEmblems returns.
    WriteEmblems(Symbols(catalog.source), catalog, output);
    WriteNames(catalog, output);
}

}  // namespace content
