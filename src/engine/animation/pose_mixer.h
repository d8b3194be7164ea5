#pragma once

#include "engine/animation/clip.h"
#include "engine/scene/node.h"

namespace engine {

class SkinnedMeshRenderer;

inline Vec4 ToKey(Quat rotation) { return {rotation.x, rotation.y, rotation.z, rotation.w}; }
/// Between two values of a channel. Rotations take the short way; `share` is not clamped.
Vec4 MixKeys(AnimationClip::Property property, Vec4 from, Vec4 to, float share);

/// An animator's pose: one value for every property that any of its clips has moved, and the nodes to write them to.
class PoseMixer {
public:
    /// Borrows the root, which owns the animator.
    explicit PoseMixer(Node& root) : root_(root) {}

    /// The pose becomes the clip's at that time, and the rest pose wherever the clip is silent or absent.
    void Sample(const Ref<AnimationClip>& clip, float time);
    /// Keeps the pose as the start of a fade.
    void Hold();
    /// Goes back toward the held pose: 0 gives that one, 1 leaves the pose as it is.
    void FadeFromHeld(float share);
    void Write();

    /// Makes the node's rotation part of the pose, even if no clip moves it.
    void Include(Node& node);

private:
    using Property = AnimationClip::Property;
    struct Slot {
        Handle<Node> node;
        Property property;
        int shape = 0;
        std::string handler = {};
        Handle<SkinnedMeshRenderer> renderer = {};
        Pose rest = {};
        /// Keys, in the terms of a channel. A message has none while no clip sends it.
        std::optional<Vec4> idle = {}, value = {}, held = {};
    };
    struct Binding {
        std::weak_ptr<AnimationClip> clip;
        /// For each channel; -1 when the tree lacks its target.
        std::vector<int> slots;
    };

    const Binding& Bind(const Ref<AnimationClip>& clip);
    int SlotFor(Node& node, const AnimationClip::Channel& channel);
    Pose RestOf(const Node& node) const;

    Node& root_;
    std::vector<Slot> slots_;
    std::vector<Binding> bindings_;
};

}  // namespace engine
