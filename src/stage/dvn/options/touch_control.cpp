// The generic options that hand an object to the player's fingers.

#include "engine/render/collider.h"
#include "stage/controller/camera_controller.h"
#include "stage/controller/layers.h"
#include "stage/dvn/command.h"
#include "stage/dvn/dvn.h"

namespace dvn {
namespace {

using orsol::controller::BaseController;
using orsol::controller::CameraController;
using State = TouchEventData::State;

/// Listens to gestures, behind the script's later blocks, until a "#storage" line or the script's end stops it.
class TouchControl : public InstantOption {
public:
    /// Gestures count always, only while the screen's flag is set, or only while it is clear.
    ENGINE_MEMBER_ENUM(Operation, ALL, DISABLE, ENABLE)

    using InstantOption::InstantOption;

    void AddOption(const Words& fields) override {
        // Without the word, the option stays at ALL and does not look at the screen's flag.
        if (const int at = fields.Find("operation")) operation_ = fields.Enum<Operation>(at + 1);
    }
    void Start() override {
        // Set before the listener is added, because Receive turns gestures away while there is no
        // object. A derived Start has to call this one before it uses the object.
        object = ObjectAs<BaseController>();
        click_ = Stage().AddClick({this, &TouchControl::Receive});
    }
    // Also ends when the object is gone, as the handle then reads as null.
    bool Finish() override { return finished_ || !object; }
    // The words of the "#storage" line are not looked at: whichever one reaches this option stops
    // it. Only the flag is set here; the listener itself is taken off in Delete.
    void RunningOperation(const Words&) override { finished_ = true; }
    void Delete() override {
        // Set first, so that a gesture which still arrives is dropped by Receive.
        finished_ = true;
        Stage().RemoveClick(click_);
    }

protected:
    virtual bool ScreenFlag() const = 0;
    virtual void InputKey(const Kp::Touch::TouchInfoDesc& gesture) = 0;

    /// Starts the inertia afresh, at this speed a frame.
    void Push(Vec2 speed) {
        // Replaces the speed and does not add to it, so a drag that reports in each frame moves
        // the object by its latest step and not by a growing sum.
        speed_ = speed;
        inertia_ = Accel();
    }
    /// This frame's movement, which then fades for `seconds`. Nothing once it has come to rest.
    std::optional<Vec2> Coast(float seconds) {
        // The step is worked out before the inertia fades, so the first frame after a push gets
        // the inertia at its fullest. Once the step is down to the rest speed, the inertia is left
        // as it is until the next push.
        const Vec2 step = speed_ * inertia_.Now();
        if (glm::length(step) <= Accel::kRestSpeed) return std::nullopt;
        inertia_.Update(-seconds);
        return step;
    }

    Handle<BaseController> object;

private:
    void Receive(const TouchEventData& event) {
        // Finish is virtual, so a viewer that has lost one of its claims takes no more gestures
        // either.
        if (Finish()) return;
        // For DISABLE the right side is true, so the flag must be set; for ENABLE it is false, so
        // the flag must be clear. ALL passes before the flag is asked.
        if (operation_ == Operation::ALL || ScreenFlag() == (operation_ == Operation::DISABLE)) InputKey(event.Desc);
    }

    Operation operation_ = Operation::ALL;
    Vec2 speed_{0};
    Accel inertia_;
    int click_ = 0;
    bool finished_ = false;
};

/// "c_rotate maxAngle": drags turn the object within a cone.
class ControllerRotate : public TouchControl {
public:
    ControllerRotate() : TouchControl(OptionType::CONTROLLER_ROTATE) {}

    void Start() override {
        lockAngle_ = Oicmds().Float(1);
        TouchControl::Start();
        // Read after the base class's Start, which sets the object. The cone and the roll are both
        // measured from this rotation for as long as the option lives.
        origin_ = object->GetNode().Rotation();
    }

    void Update(float) override {
        // A third of the frame's time lets the inertia fade more slowly than in the viewer, which
        // passes the whole of it.
        const auto step = Coast(engine::Time::SmoothDelta() / 3);
        if (!step) return;
        // A sideways drag turns about the vertical axis and an upright one about the horizontal
        // axis, with its sign reversed. A drag of 60 pixels to the right gives 1 degree of yaw.
        const Quat turned = engine::Euler(object->EulerAngles) * engine::Euler(-step->y, step->x, 0);
        // Compares only the directions faced, so roll does not count. A step that would reach the
        // limit is dropped whole and not shortened: with a limit of 30, a step to 31 leaves the
        // object where it is, and a drag back still works.
        if (engine::Angle(origin_ * engine::kForward, turned * engine::kForward) >= lockAngle_) return;
        // Pitch and yaw come from the new rotation and roll from the first one. Otherwise the many
        // small turns would add up to a tilt.
        const Vec3 euler(Vec2(engine::ToEuler(turned)), engine::ToEuler(origin_).z);
        // A turn still running on this channel would write its own angles over these.
        object->EndMove(Channel::Euler);
        object->SetTransform(object->GetPosition(), euler, object->GetScale());
    }

private:
    static constexpr float kPixelsPerDegree = 60;

