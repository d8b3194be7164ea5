/*
 * Turns the catalog and the hand-written sources into scripts, costume presets, packs and web
 * pages for an Output. Scripts are gathered first: ScriptPacks sorts them by path into packs and
 * encrypts them in memory. Generated faces, names and room items go in before the files of the
 * scripts folder, so a file with the same path replaces the generated text. The paths that the
 * data files name are then checked, and only after that are the packs written, so a missing script
 * stops the step before it has any output. Costumes, hand-made packs and web pages bypass
 * ScriptPacks and follow at the end.
 */
#include <algorithm>
#include <regex>
#include <set>

#include "kp/crypt.h"
#include "kp/settings.h"
#include "sandbox/content/generator/figure.h"
#include "sandbox/content/generator/steps.h"

namespace content {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view kCommonPack = "DvnScript/WebCommon";

/// Relative to `folder`, in name order.
std::set<fs::path> FilesBelow(const fs::path& folder) {
    std::set<fs::path> files;
    // A folder that does not exist yields an empty set rather than an exception.
    if (fs::is_directory(folder))
        for (const auto& entry : fs::recursive_directory_iterator(folder))
            if (entry.is_regular_file()) files.insert(entry.path().lexically_relative(folder));
    return files;
}

// Takes a copy because replace_extension changes the path in place. The result needs forward
// slashes on every platform, since it is compared with prefixes such as "Chara/Facial/" and split
// at "/": "Story/7/a.txt" gives "Story/7/a".
std::string WithoutExtension(fs::path file) { return file.replace_extension().generic_string(); }

// Holds the scripts by pack until Write hands them over. Each is encrypted on its way in, and a
// second one under the same path replaces the first.
class ScriptPacks {
public:
    explicit ScriptPacks(Kp::Settings settings) : settings_(std::move(settings)) {}

    // Keeps the whole path as the name but does not note it in paths_, so Has cannot find a script
    // that came in this way alone.
    void AddCommon(const std::string& path, std::string_view text) { Put(std::string(kCommonPack), path, text); }

    // Expects the path as Add received it, without ".txt".
    bool Has(const std::string& path) const { return paths_.contains(path); }

    void Add(const std::string& path, std::string_view text) {
        // Noted before the pack is chosen, so that Has finds a script by its full path whichever
        // pack it lands in.
        paths_.insert(path);
        constexpr std::array kOwnPackFolders{"Event", "Chara", "Story", "Costume", "Diorama"};
        // Facial data lies below "Chara" but is read from the common pack.
        const bool own =
            std::ranges::any_of(kOwnPackFolders, [&](const char* folder) { return path.starts_with(folder); });
        if (!own || path.starts_with("Chara/Facial/")) return AddCommon(path, text);
        const auto segments = engine::Split(path, "/");
        // Two segments name the pack and the rest names the script, so "Story/7" is refused for
        // want of a third.
        if (segments.size() < 3)
            throw std::runtime_error(fmt::format("The script {} needs a folder below {}", path, segments[0]));
        // "Story/7/part/1" goes into the pack "DvnScript/Story/7" under the name "part/1"; the + 1
        // below skips the slash between them.
        const std::string key = segments[0] + "/" + segments[1];
        Put("DvnScript/" + key, path.substr(key.size() + 1), text);
    }

    void Write(const Output& output) const {
        for (const auto& [path, files] : packs_) output.Pack(path, files);
    }

private:
    void Put(const std::string& pack, const std::string& name, std::string_view text) {
        packs_[pack][name + ".txt"] =
            Kp::Crypt::EnCryptText(text, Kp::PaddingMode::PKCS7, settings_.scriptKey, settings_.scriptIv);
    }

