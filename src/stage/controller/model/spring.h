#pragma once

#include "stage/controller/performer.h"

namespace orsol::controller::model {

/// A sphere around its node that the tips of spring bones stay out of.
class SpringCollider : public Component {
public:
    float Radius = 0.5f;
    void Bind(Fields& f) override { f("radius", Radius); }
};

/// A bone that swings after its tip. Forces are distances per step, and a `SpringManager` takes one step a frame.
class SpringBone : public Component {
public:
    struct Parameter {
        /// Where the bone points, in its own space.
        Vec3 boneAxis{0, 1, 0};
        /// Of the tip.
        float radius = 0.5f;
        float stiffnessForce = 0.2f, dragForce = 0.1f;
        Vec3 springForce{0, -0.05f, 0};
        std::vector<std::string> colliderNameList;
        /// How far each Euler angle may stray from the rest pose.
        Vec3 clampRotMin{-360}, clampRotMax{360};
    } parameter;

    /// While false the tip swings on, but the bone stays at rest.
    bool Enable = true;

    /// As it was authored, enabled and at rest.
    void Init();
    /// Back to rest, then `warpNum` steps.
    void ResetSpring(int warpNum);
    void ManualAfterUpdate();
    /// Scales the reach of collisions.
    void SetScale(float scale) { scale_ = scale; }
    /// Takes the colliders of `colliderNameList` from below `root`; names that find none are skipped.
    void SetColliders(Node& root);
    void AddColliders(Handle<SpringCollider> collider) { colliders_.push_back(std::move(collider)); }
    void RemoveColliders(const Handle<SpringCollider>& collider);
    /// False holds the bone close to its rest direction.
    void SetSettings(bool flag);
    /// Restores the authored values.
    void DeriveParameter() { parameter = authored_; }

    Vec3 TipPosition() const { return tip_; }
    /// The contacts of the last step.
    int Hit() const { return hit_; }
    void Bind(Fields& f) override;

private:
    void OnCloned(const Component& original) override;
    void OnCreate() override;
    void OnStart() override;
    void Measure();
    Vec3 ClampedDirection(Vec3 direction, Quat rest) const;
    void Collide(Vec3 position);

    Parameter authored_;
    /// The tip; by default the first child. A bone without one stays at rest.
    std::string childName_;
    Handle<Node> child_;
    bool collision_ = true;
    std::vector<Handle<SpringCollider>> colliders_;
    Quat rest_{1, 0, 0, 0};
    /// From then on the node's rotation is no longer the authored one.
    bool swung_ = false;
    float scale_ = 1, length_ = 0;
    Vec3 tip_{0}, previousTip_{0};
    int hit_ = 0;
};

/// Steps the spring bones of one model, which it borrows.
class SpringManager {
public:
    using UseFlag = SpringUseFlag;
    using Bones = std::vector<Handle<SpringBone>>;

    /// Collider names are looked up below `root`.
    void Initialize(Node& root, const Bones& bones, float scale);
    /// Does nothing before `Initialize`.
    void Add(const Bones& bones, float scale);
    /// Also stops the wind.
    void Remove(const Bones& bones);
    /// Stops the wind, and returns every bone to its first state.
    void Init();
    Bones SpringBones() const;

    void SetSpringForceAll(UseFlag flag, Vec3 force);
    void SetSpringScale(float scale);
    void SpringReset(int warpNum);
    /// Sets each bone's force from its own and a gust of the wind.
    void ManualUpdate();
    /// One step, for after the animation.
    void ManualAfterUpdate();

private:
    struct Entry {
        Handle<SpringBone> bone;
        Vec3 ownForce;
    };
    template <class F>
    void ForEachBone(F visit) const;

    std::vector<Entry> bones_;
    Handle<Node> root_;
    UseFlag useFlag_ = UseFlag::None;
    Vec3 wind_{0};
};

/// Drives the spring bones of a template or a background.
class SpringManagerUpdate : public WindReceiver {
public:
    model::SpringManager& SpringManager() { return springs_; }
    void SetSpringForceAll(SpringUseFlag flag, Vec3 force) override { springs_.SetSpringForceAll(flag, force); }

private:
    void OnStart() override;
    void OnUpdate() override { springs_.ManualUpdate(); }
    void OnLateUpdate() override { springs_.ManualAfterUpdate(); }

    model::SpringManager springs_;
};

}  // namespace orsol::controller::model
