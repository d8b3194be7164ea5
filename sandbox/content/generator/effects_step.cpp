/*
 * Writes the battlefield position files and the effect packs. MakeEffects reads the effect
 * definitions, and WriteEffect turns each into a layout plus the symbol pictures it refers to,
 * once or once per element. Drops have no definition in the data: their layout is composed here
 * around a generated model.
 */
#include <nlohmann/json.hpp>
#include <pugixml.hpp>
#include <sstream>

#include "sandbox/content/generator/drawing.h"
#include "sandbox/content/generator/gltf_writer.h"
#include "sandbox/content/generator/scenery.h"
#include "sandbox/content/generator/steps.h"

namespace content {
namespace {

void WriteEffect(const Output& output, const Symbols& symbols, pugi::xml_node effect, const std::string& name,
                 int element) {
    // Layout text and texture names both pass through this function, so a picture's file name
    // agrees with the reference to it: for element 1, "$symbol" becomes "fire" in both.
    const auto fill = [&](std::string text) {
        text = engine::Replace(text, "$color", Css(ElementColor(element)));
        text = engine::Replace(text, "$light", Css(Lighten(ElementColor(element), 0.6f)));
        return engine::Replace(text, "$symbol", ElementSymbol(element));
    };
    std::ostringstream nodes;
    for (const auto& node : effect.children()) node.print(nodes);
    Files files{{"@" + name + ".xml",
                 fmt::format("<Layout><Node name=\"@{}\">\n{}</Node></Layout>\n", name, fill(nodes.str()))}};
    // The search covers attributes at every depth. A texture used twice is drawn twice but ends up
    // under one key.
    for (const auto& texture : effect.select_nodes(".//@texture")) {
        const std::string symbol = fill(texture.attribute().value());
        // The faint ground keeps clear pixels white, so that edges do not darken when the picture is filtered.
        const auto svg =
            R"(<rect width="96" height="96" fill="#fff" opacity=".004"/>)" + symbols.White(symbol, {48, 48}, 92);
        files[symbol + ".png"] =
            engine::EncodePng(*Rasterize(96, 96, svg, symbol == "rune" || symbol == "ring" ? 2 : 1));
    }
    output.Pack("Effect/" + name, files);
}

/// One for each background, with and without a boss, and each number of enemies.
void WriteBattlefields(const Catalog& catalog, const Output& output) {
    const auto data = ReadJson(catalog.source / "data/battlefields.json");
    for (const int boss : {0, 1})
        for (const auto& formation : data.at(boss ? "with_boss" : "plain")) {
            // A copy for each formation, since the enemies are appended to it; appending to the
            // shared value would carry them into the next formation.
            auto field = data.at("common");
            for (const auto& position : formation)
                field["enemies"].push_back({{"position", position}, {"rotation", data.at("enemy_rotation")}});
            for (const Background& background : catalog.backgrounds) {
                auto own = field;
                // The merge is shallow: a key given for this background replaces the common value
                // as a whole, including its nested parts. Without an entry the field stays as it
                // is.
                own.update(data.at("by_background").value(std::to_string(background.id), nlohmann::json::object()));
                // Three enemies with a boss on background 2 give "Bg2_3_1". Only the size of a
                // formation enters the name, so each list needs formations of distinct sizes.
                output.Asset(fmt::format("BattlePositions/Bg{}_{}_{}", background.id, formation.size(), boss), ".json",
                             own.dump());
            }
        }
}

}  // namespace

void MakeEffects(const Catalog& catalog, const Output& output) {
    WriteBattlefields(catalog, output);
    const Symbols symbols(catalog.source);
    const auto file = catalog.source / "data/effects.xml";
    pugi::xml_document effects;
    if (const auto result = effects.load_string(ReadSource(file).c_str()); !result)
        throw std::runtime_error(fmt::format("{}: {}", file.string(), result.description()));
    for (const auto& effect : effects.child("Effects").children("Effect")) {
        const std::string name = effect.attribute("name").value();
        if (!effect.attribute("perElement").as_bool()) {
            // Without variants the effect keeps its bare name and takes the neutral colours of
            // element 0.
            WriteEffect(output, symbols, effect, name, 0);
            continue;
        }
        // The bound is inclusive: 0 is neutral and 1 to 6 are the elements, which makes seven
        // packs with the suffixes _0 to _6.
        for (int element = 0; element <= kElementCount; ++element)
            WriteEffect(output, symbols, effect, fmt::format("{}_{}", name, element), element);
    }
    for (int kind = 0; kind < kDropKinds; ++kind)
        output.Pack(fmt::format("Effect/drop_{}", kind),
                    {{fmt::format("@drop_{}.xml", kind),
                      fmt::format(R"(<Layout><Model name="@drop_{}" model="model"/></Layout>)", kind)},
                     {"model.glb", WriteGlb(BuildDrop(kind))}});
}

}  // namespace content
