// The options for a rigged model's look, springs and shadow, and those that load an accessory.

#include "stage/controller/accessory_controller.h"
#include "stage/controller/chara_controller.h"
#include "stage/dvn/dvn.h"

namespace dvn {
namespace {

using orsol::controller::AccessoryController;
using orsol::controller::BaseCharaController;
using orsol::controller::CharaController;
using orsol::controller::model::SpringBone;
using orsol::controller::model::SpringCollider;
using SegmentId = orsol::controller::model::HeadLookController::SegmentId;

/// Acts once, at the start of its block, on an object that must be a rigged model.
class RigAction : public InstantOption {
public:
    using InstantOption::InstantOption;
    void Start() override { Act(ObjectAs<BaseCharaController>(), Oicmds()); }

private:
    virtual void Act(BaseCharaController& model, const Words& fields) = 0;
};

/// "hlook bool [reference [speed s]]"
struct HeadLook : RigAction {
    HeadLook() : RigAction(OptionType::HEAD_LOOK) {}
    void AddOption(const Words& fields) override {
        // Act hands the speed over once, so it has to be read before the option starts. Without
        // the word the speed stays 1.
        if (const int at = fields.Find("speed")) speed = fields.Float(at + 1);
    }
    void Act(BaseCharaController& model, const Words& fields) override {
        // "hlook true" has two fields and passes a null target; a third field names the node to
        // look at.
        const auto target = fields.size() > 2 ? Utility::ConvertTargetToTransform(Stage(), fields[2]) : nullptr;
        model.HeadLook(fields.Bool(1), target, speed);
    }
    float speed = 1;
};
DVN_OPTION(Chara, "hlook", HeadLook);
DVN_OPTION(Unique, "hlook", HeadLook);

/// "segment id bool [point]"
struct Segment : RigAction {
    Segment() : RigAction(OptionType::SEGMENT) {}
    void Act(BaseCharaController& model, const Words& fields) override {
        auto& look = model.HeadLookController();
        const auto id = fields.Enum<SegmentId>(1);
        // "segment id true" has three fields and sets the hold without a point. A fourth field
        // adds one, which is converted as a position over the origin and not over the model's
        // place.
        if (fields.size() < 4) return look.SetHold(id, fields.Bool(2));
        const Vec3 point = Utility::ConvertTargetToVector3(Stage(), Vec3(0), OptionType::POSITION, fields[3]);
        look.SetHold(id, fields.Bool(2), point);
    }
};
DVN_OPTION(Chara, "segment", Segment);

/// "segmentCorrection id x,y"
struct SegmentCorrection : RigAction {
    SegmentCorrection() : RigAction(OptionType::SEGMENT_CORRECTION) {}
    void Act(BaseCharaController& model, const Words& fields) override {
        // The model's present correction is not the base here: the text is converted over 0,0, so
        // a second line replaces the first and does not add to it.
        model.HeadLookController().SetCorrection(fields.Enum<SegmentId>(1), Utility::Convert(Vec2(0), fields[2]));
    }
};
DVN_OPTION(Chara, "segmentCorrection", SegmentCorrection);

/// "bone mode factor"
struct Bone : RigAction {
    ENGINE_MEMBER_ENUM(Mode, Spring, Drag, Stiffness)

    Bone() : RigAction(OptionType::BONE) {}
    // Multiplies what each bone has now, so lines build on one another: "bone Spring 0.5" given
    // twice leaves a quarter of the force. After a factor of 0 no later factor brings the value
    // back; there is no stored original to return to.
    void Act(BaseCharaController& model, const Words& fields) override {
        const auto mode = fields.Enum<Mode>(1);
        const float factor = fields.Float(2);
        for (const auto& bone : model.SpringManager().SpringBones()) {
            if (mode == Mode::Spring) bone->parameter.springForce *= factor;
            if (mode == Mode::Drag) bone->parameter.dragForce *= factor;
            if (mode == Mode::Stiffness) bone->parameter.stiffnessForce *= factor;
        }
    }
};
DVN_OPTION(Chara, "bone", Bone);

/// "springEnable path bool", with a path below her body part.
struct SpringEnable : InstantOption {
    SpringEnable() : InstantOption(OptionType::SPRING_ENABLE) {}
    void Start() override {
        // Needs a CharaController, since the path is searched below one of its parts, and so does
        // not use RigAction with its wider type. A missing body and an unknown path end in the
        // same error.
        const auto body = ObjectAs<CharaController>().GetPart(CharaController::PARTS::Body);
        const auto branch = body ? body->Find(Oicmds()[1]) : nullptr;
        if (!branch) throw ScriptError("the body of character {0} has no \"{1}\"", Bank(), Oicmds()[1]);
        const bool enable = Oicmds().Bool(2);
        // Inactive nodes are included so that bones on a hidden branch get the setting too, and do
        // not come back with the old one when the branch is shown.
        for (const auto& bone : branch->GetAllInChildren<SpringBone>(engine::Inactive::Include)) bone->Enable = enable;
    }
};
DVN_OPTION(Chara, "springEnable", SpringEnable);

/// "springbone Add|Remove name Type bank"
struct DvnSpringBone : RigAction {
    ENGINE_MEMBER_ENUM(Mode, Add, Remove)

