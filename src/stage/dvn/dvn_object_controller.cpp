/*
 * Finds the objects of the stage by type and bank, and passes the calls of scripts and screens on
 * to them. Some types have fixed lists, in which the bank is the index; templates, uniques and
 * accessories belong to managers, which GetController asks when no list fits. OnCreate must run
 * first, since it fills the characters' list and pins each fixed object to its number. The class
 * also hands taps to handlers, starts and ends scripts for other scripts through the runner, and
 * answers their questions about the user's data.
 */
#include "stage/dvn/dvn_object_controller.h"

#include "app/now_loading.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "net/dialog_util.h"
#include "stage/controller/camera_controller.h"
#include "stage/controller/performer.h"
#include "stage/dvn/adv_info.h"
#include "stage/dvn/command.h"

namespace dvn {
namespace {

using orsol::controller::BaseController;

// Scripts that start each other would otherwise never let the frame end.
constexpr std::size_t kMaxScripts = 256;

// A number outside the list, negative ones included, gives null just like an empty bank, so
// callers have one case to check.
Handle<BaseController> InBank(const std::vector<Handle<BaseController>>& banks, int bank) {
    return bank >= 0 && bank < std::ssize(banks) ? banks[bank] : nullptr;
}

}  // namespace

ENGINE_COMPONENT(DvnObjectController);

void DvnObjectController::Bind(Fields& f) {
    f("runner", runner_);
    f("cameraFront", cameraFront_);
    f("screen", screen_);
    f("cameras", cameras_);
    f("bgs", bgs_);
    f("charas", charaNodes_);
    f("lights", lights_);
    f("talks", talks_);
    f("uis", uis_);
    f("templates", templates_);
    f("uniques", uniques_);
    f("accessories", accessories_);
    f("canvas", canvas_);
}

void DvnObjectController::OnCreate() {
    AbstractTouchRecever::OnCreate();
    // Position in charas_ is the bank number, so a node without a Chara controller adds a null
    // instead of being left out, which would shift the later ones.
    for (const auto& node : charaNodes_) {
        const auto controllers = node->GetAll<BaseController>();
        const auto chara = std::ranges::find(controllers, Type::Chara, [](const auto& c) { return c->DvnType; });
        charas_.push_back(chara == controllers.end() ? nullptr : *chara);
    }
    for (const auto* banks : {&charas_, &bgs_, &cameras_, &lights_, &talks_, &uis_})
        for (int bank = 0; bank < std::ssize(*banks); ++bank)
            if (const auto object = InBank(*banks, bank)) object->Pin(bank);
    cameraFront_->Pin(0);
    screen_->Pin(0);
    // After the pinning, so that the stage begins empty with every number in place.
    Remove();
}

Handle<BaseController> DvnObjectController::GetController(int bank, Type type) const {
    switch (type) {
        // Messages and branches share the talk objects: bank 0 of either type is the same object.
        case Type::Message:
        case Type::Branch:
            return InBank(talks_, bank);
        case Type::Bg:
            return InBank(bgs_, bank);
        case Type::Chara:
            return InBank(charas_, bank);
        case Type::Camera:
            return InBank(cameras_, bank);
        case Type::Light:
            return InBank(lights_, bank);
        case Type::Ui:
            return InBank(uis_, bank);
        case Type::CameraFront:
            return cameraFront_;
        case Type::Screen:
            return screen_;
        default:
            break;
    }
    // Types with neither a list nor a manager, such as Sound, end up as null.
    const auto manager = GetManager(type);
    return manager ? manager->GetController(bank) : nullptr;
}

// Null means that the type is not managed, which Remove uses to choose its way.
Handle<orsol::controller::BaseManager> DvnObjectController::GetManager(Type type) const {
    switch (type) {
        case Type::Template:
            return templates_;
        case Type::Accessory:
            return accessories_;
        case Type::Unique:
            return uniques_;
        default:
            return nullptr;
    }
}

Handle<Node> DvnObjectController::GetTransform(int bank, Type type, std::string_view target) const {
    const auto object = GetController(bank, type);
    return object ? object->GetTransform(target) : nullptr;
}

Handle<orsol::controller::CameraController> DvnObjectController::MainCamera() const {
    return GetComponent<orsol::controller::CameraController>(0, Type::Camera);
}

void DvnObjectController::SetVisible(int bank, Type type, bool visible) const {
    if (const auto object = GetController(bank, type)) object->Enable(visible);
}

// The shake's current offset is added to the script's values, so a move does not cancel a shake:
// position 10 with an offset of 0.5 gives 10.5. The command keeps its plain value, and so offsets
// do not pile up from call to call.
void DvnObjectController::SetTransform(const DvnTransform& command) const {
    if (const auto object = GetController(command.Bank, command.GetType()))
        object->SetTransform(command.Position + object->Shaken.Position, command.Euler + object->Shaken.Euler,
                             command.Scale);
}

void DvnObjectController::ResetSpringBone(int bank, Type type, int warpNum) const {
    if (const auto model = GetController(bank, type).As<orsol::controller::Performer>())
        model->SpringReset(warpNum, false);
}

// A managed object is left to its manager. A fixed one stays in its bank for later use, so its
// moves are ended before it is removed; they would otherwise go on acting on it.
void DvnObjectController::Remove(int bank, Type type) const {
    if (const auto manager = GetManager(type)) {
        manager->Remove(bank);
    } else if (const auto object = GetController(bank, type)) {
        object->EndMoves();
        object->Remove();
    }
}

// The check admits two types that both have a manager, which is why the result of GetManager needs
// no test. Accessories are refused although they have one too.
Handle<BaseController> DvnObjectController::Clone(const BaseController& source, int newBank) const {
    if (source.DvnType != Type::Template && source.DvnType != Type::Unique) return nullptr;
    return GetManager(source.DvnType)->Clone(source.Bank, newBank);
}

// Null banks are left out, so callers need not check. screen_ is not included either: ForgetTweens
// and Init deal with it separately, and Remove leaves it alone.
DvnObjectController::Banks DvnObjectController::FixedObjects() const {
    Banks objects{cameraFront_};
    for (const auto* banks : {&charas_, &bgs_, &cameras_, &lights_, &talks_, &uis_})
        std::ranges::copy_if(*banks, std::back_inserter(objects), [](const auto& object) { return !!object; });
    return objects;
}

void DvnObjectController::ForgetTweens() const {
    for (const auto& object : FixedObjects()) object->ForgetTweens();
    screen_->ForgetTweens();
    for (const auto& manager : {templates_, uniques_, accessories_})
        for (const auto& object : manager->GetAll()) object->ForgetTweens();
}

// All objects return home before the first Init, so that none is set up while another is still
// away. Accessories are not cleared here, unlike in Remove.
void DvnObjectController::Init() {
    for (const auto& object : FixedObjects()) object->ReturnHome();
    for (const auto& object : FixedObjects()) object->Init();
    screen_->Init();
    templates_->AllClear();
    uniques_->AllClear();
}

// Goes in two passes like Init, but clears the accessories as well.
void DvnObjectController::Remove() {
    for (const auto& object : FixedObjects()) object->ReturnHome();
    for (const auto& object : FixedObjects()) object->Remove();
    // Nor does a tint stay for whoever comes next.
    for (const auto& chara : charas_)
        if (chara) chara->SetColor(engine::Color::White().WithAlpha(0));
    for (const auto& manager : {templates_, uniques_, accessories_}) manager->AllClear();
}

// Entries whose handler has become empty are dropped first. Numbers only go up, so an old one
// given to RemoveClick cannot hit a newer handler, and the map's order is the order of adding.
int DvnObjectController::AddClick(Callback<const TouchEventData&> handler) {
    std::erase_if(clicks_, [](const auto& entry) { return !entry.second; });
    clicks_.emplace(++lastClick_, std::move(handler));
    return lastClick_;
}

void DvnObjectController::RemoveClick(int handler) { clicks_.erase(handler); }

// Goes through a copy, because a handler may add or remove handlers. One removed during this tap
// is skipped by the lookup, and one added waits for the next tap.
void DvnObjectController::Send(const Kp::Touch::TouchInfoDesc& desc) {
    if (clicks_.empty()) return;
    const TouchEventData event{desc, MainCamera()->Camera()};
    for (const auto& entry : std::map(clicks_))
        if (clicks_.contains(entry.first)) engine::Guarded("a tap handler", [&] { entry.second(event); });
}

// With 256 scripts running, the next one is refused. The null asks for fresh variables: apart from
// the arguments, the new script gets only the caller's downloaded packs.
void DvnObjectController::AddScript(const std::string& name, std::string_view script, Arguments args,
                                    const VariableData& caller) {
    if (runner_->GetAllDvnScript().size() >= kMaxScripts) throw ScriptError("too many scripts are running");
    const auto started = runner_->AddStartScript(caller.FullPath(name), script, std::move(args), nullptr);
    started->VariableData()->DownloadScriptDic = caller.DownloadScriptDic;
}

// The name is completed with the caller's path just as in AddScript, so the same name finds the
// same script. A name that is not found is ignored.
void DvnObjectController::EndScript(const std::string& name, const VariableData& caller) {
    if (const auto script = GetDvnMain(name, caller)) script->RemoveAll();
}

Ref<DvnMain> DvnObjectController::GetDvnMain(const std::string& name, const VariableData& caller) const {
    return runner_->GetScript(caller.FullPath(name));
}

// No common pack and no such file in it look the same to the caller: both give an empty text.
std::string DvnObjectController::ReadCommonData(std::string_view path) const {
    const auto& pack = commonData_.GetAsset();
    return pack ? AdvInfo::ReadScriptAsset(*pack, path).value_or("") : "";
}

// Without user data a fixed text is returned, so a script always has something to show; the
// character lookups below do the same for an unknown id.
std::string DvnObjectController::GetUserName() const {
    return GameData::userData ? GameData::userData->name : "UserName";
}

std::string DvnObjectController::GetUserNickName(int charaId) const {
    const auto chara = CharaUtil::GetUserChara(charaId);
    return chara ? chara->nickname : "NickName";
}

std::string DvnObjectController::GetCharaName(int charaId) const {
    const auto chara = CharaUtil::GetUserChara(charaId);
    return chara ? chara->name : "CharaName";
}

std::string DvnObjectController::GetCharaEquipCostume(int charaId) const {
    const auto chara = CharaUtil::GetUserChara(charaId);
    return chara ? engine::ToString(chara->equippedCostumeId) : "25001";
}

void DvnObjectController::Loading(bool enable) const {
    if (enable)
        NowLoading::Instance()->Open(NowLoading::Mode::Full, true);
    else
        NowLoading::Instance()->Close();
}

void DvnObjectController::Error(const std::string& title, const std::string& message) {
    const std::pair error(engine::Time::FrameCount(), title + message);
    // Stores the new pair and compares the previous one, so the same error reported twice in a row
    // within a frame opens one box. In a later frame the count differs, and the box is shown
    // again.
    if (std::exchange(lastError_, error) == error) return;
    // A script that put the overlay up can no longer take it down.
    if (const auto overlay = NowLoading::Existing()) overlay->Close();
    DialogUtil::ShowNetworkErrorDialog(title, message);
}

}  // namespace dvn
