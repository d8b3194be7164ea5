#pragma once

#include "stage/dvn/option.h"

namespace dvn::SubBase {

/// "mo name [keys…]", and the record through which code asks a rigged model for a motion:
///
///     const auto motion = MakeRef<dvn::SubBase::Motion>("Battle/bt_dm_1", 0.1f);
///     motion->RequiredFinished = true;
///     model->PlayMotion(motion);
///     co_await Until([&] { return motion->IsMotionFinish; });
class Motion : public OptionCommand {
public:
    explicit Motion(std::string name = "", float transition = 0.5f)
        : OptionCommand(OptionType::MOTION), MotionName(std::move(name)), Transition(transition) {}

    void Boot(const Words& fields) override;
    void AddOption(const Words& fields) override;
    void Start() override;
    bool Next() override;
    bool Finish() override { return true; }

    /// For a motion that will never play, or play on: nothing waits for it any longer.
    void Abandon() { Playing = IsMotionFinish = true; }

    std::string MotionName;
    /// Of a gait: what follows once she has stopped. Her saved state has this in its place.
    std::string RestName;
    /// Seconds of cross-fade.
    float Transition;
    float Speed = 1, NormalizedTime = 0;
    bool SpringReset = false, Loop = false;
    /// Leaves a running motion of the same name as it is.
    bool SkipSame = false;
    /// Counts as finished when another motion replaces it.
    bool RequiredFinished = false;
    /// Set by the model. A looping motion reads as finished for one frame in each round.
    bool Playing = false, IsMotionFinish = false;

private:
    bool waitForPlaying_ = false;
};

}  // namespace dvn::SubBase
