/*
 * Turns the text of data/motions.txt into clips. `MotionReader` collects named poses and motions
 * whose keys hold a value for every channel. For each frame `ChannelsAt` blends the two keys
 * around the moment, and `Poser` turns the result into bone rotations, solving arms and legs from
 * the places that hands and feet should reach. `RecordClip` samples that into evenly spaced
 * frames, for the monsters as well. Poses have to be defined before the lines that use them, with
 * "stand" first, because it settles which channels exist.
 */
#include "sandbox/content/generator/motion.h"

#include <sstream>

#include "sandbox/content/generator/figure.h"
#include "sandbox/content/generator/output.h"

namespace content {
namespace {

using engine::Euler;
using engine::Normalize;

using Channels = std::map<std::string, Vec3>;

// Holds every channel, not just those its line mentions, so two keys of a motion can be blended
// name by name.
struct Key {
    float time;
    Channels channels;
};

// Key times strictly increase. `ReadMotions` adds a closing key where the last one comes before
// `length`.
struct Motion {
    std::string name;
    float length = 0;
    bool loops = false;
    std::vector<Key> keys;
};

/// The slope at a key, which is level where the value turns or rests, so that no pose is overshot.
Vec3 Slope(const Motion& motion, std::size_t key, const std::string& channel) {
    const auto& keys = motion.keys;
    const std::size_t last = keys.size() - 1;
    // A motion that plays once starts and ends at rest.
    if (!motion.loops && (key == 0 || key == last)) return Vec3(0);
    const auto rate = [&](std::size_t i) {
        return (keys[i + 1].channels.at(channel) - keys[i].channels.at(channel)) / (keys[i + 1].time - keys[i].time);
    };
    // In a loop the first key looks back to the last span, and the last key looks on to the first
    // span. Both get the same slope, so the seam shows no jerk.
    const Vec3 in = rate(key == 0 ? last - 1 : key - 1), out = rate(key == last ? 0 : key);
    Vec3 slope(0);
    // The harmonic mean leans towards the flatter side: slopes of 1 and 3 give 1.5. Where the
    // signs differ or one slope is 0, the result stays level.
    for (int i = 0; i < 3; ++i)
        if (in[i] * out[i] > 0) slope[i] = 2 * in[i] * out[i] / (in[i] + out[i]);
    return slope;
}

Channels ChannelsAt(const Motion& motion, float time) {
    // Finds the last key at or before `time` but stops one short of the end, so that a next key
    // exists. With keys at 0, 0.5 and 1, a time of 0.5 gives the second span with `t` at 0, and a
    // time of 1 gives the same span with `t` at 1.
    std::size_t i = 0;
    while (i + 2 < motion.keys.size() && motion.keys[i + 1].time <= time) ++i;
    const Key &from = motion.keys.at(i), &to = motion.keys.at(i + 1);
    const float span = to.time - from.time, t = engine::Clamp01((time - from.time) / span);
    Channels channels;
    // The second term bends the curve to the slopes at both keys. It is 0 at `t` 0 and 1, so the
    // keys themselves are met exactly. `span` converts slopes per second into slopes per span.
    for (const auto& [name, start] : from.channels)
        channels[name] = glm::mix(start, to.channels.at(name), Ramp(0, 1, t)) +
                         span * t * (1 - t) * (Slope(motion, i, name) * (1 - t) - Slope(motion, i + 1, name) * t);
    // Breathing of one degree on top of every loop, partly countered by the head. The sine is 0 at
    // both ends, so the loop still closes.
    if (motion.loops) {
        const float breath = std::sin(2 * engine::kPi * time / motion.length);
        channels.at("chest").x += breath;
        channels.at("head").x -= breath * 0.6f;
    }
    return channels;
}

/// Turns channels into bone rotations.
class Poser {
public:
    Pose Solve(const Channels& c) {
        pose_.clear();
        // The chest's turn is split evenly over two bones, spine and chest. `chest` here is their
        // total with the hips, which the grip needs below.
        const Quat hips = Euler(c.at("body")), half = Euler(c.at("chest") / 2.f), chest = hips * half * half;
        pose_["Hips"] = {c.at("hips"), hips};
        pose_["Spine"].rotation = pose_["Chest"].rotation = half;
        pose_["Neck"].rotation = Euler(c.at("head") * 0.4f);
        pose_["Head"].rotation = Euler(c.at("head") * 0.6f);
        // Both sides are written as if for the right one. On the left, positions flip x and turns
        // flip y and z, so equal numbers give a symmetric pose.
        for (const auto& [letter, name, sign] : {std::tuple{"l", "Left", -1.f}, std::tuple{"r", "Right", 1.f}}) {
            const std::string side = name, prefix = letter;
            const Vec3 mirror(sign, 1, 1), mirrorTurn(1, sign, sign);

            // The hand's target is given as with the chest at rest, so the arms go along when the
            // body leans.
            const Quat forearm = Reach({side + "UpperArm", side + "LowerArm", side + "Hand"},
                                       c.at(prefix + "h") * mirror, c.at(prefix + "e") * mirror, -engine::kForward);
            const Quat wrist = pose_[side + "Hand"].rotation = Euler(c.at(prefix + "w") * mirrorTurn);
            // Undoes all the turns above the grip, so that the "grip" channel sets the direction
            // of a held thing in the model's space, whatever the arm does.
            pose_[side + "Grip"].rotation = glm::inverse(chest * forearm * wrist) * Euler(c.at("grip"));

            // Unlike the hand, the foot is given as an offset from its rest place in the model's
            // space, so it stays planted while the hips move.
            const Vec3 foot = Rest(side + "Foot") + c.at(prefix + "f") * mirror;
            const Vec3 toes = c.at(prefix + "t") * mirrorTurn;
            const Quat toHips = glm::inverse(hips);
            // Brings that place into the space of the hips. If they sink by 0.1 without turning,
            // the target rises by 0.1 there and the knee bends. The knee follows 0.6 of the toes'
            // turn.
            const Quat shin = Reach({side + "UpperLeg", side + "LowerLeg", side + "Foot"},
                                    Rest("Hips") + toHips * (foot - Rest("Hips") - c.at("hips")),
                                    toHips * Around(toes.y * 0.6f), engine::kForward);
            // Cancels hips and shin, so the sole keeps the angle of its own channel.
            pose_[side + "Foot"].rotation = glm::inverse(hips * shin) * Euler(toes);
        }
        return pose_;
    }

private:
    Vec3 Rest(std::string_view bone) const { return skeleton_.bones[BoneIndex(skeleton_, bone)].position; }

