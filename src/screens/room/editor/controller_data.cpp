/*
 * Carries a placed model's state between its live controller and its records.
 * ControllerData::InitData applies a StageData step by step, waiting for the face and pose
 * scripts, and ControllerData::Save reads the live state back into one. DioramaControllerData
 * keeps a snapshot in its own fields that Load puts back on the controller, so its Save has to
 * come first. Both skip the parts that the controller's kind lacks.
 */
#include "screens/room/editor/controller_data.h"

#include "stage/dvn/dvn.h"

namespace Diorama {
namespace {

using Holds = std::array<bool, 2>;
using HoldPoints = std::array<Vec3, 2>;
using orsol::controller::model::HeadLookController;

constexpr int kSpringSteps = 30;

/// A model may lack either segment.
void ReadHolds(BaseCharaController& model, Holds& holds, HoldPoints& points) {
    const auto& segments = model.HeadLookController().SegmentList();
    // Stops at the shorter of the two, so a missing segment leaves the caller's values: with one
    // segment only index 0 is written.
    for (std::size_t i = 0; i < std::min(segments.size(), holds.size()); ++i) {
        holds[i] = segments[i]->hold;
        points[i] = segments[i]->holdPos;
    }
}

void WriteHolds(BaseCharaController& model, const Holds& holds, const HoldPoints& points) {
    // The index is cast to SegmentId, so the arrays must keep that enum's order.
    for (std::size_t i = 0; i < holds.size(); ++i)
        model.HeadLookController().SetHold(static_cast<HeadLookController::SegmentId>(i), holds[i], points[i]);
}

}  // namespace

dvn::Type ControllerData::StaresListTypeToDvnType(StaresListType type) {
    if (type == StaresListType::Bg) return dvn::Type::Bg;
    return type == StaresListType::Unique ? dvn::Type::Unique : dvn::Type::Template;
}

int ControllerData::CostumeId() const {
    const auto member = Member();
    return member && member->Costume() ? member->Costume()->CostumeID : 0;
}

Ref<dvn::DvnMain> ControllerData::StartFace(const Stare& face) {
    FacialNo = face->no;
    // The script is kept for IsChanging. Bank goes before the id here, whereas StartPose passes
    // the id first.
    return faceScript_ = dvn::Scripts().AddStartScript(face->scriptDiorama,
                                                       dvn::Args(BaseController->Bank, BaseController->GetId()));
}

Ref<dvn::DvnMain> ControllerData::StartPose(const Stare& pose) {
    MotionNo = pose->no;
    return poseScript_ = dvn::Scripts().AddStartScript(pose->scriptDiorama,
                                                       dvn::Args(BaseController->GetId(), BaseController->Bank));
}

bool ControllerData::IsChanging() const {
    // A script that was never started or has failed counts as done, so a failure cannot keep this
    // true for good.
    return std::ranges::any_of(std::array{faceScript_, poseScript_},
                               [](const auto& script) { return script && !script->IsEnd() && !script->IsFailed(); });
}

Routine ControllerData::InitData(Handle<orsol::controller::BaseController> bc, Stare stare, StareOptions staresOption,
                                 StageData save) {
    BaseController = bc;
    Stares = std::move(stare);
    StaresOption = staresOption;
    // Set ahead of the scripts below, since StartFace and StartPose pass Bank on.
    bc->Bank = save.Bank;
    bc->SetTransform(save.Pos, save.Rotation, Vec3(save.Scale));
    Pos = save.Pos;
    Euler = save.Rotation;
    Lock = save.Lock;

    if (const auto member = Member()) {
        // A face from the options wins over the saved one, and the pose below follows the same
        // rule.
        if (staresOption.face)
            co_await dvn::WaitEnd(StartFace(staresOption.face));
        else if (!save.FacialName.empty())
            member->PlayFacial(MakeRef<dvn::SubChara::Facial>(save.FacialName));
        member->EnableAccessory(save.Accessory);
    }

    const auto model = Model();
    if (!model) co_return;
    WriteHolds(*model, save.Holds, save.HoldPos);
    // StartPose overwrites this with the chosen pose's number, so it has to come first.
    MotionNo = save.MotionNo;
    Ref<dvn::SubBase::Motion> motion;
    if (staresOption.pose) {
        co_await dvn::WaitEnd(StartPose(staresOption.pose));
        motion = model->Motion();
    } else if (!save.MotionName.empty()) {
        motion = MakeRef<dvn::SubBase::Motion>(save.MotionName, 0.f);
        motion->SpringReset = true;
        model->PlayMotion(motion);
    }
    // Normal speed needs nothing more. Otherwise the motion has to be playing before its position
    // is set: a save of 0.5 at speed 0 is put at the halfway point and held there.
    if (save.MotionSpeed == 1) co_return;
    while (motion && !motion->Playing) co_await engine::NextFrame();
    model->PlayFrame(save.MotionNormalize, save.MotionSpeed);
    model->SpringReset(kSpringSteps, true);
}

StageData ControllerData::Save() const {
    // The node is read rather than Pos and Euler, so that moves made on the node since InitData
    // are saved.
    const Node& node = BaseController->GetNode();
    StageData data{.No = Stares->no,
                   .type = TypeOf(Stares),
                   .Bank = BaseController->Bank,
                   .Pos = node.Position(),
                   .Rotation = node.EulerAngles(),
                   .Scale = BaseController->Scale(),
                   .Lock = Lock};
    const auto model = Model();
    if (!model) return data;

    ReadHolds(*model, data.Holds, data.HoldPos);
    // These name a motion that is still downloading too.
    const auto names = model->GetCharaData();
    data.MotionName = names.Motion;
    data.MotionNormalize = model->Motion() ? model->Motion()->NormalizedTime : 0;
    // Without a motion the speed is saved as 1, which makes InitData finish before PlayFrame.
    data.MotionSpeed = model->Motion() ? model->Motion()->Speed : 1;
    if (const auto member = Member()) {
        data.CostumeId = CostumeId();
        data.Accessory = member->GetAccessaryFlag(true);
        data.FacialName = names.Face;
        data.FacialNo = FacialNo;
        data.MotionNo = MotionNo;
    }
    return data;
}

void DioramaControllerData::Save() {
    const Node& node = BaseController->GetNode();
    Pos = node.Position();
    Rotation = node.Rotation();
    Scale = node.LocalScale();
    if (const auto member = BaseController.As<CharaController>()) {
        ReadHolds(*member, holds_, holdPos_);
        facial_ = member->Facial();
        headLook_ = member->HeadLookController().Enable();
    }
    // Keeps a reference to the motion object itself, where StageData has only its name and timing.
    if (const auto model = BaseController.As<BaseCharaController>()) motion_ = model->Motion();
}

void DioramaControllerData::Load() {
    BaseController->SetTransform(Pos, engine::ToEuler(Rotation), Scale);
    if (const auto member = BaseController.As<CharaController>()) {
        WriteHolds(*member, holds_, holdPos_);
        if (facial_) member->PlayFacial(facial_);
        member->HeadLookController().SetEnable(headLook_);
    }
    // Save fills motion_ only after this same cast has succeeded, so the result is used without a
    // test.
    if (motion_) BaseController.As<BaseCharaController>()->PlayMotion(motion_);
}

}  // namespace Diorama
