// The generic options for an object's look and its place in the scene. On an empty bank they do nothing.

#include "kp/scene_object_utility.h"
#include "stage/controller/layers.h"
#include "stage/dvn/command.h"
#include "stage/dvn/dvn.h"

namespace dvn {
namespace {

using engine::Color;
using orsol::controller::BaseController;

/// Acts once, at the start of its block.
class ObjectAction : public InstantOption {
public:
    using InstantOption::InstantOption;
    // The one null test for the options built on this class: Act takes a reference and runs only
    // when the bank holds an object, so an override need not test again.
    void Start() override {
        if (const auto object = Object()) Act(*object, Oicmds());
    }

private:
    virtual void Act(BaseController& object, const Words& fields) = 0;
};

struct Visible : ObjectAction {
    Visible() : ObjectAction(OptionType::VISIBLE) {}
    void Act(BaseController& object, const Words& fields) override { object.Enable(fields.Bool(1)); }
};
DVN_GENERIC_OPTION("visible", Visible);

struct Init : ObjectAction {
    Init() : ObjectAction(OptionType::INIT) {}
    void Act(BaseController& object, const Words&) override { object.Init(); }
};
DVN_GENERIC_OPTION("init", Init);

struct Remove : InstantOption {
    Remove() : InstantOption(OptionType::REMOVE) {}
    // Goes to the stage by bank and type and does not look the object up first, which is why this
    // option is not an ObjectAction.
    void Start() override { Stage().Remove(Bank(), ObjectType()); }
};
DVN_GENERIC_OPTION("remove", Remove);

/// A colour that ends in "@" leaves a fade its say.
bool KeepsAlpha(const std::string& color) { return color.ends_with(",@"); }

struct SetColor : ObjectAction {
    SetColor() : ObjectAction(OptionType::COLOR) {}
    void Act(BaseController& object, const Words& fields) override {
        // The present colour is the base for the conversion, and the same text decides the flag.
        // The test wants the comma too: "1,0,0,@" passes true, while "1,0,0,1" or a bare "@"
        // passes false.
        object.SetColor(Utility::Convert(object.GetColor(), fields[1]), KeepsAlpha(fields[1]));
    }
};
DVN_GENERIC_OPTION("color", SetColor);

struct Active : ObjectAction {
    Active() : ObjectAction(OptionType::ACTIVE) {}
    void Act(BaseController& object, const Words& fields) override {
        object.DeepFindSetActive(fields[1], fields.Bool(2));
    }
};
DVN_GENERIC_OPTION("active", Active);

struct Layer : ObjectAction {
    Layer() : ObjectAction(OptionType::LAYER) {}
    void Act(BaseController& object, const Words& fields) override {
        // The name is resolved before anything is changed, so an unknown layer raises the error
        // and leaves the object as it was.
        const auto layer = orsol::controller::NameToLayer(fields[1]);
        if (!layer) throw ScriptError("there is no layer \"{0}\"", fields[1]);
        // The size counts the option's own word: "layer name" has size 2 and passes false without
        // reading a third field.
        Kp::Utility::SceneObjectUtility::SetLayer(object.GetNode(), *layer, fields.size() > 2 && fields.Bool(2));
    }
};
DVN_GENERIC_OPTION("layer", Layer);

struct Parent : ObjectAction {
    Parent() : ObjectAction(OptionType::PARENT) {}
    void Act(BaseController& object, const Words& fields) override {
        const auto parent = Stage().GetController(fields.Int(2), fields.ObjectType(1));
        // A parent that lies inside the object itself would close a ring in the node tree, so it
        // is refused with the same error as a bank that holds nothing.
        if (!parent || parent->GetNode().IsInside(object.GetNode()))
            throw ScriptError("{0} {1} cannot be the parent", fields[1], fields[2]);
        object.SetParent(*parent, fields.TextOrEmpty(3));
    }
};
DVN_GENERIC_OPTION("parent", Parent);

/// Lets "#storage" lines reach the options of the command that holds it.
struct Storage : InstantOption {
    Storage() : InstantOption(OptionType::STORAGE) {}
    // Registers the holding command with the script's variables. The parser's "#storage" handler
    // later looks an option up there by object type, bank and option type, and calls its
    // RunningOperation.
    void OnAttached(Command& holder) override { Variables().AddStorageCommand(holder); }
};
DVN_GENERIC_OPTION("storage", Storage);

/// "fade to" or "fade time to"
class Fade : public MovingOption {
public:
    Fade() : MovingOption(OptionType::FADE) {}

