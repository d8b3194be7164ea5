/*
 * Poses a body by the last frame of a motion and adds it to the studio, then hangs hair, face and
 * accessory on the head matrix that this pose gave.
 */
#include "sandbox/content/generator/sitting.h"

namespace content {

void AddSitter(Studio& studio, const Catalog& catalog, const std::map<std::string, Clip>& motions,
               const Sitting& sitting, const Mat4& place) {
    const Outfit& outfit = catalog.OutfitOf(sitting.outfit);
    const Member& member = catalog.MemberOf(outfit.member);
    Model body = BuildBody(member, outfit, sitting.form);
    // A card repaints only the first surface of the first mesh; the others keep the materials they
    // were built with.
    if (sitting.card)
        body.meshes.front().surfaces.front().material.texture =
            PaintOutfit(outfit.style, PaletteOf(member, outfit, *sitting.card));
    const auto motion = sitting.motion.empty() ? fmt::format("m_standup_idle_{}", member.id) : sitting.motion;
    const auto clip = motions.find(motion);
    if (clip == motions.end()) throw std::runtime_error(fmt::format("There is no motion {}", motion));
    const auto skin = SkinMatrices(body, clip->second.frames.back(), place);
    studio.Add(body, skin);
    const Mat4 head = skin[BoneIndex(body, "Head")];
    for (const Model& part : {BuildHair(member, sitting.form), BuildFace(member, sitting.form)})
        studio.Add(part, SkinMatrices(part, {}, head), catalog.ExpressionOf(sitting.face).weights);
    // One matrix serves the whole accessory, so its vertices may refer to bone 0 only.
    if (!outfit.accessory.empty())
        studio.Add(BuildAccessory(outfit.accessory),
                   {head * engine::Compose(kHeadJoint, BonePose().rotation, Vec3(1))});
}

}  // namespace content
