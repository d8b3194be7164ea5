#pragma once

#include "stage/controller/base_controller.h"

namespace engine {
class Canvas;
class RawImage;
}  // namespace engine
namespace dvn::SubBg {
class Set;
}

namespace orsol::controller {

/// The box that cameras and models stay inside.
struct RoomBox {
    Vec3 halfExtents{1}, center{0, 1, 0};
    /// The full size.
    Vec3 Range() const { return halfExtents * 2.f; }
    Vec3 Offset() const { return center; }
};

/// On a room's root: its box.
class RangeCollider : public Component {
public:
    RoomBox box;
    void Bind(Fields& f) override;
};

/// A background bank: a room, or for "room0" a flat picture that is placed in canvas units.
class BgController : public BaseController {
public:
    static constexpr std::string_view TWO_BG_ID = "0", ALPHA_TEXTURE_NO = "999", READ_TEXTURE_NO = "1000";

    BgController() : BaseController(dvn::Type::Bg) {}

    /// The room that is loaded, or loading, is not loaded again.
    void LoadStart(Ref<dvn::SubBg::Set> set);
    /// `finish` runs whether or not there was a picture to load and a flat background to show it.
    void SetImage(const std::string& url, Action finish);
    void SetDistance(float z);

    /// Of the room that is loaded or loading; absent when there is none.
    const Ref<dvn::SubBg::Set>& Set() const { return set_; }
    Handle<Node> BgObject() const { return object_; }
    RoomBox RangeCollider() const { return box_; }
    bool Is2D() const { return static_cast<bool>(image_); }

    void Enable(bool enable) override;
    void SetTransform(Vec3 position, Vec3 euler, Vec3 scale) override;
    Vec3 GetPosition() const override;
    Vec3 GetEulerRotation() const override;
    Vec3 GetScale() const override;
    void Init() override;
    void Remove() override;
    std::string GetId() const override;

private:
    Routine Load(Ref<dvn::SubBg::Set> set);
    void EndLoad();
    void SetObjectLayer();
    void DropLastObject();

    Ref<dvn::SubBg::Set> set_;
    /// The options that wait for the running load.
    std::vector<Ref<dvn::SubBg::Set>> waiting_;
    engine::RoutineHandle load_;
    Handle<Node> object_;
    /// Stands on while the next one loads, or the screen would go black in between.
    Handle<Node> lastObject_;
    RoomBox box_;
    Handle<engine::RawImage> image_;
    Handle<engine::Canvas> canvas_;
};

}  // namespace orsol::controller
