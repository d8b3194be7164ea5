// The commands "bg", "uniq", "acc", "ui" and "screen".

#include "stage/controller/bg_controller.h"
#include "stage/controller/performer.h"
#include "stage/dvn/commands/accessory.h"
#include "stage/dvn/commands/bg.h"
#include "stage/dvn/commands/unique.h"
#include "stage/dvn/dialogs.h"
#include "stage/dvn/dvn.h"

namespace dvn {

using orsol::controller::BgController;

// The id stays text all the way, so leading zeros survive: "set 012" gives BgId "012" and BgName
// "room012".
void SubBg::Set::Boot(const Words& fields) {
    Loading::Boot(fields);
    BgId = fields[1];
    BgName = "room" + BgId;
    Texture = fields.TextOrEmpty(2);
}

// The controller gets this option itself, typed as Set, and so works from the fields that Boot has
// filled.
void SubBg::Set::Start() {
    Loading::Start();
    ObjectAs<BgController>().LoadStart(Self<Set>());
}

// The model field is used in two forms: the path takes it as written, the name and the dummy take
// the parsed number. "set 007" gives the path "UniqueChara/Unique007" but the name "@Unique7".
void SubUnique::Set::Boot(const Words& fields) {
    ObjectSet::Boot(fields);
    ModelId = fields.Int(1);
    TemplatePath = "UniqueChara/Unique" + fields[1];
    TemplateName = Format("@Unique{0}", ModelId);
    TextureName = fields.TextOrEmpty(2);
    SetDummy(engine::ToString(ModelId));
}

// Handles the words that only accessories know and leaves the others to DvnTransform. Each
// "visibleHide" adds an entry, while a repeated "required" replaces the earlier value.
void Accessory::AddOption(const Words& fields) {
    if (fields[0] == "visibleHide")
        HideList.push_back({fields[1], fields.Enum<VisibleHide::Type>(2)});
    else if (fields[0] == "required")
        Required = fields.Bool(1);
    else
        DvnTransform::AddOption(fields);
}

// The pack's path is built from the name first and the character second: "preset hat 3" gives
// "Costume/AccessoryData/acce_hat_3".
void SubAccessory::Preset::Boot(const Words& fields) {
    PreSet::Boot(fields);
    Name = fields[1];
    CharaID = fields.Int(2);
    DownLoad = Format("Costume/AccessoryData/acce_{0}_{1}", Name, CharaID);
}

namespace {

using BgImage = SubBase::Image<BgController, OptionType::BG_IMAGE>;
using BgDistance = SubBase::Distance<BgController, OptionType::BG_DISTANCE>;
DVN_OBJECT_COMMAND("bg", Bg, DvnTransform);
DVN_OPTION(Bg, "set", SubBg::Set);
DVN_OPTION(Bg, "image", BgImage);
DVN_OPTION(Bg, "distance", BgDistance);

DVN_OBJECT_COMMAND("acc", Accessory, Accessory);
DVN_OPTION(Accessory, "preset", SubAccessory::Preset);

DVN_OBJECT_COMMAND("uniq", Unique, DvnTransform);
DVN_OPTION(Unique, "set", SubUnique::Set);

/// "dialog ok title message", and "- size width height"
class DvnDialog : public OptionCommand {
public:
    DvnDialog() : OptionCommand(OptionType::DIALOG) {}

    // Field 0 is "dialog" or "-", so the keyword is field 1. message_ also marks that an "ok" line
    // has been read: until then other keywords throw, and afterwards unknown ones are ignored.
    void AddOption(const Words& fields) override {
        if (fields[1] == "ok") {
            title_ = fields[2];
            // The script writes a line break as a backslash and an n, two characters that become
            // one real break here.
            message_ = engine::Replace(fields[3], "\\n", "\n");
        } else if (!message_) {
            throw ScriptError("a dialog begins with \"ok\"");
        } else if (fields[1] == "size") {
            size_ = Vec2(fields.Float(2), fields.Float(3));
        }
    }

    // Wait is cleared by the box's button, or at once when no Dialogs is connected, as nobody
    // could then press it. The message can be dereferenced because AddOption accepts no line
    // before "ok".
    void Start() override {
        if (auto* dialogs = Dialogs::Find())
            dialogs->ShowOk(title_, *message_, size_, {this, [this] { Wait = false; }});
        else
            Wait = false;
    }

private:
    std::string title_;
    std::optional<std::string> message_;
    std::optional<Vec2> size_;
};
DVN_OBJECT_COMMAND("ui", Ui, DvnTransform);
DVN_OPTION(Ui, "dialog", DvnDialog);

class Screen : public DvnTransform {
public:
    Screen() : DvnTransform(Type::Screen, 0) {}
    // There is no bank field in this command, so its inline option begins at field 1, right behind
    // "screen".
    void Boot(const Words& fields) override { AddInlineOption(fields, 1); }
};
DVN_COMMAND("screen", Screen);

namespace SubScreen {

class Loading : public InstantOption {
public:
    Loading() : InstantOption(OptionType::LOADING) {}
    // Acts while the line is read, and so before the commands of its block are started.
    void Boot(const Words& fields) override { Stage().Loading(fields.Bool(1)); }
};
DVN_OPTION(Screen, "loading", Loading);

/// "wind flag force"
class Wind : public InstantOption {
public:
    Wind() : InstantOption(OptionType::WIND) {}

    // GetManager returns null for Chara and Bg, so these are reached bank by bank; uniques and
    // templates are reached through their managers' lists.
    void Start() override {
        flag_ = Oicmds().Enum<orsol::controller::SpringUseFlag>(1);
        force_ = Utility::Convert(Vec3(0), Oicmds()[2]);
        for (const Type type : {Type::Chara, Type::Bg})
            for (int bank = 0; bank < BankCount(type); ++bank) Blow(Stage().GetController(bank, type));
        for (const Type type : {Type::Unique, Type::Template})
            for (const auto& object : Stage().GetManager(type)->GetAll()) Blow(object);
    }

private:
    // Empty banks arrive here as null and are skipped. A Performer takes the wind itself; for
    // anything else a WindReceiver is searched among the node's children, and without one nothing
    // happens.
    void Blow(const Handle<orsol::controller::BaseController>& object) const {
        if (!object) return;
        if (const auto model = object.As<orsol::controller::Performer>())
            model->SetSpringForceAll(flag_, force_);
        else if (const auto springs = object->GetNode().GetInChildren<orsol::controller::WindReceiver>())
            springs->SetSpringForceAll(flag_, force_);
    }

    orsol::controller::SpringUseFlag flag_{};
    Vec3 force_{0};
};
DVN_OPTION(Screen, "wind", Wind);

}  // namespace SubScreen

}  // namespace
}  // namespace dvn
