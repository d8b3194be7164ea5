/*
 * Lets a script's characters play the parts of a timeline. SetDvnDeta gives the parts their
 * characters, Perform claims them again and starts the run, and the late update copies each part's
 * pose to its character before and during the run. When the run ends the parts let go, and the
 * characters stay in their last pose until something else moves them.
 */
#include "stage/controller/sequencer.h"

#include "engine/animation/animator.h"

using orsol::controller::Channel;
using orsol::controller::Performer;
using orsol::controller::SequencerController;

ENGINE_COMPONENT(Sequencer);
ENGINE_COMPONENT(SequencerCharaChange);
ENGINE_COMPONENT(SequencerController);

void SequencerCharaChange::Bind(Fields& f) {
    f("baseCharaNo", BaseCharaNo);
    f("reverseTarget", ReverseTarget);
    f("revertChara", RevertChara);
}

void SequencerCharaChange::Init(Handle<Performer> chara) {
    for (const auto& animator : GetNode().GetAllInChildren<engine::Animator>(engine::Inactive::Include)) {
        auto& standIn = animator->GetNode();
        if (&standIn == &GetNode()) continue;
        standIn.SetActive(false);
        standIn.Destroy();
        break;
    }
    // The character of an earlier call may have been left switched off, so she is switched on
    // before she is replaced.
    SwitchOn();
    chara_ = std::move(chara);
    if (!chara_) return;
    TakeOver();
    SwitchOn();
    if (RevertChara) revert_ = chara_->SaveCharaData();
    const auto& node = chara_->GetNode();
    if (ReverseTarget) GetNode().SetLocalPose(node.Position(), node.Rotation(), node.LocalScale());
}

void SequencerCharaChange::TakeOver() {
    if (!chara_) return;
    hold_ = chara_->Part.Take();
    placesHer_ = true;
    EndMoves();
}

void SequencerCharaChange::SwitchOn() {
    if (chara_ && hold_) chara_->SetActive(true);
}

void SequencerCharaChange::EndMoves() {
    if (!PlacesHer()) return;
    for (const auto channel : {Channel::Position, Channel::Euler, Channel::Scale}) chara_->EndMove(channel);
}

void SequencerCharaChange::Wait() {
    // She could not arrive anywhere either.
    EndMoves();
    Place();
}

void SequencerCharaChange::Follow() {
    if (!PlacesHer()) return;
    chara_->SetActive(GetNode().IsActiveSelf());
    Place();
}

void SequencerCharaChange::Place() {
    if (!PlacesHer()) return;
    auto &part = GetNode(), &node = chara_->GetNode();
    node.SetPosition(part.Position());
    node.SetRotation(part.Rotation());
    node.SetLocalScale(part.LocalScale());
    chara_->EulerAngles = node.LocalEuler();
}

void SequencerCharaChange::OnDestroy() {
    SwitchOn();
    revert_();
}

void Sequencer::SetDvnDeta(const std::vector<Handle<Performer>>& cast) {
    autoplay = false;
    parts_ = GetNode().GetAllInChildren<SequencerCharaChange>(engine::Inactive::Include);
    for (const auto& part : parts_) {
        // A negative number becomes a huge index, so its part gets no character.
        const auto index = static_cast<std::size_t>(part->BaseCharaNo);
        part->Init(index < cast.size() ? cast[index] : nullptr);
    }
}

void Sequencer::Perform() {
    // Another sequence may have claimed the cast since, and an earlier run has let go of it.
    for (const auto& part : parts_)
        if (part) part->TakeOver();
    Play();
}

void Sequencer::OnUpdate() {
    const bool played = IsPlaying();
    Timeline::OnUpdate();
    if (!played || IsPlaying()) return;
    for (const auto& part : parts_) {
        if (!part) continue;
        // The last pose is copied before letting go; without the release, Wait would go on holding
        // her in place from this frame's late update.
        part->Follow();
        part->LetGo();
    }
}

void Sequencer::OnLateUpdate() {
    for (const auto& part : parts_) {
        if (part) IsPlaying() ? part->Follow() : part->Wait();
    }
}

void Sequencer::PlayClip(const engine::TimelineClip& clip, float time, float normalizedTime) {
    const auto part = clip.target ? clip.target->Get<SequencerCharaChange>() : nullptr;
    if (!part || !part->CharaController()) return Timeline::PlayClip(clip, time, normalizedTime);
    // She must be placed and switched on before the motion starts.
    part->Follow();
    part->CharaController()->SequencerPlay(clip, time, normalizedTime);
}
