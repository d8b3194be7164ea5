/*
 * Mixes sampled clip keys into one pose and writes it to the nodes. Binding a clip resolves its
 * channels to indices into `slots_`, which only grows, so that the indices stay valid in every
 * binding. Sample sets the value of each slot, Hold copies it aside, and FadeFromHeld mixes the
 * copy back in; no node changes before Write. A fade thus needs one Hold, then Sample,
 * FadeFromHeld and Write in that order for each frame.
 */
#include "engine/animation/pose_mixer.h"

#include "engine/render/model.h"
#include "engine/render/renderer.h"

namespace engine {
namespace {

// Keys hold x, y, z, w, while the quaternion takes w first. Normalising makes up for the straight
// mix in MixKeys, whose result is shorter than 1.
Quat ToRotation(Vec4 key) { return glm::normalize(Quat(key.w, key.x, key.y, key.z)); }

/// The root comes last, for it often has the name of its model's file, and so may one of the model's nodes.
Handle<Node> TargetIn(Node& root, const std::string& name) {
    if (name.empty()) return root;
    for (int i = 0; i < root.ChildCount(); ++i)
        if (auto found = root.Child(i).FindDeep(name)) return found;
    return root.Name() == name ? &root : nullptr;
}

}  // namespace

Vec4 MixKeys(AnimationClip::Property property, Vec4 from, Vec4 to, float share) {
    if (property != AnimationClip::Property::Rotation) return from + (to - from) * share;
    // Keys of a sampled motion are close enough for a straight line; it is normalised when it is written.
    constexpr float kClose = 0.995f;
    const float closeness = glm::dot(from, to);
    // A quaternion and its negative are the same rotation, so a negative closeness flips `to` and
    // the mix goes the short way. The limit of 0.995 stands for a turn of about 11 degrees.
    if (std::abs(closeness) > kClose) return from + (to * Sign(closeness) - from) * share;
    return ToKey(glm::slerp(ToRotation(from), ToRotation(to), share));
}

// The instance's own node gives its current transform, even if a part of the model shares its
// name.
Pose PoseMixer::RestOf(const Node& node) const {
    // The model knows better than the node, which may have been copied in mid-motion.
    if (const auto instance = node.GetInParents<ModelInstance>(); instance && instance->model)
        if (const auto* part = instance->model->FindPart(node.Name()); part && &node != &instance->GetNode())
            return part->rest;
    return {node.LocalPosition(), node.LocalRotation(), node.LocalScale()};
}

// Gives the index of the slot, made on first use, or -1 when the node has no such blend shape.
// Clips that move the same property of a node share one slot, which is what lets one fade into the
// other.
int PoseMixer::SlotFor(Node& node, const AnimationClip::Channel& channel) {
    const auto known = std::ranges::find_if(slots_, [&](const Slot& slot) {
        return slot.node.Get() == &node && slot.property == channel.property && slot.shape == channel.shape &&
               slot.handler == channel.handler;
    });
    if (known != slots_.end()) return static_cast<int>(known - slots_.begin());

    Slot slot{.node = node,
              .property = channel.property,
              .shape = channel.shape,
              .handler = channel.handler,
              .rest = RestOf(node)};
    // Position keys are offsets from the rest and scale keys are factors of it, so they idle at 0
    // and 1; a rotation key replaces the rest and idles at the rest itself. Write relies on the
    // same split: a rest scale of 2 with a key of 1.5 is written as 3.
    switch (channel.property) {
        case Property::Position:
            slot.idle = Vec4(0);
            break;
        case Property::Rotation:
            slot.idle = ToKey(slot.rest.rotation);
            break;
        case Property::Scale:
            slot.idle = Vec4(1);
            break;
        case Property::Shape:
            slot.renderer = node.Get<SkinnedMeshRenderer>();
            if (!slot.renderer || channel.shape >= slot.renderer->BlendShapeCount()) return -1;
            slot.idle = Vec4(slot.renderer->BlendShapeWeight(channel.shape));
            break;
        case Property::Message:
            break;
    }
    // A model may have a node shrunk to nothing at rest, in which case its clips hold plain scales.
    slot.rest.scale = glm::mix(slot.rest.scale, Vec3(1), glm::equal(slot.rest.scale, Vec3(0)));
    // A slot that is first made after Hold has the rest as its held value, so the fade starts from
    // there.
    slot.value = slot.held = slot.idle;
    slots_.push_back(std::move(slot));
    return static_cast<int>(slots_.size()) - 1;
}

// Without a clip that turns the node, the slot stays at the rest rotation, and each Write puts the
// node back to that.
void PoseMixer::Include(Node& node) { SlotFor(node, {.property = Property::Rotation}); }

// The reference holds only until another clip is bound, which may move the vector's content.
const PoseMixer::Binding& PoseMixer::Bind(const Ref<AnimationClip>& clip) {
    for (const Binding& binding : bindings_)
        if (binding.clip.lock() == clip.Shared()) return binding;
    std::erase_if(bindings_, [](const Binding& binding) { return binding.clip.expired(); });
    Binding binding{clip.Shared(), {}};
    for (const auto& channel : clip->channels) {
        const auto node = TargetIn(root_, channel.node);
        // Missing targets are stored too, because Sample pairs slots with channels by position.
        binding.slots.push_back(node ? SlotFor(*node, channel) : -1);
    }
    return bindings_.emplace_back(std::move(binding));
}

void PoseMixer::Sample(const Ref<AnimationClip>& clip, float time) {
    // Everything goes back to idle first, or a property that this clip does not move would keep
    // the value of the clip before.
    for (Slot& slot : slots_) slot.value = slot.idle;
    if (!clip) return;
    const Binding& binding = Bind(clip);
    for (std::size_t i = 0; i < binding.slots.size(); ++i)
        if (binding.slots[i] >= 0) slots_[binding.slots[i]].value = clip->channels.at(i).Sample(time);
}

void PoseMixer::Hold() {
    for (Slot& slot : slots_) slot.held = slot.value;
}

void PoseMixer::FadeFromHeld(float share) {
    for (Slot& slot : slots_)
        if (slot.held && slot.value) slot.value = MixKeys(slot.property, *slot.held, *slot.value, share);
}

void PoseMixer::Write() {
    // By index, for a message's handler may give the animator more to move.
    for (std::size_t i = 0; i < slots_.size(); ++i) {
        // This reference may dangle once a message's handler has made `slots_` grow, so nothing
        // may use it after SendMessage. The handler's name is passed as a copy for the same
        // reason.
        const Slot& slot = slots_[i];
        if (!slot.node || !slot.value) continue;
        const Vec4 value = *slot.value;
        switch (slot.property) {
            case Property::Position:
                slot.node->SetLocalPosition(slot.rest.position + Vec3(value));
                break;
            case Property::Rotation:
                slot.node->SetLocalRotation(ToRotation(value));
                break;
            case Property::Scale:
                slot.node->SetLocalScale(slot.rest.scale * Vec3(value));
                break;
            case Property::Shape:
                if (slot.renderer) slot.renderer->SetBlendShapeWeight(slot.shape, value.x);
                break;
            case Property::Message:
                slot.node->SendMessage(std::string(slot.handler), value.x);
                break;
        }
    }
}

}  // namespace engine
