/*
 * Stages the viewer's member and runs the special poses of her costume, both through stage
 * scripts. A pose counts as begun or ended not when its script is started but when that script
 * raises its event, which goes to SetPosing and from there to onPosed. A change of costume, the
 * remove button and the end of the component all end a pose through RemoveAction, which runs the
 * costume's own removal script.
 */
#include "screens/member/member_view_events.h"

#include "app/now_loading.h"
#include "app/sound_helper.h"
#include "data/game_data.h"
#include "screens/member/member_rules.h"
#include "stage/controller/camera_controller.h"
#include "stage/dvn/dvn.h"

using orsol::controller::CharaController;
using StagedMember::kChosenBank;

ENGINE_COMPONENT(MemberViewModelEvent);
ENGINE_COMPONENT(MemberViewSpecialEvent);

Handle<CharaController> MemberViewModelEvent::Chara() {
    return dvn::Stage().GetComponent<CharaController>(kChosenBank, dvn::Type::Chara);
}

void MemberViewModelEvent::StopCostumeReaction() {
    const auto reaction = dvn::Scripts().GetScript(kChangeCostumeScript);
    if (!reaction) return;
    reaction->RemoveAll();
    // Takes the place of the reaction just removed, so it runs only when there was one.
    dvn::Scripts().AddStartScript("dvn_change_cos_headlook", "ch 0\n@ChCamera", {}, nullptr);
}

void MemberViewModelEvent::OnCreate() {
    // Kept off until the start script has ended, when Stage turns them on.
    for (const auto& node : rotates_) node->SetActive(false);
}

Routine MemberViewModelEvent::Stage() {
    Chara()->HeadLookController().SetEnable(true);
    const auto chara = MemberRules::ChosenMember();
    StartScript("Member/Details/view_start", dvn::Args(chara->charaId, chara->equippedCostumeId, kChosenBank));
    co_await WaitEnd();
    for (const auto& node : rotates_) node->SetActive(true);
}

void MemberViewModelEvent::Look(SegmentId segment, bool hold) {
    Chara()->HeadLookController().SetHold(segment, hold, dvn::Stage().MainCamera()->GetNode().Position());
}

void MemberViewSpecialEvent::Bind(Fields& f) {
    f("goPose", goPose_);
    f.Handler("OnSpecialPose", this, &MemberViewSpecialEvent::OnSpecialPose);
    f.Handler("RemoveSpecial", this, &MemberViewSpecialEvent::RemoveSpecial);
}

void MemberViewSpecialEvent::OnDestroy() {
    // The manager may already be gone by now, and a removal script would have nowhere to run.
    if (dvn::DvnManager::Existing()) RemoveAction("destroy");
}

std::string MemberViewSpecialEvent::ScriptPath(const std::string& name) const {
    return Format("Costume/Costume_{0}/{1}", costume_->costumeId, name);
}

void MemberViewSpecialEvent::SetCostume(Ref<OrsolResponse::MemberModelCostume> costume) {
    // Must come before the assignment: the removal script's path and arguments are those of the
    // old costume.
    if (costume != costume_) RemoveAction("costume");
    costume_ = std::move(costume);
    // A pose id of 0 means that the costume has none.
    goPose_->SetActive(costume_->poseId != 0);
}

void MemberViewSpecialEvent::SetPosing(bool isPosing) {
    activeSpecial_ = isPosing;
    onPosed();
}

Routine MemberViewSpecialEvent::OnSpecialPose() {
    PlayOk();
    MemberViewModelEvent::StopCostumeReaction();
    // Lives until the routine ends, and so through the wait for the script.
    const NowLoading::Guard loading;
    const auto script = dvn::Scripts().AddStartScript(ScriptPath(Format("pose_{0}", costume_->poseId)),
                                                      dvn::Args(kChosenBank, GameData::charaDetailsCharaId));
    script->VariableData()->EventAction.Add({this, [this] { SetPosing(true); }});
    co_await dvn::WaitEnd(script);
}

void MemberViewSpecialEvent::RemoveSpecial() {
    PlayOk();
    RemoveAction("special");
}

void MemberViewSpecialEvent::RemoveAction(const std::string& option) {
    // There is nothing to undo unless a pose has begun; this also covers the first SetCostume,
    // when no costume is held yet.
    if (!activeSpecial_ || !costume_) return;
    // The runner keeps the script, so it may outlive this component; the handler goes with its owner.
    const auto script = dvn::Scripts().AddStartScript(
        ScriptPath("remove"),
        dvn::Args(kChosenBank, GameData::charaDetailsCharaId, option, costume_->poseId, costume_->actionId));
    script->VariableData()->EventAction.Add({this, [this] { SetPosing(false); }});
}
