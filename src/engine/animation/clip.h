#pragma once

#include "engine/assets/asset.h"
#include "engine/core/math.h"

namespace engine {

/// A node's local values.
struct Pose {
    Vec3 position{0};
    Quat rotation{1, 0, 0, 0};
    Vec3 scale{1};
};

/// A motion. Its channels name their nodes, so it plays on every tree that has those names. See docs/assets.md.
class AnimationClip : public Asset {
public:
    /// `Shape` is a blend shape's weight; `Message` calls a handler of the node with a number.
    enum class Property { Position, Rotation, Scale, Shape, Message };

    struct Channel {
        /// Empty for the animator's own node.
        std::string node;
        Property property = Property::Rotation;
        /// For `Shape`, its index; for `Message`, the handler.
        int shape = 0;
        std::string handler;
        /// Rising, in seconds, with one value each. A rotation is (x, y, z, w), a single number is x.
        std::vector<float> times;
        /// A position is an offset from the node's rest position, and a scale a factor on its rest scale.
        std::vector<Vec4> values;
        bool stepped = false;

        /// Holds the first and last values beyond the ends.
        Vec4 Sample(float time) const;
    };

    /// The first animation of "<name>.glb", a named one as "<name>#<animation>", or a hand-written "<name>.clip".
    static Ref<AnimationClip> Load(AssetSource& source, std::string_view name);

    /// In seconds.
    float length = 0;
    bool loop = false;
    std::vector<Channel> channels;
};

}  // namespace engine
