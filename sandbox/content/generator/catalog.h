#pragma once

#include <filesystem>
#include <map>
#include <vector>

#include "sandbox/content/generator/color.h"

/// The data files, as far as the generators read them.
namespace content {

struct Member {
    int id = 0, heightId = 0, element = 0, defaultOutfit = 0;
    std::string name, shortName, nickname;
    std::string hair, weapon, ornament;
    Rgb hairColor, eyeColor, skin;
    /// Positive lifts the outer corners of the eyes.
    float eyeTilt = 0;
    float voicePitch = 0;
};

struct Outfit {
    int id = 0, member = 0;
    std::string style, accessory;
    Rgb main, second;
};

/// A costume card: an outfit in the colours of an element.
struct Card {
    int id = 0, member = 0, outfit = 0, element = 0, rarity = 0;
};

struct Monster {
    int id = 0, element = 0;
    std::string name, shape;
    bool boss = false;
    float size = 1;
    Rgb main, second;
};

struct Background {
    int id = 0;
    std::string scene;
};

/// Something to place in a room: a piece of furniture, a monster or a background.
struct RoomItem {
    int no = 0, icon = 0;
    /// The path of the script that loads it.
    std::string script;
    /// Names in data/furniture.txt.
    std::string model, scene;
    /// Room 0 shows a picture.
    int room = 0, monster = 0, coloring = 0;
};

/// An item, skill or condition as its icon shows it.
struct Emblem {
    int id = 0;
    std::string symbol;
    Rgb color;
    int rarity = 0;
    /// +1 or -1 for a raised or lowered value.
    int arrow = 0;
    /// A skill that reaches a whole side.
    bool wide = false;
};

/// A banner or a help page.
struct Poster {
    std::string name, title, symbol;
    std::vector<std::string> lines;
    Rgb color;
    int member = 0, background = 1;
};

struct Expression {
    std::string name;
    std::map<std::string, int> weights;
    bool blinks = true;
};

struct Catalog {
    /// Throws when a file is missing or malformed.
    static Catalog Load(const std::filesystem::path& source);

    const Member& MemberOf(int id) const;
    const Outfit& OutfitOf(int id) const;
    const Expression& ExpressionOf(std::string_view name) const;

    /// The folder that holds `data`, `scripts`, `packs` and `web`.
    std::filesystem::path source;
    std::vector<Member> members;
    std::vector<Outfit> outfits;
    std::vector<Card> cards;
    std::vector<Monster> monsters;
    std::vector<Background> backgrounds;
    std::vector<RoomItem> roomItems;
    std::vector<Emblem> items, skills, conditions, panelConditions;
    std::vector<Poster> banners, notices, helpPages;
    std::vector<Expression> expressions;
};

/// The ids of members that the client asks for by itself, beyond the cast. A member of the cast stands in for each.
std::vector<int> GuestIds(const Catalog& catalog);
const Member& StandInFor(const Catalog& catalog, int id);

}  // namespace content
