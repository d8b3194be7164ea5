/*
 * Puts the chosen member on stage by starting a script with her id, her costume and her bank. Both
 * events pass the same arguments and differ only in the script.
 */
#include "screens/member/member_model_events.h"

#include "app/scene_control_helper.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "stage/dvn/dvn.h"

using Kp::SceneID;

ENGINE_COMPONENT(MemberDetailsModelEvent);
ENGINE_COMPONENT(MemberCommonModelEvent);

namespace {

dvn::Arguments DetailsArguments() {
    const auto chara = CharaUtil::GetUserChara(GameData::charaDetailsCharaId);
    return dvn::Args(chara->charaId, chara->equippedCostumeId, StagedMember::kChosenBank);
}

}  // namespace

void MemberDetailsModelEvent::OnStart() { StartScript("Member/Details/details_start", DetailsArguments()); }

void MemberCommonModelEvent::OnStart() {
    // Coming back from a later scene takes the same start script as the details screen.
    if (SceneControlHelper::GetPopBeforeSceneID() != SceneID::NON_SCENE) return MemberDetailsModelEvent::OnStart();
    StartScript("Member/Details/details_start2", DetailsArguments());
}
