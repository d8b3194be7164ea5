// The commands "camera" and "light".

#include "stage/controller/camera_controller.h"
#include "stage/controller/layers.h"
#include "stage/dvn/adv_info.h"
#include "stage/dvn/command.h"

namespace dvn {
namespace {

using orsol::controller::CameraController;

DVN_OBJECT_COMMAND("camera", Camera, DvnTransform);

/// There is one light, whatever bank the line names.
class DvnLight : public DvnTransform {
public:
    DvnLight(Type type, int /*bank*/) : DvnTransform(type, 0) {}
};
DVN_OBJECT_COMMAND("light", Light, DvnLight);

/// "fov to" or "fov time from to"
class Fov : public EaseOptionCommon {
public:
    Fov() : EaseOptionCommon(OptionType::FOV, Channel::Fov) {}

    // The option's own word is field 0. "fov 40" has two fields, so both ends come from field 1
    // and it is applied at once; "fov 2 30 60" has four, and eases from 30 to 60 over a time of 2.
    void Start() override {
        const auto& fields = Oicmds();
        const float current = ObjectAs<CameraController>().Fov();
        const bool atOnce = fields.size() == 2;
        from_ = AdvInfo::ReplaceCurrentStatus(fields[atOnce ? 1 : 2], current);
        to_ = AdvInfo::ReplaceCurrentStatus(fields[atOnce ? 1 : 3], current);
        Run(atOnce ? 0 : fields.Float(1), atOnce);
    }

private:
    // A straight blend: from 30 to 60, a progress of 0.5 shows 45.
    void Apply(float progress) override { ObjectAs<CameraController>().ShowFov(from_ + (to_ - from_) * progress); }

    float from_ = 0, to_ = 0;
};
DVN_OPTION(Camera, "fov", Fov);

class NearFar : public InstantOption {
public:
    NearFar() : InstantOption(OptionType::NEAR_FAR) {}
    void Start() override { ObjectAs<CameraController>().SetNearFar(Oicmds().Float(1), Oicmds().Float(2)); }
};
DVN_OPTION(Camera, "nf", NearFar);

class CullingMask : public InstantOption {
public:
    ENGINE_MEMBER_ENUM(Mode, SET, ADD, REMOVE)

    CullingMask() : InstantOption(OptionType::CULLING_MASK) {}

    // Layer n is bit n of the mask. With layers 0 and 2 shown the mask is 5: ADD of layer 1 gives
    // 7, REMOVE of layer 2 gives 1, and SET of layer 1 starts from 0 and gives 2, dropping the
    // others.
    void Start() override {
        // A layer name that is not known falls to the top bit of the mask, so the line still has a
        // valid bit to work with.
        constexpr int kUnknownLayer = 31;
        const auto mode = Oicmds().Enum<Mode>(1);
        const int bit = 1 << orsol::controller::NameToLayer(Oicmds()[2]).value_or(kUnknownLayer);
        auto& camera = ObjectAs<CameraController>();
        const int mask = mode == Mode::SET ? 0 : camera.GetCullingMask();
        camera.SetCullingMask(mode == Mode::REMOVE ? mask & ~bit : mask | bit);
    }
};
DVN_OPTION(Camera, "mask", CullingMask);

class ClearFlags : public InstantOption {
public:
    ClearFlags() : InstantOption(OptionType::CLEAR_FLAGS) {}
    void Start() override {
        // "Color" is a script word for SolidColor. Any other word is read as a name from
        // engine::ClearFlags.
        const auto flags =
            Oicmds()[1] == "Color" ? engine::ClearFlags::SolidColor : Oicmds().Enum<engine::ClearFlags>(1);
        ObjectAs<CameraController>().SetClearFlags(flags);
    }
};
DVN_OPTION(Camera, "clear", ClearFlags);

}  // namespace
}  // namespace dvn
