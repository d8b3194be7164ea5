#pragma once

#include "stage/controller/base_chara_controller.h"
#include "stage/controller/model_load.h"
#include "stage/dvn/commands/unique.h"

namespace engine {
class BoxCollider;
}

namespace orsol::controller {

/// A model made in one piece, such as a monster. Its motions are the states of its own animator.
class UniqueController : public BaseCharaController {
public:
    UniqueController() : BaseCharaController(dvn::Type::Unique) {}

    /// What it was loaded with; absent in a placeholder.
    const Ref<dvn::SubUnique::Set>& Set() const { return set_; }
    /// Gives it a box to be picked by: its `RangeCollider`'s, or else that of its first renderer.
    Handle<engine::BoxCollider> AddCollider();

    void PlayMotion(Ref<dvn::SubBase::Motion> motion) override;
    void PlayFrame(float normalizedTime, float speed) override;
    void SequencerPlay(const engine::TimelineClip& clip, float sequenceTime, float normalizedTime) override;
    /// Also "$bEType".
    std::string ReplaceUserData(std::string_view text) const override;
    void Copy(BaseController& other) override;
    void OnLoaded(const Ref<dvn::SubBase::ObjectSet>& set) override;
    void Remove() override;

    /// A model that was authored without one gets the defaults.
    Handle<ModelData> Data;

private:
    void RestartMotion() override;
    bool HasState(std::string_view state) const;

    Ref<dvn::SubUnique::Set> set_;
};

}  // namespace orsol::controller
