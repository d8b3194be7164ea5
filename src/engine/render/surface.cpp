/*
 * Draws one part of a mesh with its material, from vertices that the caller has bound. The
 * constructor settles what holds for the whole object: the light, the matrix for normals and
 * whether it is mirrored. `Draw` then turns the material into feature bits, `Use` picks the shader
 * for them and sets the state, and an outline may follow as a second draw of the same triangles.
 * Blending works on premultiplied colours throughout.
 */
#include "engine/render/surface.h"

#include "engine/render/camera.h"

namespace engine {
namespace {

/// Each mix of these is a shader of its own, so that no pixel pays for what its material does not use.
enum Feature : unsigned {
    kToon = 1,
    kSmooth = 2,
    kTextured = 4,
    kCutout = 8,
    kBlended = 16,
    kFlat = 32,
    kOutline = 64
};
// In the order of the bits above: the name at index 3 belongs to 1 << 3, `kCutout`. Change both
// together.
constexpr std::array kFeatureNames{"TOON", "SMOOTH", "TEXTURED", "CUTOUT", "BLENDED", "FLAT", "OUTLINE"};

/// An outline stops growing at this share of the view's height, and is left out when it is too thin to show.
constexpr float kThickestOutline = 1.f / 300, kThinnestOutlinePixels = 0.25f;

// `ProgramFor` puts a line for each feature in front, so every name tested by `#if` is 0 or 1. The
// locations match the attributes of `Mesh::BindForDrawing`. The toon tone changes where the dot
// product runs from -0.05 to 0.05. An outline moves vertices along their normals by a world
// distance; its w of 0 keeps the camera's translation out.
constexpr char kVertexShader[] = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;
uniform mat4 toClip, normalToWorld, viewProjection;
uniform vec4 tint, uvTransform;
uniform vec3 toLight, litTone, shadedTone;
uniform float outline;
out vec4 vColor;
#if TEXTURED
out vec2 vUv;
#endif
#if TOON
out float vLit;
#endif

void main() {
    gl_Position = toClip * vec4(position, 1.0);
    vec3 worldNormal = normalize(mat3(normalToWorld) * normal);
#if OUTLINE
    gl_Position += viewProjection * vec4(worldNormal * outline, 0.0);
#endif
#if BLENDED
    vColor = tint * vec4(color.rgb * color.a, color.a);
#else
    vColor = tint * vec4(color.rgb, 1.0);
#endif
#if TOON
    // Steep, so that clamping it for each pixel leaves a narrow soft edge between the tones.
    vLit = dot(worldNormal, toLight) * 10.0 + 0.5;
#elif SMOOTH
    vColor.rgb *= mix(shadedTone, litTone, dot(worldNormal, toLight) * 0.5 + 0.5);
#endif
#if TEXTURED
    vUv = uv * uvTransform.xy + uvTransform.zw;
#endif
}
)";

// Texels are premultiplied. A cut-out divides the alpha out again, so 0.25 at alpha 0.5 becomes
// 0.5, and the 0.001 avoids dividing by 0. `FLAT` uses the picture's alpha alone, as a mask for
// the tint.
constexpr char kFragmentShader[] = R"(
uniform sampler2D picture;
uniform vec3 litTone, shadedTone;
uniform float cutoff;
in vec4 vColor;
#if TEXTURED
in vec2 vUv;
#endif
#if TOON
in float vLit;
#endif
out vec4 result;

void main() {
    result = vColor;
#if TOON
    result.rgb *= mix(shadedTone, litTone, clamp(vLit, 0.0, 1.0));
#endif
#if TEXTURED
    vec4 texel = texture(picture, vUv);
#if FLAT
    texel = texel.aaaa;
#endif
#if CUTOUT
    if (texel.a < cutoff) discard;
    result.rgb *= texel.rgb / max(texel.a, 0.001);
#elif BLENDED
    result *= texel;
#else
    result.rgb *= texel.rgb;
#endif
#endif
}
)";

// Compiles a mix at its first use and keeps it. The references stay valid, since a `std::map`
// doesn't move its entries. Features 5 sets TOON and TEXTURED to 1 and the others to 0.
gl::Program& ProgramFor(unsigned features) {
    static std::map<unsigned, gl::Program> programs;
    if (const auto found = programs.find(features); found != programs.end()) return found->second;
    std::string defines;
    for (std::size_t bit = 0; bit < kFeatureNames.size(); ++bit)
        defines += Format("#define {0} {1}\n", kFeatureNames[bit], features >> bit & 1);
    return programs.try_emplace(features, defines + kVertexShader, defines + kFragmentShader).first->second;
}

unsigned FeaturesOf(const Material& material) {
    unsigned features = 0;
    if (material.shading == Shading::Toon) features |= kToon;
    if (material.shading == Shading::Smooth) features |= kSmooth;
    if (material.IsBlended()) features |= kBlended;
    const bool flat = material.shading == Shading::Flat;
    // A flat material takes only alpha from its texture and an opaque one ignores alpha, so
    // together they need no texture.
    if (!material.texture || (flat && material.blend == BlendMode::Opaque)) return features;
    // An opaque surface ignores its texture's alpha, and so must undo the premultiplying as a cut-out does.
    const bool cutout = material.blend == BlendMode::Cutout || (!material.IsBlended() && !material.texture->IsOpaque());
    return features | kTextured | (flat ? kFlat : 0u) | (cutout ? kCutout : 0u);
}

