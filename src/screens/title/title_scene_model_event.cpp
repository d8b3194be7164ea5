/*
 * Clears the stage before the 0.3-second fade-in starts, so that no old object is uncovered.
 */
#include "screens/title/title_scene_model_event.h"

#include "stage/dvn/dvn.h"
#include "stage/dvn/utility.h"

ENGINE_COMPONENT(TitleSceneModelEvent);

void TitleSceneModelEvent::OnStart() {
    constexpr float kFadeSeconds = 0.3f;
    dvn::DvnManager::Instance()->RemoveAll();
    dvn::Utility::FadeIn(nullptr, kFadeSeconds);
}
