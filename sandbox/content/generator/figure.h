#pragma once

#include "sandbox/content/generator/catalog.h"
#include "sandbox/content/generator/sculptor.h"

/// The parts of a member. All are modelled in place on the one standard figure, who faces +z with her right at +x.
namespace content {

enum class Form { Full, Battle };

inline constexpr Vec3 kHeadJoint{0, 1.385f, -0.005f};
/// The middle of the skull, about which hair is laid.
inline constexpr Vec3 kSkullCenter{0, 1.482f, 0};
inline constexpr float kEyeLevel = 1.452f;

inline constexpr std::array<std::string_view, 26> kShapeNames{
    "ALL_NORMAL",    "EYEBROW_ANGRY", "EYEBROW_SAD",  "EYEBROW_SURPRISED", "EYEBROW_TROUBLE", "EYEBROW_UP",
    "EYEBROW_DOWN",  "EYE_SQUINT",    "EYE_BLINK",    "EYE_DULL",          "EYE_SMILE",       "EYE_TROUBLE",
    "EYE_SURPRISED", "EYE_WINK_L",    "EYE_WINK_R",   "EYE_ANGRY",         "MOUTH_LAUGH",     "MOUTH_A",
    "MOUTH_I",       "MOUTH_O",       "MOUTH_TONGUE", "MOUTH_SURPRISED",   "MOUTH_TRIANGLE",  "MOUTH_SMILE",
    "MOUTH_ANGRY",   "MOUTH_U"};

inline float DetailOf(Form form) { return form == Form::Full ? 1.f : 0.6f; }
/// The battle camera is far away, so lines are drawn bolder for it.
inline float OutlineOf(Form form) { return form == Form::Full ? 0.0022f : 0.006f; }

/// The bones that every body has, and so every motion moves.
Model Skeleton();
int BoneIndex(const Model& model, std::string_view name);
/// The template element that lets a bone swing; `tip` is the direction to its child.
std::string SpringComponent(std::string_view bone, Vec3 tip, float stiffness, std::string_view colliders);

Model BuildFace(const Member& member, Form form);
Model BuildHair(const Member& member, Form form);
Model BuildBody(const Member& member, const Outfit& outfit, Form form);
/// About the head's joint, without bones.
Model BuildAccessory(std::string_view name);
inline constexpr std::array kAccessoryNames{"circlet", "hat", "feather", "goggles", "glasses", "flower"};

/// Flat colours that shapes pick from a strip at the foot of their texture.
enum class Swatch { Main, MainDark, Second, Trim, Leather, Dark, Metal, Skin, Gem, Wood, White, SkinShade, Count };
void Dip(Sculptor& sculptor, Swatch swatch);

struct Palette {
    Rgb main, second, trim, skin, gem;
};
Palette PaletteOf(const Member& member, const Outfit& outfit);
Palette PaletteOf(const Member& member, const Outfit& outfit, const Card& card);
/// The swatches alone, for ornaments.
Texture PaintSwatches(const Palette& palette);
Texture PaintOutfit(std::string_view style, const Palette& palette);
/// Where the torso's and the skirt's cloth lie in an outfit's texture, for parameters from 0 to 1.
Vec2 TorsoUv(Vec2 parameters);
Vec2 SkirtUv(Vec2 parameters);
Vec2 CapeUv(Vec2 parameters);

/// Adds a head ornament of `kAccessoryNames`, in swatch colours.
void AddOrnament(Sculptor& sculptor, std::string_view name);
Palette OrnamentPalette();
/// Adds a weapon, gripped at the origin of the sculptor's frame and pointing up.
void AddWeapon(Sculptor& sculptor, std::string_view name);

}  // namespace content