    DvnSpringBone() : RigAction(OptionType::SPRING_BONE) {}
    void Act(BaseCharaController& model, const Words& fields) override {
        // Add and Remove share all of the code below; the mode matters only in the innermost call.
        const bool add = fields.Enum<Mode>(1) == Mode::Add;
        // The lender is the object whose colliders are used, while the bones belong to the model
        // that holds the option. Its type is in field 3 and its bank in field 4, so the bank is
        // read from the later one.
        const auto lender = Stage().GetController(fields.Int(4), fields.ObjectType(3));
        if (!lender) throw ScriptError("{0} {1} is not on the stage", fields[3], fields[4]);
        // Collected once from the lender's whole tree, since the same list goes to each bone that
        // matches.
        const auto colliders = lender->GetNode().GetAllInChildren<SpringCollider>();
        for (const auto& bone : model.SpringManager().SpringBones()) {
            // The name is looked for within the bone's name, so one line can reach several:
            // "skirt" takes in "skirt_01" and "skirt_02". If nothing matches, nothing changes and
            // no error is raised.
            if (!engine::Contains(bone->GetNode().Name(), fields[2])) continue;
            for (const auto& collider : colliders) add ? bone->AddColliders(collider) : bone->RemoveColliders(collider);
        }
    }
};
DVN_GENERIC_OPTION("springbone", DvnSpringBone);

/// "shadow bool". Other objects have none, and are left alone.
struct Shadow : InstantOption {
    Shadow() : InstantOption(OptionType::SHADOW) {}
    void Start() override {
        const bool enable = Oicmds().Bool(1);
        // The cast gives null for an object that is no rigged model and for an empty bank, so this
        // one test covers both.
        if (const auto model = Object().As<BaseCharaController>()) model->EnableShadow = enable;
    }
};
DVN_GENERIC_OPTION("shadow", Shadow);

/// "lset folder name [texture]" or "wset pack name [texture]"
struct AccessorySet : SubBase::ObjectSet {
    AccessorySet() : ObjectSet(OptionType::TEMPLATE_SET) {}

    void Boot(const Words& fields) override {
        ObjectSet::Boot(fields);
        // Both words are registered for this class, and the word itself is the only thing that
        // tells a local folder from a pack here. A further word would need its own case, or it
        // would count as not local.
        IsLocal = fields[0] == "lset";
        // A dash leaves the folder or pack out, and likewise the texture in field 3. The name in
        // field 2 is taken as it stands.
        TemplatePath = fields.TextUnlessDash(1);
        TemplateName = fields[2];
        TextureName = fields.TextUnlessDash(3);
        SetDummy(TemplateName);
    }

    void Start() override {
        // The base class has to start before the controller is looked up and filled in below.
        ObjectSet::Start();
        // The settings are read from the holding command at the start and not in Boot, so the
        // lines that follow this option in the block have had their say by then.
        const auto& command = *Common().As<Accessory>();
        auto& placeholder = ObjectAs<AccessoryController>();
        placeholder.Required = command.Required;
        // The rules are handed over one by one, and the controller can apply them without going
        // back to the command.
        for (const auto& rule : command.HideList) placeholder.AddVisibleHide(rule.TargetPath, rule.HideType);
    }
};
DVN_OPTION(Accessory, "lset", AccessorySet);
DVN_OPTION(Accessory, "wset", AccessorySet);

}  // namespace
}  // namespace dvn
