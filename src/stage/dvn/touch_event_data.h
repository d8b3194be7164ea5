#pragma once

#include "kp/touch.h"
#include "stage/controller/base_controller.h"

namespace engine {
class Camera;
}

namespace dvn {

/// A gesture on the stage, and what lies under it as seen by a camera.
struct TouchEventData {
    /// The part of a character that was touched. 3 and 4 are reserved.
    ENGINE_MEMBER_ENUM(Pos, None, Other, Head)
    using State = Kp::Touch::TouchSender::State;

    Kp::Touch::TouchInfoDesc Desc;
    Handle<engine::Camera> Camera;

    void Init(Handle<engine::Camera> camera) { Camera = std::move(camera); }
    static Pos GetNameToPos(std::string_view name) { return name == "Head" ? Pos::Head : Pos::Other; }

    /// Sets `chara` to the character, if any, that the nearest collider belongs to; leaves it when nothing is hit.
    template <class T>
    Pos GetClickPos(Handle<T>& chara) const {
        const auto hits = Pick();
        if (hits.empty()) return Pos::None;
        chara = CharaOf(*hits.front()).template As<T>();
        return chara ? GetNameToPos(hits.front()->Name()) : Pos::None;
    }

    /// The `T` on or above the nearest collider that has one.
    template <class T>
    Handle<T> GetClick() const {
        for (const auto& node : Pick())
            if (auto found = node->GetInParents<T>()) return found;
        return nullptr;
    }

private:
    /// The nodes of the colliders under the touch, nearest first.
    std::vector<Handle<Node>> Pick() const;
    static Handle<orsol::controller::BaseController> CharaOf(Node& node);
};

}  // namespace dvn
