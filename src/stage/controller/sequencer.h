#pragma once

#include "engine/animation/timeline.h"
#include "stage/controller/performer.h"
#include "stage/controller/template_controller.h"

/// The motion that a script's character plays for a clip.
inline const std::string& StateDvnName(const engine::TimelineClip& clip) {
    return clip.motion.empty() ? clip.state : clip.motion;
}

/// On the target of a sequence's tracks: a part that a script's character can take over from the stand-in below it.
class SequencerCharaChange : public Component {
public:
    /// Drops the stand-in, lets go of whom it had, and takes over the character if there is one.
    void Init(Handle<orsol::controller::Performer> chara);
    /// From here on the part has her, until another takes her over or she is let go. Whatever moved her stops.
    void TakeOver();
    /// For the time before the run. She stands in the part's place, as long as it has her. Switched off like the part
    /// she could play no motion.
    void Wait();
    /// For the run, in which she is also switched on and off with the part.
    void Follow();
    void LetGo() { placesHer_ = false; }
    void Enable(bool enable) {
        if (chara_) chara_->Enable(enable);
    }
    Handle<orsol::controller::Performer> CharaController() const { return chara_; }
    void Bind(Fields& f) override;

    /// Which of the "change" line's objects takes this part.
    int BaseCharaNo = 0;
    /// The part starts from where the character stands.
    bool ReverseTarget = false;
    /// The character returns to her earlier state when the sequence is removed.
    bool RevertChara = false;

private:
    void OnDestroy() override;
    /// A run may have switched her off, and no script command could switch her node on again. One whom another part has
    /// had since is that part's to switch on.
    void SwitchOn();
    void EndMoves();
    void Place();
    bool PlacesHer() const { return chara_ && hold_ && placesHer_; }

    Handle<orsol::controller::Performer> chara_;
    Kp::Ownership::Claim hold_;
    bool placesHer_ = false;
    Action revert_;
};

/// A timeline whose parts the script's characters can take. They stand in their places from then on until its run has
/// ended; after that they belong to later commands.
class Sequencer : public engine::Timeline {
public:
    /// `cast[n]` takes the parts with base number n.
    void SetDvnDeta(const std::vector<Handle<orsol::controller::Performer>>& cast);
    /// Plays it from the start. Whatever moves its cast stops.
    void Perform();

private:
    void OnUpdate() override;
    void OnLateUpdate() override;
    void PlayClip(const engine::TimelineClip& clip, float time, float normalizedTime) override;

    std::vector<Handle<SequencerCharaChange>> parts_;
};

namespace orsol::controller {

/// A template with a `Sequencer` on its root.
class SequencerController : public TemplateController {
public:
    Handle<::Sequencer> Sequencer() const { return GetComponent<::Sequencer>(); }
};

}  // namespace orsol::controller
