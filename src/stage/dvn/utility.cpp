/*
 * Turns the text of script commands into vectors, colours and nodes, and moves nodes about a point
 * they look at. Text that starts with a dollar sign refers to an object on the stage; other text
 * is applied to the current value, component by component. The fades and screen positions work on
 * the global Stage(), so it must hold the objects they name.
 */
#include "stage/dvn/utility.h"

#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "stage/controller/ui_image_controller.h"
#include "stage/dvn/adv_info.h"
#include "stage/dvn/dvn.h"

namespace dvn::Utility {
namespace {

template <class Vector>
Vector ConvertComponents(Vector current, std::string_view text) {
    const auto components = Words::Split(text, ",");
    if (components.size() < Vector::length()) throw ScriptError("\"{0}\" needs {1} components", text, Vector::length());
    // From 1,2,3 the text "@,a1,0" gives 1,3,0. Components beyond the vector's length are ignored.
    for (int axis = 0; axis < Vector::length(); ++axis)
        current[axis] = AdvInfo::ReplaceCurrentStatus(components[axis], current[axis]);
    return current;
}

orsol::controller::UIImageController& Cover() {
    return *Stage().GetComponent<orsol::controller::UIImageController>(0, Type::Screen);
}

}  // namespace

Vec2 Convert(Vec2 current, std::string_view text) { return ConvertComponents(current, text); }
Vec3 Convert(Vec3 current, std::string_view text) { return ConvertComponents(current, text); }

engine::Color Convert(engine::Color current, std::string_view text) {
    const auto color = ConvertComponents(engine::Vec4(current.r, current.g, current.b, current.a), text);
    return {color.x, color.y, color.z, color.w};
}

std::string VectorText(Vec3 vector) { return Format("{0},{1},{2}", vector.x, vector.y, vector.z); }

Handle<Node> ConvertTargetToTransform(const DvnObjectController& stage, std::string_view reference) {
    if (reference == "null") return nullptr;
    // "$target", "$object" or "$targetL", and any one character on each side of the address.
    const std::size_t start = reference.starts_with("$targetL") ? 9 : 8;
    // This also keeps the length below from wrapping under zero. "$target(Chara,2,Head)" leaves
    // "Chara,2,Head": type, bank and an optional path.
    if (reference.size() <= start) throw ScriptError("\"{0}\" names no object", reference);
    const auto address = Words::Split(reference.substr(start, reference.size() - start - 1), ",");
    return stage.GetTransform(address.Int(1), address.ObjectType(0), address.TextOrEmpty(2));
}

Vec3 ConvertTargetToVector3(const DvnObjectController& stage, Vec3 current, OptionType type, std::string_view text,
                            bool isLocal) {
    // Plain text may be relative to `current`; a reference replaces it outright.
    if (!text.starts_with('$')) return Convert(current, text);
    const auto node = ConvertTargetToTransform(stage, text);
    if (!node) throw ScriptError("{0} is not on the stage", text);
    switch (type) {
        case OptionType::POSITION:
            return isLocal ? node->LocalPosition() : node->Position();
        case OptionType::EULER:
            return isLocal ? node->LocalEuler() : node->EulerAngles();
        case OptionType::SCALE:
            // Scale is the local one whatever isLocal says.
            return node->LocalScale();
        default:
            return current;
    }
}

void SetSharedMaterialColor(std::span<const Handle<engine::Renderer>> renderers, engine::Color color) {
    for (const auto& renderer : renderers)
        if (renderer) renderer->SetColor(color);
}

void SetMaterialColor(std::span<engine::Material> materials, engine::Color color) {
    for (auto& material : materials) material.color = color;
}

Vec3 GetWorldToScreenPos(const engine::Camera& camera, Type type, int bank, std::string_view path) {
    return camera.WorldToScreenPoint(Stage().GetTransform(bank, type, path)->Position());
}

Vec3 GetWorldToScreenPos(int cameraBank, Type type, int bank, std::string_view path) {
    return GetWorldToScreenPos(*Stage().GetComponent<engine::Camera>(cameraBank, Type::Camera), type, bank, path);
}

void FadeOut(Action action, float time) { Cover().FadeOut(std::move(action), time); }
void FadeIn(Action action, float time) { Cover().FadeIn(std::move(action), time); }
void Fade(float alpha) { Cover().SetColor(Cover().GetColor().WithAlpha(alpha)); }

void PitchByLookPos(float deltaY, Node& self, Vec3 target, Vec3 up, float upMin, float upMax) {
    // Right above its target it has no bearing, and whoever turns it to look there would turn it round.
    constexpr float kNearestToPole = 1;
    upMin = std::max(upMin, kNearestToPole);
    upMax = std::min(upMax, 180 - kNearestToPole);
    // A turn that would leave the node upside down is dropped, though the limits below still
    // apply.
    if (glm::dot(engine::AngleAxis(-deltaY, self.Right()) * self.Up(), up) < 0) deltaY = 0;
    const float angle = engine::Angle(up, engine::AngleAxis(-deltaY, self.Right()) * self.Forward());
    // The angle runs from 0, looking straight up, to 180, straight down. At 110 with upMax 120, a
    // deltaY of -15 would reach 125; the excess of 5 cuts the turn to 10. A node already outside
    // the limits is brought back even when deltaY is 0.
    const float excess = angle > upMax ? angle - upMax : angle < upMin ? angle - upMin : 0;
    self.RotateAround(target, self.Right(), -deltaY - excess);
}

void RotateByLookPos(Vec3 delta, Node& self, Vec3 target, float upMin, float upMax) {
    PitchByLookPos(delta.y, self, target, engine::kUp, upMin, upMax);
    // Turning about the vertical leaves the angle to it unchanged, so the limits just applied
    // still hold.
    self.RotateAround(target, engine::kUp, delta.x);
}

// The box limits the target, not the node. With target x at 4, a move of 3 and a box ending at 5,
// slip shortens the move to 1; without slip the whole move is cancelled. `target` is a copy, so
// the caller needs the returned move to shift its own.
Vec3 TranslateLookPos(Vec3 delta, Node& self, Vec3 target, Vec3 range, Vec3 offset, bool slip) {
    Vec3 move = self.Right() * delta.x + self.Up() * delta.y;
    for (int axis = 0; axis < 3; ++axis) {
        const float reached = target[axis] + move[axis];
        const float inside = engine::Clamp(reached, offset[axis] - range[axis], offset[axis] + range[axis]);
        if (inside == reached) continue;
        if (!slip) return Vec3(0);
        move[axis] = inside - target[axis];
    }
    self.SetPosition(self.Position() + move);
    return move;
}

void MoveDistance(float value, Node& self, Vec3 target, float min, float max) {
    // Keeps the direction and sets the distance: with min 2 and max 10, a value of 0.25 gives 4.
    // The node must not sit on the target, since the direction comes from their difference.
    self.SetPosition(target - engine::Normalize(target - self.Position()) * (min + (max - min) * value));
}

}  // namespace dvn::Utility
