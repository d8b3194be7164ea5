// The command "prefab".

#include "stage/controller/sequencer.h"
#include "stage/dvn/command.h"
#include "stage/dvn/dvn.h"
#include "stage/dvn/options/loading.h"

namespace dvn {
namespace {

using namespace orsol::controller;

DVN_OBJECT_COMMAND("prefab", Template, DvnTransform);

using TemplateImage = SubBase::Image<TemplateImageController, OptionType::TEMPLATE_IMAGE>;
using TemplateDistance = SubBase::Distance<TemplateImageController, OptionType::TEMPLATE_DISTANCE>;
DVN_OPTION(Template, "image", TemplateImage);
DVN_OPTION(Template, "distance", TemplateDistance);

/// "lset path name [texture]" and "wset path name [texture]"
class Set : public SubBase::ObjectSet {
public:
    Set() : ObjectSet(OptionType::TEMPLATE_SET) {}

    void Boot(const Words& fields) override {
        ObjectSet::Boot(fields);
        // Both words share this class, and field 0 is all that tells them apart.
        IsLocal = fields[0] == "lset";
        TemplatePath = fields.TextUnlessDash(1);
        // A name that begins with "-" means the last part of the path: "Effects/Rain" gives
        // "Rain". Without a slash, rfind returns npos, npos + 1 wraps to 0, and the whole path is
        // the name.
        TemplateName = fields[2].starts_with('-') ? TemplatePath.substr(TemplatePath.rfind('/') + 1) : fields[2];
        TextureName = fields.TextUnlessDash(3);
        SetDummy(TemplateName);
    }
};
DVN_OPTION(Template, "lset", Set);
DVN_OPTION(Template, "wset", Set);

/// "change Type,bank[,bank…] …": casts the sequence, while the line is read.
class Change : public InstantOption {
public:
    Change() : InstantOption(OptionType::TEMPLATE_CHANGE) {}

    // The cast is one flat list in the order of the line: "Chara,0,2" adds the objects of banks 0
    // and 2. A bank that is empty or holds no Performer still adds a null, so the later ones keep
    // their positions. A bank that is not a number counts as 0.
    void Boot(const Words& fields) override {
        InstantOption::Boot(fields);
        std::vector<Handle<Performer>> cast;
        for (const auto& field : fields.From(1)) {
            const auto group = Words::Split(field, ",");
            const Type type = group.ObjectType(0);
            for (const auto& bank : group.From(1))
                cast.push_back(Stage().GetController(engine::ParseInt(bank).value_or(0), type).As<Performer>());
        }
        const auto sequencer = ObjectAs<SequencerController>().Sequencer();
        sequencer->SetDvnDeta(cast);
        // Comes after the new cast is set, so that the sequence begins again with it.
        sequencer->Rewind();
    }
};
DVN_OPTION(Template, "change", Change);

/// Runs a template to its end, and then removes it if the line has "delete". Removing or hiding it earlier ends the
/// option too.
class Playback : public OptionCommand {
public:
    using OptionCommand::OptionCommand;

    // The option ends when the template has run out, is hidden, or is no longer the object in its
    // bank. HasEnded is asked last, only for a template that is still there and active.
    void Update(float) override {
        const bool inBank = playing && Object() == playing;
        if (inBank && playing->IsActiveAndEnabled() && !HasEnded()) return;
        // Removal needs inBank: if another object has taken the bank meanwhile, it must not be
        // deleted in place of the one that was played.
        if (inBank && Oicmds().Has("delete")) Stage().GetManager(ObjectType())->RemoveOne(Bank());
        finished_ = true;
        Wait = false;
    }
    bool Finish() override { return finished_; }

protected:
    // A derived Start has to set `playing`; while that is null, the first Update ends the option
    // without asking here.
    virtual bool HasEnded() = 0;
    Handle<BaseController> playing;

private:
    bool finished_ = false;
};

/// "play [delete] [end]"
class Play : public Playback {
public:
    Play() : Playback(OptionType::TEMPLATE_PLAY) {}

    // Keeps the controller for the checks in Playback::Update and its sequencer for HasEnded.
    // Tapping may cut the sequence short only if the line has "end".
    void Start() override {
        auto& controller = ObjectAs<SequencerController>();
        playing = controller;
        sequencer_ = controller.Sequencer();
        sequencer_->Perform();
        maySkip_ = Oicmds().Has("end");
    }

private:
    // The exchange clears maySkip_, so input moves the sequence to its end once at most, and not
    // at all without "end".
    bool HasEnded() override {
        Kp::Touch::Utility::InputKey([this] {
            if (std::exchange(maySkip_, false)) sequencer_->SetRunningTime(sequencer_->Duration());
        });
        return !sequencer_->IsPlaying();
    }

    Handle<Sequencer> sequencer_;
    bool maySkip_ = false;
};
DVN_OPTION(Template, "play", Play);

/// "title text [delete]"
class Title : public Playback {
public:
    Title() : Playback(OptionType::TEMPLATE_TITLE) {}

    // Both handles name the same object: `playing` serves the checks of the base class, card_
    // gives access to IsFinish.
    void Start() override {
        playing = card_ = ObjectAs<TitleController>();
        card_->Play("Title", Oicmds()[1]);
    }

private:
    bool HasEnded() override { return card_->IsFinish(); }

    Handle<TitleController> card_;
};
DVN_OPTION(Template, "title", Title);

}  // namespace
}  // namespace dvn
