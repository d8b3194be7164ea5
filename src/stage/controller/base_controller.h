#pragma once

#include "engine/engine.h"
#include "stage/dvn/tween.h"
#include "stage/dvn/types.h"

namespace dvn::SubBase {
class ObjectSet;
}

namespace orsol::controller {

/// A scene object that scripts address by type and bank.
class BaseController : public Component {
public:
    explicit BaseController(dvn::Type type);

    virtual void Enable(bool enable) { Visible = enable; }
    virtual void SetColor(engine::Color color) { color_ = color; }
    virtual engine::Color GetColor() const { return color_; }
    virtual void SetAlpha(float alpha) { SetColor(color_.WithAlpha(alpha)); }
    /// Takes the place of `other`: its bank, colour, parent, transform, layer and visibility.
    virtual void Copy(BaseController& other);
    /// The own node for an empty path, otherwise the first node of that name in its tree. Empty when there is none.
    virtual Handle<Node> GetTransform(std::string_view path = "") const;
    /// Local values.
    virtual void SetTransform(Vec3 position, Vec3 euler, Vec3 scale);
    /// What `SetTransform` would need to leave the object as it is.
    virtual Vec3 GetPosition() const { return GetNode().LocalPosition(); }
    virtual Vec3 GetEulerRotation() const { return EulerAngles; }
    virtual Vec3 GetScale() const { return GetNode().LocalScale(); }
    /// Turns to the target once.
    virtual void Look(const Handle<Node>& target);
    /// Keeps local values. A path that the parent lacks detaches the object.
    virtual void SetParent(BaseController& parent, std::string_view parentOption);
    /// Back to the origin and to its default look; what is loaded stays.
    virtual void Init();
    /// Unloads its content. An object of a manager destroys itself.
    virtual void Remove() {}
    virtual std::string GetId() const { return {}; }
    /// A manager has put it in its bank: loaded for that option, or, without one, as a clone.
    virtual void OnLoaded(const Ref<dvn::SubBase::ObjectSet>&) {}

    float Scale() const { return GetNode().LocalScale().x; }
    /// Channel 0 is the position, 1 the rotation and 2 the scale. Options share it with the object.
    const Ref<dvn::Tween>& GetTransformTween(int channel) const;
    /// The object keeps turning toward the target; empty stops that.
    void LookTarget(Handle<Node> target) { lookTarget_ = std::move(target); }
    void DeepFindSetActive(std::string_view name, bool enable);

    /// Makes it a fixed object of the stage, whose home is its present parent.
    void Pin(int bank);
    /// Puts a fixed object back under that parent.
    void ReturnHome();

    const dvn::Type DvnType;
    int Bank = 0;
    /// As last asked for through `Enable`.
    bool Visible = false;
    /// Whether it has content.
    bool IsActive = false;
    /// As last set or reached by turning; unlike the node's, they are not wrapped.
    Vec3 EulerAngles{0};
    float Height = 0;

protected:
    /// Turns toward the look target.
    void OnUpdate() override;
    /// Destroys a node at the end of the frame, first sending home the fixed objects that scripts put under it.
    static void DestroyContent(Node& node);

private:
    std::array<Ref<dvn::Tween>, 3> transformTweens_;
    Handle<Node> lookTarget_, home_;
    engine::Color color_;
};

/// On the root of a loadable object: whether it stands in the 3D scene, as it does without this, or lies on a canvas.
class DimensionType : public Component {
public:
    ENGINE_MEMBER_ENUM(Dimension, Solid, Plane)
    static bool IsPlane(const Node& root);
    void Bind(Fields& f) override { f("type", Type); }

    Dimension Type = Dimension::Solid;
};

}  // namespace orsol::controller