    /// Bends a limb that is straight at rest so that its end meets `target` and its joint points to `pole`, both as
    /// seen with the limb's parent at rest. Gives the lower bone's rotation in that space.
    Quat Reach(const std::array<std::string, 3>& bones, Vec3 target, Vec3 pole, Vec3 restPole) {
        const Vec3 root = Rest(bones[0]), joint = Rest(bones[1]), end = Rest(bones[2]);
        const float upper = glm::distance(root, joint), lower = glm::distance(joint, end);
        // The lower bound keeps the division below away from 0. The upper one leaves the limb a
        // trace of bend, so a target out of reach is only pointed at.
        const float distance = engine::Clamp(glm::distance(root, target), 0.05f, upper + lower - 1e-4f);
        // `pole` must not lie along `aim`, or their cross product vanishes and the hinge has no
        // direction.
        const Vec3 aim = Normalize(target - root), hinge = Normalize(glm::cross(aim, pole));
        // The law of cosines gives how far along `aim` the joint lies. Two bones of 0.3 and a
        // distance of 0.5 give 0.25, with the joint about 0.166 off the line. If the target is too
        // close for the bones' lengths, the value under the root would be negative, hence the
        // `max`.
        const float along = (upper * upper - lower * lower + distance * distance) / (2 * distance);
        const Vec3 bent =
            aim * along + glm::cross(hinge, aim) * std::sqrt(std::max(0.f, upper * upper - along * along));

        const Vec3 restAim = Normalize(end - root);
        // Taking out the rest direction makes the result a turn away from the rest pose, which is
        // what a bone stores.
        const Quat fromRest = glm::inverse(engine::LookRotation(restAim, Normalize(glm::cross(restAim, restPole))));
        const Quat first = engine::LookRotation(bent, hinge) * fromRest;
        const Quat second = engine::LookRotation(aim * distance - bent, hinge) * fromRest;
        pose_[bones[0]].rotation = first;
        // The lower bone hangs from the upper one, so its turn is stored relative to that.
        pose_[bones[1]].rotation = glm::inverse(first) * second;
        return second;
    }

