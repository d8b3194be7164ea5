/*
 * Declares the scene that previews a limit break on start and performs it on request.
 */
#pragma once

#include "screens/member/limitbreak_panels.h"

/// The scene MEMBERLIMITBREAK: raises a member's highest level.
class MemberLimitbreak : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override { StartRoutine(ConfirmLimitbreakMember()); }

private:
    Routine ConfirmLimitbreakMember();
    Routine LimitbreakMember();

    Handle<MemberLimitbreakInfomationWindow> infoWindow_;
    Handle<MemberLimitbreakMemberInfomation> memberInfomation_;
    // The preview on offer; null during its request and at the maximum.
    Ref<OrsolResponse::LimitbreakCharaResult> confirmResult_;
};
