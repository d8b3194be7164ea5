/*
 * Finds the nodes under a touch by casting a ray from the camera, and the character a node belongs
 * to.
 */
#include "stage/dvn/touch_event_data.h"

#include "engine/render/camera.h"
#include "engine/render/collider.h"

namespace dvn {

using orsol::controller::BaseController;

std::vector<Handle<Node>> TouchEventData::Pick() const {
    constexpr float kReach = 100;
    // Init must have set the camera. Its culling mask keeps layers it does not draw from being
    // hit.
    const auto ray = Camera->ScreenPointToRay(Desc.TouchPoint);
    std::vector<Handle<Node>> nodes;
    for (const auto& hit : engine::Physics::RaycastAll(ray, kReach, Camera->cullingMask))
        nodes.push_back(hit.collider->GetNode());
    return nodes;
}

Handle<BaseController> TouchEventData::CharaOf(Node& node) {
    for (Handle<Node> at = node; at; at = at->Parent())
        for (const auto& controller : at->GetAll<BaseController>())
            if (controller->DvnType == Type::Chara) return controller;
    return nullptr;
}

}  // namespace dvn
