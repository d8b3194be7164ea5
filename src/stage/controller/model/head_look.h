#pragma once

#include "engine/engine.h"

namespace engine {
class Renderer;
}

namespace orsol::controller::model {

/// A chain of bones that bends, evenly, so that its last bone faces a point. Angles are in degrees, and directions in
/// the space of the first bone's parent.
class BendingSegment {
public:
    /// `last` is `first` or lies below it, and `first` has a parent.
    BendingSegment(Handle<Node> first, Handle<Node> last) : first_(std::move(first)), last_(std::move(last)) {}
    virtual ~BendingSegment() = default;

    /// The horizontal and vertical angle from straight ahead to a world position.
    Vec2 GetAngle(Vec3 point) const;
    /// How far it is bent now.
    Vec2 Angle() const { return angle_; }

    /// While set, it looks at `holdTransform`, or without one at `holdPos`, instead of the common target.
    bool hold = false;
    Vec3 holdPos{0};
    Handle<Node> holdTransform;
    /// Added to the measured angles.
    Vec2 correction{0};
    float thresholdAngleDifference = 0;
    /// The share of the angle that the chain takes, and the most that it leaves over.
    float bendingMultiplier = 0.7f, maxAngleDifference = 15;
    float maxBendingAngleH = 80, maxBendingAngleV = 40;
    float responsiveness = kResponsiveness;

private:
    friend class HeadLookController;
    static constexpr float kResponsiveness = 4;

    struct Bone {
        Handle<Node> node;
        /// Local: at rest, and before and after the last step.
        Quat rest, animated, bent;
    };

    virtual void ManualUpdate() {}
    virtual void SetShakeEyes(bool /*enable*/, float /*shaking*/) {}
    void Initialize(const Node& root);
    /// Starts from the animated pose, pulled so far toward rest.
    void PullToRest(float weight);
    float BendFor(float angle, float limit) const;
    void Bend(const Handle<Node>& target, float weight, float speed, float deltaTime);

    Handle<Node> first_, last_;
    /// From the last bone upward.
    std::vector<Bone> chain_;
    Vec2 angle_{0};
    Vec3 referenceLook_{0}, referenceUp_{0}, up_{0};
};

/// Eyes are textures: this bends an invisible point, and slides the textures by its angles.
class EyeBendingSegment : public BendingSegment {
public:
    static constexpr Vec2 kMoveRange{0.15f, 0.05f};
    /// The angle at which an eye has moved all the way.
    static constexpr float kEndAngle = 30;

    EyeBendingSegment(Handle<Node> point, Handle<engine::Renderer> left, Handle<engine::Renderer> right);

private:
    void ManualUpdate() override;
    void SetShakeEyes(bool enable, float shaking) override { shaking_ = enable ? shaking : 0; }

    Handle<engine::Renderer> left_, right_;
    float shaking_ = 0;
};

/// Turns a model's head and eyes toward a target, on top of its animation. Settings for a segment that the model
/// lacks are ignored.
class HeadLookController {
public:
    ENGINE_MEMBER_ENUM(SegmentId, Head, Eye)

    /// Starts afresh, without segments, on a model whose own node says where "forward" is.
    void Set(Node& root);
    /// Releases holds and corrections. The target and the switch stay.
    void Init();
    /// In the order of `SegmentId`, while the model is at rest.
    void AddSegment(Ref<BendingSegment> segment);
    const std::vector<Ref<BendingSegment>>& SegmentList() const { return segments_; }

    bool Enable() const { return enable_; }
    /// A change restarts the blend.
    void SetEnable(bool enable);

    void SetHold(SegmentId id, bool hold);
    void SetHold(SegmentId id, bool hold, Handle<Node> target);
    void SetHold(SegmentId id, bool hold, Vec3 position);
    void SetCorrection(SegmentId id, Vec2 correction);
    void SetResponsiveness(SegmentId id, float responsiveness);
    void SetShakeEyes(SegmentId id, bool enable, float shaking);

    void ManualUpdate();
    /// For after the animation.
    void ManualAfterUpdate(float deltaTime);

    /// The signed angle from `a` to `b`, seen along the axis.
    static float AngleAroundAxis(Vec3 a, Vec3 b, Vec3 axis);

    /// What all segments look at while the look is on.
    Handle<Node> TargetTransform;
    /// The weight of the look: it rises by a hundredth of `Speed` each frame.
    float Lerp = 1;
    float Speed = 1;

private:
    BendingSegment* Find(SegmentId id) const;

    bool enable_ = false;
    Handle<Node> root_;
    std::vector<Ref<BendingSegment>> segments_;
};

}  // namespace orsol::controller::model
