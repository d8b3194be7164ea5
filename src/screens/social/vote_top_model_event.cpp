/*
 * Puts the partner on the stage as soon as the component is created, then hides or shows her
 * without running another script.
 */
#include "screens/social/vote_top_model_event.h"

#include "app/scene_control_helper.h"
#include "stage/controller/performer.h"
#include "stage/dvn/dvn.h"
#include "stage/dvn/utility.h"

using Kp::SceneID;

ENGINE_COMPONENT(VoteTopModelEvent);

void VoteTopModelEvent::OnCreate() {
    const SceneID from = SceneControlHelper::GetOldSceneID();
    // These two screens count as having her staged already: the fade is skipped, and the script is
    // told so through its last argument.
    const bool alreadyStaged = from == SceneID::VOTETOP || from == SceneID::VOTERANKING;
    if (!alreadyStaged) dvn::Utility::Fade(1);
    StartScript("Event/VotePopularity2018s/top",
                dvn::Args(StagedMember::kPartnerBank, StagedMember::PartnerId(), alreadyStaged));
}

void VoteTopModelEvent::VoteTop() { dvn::Stage().SetVisible(StagedMember::kPartnerBank, dvn::Type::Chara, true); }

void VoteTopModelEvent::VoteSelect(int voteCharaId) {
    const auto partner =
        dvn::Stage().GetComponent<orsol::controller::Performer>(StagedMember::kPartnerBank, dvn::Type::Chara);
    // With partner 5 on the stage, candidate 5 leaves her standing and candidate 7 hides her until
    // `VoteTop` is called.
    if (partner->ID() != voteCharaId) partner->Enable(false);
}