    Kp::Settings settings_;
    std::set<std::string> paths_;
    std::map<std::string, Files> packs_;
};

// Writes one weight for each entry of kShapeNames, in that order, then a line that starts with the
// blink flag. If the shapes were A, B and C and only B had a weight, the first line would be 0,
// that weight, 0.
std::string FacialData(const Expression& expression) {
    std::vector<std::string> weights(kShapeNames.size(), "0");
    for (const auto& [shape, weight] : expression.weights) {
        const auto found = std::ranges::find(kShapeNames, shape);
        // Without this stop, the index below would lie just past the end of the weights.
        if (found == kShapeNames.end())
            throw std::runtime_error(fmt::format("The face {} names no blend shape: {}", expression.name, shape));
        weights[found - kShapeNames.begin()] = std::to_string(weight);
    }
    return fmt::format("{}\n{},1\n", engine::Join(weights, ","), int{expression.blinks});
}

void AddFaces(const Catalog& catalog, ScriptPacks& scripts) {
    constexpr std::string_view kMacros = R"(EYE_BLINK,EYE_BLINK,PINPONG,100,0.06,0.09,1.8,5
LIPSYNC,MOUTH_A,PINPONG,70,0.07,0.11,0,0.03
LIPSYNC,MOUTH_I,PINPONG,70,0.06,0.09,0,0.03
LIPSYNC,MOUTH_O,PINPONG,60,0.07,0.11,0,0.03
)";
    // The path holds the member's id, so each member gets her own copy of every expression, with
    // the same content.
    for (const Member& member : catalog.members) {
        scripts.Add(fmt::format("Chara/Facial/MacroData/bs_chara{}", member.id), kMacros);
        for (const Expression& expression : catalog.expressions)
            scripts.Add(fmt::format("Chara/Facial/{}/{}", member.id, expression.name), FacialData(expression));
    }
}

/// "@NameOf id" puts a member's short name into $value29, or "-" for one whom a story names and the game lacks.
void AddNames(const Catalog& catalog, ScriptPacks& scripts) {
    // Ids 0 to 9 have an entry even without a member. A member 12 lengthens the list to 13
    // entries, with "-" at 10 and 11 unless those exist too.
    constexpr int kHighestId = 9;
    std::vector<std::string> names(kHighestId + 1, "-");
    for (const Member& member : catalog.members) {
        names.resize(std::max<std::size_t>(names.size(), member.id + 1), "-");
        names[member.id] = member.shortName;
    }
    // The position in the list is the id, so a comma inside a short name would shift every name
    // after it.
    scripts.AddCommon("Common/NameOf", fmt::format("$value29 = $split($arg0,{})\n", engine::Join(names, ",")));
}

/// The script "anyone" serves each member for whom its folder has none, and is given her id.
void AddForOthers(const Catalog& catalog, ScriptPacks& scripts, const std::set<fs::path>& files,
                  const fs::path& anyone) {
    // For "Story/7/anyone.txt" and a member 3 without a "Story/7/member3.txt", this adds
    // "Story/7/member3" with the line "#include Story/7/anyone 3".
    for (const Member& member : catalog.members)
        if (const auto hers = anyone.parent_path() / fmt::format("member{}.txt", member.id); !files.contains(hers))
            scripts.Add(WithoutExtension(hers), fmt::format("#include {} {}\n", WithoutExtension(anyone), member.id));
}

/// Each takes the bank to load into. The room scene places and shows what they have loaded.
void AddRoomItems(const Catalog& catalog, ScriptPacks& scripts) {
    for (const RoomItem& item : catalog.roomItems) {
        // The first field that is set decides: a model wins over a monster, a monster over a room,
        // and an item with none of them gets the fixed last command.
        const auto command =
            !item.model.empty() ? fmt::format("prefab $arg0 wset Room/Object/{0} @{0}\nvisible false", item.model)
            : item.monster != 0 ? fmt::format("uniq $arg0 set {} {}\nshadow true", item.monster, item.coloring)
            : item.room != 0    ? fmt::format("bg $arg0 set {}", item.room)
                                : "bg $arg0 set 0 1000";
        scripts.Add(item.script, command + "\nlwait\n");
    }
}

