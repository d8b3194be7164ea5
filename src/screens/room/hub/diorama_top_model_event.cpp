/*
 * Starts the hub's stage script with the partner's arguments, fading first unless the previous
 * scene was VOTETOP, which the script learns from its last argument.
 */
#include "screens/room/hub/diorama_top_model_event.h"

#include "app/scene_control_helper.h"
#include "stage/dvn/dvn.h"
#include "stage/dvn/utility.h"

using Kp::SceneID;

ENGINE_COMPONENT(DioramaTopModelEvent);

void DioramaTopModelEvent::OnCreate() {
    const bool alreadyStaged = SceneControlHelper::GetOldSceneID() == SceneID::VOTETOP;
    if (!alreadyStaged) dvn::Utility::Fade(1);
    auto args = StagedMember::Partner();
    args.push_back(engine::ToString(alreadyStaged));
    StartScript("IncDiorama/top", std::move(args));
}
