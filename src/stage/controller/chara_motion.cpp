// A character's motions. Each is a downloaded clip, which becomes a state of her body's animator under its own name.

#include "engine/animation/animator.h"
#include "stage/controller/chara_controller.h"
#include "stage/controller/model_load.h"
#include "stage/controller/sequencer.h"

namespace orsol::controller {

using MotionOption = dvn::SubBase::Motion;

void CharaController::PlayMotion(Ref<MotionOption> motion) {
    if (!IsActive) return motion->Abandon();
    if (SkipsTo(motion)) return;
    // The start reads `motion_` and not `motion`, because Begin moves the request there before
    // running it, whether the clip is at hand or arrives frames later.
    Request(motion, [this] {
        animator_->CrossFade(motion_->MotionName, motion_->Transition);
        animator_->speed = motion_->Speed;
        if (motion_->SpringReset) SpringReset(1, true);
    });
}

void CharaController::SequencerPlay(const engine::TimelineClip& clip, float sequenceTime, float normalizedTime) {
    if (!IsActive) return;
    Request(MakeRef<MotionOption>(ReplaceUserData(StateDvnName(clip))),
            [this, fade = clip.fade, elapsed = sequenceTime - clip.start, normalizedTime] {
                // With a fade the elapsed time goes along: a clip that starts at 2 and is reached
                // at 2.5 passes 0.5. Without one the animator jumps to the normalized time.
                if (fade > 0)
                    animator_->CrossFade(motion_->MotionName, fade, elapsed);
                else
                    animator_->Play(motion_->MotionName, normalizedTime);
                animator_->speed = 1;
            });
}

void CharaController::PlayFrame(float normalizedTime, float speed) {
    const auto motion = pending_.motion ? pending_.motion : motion_;
    if (!motion) return;
    // The values go into the option itself, where `pose` reads them when it runs. A further call
    // during the download thus changes the frame shown on arrival.
    motion->NormalizedTime = normalizedTime;
    motion->Speed = speed;
    motion->Loop = false;
    const auto pose = [this] {
        animator_->Play(motion_->MotionName, motion_->NormalizedTime);
        animator_->speed = motion_->Speed;
    };
    if (pending_.motion)
        pending_.start = pose;
    else
        pose();
}

void CharaController::RestartMotion() {
    const auto state = animator_->NewestState();
    // A clip that loops by itself is already into its next round, and must not jump back.
    const auto clip = animator_->GetClip(state.name);
    animator_->Play(state.name, clip && clip->loop ? engine::Repeat(state.normalizedTime, 1) : 0);
}

void CharaController::Request(Ref<MotionOption> motion, std::function<void()> start) {
    // Read before EndMotion, so that the flag comes from the motion being replaced. With no
    // `motion_` the earlier value stands.
    if (motion_) loopsOn_ = motion_->Loop;
    EndMotion();
    DropPendingMotion();
    motion->Playing = motion->IsMotionFinish = false;
    // Must be in place before either branch: Begin takes its request from here, and the download
    // compares its own motion with it.
    pending_ = {motion, std::move(start)};
    if (const auto clip = animator_->GetClip(motion->MotionName))
        Begin(clip);
    else
        engine::RoutineRunner::StartNow(this, MotionDownload(motion));
}

void CharaController::DropPendingMotion() {
    if (const auto dropped = std::exchange(pending_, {}).motion) dropped->Abandon();
}

// It runs on when its motion is replaced, so that the pack is released.
Routine CharaController::MotionDownload(Ref<MotionOption> motion) {
    const std::string name = motion->MotionName;
    PackLoad pack(Format(DOWNLOAD_MOTION_PATH, name));
    while (!pack.IsDone()) co_await engine::NextFrame();
    // The clip is named after the last part of the path: "a/walk" gives "@walk". Without a slash,
    // npos + 1 wraps to 0 and the whole name is used.
    const auto clip = pack.Result().LoadObject<engine::AnimationClip>("@" + name.substr(name.rfind('/') + 1));
    pack.Release();
    // A replaced request no longer matches, and its clip is dropped. A null clip still goes on to
    // Begin, which abandons the motion.
    if (pending_.motion == motion) Begin(clip);
}

void CharaController::Begin(Ref<engine::AnimationClip> clip) {
    const auto request = std::exchange(pending_, {});
    if (!clip) {
        Log::Warning("There is no motion {0}", request.motion->MotionName);
        return request.motion->Abandon();
    }
    // Set before start(), which plays the state by the name in `motion_`.
    motion_ = request.motion;
    motion_->Playing = true;
    animator_->SetClip(motion_->MotionName, std::move(clip));
    request.start();
}

}  // namespace orsol::controller
