#pragma once

#include "engine/engine.h"
#include "kp/ownership.h"
#include "stage/dvn/tween.h"
#include "stage/dvn/types.h"

namespace dvn::SubBase {
class ObjectSet;
}

namespace orsol::controller {

/// What commands animate of an object. The newest command to move a channel owns it. `Shake` is laid over the place.
enum class Channel { Position, Euler, Scale, Shake, Color, Alpha, Fov };

/// A scene object that scripts address by type and bank.
class BaseController : public Component {
public:
    explicit BaseController(dvn::Type type) : DvnType(type) {}

    virtual void Enable(bool enable) { Visible = enable; }
    /// These two end whatever changes the colour or the alpha. A colour that keeps the alpha lets a fade go on.
    void SetColor(engine::Color color, bool keepsAlpha = false);
    void SetAlpha(float alpha);
    virtual engine::Color GetColor() const { return color_; }
    /// For the owner of the colour, and for that of the alpha.
    virtual void Paint(engine::Color color) { color_ = color; }
    void PaintAlpha(float alpha) { Paint(color_.WithAlpha(alpha)); }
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
    /// Whoever moved the channel so far stops there.
    [[nodiscard]] Kp::Ownership::Claim TakeOver(Channel channel) { return Owner(channel).Take(); }
    /// Whoever moves the channel stops there; and whoever moves anything of the object.
    void EndMove(Channel channel) { Owner(channel).End(); }
    void EndMoves();
    /// What moves a placeholder goes on to move this object.
    void InheritMoves(BaseController& placeholder);
    /// Each move of the position, rotation or scale leaves its curve and its looping to the next, here.
    dvn::Tween& LastTween(Channel channel) { return lastTweens_.at(static_cast<std::size_t>(channel)); }
    void ForgetTweens() { lastTweens_ = {}; }
    /// The object keeps turning toward the target until another command turns it; empty stops that.
    void LookTarget(Handle<Node> target);
    /// `Init` undoes it.
    void DeepFindSetActive(std::string_view name, bool enable);

    /// Makes it a fixed object of the stage, whose home is its present parent.
    void Pin(int bank);
    /// Puts a fixed object back under that parent.
    void ReturnHome();
    /// Names the place and the layer to which `Init` brings it back.
    void SetHome(Handle<Node> home, int layer);

    const dvn::Type DvnType;
    int Bank = 0;
    /// As last asked for through `Enable`.
    bool Visible = false;
    /// Whether it has content.
    bool IsActive = false;
    /// Whether it is the placeholder of something that could not be loaded.
    bool IsMissing = false;
    /// As last set or reached by turning; unlike the node's, they are not wrapped.
    Vec3 EulerAngles{0};
    float Height = 0;
    /// How far a shake has moved it from its place and turned it, for now.
    struct {
        Vec3 Position{0}, Euler{0};
    } Shaken;

protected:
    /// Turns toward the look target.
    void OnUpdate() override;
    /// Destroys a node at the end of the frame, first sending home the fixed objects that scripts put under it.
    static void DestroyContent(Node& node);
    /// For an object that is shown while it fades, and whose visibility is not its alpha: it would be left half faded.
    void EndFade();
    /// Undoes what commands have done to it, apart from its place and its look.
    void Restore();
    Kp::Ownership& Owner(Channel channel) { return owners_.at(static_cast<std::size_t>(channel)); }

private:
    void GoHome();

    std::array<Kp::Ownership, static_cast<std::size_t>(Channel::Fov) + 1> owners_;
    std::array<dvn::Tween, 3> lastTweens_;
    Kp::Ownership::Claim turning_;
    Handle<Node> lookTarget_, home_;
    int homeLayer_ = 0, homeIndex_ = 0;
    bool isFixed_ = false;
    /// The parts that scripts have switched on or off, as they were at first.
    std::vector<std::pair<Handle<Node>, bool>> switched_;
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
