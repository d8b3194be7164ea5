#pragma once

#include "stage/controller/base_controller.h"

namespace engine {
struct TimelineClip;
}

namespace orsol::controller {

/// How a wind combines with a spring chain's own force.
ENGINE_ENUM(SpringUseFlag, None, Overwrite, Add)

/// What messages, transforms, caches and sequences need of a rigged model: a character or a unique model.
class Performer : public BaseController {
public:
    using BaseController::BaseController;

    /// The character's or model's id; 0 when nothing is loaded.
    virtual int ID() const = 0;
    /// Replaces "$charaId" and the model's other keys in the name of a motion.
    virtual std::string ReplaceUserData(std::string_view text) const = 0;
    /// Lets the springs settle over `warpNum` steps.
    virtual void SpringReset(int warpNum, bool animeUpdate) = 0;
    virtual void SetSpringForceAll(SpringUseFlag flag, Vec3 force) = 0;
    /// Does nothing for a face without blend shapes.
    virtual void SetLipSync(bool enable) = 0;
    /// Plays a sequence's clip from where the sequence stands.
    virtual void SequencerPlay(const engine::TimelineClip& clip, float sequenceTime, float normalizedTime) = 0;
    /// Saves placement, motion and expression; the result restores them.
    virtual Action SaveCharaData() = 0;

    /// Belongs to the sequence that was the last to cast it, or to play.
    Kp::Ownership Part;
};

/// Base of the component that steps the springs of a template or a background.
class WindReceiver : public Component {
public:
    virtual void SetSpringForceAll(SpringUseFlag flag, Vec3 force) = 0;
};

}  // namespace orsol::controller
