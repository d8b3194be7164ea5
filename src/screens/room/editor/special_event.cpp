/*
 * Shows a button for each special script that an outfit has, and plays the pose or face script
 * when its button is pressed. SetCostume has to come first, because the handlers read the ids from
 * the stored outfit.
 */
#include "screens/room/editor/special_event.h"

#include "app/now_loading.h"
#include "data/game_data.h"
#include "stage/dvn/dvn.h"

ENGINE_COMPONENT(DioramaViewSpecialEvent);

void DioramaViewSpecialEvent::Bind(Fields& f) {
    f("goPose", goPose_);
    f("goFace", goFace_);
    f.Handler("OnSpecialPose", this, &DioramaViewSpecialEvent::OnSpecialPose);
    f.Handler("OnSpecialFace", this, &DioramaViewSpecialEvent::OnSpecialFace);
}

void DioramaViewSpecialEvent::SetCostume(Ref<OrsolResponse::MemberModelCostume> costume) {
    costume_ = std::move(costume);
    // An id of 0 means that the outfit has no such script, so its button is hidden.
    goPose_->SetActive(costume_->poseId != 0);
    goFace_->SetActive(costume_->actionId != 0);
}

// Costume 12 with kind "pose" and id 3 runs "Costume/Costume_12/pose_3". The loading guard lives
// in the coroutine, so it is held until the script ends.
Routine DioramaViewSpecialEvent::StartScript(std::string kind, int id) {
    const NowLoading::Guard loading;
    const auto script =
        dvn::Scripts().AddStartScript(Format("Costume/Costume_{0}/{1}_{2}", costume_->costumeId, kind, id),
                                      dvn::Args(0, GameData::charaDetailsCharaId));
    co_await dvn::WaitEnd(script);
}
