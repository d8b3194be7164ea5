#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

namespace engine {
class BoxCollider;
}

/// Tells a tap from a long press: `trigger->OnTapAsObservable().Add({this, &Icon::OnTap})`. Its node needs a graphic
/// that takes touches, or a collider and a `ColliderPointer`. The listeners end with the trigger.
class ObservableTapTrigger : public Component, public engine::PointerHandler {
public:
    using Stream = engine::Event<const PointerEvent&>;

    /// In real time.
    float IntervalSecond = 0.4f;

    Stream& OnTapAsObservable() { return onTap_; }
    /// Until somebody asks for this, a held press still ends as a tap.
    Stream& OnLongPointerDownAsObservable();

    void Bind(Fields& f) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent&) override { raiseTime_.reset(); }
    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnUpdate() override;
    void OnDisable() override { raiseTime_.reset(); }

private:
    Stream onTap_, onLongPointerDown_;
    bool wantsLongPress_ = false, cancelTap_ = false;
    std::optional<double> raiseTime_;
    PointerEvent press_;
};

/// Gives the `PointerHandler`s of a 3D object the presses on its collider, as the cameras that draw it see them. A
/// graphic or a nearer collider in the way keeps the press.
class ColliderPointer : public Component {
public:
    /// The nodes of the colliders under a screen point: front camera first, then nearest first.
    static std::vector<Handle<Node>> RaycastAll(Vec2 screen);

    bool IsPressed() const { return press_.has_value(); }

protected:
    void OnUpdate() override;
    void OnDisable() override { press_.reset(); }

private:
    bool IsUnder(Vec2 screen) const;
    void Send(void (engine::PointerHandler::*handler)(const PointerEvent&), Vec2 position) const;

    std::optional<Vec2> press_;
};

/// Reports a press on its node's graphic or box collider.
class MouseDownEvent : public Component, public engine::PointerHandler {
public:
    Action onMouseDown;

    /// Gives the collider the size of the node's rectangle.
    void SetNativeSize();
    /// Whether it takes presses; the node stays as it is.
    void SetActive(bool active);

    void Bind(Fields& f) override;
    void OnPointerDown(const PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    Handle<engine::BoxCollider> collider_;
    bool takesPresses_ = true;
};

/// Lets the pointer drag an object with a collider, which keeps its z.
class MouseDrag : public ColliderPointer {
protected:
    void OnUpdate() override;
};

/// Its node's graphic takes touches only while it is not fully transparent.
class CheckRaycast : public Component {
protected:
    void OnCreate() override { graphic_ = GetComponent<Graphic>(); }
    void OnUpdate() override;

private:
    Handle<Graphic> graphic_;
};

/// The same, but it removes itself from a node without a graphic.
class RaycastBlock : public CheckRaycast {
protected:
    void OnCreate() override;
};
