/*
 * Keeps the handles on the selected item, finds the one a touch has hit, and turns each drag into
 * a move, turn or scale of that item. Touch first calls Get3DUIController, which notes how deep
 * the grip lies, and then Set3DTransform for each movement; turning relies on that depth. Follow
 * and AlongRing convert pointer movement on the screen into a distance or an angle. Separately,
 * TurnedMesh builds a mesh by sweeping a profile around the y axis.
 */
#include "screens/room/editor/edit_controller.h"

#include "engine/render/renderer.h"
#include "screens/room/editor/diorama_main.h"

namespace Diorama {
namespace {

using OPERATION = Touch::OPERATION;
using Mode = Touch::TRANSFORM_MODE;

constexpr float kGridStepsPerMetre = 20, kScaleStep = 0.01f;

bool IsMove(OPERATION operation) { return operation >= OPERATION::POS_X && operation <= OPERATION::POS_Z; }
bool IsTurn(OPERATION operation) { return operation >= OPERATION::ROT_X && operation <= OPERATION::ROT_Z; }

Vec3 AxisOf(OPERATION operation) {
    Vec3 axis(0);
    // Relies on the order of OPERATION: ROT_Y is 5, and (5 - 1) % 3 gives 1, the y axis. NONE
    // would give an index of -1, so callers check for a move or a turn first.
    axis[(static_cast<int>(operation) - 1) % 3] = 1;
    return axis;
}

void MoveTo(BaseController& object, Vec3 position) {
    object.SetTransform(position, object.GetEulerRotation(), object.GetScale());
}

}  // namespace

ENGINE_COMPONENT(EditController);
ENGINE_COMPONENT(TurnedMesh);

void EditController::Bind(Fields& f) {
    f("main", main_);
    f("handleCamera", handleCamera_);
    f("handles", handles_);
    f("roots", roots_);
    f("screenShare", screenShare_);
}

void EditController::OnLateUpdate() {
    if (const Item target = main_->GetTarget()) {
        const Node& object = target->BaseController->GetNode();
        GetNode().SetPosition(object.Position());
        // Only the rings turn with the item, for turns go about its own axes while moves go along
        // fixed ones.
        roots_.at(static_cast<int>(Mode::ROT))->SetRotation(object.Rotation());

        handleCamera_->fieldOfView = main_->Touch->GetFov();
        // The view's height at the item's depth grows with distance and so cancels the
        // perspective. The near plane is the least depth, or an item behind the camera would give
        // the handles a negative size.
        const float depth = std::max(handleCamera_->WorldToScreenPoint(object.Position()).z, handleCamera_->nearClip);
        for (const auto& root : roots_) root->SetLocalScale(Vec3(handleCamera_->ViewHeightAt(depth) * screenShare_));
    }
    // Called without a target as well, since that is what hides the handles and switches their
    // camera off.
    SetEditMode(main_->Touch->ActiveMode());
}

void EditController::SetEditMode(Mode mode) {
    const Item target = main_->IsEditing() ? main_->GetTarget() : nullptr;
    handleCamera_->SetEnabled(static_cast<bool>(target));
    for (int i = 0; i < std::ssize(roots_); ++i) roots_[i]->SetActive(target && i == static_cast<int>(mode));
    // Without a mode the first root is shown, 0.1 above the top of the item: a height of 1.5 at
    // scale 2 puts it at 3.1.
    if (target && mode == Mode::NONE)
        roots_[0]->SetLocalPosition({0, target->BaseController->Scale() * target->BaseController->Height + 0.1f, 0});
}

OPERATION EditController::Get3DUIController(std::span<const engine::RaycastHit> hits) {
    for (const auto& hit : hits) {
        const auto handle = std::ranges::find(handles_, hit.collider);
        if (handle == handles_.end()) continue;
        gripDepth_ = handleCamera_->WorldToScreenPoint(hit.point).z;
        // The list follows OPERATION without NONE, so the collider at index 3 gives 4, which is
        // ROT_X.
        return static_cast<OPERATION>(handle - handles_.begin() + 1);
    }
    return OPERATION::NONE;
}

void EditController::Set3DTransform(const Touch::Gesture& desc, OPERATION operation, const Node& camera) {
    const Item target = main_->GetTarget();
    if (!target) return;
    if (IsMove(operation)) {
        const Vec3 axis = AxisOf(operation);
        // `CageMove` doubles it.
        CageMove(*target, axis * Follow(desc.MovePoint, target->Pos, axis) / 2.f);
    } else if (IsTurn(operation)) {
        const Node& object = target->BaseController->GetNode();
        // The item's own axis in world space, to match SetButtonTransform, which turns about that
        // same axis.
        const Vec3 axis = object.TransformDirection(AxisOf(operation));
        SetButtonTransform(operation, AlongRing(desc, object.Position(), axis));
    } else if (operation == OPERATION::SCL_XYZ) {
        const Vec3 drag = camera.Right() * desc.MovePoint.x + camera.Up() * desc.MovePoint.y;
        // Each movement changes the scale by one step of 0.01, however long it is; only the sign
        // of its vertical part counts. The slider's ends do not apply here.
        const float scale = target->BaseController->Scale() + (drag.y > 0 ? -kScaleStep : kScaleStep);
        // Half a step, for a hundred steps down from 1 do not come to exactly 0.
        if (scale > kScaleStep / 2) SetButtonTransform(operation, scale);
    }
}

float EditController::Follow(Vec2 drag, Vec3 place, Vec3 axis) const {
    constexpr float kLeastSeen = 0.2f;
    const Node& eye = handleCamera_->GetNode();
    const Vec3 from = eye.InverseTransformDirection(place - eye.Position()), way = eye.InverseTransformDirection(axis);
    const float depth = std::max(from.z, handleCamera_->nearClip), receding = way.z / depth;
    // Turns the drag into metres at the item's depth: 100 on a screen 1000 high, where the view is
    // 4 metres high, makes 0.4.
    const Vec2 pull = drag * handleCamera_->ViewHeightAt(depth) / engine::kScreenSize.y;
    // How far the item seems to shift for each metre along the axis: its sideways part, less the
    // drift towards the middle of the view as it recedes.
    const Vec2 seen = Vec2(way) - Vec2(from) * receding;
    // The part of the drag that lies along the visible axis. With a seen length of 0.1 the divisor
    // is 0.04 instead of 0.01, so the item goes a quarter as far as the pointer asks.
    const float metres = glm::dot(pull, seen) / std::max(glm::dot(seen, seen), kLeastSeen * kLeastSeen);
    // The farther away, the shorter a metre looks, and none lies beyond the horizon.
    return metres / std::max(1 - metres * receding, 0.5f);
}

float EditController::AlongRing(const Touch::Gesture& desc, Vec3 centre, Vec3 axis) const {
    constexpr float kShort = 0.01f;
    const Vec3 grip = handleCamera_->ScreenToWorldPoint({desc.TouchPoint, gripDepth_});
    // A short step along the tangent at the grip. Its direction on the screen shows which way the
    // pointer must go to turn the ring forward.
    const Vec3 ahead = grip + glm::cross(axis, grip - centre) * kShort;
    const Vec2 seen = Vec2(handleCamera_->WorldToScreenPoint(ahead)) - desc.TouchPoint;
    // The result serves as degrees: a drag of 30 along the tangent turns the item by 30, and one
    // straight across it by nothing.
    return glm::dot(desc.MovePoint, engine::Normalize(seen));
}

void EditController::CageMove(ControllerData& cd, Vec3 move) {
    // Pos keeps what the rounding drops. Two moves of 0.01 from 0 make it 0.02 and then 0.04,
    // while the object stays at 0 and then goes to 0.05.
    cd.Pos += 2.f * move;
    MoveTo(*cd.BaseController, glm::roundEven(cd.Pos * kGridStepsPerMetre) / kGridStepsPerMetre);
}

void EditController::SetButtonTransform(OPERATION operation, float value) {
    const Item target = main_->GetTarget();
    if (!target) return;
    BaseController& object = *target->BaseController;
    if (IsMove(operation)) {
        // Starts from where the object stands and overwrites Pos, so what CageMove had saved up is
        // dropped. The result is not rounded to the grid.
        target->Pos = object.GetPosition() + AxisOf(operation) * value;
        MoveTo(object, target->Pos);
    } else if (IsTurn(operation)) {
        // The new turn is multiplied on the right, which makes it go about the item's own axis and
        // not its parent's.
        const Quat turned = object.GetNode().LocalRotation() * engine::AngleAxis(value, AxisOf(operation));
        object.SetTransform(object.GetPosition(), engine::ToEuler(turned), object.GetScale());
    } else if (operation == OPERATION::SCL_XYZ) {
        object.SetTransform(object.GetPosition(), object.GetEulerRotation(), Vec3(value));
    }
}

void TurnedMesh::OnCreate() {
    // Each profile point gives 41 vertices for 40 sides, the last in the same place as the first
    // to close the ring.
    constexpr std::uint32_t kSides = 40, kStride = kSides + 1;
    engine::MeshData data;
    for (const Vec2& point : profile_)
        for (std::uint32_t side = 0; side <= kSides; ++side)
            data.positions.push_back(engine::AngleAxis(360.f * side / kSides, engine::kUp) * Vec3(0, point.y, point.x));
    // Joins each row to the next, so the last row starts no triangles, nor does the closing vertex
    // of a row. Three profile points give 2 * 40 squares, or 160 triangles; fewer than two give
    // none.
    for (std::uint32_t i = 0; i + kStride < data.positions.size(); ++i)
        if (i % kStride < kSides)
            data.indices.insert(data.indices.end(), {i, i + 1, i + kStride + 1, i, i + kStride + 1, i + kStride});

    const auto mesh = MakeRef<engine::Mesh>(std::move(data));
    if (const auto renderer = GetComponent<engine::MeshRenderer>()) renderer->mesh = mesh;
    if (const auto collider = GetComponent<engine::MeshCollider>()) collider->mesh = mesh;
}

}  // namespace Diorama
