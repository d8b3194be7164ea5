#pragma once

#include "data/records/member.h"
#include "stage/controller/chara_controller.h"
#include "ui/staging/script_driver.h"

/// Stages the viewer, and holds the member's gaze.
class MemberViewModelEvent : public ScriptDriver {
public:
    static constexpr const char* kChangeCostumeScript = "Member/Details/change_costume";

    static Handle<orsol::controller::CharaController> Chara();
    /// Cuts her reaction to a new outfit short, to make way for a pose.
    static void StopCostumeReaction();

    /// Holds them on the place where the camera is now, or lets them follow it again.
    void LookEye(bool hold) { Look(SegmentId::Eye, hold); }
    void LookHead(bool hold) { Look(SegmentId::Head, hold); }

    void Bind(Fields& f) override { f("rotates", rotates_); }

protected:
    void OnCreate() override;
    void OnStart() override { StartRoutine(Stage()); }

private:
    using SegmentId = orsol::controller::model::HeadLookController::SegmentId;

    Routine Stage();
    void Look(SegmentId segment, bool hold);

    /// What waits for the stage.
    std::vector<Handle<Node>> rotates_;
};

/// The special pose that an outfit may have. Its scripts lie in the outfit's folder, and report with an event.
class MemberViewSpecialEvent : public Component {
public:
    /// She has taken the special pose, or given it up.
    Action onPosed;

    bool IsPosing() const { return activeSpecial_; }
    void SetCostume(Ref<OrsolResponse::MemberModelCostume> costume);
    /// Takes a special pose back, if one is on. `option` tells the script why.
    void RemoveAction(const std::string& option);

    void Bind(Fields& f) override;

protected:
    void OnDestroy() override;

private:
    void SetPosing(bool isPosing);
    Routine OnSpecialPose();
    void RemoveSpecial();
    std::string ScriptPath(const std::string& name) const;

    Handle<Node> goPose_;
    Ref<OrsolResponse::MemberModelCostume> costume_;
    bool activeSpecial_ = false;
};