Vec3 Rgb(Color color) { return {color.r, color.g, color.b}; }

}  // namespace

Surface::Surface(const View& view, const Mat4& toWorld, Vec3 center, int layer)
    : view_(view),
      toWorld_(toWorld),
      center_(center),
      mirrored_(glm::determinant(glm::mat3(toWorld)) < 0),
      toLight_(glm::normalize(view.up * 0.6f - view.right * 0.4f - view.forward)) {
    // The cofactors turn normals as the inverse transpose would, and exist for a flattened object too.
    const Vec3 x = toWorld[0], y = toWorld[1], z = toWorld[2];
    // For a mirrored object the cofactors point the normals inward, and the -1 turns them back.
    // Their length doesn't matter, as the shader normalizes.
    normalToWorld_ = glm::mat3(glm::cross(y, z), glm::cross(z, x), glm::cross(x, y)) * (mirrored_ ? -1.f : 1.f);

    if (const auto light = Light::ForLayer(layer)) {
        const Node& node = light->GetNode();
        // One direction for the whole object, taken at its centre, even for a point light.
        toLight_ = light->type == Light::Type::Point ? Normalize(node.Position() - center) : -node.Forward();
        light_ = Rgb(light->color) * light->intensity;
        ambient_ = Rgb(light->ambient);
    }
}

gl::Program& Surface::Use(unsigned features, const Material& material, Color color, gl::Cull cull) const {
    // Mirroring reverses the winding of the triangles, so the side to cull changes too.
    if (mirrored_ && cull != gl::Cull::Off) cull = cull == gl::Cull::Back ? gl::Cull::Front : gl::Cull::Back;
    color = color * material.color;
    // An unblended material fades by its tint's alpha alone; the alpha of `baseColor` has no
    // effect on it.
    color.a = Clamp01(material.IsBlended() ? color.a : material.color.a);
    const gl::Depth depth = material.IsBlended() ? gl::Depth::Test : gl::Depth::TestAndWrite;
    gl::SetState(material.IsBlended() || color.a < 1 ? gl::Blend::Premultiplied : gl::Blend::Off,
                 view_.camera ? depth : gl::Depth::Off, cull);

    Vec4 tint = gl::Premultiplied(color);
    // With premultiplied blending, alpha 0 keeps all of what is behind and adds the colour to it.
    if (material.blend == BlendMode::Additive) tint.a = 0;
    gl::Program& program = ProgramFor(features);
    program.Use();
    program.Set("toClip", view_.viewProjection * toWorld_);
    program.Set("normalToWorld", normalToWorld_);
    program.Set("tint", tint);
    return program;
}

void Surface::Draw(const Material& material, MeshData::Part part) const {
    const unsigned features = FeaturesOf(material);
    auto& program = Use(features, material, material.baseColor, material.doubleSided ? gl::Cull::Off : gl::Cull::Back);
    if (features & (kToon | kSmooth)) {
        program.Set("toLight", toLight_);
        // Ambient light is a floor, not a sum: with light 0.8, shade 0.25 and ambient 0.3, the
        // tones are 0.8 and 0.3, not 0.2.
        program.Set("litTone", glm::max(light_, ambient_));
        program.Set("shadedTone", glm::max(light_ * Rgb(material.shade), ambient_));
    }
    if (features & kTextured) {
        material.texture->Bind(Texture::Wrap::Repeat, Texture::Filter::Mipmap);
        program.Set("uvTransform", Vec4(material.textureScale, material.textureOffset));
        // At 0 nothing is discarded, which an opaque material needs when it uses the cut-out
        // shader only to undo the premultiplying.
        program.Set("cutoff", material.blend == BlendMode::Cutout ? material.cutoff : 0);
    }
    gl::DrawTriangles(part.firstIndex, part.indexCount);
    if (material.outline > 0 && !material.IsBlended() && view_.camera) DrawOutline(material, part);
}

void Surface::DrawOutline(const Material& material, MeshData::Part part) const {
    const float viewHeight = view_.camera->ViewHeightAt(glm::distance(center_, view_.position));
    const float width = std::min(material.outline, viewHeight * kThickestOutline);
    // Compares widths in pixels without dividing: 0.001 in a view 6 high and 1200 pixels tall is
    // 0.2 pixels, so it is left out.
    if (width * view_.pixels.height < viewHeight * kThinnestOutlinePixels) return;
    // Draws only the back faces of the grown shape. The surface, already in the depth buffer,
    // hides them except around its rim.
    auto& program = Use(kOutline, material, material.baseColor * material.outlineColor, gl::Cull::Front);
    program.Set("viewProjection", view_.viewProjection);
    program.Set("outline", width);
    gl::DrawTriangles(part.firstIndex, part.indexCount);
}

}  // namespace engine