    Model skeleton_ = Skeleton();
    Pose pose_;
};

class MotionReader {
public:
    void ReadLine(const std::string& line) {
        std::istringstream words(line);
        std::string first, name;
        if (!(words >> first) || first.starts_with('#')) return;
        if (first == "pose" && words >> name) {
            Channels channels;
            ReadChannels(words, channels);
            poses_[name] = channels;
        } else if (float length = 0; (first == "loop" || first == "once") && words >> name >> length) {
            motions.push_back({name, length, first == "loop"});
        } else if (const auto time = engine::ParseFloat(first); time && !motions.empty()) {
            auto& keys = motions.back().keys;
            if (!keys.empty() && *time <= keys.back().time) throw std::runtime_error("keys must be in time order");
            // A key starts as a copy of the one before it, or of "stand", so its line need only
            // name what changes.
            keys.push_back({*time, keys.empty() ? poses_.at("stand") : keys.back().channels});
            ReadChannels(words, keys.back().channels);
        } else {
            throw std::runtime_error("expected a pose, a motion or a key");
        }
    }

    std::vector<Motion> motions;

private:
    void ReadChannels(std::istream& words, Channels& channels) const {
        for (std::string word; words >> word;) {
            // Words apply from left to right. A pose sets all the channels it holds, and later
            // words override them.
            if (const auto pose = poses_.find(word); pose != poses_.end()) {
                for (const auto& [name, value] : pose->second) channels[name] = value;
                continue;
            }
            Vec3& value = channels[word];
            // While no pose is stored yet, any name is accepted, so the first pose defines the
            // channels. After that a misspelt name is an error.
            const bool known = poses_.empty() || poses_.at("stand").contains(word);
            if (!known || !(words >> value.x >> value.y >> value.z))
                throw std::runtime_error(fmt::format("\"{}\" is no pose, nor a channel with three numbers", word));
        }
    }

    std::map<std::string, Channels> poses_;
};

// "Battle/bt_atp_1" becomes "@bt_atp_1". Without a slash `rfind` gives `npos`, and adding 1 wraps
// to 0, which keeps the whole name.
std::string NameOfClip(const std::string& motion) { return "@" + motion.substr(motion.rfind('/') + 1); }

}  // namespace

Clip RecordClip(std::string name, float length, bool loops, const std::function<Pose(float)>& pose) {
    constexpr float kBrief = 1.7f;
    // Short clips get 30 frames a second and longer ones 15. A length of 1.6 makes 48 steps and
    // thus 49 frames, as both ends are included. The length must be enough for at least one step.
    const int steps = engine::RoundToInt(length * (length < kBrief ? 30 : 15));
    Clip clip{std::move(name), length, loops};
    for (int i = 0; i <= steps; ++i) clip.frames.push_back(pose(length * i / steps));
    return clip;
}

std::map<std::string, Clip> ReadMotions(const Catalog& catalog) {
    const auto file = catalog.source / "data/motions.txt";
    MotionReader reader;
    int number = 0;
    try {
        for (const auto& line : engine::Split(ReadSource(file), "\n")) {
            // Counted before the line is read, so that an error names the right line, starting
            // from 1.
            ++number;
            reader.ReadLine(line);
        }
    } catch (const std::exception& error) {
        throw std::runtime_error(fmt::format("{}:{}: {}", file.string(), number, error.what()));
    }

    Poser poser;
    std::map<std::string, Clip> clips;
    for (Motion& motion : reader.motions) {
        auto& keys = motion.keys;
        if (keys.empty()) throw std::runtime_error(fmt::format("{}: {} has no keys", file.string(), motion.name));
        // Completes a motion whose keys stop early: a loop returns to its first key, any other
        // holds its last.
        if (keys.back().time < motion.length)
            keys.push_back({motion.length, (motion.loops ? keys.front() : keys.back()).channels});
        clips[motion.name] = RecordClip(NameOfClip(motion.name), motion.length, motion.loops,
                                        [&](float time) { return poser.Solve(ChannelsAt(motion, time)); });
    }
    for (const std::string kind : {"m_standup_idle_", "Battle/bt_wait_sd_", "Battle/bt_atp_", "Battle/bt_win_sd_"})
        for (const Member& member : catalog.members) {
            const std::string name = kind + std::to_string(member.id);
            // Adds a copy only where the file gave the member no clip of her own. The first
            // member's clip must exist for each kind, or `at` throws.
            if (const auto [clip, isNew] = clips.try_emplace(name, clips.at(kind + "1")); isNew)
                clip->second.name = NameOfClip(name);
        }
    return clips;
}

}  // namespace content