    bool ScreenFlag() const override { return SharedData().Block; }
    void InputKey(const Kp::Touch::TouchInfoDesc& gesture) override {
        if (gesture.State == State::Moved) Push(gesture.MovePoint / kPixelsPerDegree);
    }

    Quat origin_;
    float lockAngle_ = 0;
};
DVN_GENERIC_OPTION("c_rotate", ControllerRotate);

/// "c_view target [key value …]": one finger orbits, two pan, a pinch zooms. The gestures move a node of its own, which
/// the object follows, so that a wall can hold the object back without changing the orbit. A newer command that moves
/// or turns the object ends it.
class ControllerViewer : public TouchControl {
public:
    ControllerViewer() : TouchControl(OptionType::CONTROLLER_VIEWER) {}

    void AddOption(const Words& fields) override;
    void Start() override;
    void Update(float) override;
    bool Finish() override { return TouchControl::Finish() || !position_ || !rotation_; }
    void Delete() override;

private:
    static constexpr float kPixelsPerDegree = 3, kPanDivisor = 6;

    bool ScreenFlag() const override { return SharedData().Viewer; }
    void InputKey(const Kp::Touch::TouchInfoDesc& gesture) override;
    // Worked out anew at each call, so a target node that moves is followed and the panning stays
    // on top. With the point 0,1,0 and a pan of 0.5,0,0 the centre is 0.5,1,0.
    Vec3 Target() const { return panned_ + (targetNode_ ? targetNode_->Position() : targetPoint_); }
    void Zoom(float pinch);
    void Orbit(Vec2 drag);

    Vec3 range_{1}, offset_{0, 1, 0};
    /// The allowed pitch, the forbidden yaw, and the limits of the field of view or of the distance.
    Vec2 upMinMax_{0, 180}, rightMinMax_{360, 0}, zoom_{3, 40};
    bool wall_ = false, slip_ = true, rotates_ = true, zooms_ = true, pans_ = true, looks_ = false, zoomsFov_ = true;

