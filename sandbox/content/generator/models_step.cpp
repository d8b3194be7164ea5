/*
 * Produces the models step's output: figure parts, card textures, accessories, motions, monsters
 * and rooms. Each writer takes entries from the catalog, has a builder make the Model, sets its
 * template components where needed and passes it to WriteModel, or packs the result of WriteGlb
 * itself. The writers share only the catalog and the output.
 */
#include "sandbox/content/generator/figure.h"
#include "sandbox/content/generator/gltf_writer.h"
#include "sandbox/content/generator/monster.h"
#include "sandbox/content/generator/motion.h"
#include "sandbox/content/generator/scenery.h"
#include "sandbox/content/generator/steps.h"

namespace content {
namespace {

void WriteParts(const Catalog& catalog, const Output& output, Form form) {
    // Both forms go to the same folders, and only this suffix keeps the battle models from taking
    // the names of the full ones.
    const std::string_view suffix = form == Form::Battle ? "_s" : "";
    for (const Member& member : catalog.members) {
        WriteModel(output, "Chara/Parts/Hair", fmt::format("hair{}{}", member.id, suffix), BuildHair(member, form));
        WriteModel(output, "Chara/Parts/Face", fmt::format("face{}{}", member.id, suffix), BuildFace(member, form));
    }
    for (const Outfit& outfit : catalog.outfits) {
        Model body = BuildBody(catalog.MemberOf(outfit.member), outfit, form);
        // Appended, not assigned, so components that BuildBody has already put there are kept.
        body.components += "    <Add.Animator/>\n";
        WriteModel(output, "Chara/Parts/Body", fmt::format("body{}{}", outfit.id, suffix), body);
        // What the client falls back on when a part cannot be loaded.
        if (&outfit == &catalog.outfits.front())
            WriteModel(output, "Chara/Parts/Body", fmt::format("body510{}", suffix), body);
    }
}

void WriteCardTextures(const Catalog& catalog, const Output& output) {
    for (const Card& card : catalog.cards) {
        const Outfit& outfit = catalog.OutfitOf(card.outfit);
        // Named after the card, not the outfit, so cards that share an outfit still get their own
        // colours.
        output.Picture(fmt::format("Chara/Parts/Cloth/cloth{}", card.id),
                       *PaintOutfit(outfit.style, PaletteOf(catalog.MemberOf(card.member), outfit, card)));
    }
}

void WriteMotions(const Catalog& catalog, const Output& output) {
    Model skeleton = Skeleton();
    for (const auto& [name, clip] : ReadMotions(catalog)) {
        // The skeleton is built once and its clip list replaced each time, so every pack holds the
        // bones with exactly one motion.
        skeleton.clips = {clip};
        output.Pack("Chara/Motion/" + name + ".anim", {{clip.name + ".glb", WriteGlb(skeleton)}});
    }
}

void WriteLeader(const Monster& monster, const Model& model, const Output& output) {
    // The size must not be 0, since the figure's scale is height / size. For size 1 and no boss
    // the height is 2.02 / 3, about 0.673, and modelSize about 0.224; a boss gets about 0.311 and
    // 0.048.
    const float enlargement = monster.boss ? 6.5f : 3, height = (1.5f + 0.52f * monster.size) / enlargement;
    const auto name = fmt::format("Unique{}", kLeaderModels + monster.id);
    const auto layout = fmt::format(R"(<Layout>
  <Node name="@{0}">
    <Add.ModelData monsterType="{1}" radius="{2:.3f}" center="Center" modelSize="{3:.3f}"/>
    <Model name="Figure" model="model" scale="{4:.3f}"><Add.Animator defaultState="ene_wait"/></Model>
    <Node name="Center" position="0 {5:.3f} 0"/>
    <Repeat each="StatusRoot, TargetRoot" var="n"><Node name="$n" position="0 {6:.3f} 0"/></Repeat>
    <Repeat each="BossStatusRoot, BossTargetRoot" var="n"><Node name="$n" position="0 {7:.3f} {2:.3f}"/></Repeat>
  </Node>
</Layout>
)",
                                    name, monster.id, height * 0.36f, height / enlargement, height / monster.size,
                                    height / 2, height * 1.02f, height * 0.04f);
    // The layout refers to the figure as "model", which is the model.glb packed beside it, so the
    // two names belong together.
    output.Pack("UniqueChara/" + name, {{"@" + name + ".xml", layout}, {"model.glb", WriteGlb(model)}});
}

void WriteMonster(const Monster& monster, const Output& output) {
    Model model = BuildMonster(monster);
    // Replaces whatever components the builder left. For size 2 the radius is 0.75, the height
    // 2.00, the centre at 1.00 and the status node at 2.10, just above the head.
    model.components =
        fmt::format(R"(    <Add.Animator defaultState="ene_wait"/>
    <Add.ModelData monsterType="{0}" radius="{1:.2f}" center="Center" modelSize="{2:.2f}"/>
    <Add.CapsuleCollider center="0 {3:.2f} 0" radius="{1:.2f}" height="{2:.2f}"/>
    <Node name="Center" position="0 {3:.2f} 0"/>
    <Node name="StatusRoot" position="0 {4:.2f} 0"/>
    <Node name="TargetRoot" position="0 {4:.2f} 0"/>
    <Node name="BossStatusRoot" position="0 {3:.2f} 0"/>
    <Node name="BossTargetRoot" position="0 {3:.2f} 0"/>
)",
                    monster.id, 0.25f + monster.size / 4, monster.size, monster.size / 2, monster.size + 0.1f);
    WriteModel(output, "UniqueChara", fmt::format("Unique{}", monster.id), model);
    // The leader reuses the same geometry but brings its own layout, so the components set above
    // do not reach it.
    WriteLeader(monster, model, output);
    // Each coloring is written for both the monster's id and its leader's, since the two models
    // have separate texture folders.
    for (int coloring = 0; coloring < kMonsterColorings; ++coloring)
        for (const int id : {monster.id, kLeaderModels + monster.id})
            output.Picture(fmt::format("UniqueChara/Unique{}_Texture/{}", id, coloring),
                           *PaintMonster(monster, coloring));
}

}  // namespace

void MakeModels(const Catalog& catalog, const Output& output) {
    WriteParts(catalog, output, Form::Full);
    WriteParts(catalog, output, Form::Battle);
    WriteCardTextures(catalog, output);
    for (const char* name : kAccessoryNames) WriteModel(output, "Chara/Parts/Accessory", name, BuildAccessory(name));
    WriteMotions(catalog, output);
    for (const Monster& monster : catalog.monsters) WriteMonster(monster, output);
    for (const Background& background : catalog.backgrounds) {
        Model model = BuildBackground(background);
        // Every room gets the same collider, whatever its background, in place of any components
        // from the builder.
        model.components = R"(    <Add.RangeCollider range="7.5 2.7 7.5" offset="0 2.7 0"/>)"
                           "\n";
        WriteModel(output, "Room", fmt::format("room{}", background.id), model);
    }
}

}  // namespace content
