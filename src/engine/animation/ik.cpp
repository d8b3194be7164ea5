/*
 * Solves a limb of two bones in closed form. The law of cosines places the joint in the plane in
 * which the limb bends, then each bone is turned in world space until its far end points at its
 * new place.
 */
#include "engine/animation/ik.h"

namespace engine {
namespace {

/// The direction of `vector` at right angles to `axis`; zero when the two are as good as parallel.
Vec3 Across(Vec3 vector, Vec3 axis) {
    constexpr float kStraight = 1e-3f;
    const Vec3 direction = Normalize(vector), across = direction - axis * glm::dot(direction, axis);
    return glm::length(across) < kStraight ? Vec3(0) : Normalize(across);
}

void Aim(Node& bone, Vec3 from, Vec3 to) {
    const Vec3 pivot = bone.Position();
    bone.SetRotation(FromToRotation(from - pivot, to - pivot) * bone.Rotation());
}

}  // namespace

void SolveTwoBoneIk(Node& upper, Node& lower, Node& end, Vec3 target, Vec3 bendHint) {
    const Vec3 root = upper.Position(), joint = lower.Position(), tip = end.Position();
    const float first = glm::distance(root, joint), second = glm::distance(joint, tip);
    const Vec3 now = Normalize(tip - root), axis = Normalize(target - root);
    if (first == 0 || second == 0 || axis == Vec3(0)) return;

    // The bend swings along with the limb.
    const Quat swing = FromToRotation(now, axis);
    Vec3 bend = swing * Across(joint - root, now);
    for (const Vec3& hint : {bendHint, kUp, kRight})
        if (bend == Vec3(0)) bend = swing * Across(hint, now);

    const float reach = Clamp(glm::distance(root, target), std::abs(first - second), first + second);
    // Bones of 3 and 4 with the target 5 away give 1.8 along the axis and 2.4 aside.
    const float along = (first * first - second * second + reach * reach) / (2 * reach);
    const float aside = std::sqrt(std::max(0.f, first * first - along * along));
    Aim(upper, joint, root + axis * along + bend * aside);
    // The tip's position is read anew, since turning the upper bone has carried it along; the old
    // `tip` would aim the bone wrongly.
    Aim(lower, end.Position(), root + axis * reach);
}

}  // namespace engine