    void Start() override {
        // The option's word counts as a field: "fade 0.5 0" has three, so the time is 0.5 and the
        // target 0; "fade 0" has two, so the time is 0 and the target 0.
        const bool timed = Oicmds().size() > 2;
        progress_ = Plus(timed ? Oicmds().Float(1) : 0);
        to_ = Oicmds().Float(timed ? 2 : 1);
        // Starts from the alpha the object has now, so a fade that replaces a half-done one goes
        // on from there without a jump.
        if (const auto object = Object()) from_ = object->GetColor().a;
        Begin(TakeOver(Channel::Alpha));
        // Runs an update with no time passed within Start, so the first one does not wait for the
        // next frame.
        Update(0);
    }

private:
    // Paints before it tests for the end, so the last step still puts its value on the object.
    // From 1 to 0 with progress at 0.25, the alpha painted is 0.75. Returns true as long as there
    // is more to do.
    bool Step(float deltaTime) override {
        progress_.Update(deltaTime);
        Object()->PaintAlpha(engine::Lerp(from_, to_, progress_.Now));
        return !progress_.Finish;
    }

    Plus progress_;
    float from_ = 0, to_ = 0;
};
DVN_GENERIC_OPTION("fade", Fade);

/// "rdraw time from to". The colour and the alpha can be taken over apart.
class RDraw : public EaseOptionCommon {
public:
    RDraw() : EaseOptionCommon(OptionType::RDRAW, Channel::Color) {}

    void Start() override {
        const auto object = Object();
        const Color current = object ? object->GetColor() : Color();
        // Both ends are converted over the same colour, read once at the start, so what they take
        // from it does not shift while the tween runs.
        from_ = Utility::Convert(current, Oicmds()[2]);
        to_ = Utility::Convert(current, Oicmds()[3]);
        // The alpha is claimed as soon as one end names its own. With "1,1,1,@" and "0,0,0,@" it
        // is left alone, and a fade can run beside this option.
        if (!KeepsAlpha(Oicmds()[2]) || !KeepsAlpha(Oicmds()[3])) alpha_ = TakeOver(Channel::Alpha);
        RunUnlessStopped(Oicmds().Float(1));
    }

private:
    // Losing the colour to a newer option does not end this one while it still holds the alpha, so
    // the two halves finish apart.
    bool IsMoving() const override { return EaseOptionCommon::IsMoving() || alpha_; }

    void Apply(float progress) override {
        auto& object = *Object();
        // The present colour is read in each call, because the part that this option does not hold
        // may have been changed by another since the last frame.
        const Color now = object.GetColor(), color = engine::Lerp(from_, to_, progress);
        // Each half is written from the tween if its claim is held, and otherwise put back as it
        // was just read. With the colour lost and the alpha held, only the alpha moves.
        object.Paint((EaseOptionCommon::IsMoving() ? color : now).WithAlpha(alpha_ ? color.a : now.a));
        // The command may run on with other options.
        if (!GetTween().IsActive()) alpha_ = {};
    }

    Color from_, to_;
    // Stands beside the colour claim of the base class, and stays empty when both ends leave the
    // alpha alone.
    Claim alpha_;
};
DVN_GENERIC_OPTION("rdraw", RDraw);

}  // namespace
}  // namespace dvn
