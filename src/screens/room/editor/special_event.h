#pragma once

#include "data/records/member.h"

/// Two buttons that play an outfit's special pose and face on the member in bank 0.
class DioramaViewSpecialEvent : public Component {
public:
    /// Shows the buttons for what it has.
    void SetCostume(Ref<OrsolResponse::MemberModelCostume> costume);
    void Bind(Fields& f) override;

private:
    Routine OnSpecialPose() { return StartScript("pose", costume_->poseId); }
    Routine OnSpecialFace() { return StartScript("face", costume_->actionId); }
    Routine StartScript(std::string kind, int id);

    Ref<OrsolResponse::MemberModelCostume> costume_;
    Handle<Node> goPose_, goFace_;
};
