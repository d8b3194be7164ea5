/*
 * Loads clips, from hand-written XML or out of a model's animations, and samples their channels.
 * For XML, `ParseClip` reads each track with `ParseTrack`, which feeds its keys to `AddKey` in
 * order. Bad content throws `std::invalid_argument` along that path, and `ParseClip` turns it into
 * one `LoadError` with path and line. `Channel::Sample` relies on what `AddKey` keeps up: times
 * that do not fall, and one value for each.
 */
#include "engine/animation/clip.h"

#include <pugixml.hpp>

#include "engine/animation/pose_mixer.h"
#include "engine/render/model.h"

namespace engine {
namespace {

using Channel = AnimationClip::Channel;
using Property = AnimationClip::Property;

/// An eased stretch between two keys becomes this many straight ones.
constexpr int kEaseSteps = 12;

template <class T>
T Parse(std::string_view text, std::string_view what) {
    T value{};
    if (!ParseField(Trim(text), value)) throw std::invalid_argument(Format("bad {0} \"{1}\"", what, text));
    return value;
}

Vec4 ParseValue(std::string_view text, Property property) {
    if (property == Property::Message) return {Parse<float>(text, "value"), 0, 0, 0};
    const auto value = Parse<Vec3>(text, "value");
    // Rotations are written as three Euler angles but stored as a quaternion key.
    return property == Property::Rotation ? ToKey(Euler(value)) : Vec4(value, 0);
}

void AddKey(Channel& channel, float time, Vec4 value, const Curve& ease) {
    if (!channel.times.empty()) {
        const float lastTime = channel.times.back();
        const Vec4 lastValue = channel.values.back();
        // Equal times pass, and make a jump: at that moment `Sample` takes the later key.
        if (time < lastTime) throw std::invalid_argument("the times of its keys do not rise");
        // Eased keys at 0 and 1.2 seconds get 11 more between them, at 0.1, 0.2 and so on to 1.1.
        // Without an ease none are added and the stretch stays straight.
        for (int step = 1; step < kEaseSteps && !ease.keys.empty(); ++step) {
            const float share = static_cast<float>(step) / kEaseSteps;
            channel.times.push_back(Lerp(lastTime, time, share));
            channel.values.push_back(MixKeys(channel.property, lastValue, value, ease.Evaluate(share)));
        }
    }
    channel.times.push_back(time);
    channel.values.push_back(value);
}

Channel ParseTrack(const pugi::xml_node& track) {
    const std::string property = track.attribute("property").value();
    if (std::string_view(track.name()) != "Track" || property.empty())
        throw std::invalid_argument("a clip holds <Track> elements, each with a property");
    // A property other than the three below stays a `Message`, and its name is the handler to
    // call.
    Channel channel{.node = track.attribute("node").value(), .property = Property::Message, .handler = property};
    if (property == "position") channel.property = Property::Position;
    if (property == "rotation") channel.property = Property::Rotation;
    if (property == "scale") channel.property = Property::Scale;

    const auto ease = track.attribute("ease") ? Parse<Curve>(track.attribute("ease").value(), "ease") : Curve{};
    // For a handler, "0:1,0.5:0" sends 1 at the start and 0 after half a second.
    for (const auto& key : Split(track.attribute("keys").value(), ",")) {
        const auto halves = Split(key, ":");
        if (halves.size() != 2) throw std::invalid_argument(Format("bad key \"{0}\"", key));
        AddKey(channel, Parse<float>(halves[0], "time"), ParseValue(halves[1], channel.property), ease);
    }
    if (channel.times.empty()) throw std::invalid_argument("a track has no keys");
    return channel;
}

Ref<AnimationClip> ParseClip(const AssetSource::File& file) {
    pugi::xml_document document;
    const auto parsed = document.load_buffer(file.bytes.data(), file.bytes.size());
    // Where an error is reported: at first where the XML parser stopped, later the start of the
    // track being read.
    std::ptrdiff_t offset = parsed.offset;
    try {
        const auto root = document.child("Clip");
        if (!parsed || !root) throw std::invalid_argument(parsed ? "there is no <Clip>" : parsed.description());
        auto clip = MakeRef<AnimationClip>();
        clip->length = Parse<float>(root.attribute("length").as_string("0"), "length");
        clip->loop = Parse<bool>(root.attribute("loop").as_string("false"), "loop");
        for (const auto& track : root.children()) {
            offset = track.offset_debug();
            clip->channels.push_back(ParseTrack(track));
            // The written length can only extend a clip: with a last key at 1.5, a length of 1
            // becomes 1.5 and 2 stays. `ParseTrack` refuses tracks without keys, so there is a
            // last time to read.
            clip->length = std::max(clip->length, clip->channels.back().times.back());
        }
        return clip;
    } catch (const std::invalid_argument& problem) {
        const auto line = 1 + std::ranges::count(std::string_view(file.bytes).substr(0, offset), '\n');
        throw LoadError(Format("{0}:{1}: {2}", file.path, line, problem.what()));
    }
}

}  // namespace

Vec4 Channel::Sample(float time) const {
    // The index of the first key later than `time`. With keys at 0, 1 and 3, a time of 1.5 gives
    // 2, and the share below is 0.5 / 2 = 0.25. The later key is strictly later, so the divisor is
    // never 0, even among equal times.
    const std::size_t after = std::ranges::upper_bound(times, time) - times.begin();
    if (after == 0) return values.at(0);
    if (after == times.size() || stepped) return values.at(after - 1);
    const float share = (time - times[after - 1]) / (times[after] - times[after - 1]);
    return MixKeys(property, values.at(after - 1), values.at(after), share);
}

Ref<AnimationClip> AnimationClip::Load(AssetSource& source, std::string_view name) {
    // A hand-written clip wins over a model of the same name.
    if (const auto file = source.Find(name, {".clip"})) return ParseClip(*file);
    const std::size_t mark = name.find('#');
    // Without a mark the whole name is the model's, and the loop below takes its first animation.
    const auto model = source.Load<Model>(name.substr(0, mark));
    if (!model) return nullptr;
    // A copy, for the source gives what it loads the name that was asked for.
    for (const auto& clip : model->clips)
        if (mark == name.npos || EqualsIgnoreCase(clip->name, name.substr(mark + 1)))
            return MakeRef<AnimationClip>(*clip);
    return nullptr;
}

}  // namespace engine
