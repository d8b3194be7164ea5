// The generic options that move, turn and scale an object.

#include "stage/dvn/command.h"
#include "stage/dvn/dvn.h"

namespace dvn {
namespace {

/// "word value" or "word time from to" for one of the transform's three vectors.
class VectorMove : public EaseOptionCommon {
public:
    // The member pointer picks the vector that is read and written, so the three options differ
    // only in what they pass here.
    VectorMove(OptionType type, Channel channel, Vec3 DvnTransform::*property)
        : EaseOptionCommon(type, channel), property_(property) {}

    void Start() override {
        const auto& fields = Oicmds();
        // The word counts as a field: "pos 1,2,3" has two and is set at once, while "pos 2 a b"
        // has four, with the time first.
        const bool atOnce = fields.size() == 2;
        // Brings the record up to date before the ends are read, because Read uses the present
        // vector as its base.
        Transform().ReLoad();
        from_ = Read(fields[atOnce ? 1 : 2]);
        to_ = atOnce ? from_ : Read(fields[3]);
        Run(atOnce ? 0 : fields.Float(1), atOnce);
        // Called for both forms and after Run, so that the springs do not swing from a sudden
        // change of place.
        Stage().ResetSpringBone(Bank(), ObjectType());
    }

private:
    Vec3 Read(const std::string& text) const {
        return Utility::ConvertTargetToVector3(Stage(), Transform().*property_, GetType(), text);
    }

    void Apply(float progress) override {
        auto& transform = Transform();
        // Another line may be moving another of the vectors.
        transform.ReLoad();
        // Goes straight from number to number, for angles too: from 350 to 10 the halfway value is
        // 350 - 340 * 0.5 = 180, the long way round. Only this one vector of the record is
        // changed.
        transform.*property_ = from_ + (to_ - from_) * progress;
        Stage().SetTransform(transform);
    }

    Vec3 DvnTransform::*property_;
    Vec3 from_{0}, to_{0};
};

struct Positon : VectorMove {
    Positon() : VectorMove(OptionType::POSITION, Channel::Position, &DvnTransform::Position) {}
};
struct Euler : VectorMove {
    Euler() : VectorMove(OptionType::EULER, Channel::Euler, &DvnTransform::Euler) {}
};
struct Scale : VectorMove {
    Scale() : VectorMove(OptionType::SCALE, Channel::Scale, &DvnTransform::Scale) {}
};
DVN_GENERIC_OPTION("pos", Positon);
DVN_GENERIC_OPTION("euler", Euler);
DVN_GENERIC_OPTION("scale", Scale);

/// "shake time [range r] [rot]". It is laid over the object's place, which others may go on moving.
class Shake : public EaseOptionCommon {
public:
    Shake() : EaseOptionCommon(OptionType::SHAKE, Channel::Shake) {}

    void AddOption(const Words& fields) override {
        EaseOptionCommon::AddOption(fields);
        if (const int at = fields.Find("range")) range_ = fields.Float(at + 1);
        // Added with "or", so a later line without the word does not switch the turning off again.
        rotates_ |= fields.Has("rot");
    }

    void Start() override { Run(Oicmds().Float(1)); }
    void Delete() override {
        // Takes the displacement back if the shake is cut short. Once the channel has gone to a
        // newer shake, the offset is that one's and must stay.
        if (IsMoving()) Displace(Vec3(0), false);
    }

private:
    static float Jitter() { return engine::Random::Range(-1.f, 1.f); }

    static Vec3 InsideUnitSphere() {
        // Draws points from the cube around the sphere until one falls inside, which keeps them
        // evenly spread. About half the draws succeed, so the loop is short.
        for (;;)
            if (const Vec3 point{Jitter(), Jitter(), Jitter()}; glm::length(point) <= 1) return point;
    }

    void Apply(float) override {
        // The call in which the tween has ended writes a zero offset, so the object comes to rest
        // exactly in its place.
        const bool shaking = GetTween().IsActive();
        Displace(shaking ? InsideUnitSphere() * range_ : Vec3(0), shaking && rotates_);
    }

    void Displace(Vec3 offset, bool turn) {
        auto& transform = Transform();
        transform.ReLoad();
        auto& shaken = Object()->Shaken;
        // Assigns the whole record, so a turn left from the frame before is cleared even when this
        // call does not turn.
        shaken = {offset};
        if (turn) {
            // Each part of the quaternion is off by up to twice the range, 0.2 for the default of
            // 0.1. The sum is no longer of unit length, hence the normalising below.
            const Quat jitter = Quat{Jitter(), Jitter(), Jitter(), Jitter()} * (2 * range_);
            const Quat turned = glm::normalize(engine::Euler(transform.Euler) + jitter);
            // Stored as a difference from the object's own angles, so that the transform itself
            // stays free of the shake.
            shaken.Euler = engine::ToEuler(turned) - transform.Euler;
        }
        Stage().SetTransform(transform);
    }

    float range_ = 0.1f;
    bool rotates_ = false;
};
DVN_GENERIC_OPTION("shake", Shake);

/// "look time point"
class Look : public EaseOptionCommon {
public:
    Look() : EaseOptionCommon(OptionType::LOOK, Channel::Euler) {}

    void Start() override {
        auto& transform = Transform();
        transform.ReLoad();
        // The object's own position is the base for the point, so it has to be loaded first.
        const Vec3 point =
            Utility::ConvertTargetToVector3(Stage(), transform.Position, OptionType::POSITION, Oicmds()[2]);
        const auto object = Object();
        // Takes the rotation the object really has, and falls back on the recorded angles for an
        // empty bank.
        from_ = object ? object->GetNode().Rotation() : engine::Euler(transform.Euler);
        // The direction is fixed at the start. If the object or the point moves during the turn,
        // the end does not follow.
        to_ = engine::LookRotation(point - transform.Position);
        Run(Oicmds().Float(1));
    }

private:
    void Apply(float progress) override {
        auto& transform = Transform();
        transform.ReLoad();
        // Blends whole rotations and turns only the result into angles, unlike "euler", which
        // blends the three numbers.
        transform.Euler = engine::ToEuler(engine::Slerp(from_, to_, progress));
        Stage().SetTransform(transform);
    }

    Quat from_, to_;
};
DVN_GENERIC_OPTION("look", Look);

/// "tlook reference" or "tlook init"
class LookTarget : public InstantOption {
public:
    LookTarget() : InstantOption(OptionType::LOOK_TARGET) {}

    void Start() override {
        // "init" passes a null target, and any other text is looked up as a node.
        const auto target = Oicmds()[1] == "init" ? nullptr : Utility::ConvertTargetToTransform(Stage(), Oicmds()[1]);
        if (const auto object = Object()) object->LookTarget(target);
    }
};
DVN_GENERIC_OPTION("tlook", LookTarget);

}  // namespace
}  // namespace dvn
