#pragma once

#include "engine/render/camera.h"
#include "engine/render/collider.h"
#include "screens/room/editor/diorama_touch.h"

namespace Diorama {

class ControllerData;

/// The handles that move, turn and scale the selected item. A camera of their own draws them over the room, at the
/// same size however far they are.
class EditController : public Component {
public:
    using OPERATION = Touch::OPERATION;
    /// The ends of the scale slider.
    static constexpr float MIN_SCALE = 0.5f, MAX_SCALE = 2;

    /// That of the first hit that is a handle, which is then grabbed there.
    OPERATION Get3DUIController(std::span<const engine::RaycastHit> hits);
    /// One step of a drag.
    void Set3DTransform(const Touch::Gesture& desc, OPERATION operation, const Node& camera);
    /// The item keeps to a grid, but small moves add up.
    static void CageMove(ControllerData& cd, Vec3 move);
    /// Moves or turns the selected item by `value`, or scales it to that.
    void SetButtonTransform(OPERATION operation, float value);
    void SetEditMode(Touch::TRANSFORM_MODE mode);

    void Bind(Fields& f) override;

private:
    void OnLateUpdate() override;
    /// How far something there has to go along an axis to stay under the pointer. Along an axis that is seen nearly end
    /// on it falls behind, or it would fly off.
    float Follow(Vec2 drag, Vec3 place, Vec3 axis) const;
    /// How far the pointer has gone along a ring about that axis, on the side that was grabbed.
    float AlongRing(const Touch::Gesture& desc, Vec3 centre, Vec3 axis) const;

    Handle<Main> main_;
    Handle<engine::Camera> handleCamera_;
    /// By operation, less 1.
    std::vector<Handle<engine::Collider>> handles_;
    /// By transform mode.
    std::vector<Handle<Node>> roots_;
    /// A handle of length 1, as a share of the screen's height.
    float screenShare_ = 0.2f;
    /// How far before the camera the handle was grabbed.
    float gripDepth_ = 1;
};

/// Gives its node's mesh renderer or mesh collider a shape turned about the y axis.
class TurnedMesh : public Component {
public:
    void Bind(Fields& f) override { f("profile", profile_); }

private:
    void OnCreate() override;

    /// Radius and height, up the outside.
    std::vector<Vec2> profile_;
};

}  // namespace Diorama
