#pragma once

#include "stage/dvn/words.h"

namespace engine {
class Camera;
class Renderer;
struct Material;
}  // namespace engine

namespace dvn {
class DvnObjectController;
}

namespace dvn::Utility {

/// Applies a value text such as "@,a1,m2" to a value, component by component; see docs/scripts.md.
/// Throws `ScriptError` when it is malformed.
Vec2 Convert(Vec2 current, std::string_view text);
Vec3 Convert(Vec3 current, std::string_view text);
engine::Color Convert(engine::Color current, std::string_view text);
/// "x,y,z"
std::string VectorText(Vec3 vector);

/// The node that a reference such as "$object(Chara,0,Head)" names. Empty for "null" and when there is no such node.
Handle<Node> ConvertTargetToTransform(const DvnObjectController& stage, std::string_view reference);
/// A value text applied to `current`, or the position, angles or scale of the node that "$target(…)" names.
Vec3 ConvertTargetToVector3(const DvnObjectController& stage, Vec3 current, OptionType type, std::string_view text,
                            bool isLocal = false);

/// Colours every material of the renderers.
void SetSharedMaterialColor(std::span<const Handle<engine::Renderer>> renderers, engine::Color color);
void SetMaterialColor(std::span<engine::Material> materials, engine::Color color);

/// Screen x and y, and the depth, of a stage object or of its child at `path`.
Vec3 GetWorldToScreenPos(const engine::Camera& camera, Type type, int bank, std::string_view path = "");
Vec3 GetWorldToScreenPos(int cameraBank, Type type, int bank, std::string_view path = "");

/// Covers or uncovers the screen over `time` seconds, then runs the action.
void FadeOut(Action action, float time);
void FadeIn(Action action, float time);
/// Sets the alpha of the screen's cover at once.
void Fade(float alpha);

/// Pitches `self` around the target by a drag's `deltaY`, keeping the angle between `up` and its line of sight within
/// the limits, and off 0 and 180. A step that would turn it upside down is left out.
void PitchByLookPos(float deltaY, Node& self, Vec3 target, Vec3 up, float upMin, float upMax);
/// Orbits `self` around the target by a drag, in degrees.
void RotateByLookPos(Vec3 delta, Node& self, Vec3 target, float upMin, float upMax);
/// Pans `self` so far as the target stays inside the box `offset` ± `range`, sliding along its faces when `slip` is
/// set. Returns the move, which the caller adds to its target.
Vec3 TranslateLookPos(Vec3 delta, Node& self, Vec3 target, Vec3 range, Vec3 offset, bool slip);
/// Moves `self` along its line to the target, to the distance `value` of the way from `min` to `max`.
void MoveDistance(float value, Node& self, Vec3 target, float min, float max);

}  // namespace dvn::Utility