    Kp::Ownership::Claim position_, rotation_;
    Handle<Node> work_, targetNode_;
    Vec3 targetPoint_{0}, panned_{0};
    Quat firstRotation_;
    // The place between the zoom limits, from 0 to 1. It is used when a pinch changes the distance
    // and not the field of view.
    float distance_ = 0;
    // Says whether the speed kept by the base class is a pan or an orbit, as both share it.
    bool panning_ = false;
};
DVN_GENERIC_OPTION("c_view", ControllerViewer);

void ControllerViewer::AddOption(const Words& fields) {
    TouchControl::AddOption(fields);
    // These two are converted over zero, while the pairs below take their present value as the
    // base. "fov" sets the limits for the distance as well, if "isFov" is off.
    for (auto [key, value] : {std::pair{"range", &range_}, {"offset", &offset_}})
        if (const int at = fields.Find(key)) *value = Utility::Convert(Vec3(0), fields[at + 1]);
    for (auto [key, value] : {std::pair{"upMinmax", &upMinMax_}, {"rightMinmax", &rightMinMax_}, {"fov", &zoom_}})
        if (const int at = fields.Find(key)) *value = Utility::Convert(*value, fields[at + 1]);
    // A key that is not in the line leaves its setting alone, so the settings can be spread over
    // several lines.
    for (auto [key, value] : {std::pair{"wall", &wall_},
                              {"slip", &slip_},
                              {"isRot", &rotates_},
                              {"isScr", &zooms_},
                              {"isTran", &pans_},
                              {"isLook", &looks_},
                              {"isFov", &zoomsFov_}})
        if (const int at = fields.Find(key)) *value = fields.Bool(at + 1);
}

void ControllerViewer::Start() {
    const auto& target = Oicmds()[1];
    if (target.starts_with('$'))
        targetNode_ = Utility::ConvertTargetToTransform(Stage(), target);
    else
        targetPoint_ = Utility::Convert(Vec3(0), target);
    // Sets the object, which the two claims below need.
    TouchControl::Start();
    position_ = object->TakeOver(Channel::Position);
    rotation_ = object->TakeOver(Channel::Euler);

    const auto& node = object->GetNode();
    const Vec3 position = node.Position();
    work_ = Node::Create(Format("cv_work_({0:0.00}, {1:0.00}, {2:0.00})", position.x, position.y, position.z));
    // The work node starts in the object's own pose, so the first Update, which copies it back,
    // causes no jump.
    work_->SetLocalPose(position, node.Rotation(), node.LocalScale());
    work_->KeepAcrossScenes();
    // Only the bare "c_view target", with two fields, turns to the target at once. With more words
    // on the line the orientation is kept.
    if (Oicmds().size() == 2) work_->LookAt(Target());
    // Taken after the turn above, since Orbit measures its limits from this orientation.
    firstRotation_ = work_->Rotation();
    // The count is shared by the viewers, so the action hears of the first to start and the last
    // to go: with two of them, 0 to 1 calls it with true, 1 to 2 and back are silent, and 1 to 0
    // calls it with false.
    if (SharedData().Viewers++ == 0) SharedData().ViewerAction(true);
}

void ControllerViewer::Delete() {
    TouchControl::Delete();
    // Without a work node this viewer was never counted, or has been taken off already. Returning
    // here keeps the shared count in step with Start.
    if (!work_) return;
    std::exchange(work_, nullptr)->Destroy();
    if (--SharedData().Viewers == 0) SharedData().ViewerAction(false);
}

void ControllerViewer::InputKey(const Kp::Touch::TouchInfoDesc& gesture) {
    if (gesture.State == State::Swipe && pans_) {
        panning_ = true;
        // A pan is scaled by the frame's time and an orbit is not: a swipe of 60 pixels in a frame
        // of 0.02 seconds gives 60 * 0.02 / 6 = 0.2, while a drag of 60 gives 20 degrees.
        Push(gesture.MovePoint * engine::Time::SmoothDelta() / kPanDivisor);
    } else if (gesture.State == State::Moved && rotates_) {
        panning_ = false;
        Push(gesture.MovePoint / kPixelsPerDegree);
    } else if (gesture.State == State::Pinch && zooms_) {
        Zoom(gesture.PinchLength);
    }
}

void ControllerViewer::Zoom(float pinch) {
    const auto camera = object.As<CameraController>();
    // Equal or reversed limits switch zooming off, which also keeps the division below from a span
    // of zero.
    if (!camera || zoom_.x >= zoom_.y) return;
    if (zoomsFov_) return camera->SetFov(Extension::ClampAdd(pinch, camera->Fov(), zoom_.x, zoom_.y));
    // The pinch is taken as a share of the span. With limits of 3 and 40 the span is 37, so a
    // pinch of 3.7 moves the place by 0.1.
    distance_ = engine::Clamp01(distance_ + pinch / (zoom_.y - zoom_.x));
    Utility::MoveDistance(distance_, *work_, Target(), zoom_.x, zoom_.y);
}

void ControllerViewer::Update(float) {
    if (looks_) work_->LookAt(Target());
    auto& node = object->GetNode();
    // The object gets the work node's pose before this frame's gesture step is applied to that
    // node, so a step shows one frame later. Copying it afresh also undoes the wall's hold from
    // the last frame.
    node.SetPosition(work_->Position());
    node.SetRotation(work_->Rotation());
    node.SetLocalScale(work_->LocalScale());

    if (const auto step = Coast(engine::Time::SmoothDelta())) {
        if (panning_)
            panned_ += Utility::TranslateLookPos({*step, 0}, *work_, Target(), range_, offset_, slip_);
        else
            Orbit(*step);
    }

    if (!wall_) return;
    // The mask has the single bit of the wall layer, so other colliders do not stop the line. It
    // runs from the object towards the target, and a hit moves the object alone.
    if (const auto hit = engine::Physics::Linecast(node.Position(), Target(), 1 << orsol::controller::kWallLayer))
        node.SetPosition(hit->point);
}

// Pitch and yaw are both measured from the orientation at the start.
void ControllerViewer::Orbit(Vec2 drag) {
    // The yaw turns about the up direction of the start, not that of the world, so an object that
    // began tilted orbits in its tilted plane.
    const Vec3 up = firstRotation_ * engine::kUp;
    Utility::PitchByLookPos(drag.y, *work_, Target(), up, upMinMax_.x, upMinMax_.y);

    // Brings the node's right direction into the frame of the start. Pitch turns about that same
    // direction and leaves it alone, so the yaw can be read from it: 1,0,0 gives 0 degrees and
    // 0,0,-1 gives 90.
    const Vec3 right = glm::conjugate(firstRotation_) * work_->Right();
    const float yaw = std::atan2(-right.z, right.x) * engine::kRadToDeg;
    float turned = engine::Repeat(yaw + drag.x, 360);
    // A yaw inside the forbidden range goes to one of its ends, chosen by the half circle it is
    // in. With 60 and 300, a yaw of 100 becomes 60 and one of 200 becomes 300. The default of 360
    // and 0 forbids nothing, as no angle is above 360 and below 0.
    if (turned > rightMinMax_.x && turned < rightMinMax_.y) turned = turned < 180 ? rightMinMax_.x : rightMinMax_.y;
    // Only the difference is turned. A yaw of -10 with a drag of 5 wraps to 355, and 355 + 10 =
    // 365 degrees is the same turn as 5.
    work_->RotateAround(Target(), up, turned - yaw);
}

}  // namespace
}  // namespace dvn