/// The data files name scripts too, some of them with {0} for a member.
void CheckNamedScripts(const Catalog& catalog, const ScriptPacks& scripts) {
    // Matches the values of "script" and "script_diorama" when key and value share a line with one
    // space after the colon. An empty value does not match, so an entry may leave its script
    // blank.
    const std::regex named(R"re("script(?:_diorama)?": "([^"]+)")re");
    for (const char* name : {"quests", "stories", "home", "presents", "member_views", "room_items"}) {
        const auto file = catalog.source / fmt::format("data/{}.json", name);
        int number = 0;
        for (const auto& line : engine::Split(ReadSource(file), "\n")) {
            ++number;
            for (std::sregex_iterator match(line.begin(), line.end(), named), end; match != end; ++match)
                for (const Member& member : catalog.members) {
                    // With members 1 and 2, "Story/7/member{0}" requires both "Story/7/member1"
                    // and "Story/7/member2". A path without {0} is merely looked up again for each
                    // member.
                    const auto path = engine::Replace((*match)[1].str(), "{0}", std::to_string(member.id));
                    if (!scripts.Has(path))
                        throw std::runtime_error(
                            fmt::format("{}:{}: there is no scripts/{}.txt", file.string(), number, path));
                }
        }
    }
}

// Writes an ordinary and a battle preset under one id: 25001 for a member 3 gives costume_25001_3
// and costume_s_25001_3. The id only names the files; the body comes from the outfit, and cloth is
// inserted as it stands.
void WritePresets(const Catalog& catalog, const Output& output, int id, const Outfit& outfit, std::string_view cloth) {
    const Member& member = catalog.MemberOf(outfit.member);
    for (const bool battle : {false, true}) {
        // She blinks and moves her lips only once she has an expression, and must never be seen without a motion.
        const auto idle = fmt::format("{}{}", battle ? "Battle/bt_wait_sd_" : "m_standup_idle_", member.id);
        // Hair and face follow the member's id and the body the outfit's. In battle all three end
        // in "_s", as in hair3_s.
        std::string script = fmt::format(R"(ch $arg0 cset hair{0}{1} - face{0}{1} - body{2}{1} {3} t {4} i {0}
wait

ch $arg0 fa normal time 0
mo {5} tran 0 mWait
)",
                                         member.id, battle ? "_s" : "", outfit.id, cloth, member.heightId, idle);
        // Only the ordinary preset attaches the accessory; the battle one leaves it out.
        if (!battle && !outfit.accessory.empty())
            script += fmt::format("acc 90$arg0 wset Chara/Parts/Accessory/{0} @{0}\nparent Chara $arg0 Head\nlwait\n",
                                  outfit.accessory);
        output.Asset(fmt::format("Costume/CostumeData/costume_{}{}_{}", battle ? "s_" : "", id, member.id), ".txt",
                     script);
    }
}

void WriteCostumes(const Catalog& catalog, const Output& output) {
    // The costume that scripts name before the player's own members are known.
    constexpr int kPlaceholderCostume = 25001;
    // The member's id at the end of the file name keeps these apart, though all share one costume
    // number.
    for (const Member& member : catalog.members)
        WritePresets(catalog, output, kPlaceholderCostume, catalog.OutfitOf(member.defaultOutfit), "-");
    // Outfits and cards use the same naming scheme, so an id that both had for one member would
    // give two presets the same name.
    for (const Outfit& outfit : catalog.outfits) WritePresets(catalog, output, outfit.id, outfit, "-");
    for (const Card& card : catalog.cards)
        WritePresets(catalog, output, card.id, catalog.OutfitOf(card.outfit),
                     fmt::format("/Chara/Parts/Cloth/cloth{}", card.id));
}

// Makes a pack of each folder that directly holds a file whose name starts with "@". Files outside
// such folders are written singly.
void WriteHandMadePacks(const fs::path& folder, const Output& output) {
    const auto files = FilesBelow(folder);
    // All packs must be known before the first file is placed: in name order "1.png" comes before
    // "@x" and would otherwise miss its pack.
    std::map<fs::path, Files> packs;
    for (const auto& file : files)
        if (file.filename().string().starts_with('@')) packs[file.parent_path()];
    for (const auto& file : files) {
        const auto bytes = ReadSource(folder / file);
        // A pack may have folders of its own, such as one for textures.
        auto holder = file.parent_path();
        while (holder.has_parent_path() && !packs.contains(holder)) holder = holder.parent_path();
        // Names inside a pack are relative to its folder: with a pack "Room/Desk", the file
        // "Room/Desk/tex/a.png" becomes "tex/a.png". An SVG in a pack is stored unchanged, while a
        // loose one goes through Svg.
        if (const auto pack = packs.find(holder); pack != packs.end())
            pack->second[file.lexically_relative(holder).generic_string()] = bytes;
        else if (file.extension() == ".svg")
            output.Svg(WithoutExtension(file), bytes);
        else
            output.Asset(WithoutExtension(file), file.extension().string(), bytes);
    }
    for (const auto& [path, content] : packs) output.Pack(path.generic_string(), content);
}

/// The client has them built in, for they are agreed to before there is an account.
std::string TermsOfUse(const fs::path& source) {
    // Trimmed first, so that a line break at the end of the file does not turn into a break tag.
    auto html = fmt::format("<p>{}</p>", engine::Trim(ReadSource(source / "../../assets/texts/terms_of_use.txt")));
    // Applied from top to bottom. The heading patterns contain line breaks themselves, so they
    // must come before the bare "\n", which would use those up and leave the headings unmatched.
    constexpr std::pair<std::string_view, std::string_view> kTags[]{{"\n\n<b>", "</p><h2>"},
                                                                    {"</b>\n", "</h2><p>"},
                                                                    {"\n", "<br>"},
                                                                    {"<color=red>", "<span style=\"color: #d02f3f\">"},
                                                                    {"</color>", "</span>"}};
    for (const auto& [tag, replacement] : kTags) html = engine::Replace(html, tag, replacement);
    return html;
}

void WriteWebPages(const fs::path& source, const Output& output) {
    // Ends with the closing head tag because it takes that tag's place in the page.
    const auto style = fmt::format("<style>\n{}</style></head>", ReadSource(source / "data/web.css"));
    const auto terms = TermsOfUse(source);
    for (const auto& file : FilesBelow(source / "web")) {
        auto bytes = ReadSource(source / "web" / file);
        if (file.extension() == ".html")
            bytes = engine::Replace(engine::Replace(bytes, "</head>", style), "<!-- terms of use -->", terms);
        output.File("notice" / file, bytes);
    }
}

}  // namespace

void MakeScripts(const Catalog& catalog, const Output& output) {
    ScriptPacks scripts(Kp::Settings::Load(catalog.source / "../../config/sandbox.json"));
    AddFaces(catalog, scripts);
    AddNames(catalog, scripts);
    AddRoomItems(catalog, scripts);
    const auto files = FilesBelow(catalog.source / "scripts");
    for (const auto& file : files) {
        if (file.extension() == ".txt")
            scripts.Add(WithoutExtension(file), ReadSource(catalog.source / "scripts" / file));
        // The listing is complete before the loop starts, so a member's own script counts even if
        // it has not been added yet.
        if (file.stem() == "anyone") AddForOthers(catalog, scripts, files, file);
    }
    // Must follow the last Add, for a script still to come would be reported as missing.
    CheckNamedScripts(catalog, scripts);
    scripts.Write(output);
    WriteCostumes(catalog, output);
    WriteHandMadePacks(catalog.source / "packs", output);
    WriteWebPages(catalog.source, output);
}

}  // namespace content
