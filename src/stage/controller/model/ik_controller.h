#pragma once

#include "engine/animation/animator.h"
#include "engine/engine.h"

namespace orsol::controller::model {

/// Beside a humanoid's animator: pins her hands and feet to markers. These are the nodes named after the goals below
/// the scene's node "IkTransforms", as of the component's first frame.
class IkController : public Component {
public:
    static constexpr std::string_view IK_ROOT_OBJECT = "IkTransforms";

    struct IkInfos {
        bool Active = false;
        Handle<Node> Transform;
        float Weight = 1;
    };

    /// Switches every entry off and finds the markers.
    void Init();
    IkInfos& Entry(engine::IkGoal goal) { return entries_.at(static_cast<std::size_t>(goal)); }

private:
    void OnStart() override;
    void OnAnimatorIk();

    Handle<engine::Animator> animator_;
    std::array<IkInfos, 4> entries_;
};

}  // namespace orsol::controller::model
